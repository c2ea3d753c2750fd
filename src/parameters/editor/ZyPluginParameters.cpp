#include "parameters/editor/ZyPluginParameters.h"

#include "core/text/ZyTranslate.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyScroller.h"

#include <algorithm>

namespace
{
using Side = ZyLayoutSide::Side;

/// Grows by its minimal width. It has its share also where it asks for no room.
class Column final : public ZyContainer
{
public:
    explicit Column(const char* name) : ZyContainer(name) { GetMeasuring().savesRatio = true; }
    ZySize ComputeMinimalSize() override { return {1, 1}; }
};

/// Without a layout it takes what the parent's layouts leave.
template <typename Area = ZyContainer>
ZyControl& AddArea(ZyControl& parent, const char* name, ZyLayout* layout = nullptr)
{
    auto& area = parent.AddChild<Area>(name);
    layout ? layout->AddControl(area) : parent.SetOverlayControl(&area);
    return area;
}

bool IsAdvanced(const std::shared_ptr<ZyParameter>& parameter)
{
    const ZyParameterLook::Panels panels = parameter->GetInfo().look.panels;
    return panels == ZyParameterLook::Panels::Advanced || panels == ZyParameterLook::Panels::Both;
}

/// The control, or else the first one inside it. False when none takes the focus.
bool Focus(ZyControl& control)
{
    control.SetFocus();
    return control.HasFocus() ||
           std::ranges::any_of(control.GetChildren(), [](const auto& child) { return Focus(*child); });
}
} // namespace

ZyPluginParameters::ZyPluginParameters(ZyString name, const ZyParameterSource& source, ZyEditReceiver& receiver,
                                       Options options)
    : ZyPanel(std::move(name), options.hasFrame), m_source(source), m_receiver(receiver), m_options(std::move(options))
{
    SetHelpContainer(true);
    ArrangeAreas(AddBaseArea());
    BuildParameterControls(m_source.ListParameters());
    m_grids->Update();
}

ZyPluginParameters::~ZyPluginParameters()
{
    m_advancedWindow = nullptr;
    ClearControls();
}

ZyControl& ZyPluginParameters::AddBaseArea()
{
    if (!m_options.scrolls)
        return AddArea(*this, "fillcontainer");
    auto& scroller = AddChild<ZyScroller>("container", ZyScroller::Bars::Vertical, ZyControlType::Empty);
    SetOverlayControl(&scroller);
    scroller.SetHelpContainer(true);
    return scroller.GetContainer();
}

void ZyPluginParameters::ArrangeAreas(ZyControl& base)
{
    using enum ZyPanelArrangement;
    const ZyPanelArrangement arrangement = m_options.grids.isAdvanced ? Plain : m_source.GetArrangement();
    if (arrangement == Plain || m_options.hasFixedArrangement)
    {
        const Side side = m_options.hasFixedArrangement ? Side::Left : Side::Top;
        m_standardArea = &AddArea(base, "standard", &base.AddLayout<ZyLayoutSide>(side));
        m_userArea = &AddArea(base, "user");
        return;
    }
    if (arrangement == TwoColumns || arrangement == TwoColumnsFixed)
        ArrangeColumns(base, arrangement == TwoColumnsFixed);
    else
        ArrangeDocked(base, arrangement == DockedRight);
    m_standardArea->GetPlacement().ratio.y = 0;
}

void ZyPluginParameters::ArrangeColumns(ZyControl& base, bool isRightFixed)
{
    ZyLayout& columns = base.AddLayout<ZyLayoutClient>(ZyAxis::X);
    ZyControl& left = AddArea<Column>(base, "left", &columns);
    m_rightArea = isRightFixed ? &AddArea(base, "right", &columns) : &AddArea<Column>(base, "right", &columns);
    if (isRightFixed)
        m_rightArea->GetPlacement().ratio.x = 0;
    ZyLayout& stack = left.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    m_standardArea = &AddArea(left, "standard", &stack);
    m_userArea = &AddArea(left, "user", &stack);
}

void ZyPluginParameters::ArrangeDocked(ZyControl& base, bool isRightDocked)
{
    ZyLayout& strip = base.AddLayout<ZyLayoutSide>(isRightDocked ? Side::Right : Side::Left);
    ZyLayout& stack = isRightDocked ? base.AddLayout<ZyLayoutClient>(ZyAxis::Y) : strip;
    m_standardArea = &AddArea(base, "standard", &stack);
    m_userArea = &AddArea(base, "user", &stack);
    m_rightArea = &AddArea(base, "right", isRightDocked ? &strip : nullptr);
}

void ZyPluginParameters::BuildParameterControls(ZyParameterSource::Parameters parameters)
{
    const std::vector<const ZyParameter*> collapsed = ListCollapsedGroups();
    ClearControls();
    m_parameters = std::move(parameters);
    m_grids.emplace(*m_standardArea, m_source, m_parameters, static_cast<ZyEditReceiver&>(*this), m_options.grids);
    for (const ZyParameter* const first : collapsed)
        if (ZyControl* const group = m_grids->FindGroup(first))
            group->SetCollapsed(true);
    if (!m_options.grids.isAdvanced && std::ranges::any_of(m_parameters, IsAdvanced))
        AddAdvancedButton();
    else
        m_advancedWindow = nullptr;
}

std::vector<const ZyParameter*> ZyPluginParameters::ListCollapsedGroups() const
{
    std::vector<const ZyParameter*> collapsed;
    for (const auto& parameter : m_parameters)
        if (const ZyControl* const group = m_grids->FindGroup(parameter.get()); group && group->IsCollapsed())
            collapsed.push_back(parameter.get());
    return collapsed;
}

void ZyPluginParameters::ClearControls()
{
    m_grids.reset();
    m_standardArea->DeleteChildren();
}

void ZyPluginParameters::AddAdvancedButton()
{
    auto& button = m_standardArea->AddChild<ZyButton>("AdvancedButton", ZyTranslate("Advanced settings"));
    button.SetFont(ZyStdFont::Large3);
    m_standardArea->AddLayout<ZyLayoutSide>(Side::Top).AddControl(button);
    button.OnClick.Connect(*this, [this] { ShowAdvancedWindow(); });
}

void ZyPluginParameters::ShowAdvancedWindow()
{
    const ZyString name = m_options.sourceName + "Advanced";
    const Options options{.grids = {.mode = m_options.grids.mode, .isAdvanced = true, .areGroupsCollapsable = true},
                          .scrolls = true};
    m_advancedWindow = std::make_unique<ZyWindow>(name);
    m_advancedWindow->SetCaption(ZyTranslate("Advanced settings"), ZyCaptionType::Large);
    auto& panel =
        m_advancedWindow->AddChild<ZyPluginParameters>(name, m_source, static_cast<ZyEditReceiver&>(*this), options);
    m_advancedWindow->SetOverlayControl(&panel);

    // At first it shows as much as the screen has room for, and sliders are long enough to be dragged.
    panel.UpdateMinimalSizes();
    const int frame = GetStyle().ScaleY(48);
    const int height = panel.m_standardArea->GetMinimalSize().y + frame;
    m_advancedWindow->SetSize({GetStyle().ScaleX(360), std::min(height, m_advancedWindow->GetWorkArea().GetHeight())});
    m_advancedWindow->ShowModeless(this);
}

void ZyPluginParameters::Refresh()
{
    if (auto parameters = m_source.ListParameters(); parameters != m_parameters)
    {
        if (IsHeld(parameters)) // It may be what decides how many there are, and the drag would end.
            return;
        const bool hadFocus = m_standardArea->HasFocus();
        const ZyParameter* const focused = m_grids->FindFocusedParameter();
        BuildParameterControls(std::move(parameters));
        InvalidateMinimalSize();
        m_grids->Update(); // What is not used can't take the focus.
        ZyControl* const sameControl = m_grids->FindControl(focused);
        if (hadFocus && !(sameControl && Focus(*sameControl)))
            Focus(*m_standardArea);
    }
    else
        m_grids->Update();
    if (m_advancedWindow && m_advancedWindow->IsOpen())
        m_advancedWindow->GetOverlayControl()->Refresh();
}

bool ZyPluginParameters::IsHeld(const ZyParameterSource::Parameters& parameters) const
{
    return m_held && std::ranges::any_of(parameters, [this](const auto& each) { return each.get() == m_held; });
}

void ZyPluginParameters::BeginEdit(const ZyAutomationAdapter& edited)
{
    m_held = &edited;
    m_receiver.BeginEdit(edited);
}

void ZyPluginParameters::EndEdit(const ZyAutomationAdapter& edited)
{
    m_held = nullptr;
    m_receiver.EndEdit(edited);
}

void ZyPluginParameters::SendEdit(const ZyAutomationAdapter& edited)
{
    m_receiver.SendEdit(edited);
    const auto found = std::ranges::find(m_parameters, &edited, [](const auto& each) { return each.get(); });
    OnPluginParameterChange.Post({{this}, static_cast<int>(found - m_parameters.begin())});
}
