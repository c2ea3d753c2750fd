#include "colors/ZyColorButton.h"

#include "colors/ZyColorAttributes.h"
#include "colors/ZyColorEditor.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyDialogWindow.h"
#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyButtonRow.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

namespace
{
class ColorDialog final : public ZyDialogWindow
{
public:
    ColorDialog(ZyString name, ZyColor color)
        : ZyDialogWindow(std::move(name), ZyTranslate("Select a color")),
          editor(AddChild<ZyColorEditor>("editor", color, this))
    {
        SetOverlayControl(&editor);
        ZyButtonRow::AddOkCancelButtons(*this);
        SetStoresChildrenState(false);
        editor.FocusHexText();
    }

    ZyVector2DT<bool> GetAdaptSize() const override { return {false, false}; }

    ZyColorEditor& editor;
};

} // namespace

ZyColorButton::ZyColorButton(ZyString name, ZyValueRef<ZyColor> color)
    : ZyButton(std::move(name)), m_color(std::move(color))
{}

void ZyColorButton::SetColor(ZyColor color)
{
    if (m_color.Set(color))
        Invalidate();
}

void ZyColorButton::BindColor(ZyValueRef<ZyColor> color)
{
    m_color = std::move(color);
    Invalidate();
}

ZySize ZyColorButton::ComputeMinimalSize() { return GetStyle().Scale({32, 16}); }

void ZyColorButton::Paint(ZyDrawer& drawer)
{
    const ZyStyle& style = GetStyle();
    const ZyRect frame = ZyShrink(style.MoveContentWhenPressed(*this, GetClientRect()), style.ScaleY(4));
    const ZyColor frameColor = GetColor(ZyStdColor::Shape);
    ZyColor fill = GetColor();
    fill.alpha = frameColor.alpha;
    drawer.Rectangle(frame, frameColor, ZyColorOp::Alphablend);
    drawer.FillRectangle(ZyShrink(frame, 1), fill, ZyColorOp::Alphablend);
}

void ZyColorButton::LoadFromXml(const ZyXMLItem& item)
{
    SetColor(ZyReadColor(item, ZyColorAttributes().color, GetColor()));
    ZyButton::LoadFromXml(item);
}

void ZyColorButton::LoadState(const ZyXMLItem& state)
{
    ZyButton::LoadState(state);
    SetColor(ZyReadColor(state, "color", GetColor()));
}

bool ZyColorButton::StoreState(ZyXMLItem& state) const
{
    ZyButton::StoreState(state);
    state.SetAttribute("color", GetColor().ToHexString());
    return true;
}

void ZyColorSelectButton::HandleClick()
{
    const ZyControlHold hold(*this);
    ZyColorButton::HandleClick();

    const ZyColor before = GetColor();
    ColorDialog dialog(GetName() + "Editor", before);
    ZyColor shown = before; // By this dialog. Meanwhile another editor may choose a colour, too.
    dialog.editor.OnNotify.Connect(*this, [&] {
        if (dialog.IsOpen())
            Choose(shown = dialog.editor.GetColor());
    });
    // Not after ShowModal: that waits for dialogs of other editors, too, and the owner's variable may be gone by then.
    dialog.OnClose.Connect(*this, [&] {
        dialog.editor.TakeHexText();
        const ZyColor result = dialog.GetResult() == ZyModalValue::Ok ? dialog.editor.GetColor() : before;
        // Where nothing has been chosen here, the other editor's colour stays.
        const bool isOurs = result != before || GetColor() == shown;
        Choose(isOurs ? result : GetColor());
    });
    dialog.ShowModal(this);
}

void ZyColorSelectButton::Choose(ZyColor color)
{
    SetColor(color);
    PostNotify();
}
