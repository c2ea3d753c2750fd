// The text and the buttons of captions.

#include "gui/base/ZyControl.h"
#include "gui/style/ZyControlTextures.h"
#include "gui/style/ZyTexturedStyle.h"

void ZyTexturedStyle::AttachToControl(ZyControl&) const {}

void ZyTexturedStyle::PaintCaptionText(const ZyControl& control, ZyDrawer& drawer,
                                       const ZyCaptionTextures& caption) const
{
    const ZyRect rect = Move(caption.GetContentRect(control.GetCurrentSize().x), {0, caption.textOffset});
    drawer.AlignedTextOut(GetStdFont(caption.font), rect, control.GetCaption(), ZyTextMiddle | ZyTextSingleLine,
                          ApplyState(caption.textColor, control.GetDrawState()), caption.textOp);
}
