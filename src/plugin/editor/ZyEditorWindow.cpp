#include "plugin/editor/ZyEditorWindow.h"

#include "core/ZyEntryPoint.h"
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
/// A size that was stored on a wider screen would put the header's buttons out of reach.
int LimitToScreen(int width, const ZyWindow& window)
try
{
    return std::min(width, window.GetWorkArea().GetWidth() - 32);
}
catch (const std::exception&)
{
    return width; // Hosts ask for the size also where there is no display.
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
      m_header(*this, *m_plugin, m_plugin->GetPresets()),
      m_settingsMenu(*this)
{
    SetSavesState(false);
    SetClosesOnEscape(false);
    SetOverlayControl(&m_root);
    m_root.SetTabStop(true); // It has the first focus, so that no key that is meant for the host turns a knob.
    m_header.GetSettingsButton().OnItem.Connect(*this, [this](const auto& click) { m_settingsMenu.Show(*click.item); });
    OnSizeWanted.Connect(*this, [this](const ZyOnSizeWantedParams& params) {
        if (params.size != m_keptSize)
            m_keptSize.reset();
        const ZyHostSize wanted = m_hostScale.ToHost(params.size);
        m_hostScale.Tell(wanted);
        m_plugin->ResizeEditor(wanted);
    });
    BuildContents();
    UpdateWindowLayout();
    TakeDefaultSize();
    m_hostScale.Tell(GetHostSize());
}

/// The controls go before the instance that they are bound to.
ZyEditorWindow::~ZyEditorWindow() { m_root.DeleteChildren(); }

void ZyEditorWindow::BuildContents()
{
    auto& parameters = m_root.AddChild<ZyPluginParameters>(
        "MainPluginParameters", m_plugin->GetEffect(), *m_plugin,
        ZyPluginParameters::Options{.grids = {.mode = m_mode}, .sourceName = m_plugin->GetName()});
    m_parameters = &parameters;
    m_root.SetOverlayControl(m_parameters);
    m_slots = &m_root.AddChild<ZySlotBar>(*m_plugin);
    m_root.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom).AddControl(*m_slots);
    m_view = m_fill(parameters.GetUserArea(), *m_plugin);
}

ZySize ZyEditorWindow::ComputeMinimalSize()
{
    return GetStyle().Scale(m_leastSize) - GetStyle().ClientToControlSize(*this, {0, 0});
}

/// A window that a larger style has blown up comes back to its former size with a smaller one.
void ZyEditorWindow::OnStyleChanged()
{
    m_keptSize.reset();
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        int& chosen = At(m_chosenSize, axis);
        if (const int length = At(GetSize(), axis); length > At(GetMinimalSize(), axis))
            chosen = length;
        else if (chosen > length)
            chosen = 0;
    }
    const ZyWindowUpdateLock lock(*this); // The window is measured next, and grows to what it needs.
    SetClientSize(m_chosenSize);
}

/// Without one that the user has chosen, the host makes of the least size what it makes of any.
void ZyEditorWindow::TakeDefaultSize()
{
    const ZySize least = GetMinimalSize();
    m_keptSize = ZyPluginSettings::GetDefaultSize(m_plugin->GetName());
    if (m_keptSize)
        m_keptSize = Max(least, ZySize{LimitToScreen(m_keptSize->x, *this), m_keptSize->y});
    const ZySize size = m_keptSize.value_or(Max(least, m_hostScale.ToPixels({least.x, least.y})));
    SetRect(ZyRect::FromSize(GetPosition().x, GetPosition().y, size.x, size.y));
}

/// A host that scales otherwise than expected makes something else of the size. It is asked again in its own measure.
void ZyEditorWindow::KeepSize()
{
    if (std::exchange(m_isKeptSizeScaled, false) && m_keptSize)
        SetRect(ZyRect::FromSize(GetPosition().x, GetPosition().y, m_keptSize->x, m_keptSize->y));
}

/// The editor must see what the host makes of a small size, or it would never learn that the host scales no more.
ZySize ZyEditorWindow::GetLeastSizeInHost() const
{
    const ZySize least = GetMinimalSize();
    const ZyHostSize told = m_hostScale.GetTold();
    return {std::min(least.x, told.width), std::min(least.y, told.height)};
}

void ZyEditorWindow::RebuildEditor(ZyEditorMode mode)
{
    m_mode = mode;
    m_view = nullptr;
    m_root.DeleteChildren();
    BuildContents();
    MeasureAgain();
    TakeDefaultSize();
    ProcessUpdate();
}

/// A drag sends sizes after each other, whose answers may be late.
void ZyEditorWindow::OnResized()
{
    const ZyRect screen = GetWorkArea();
    if (IsDragging() || !m_hostScale.Learn(GetCurrentSize(), {screen.GetWidth(), screen.GetHeight()}))
        m_keptSize.reset();
    m_isKeptSizeScaled = m_keptSize && !m_hostScale.AreAlike(GetCurrentSize(), *m_keptSize);
}

/// Only now does the host make anything of the size.
void ZyEditorWindow::OnSeen() { m_hostScale.Tell(m_hostScale.GetTold()); }

void ZyEditorWindow::SetHostSize(ZyHostSize size)
{
    if (size != m_hostScale.GetTold())
        m_keptSize.reset();
    m_hostScale.Tell(size);
    TakeHostSize(m_hostScale.ToPixels(size));
}

void ZyEditorWindow::OpenIn(std::uintptr_t hostWindow)
{
    Close();
    m_hostScale.Tell(GetHostSize());
    if (GetLeastSizeInHost() != GetMinimalSize())
        m_keptSize = GetCurrentSize();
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
    m_settingsMenu.CancelWork();
    Close();
    if (m_keptSize)
        SetSize(*m_keptSize); // Some hosts don't listen to an open editor, but all ask a closed one.
    ZyGuard("ZyEditorWindow::CloseEditor", [this] {
        // A program change that still waits would else switch the slot whenever the editor opens again.
        m_plugin->ProcessUpdate();
        ReportSharedEdits();
    });
}

void ZyEditorWindow::OnTimer()
{
    KeepSize();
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
    m_slots->Refresh();
    if (m_view)
        m_view->ProcessUpdate();
}
