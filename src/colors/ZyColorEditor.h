#pragma once

#include "colors/ZyColorEditorField.h"
#include "gui/controls/ZyPanel.h"
#include "io/values/ZyValueRef.h"
#include "presets/editor/ZyPresetBar.h"

class ZyCheckBoxGroup;
class ZyEdit;
class ZyTracker;

/// Lets the user pick a colour: from a palette, on a field, with sliders, as hexadecimal text, from presets or
/// from the clipboard. The room that these leave shows the colour. OnNotify is posted after each change by the user.
class ZyColorEditor final : public ZyPanel
{
public:
    /// The colour may be a variable of the owner's. An editor that fills a window is given that window: it then has no
    /// frame, and its buttons stand in the window's caption.
    explicit ZyColorEditor(ZyString name = {}, ZyValueRef<ZyColor> color = ZyColor::FromRGB(0xFFFFFF),
                           ZyControl* window = nullptr);

    using ZyPanel::GetColor;
    ZyColor GetColor() const { return m_color.Get(); }
    void SetColor(ZyColor color); ///< Posts nothing.
    /// Keeps the colour in a variable of the owner's from now on.
    void BindColor(ZyValueRef<ZyColor> color);

    /// Also between programs. Without a clipboard, or a colour on it, nothing happens.
    void CopyColor();
    void PasteColor();
    /// Takes what has been typed as hexadecimal text, as Enter does.
    void TakeHexText();
    void FocusHexText();

    ZySize ComputeMinimalSize() override;
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    void Paint(ZyDrawer& drawer) override;

private:
    ZyPresetKind DescribePresets();
    void AddCaptionButtons(ZyControl& captioned);
    void AddPalette();
    void AddField();
    void AddChannelRow(const char* name, std::uint8_t ZyColor::*channel);
    void AddModeRow(const char* name, ZyColorEditorField::Mode mode, std::uint8_t ZyHsv::*component,
                    ZyCheckBoxGroup& modes);
    void AddSlider(const char* name, ZyValueRef<int> value);
    void AddHexRow();

    void Choose(ZyColor color);
    void ChooseHsv(ZyHsv hsv);
    void ShowColor();
    ZyColor GetTypedColor() const; ///< Also before the Enter.

    ZyValueRef<ZyColor> m_color;
    /// Keeps hue, saturation and value as the user set them: converting them back from the colour would move them.
    ZyColorEditorField* m_field = nullptr;
    std::vector<ZyTracker*> m_sliders;
    ZyEdit* m_hex = nullptr;
    ZyPresetManager m_presets;
    ZyPresetBar m_presetBar;
};
