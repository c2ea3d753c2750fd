// The colour editor, colour buttons and vector editors.

#include "colors/ZyColorButton.h"
#include "colors/ZyColorEditor.h"
#include "core/text/ZyFormatter.h"
#include "gallery/PageParts.h"
#include "gui/values/ZyVector2DEditor.h"

namespace
{
/// Logs "<name> is RRGGBBAA".
template <typename T>
T& LogColors(T& control, const ZyGalleryLog& log)
{
    // Works for each control that has OnNotify, GetName and GetColor. The control is both the
    // target and what the handler reads, and the colour is fetched when the handler runs, so the
    // log shows the new one. The log is copied, since the handler outlives this call.
    control.OnNotify.Connect(
        control, [&control, log](const auto&) { log(control.GetName() + " is " + control.GetColor().ToHexString()); });
    return control;
}
} // namespace

void FillColorsPage(ZyControl& page, const ZyGalleryLog& log)
{
    BeginRow(page);
    LogColors(AddToLayout<ZyColorEditor>(page, "Editor", ZyColor::FromRGB(0x20BCB2)), log).SetCaption("Color editor");

    BeginRow(page);
    ZyPanel& buttons = AddTitledPanel(page, "Color buttons");
    BeginRow(buttons);
    LogColors(AddToLayout<ZyColorSelectButton>(buttons, "Select", ZyColor::FromRGB(0x5B7DF0)), log);
    LogColors(AddToLayout<ZyColorSelectButton>(buttons, "Flat", ZyColor::FromRGB(0xCF58A5)), log).SetBorderless(true);
    // Not passed to LogColors, since a disabled button gives the user no way to change its colour.
    AddToLayout<ZyColorSelectButton>(buttons, "Disabled", ZyColor::FromRGB(0xF2BA2C)).Enable(false);

    ZyPanel& vectors = AddTitledPanel(page, "Vector editor");
    BeginRow(vectors);
    // A vector of length 1, as 0.6 * 0.6 + 0.8 * 0.8 = 1.
    auto& vector = AddToLayout<ZyVector2DEditor>(vectors, "Vector", ZyPointF{0.6, 0.8});
    vector.SetYUp(true);
    // LogColors does not fit here, because the value is a pair of numbers and not a colour.
    vector.OnNotify.Connect(vector, [&vector, log](const auto&) {
        log(ZyFormat("Vector is {0;.02} {1;.02}", vector.GetValue().x, vector.GetValue().y));
    });
}
