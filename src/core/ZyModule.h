#pragma once

#include "core/ZyObject.h"
#include "core/text/ZyString.h"

/// The library object: what the whole library shares, from its first plug-in instance to its last (see ZyLibrary).
class ZyModule final : public ZyObject
{
public:
    ZyModule();

    /// The library's own file.
    const ZyString& GetPath() const { return m_path; }

    /// Another module asks for a service by its name, in any case. All that this library knows answer 0; -1 for others.
    virtual int Command(const char* name, const void* argument);

private:
    const ZyString m_path;
};
