#include "gui/style/editor/ZyStyleWindow.h"

#include "colors/ZyColorButton.h"
#include "colors/ZyMakeColorBands.h"
#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyStatic.h"
#include "gui/style/ZyBaseStyle.h"
#include "io/ZySettingsAttributes.h"
#include "presets/editor/ZyPresetBar.h"

namespace
{
using MainColors = decltype(ZyStyleSettings::mainColors);

constexpr const char* colorLabels[] = {"General control background", "Control title background",
                                       "Background of editors", "Highlight of selectors"};

ZyString GetPresetAttribute(std::size_t index) { return "value" + ZyString::FromUnsigned(index); }

void StorePreset(ZyXMLItem& preset, const MainColors& colors)
{
    for (std::size_t index = 0; index < colors.size(); ++index)
        preset.SetAttribute(GetPresetAttribute(index), colors[index].ToHexString());
}

/// Colours that the preset lacks stay as they are.
void ReadPreset(const ZyXMLItem& preset, MainColors& colors)
{
    for (std::size_t index = 0; index < colors.size(); ++index)
        colors[index] = ZyReadColor(preset, GetPresetAttribute(index), colors[index]);
}

ZyContentData MakePresetPicture(const ZyXMLItem& preset, const ZyControl& view)
{
    MainColors colors;
    colors.fill(ZyColor::FromRGB(0x000000));
    ReadPreset(preset, colors);
    return ZyMakeColorBands(colors, view.GetStyle().Scale({24, 24}));
}
} // namespace

ZyStyleWindow::ZyStyleWindow(ZyBaseStyle& style)
    : ZyDialogWindow("ZyBaseStyleConfiguration", ZyTranslate("Style configuration")),
      m_edited(style),
      m_restore(style.RememberState()),
      m_presets(DescribePresets())
{
    SetStoresChildrenState(false);
    m_presets.OnNotify.Connect(*this, [this] { Notify(); });
    // At once, and not when ShowModal returns: that also waits for the dialogs of other editors.
    OnClose.Connect(*this, [this] {
        if (GetResult() != ZyModalValue::Ok && m_isChanged)
            Change(m_restore);
    });
}

ZyStyleWindow::~ZyStyleWindow() = default;

ZyPresetKind ZyStyleWindow::DescribePresets()
{
    const auto load = [this](const ZyXMLItem& preset) {
        ZyStyleSettings settings = m_edited.GetSettings();
        ReadPreset(preset, settings.mainColors);
        Change([&] { m_edited.SetSettings(settings); });
    };
    return {.type = "zybasestyleconfiguration",
            .store = [this](ZyXMLItem& preset) { StorePreset(preset, m_edited.GetSettings().mainColors); },
            .load = load,
            .asksForName = false};
}

void ZyStyleWindow::AddMainColors(ZyControl& parent)
{
    m_presetBar = std::make_unique<ZyPresetBar>(parent, m_presets, MakePresetPicture);
    m_presetBar->AddToCaption();
    parent.AddLayout<ZyLayoutGrid>(4);
    for (std::size_t index = 0; index < std::size(colorLabels); ++index)
        AddMainColor(parent, index);
}

void ZyStyleWindow::AddMainColor(ZyControl& parent, std::size_t index)
{
    const ZyString number = ZyString::FromUnsigned(index);
    auto& button = parent.AddChild<ZyColorSelectButton>(
        "maincoloreditor" + number,
        ZyValueRef<ZyColor>([this, index] { return m_edited.GetSettings().mainColors[index]; },
                            [this, index](ZyColor color) { SetMainColor(index, color); }));
    button.SetCaption(ZyFormat(ZyTranslate("Main color {0}"), number), ZyCaptionType::Normal);
    button.SetHelp(ZyTranslate("<name>Color button</name> shows a color editor to configure particular color."));
    button.SetMinimalClientSize({0, 32});
    button.SetStoresState(false);
    ZyStatic::CreateLabel(parent, ZyTranslate(colorLabels[index]), button);
}

void ZyStyleWindow::SetMainColor(std::size_t index, ZyColor color)
{
    ZyStyleSettings settings = m_edited.GetSettings();
    settings.mainColors[index] = color;
    Change([&] { m_edited.SetSettings(settings); });
}

void ZyStyleWindow::AddOkAndCancel(ZyButtonRow& row)
{
    row.Add("ok", ZyStdIcon::Ok, ZyModalValue::Ok)
        .SetHelp(ZyTranslate("<name><img icon=ok> button</name> accepts the settings and closes the window."));
    row.Add("cancel", ZyStdIcon::Cancel, ZyModalValue::Cancel)
        .SetHelp(ZyTranslate("<name><img icon=cancel> button</name> cancels any changes."));
}

void ZyStyleWindow::Change(const std::function<void()>& change)
try
{
    change();
    NoteChange();
}
catch (const ZyException& failure)
{
    ShowError(failure.GetMessage());
}
