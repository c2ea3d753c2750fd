// The text and the buttons of captions.

#include "drawing/ZyTextLayouter.h"
#include "gui/base/ZyContentData.h"
#include "gui/style/ZyAttachScrollBar.h"
#include "gui/style/ZyCaptionPanel.h"
#include "gui/style/ZyControlTextures.h"
#include "gui/style/ZyTexturedStyle.h"

namespace
{
ZyRect Narrow(const ZyRect& rect, int width)
{
    const int margin = std::max(0, rect.GetWidth() - width) / 2;
    return {rect.x1 + margin, rect.y1, rect.x2 - margin, rect.y2};
}

/// In the middle of the whole bar, or else, where buttons are in the way, of the room that they leave.
ZyRect Center(int width, const ZyRect& bar, const ZyRect& room)
{
    const ZyRect middle = Narrow(bar, width);
    return middle.x2 <= room.x2 ? middle : Narrow(room, width);
}
} // namespace

void ZyTexturedStyle::AttachToControl(ZyControl& control) const
{
    if (const ZyCaptionTextures* caption = GetCaptionTextures(control); caption && GetCaptionHeight(control) > 0)
        ZyCaptionPanel::Attach(control, caption->GetContentRect(control.GetCurrentSize().x));
    else
        control.SetCaptionPanel(nullptr);
    if (control.IsWindow())
        ZyAttachScrollBar(*control.GetWindow());
}

void ZyTexturedStyle::PaintCaptionText(const ZyControl& control, ZyDrawer& drawer,
                                       const ZyCaptionTextures& caption) const
{
    const ZyRect bar = ZyMove(caption.GetContentRect(control.GetCurrentSize().x), {0, caption.textOffset});
    ZyRect room = bar;
    if (const ZyControl* buttons = control.GetCaptionPanel())
        room.x2 = bar.x1 + buttons->GetLayoutRect().x2;
    const ZyClipScope clip(drawer, {room.x1, 0, room.x2, caption.height - 1});
    if (clip.IsEmpty())
        return;

    const auto place = [&](int width) { return caption.centersText ? Center(width, bar, room) : room; };
    const ZyColor color = ApplyState(caption.textColor, control.GetDrawState());
    if (control.HasCaptionContent())
    {
        ZyContentData content = control.GetCaptionContent();
        content.SetFont(caption.font).SetColor(color).SetAlignment(ZyAlignment::LeftCenter);
        return content.Draw(drawer, place(content.ComputeSize(drawer.GetStyle()).x));
    }
    const ZyFont& font = GetStdFont(caption.font);
    drawer.AlignedTextOut(font, place(ZyTextLayouter::MeasureText(font, control.GetCaption()).x), control.GetCaption(),
                          ZyTextMiddle | ZyTextSingleLine, color, caption.textOp);
}
