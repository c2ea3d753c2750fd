#include "plugin/editor/ZyEditorWindow.h"

#include "core/ZyGuard.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/base/windows/ZyWindowUpdateLock.h"
#include "parameters/editor/ZyPluginParameters.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyEffectView.h"
#include "plugin/editor/ZySlotBar.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace
{
/// What is larger than the screen, host's frame included, would have buttons out of reach.
ZySize LimitToScreen(ZySize size, const ZyWindow& window)
try
{
    const ZyRect screen = window.GetWorkArea();
    return {std::min(size.x, screen.GetWidth() - 32), std::min(size.y, screen.GetHeight() - 96)};
}
catch (const std::exception&)
{
    return size; // Hosts ask for the size also where there is no display.
}
} // namespace

ZyEditorWindow::ZyEditorWindow(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin, ZySize size,
                               ZyPluginEditor::Fill fill, Kind kind)
    : ZyWindow(plugin->GetName(), kind),
      m_plugin(std::move(plugin)),
      m_leastSize(size),
      m_fill(std::move(fill)),
      m_mode(ZyPluginSettings::GetEditorMode()),
      m_root(AddChild<ZyContainer>("Editor")),
      m_slots(AddChild<ZySlotBar>(*m_plugin)),
      m_header(*this, *m_plugin, m_plugin->GetPresets()),
      m_settingsMenu(*this)
{
    SetSavesState(false);
    SetClosesOnEscape(false);
    auto& bottom = AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom);
    bottom.SetStaysInView(true);
    bottom.AddControl(m_slots);
    SetOverlayControl(&m_root);
    m_root.SetTabStop(true); // It has the first focus, so that no key that is meant for the host turns a knob.
    m_root.SetUsesParentHelp(true);
    m_header.GetSettingsButton().OnItem.Connect(*this, [this](const auto& click) { m_settingsMenu.Show(*click.item); });
    OnSizeWanted.Connect(*this, [this](const ZyOnSizeWantedParams& params) {
        m_plugin->ResizeEditor(m_hostScale.Want(params.size, IsDragging()));
    });
    ZyWindowSystem::Get().OnMouseHeld.Connect(*this, [this] {
        constexpr int longestWay = 8; // Of a change: from control to control, each of which posts it to the next.
        m_stepsToGestureEnd = longestWay;
        FollowMouse();
    });
    m_gestureEnds.Connect(*this, &ZyEditorWindow::FollowMouse);
    BuildContents();
    UpdateWindowLayout();
    TakeDefaultSize();
}

/// The controls go before the instance that they are bound to.
ZyEditorWindow::~ZyEditorWindow() { DeleteChildren(); }

void ZyEditorWindow::BuildContents()
{
    auto& parameters = m_root.AddChild<ZyPluginParameters>(
        "MainPluginParameters", m_plugin->GetEffect(), *m_plugin,
        ZyPluginParameters::Options{.grids = {.mode = m_mode}, .sourceName = m_plugin->GetName()});
    m_parameters = &parameters;
    m_root.SetOverlayControl(m_parameters);
    if (m_fill)
        m_view = m_fill(parameters.GetUserArea(), *m_plugin);
}

/// What has no room on the screen can be scrolled to. Before that, the editor shrinks below its usual least size.
ZySize ZyEditorWindow::LimitMinimalSize(ZySize needed)
{
    const ZySize limited = LimitToScreen(ZyMax(needed, GetStyle().Scale(m_leastSize)), *this);
    needed.y -= m_view ? m_view->GetSpareHeight() : 0;
    SetNeededHeight(limited.y < needed.y ? needed.y : 0);
    return limited;
}

void ZyEditorWindow::OnStyleChanged() { ReturnToChosenSize(); }

/// For other contents, or another style of them. The window is locked until it is measured, and grows to what it needs.
void ZyEditorWindow::ReturnToChosenSize() { ResizeForContents(m_hostScale.Restyle(GetSize(), GetMinimalSize())); }

void ZyEditorWindow::TakeDefaultSize()
{
    std::optional<ZySize> chosen = ZyPluginSettings::GetDefaultSize(m_plugin->GetName());
    if (chosen)
        chosen = LimitToScreen(*chosen, *this);
    AskFor(m_hostScale.Begin(GetMinimalSize(), m_leastSize, chosen));
}

void ZyEditorWindow::AskFor(ZySize size)
{
    SetRect(ZyRect::FromSize(GetPosition().x, GetPosition().y, size.x, size.y));
}

void ZyEditorWindow::RebuildEditor(ZyEditorMode mode)
{
    {
        const ZyWindowUpdateLock lock(*this);
        ReturnToChosenSize();
        m_mode = mode;
        m_view = nullptr;
        m_root.DeleteChildren();
        BuildContents();
    }
    MeasureAgain();
    ProcessUpdate();
}

void ZyEditorWindow::OnResized()
{
    const ZyRect screen = GetWorkArea();
    m_hostScale.Resize(GetCurrentSize(), {screen.GetWidth(), screen.GetHeight()}, IsDragging());
}

void ZyEditorWindow::SetHostSize(ZyHostSize size) { TakeHostSize(m_hostScale.Take(size)); }

void ZyEditorWindow::OpenIn(std::uintptr_t hostWindow)
{
    Close();
    m_hostScale.Open(GetCurrentSize(), GetMinimalSize());
    ZyWindowSystem::Get().SetTabletMode(ZyPluginSettings::IsTabletMode()); // Another program may have changed it.
    ProcessUpdate();
    IsEmbedded() ? ShowEmbedded(hostWindow) : ShowModeless(nullptr);
    m_plugin->SetEditorOpen(true);
    m_sharedEditCount = GetSharedEditCount();
    StartTimer(50ms);
}

void ZyEditorWindow::CloseEditor()
{
    StopTimer();
    m_plugin->SetEditorOpen(false);
    m_plugin->SetUserHolding(false);
    m_settingsMenu.CancelWork();
    Close();
    if (const std::optional<ZySize> kept = m_hostScale.GetKeptSize())
        SetSize(*kept); // Whether or not the host listens to an open editor, it asks a closed one.
    ZyGuard("ZyEditorWindow::CloseEditor", [this] {
        // A program change that still waits would else switch the slot whenever the editor opens again.
        m_plugin->ProcessUpdate();
        ReportSharedEdits();
    });
}

/// A gesture ends when the instance has heard of the last change before the release.
void ZyEditorWindow::FollowMouse()
{
    const bool isHeld = ZyWindowSystem::Get().IsMouseHeld();
    if (!isHeld && m_stepsToGestureEnd-- > 0)
        m_gestureEnds.Post({this});
    else
        m_plugin->SetUserHolding(isHeld);
}

void ZyEditorWindow::OnTimer()
{
    if (const std::optional<ZySize> missed = m_hostScale.TakeMissedSize())
        AskFor(*missed);
    ProcessUpdate();
    ReportSharedEdits();
}

unsigned ZyEditorWindow::GetSharedEditCount() const { return m_view ? m_view->GetSharedEditCount() : 0; }

/// The instance that stores such an edit may have no editor open.
void ZyEditorWindow::ReportSharedEdits()
{
    const unsigned count = GetSharedEditCount();
    if (std::exchange(m_sharedEditCount, count) != count)
        m_plugin->ReportStateChange();
}

void ZyEditorWindow::ProcessUpdate()
{
    m_plugin->ProcessUpdate();
    if (const unsigned revision = m_plugin->GetSettingsRevision();
        std::exchange(m_settingsRevision, revision) != revision)
    {
        m_settingsMenu.RefreshWindows();
        Relayout();
    }
    m_header.Update();
    m_parameters->Refresh();
    m_slots.Refresh();
    if (m_view)
        m_view->ProcessUpdate();
}
