#include "colors/ZyColorEditor.h"

#include "colors/ZyColorAttributes.h"
#include "colors/ZyColorButton.h"
#include "colors/ZyMakeColorBands.h"
#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyClipboard.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyStatic.h"
#include "gui/edits/ZyEdit.h"
#include "gui/values/ZyTracker.h"
#include "io/ZySettingsAttributes.h"
#include "io/values/ZyValueNumber.h"

namespace
{
constexpr char clipboardFormat[] = "TarvelonColor";

constexpr std::uint32_t palette[] = {0x808080, 0xFF0000, 0xFFFF00, 0x00FF00, 0x00FFFF, 0x0000FF, 0xFF00FF, 0xFFFFFF,
                                     0x000000, 0x800000, 0x808000, 0x008000, 0x008080, 0x000080, 0x800080, 0x404040};

template <typename Whole>
Whole WithPart(Whole whole, std::uint8_t Whole::*part, int value)
{
    whole.*part = static_cast<std::uint8_t>(value);
    return whole;
}

ZyColor ReadPreset(const ZyXMLItem& preset) { return ZyColor::ParseHex(preset.GetAttribute("value")); }

ZyContentData MakePresetPicture(const ZyXMLItem& preset, const ZyControl& view)
{
    return ZyMakeColorBands(std::array{ReadPreset(preset)}, view.GetStyle().Scale({48, 24}));
}
} // namespace

ZyColorEditor::ZyColorEditor(ZyString name, ZyValueRef<ZyColor> color, ZyControl* window)
    : ZyPanel(std::move(name)),
      m_color(std::move(color)),
      m_presets(DescribePresets()),
      m_presetBar(window ? *window : *this, m_presets, MakePresetPicture)
{
    using Mode = ZyColorEditorField::Mode;
    if (window)
        SetBorderless(true);
    else
        SetCaptionType(ZyCaptionType::Normal);
    SetCaptionButtons(0);
    SetStoresChildrenState(false);
    AddCaptionButtons(window ? *window : *this);
    AddPalette();
    AddField();

    AddLayout<ZyLayoutGrid>(2);
    AddChannelRow("Red", &ZyColor::red);
    AddChannelRow("Green", &ZyColor::green);
    AddChannelRow("Blue", &ZyColor::blue);
    AddChannelRow("Alpha", &ZyColor::alpha);
    ZyCheckBoxGroup modes;
    AddModeRow("Hue", Mode::Hue, &ZyHsv::hue, modes);
    AddModeRow("Saturation", Mode::Saturation, &ZyHsv::saturation, modes);
    AddModeRow("Value", Mode::Value, &ZyHsv::value, modes);
    AddHexRow();
    SetColor(GetColor());
}

ZyPresetKind ZyColorEditor::DescribePresets()
{
    return {.type = "zycolor",
            .store = [this](ZyXMLItem& preset) { preset.SetAttribute("value", GetTypedColor().ToHexString()); },
            .load = [this](const ZyXMLItem& preset) { Choose(ReadPreset(preset)); },
            .asksForName = false};
}

void ZyColorEditor::AddCaptionButtons(ZyControl& captioned)
{
    captioned.AddContent(std::make_unique<ZyCaptionButton>("copy", ZyStdIcon::ClipboardCopy))
        .OnItem.Connect(*this, [this] { CopyColor(); });
    captioned.AddContent(std::make_unique<ZyCaptionButton>("paste", ZyStdIcon::ClipboardPaste))
        .OnItem.Connect(*this, [this] { PasteColor(); });
    m_presetBar.AddRandomButton();
    m_presetBar.AddToCaption();
}

void ZyColorEditor::AddPalette()
{
    auto& grid = AddLayout<ZyLayoutGrid>(8);
    for (const std::uint32_t rgb : palette)
    {
        auto& swatch = AddChild<ZyColorButton>(ZyString(), ZyColor::FromRGB(rgb));
        swatch.OnClick.Connect(*this, [this, rgb] { Choose(ZyColor::FromRGB(rgb)); });
        grid.AddControl(swatch);
    }
}

void ZyColorEditor::AddField()
{
    m_field = &AddChild<ZyColorEditorField>("field");
    m_field->OnNotify.Connect(*this, [this] { ChooseHsv(m_field->GetHsv()); });
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left).AddControl(*m_field);
}

void ZyColorEditor::AddChannelRow(const char* name, std::uint8_t ZyColor::*channel)
{
    GetLastLayout()->AddControl(AddChild<ZyStatic>(ZyString(name) + "label", ZyTranslate(name)));
    AddSlider(name, {[this, channel] { return GetColor().*channel; },
                     [this, channel](int value) { Choose(WithPart(GetColor(), channel, value)); }});
}

void ZyColorEditor::AddModeRow(const char* name, ZyColorEditorField::Mode mode, std::uint8_t ZyHsv::*component,
                               ZyCheckBoxGroup& modes)
{
    auto& box = AddChild<ZyCheckBox>(ZyString(name) + "label", ZyTranslate(name));
    box.SetCheck(mode == m_field->GetMode());
    box.GetPlacement().ratio.x = 0;
    box.OnNotify.Connect(*this, [this, mode] { m_field->SetMode(mode); });
    modes.Add(box);
    GetLastLayout()->AddControl(box);
    AddSlider(name, {[this, component] { return m_field->GetHsv().*component; },
                     [this, component](int value) { ChooseHsv(WithPart(m_field->GetHsv(), component, value)); }});
}

void ZyColorEditor::AddSlider(const char* name, ZyValueRef<int> variable)
{
    auto value = std::make_unique<ZyValueNumber<int>>(std::move(variable), 0, 255);
    value->SetIncrements(1, 10);
    value->SetDefaultValue(128);
    auto& slider = AddChild<ZyTracker>(name, std::move(value));
    slider.SetMinimalClientSize({64, 0});
    slider.SetUsesParentHelp(true);
    GetLastLayout()->AddControl(slider);
    m_sliders.push_back(&slider);
}

void ZyColorEditor::AddHexRow()
{
    m_hex = &AddChild<ZyEdit>("hex");
    m_hex->SetMinimalClientSize({200, 0}); // The sliders above it get as wide.
    m_hex->OnEnter.Connect(*this, [this] { TakeHexText(); });
    ZyStatic::CreateLabel(*this, ZyTranslate("Hex"), *m_hex);
}

// Changing the colour.

void ZyColorEditor::SetColor(ZyColor color)
{
    m_color.Set(color);
    m_field->SetColor(color);
    ShowColor();
}

void ZyColorEditor::BindColor(ZyValueRef<ZyColor> color)
{
    m_color = std::move(color);
    SetColor(GetColor());
}

void ZyColorEditor::Choose(ZyColor color)
{
    SetColor(color);
    PostNotify();
}

void ZyColorEditor::ChooseHsv(ZyHsv hsv)
{
    ZyColor color = GetColor();
    ZyHsvToRgb(color, hsv);
    m_color.Set(color);
    m_field->SetHsv(hsv);
    ShowColor();
    PostNotify();
}

void ZyColorEditor::ShowColor()
{
    for (ZyTracker* slider : m_sliders)
        slider->Refresh();
    m_hex->SetText(GetColor().ToHexString());
    InvalidateRect(GetLayoutRect());
}

ZyColor ZyColorEditor::GetTypedColor() const { return ZyColor::ParseTyped(m_hex->GetText()).value_or(GetColor()); }

void ZyColorEditor::TakeHexText()
{
    if (const ZyColor typed = GetTypedColor(); typed != GetColor())
        Choose(typed);
    else
        m_hex->SetText(GetColor().ToHexString());
}

void ZyColorEditor::FocusHexText()
{
    m_hex->SetFocus();
    m_hex->SelectAll();
}

void ZyColorEditor::CopyColor()
try
{
    ZyXMLItem item("ZyColor");
    item.SetText(GetTypedColor().ToHexString());
    ZyClipboard::SetItem(clipboardFormat, item);
}
catch (const ZyException&)
{
    // The clipboard keeps what it had.
}

void ZyColorEditor::PasteColor()
try
{
    Choose(ZyColor::ParseHex(ZyClipboard::GetItem(clipboardFormat).GetText()));
}
catch (const ZyException&)
{
    // The clipboard holds no colour.
}

// Look and state.

ZySize ZyColorEditor::ComputeMinimalSize() { return GetStyle().Scale({32, 32}); }

void ZyColorEditor::Paint(ZyDrawer& drawer)
{
    drawer.FillRectangle(GetLayoutRect(), GetColor(), ZyColorOp::Alphablend);
}

void ZyColorEditor::LoadFromXml(const ZyXMLItem& item)
{
    SetColor(ZyReadColor(item, ZyColorAttributes().color, GetColor()));
    ZyPanel::LoadFromXml(item);
}

void ZyColorEditor::LoadState(const ZyXMLItem& state)
{
    ZyPanel::LoadState(state);
    SetColor(ZyReadColor(state, "color", GetColor()));
}

bool ZyColorEditor::StoreState(ZyXMLItem& state) const
{
    ZyPanel::StoreState(state);
    state.SetAttribute("color", GetColor().ToHexString());
    return true;
}
