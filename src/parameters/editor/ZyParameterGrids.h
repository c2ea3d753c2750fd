#pragma once

#include "gui/base/ZyControl.h"
#include "parameters/ZyEditReceiver.h"
#include "parameters/ZyParameterSource.h"

class ZyLayoutGrid;

/// The controls of a list of parameters, in grids and group panels at the top of an area, which owns them.
class ZyParameterGrids
{
public:
    struct Options
    {
        ZyEditorMode mode = ZyEditorMode::Knobs;
        bool isAdvanced = false; ///< Shows what belongs into the window "Advanced settings".
        bool areGroupsCollapsable = false;
    };

    /// The parameters are those that the source lists. All three must outlive the controls.
    ZyParameterGrids(ZyControl& area, const ZyParameterSource& source, const ZyParameterSource::Parameters& parameters,
                     ZyEditReceiver& receiver, const Options& options);

    /// Shows the values that have changed, and disables what the source doesn't use.
    void Update();

    const ZyParameter* FindFocusedParameter() const; ///< Null while the keyboard is elsewhere.
    ZyControl* FindControl(const ZyParameter* parameter) const;
    ZyControl* FindGroup(const ZyParameter* first) const; ///< Null for a parameter that starts none.

private:
    /// What shows a parameter: a control, a button in a caption, or a group's panel with its switch.
    struct View
    {
        ZyParameter* parameter;
        ZyControl* control = nullptr;
        ZyCaptionButton* button = nullptr;
        std::optional<unsigned> shownRevision{};
    };

    std::vector<ZyParameter*> Order(const ZyParameterSource::Parameters& parameters) const;
    bool IsShown(const ZyParameter& parameter) const;
    void BeginMainContainer();
    void BeginGrid(int columns);
    void Add(ZyParameter& parameter, std::size_t position);
    void AddControl(ZyParameter& parameter, std::size_t position);
    void AddLabel(const ZyParameterInfo& info, ZyControl& control);
    ZyControl& AddGroup(ZyParameter& parameter, std::size_t position);
    ZyLayout& ChooseGroupRow(bool isStacked);
    ZyCaptionButton& AddCaptionSwitch(ZyControl& panel, ZyString name, ZyContentData content, ZyParameter& parameter);
    static void ShowValue(const View& view);

    ZyControl& m_area;
    const ZyParameterSource& m_source;
    ZyEditReceiver& m_receiver;
    const Options m_options;
    std::vector<View> m_views;

    // Where the next parameter goes.
    int m_usualColumns = 1;
    ZyControl* m_container = &m_area;
    ZyLayoutGrid* m_grid = nullptr;
    ZyLayout* m_groupRow = nullptr;
    ZyControl* m_framedGroup = nullptr;
};
