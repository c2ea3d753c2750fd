// Painting controls and their parts from the textures.

#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/style/ZyControlTextures.h"
#include "gui/style/ZyTexturedStyle.h"

namespace
{
void DrawResizeGrip(ZyDrawer& drawer, const ZyRect& bounds)
{
    const ZyColor color = drawer.GetStdColor(ZyStdColor::Shape).Faded(180);
    const int right = bounds.x2 - 2, bottom = bounds.y2 - 2, length = drawer.ScaleY(4);
    const ZyPoint corners[] = {{right - length, bottom}, {right, bottom}, {right, bottom - length}};
    drawer.FillPolygon(corners, color, ZyColorOp::Alphablend);
}

void DrawScrollBar(const ZyScrollBarTextures& textures, const ZyControl& bar, ZyDrawer& drawer, ZyAxis along)
{
    ZyRect rect = bar.GetBounds();
    textures.background.Draw(drawer, rect, bar.GetDrawState());
    const ZyThumb thumb = bar.GetThumb();
    if (thumb == ZyThumb())
        return;
    ZyStart(rect, along) = thumb.start;
    ZyEnd(rect, along) = thumb.end;
    textures.thumb.Draw(drawer, rect, bar.GetDrawState());
}

ZyDrawState GetItemState(const ZyDrawer& drawer, bool isItemEnabled)
{
    ZyDrawState state = drawer.GetState();
    state.isEnabled &= isItemEnabled;
    return state;
}
} // namespace

void ZyTexturedStyle::DrawControlBackground(const ZyControl& control, ZyDrawer& drawer) const
{
    const ZyControlTextures& textures = *m_textures;
    const ZyRect bounds = control.GetBounds();
    const ZyDrawState state = control.GetDrawState();
    switch (const ZyControlType type = control.GetControlType())
    {
    case ZyControlType::CheckBox:
    {
        const ZyCheckMark mark = control.GetCheckMark();
        const ZyCheckBoxTextures& box = mark.isRadio ? textures.radioButton : textures.checkBox;
        return box.Draw(drawer, bounds, mark, GetMetric(ZyStyleMetric::CheckBoxIconSize), state);
    }
    case ZyControlType::Tracker:
        return textures.tracker.Draw(drawer, bounds, control.GetValueSpan(), state);
    case ZyControlType::ProgressBar:
        return textures.progressBar.Draw(drawer, bounds, control.GetValueSpan(), state);
    case ZyControlType::Rotator:
        return textures.rotator.DrawRotator(drawer, control.GetCurrentSize(), control.GetValueSpan().to, state);
    case ZyControlType::Knob:
        return textures.knob.DrawKnob(drawer, control.GetCurrentSize(), control.GetValueSpan().to, state);
    case ZyControlType::HScrollBar:
        return DrawScrollBar(textures.horizontalScrollBar, control, drawer, ZyAxis::X);
    case ZyControlType::VScrollBar:
        return DrawScrollBar(textures.verticalScrollBar, control, drawer, ZyAxis::Y);
    default:
        if (textures.FindFrame(type))
            DrawFrame(control, drawer);
        else if (const ZyStateTextures* background = textures.FindBackground(type))
            background->Draw(drawer, bounds, state);
    }
}

void ZyTexturedStyle::DrawFocus(const ZyControl& control, ZyDrawer& drawer) const
{
    if (!m_textures->focus)
        ZyStyle::DrawFocus(control, drawer);
    else if (!m_textures->ShowsFocus(control))
        m_textures->focus->Draw(drawer, control.GetFocusRect(), control.GetDrawState());
}

void ZyTexturedStyle::DrawFrame(const ZyControl& control, ZyDrawer& drawer) const
{
    const ZyControlType type = control.GetControlType();
    const ZyFrameTextures& frame = *m_textures->FindFrame(type);
    if (control.IsWindow() && control.GetWindow()->IsEmbedded())
        frame.FillCorners(drawer, control.GetBounds());
    frame.Draw(drawer, control.GetBounds(), control.GetCaptionType(), control.GetDrawState());
    if (const ZyCaptionTextures* caption = GetCaptionTextures(control))
        PaintCaptionText(control, drawer, *caption);
    if (type == ZyControlType::Window && control.IsWindow() && control.GetWindow()->IsResizable())
        DrawResizeGrip(drawer, control.GetBounds());
}

ZyAlphaMask ZyTexturedStyle::CreateWindowShape(const ZyControl& window) const
{
    if (window.GetWindow() && window.GetWindow()->IsEmbedded()) // Its host shows nothing of use behind it.
        return {};
    const ZyControl* filling = window.GetOverlayControl();
    const ZyControl& face = filling && filling->GetControlType() == ZyControlType::Menu ? *filling : window;
    const ZyFrameTextures* frame = m_textures->FindFrame(face.GetControlType());
    return frame ? frame->MeasureCoverage(window.GetCurrentSize(), face.GetCaptionType()) : ZyAlphaMask();
}

void ZyTexturedStyle::DrawCheckIcon(ZyDrawer& drawer, ZyCheckBoxState state, const ZyRect& rect) const
{
    const ZyBitmap& icon = m_textures->checkIcons.at(static_cast<std::size_t>(state));
    drawer.StretchBlt(rect, icon, icon.GetBounds(), ApplyState(m_textures->checkIconOpacity, drawer.GetState()),
                      ZyColorOp::Alphablend);
}

void ZyTexturedStyle::DrawItemBackground(const ZyControl& control, ZyDrawer& drawer, const ZyRect& rect,
                                         ZyItemState item) const
{
    const bool isMenu = control.GetControlType() == ZyControlType::Menu;
    const ZyRowTextures& rows = isMenu ? m_textures->menuRows : m_textures->listRows;
    const ZyDrawState state = GetItemState(drawer, item.isEnabled);
    if (item.isSelected)
        rows.selectedItem.Draw(drawer, rect, state);
    if (item.isCurrent)
        rows.selector.Draw(drawer, rect, state);
}

ZyStyle::TreeLook ZyTexturedStyle::GetTreeLook(ZyDrawState state) const
{
    return {ApplyState(m_textures->treeLineColor, state), ApplyState(m_textures->treeFillColor, state),
            m_textures->treeSignInset};
}

void ZyTexturedStyle::DrawTab(ZyDrawer& drawer, const ZyRect& rect, bool isSelected) const
{
    const ZyItemTextures& tabs = m_textures->tabSet;
    (isSelected ? tabs.selectedItem : tabs.item).Draw(drawer, rect, drawer.GetState());
}

void ZyTexturedStyle::DrawMenuBarItem(ZyDrawer& drawer, const ZyRect& rect, bool isOpen, bool isEnabled) const
{
    const ZyItemTextures& bar = m_textures->menuBar;
    (isOpen ? bar.selectedItem : bar.item).Draw(drawer, rect, GetItemState(drawer, isEnabled));
}

void ZyTexturedStyle::DrawSplitter(ZyDrawer& drawer, const ZyRect& rect, ZyAxis along, bool isPressed) const
{
    ZyDrawState state = drawer.GetState();
    state.isPressed = isPressed;
    (along == ZyAxis::Y ? m_textures->verticalSplitter : m_textures->horizontalSplitter).Draw(drawer, rect, state);
}
