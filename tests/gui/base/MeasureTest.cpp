// How large controls become, and where they lie, in a window without borders.

#include "core/ZyException.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowUpdateLock.h"
#include "io/ZyXMLItem.h"
#include "support/MemoryDesktop.h"

#include "PlainStyle.h"
#include "support/Elastic.h"

namespace
{
/// Like a text: whatever its shape, it needs the same area.
struct Plastic final : Elastic
{
    explicit Plastic(int pixels) : area(pixels) { SetPlastic(true); }
    int ComputePlasticSize(ZyAxis, int length) const override { return area / std::max(length, 1); }

    int area;
};

struct Sheet
{
    explicit Sheet(ZySize size)
    {
        window.SetStyle(&style);
        window.SetSize(size);
    }

    template <typename T = Elastic, typename... Arguments>
    T& Add(ZyLayout& layout, Arguments&&... arguments)
    {
        T& control = window.AddChild<T>(std::forward<Arguments>(arguments)...);
        layout.AddControl(control);
        return control;
    }

    PlainStyle style{4};
    ZyWindow window{"sheet", ZyWindow::Kind::Popup};
};

ZyRect GetPlace(const ZyControl& control) { return ZyMove(control.GetBounds(), control.GetWindowPosition()); }
} // namespace

GUI_TEST(Measure, CollapsedControlShowsItsCaptionAndComesBack)
{
    for (const bool isGrid : {false, true})
    {
        Sheet sheet({100, 100});
        auto& grid = sheet.window.AddLayout<ZyLayoutGrid>(1);
        grid.SetVerticalFill(true);
        ZyLayout& layout = isGrid ? grid : static_cast<ZyLayout&>(sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::Y));
        ZyControl &first = sheet.Add(layout), &second = sheet.Add(layout);
        second.SetCaptionType(ZyCaptionType::Normal);
        sheet.window.UpdateWindowLayout();
        EXPECT_EQ(GetPlace(second), ZyRect(0, 52, 99, 99));
        second.SetCollapsed(true);
        EXPECT_EQ(GetPlace(first), ZyRect(0, 0, 99, 75));
        EXPECT_EQ(GetPlace(second), ZyRect(0, 80, 99, 99));
        second.SetCollapsed(false);
        EXPECT_EQ(GetPlace(second), ZyRect(0, 52, 99, 99));
    }
}

GUI_TEST(Measure, CollapsedControlStillSharesARow)
{
    Sheet sheet({100, 100});
    auto& row = sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::X);
    ZyControl& first = sheet.Add(row);
    sheet.Add(row);
    first.SetCaptionType(ZyCaptionType::Normal);
    first.SetCollapsed(true);
    sheet.window.UpdateWindowLayout();
    EXPECT_EQ(GetPlace(first), ZyRect(0, 0, 47, 19));
}

GUI_TEST(Measure, ExtentDependsOnWhatIsAskedFor)
{
    struct Measurer final : ZyLayout
    {
        using ZyLayout::Measure;
    };
    using Size = ZyLayout::SizeComputer;
    Sheet sheet({100, 100});
    ZyControl& control = sheet.window.AddChild<ZyControl>();
    control.SetCaptionType(ZyCaptionType::Normal);
    control.SetSize({80, 40});
    control.SetMinimalSize({50, 30});
    control.GetPlacement() = {.ratio = {0, 0}, .border = {0, 3}};
    EXPECT_EQ(Measurer::Measure(control, ZyAxis::X, Size::Minimal), 80);
    control.GetPlacement().ratio.x = 1;
    EXPECT_EQ(Measurer::Measure(control, ZyAxis::X, Size::Minimal), 50);
    EXPECT_EQ(Measurer::Measure(control, ZyAxis::X, Size::Current), 80);
    sheet.window.UpdateWindowLayout();
    control.SetCollapsed(true);
    EXPECT_EQ(Measurer::Measure(control, ZyAxis::Y, Size::Current), 26);
    EXPECT_EQ(Measurer::Measure(control, ZyAxis::Y, Size::Minimal), 26);
}

GUI_TEST(Measure, ScrolledContentMayBeLargerThanItsView)
{
    ZyControl view;
    view.AddChild<ZyControl>().SetSize({1000, 1000});
    view.UpdateMinimalSizes();
    EXPECT_GE(view.GetMinimalSize().y, 1000);
    view.GetMeasuring().countsFreeChildren = false;
    view.UpdateMinimalSizes();
    EXPECT_LT(view.GetMinimalSize().y, 100);
}

GUI_TEST(Measure, WindowGrowsOnlyWhereItsContentWantsTo)
{
    MemoryDesktop screen;
    Sheet sheet({300, 300});
    Elastic& content = sheet.Add(sheet.window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top));
    content.grows = {true, false};
    constexpr struct
    {
        ZySize least, window;
    } cases[] = {{{50, 70}, {300, 70}}, {{400, 80}, {400, 80}}, {{10, 10}, {400, 10}}};
    for (const auto& [least, size] : cases)
    {
        content.least = least;
        sheet.window.MeasureAgain();
        sheet.window.UpdateWindowLayout();
        EXPECT_EQ(sheet.window.GetSize(), size);
    }
}

GUI_TEST(Measure, AdaptedControlsGrowAndNeverShrink)
{
    Sheet sheet({10, 10});
    Elastic& content = sheet.Add(sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::Y));
    sheet.window.UpdateWindowLayout();
    for (const int height : {60, 20})
    {
        content.least = {0, height};
        sheet.window.AdaptAgain();
        EXPECT_EQ(sheet.window.GetSize().y, 60);
    }
}

GUI_TEST(Measure, MeasuringATreeAgainPlacesItOnce)
{
    struct Counter final : Elastic
    {
        void UpdatePlacement() override
        {
            ++placements;
            ZyControl::UpdatePlacement();
        }
        int placements = 0;
    };
    Sheet sheet({100, 100});
    Counter& panel = sheet.Add<Counter>(sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::Y));
    auto& column = panel.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    for (int count = 0; count < 50; ++count)
        column.AddControl(panel.AddChild<Elastic>());
    sheet.window.UpdateWindowLayout();
    for (const auto& child : panel.GetChildren())
        static_cast<Elastic&>(*child).least = {0, 30};
    panel.placements = 0;
    panel.UpdateMinimalSizes();
    EXPECT_EQ(panel.GetMinimalSize().y, 50 * 30 + 49 * 4);
    EXPECT_LE(panel.placements, 2);
}

GUI_TEST(Measure, PlasticControlTakesTheWidthThatItsHeightLeaves)
{
    Sheet sheet({100, 60});
    ZyControl& text = sheet.Add<Plastic>(sheet.window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left), 1200);
    ZyControl& rest = sheet.window.AddChild<Elastic>();
    sheet.window.SetOverlayControl(&rest);
    sheet.window.SetMinimalClientSize({0, 60});
    sheet.window.UpdateWindowLayout();
    EXPECT_EQ(GetPlace(text), ZyRect(0, 0, 19, 59));
    EXPECT_EQ(GetPlace(rest), ZyRect(24, 0, 99, 59));
    text.GetPlacement().border = {0, 10};
    sheet.window.MeasureAgain();
    EXPECT_EQ(GetPlace(text), ZyRect(0, 10, 29, 49));
    EXPECT_THROW(rest.ComputePlasticSize(ZyAxis::X, 1), ZyException);
}

GUI_TEST(Measure, RowOfAGridHasRoomForAPlasticControlAndItsMargins)
{
    Sheet sheet({100, 100});
    auto& grid = sheet.window.AddLayout<ZyLayoutGrid>(1);
    sheet.Add(grid).least = {100, 0};
    ZyControl& text = sheet.Add<Plastic>(grid, 1600);
    text.GetPlacement().border = {10, 5};
    sheet.window.UpdateWindowLayout();
    EXPECT_EQ(GetPlace(text), ZyRect(10, 5, 89, 24));
}

GUI_TEST(Measure, TextFillsAWindowOfTheScreensShape)
{
    MemoryDesktop screen;
    ZyXMLItem description("control");
    description.SetAttribute("plasticadaptsize", "1");
    Sheet sheet({10, 10});
    Plastic& text = sheet.Add<Plastic>(sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::Y), 480000);
    text.LoadFromXml(description);
    text.SetPlastic(false);
    text.least = {300, 0};
    sheet.window.UpdateWindowLayout();
    const ZySize size = text.GetMinimalSize();
    EXPECT_NEAR(size.x * size.y, 480000, 5000);
    EXPECT_GT(size.x, size.y);
    EXPECT_LT(size.x, 3 * size.y);

    text.GetMeasuring().aspectFactor = 0.25;
    sheet.window.MeasureAgain();
    EXPECT_NEAR(text.GetMinimalSize().x, size.x / 2, 2);
}

GUI_TEST(Measure, ContentIsBuiltAnew)
{
    MemoryDesktop screen;
    Sheet sheet({100, 100});
    auto& column = sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    ZyControl& first = sheet.Add(column);
    ZyControl& panel = sheet.Add(column);
    ZyControl& inner = panel.AddChild<ZyControl>();
    sheet.window.UpdateWindowLayout();
    inner.SetFocus();
    EXPECT_TRUE(inner.IsFocusControl());
    EXPECT_FALSE(sheet.window.DeleteChildren(5));
    EXPECT_TRUE(sheet.window.DeleteChildren(1));
    EXPECT_EQ(sheet.window.GetChildren().size(), 1u);
    EXPECT_EQ(sheet.window.GetFocusControl(), nullptr);
    sheet.window.UpdateWindowLayout();
    EXPECT_EQ(GetPlace(first), ZyRect(0, 0, 99, 99));
}

GUI_TEST(Measure, LayoutMovedToTheFrontTakesItsRoomFirst)
{
    Sheet sheet({100, 100});
    ZyControl& content = sheet.Add(sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::Y));
    sheet.window.AddLayout<ZyLayoutOccupyBorder>(ZySize{10, 20}, ZySize{0, 0});
    sheet.window.MoveLastLayoutTo(0);
    sheet.window.UpdateWindowLayout();
    EXPECT_EQ(content.GetWindowPosition(), (ZyPoint{10, 20}));
}

GUI_TEST(Measure, LockedWindowWaitsWithItsLayout)
{
    Sheet sheet({100, 100});
    auto& column = sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    ZyControl &first = sheet.Add(column), &second = sheet.Add(column);
    sheet.window.UpdateWindowLayout();
    {
        const ZyWindowUpdateLock lock(sheet.window);
        second.Show(false);
        EXPECT_EQ(first.GetSize().y, 48);
    }
    sheet.window.Relayout();
    EXPECT_EQ(first.GetSize().y, 100);
}

GUI_TEST(Measure, PersistentChildGoesOnlyWithAllOthers)
{
    ZyControl panel;
    for (const char* name : {"a", "b", "c", "d"})
        panel.AddChild<ZyControl>(name).SetPersistent(name[0] == 'c');
    panel.DeleteChildren(1);
    ASSERT_EQ(panel.GetChildren().size(), 2u);
    EXPECT_EQ(panel.GetChildren()[1]->GetName(), "c");
    panel.DeleteChildren();
    EXPECT_TRUE(panel.GetChildren().empty());
}

GUI_TEST(Measure, SavedRatiosKeepTheProportionsOfTheMinimalSizes)
{
    Sheet sheet({404, 50});
    ZyXMLItem description("control");
    description.SetAttribute("layoutsaveratio", "1");
    auto& row = sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::X);
    Elastic &narrow = sheet.Add(row), &wide = sheet.Add(row);
    narrow.least = {10, 10};
    wide.least = {30, 10};
    narrow.LoadFromXml(description);
    wide.LoadFromXml(description);
    sheet.window.UpdateWindowLayout();
    EXPECT_EQ(GetPlace(narrow), ZyRect(0, 0, 99, 49));
    EXPECT_EQ(GetPlace(wide), ZyRect(104, 0, 403, 49));
}

GUI_TEST(Measure, SwitchesDecideWhatCountsAndWhatBecomesOfTheSize)
{
    using enum ZyMeasuring::Resize;
    // Each begins with 100 by 5 and a minimal size of 70 by 30, around content of 40 by 20 that doesn't grow.
    const struct
    {
        ZyMeasuring measuring;
        ZySize minimal, panel, window;
    } cases[] = {{{}, {40, 20}, {100, 20}, {40, 20}},
                 {{.resize = Never}, {40, 20}, {100, 5}, {100, 5}},
                 {{.resize = OnlyGrow}, {40, 20}, {100, 20}, {100, 20}},
                 {{.resize = Exactly}, {40, 20}, {40, 20}, {40, 20}},
                 {{.keepsMinimalSize = true}, {70, 30}, {100, 30}, {70, 30}},
                 {{.detectsMinimalSize = false}, {70, 30}, {100, 20}, {40, 20}},
                 {{.countsLayouts = false}, {0, 0}, {100, 5}, {1, 1}}};
    for (const auto& [measuring, minimal, panelSize, windowSize] : cases)
    {
        Sheet outer({1, 1}), own({1, 1});
        ZyControl& panel = outer.window.AddChild<ZyControl>();
        for (ZyControl* control : {&panel, static_cast<ZyControl*>(&own.window)})
        {
            Elastic& content = control->AddChild<Elastic>();
            content.least = {40, 20};
            content.grows = {false, false};
            control->AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(content);
            control->SetSize({100, 5});
            control->SetMinimalSize({70, 30});
            control->GetMeasuring() = measuring;
            control->UpdateMinimalSizes();
            EXPECT_EQ(control->GetMinimalSize(), minimal);
            EXPECT_EQ(control->GetSize(), control == &panel ? panelSize : windowSize);
        }
    }
}

GUI_TEST(Measure, LinkedControlsCollapseTogether)
{
    Sheet sheet({100, 100});
    auto& column = sheet.window.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    ZyControl &a = sheet.Add(column), &b = sheet.Add(column), &c = sheet.Add(column), &d = sheet.Add(column);
    ZyControl& alone = sheet.Add(column);
    sheet.window.UpdateWindowLayout();
    a.CollapseWith(b);
    c.CollapseWith(d);
    b.CollapseWith(c);
    d.CollapseWith(a);
    c.SetCollapsed(true);
    EXPECT_TRUE(a.IsCollapsed() && b.IsCollapsed() && c.IsCollapsed() && d.IsCollapsed());
    EXPECT_FALSE(alone.IsCollapsed());
    sheet.window.RemoveChild(b);
    a.SetCollapsed(false);
    EXPECT_FALSE(a.IsCollapsed() || c.IsCollapsed() || d.IsCollapsed());
}
