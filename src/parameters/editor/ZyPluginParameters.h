#pragma once

#include "gui/controls/ZyPanel.h"
#include "parameters/editor/ZyParameterGrids.h"

struct ZyOnPluginParameterChangeParams : ZyEventParams
{
    int index = 0; ///< In the source's list.
};

/// The automatic panel: a control for each parameter of a source, and room for the source's own controls.
///
/// Source and receiver must outlive it. They never call it, so it may die at any time.
class ZyPluginParameters final : public ZyPanel, private ZyEditReceiver
{
public:
    struct Options
    {
        ZyParameterGrids::Options grids{};
        bool hasFrame = false;
        bool scrolls = false;
        bool hasFixedArrangement = false; ///< The parameters are a strip at the left, whatever the source asks for.
        ZyString sourceName{};            ///< Names the window "Advanced settings".
    };

    ZyPluginParameters(ZyString name, const ZyParameterSource& source, ZyEditReceiver& receiver, Options options);
    ~ZyPluginParameters() override;

    // Empty containers that stay when the list of parameters changes.
    ZyControl& GetUserArea() const { return *m_userArea; }
    ZyControl* GetRightArea() const { return m_rightArea; } ///< Null in the plain and the fixed arrangement.

    /// Shows what has changed in the source: values, which parameters are used, and which there are. It costs next to
    /// nothing when that is nothing, and is meant to be called again and again.
    void Refresh() override;

    /// Posted when the user has changed a parameter here, or among the advanced settings.
    ZyEvent<ZyOnPluginParameterChangeParams> OnPluginParameterChange;

private:
    void BeginEdit(const ZyAutomationAdapter& edited) override;
    void SendEdit(const ZyAutomationAdapter& edited) override;
    void EndEdit(const ZyAutomationAdapter& edited) override;
    void SendChanges(const std::function<void()>& change) override { m_receiver.SendChanges(change); }

    ZyControl& AddBaseArea();
    void ArrangeAreas(ZyControl& base);
    void ArrangeColumns(ZyControl& base, bool isRightFixed);
    void ArrangeDocked(ZyControl& base, bool isRightDocked);
    void BuildParameterControls(ZyParameterSource::Parameters parameters);
    std::vector<const ZyParameter*> ListCollapsedGroups() const; ///< Their first parameters.
    void ClearControls();
    void AddAdvancedButton();
    void ShowAdvancedWindow();
    bool IsHeld(const ZyParameterSource::Parameters& parameters) const; ///< One of them, by the user.

    const ZyParameterSource& m_source;
    ZyEditReceiver& m_receiver;
    const Options m_options;
    ZyControl* m_standardArea = nullptr;
    ZyControl* m_userArea = nullptr;
    ZyControl* m_rightArea = nullptr;
    ZyParameterSource::Parameters m_parameters; ///< Those that the controls are bound to.
    std::optional<ZyParameterGrids> m_grids;
    std::unique_ptr<ZyWindow> m_advancedWindow;
    const ZyAutomationAdapter* m_held = nullptr; ///< Between BeginEdit and EndEdit, also among the advanced settings.
};
