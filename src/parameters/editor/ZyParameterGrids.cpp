#include "parameters/editor/ZyParameterGrids.h"

#include "gui/base/ZyCaptionButton.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyPanel.h"
#include "gui/controls/ZyStatic.h"
#include "parameters/ZyPanelParameters.h"
#include "parameters/ZyParameterBool.h"
#include "parameters/editor/ZyParameterControl.h"
#include "presets/editor/ZyPresetBar.h"

#include <algorithm>
#include <map>
#include <utility>

namespace
{
using Side = ZyLayoutSide::Side;

class GroupPanel final : public ZyPanel
{
public:
    using ZyPanel::ZyPanel;

    void OfferPresets(ZyPresetManager& presets)
    {
        m_presetBar.emplace(*this, presets);
        m_presetBar->AddRandomButton();
        m_presetBar->AddIconToCaption();
    }

private:
    std::optional<ZyPresetBar> m_presetBar;
};

bool IsSwitch(const ZyParameter& parameter) { return dynamic_cast<const ZyParameterBool*>(&parameter) != nullptr; }

void AddIcon(ZyControl& panel, std::shared_ptr<const ZyBitmap> icon)
{
    panel.AddLayout<ZyLayoutSide>(Side::Right)
        .AddControl(panel.AddChild<ZyStatic>("icon", ZyImageSource(std::move(icon))));
}
} // namespace

ZyParameterGrids::ZyParameterGrids(ZyControl& area, const ZyParameterSource& source,
                                   const ZyParameterSource::Parameters& parameters, ZyEditReceiver& receiver,
                                   const Options& options)
    : m_area(area), m_source(source), m_receiver(receiver), m_options(options)
{
    const std::vector<ZyParameter*> ordered = Order(parameters);
    if (ordered.empty())
        return;
    const auto firstGroup = std::ranges::find_if(
        ordered, [this](const ZyParameter* each) { return IsShown(*each) && each->GetInfo().startsGroup; });
    if (firstGroup != ordered.end() && (*firstGroup)->GetInfo().look.isStacked[options.mode])
        BeginMainContainer();
    m_usualColumns = std::max(1, ordered.front()->GetInfo().look.columns[options.mode]);
    BeginGrid(m_usualColumns);
    for (std::size_t position = 0; position < ordered.size(); ++position)
    {
        if (IsShown(*ordered[position]))
            Add(*ordered[position], position);
    }
}

/// Each parameter moves once, in the order in which they stand at that moment.
auto ZyParameterGrids::Order(const ZyParameterSource::Parameters& parameters) const -> std::vector<ZyParameter*>
{
    std::vector<ZyParameter*> ordered;
    std::map<const ZyParameter*, int> moves;
    for (const auto& parameter : parameters)
    {
        ordered.push_back(parameter.get());
        moves[parameter.get()] = parameter->GetInfo().look.move[m_options.mode];
    }
    for (std::ptrdiff_t position = 0; position < std::ssize(ordered);)
    {
        ZyParameter* const parameter = ordered[position];
        const int move = std::exchange(moves[parameter], 0);
        ordered.erase(ordered.begin() + position);
        ordered.insert(ordered.begin() + std::clamp<std::ptrdiff_t>(position + move, 0, std::ssize(ordered)),
                       parameter);
        if (move <= 0)
            ++position;
    }
    return ordered;
}

bool ZyParameterGrids::IsShown(const ZyParameter& parameter) const
{
    using Panels = ZyParameterLook::Panels;
    const Panels panels = parameter.GetInfo().look.panels;
    return panels == Panels::Both || panels == (m_options.isAdvanced ? Panels::Advanced : Panels::Main);
}

/// The parameters before the first group share its row.
void ZyParameterGrids::BeginMainContainer()
{
    m_container = &m_area.AddChild<ZyContainer>("MainContainer");
    m_groupRow = &m_area.AddLayout<ZyLayoutSide>(Side::Top);
    m_groupRow->AddControl(*m_container);
}

/// A column is a pair of cells, for a label and its control.
void ZyParameterGrids::BeginGrid(int columns)
{
    m_grid = &m_container->AddLayout<ZyLayoutGrid>(2 * columns);
    m_grid->SetRowBreak(2);
}

void ZyParameterGrids::Add(ZyParameter& parameter, std::size_t position)
{
    const ZyParameterInfo& info = parameter.GetInfo();
    if (info.startsGroup)
    {
        ZyControl& panel = AddGroup(parameter, position);
        if (IsSwitch(parameter))
        {
            ZyCaptionButton& button = AddCaptionSwitch(panel, "enable", ZyStdIcon::Enable, parameter);
            return m_views.push_back({.parameter = &parameter, .control = &panel, .button = &button});
        }
        if (dynamic_cast<const ZyParameterGroup*>(&parameter))
            return m_views.push_back({.parameter = &parameter, .control = &panel});
    }
    else if (const int columns = info.look.columns[m_options.mode]; columns > 0 && position > 0)
        BeginGrid(columns);

    if (IsSwitch(parameter) && info.look.control == ZyParameterLook::Control::CaptionButton && m_framedGroup)
    {
        ZyCaptionButton& button = AddCaptionSwitch(*m_framedGroup, ZyGetControlName(parameter), info.name, parameter);
        button.SetHelp(info.help);
        m_views.push_back({.parameter = &parameter, .button = &button});
    }
    else
        AddControl(parameter, position);
}

void ZyParameterGrids::AddControl(ZyParameter& parameter, std::size_t position)
{
    const auto [control, needsLabel] = ZyCreateParameterControl(parameter, m_receiver, m_options.mode, *m_container);
    if (dynamic_cast<const ZyParameterAction*>(&parameter))
        control.SetName("Button" + ZyString::FromUnsigned(position));
    if (needsLabel)
        AddLabel(parameter.GetInfo(), control);
    else
    {
        m_grid->AddControl(control);
        control.GetPlacement().columns = 2;
        m_grid->SkipCells();
    }
    m_views.push_back({.parameter = &parameter, .control = &control});
}

void ZyParameterGrids::AddLabel(const ZyParameterInfo& info, ZyControl& control)
{
    const std::uint8_t placement =
        m_options.mode == ZyEditorMode::Sliders ? ZyContentData::singleLine : ZyContentData::singleLine | ZyTextCenter;
    ZyStatic& label = ZyStatic::CreateLabel(*m_container, ZyContentData(info.name, placement), control);
    label.GetPlacement().border.x = 2;
    if (m_options.mode == ZyEditorMode::Knobs)
        label.GetPlacement().alignment = ZyAlignment::Center;
    if (info.look.hasBoldLabel)
        label.SetFont(ZyStdFont::Bold);
}

ZyControl& ZyParameterGrids::AddGroup(ZyParameter& parameter, std::size_t position)
{
    const ZyParameterInfo& info = parameter.GetInfo();
    const ZyParameterLook& look = info.look;
    const bool isStacked = look.isStacked[m_options.mode];
    ZyLayout& row = ChooseGroupRow(isStacked);
    auto& panel = m_area.AddChild<GroupPanel>("Group" + ZyString::FromUnsigned(position), look.isFramed);
    row.AddControl(panel);
    panel.SetMinimalClientSize({195, 0});
    panel.SetCaption(info.name, ZyCaptionType::Small);
    panel.SetCollapsable(look.isCollapsable || m_options.areGroupsCollapsable);
    panel.SetHelp(info.help);
    if (info.help.IsEmpty())
        panel.SetCaptionButtons(panel.GetCaptionButtons() & ~ZyControl::HelpButton);
    if (look.isFramed)
        m_framedGroup = &panel;
    else if (isStacked)
        panel.AddLayout<ZyLayoutOccupyBorder>(ZySize{8, 0}, ZySize{0, 0});
    if (look.icon)
        AddIcon(panel, look.icon);
    if (ZyPresetManager* const presets = m_source.GetGroupPresets(parameter))
        panel.OfferPresets(*presets);

    m_container = &panel;
    BeginGrid(look.columns[m_options.mode] > 0 ? look.columns[m_options.mode] : m_usualColumns);
    return panel;
}

ZyLayout& ZyParameterGrids::ChooseGroupRow(bool isStacked)
{
    if (!m_groupRow || !isStacked)
        m_groupRow = &m_area.AddLayout<ZyLayoutSide>(Side::Top);
    return *m_groupRow;
}

ZyCaptionButton& ZyParameterGrids::AddCaptionSwitch(ZyControl& panel, ZyString name, ZyContentData content,
                                                    ZyParameter& parameter)
{
    auto button = std::make_unique<ZyCaptionButton>(std::move(name), std::move(content), true,
                                                    ZyBindParameter<bool>(parameter, m_receiver));
    button->SetStoresState(false);
    return panel.AddContent(std::move(button));
}

void ZyParameterGrids::Update()
{
    for (View& view : m_views)
    {
        const unsigned revision = view.parameter->GetRevision();
        if (std::exchange(view.shownRevision, revision) != revision)
            ShowValue(view);
        const bool isUsed = m_source.IsParameterUsed(*view.parameter);
        view.control ? view.control->Enable(isUsed) : view.button->Enable(isUsed);
    }
}

const ZyParameter* ZyParameterGrids::FindFocusedParameter() const
{
    const ZyParameter* focused = nullptr;
    for (const View& view : m_views)
        if (view.control && view.control->HasFocus())
            focused = view.parameter; // A group's panel comes before what is in it.
    return focused;
}

ZyControl* ZyParameterGrids::FindControl(const ZyParameter* parameter) const
{
    const auto found = std::ranges::find(m_views, parameter, [](const View& view) { return view.parameter; });
    return found != m_views.end() ? found->control : nullptr;
}

ZyControl* ZyParameterGrids::FindGroup(const ZyParameter* first) const
{
    ZyControl* const control = FindControl(first);
    if (!control || !first->GetInfo().startsGroup)
        return nullptr;
    return control->GetParent() != &m_area ? control->GetParent() : control; // A number lies in its group.
}

void ZyParameterGrids::ShowValue(const View& view)
{
    if (view.button)
        view.button->Refresh();
    if (view.control && view.button)
        view.control->EnableChildren(view.button->IsOn());
    else if (view.control)
        view.control->Refresh();
}
