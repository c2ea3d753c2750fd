#include "modulation/editor/ZyEnvelopeGraphMenu.h"

#include "core/ZyRandom.h"
#include "core/text/ZyFormatter.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZySelector.h"
#include "gui/lists/ZyMenu.h"
#include "modulation/editor/ZyCurvePictures.h"
#include "modulation/editor/ZyEditorParts.h"
#include "modulation/editor/ZyStepSequencerEditor.h"

namespace
{
constexpr ZyModalValue insertAnswer{10}, stepsAnswer{11}, clearAnswer{12};

ZyButton& AddButton(ZyControl& parent, const char* name, ZyStdIcon icon, const char* title, const char* info)
{
    return ZyAddToLayout<ZyButtonWithInfo>(parent, name, ZyTranslate(title), ZyTranslate(info), icon);
}

ZyCheckBox& AddCheckBox(ZyControl& parent, const char* name, const char* title, const char* info, bool isOn,
                        std::function<void(bool)> take)
{
    auto& box = ZyAddToLayout<ZyCheckBoxWithInfo>(parent, name, ZyTranslate(title), ZyTranslate(info));
    box.SetCheck(isOn);
    box.OnNotify.Connect(parent, [&box, take = std::move(take)] { take(box.IsChecked()); });
    return box;
}
} // namespace

ZyEnvelopeGraphMenu::ZyEnvelopeGraphMenu(ZyGraphEditor& editor, ZyEnvelopeGraph& graph, ZyPoint pixel,
                                         ZyEnvelopeGraph::Indices targets, bool offersInsertion)
    : ZyWindow("EnvelopeMenu", Kind::Popup),
      m_editor(editor),
      m_graph(graph),
      m_pixel(pixel),
      m_targets(std::move(targets))
{
    GetEnvelope().assignments.IsNewTo(m_seenAssignments);
    SetControlType(ZyControlType::Window);
    SetCaption(GetTitle());
    SetCaptionButtons(0);
    SetResizable(false);
    AddSettings();
    AddGenerators(offersInsertion);
    if (!m_targets.empty())
    {
        AddPointActions();
        AddCurvaturePanel();
        AddSmoothingPanel();
    }
    ZyButtonRow::AddOkCancelBar(*this, false);
}

ZyString ZyEnvelopeGraphMenu::GetTitle() const
{
    if (m_targets.size() == GetEnvelope().points.size())
        return ZyTranslate("Properties of all points");
    return ZyFormat(ZyTranslate(m_targets.size() == 1 ? "Point properties" : "Properties of {0} points"),
                    m_targets.size());
}

void ZyEnvelopeGraphMenu::AddSettings()
{
    AddLayout<ZyLayoutGrid>(1);
    AddSetting("DrawingMode", "Drawing mode",
               "Drawing mode hides smoothing and curvatures and lets you draw the shape.", &ZyEnvelope::isDrawingMode);
    const auto isLocked = [this](std::size_t index) { return GetEnvelope().points[index].Has(ZyEnvelope::Locked); };
    AddFlag(*this, "Locked", "Locked", "Locked points cannot be moved or changed.", ZyEnvelope::Locked,
            std::ranges::all_of(m_targets, isLocked));
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
        if (m_editor.HasGridLines(axis))
            AddSnapping(axis);
}

void ZyEnvelopeGraphMenu::AddSnapping(ZyAxis axis)
{
    const bool isX = axis == ZyAxis::X;
    ZyCheckBox& box = AddSetting(isX ? "SnaptogridX" : "SnaptogridY", isX ? "Snap to grid X" : "Snap to grid Y",
                                 "In snap to grid mode most operations are moved to the nearest grid.",
                                 isX ? &ZyEnvelope::snapsToGridX : &ZyEnvelope::snapsToGridY);
    box.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right);
    ZyAddToLayout<ZyButton>(box, "Menu", ZyStdIcon::Process).OnClick.Connect(*this, [this, isX] {
        ShowUnitsMenu(isX ? &ZyEnvelope::overrideUnitsX : &ZyEnvelope::overrideUnitsY);
    });
}

void ZyEnvelopeGraphMenu::AddGenerators(bool offersInsertion)
{
    ZyBeginRow(*this);
    if (offersInsertion)
    {
        ZyButton& insert =
            AddButton(*this, "Insert", ZyStdIcon::Pencil, "Insert point", "Creates a point at mouse position.");
        insert.SetModalValue(insertAnswer);
        insert.Enable(GetEnvelope().points.size() < m_graph.maxPointCount);
    }
    AddButton(*this, "StepSequencer", ZyStdIcon::Process, "Step sequencer",
              "Generates the envelope from step sequencer.")
        .SetModalValue(stepsAnswer);
}

void ZyEnvelopeGraphMenu::AddPointActions()
{
    ZyBeginRow(*this);
    if (m_targets.size() > 2)
        AddButton(*this, "Distribute", ZyStdIcon::Process, "Distribute points", "Makes all points equally spaced.")
            .OnClick.Connect(*this, [this] { Distribute(); });
    AddButton(*this, "Randomize", ZyStdIcon::Process, "Randomize", "Modifies Y coordinates slightly.")
        .OnClick.Connect(*this, [this] { Randomize(); });
    ZyButton& clear = AddButton(*this, "Clear", ZyStdIcon::Delete, "Clear points", "Deletes all points.");
    clear.SetModalValue(clearAnswer);
    clear.Enable(GetEnvelope().points.size() > m_graph.minPointCount);
}

void ZyEnvelopeGraphMenu::AddCurvaturePanel()
{
    ZyBeginRow(*this);
    ZyControl& panel = ZyAddPanel(*this, "Curvature", "Curvature");
    ZyBeginRow(panel);
    auto& types = ZyAddToLayout<ZySelector>(panel, "Value");
    types.SetControlType(ZyControlType::NoBackground);
    for (int type = 0; type < ZyEnvelope::pointTypeCount; ++type)
        types.AddItem(ZyMakePointTypePicture(static_cast<ZyEnvelope::PointType>(type)));
    types.SetSelection(static_cast<int>(GetEnvelope().points[m_targets.front()].type));
    types.OnNotify.Connect(*this, [this, &types] {
        ChangeTargets([&](Point& point) { point.type = static_cast<ZyEnvelope::PointType>(types.GetSelection()); });
    });

    ZyBeginRow(panel);
    ZyButton& clear = AddButton(panel, "Clear", ZyStdIcon::Delete, "Clear curvature",
                                "Makes the curvature default value, thus straight line.");
    clear.OnClick.Connect(*this, [this] { ChangeTargets([](Point& point) { point.cx = point.c = 0; }); });
}

void ZyEnvelopeGraphMenu::AddSmoothingPanel()
{
    using enum ZyEnvelope::SmoothingType;
    const Point& first = GetEnvelope().points[m_targets.front()];
    ZyBeginRow(*this);
    ZyControl& panel = ZyAddPanel(*this, "Smoothing", "Smoothing");
    panel.AddLayout<ZyLayoutGrid>(1);
    AddFlag(panel, "LockSides", "Lock sides", "If enabled smoothing factor will be equal on both sides.",
            ZyEnvelope::LockSides, first.Has(ZyEnvelope::LockSides));
    AddFlag(panel, "Proportional", "Proportional",
            "If enabled the smoothing area size will be defined by the smaller side.", ZyEnvelope::Proportional,
            first.Has(ZyEnvelope::Proportional));
    AddCheckBox(panel, "FasterSmoothness", "Faster smoothing",
                "Enables slightly faster algorithm, which can however often cause unnecessary curving.",
                first.smoothingType != Mode1, [this](bool isOn) {
                    ChangeTargets([isOn](Point& point) { point.smoothingType = isOn ? Mode2 : Mode1; });
                });
    ZyButton& clear = AddButton(panel, "Clear", ZyStdIcon::Delete, "Clear smoothing",
                                "Makes the smoothing length zero, thus disabled.");
    clear.OnClick.Connect(*this, [this] { ChangeTargets([](Point& point) { point.smoothX1 = point.smoothX2 = 0; }); });
}

ZyCheckBox& ZyEnvelopeGraphMenu::AddSetting(const char* name, const char* title, const char* info,
                                            bool ZyEnvelope::*setting)
{
    return AddCheckBox(*this, name, title, info, GetEnvelope().*setting, [this, setting](bool isOn) {
        GetEnvelope().*setting = isOn;
        m_graph.NotifyChanged();
    });
}

void ZyEnvelopeGraphMenu::AddFlag(ZyControl& parent, const char* name, const char* title, const char* info,
                                  ZyEnvelope::Flag flag, bool isOn)
{
    AddCheckBox(parent, name, title, info, isOn,
                [this, flag](bool isSet) { ChangeTargets([=](Point& point) { point.Set(flag, isSet); }); });
}

void ZyEnvelopeGraphMenu::ChangeTargets(const std::function<void(Point&)>& change)
{
    DropVanishedTargets();
    for (const std::size_t index : m_targets)
        change(GetEnvelope().points[index]);
    m_targets = m_graph.NormalizeAndFind(m_targets);
    m_graph.NotifyChanged();
}

/// A host may have loaded another envelope meanwhile.
void ZyEnvelopeGraphMenu::DropVanishedTargets()
{
    const bool isAnother = GetEnvelope().assignments.IsNewTo(m_seenAssignments);
    std::erase_if(m_targets, [&](std::size_t index) { return isAnother || index >= GetEnvelope().points.size(); });
}

void ZyEnvelopeGraphMenu::Distribute()
{
    DropVanishedTargets();
    if (m_targets.size() < 3)
        return;
    const double first = GetEnvelope().points[m_targets.front()].x, last = GetEnvelope().points[m_targets.back()].x;
    const auto gaps = static_cast<double>(m_targets.size() - 1);
    int place = 0;
    ChangeTargets([&](Point& point) { point.x = std::lerp(first, last, place++ / gaps); });
}

void ZyEnvelopeGraphMenu::Randomize()
{
    const double amplitude = 0.1 * (GetEnvelope().maxY - GetEnvelope().minY);
    ChangeTargets([amplitude](Point& point) { point.y += ZyRandomSeed::DrawLevel() * amplitude; });
}

void ZyEnvelopeGraphMenu::ShowUnitsMenu(int ZyEnvelope::*units)
{
    ZyMenu menu("UnitsMenu");
    const auto addItem = [&](const ZyString& text, int value) {
        menu.AddItem(text, value == GetEnvelope().*units ? ZyStdIcon::CheckBoxOn : ZyStdIcon::CheckBoxOff, value);
    };
    addItem(ZyTranslate("Disable"), 0);
    for (int value = 3; value <= 16; ++value)
        addItem(ZyString::FromInteger(value), value);
    if (menu.ShowModal(this) != ZyModalValue::Ok)
        return;
    GetEnvelope().*units = static_cast<int>(menu.GetChosenId());
    m_graph.NotifyChanged();
}

/// False when the user has cancelled.
bool ZyEnvelopeGraphMenu::EditSteps()
{
    const ZyGraphRanges ranges = m_graph.GetRanges();
    const std::shared_ptr<ZyStepSequence> steps = m_graph.GetSteps();
    ZyStepSequencerEditor window("EnvelopeStepSequencerEditor", ZyTranslate("Step sequencer"), steps, ranges.y);
    if (window.ShowModal(&m_editor) != ZyModalValue::Ok)
        return false;
    GetEnvelope().points.clear();
    for (int step = 0; step < steps->count; ++step)
        GetEnvelope().points.push_back({.x = ranges.x.GetValueAt(static_cast<double>(step) / steps->count),
                                        .y = steps->values[static_cast<std::size_t>(step)],
                                        .type = ZyEnvelope::PointType::Stairs});
    GetEnvelope().Normalize();
    m_graph.NotifyChanged();
    return true;
}

void ZyEnvelopeGraphMenu::ExecuteMenu()
{
    const ZyWeakPointer<ZyControl> editor(&m_editor);
    const auto canShow = [&] { return editor && editor->GetWindow() && editor->GetWindow()->IsOpen(); };
    if (!canShow())
        return;
    SetStyle(m_editor.GetWindow()->GetOwnStyle());
    UpdateWindowLayout();
    MoveToFitScreen(m_editor.ToScreen(m_pixel));

    // A pop-up would lie above the step sequencer, so it makes way for that, and comes back after Cancel.
    ZyModalValue answer = ShowModal(&m_editor);
    while (answer == stepsAnswer && canShow() && !EditSteps() && canShow())
        answer = ShowModal(&m_editor);

    if (answer == insertAnswer && canShow())
        m_graph.InsertPointAt(m_pixel);
    else if (answer == clearAnswer && canShow())
    {
        DropVanishedTargets();
        m_graph.DeletePoints(m_targets);
    }
}

bool ZyEnvelopeGraphMenu::OnWindowEvent(ZySystemEvent& event)
{
    if (!event.IsButtonDown() || !event.IsLeft() || !GetBounds().Contains(event.position))
        return ZyWindow::OnWindowEvent(event);
    BeginMove(event.position);
    return true;
}
