#pragma once

#include "gui/controls/ZyButton.h"

/// A button whose face shows a colour, without that colour's own transparency.
class ZyColorButton : public ZyButton
{
public:
    /// The colour may be a variable of the owner's, who calls Refresh after changing it.
    explicit ZyColorButton(ZyString name = {}, ZyValueRef<ZyColor> color = ZyColor::FromRGB(0xFFFFFF));

    using ZyButton::GetColor;
    ZyColor GetColor() const { return m_color.Get(); }
    void SetColor(ZyColor color); ///< Posts nothing.
    /// Keeps the colour in a variable of the owner's from now on.
    void BindColor(ZyValueRef<ZyColor> color);

    ZySize ComputeMinimalSize() override;
    void Paint(ZyDrawer& drawer) override;
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

private:
    ZyValueRef<ZyColor> m_color;
};

/// A colour button that opens the colour editor in a dialog. Its colour follows the editor at once and comes back when
/// the dialog is cancelled; OnNotify is posted for each of these changes.
class ZyColorSelectButton final : public ZyColorButton
{
public:
    using ZyColorButton::ZyColorButton;

protected:
    void HandleClick() override;

private:
    void Choose(ZyColor color);
};
