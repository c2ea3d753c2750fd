#pragma once

/// The root of the classes that are owned and destroyed through a base pointer.
class ZyObject
{
public:
    ZyObject() = default;
    virtual ~ZyObject() = default;

    ZyObject(const ZyObject&) = delete;
    ZyObject& operator=(const ZyObject&) = delete;
};
