// The example of docs/toolkit.md: a control, a layout and a dialog, each whole and as small as can be.

#include "drawing/ZyDrawer.h"
#include "gallery/Pages.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyStatic.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

namespace
{
/// Up to five points, given with the mouse or the arrow keys. Fires OnNotify when the user has changed them.
class Rating final : public ZyControl
{
public:
    // The number of circles, the upper limit of the points and the divisor for the mouse position
    // all come from this one value.
    static constexpr int most = 5;

    explicit Rating(ZyString name) : ZyControl(std::move(name)) { SetControlType(ZyControlType::Edit); }

    int GetPoints() const { return m_points; }

    /// True when that changed them.
    bool SetPoints(int points)
    {
        // Limits the points before comparing them, so 6 on top of 5 counts as no change. Mouse,
        // keys, XML and state all come through here, which keeps m_points from 0 to 5.
        points = std::clamp(points, 0, most);
        if (points == m_points)
            return false;
        m_points = points;
        Invalidate();
        return true;
    }

    // A square of 24 units for each point, 120 by 24 in all before scaling.
    ZySize ComputeMinimalSize() override { return GetStyle().Scale({most * 24, 24}); }

    void LoadFromXml(const ZyXMLItem& item) override
    {
        // Without the attribute the current points remain. SetPoints is used and not Rate, because
        // loading is no change by the user and must not fire OnNotify.
        SetPoints(item.GetAttributeInt("points", m_points));
        ZyControl::LoadFromXml(item);
    }

    void LoadState(const ZyXMLItem& state) override
    {
        SetPoints(state.GetAttributeInt("points", m_points));
        ZyControl::LoadState(state);
    }

    bool StoreState(ZyXMLItem& state) const override
    {
        // The same attribute name as in LoadState, and the two have to stay equal. The result is
        // true whatever the base class says, since there are always points to store.
        state.SetAttributeInt("points", m_points);
        ZyControl::StoreState(state);
        return true;
    }

    void GetHelpText(ZyHelpDescription& help) const override
    {
        ZyControl::GetHelpText(help);
        help.SetControl("Rating", "Rating says how much you like something.");
        help.AddItems({"<control>Click or drag</control> to give points."});
    }

protected:
    void Paint(ZyDrawer& drawer) override
    {
        const ZyRect area = GetClientRect();
        for (int point = 0; point < most; ++point)
        {
            // The middle of the point's share of the width. In an area 120 wide that starts at 0,
            // the centres are at 12, 36, 60, 84 and 108. Multiplying before dividing keeps the
            // rounding small.
            const ZyPoint centre{area.x1 + (2 * point + 1) * area.GetWidth() / (2 * most), (area.y1 + area.y2) / 2};
            const bool isGiven = point < m_points;
            drawer.FillCircle(centre, drawer.ScaleY(isGiven ? 7 : 3),
                              drawer.GetStdColor(isGiven ? ZyStdColor::Highlight : ZyStdColor::Shape),
                              ZyColorOp::Alphablend);
        }
    }

    // A press counts as the first moment of a drag, so a single click already gives points.
    bool OnPress(const ZyMouseEvent& event) override { return OnDrag(event); }

    bool OnDrag(const ZyMouseEvent& event) override
    {
        if (!event.IsLeft())
            return false;
        const int x = event.position.x - GetClientRect().x1;
        // At a width of 120, x = 0 gives 1 point, 24 gives 2 and 119 gives 5. Positions further
        // right are limited by SetPoints. Left of the control needs its own case, since -10 * 5 /
        // 120 is rounded to 0 and would give 1 point, leaving no way to drag down to none. The
        // maximum prevents a division by zero.
        Rate(x < 0 ? 0 : 1 + x * most / std::max(1, GetClientRect().GetWidth()));
        return true;
    }

    bool OnKeyDown(const ZyKeyEvent& event) override
    {
        if (event.key != ZyKeyLeft && event.key != ZyKeyRight)
            return false;
        // At either end the points stay as they are and nothing is fired, yet the key still counts
        // as handled.
        Rate(m_points + (event.key == ZyKeyRight ? 1 : -1));
        return true;
    }

private:
    // The way for changes made by the user. It notifies only when the points really changed, so a
    // drag within one circle fires once at most.
    void Rate(int points)
    {
        if (SetPoints(points))
            Notify();
    }

    int m_points = 0;
};

/// Puts each control below the one before it and a step to its right, at the top of the area.
class Stairs final : public ZyLayout
{
public:
    // Must follow the same steps as Arrange, or the controls would not fit the size asked for.
    // Three controls of 100 by 20, with a step of 20 and a spacing of 4, need a width of 40 + 100
    // = 140 and use a height of 3 * 24 = 72. Hidden controls take neither height nor a step.
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override
    {
        int indent = 0;
        for (const ZyControl* control : GetControls())
            if (control->IsVisible())
            {
                sizes.need.x = std::max(sizes.need.x, indent + Measure(*control, ZyAxis::X, measure));
                sizes.used.y += Measure(*control, ZyAxis::Y, measure) + GetSpacing();
                indent += GetStep(owner);
            }
    }

    // Moves only the top of the rest down and keeps the indent apart, so the area returned still
    // has its full width for whatever comes after the stairs.
    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override
    {
        ZyRect rest = area;
        int indent = 0;
        for (ZyControl* control : GetControls())
            if (control->IsVisible())
            {
                const ZySize size{Measure(*control, ZyAxis::X, SizeComputer::Current),
                                  Measure(*control, ZyAxis::Y, SizeComputer::Current)};
                PlaceInCell(*control, ZyRect::FromSize(rest.x1 + indent, rest.y1, size.x, size.y));
                rest.y1 += size.y + GetSpacing();
                indent += GetStep(owner);
            }
        return rest;
    }

private:
    static int GetStep(const ZyControl& owner) { return owner.GetStyle().ScaleX(20); }
};

/// Nothing when the user cancels.
std::optional<int> AskForRating(ZyControl& owner, int points)
{
    ZyWindow dialog("RatingDialog", ZyWindow::Kind::Dialog);
    dialog.SetCaption("Rating");
    // A Rating keeps its points in the state, and a saved state could bring back an earlier answer
    // in place of the points passed in.
    dialog.SetSavesState(false);

    Rating& rating = dialog.AddChild<Rating>("Answer");
    rating.SetPoints(points);
    dialog.SetOverlayControl(&rating);
    ZyButtonRow::AddOkCancelBar(dialog);

    if (dialog.ShowModal(&owner) != ZyModalValue::Ok)
        return std::nullopt;
    // Read while the dialog still exists, as the rating belongs to it.
    return rating.GetPoints();
}
} // namespace

// The controls are children of the page, and the layout is told about each one separately. The
// order of the AddControl calls is the order of the stairs.
void FillExamplePage(ZyControl& page, const ZyGalleryLog& log)
{
    ZyLayout& stairs = page.AddLayout<Stairs>();
    stairs.AddControl(page.AddChild<ZyStatic>("Question", "How do you like the mix?"));

    Rating& rating = page.AddChild<Rating>("Rating");
    stairs.AddControl(rating);
    rating.OnNotify.Connect(rating, [&rating, log] { log("Rating has " + ZyString::FromInteger(rating.GetPoints())); });

    ZyButton& ask = page.AddChild<ZyButton>("Ask", "Ask in a dialog");
    stairs.AddControl(ask);
    // The rating is the handler's target, so it stays valid while the dialog waits, whatever happens to the page.
    ask.OnClick.Connect(rating, [&rating] {
        // A cancelled dialog and an unchanged answer both end here without effect. SetPoints does
        // not fire by itself, so Notify is called to log the answer just like a click on the
        // rating.
        if (const auto points = AskForRating(rating, rating.GetPoints()); points && rating.SetPoints(*points))
            rating.Notify();
    });
}
