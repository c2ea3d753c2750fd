#pragma once

#include "gui/base/windows/ZyWindow.h"
#include "platform/ZyMemoryDesktop.h"

/// Reads pixels of a control as it is now, in its own coordinates.
class Snapshot
{
public:
    explicit Snapshot(const ZyControl& control)
        : m_picture(control.GetWindow()->CaptureImage()), m_origin(control.GetWindowPosition())
    {}

    ZySize GetSize() const { return m_picture.GetSize(); } ///< Of the whole window.
    ZyColor operator()(int x, int y) const { return m_picture.GetRow(m_origin.y + y)[m_origin.x + x]; }
    ZyColor operator()(ZyPoint point) const { return (*this)(point.x, point.y); }
    bool operator==(const Snapshot& other) const
    {
        const ZySize size = m_picture.GetSize();
        return size == other.m_picture.GetSize() &&
               std::equal(m_picture.GetRow(0), m_picture.GetRow(size.y), other.m_picture.GetRow(0));
    }

private:
    ZyBitmap m_picture;
    ZyPoint m_origin;
};

/// Whether all that has changed in an open window was painted again.
inline bool IsUpToDate(ZyWindow& window)
{
    window.PaintNow();
    const auto& native = static_cast<const ZyMemoryDesktop::Window&>(*window.GetNativeWindow());
    const auto shown = native.GetPixels();
    window.Invalidate();
    window.PaintNow();
    return shown == native.GetPixels();
}
