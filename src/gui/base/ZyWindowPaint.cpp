// A window's picture on its way to the desktop.

#include "gui/base/ZyNativeRects.h"
#include "gui/base/ZyWindow.h"

#include <utility>

void ZyWindow::RequestPaint(const ZyRect& rect)
{
    m_updateRect = Unite(m_updateRect, Intersect(rect, GetBounds()));
    if (m_isPaintRequested || m_isPaused || !IsOnScreen())
        return;
    m_isPaintRequested = m_paintRequest.Post({this});
}

void ZyWindow::PaintNow()
{
    if (!IsOnScreen() || m_isPaused)
        return;
    FitPicture();
    // What changes during the painting is for the next time. The window may have been larger meanwhile.
    const ZyRect part = Intersect(std::exchange(m_updateRect, {}), GetBounds());
    if (part.IsEmpty())
        return;
    const ZyControlHold hold(*this);
    m_painter.PaintChanges(m_picture);
    if (IsOnScreen())
        m_native->Present(m_picture.GetRow(0), m_picture.GetWidth(), m_picture.GetHeight(), ToNative(part));
}

/// A picture of another size is painted anew.
void ZyWindow::FitPicture()
{
    if (m_picture.GetSize() == GetCurrentSize())
        return;
    m_picture.Create(GetCurrentSize(), true);
    m_updateRect = GetBounds();
    m_painter.MarkDirty(m_updateRect);
}

ZyBitmap ZyWindow::CaptureImage()
{
    Invalidate();
    FitPicture();
    m_painter.PaintChanges(m_picture);
    ZyBitmap image = m_picture;
    for (int y = 0; y < image.GetHeight(); ++y)
        for (int x = 0; x < image.GetWidth(); ++x)
            image.GetRow(y)[x].alpha = 255;
    return image;
}
