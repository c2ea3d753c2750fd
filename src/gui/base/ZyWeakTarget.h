#pragma once

#include "gui/base/ZyWeakPointer.h"

/// A base that lets a ZyWeakPointer point at something that is no control, such as an item of a list.
class ZyWeakTarget
{
protected:
    ZyWeakTarget() = default;
    ~ZyWeakTarget() { m_life->isDeleted = true; }

public:
    ZyWeakTarget(const ZyWeakTarget&) = delete;
    ZyWeakTarget& operator=(const ZyWeakTarget&) = delete;

private:
    template <typename T>
    friend class ZyWeakPointer;

    std::shared_ptr<const ZyControlLife> GetLife() const { return m_life; }

    const std::shared_ptr<ZyControlLife> m_life = std::make_shared<ZyControlLife>();
};
