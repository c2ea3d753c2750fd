// A window's picture on its way to the desktop.

#include "core/ZyGuard.h"
#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyNativeRects.h"
#include "gui/base/windows/ZyWindow.h"

#include <algorithm>
#include <utility>

namespace
{
/// What lies beyond the mask is not covered.
ZyAlphaMask Crop(const ZyAlphaMask& mask, ZySize size)
{
    ZyAlphaMask cropped(size);
    for (int y = 0; y < std::min(mask.GetHeight(), cropped.GetHeight()); ++y)
        std::copy_n(mask.GetRow(y), std::min(mask.GetWidth(), cropped.GetWidth()), cropped.GetRow(y));
    return cropped;
}
} // namespace

void ZyWindow::SetBackgroundPicture(ZyBitmap picture)
{
    m_background = std::move(picture);
    m_shapedSize.reset();
    Relayout();
}

void ZyWindow::PaintBackground(ZyDrawer& drawer)
{
    if (HasBackgroundPicture())
        drawer.BitBlt(m_background.GetBounds(), m_background, {0, 0}, 255, ZyColorOp::Copy);
    else
        ZyControl::PaintBackground(drawer);
}

void ZyWindow::UpdateShape()
{
    if (!m_native || std::exchange(m_shapedSize, GetCurrentSize()) == GetCurrentSize())
        return;
    const ZyAlphaMask shape =
        HasBackgroundPicture() ? m_background.ExtractAlphaMask() : GetStyle().CreateWindowShape(*this);
    const bool wasShaped = std::exchange(m_isShaped, shape.GetWidth() > 0);
    if (m_isShaped)
    {
        const ZyNativeRect bounds = m_native->GetBounds(); // A host may not have granted the size yet.
        m_native->SetShape(Crop(shape, {bounds.width, bounds.height}).CreateRegion());
    }
    else if (wasShaped)
        m_native->SetShape({});
}

void ZyWindow::RequestPaint(const ZyRect& rect)
{
    m_updateRect = ZyUnite(m_updateRect, ZyIntersect(rect, GetBounds()));
    if (m_isPaintRequested || m_isPaused || !IsOnScreen())
        return;
    m_isPaintRequested = m_paintRequest.Post({this});
}

void ZyWindow::PaintNow()
{
    if (!IsOnScreen() || m_isPaused)
        return;
    if (m_picture.GetSize() != GetCurrentSize())
        ZyGuard("ZyDrawerToZyBitmap::CreateBitmap", [this] { FitPicture(); });
    if (m_picture.GetWidth() == 0) // There is no memory for it.
        return;
    UpdateShape();
    // What changes during the painting is for the next time. The window may have been larger meanwhile.
    const ZyRect part = ZyIntersect(std::exchange(m_updateRect, {}), GetBounds());
    if (part.IsEmpty())
        return;
    const ZyControlHold hold(*this);
    m_painter.PaintChanges(m_picture);
    if (IsOnScreen())
        m_native->Present(m_picture.GetRow(0), m_picture.GetWidth(), m_picture.GetHeight(), ZyToNative(part));
}

/// A picture of another size is painted anew.
void ZyWindow::FitPicture()
{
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
