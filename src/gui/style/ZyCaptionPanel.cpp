#include "gui/style/ZyCaptionPanel.h"

#include "core/text/ZyFormatter.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/controls/ZyButton.h"

#include <algorithm>
#include <ranges>

namespace
{
constexpr int gap = 8;

/// The room beside a text would make the button of a lone icon oblong.
ZyContentData FitBorders(ZyContentData content)
{
    if (content.HasImage() && !content.HasSTML() && content.GetText().IsEmpty())
        content.SetBorders({2, 0});
    return content;
}

void ShowDescription(ZyButton& button, const ZyCaptionButton& description)
{
    button.SetContent(FitBorders(description.GetContent()));
    const auto& switched = description.GetSwitchedContent();
    button.SetSwitchedContent(switched ? FitBorders(*switched) : switched);
    button.SetHelp(description.GetHelp());
    button.Enable(description.IsEnabled());
}

/// The state lives in the description, which may have it bound to a variable.
ZyValueRef<bool> ShareState(ZyCaptionButton& description)
{
    return {[&description] { return description.IsOn(); },
            [&description](bool isOn) {
                if (isOn || description.CanSwitchOff())
                    description.SetOn(isOn);
            }};
}

void ConnectHelpButton(ZyButton& button, ZyControl& owner)
{
    for (const bool isRightClick : {false, true})
        (isRightClick ? button.OnRightClick : button.OnClick).Connect(owner, [&owner, isRightClick] {
            if (const auto& click = ZyWindowSystem::Get().GetServices().clickHelpButton; click && owner.GetWindow())
                click(owner, isRightClick);
        });
}
} // namespace

void ZyCaptionPanel::Attach(ZyControl& owner, const ZyRect& rect)
{
    std::vector<Source> sources = ListButtons(owner);
    const bool hasButtons = !sources.empty() || !owner.GetCaptionItems().empty();
    if (hasButtons != (owner.GetCaptionPanel() != nullptr))
        owner.SetCaptionPanel(hasButtons ? std::make_unique<ZyCaptionPanel>() : nullptr);
    if (!hasButtons)
        return;
    auto& panel = static_cast<ZyCaptionPanel&>(*owner.GetCaptionPanel());
    panel.SetPosition({rect.x1, rect.y1});
    panel.SetSize({rect.GetWidth(), rect.GetHeight()});
    panel.Update(std::move(sources));
}

ZyCaptionPanel::ZyCaptionPanel() : ZyPanel("CaptionPanel", false)
{
    SetFloating(true);
    SetIndependent(true);
    GetMeasuring().detectsMinimalSize = false;
    GetMeasuring().adaptsSize = false;
    SetStoresState(false);
    SetCollectsHelp(false);
    SetUsesParentHelp(true);
}

std::vector<ZyCaptionPanel::Source> ZyCaptionPanel::ListButtons(const ZyControl& owner)
{
    const auto isWanted = [&owner](CaptionButton button) { return (owner.GetCaptionButtons() & button) != 0; };
    std::vector<Source> sources;
    if (const ZyWindow* window = owner.GetWindow(); window == &owner)
    {
        if (isWanted(CloseButton))
            sources.emplace_back(Standard::Close);
        if (isWanted(MaximizeButton) && !window->IsCollapsed() && !window->IsEmbedded() &&
            !window->HasBackgroundPicture() && window->IsResizable(ZyAxis::X) && window->IsResizable(ZyAxis::Y))
            sources.emplace_back(Standard::Maximize);
        if (isWanted(MinimizeButton) && window->CanMinimize())
            sources.emplace_back(Standard::Minimize);
    }
    if (owner.IsCollapsable())
        sources.emplace_back(Standard::Collapse);
    if (isWanted(HelpButton) && !owner.UsesParentHelp() && owner.HasHelp())
        sources.emplace_back(Standard::Help);
    for (const auto& description : owner.GetCaptionItems() | std::views::reverse)
        if (description->IsVisible())
            sources.emplace_back(description.get());
    return sources;
}

/// Also to hidden ones, which may appear. Descriptions are only ever added, or go together with the panel.
void ZyCaptionPanel::ListenToNewDescriptions()
{
    const auto& descriptions = GetParent()->GetCaptionItems();
    for (; m_heardCount < descriptions.size(); ++m_heardCount)
        descriptions[m_heardCount]->OnChanged.Connect(*this, &ZyCaptionPanel::OnDescriptionChanged);
}

void ZyCaptionPanel::Update(std::vector<Source> sources)
{
    ListenToNewDescriptions();
    if (sources != m_sources)
        Rebuild(std::move(sources));
    Arrange();
}

void ZyCaptionPanel::OnDescriptionChanged()
{
    ZyControl* owner = GetParent();
    if (!owner)
        return;
    Update(ListButtons(*owner));
    Relayout();
}

void ZyCaptionPanel::Rebuild(std::vector<Source> sources)
{
    m_sources = std::move(sources);
    DeleteChildren();
    for (const Source& source : m_sources | std::views::reverse) // So that Tab goes from left to right.
        std::visit([this](auto button) { Add(button); }, source);
}

ZyButton& ZyCaptionPanel::AddButton(ZyString name, ZyContentData content)
{
    auto& button = AddChild<ZyButton>(std::move(name), FitBorders(std::move(content)));
    button.SetControlType(ZyControlType::CaptionButton);
    button.SetTabStop(false);
    button.GetPlacement().ratio.x = 0;
    return button;
}

void ZyCaptionPanel::Add(Standard standard)
{
    ZyControl& owner = *GetParent();
    ZyWindow* window = owner.GetWindow();
    const auto add = [&](const char* name, ZyStdIcon icon, const std::function<void()>& action) -> ZyButton& {
        ZyButton& button = AddButton(name, icon);
        button.OnClick.Connect(owner, action);
        button.OnRightClick.Connect(owner, action);
        return button;
    };
    switch (standard)
    {
    case Standard::Close:
        add("Close", ZyStdIcon::Close, [window] { window->CloseIfAllowed(); });
        break;
    case Standard::Maximize:
        add("Maximize", ZyStdIcon::Maximize, [window] {
            window->IsMaximized() ? window->Restore() : window->Maximize();
        }).BindCheck({[window] { return window->IsMaximized(); }, [](bool) {}});
        break;
    case Standard::Minimize:
        add("Minimize", ZyStdIcon::Minimize, [window] { window->Minimize(); });
        break;
    case Standard::Collapse:
        add("Collapse", ZyStdIcon::Collapse, [&owner] { owner.SetCollapsed(!owner.IsCollapsed()); });
        break;
    case Standard::Help:
        ConnectHelpButton(AddButton("Help", ZyStdIcon::Help), owner);
        break;
    }
}

void ZyCaptionPanel::Add(ZyCaptionButton* description)
{
    const auto& all = GetParent()->GetCaptionItems();
    const auto index = std::ranges::find(all, description, &std::unique_ptr<ZyCaptionButton>::get) - all.begin();
    ZyButton& button = AddButton(ZyFormat("Button{0}", index), {});
    button.SetTabStop(true); // Unlike the standard ones, it may be the only way to what it does.
    button.SetFocusedByClick(false);
    if (description->IsSwitchable())
        button.BindCheck(ShareState(*description));
    for (auto* click : {&button.OnClick, &button.OnRightClick})
        click->Connect(*description, [description] { description->Click(description->IsOn()); });
    description->SetControl(button);
}

/// Each button docks at the right of what the ones before it left, so the layout rectangle ends as the text's room.
void ZyCaptionPanel::Arrange()
{
    DeleteLayouts();
    for (std::size_t i = 0; i < m_sources.size(); ++i)
    {
        auto& button = static_cast<ZyButton&>(*GetChildren()[m_sources.size() - 1 - i]);
        if (const auto* description = std::get_if<ZyCaptionButton*>(&m_sources[i]))
        {
            ShowDescription(button, **description);
            if ((*description)->IsSeparated() && i > 0)
                AddLayout<ZyLayoutOccupyBorder>(ZySize{0, 0}, ZySize{gap, 0});
        }
        button.ApplyDefaultSize();
        auto& layout = AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right);
        layout.SetSpace(-GetStyle().GetMetric(ZyStyleMetric::DefLayoutSpace) / 2); // They stand closer than others.
        layout.AddControl(button);
    }
    UpdateMinimalSizes();
}
