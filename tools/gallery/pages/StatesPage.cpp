// What the style paints for every type of control, in every state at once. Real controls can't all have the mouse and
// the focus, so these only hold still and tell the style what real ones would; the other pages are for trying out.

#include "gallery/Pages.h"
#include "gui/base/ZyControlContent.h"
#include "gui/base/ZyStyle.h"

namespace
{
using enum ZyControlType;
// Declared early because Look holds a pointer to a function that takes a Model, while Model in
// turn holds a Look.
class Model;

/// Lengths are those of the style "Default".
struct Look
{
    ZyControlType type;
    ZySize size;
    ZyContentData content = {};
    ZyValueSpan span = {};
    ZyCheckMark mark = {};
    ZyThumb thumb = {};
    ZyCaptionType caption = ZyCaptionType::None;
    // For types whose inner parts the style draws through separate calls, such as tabs and rows.
    // Null means that the usual painting is enough.
    void (*paintParts)(const Model&, ZyDrawer&) = nullptr;
};

// Scales a length by the icon size of the style, where 16 leaves it as it is. It multiplies before
// dividing, so that little is lost: at 24 a length of 65 gives 1560 / 16 = 97, while dividing
// first would give 65.
int Zoom(const ZyControl& control, int length)
{
    return length * control.GetStyle().GetMetric(ZyStyleMetric::MaxStdIconSizeX) / 16;
}

// The overrides answer with fixed values instead of following the mouse and keyboard, so the style
// paints the state given to the constructor for as long as the control exists.
class Model final : public ZyControlContent
{
public:
    Model(const Look& look, ZyDrawState state) : ZyControlContent({}, look.content), m_look(look), m_state(state)
    {
        SetControlType(look.type);
        SetCaption("Title", look.caption);
        SetCaptionButtons(0);
        // Keeps the keyboard focus from stopping here, as the focus shown is only part of the
        // given state.
        SetTabStop(false);
    }

    // Takes lengths relative to the control's own corner and scales them, so the paint functions
    // can use the same unscaled numbers as the sizes in GetRows.
    ZyRect Place(int x, int y, int width, int height) const
    {
        return ZyRect::FromSize(Zoom(*this, x), Zoom(*this, y), Zoom(*this, width), Zoom(*this, height));
    }

    ZyDrawState GetDrawState() const override { return m_state; }
    ZyValueSpan GetValueSpan() const override { return m_look.span; }
    ZyCheckMark GetCheckMark() const override { return m_look.mark; }
    // The thumb is given in lengths and needs scaling, unlike the span above, which is a fraction.
    ZyThumb GetThumb() const override { return {Zoom(*this, m_look.thumb.start), Zoom(*this, m_look.thumb.end)}; }

    void Paint(ZyDrawer& drawer) override
    {
        // The base paints first, so that the parts land on top of the background instead of being
        // covered by it.
        ZyControlContent::Paint(drawer);
        if (m_look.paintParts)
            m_look.paintParts(*this, drawer);
    }

private:
    // A copy, not a reference: the rows that the look comes from are gone once FillStatesPage has
    // finished a column.
    const Look m_look;
    const ZyDrawState m_state;
};

ZyContentData Centered(const ZyString& text) { return {text, ZyContentData::singleLine | ZyTextCenter}; }

// The two lines stand in the right part of the knob's 130, from 28 to 129, and leave the left to
// the knob itself. They overlap by one unit in height to fit into 30.
void PaintKnobTexts(const Model& model, ZyDrawer& drawer)
{
    Centered("Slope").SetFont(ZyStdFont::Bold).SetBorders({0, 0}).Draw(drawer, model.Place(28, 0, 101, 15));
    Centered("+3.00 dB").SetBorders({0, 0}).Draw(drawer, model.Place(28, 14, 101, 15));
}

void PaintTabs(const Model& model, ZyDrawer& drawer)
{
    // Two tabs of 65 fill the width of 130 given in GetRows, and the one at 0 is the chosen one.
    for (const int x : {0, 65})
    {
        model.GetStyle().DrawTab(drawer, model.Place(x, 0, 65, 24), x == 0);
        Centered(x == 0 ? "Chosen" : "Other").SetFont(ZyStdFont::Large1).Draw(drawer, model.Place(x, 0, 65, 23));
    }
}

// Works as PaintTabs does, with the entry at 0 standing for the open one.
void PaintMenuBarItems(const Model& model, ZyDrawer& drawer)
{
    for (const int x : {0, 65})
    {
        model.GetStyle().DrawMenuBarItem(drawer, model.Place(x, 0, 65, 22), x == 0, true);
        Centered(x == 0 ? "Open" : "Other").Draw(drawer, model.Place(x, 0, 65, 22));
    }
}

// Serves both the list and the menu. The rows start at y 2, 22 and 42, so the last ends at 62
// within the height of 64. The background comes first, as the check and the text lie on it.
void PaintRows(const Model& model, ZyDrawer& drawer)
{
    const char* const names[] = {"Plain", "Current", "Selected"};
    for (int row = 0; row < 3; ++row)
    {
        const int y = 2 + 20 * row;
        // The second flag holds for rows 1 and 2, the third only for row 1, so "Current" is drawn
        // with both and "Selected" with one.
        model.GetStyle().DrawItemBackground(model, drawer, model.Place(2, y, 126, 20), {true, row > 0, row == 1});
        // The row number doubles as the check state, which gives each row a different mark.
        model.GetStyle().DrawCheckIcon(drawer, static_cast<ZyCheckBoxState>(row), model.Place(7, y + 3, 14, 14));
        ZyContentData(names[row]).Draw(drawer, model.Place(21, y, 100, 20));
    }
}

void PaintBranches(const Model& model, ZyDrawer& drawer)
{
    const auto at = [&](int x, int y) { return ZyPoint{Zoom(model, x), Zoom(model, y)}; };
    // The lines come before the expanders, which are to cover their ends: the upright one starts
    // at y 17, inside the box from 7 to 19, and the level one ends at x 22, just inside the box
    // that starts at 21.
    model.GetStyle().DrawTreeLine(drawer, at(12, 17), at(12, 32));
    model.GetStyle().DrawTreeLine(drawer, at(12, 32), at(22, 32));
    model.GetStyle().DrawTreeExpander(drawer, model.Place(7, 7, 12, 12), at(12, 12), true);
    model.GetStyle().DrawTreeExpander(drawer, model.Place(21, 27, 12, 12), at(26, 32), false);
    ZyContentData("Open").Draw(drawer, model.Place(18, 2, 90, 20));
    ZyContentData("Closed").Draw(drawer, model.Place(32, 22, 90, 20));
}

// The pressed look follows the state of the drawer, so the splitters differ between the columns
// without a state of their own.
void PaintSplitters(const Model& model, ZyDrawer& drawer)
{
    model.GetStyle().DrawSplitter(drawer, model.Place(0, 0, 6, 40), ZyAxis::Y, drawer.GetState().isPressed);
    model.GetStyle().DrawSplitter(drawer, model.Place(10, 17, 40, 6), ZyAxis::X, drawer.GetState().isPressed);
}

struct Row
{
    const char* name;
    std::vector<Look> looks; ///< Side by side in each state's column.
};

// The check box and the radio button are one control type and differ only in the mark's second
// field.
std::vector<Look> GetMarks(bool isRadio)
{
    std::vector<Look> looks;
    for (const auto state : {ZyCheckBoxState::Off, ZyCheckBoxState::On, ZyCheckBoxState::Grayed})
        looks.push_back({.type = CheckBox, .size = {20, 18}, .mark = {state, isRadio}});
    return looks;
}

// Two rules hold for each row. Its looks, with gaps of 4, have to fit into a column of 140: the
// widest row takes 65 + 4 + 12 + 4 + 50 = 135. And its first look has to be the tallest, because
// FillStatesPage takes the height of the row from it.
std::vector<Row> GetRows()
{
    using Caption = ZyCaptionType;
    return {
        {"Button",
         {{Button, {94, 22}, ZyContentData("Presets").SetImage(ZyStdIcon::Process).SetAlignment(ZyAlignment::Center)},
          {Button, {32, 22}, ZyStdIcon::ClipboardCopy}}},
        {"Caption button",
         {{CaptionButton, {58, 20}, Centered("Bypass")},
          {CaptionButton, {20, 20}, ZyContentData(ZyStdIcon::Help).SetBorders({2, 0})}}},
        {"Static", {{Static, {130, 18}, "Lead vocal"}}},
        {"Check box", GetMarks(false)},
        {"Radio button", GetMarks(true)},
        {"Knob", {{.type = Knob, .size = {130, 30}, .span = {0, 0.75}, .paintParts = PaintKnobTexts}}},
        {"Rotator, bars",
         {{Rotator, {65, 66}, Centered("35.0%"), {0, 0.35}},
          {.type = VScrollBar, .size = {12, 66}, .thumb = {10, 45}},
          {.type = NoBackground, .size = {50, 40}, .paintParts = PaintSplitters}}},
        {"Scroll bar", {{.type = HScrollBar, .size = {130, 12}, .thumb = {10, 80}}}},
        {"Tracker", {{Tracker, {130, 20}, Centered("50.0%"), {0, 0.5, true}}}},
        {"Interval", {{Tracker, {130, 20}, {}, {0.25, 0.75}}}},
        {"Progress bar", {{ProgressBar, {130, 20}, Centered("37%"), {0, 0.37}}}},
        {"Edit, switcher", {{Edit, {63, 22}, "Bass"}, {Switcher, {63, 22}, Centered("Stairs")}}},
        {"Tab set", {{.type = TabSet, .size = {130, 24}, .paintParts = PaintTabs}}},
        {"Menu bar", {{.type = MenuBar, .size = {130, 22}, .paintParts = PaintMenuBarItems}}},
        {"List", {{.type = ListBox, .size = {130, 64}, .paintParts = PaintRows}}},
        {"Tree", {{.type = TreeControl, .size = {130, 44}, .paintParts = PaintBranches}}},
        {"Menu", {{.type = Menu, .size = {130, 64}, .paintParts = PaintRows}}},
        {"Small captions",
         {{.type = Window, .size = {63, 40}, .caption = Caption::Small},
          {.type = Panel, .size = {63, 40}, .caption = Caption::Small}}},
        {"Normal captions",
         {{.type = Window, .size = {63, 44}, .caption = Caption::Normal},
          {.type = Panel, .size = {63, 44}, .caption = Caption::Normal}}},
        {"Large captions",
         {{.type = Window, .size = {63, 52}, .caption = Caption::Large},
          {.type = Panel, .size = {63, 52}, .caption = Caption::Large}}},
        {"Control", {{Control, {63, 40}}, {.type = Control, .size = {63, 40}, .caption = Caption::Normal}}},
    };
}

// One column each, from left to right. Fields left out keep their defaults, so "Normal" is the
// plain default state and the others change only what they name.
constexpr std::pair<const char*, ZyDrawState> states[] = {
    {"Normal", {}},
    {"Mouse over", {.isHovered = true}},
    {"Focused", {.isFocused = true}},
    {"Focused, mouse over", {.isFocused = true, .isHovered = true}},
    {"Pressed or on", {.isPressed = true}},
    {"On, mouse over", {.isHovered = true, .isPressed = true}},
    {"Disabled", {.isEnabled = false}},
};

// Position and size come unscaled and are scaled here, so callers must not call Zoom themselves.
// The page owns the new control.
void Add(ZyControl& page, ZyPoint position, const Look& look, ZyDrawState state = {})
{
    Model& model = page.AddChild<Model>(look, state);
    model.SetPosition({Zoom(page, position.x), Zoom(page, position.y)});
    model.SetSize({Zoom(page, look.size.x), Zoom(page, look.size.y)});
}

// A label is a Model as well, of type Static in the default state, and so takes its looks from the
// same style.
void AddLabel(ZyControl& page, ZyPoint position, int width, const char* text)
{
    Add(page, position, {Static, {width, 20}, ZyContentData(text).SetColor(ZyStdColor::Shape)});
}
} // namespace

void FillStatesPage(ZyControl& page, const ZyGalleryLog&)
{
    // Unscaled, like the rest of the arithmetic here. Seven states make the page 110 + 7 * 140 =
    // 1090 wide.
    constexpr int labelWidth = 110, columnWidth = 140;
    int left = labelWidth;
    for (const auto& [stateName, state] : states)
    {
        AddLabel(page, {left - 6, 0}, columnWidth, stateName);
        int y = 24;
        // The rows are built anew for each state and live until this loop ends. As they are the
        // same each time, every row has the same y in all columns.
        for (const Row& row : GetRows())
        {
            // True only in the first column, so the row names are added once.
            if (left == labelWidth)
                AddLabel(page, {0, y}, labelWidth, row.name);
            // Puts the looks of a row side by side, 4 apart: the two buttons start at 0 and 98
            // from the column's left edge.
            for (int x = left; const Look& look : row.looks)
            {
                Add(page, {x, y}, look, state);
                x += look.size.x + 4;
            }
            // The buttons start at y 24 and are 22 high, so the next row starts at 52.
            y += row.looks.front().size.y + 6;
        }
        left += columnWidth;
    }
}
