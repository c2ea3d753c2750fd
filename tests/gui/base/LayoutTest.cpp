#include "core/ZyException.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutBuilding.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutCorner.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/layouts/ZyLayoutSwitch.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "support/DoubledStyle.h"
#include "support/GuiTest.h"

namespace
{
using Side = ZyLayoutSide::Side;

struct Panel
{
    ZyControl owner;
    std::vector<ZyControl*> controls;

    ZyControl& Add(ZyLayout& layout, ZySize size, ZySize ratio = {0, 0})
    {
        ZyControl& control = owner.AddChild<ZyControl>();
        control.SetSize(size);
        control.SetMinimalSize(size);
        layout.AddControl(control);
        control.GetPlacement().ratio = ratio;
        controls.push_back(&control);
        return control;
    }

    ZyRect GetRect(std::size_t index) const
    {
        const ZyPoint position = controls[index]->GetPosition();
        return ZyMove(controls[index]->GetBounds(), position);
    }
};

/// Makes a layout's spacing independent of the style.
template <typename T>
T& SetSpacing(T& layout, int spacing)
{
    layout.SetSpace(spacing - ZyStyle::GetDefault().GetMetric(ZyStyleMetric::DefLayoutSpace));
    return layout;
}
} // namespace

GUI_TEST(Layout, MovedControlTakesAnotherPlaceInItsRow)
{
    Panel panel;
    ZyLayoutSide& row = SetSpacing(panel.owner.AddLayout<ZyLayoutSide>(Side::Top), 0);
    for (const int width : {10, 20, 30})
        panel.Add(row, {width, 10});
    const auto arrange = [&] {
        row.Arrange(panel.owner, ZyRect::FromSize(0, 0, 60, 10));
        return std::array{panel.GetRect(0).x1, panel.GetRect(1).x1, panel.GetRect(2).x1};
    };
    row.MoveControl(*panel.controls[2], 0);
    EXPECT_EQ(arrange(), (std::array{30, 40, 0}));
    row.MoveControl(*panel.controls[0], 99);
    EXPECT_EQ(arrange(), (std::array{50, 30, 0}));
    EXPECT_THROW(row.MoveControl(panel.owner, 0), ZyException);
}

GUI_TEST(Layout, ControlsAreAddedToAFirstRowWhereThereIsNoLayout)
{
    ZyControl owner;
    auto& first = ZyAddToLayout<ZyControl>(owner);
    auto& beside = ZyAddToLayout<ZyControl>(owner);
    EXPECT_EQ(owner.GetLastLayout()->GetControls(), (std::vector<ZyControl*>{&first, &beside}));
}

GUI_TEST(Layout, ColumnSharesFreeHeightByRatio)
{
    for (const auto& [spacing, tops, heights] :
         {std::tuple{0, std::array{0, 33, 66}, std::array{33, 33, 34}}, {4, {0, 34, 69}, {30, 31, 31}}})
    {
        Panel panel;
        auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutClient>(ZyAxis::Y), spacing);
        for (int index = 0; index < 3; ++index)
            panel.Add(layout, {10, 0}, {1, 1});
        EXPECT_TRUE(layout.Arrange(panel.owner, {0, 0, 49, 99}).IsEmpty());
        for (std::size_t index = 0; index < 3; ++index)
            EXPECT_EQ(panel.GetRect(index), ZyRect::FromSize(0, tops[index], 50, heights[index])) << spacing;
    }
}

GUI_TEST(Layout, FixedControlLeavesTheRestToTheOther)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutClient>(ZyAxis::Y), 5);
    panel.Add(layout, {10, 20});
    panel.Add(layout, {10, 0}, {1, 1});
    layout.Arrange(panel.owner, {0, 0, 99, 99});
    EXPECT_EQ(panel.GetRect(1), ZyRect::FromSize(0, 25, 100, 75));
}

GUI_TEST(Layout, SideTakesAStripAndLeavesTheRest)
{
    const struct
    {
        Side side;
        ZyRect first, rest;
    } cases[] = {{Side::Left, {0, 0, 29, 9}, {55, 0, 399, 299}},
                 {Side::Right, {350, 0, 379, 9}, {0, 0, 344, 299}},
                 {Side::Top, {0, 0, 29, 9}, {0, 15, 399, 299}},
                 {Side::Bottom, {0, 290, 29, 299}, {0, 0, 399, 284}}};
    for (const auto& [side, first, rest] : cases)
    {
        Panel panel;
        auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutSide>(side), 5);
        panel.Add(layout, {30, 10});
        panel.Add(layout, {50, 10});
        for (ZyControl* control : panel.controls)
            control->GetPlacement().alignment = ZyAlignment::LeftTop;
        EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 399, 299}), rest);
        EXPECT_EQ(panel.GetRect(0), first);
        for (ZyControl* control : panel.controls)
            control->Show(false);
        EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 399, 299}), ZyRect(0, 0, 399, 299));
    }
}

GUI_TEST(Layout, AlignmentPlacesAControlInItsCell)
{
    Panel panel;
    auto& layout = panel.owner.AddLayout<ZyLayoutClient>(ZyAxis::X);
    ZyControl& control = panel.Add(layout, {20, 10});
    control.GetPlacement().border = {4, 0};
    for (const auto& [alignment, x] :
         {std::pair{ZyAlignment::LeftCenter, 14}, {ZyAlignment::RightCenter, 85}, {ZyAlignment::Center, 50}})
    {
        control.GetPlacement().alignment = alignment;
        ZyLayout::PlaceInCell(control, {10, 0, 109, 9});
        EXPECT_EQ(control.GetPosition().x, x);
    }
    control.GetPlacement().ratio.x = 1;
    ZyLayout::PlaceInCell(control, {10, 0, 109, 9});
    EXPECT_EQ(panel.GetRect(0), ZyRect::FromSize(14, 0, 92, 10));
}

GUI_TEST(Layout, ControlsTakeTheMarginsOfTheirLayout)
{
    Panel panel;
    auto& layout = panel.owner.AddLayout<ZyLayoutClient>(ZyAxis::X);
    EXPECT_TRUE(layout.Arrange(panel.owner, {0, 0, 9, 9}).IsEmpty());
    layout.SetDefaultBorder({-1, 5});
    ZyControl& control = panel.owner.AddChild<ZyControl>();
    control.GetPlacement() = {.border = {3, 3}, .space = 7};
    layout.AddControl(control);
    EXPECT_EQ(control.GetPlacement().border, ZySize(3, 5));
    EXPECT_EQ(control.GetPlacement().space, 0);
    layout.Detach(control);
    EXPECT_THROW(layout.Detach(control), ZyException);
}

GUI_TEST(Layout, StripsAddUpAndSpareTheirLastSpacing)
{
    Panel panel;
    auto& left = SetSpacing(panel.owner.AddLayout<ZyLayoutSide>(Side::Left), 4);
    auto& right = SetSpacing(panel.owner.AddLayout<ZyLayoutSide>(Side::Right), 4);
    panel.Add(left, {30, 10});
    panel.Add(right, {20, 15});
    ZyLayoutSizes sizes;
    left.ComputeSize(panel.owner, sizes, ZyLayout::SizeComputer::Minimal);
    right.ComputeSize(panel.owner, sizes, ZyLayout::SizeComputer::Minimal);
    EXPECT_EQ(sizes.used, ZySize(58, 0));
    EXPECT_EQ(sizes.need, ZySize(0, 15));
    EXPECT_EQ(sizes.spareLow, ZySize(4, 0));
    EXPECT_EQ(sizes.spareHigh, ZySize(4, 0));
}

GUI_TEST(Layout, GridSizesColumnsByContentAndRatio)
{
    Panel fixed;
    auto& layout = SetSpacing(fixed.owner.AddLayout<ZyLayoutGrid>(2), 4);
    fixed.Add(layout, {40, 20});
    fixed.Add(layout, {60, 20});
    EXPECT_EQ(layout.Arrange(fixed.owner, {0, 0, 199, 99}), ZyRect(0, 24, 199, 99));
    EXPECT_EQ(fixed.GetRect(1), ZyRect::FromSize(44, 0, 60, 20));

    Panel weighted;
    auto& shared = SetSpacing(weighted.owner.AddLayout<ZyLayoutGrid>(2), 4);
    weighted.Add(shared, {0, 20}, {1, 0});
    weighted.Add(shared, {0, 20}, {3, 0});
    shared.Arrange(weighted.owner, {0, 0, 203, 99});
    EXPECT_EQ(weighted.GetRect(0), ZyRect::FromSize(0, 0, 50, 20));
    EXPECT_EQ(weighted.GetRect(1), ZyRect::FromSize(54, 0, 150, 20));
}

GUI_TEST(Layout, GridWidensColumnsForASpanningControl)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(3), 0);
    for (int index = 0; index < 3; ++index)
        panel.Add(layout, {10, 10});
    panel.Add(layout, {40, 10}).GetPlacement().columns = 3;
    layout.Arrange(panel.owner, {0, 0, 199, 99});
    EXPECT_EQ(panel.GetRect(1).x1, 14);
    EXPECT_EQ(panel.GetRect(2).x1, 27);
    EXPECT_EQ(panel.GetRect(3), ZyRect::FromSize(0, 10, 40, 10));
}

GUI_TEST(Layout, GridNarrowsNoControlThatSpansColumnsWhileThereIsRoomForAll)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(6), 0);
    for (const int least : {10, 40, 70})
    {
        ZyControl& control = panel.Add(layout, {least, 10}, {100, 0});
        control.SetMinimalSize({least, 10});
        control.GetPlacement().columns = 2;
        layout.SkipCells();
    }
    for (const int width : {120, 150, 300})
    {
        layout.Arrange(panel.owner, {0, 0, width - 1, 99});
        EXPECT_GE(panel.GetRect(0).GetWidth(), 10);
        EXPECT_GE(panel.GetRect(1).GetWidth(), 40);
        EXPECT_GE(panel.GetRect(2).GetWidth(), 70);
        EXPECT_LE(panel.GetRect(2).x2, width - 1);
    }
    EXPECT_EQ(panel.GetRect(0).GetWidth(), 100) << "and they are alike where all have enough";
}

GUI_TEST(Layout, GridNarrowsControlsWithoutRoomForAllButNoneThatHasTooLittle)
{
    for (const int span : {1, 2})
        for (const int width : {119, 90, 45, 10})
        {
            Panel panel;
            auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(3 * span), 0);
            for (const int least : {10, 40, 70})
            {
                panel.Add(layout, {least, 10}, {100, 0}).GetPlacement().columns = span;
                layout.SkipCells(span - 1);
            }
            layout.Arrange(panel.owner, {0, 0, width - 1, 99});
            EXPECT_EQ(panel.GetRect(2).x2, width - 1);
            for (const auto& [index, least] : {std::pair{0u, 10}, {1u, 40}, {2u, 70}})
                EXPECT_GE(panel.GetRect(index).GetWidth(), std::min(least, width / 3)) << width;
        }
}

GUI_TEST(Layout, GridBreaksRowsThatAreTooNarrowIntoSimilarOnes)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(14), 0);
    layout.SetRowBreak(2);
    for (int pair = 0; pair < 7; ++pair)
    {
        panel.Add(layout, {20, 10});
        panel.Add(layout, {30, 10}, {100, 0});
    }
    for (const auto& [width, rowLengths] : {std::pair(400, std::vector{7}),
                                            {310, {4, 3}},
                                            {150, {3, 3, 1}},
                                            {100, {2, 2, 2, 1}},
                                            {10, {1, 1, 1, 1, 1, 1, 1}},
                                            {350, {7}}})
    {
        const ZyRect rest = layout.Arrange(panel.owner, {0, 0, width - 1, 99});
        EXPECT_EQ(rest.y1, 10 * static_cast<int>(rowLengths.size())) << width;
        std::size_t control = 0;
        for (int row = 0; const int length : rowLengths)
        {
            for (const std::size_t end = control + 2 * static_cast<std::size_t>(length); control < end; ++control)
                EXPECT_EQ(panel.GetRect(control).y1, 10 * row) << width << ": " << control;
            ++row;
        }
    }
}

GUI_TEST(Layout, GridFillsTheHeight)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(1), 0);
    layout.SetVerticalFill(true);
    panel.Add(layout, {10, 0}, {0, 1});
    panel.Add(layout, {10, 20});
    panel.Add(layout, {10, 0}, {0, 1});
    layout.Arrange(panel.owner, {0, 0, 99, 99});
    EXPECT_EQ(panel.GetRect(0).GetHeight(), 40);
    EXPECT_EQ(panel.GetRect(2), ZyRect::FromSize(0, 60, 10, 40));
}

GUI_TEST(Layout, GridGivesAnEmptyColumnTheFreeWidth)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(4), 0);
    panel.Add(layout, {10, 10});
    panel.Add(layout, {50, 10});
    layout.SkipCells();
    panel.Add(layout, {20, 10});
    layout.Arrange(panel.owner, {0, 0, 199, 99});
    EXPECT_EQ(panel.GetRect(2), ZyRect::FromSize(180, 0, 20, 10));
}

GUI_TEST(Layout, GridControlsSpanColumnsAndRows)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(3), 2);
    ZyControl& tall = panel.Add(layout, {10, 0}, {0, 1});
    tall.GetPlacement().rows = 9;
    panel.Add(layout, {20, 30});
    panel.Add(layout, {30, 10});
    layout.SkipCells();
    panel.Add(layout, {0, 20}, {1, 0}).GetPlacement().columns = 2;
    layout.Arrange(panel.owner, {0, 0, 99, 99});
    EXPECT_EQ(panel.GetRect(0), ZyRect::FromSize(0, 0, 10, 52));
    EXPECT_EQ(panel.GetRect(3), ZyRect::FromSize(12, 32, 52, 20));
}

GUI_TEST(Layout, GridAlignsRepeatedGroupsOfColumns)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(4), 0);
    layout.SetColumnSpanCount(2);
    panel.Add(layout, {10, 10});
    panel.Add(layout, {30, 10});
    panel.Add(layout, {20, 10});
    panel.Add(layout, {0, 10}, {1, 0});
    layout.Arrange(panel.owner, {0, 0, 199, 99});
    EXPECT_EQ(panel.GetRect(3), ZyRect::FromSize(60, 0, 30, 10));
}

GUI_TEST(Layout, GridFillsItsCellsRowByRow)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutGrid>(2), 0);
    layout.SkipCells(5);
    EXPECT_EQ(layout.GetRowCount(), 3);
    panel.Add(layout, {10, 10});
    layout.SetRowCount(1);
    EXPECT_TRUE(layout.GetControls().empty());
    panel.Add(layout, {20, 10});
    EXPECT_EQ(layout.GetRowCount(), 2);
    layout.Arrange(panel.owner, {0, 0, 99, 99});
    EXPECT_EQ(panel.GetRect(1), ZyRect::FromSize(0, 0, 20, 10));
}

GUI_TEST(Layout, GridLosesColumnsRowsAndControls)
{
    Panel panel;
    auto& layout = panel.owner.AddLayout<ZyLayoutGrid>(40);
    for (int index = 0; index < 80; ++index)
        panel.Add(layout, {1, 1});
    layout.SetColumnCount(2);
    EXPECT_EQ(layout.GetControls().size(), 4u);
    while (!panel.owner.GetChildren().empty())
        panel.owner.RemoveChild(*panel.owner.GetChildren().front());
    EXPECT_EQ(layout.GetRowCount(), 0);
    panel.Add(layout, {5, 5});
    EXPECT_EQ(layout.GetRowCount(), 1);
    EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 99, 99}).y1, 5 + 4);
}

GUI_TEST(Layout, ControlLeavesItsLayoutForAnother)
{
    ZyControl owner;
    auto& column = owner.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    auto& grid = owner.AddLayout<ZyLayoutGrid>(2, 1);
    ZyControl& control = owner.AddChild<ZyControl>();
    for (ZyLayout* layout : std::initializer_list<ZyLayout*>{&column, &grid, &grid})
        layout->AddControl(control);
    EXPECT_TRUE(column.GetControls().empty());
    owner.RemoveChild(control);
    EXPECT_TRUE(grid.GetControls().empty());
}

GUI_TEST(Layout, CornersFrameTheRest)
{
    Panel panel;
    auto& layout = panel.owner.AddLayout<ZyLayoutCorner>();
    EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 99, 99}), ZyRect(0, 0, 99, 99));
    auto corner = std::make_unique<ZyControl>();
    corner->SetMinimalSize({20, 10});
    layout.SetCorner(ZyLayoutCorner::Corner::LeftTop, *corner);
    EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 99, 99}), ZyRect(24, 14, 99, 99));
    EXPECT_EQ(ZyMove(corner->GetBounds(), corner->GetPosition()), ZyRect(0, 0, 19, 9));
    corner->GetPlacement().border = {5, 5};
    EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 99, 99}), ZyRect(34, 24, 99, 99));
    ZyLayoutSizes sizes;
    layout.ComputeSize(panel.owner, sizes, ZyLayout::SizeComputer::Minimal);
    EXPECT_EQ(sizes.used, ZySize(34, 24));
    corner->Show(false);
    EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 99, 99}), ZyRect(0, 0, 99, 99));
    corner->Show(true);
    corner.reset();
    EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 99, 99}), ZyRect(0, 0, 99, 99));
}

GUI_TEST(Layout, SwitchShowsTheFirstVisiblePage)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutSwitch>(), 0);
    panel.Add(layout, {90, 5}).Show(false);
    panel.Add(layout, {30, 20});
    EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 99, 49}), ZyRect(29, 19, 99, 49));
    panel.controls[1]->GetPlacement().ratio = {1, 1};
    EXPECT_TRUE(layout.Arrange(panel.owner, {0, 0, 99, 49}).IsEmpty());
    EXPECT_EQ(panel.GetRect(1), ZyRect(0, 0, 99, 49));
    ZyLayoutSizes sizes;
    layout.ComputeSize(panel.owner, sizes, ZyLayout::SizeComputer::Current);
    EXPECT_EQ(sizes.need, ZySize(100, 50));
}

GUI_TEST(Layout, RowOfPagesLeavesRoomForTheNextRow)
{
    Panel panel;
    auto& layout = SetSpacing(panel.owner.AddLayout<ZyLayoutSwitch>(), 4);
    panel.Add(layout, {30, 20}, {1, 0}).GetPlacement().border = {0, 5};
    EXPECT_EQ(layout.Arrange(panel.owner, {0, 0, 99, 99}), ZyRect(0, 33, 99, 99));
    ZyLayoutSizes sizes;
    layout.ComputeSize(panel.owner, sizes, ZyLayout::SizeComputer::Minimal);
    EXPECT_EQ(sizes.used, ZySize(0, 34));
    EXPECT_EQ(sizes.need, ZySize(30, 0));
}

GUI_TEST(Layout, OccupiedBorderNeverTurnsInsideOut)
{
    ZyControl owner;
    auto& layout = owner.AddLayout<ZyLayoutOccupyBorder>(ZySize{10, 10}, ZySize{10, 10});
    EXPECT_EQ(layout.Arrange(owner, {0, 0, 15, 15}), ZyRect(10, 10, 10, 10));
    EXPECT_THROW(layout.AddControl(owner), ZyException);
}

GUI_TEST(Layout, MarginsGrowWithTheStyle)
{
    const DoubledStyleScope doubled;
    Panel panel;
    auto& inner = panel.owner.AddLayout<ZyLayoutOccupyBorder>(ZySize{10, 10}, ZySize{0, 10});
    auto& client = panel.owner.AddLayout<ZyLayoutClient>(ZyAxis::X);
    panel.Add(client, {10, 10}, {1, 1}).GetPlacement().border = {3, 5};
    client.Arrange(panel.owner, inner.Arrange(panel.owner, {0, 0, 99, 99}));
    EXPECT_EQ(panel.GetRect(0), ZyRect(26, 30, 93, 69));
}

GUI_TEST(Layout, UnusedSpacingIsNotPartOfTheMinimalSize)
{
    Panel panel;
    panel.owner.SetControlType(ZyControlType::Empty);
    auto& left = panel.owner.AddLayout<ZyLayoutSide>(Side::Left);
    panel.Add(left, {30, 10});
    panel.owner.UpdateMinimalSizes();
    EXPECT_EQ(panel.owner.GetMinimalSize().x, 30);

    auto& top = panel.owner.AddLayout<ZyLayoutSide>(Side::Top);
    panel.Add(top, {50, 10});
    panel.owner.UpdateMinimalSizes();
    EXPECT_EQ(panel.owner.GetMinimalSize().x, 84);
}
