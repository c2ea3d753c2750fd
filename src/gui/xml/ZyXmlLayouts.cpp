#include "gui/xml/ZyXmlLayouts.h"

#include "gui/base/ZyControl.h"
#include "gui/base/layouts/ZyLayoutCorner.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/xml/ZyXmlCheck.h"

namespace
{
constexpr int mostColumns = 100, mostRows = 1000;

constexpr ZyEnumNames cornerNames(u"corner0|corner1|corner2|corner3"); // In the order of ZyLayoutCorner::Corner.

enum class Edge
{
    Left,
    Top,
    Right,
    Bottom
};
constexpr ZyEnumNames edgeNames(u"left|top|right|bottom");

ZyLayout& GetStrip(ZyLayoutCorner& frame, Edge edge)
{
    ZyLayout* const strips[] = {&frame.GetLeft(), &frame.GetTop(), &frame.GetRight(), &frame.GetBottom()};
    return *strips[static_cast<int>(edge)];
}
} // namespace

void ZyCheckLayout(ZyXmlCheck& check) { check.Offsets({"layoutspace", "deflayoutborderx", "deflayoutbordery"}); }

void ZyReadLayoutSpaces(ZyLayout& layout, const ZyXMLItem& element)
{
    layout.SetSpace(element.GetAttributeInt("layoutspace"));
    layout.SetDefaultBorder(
        {element.GetAttributeInt("deflayoutborderx", -1), element.GetAttributeInt("deflayoutbordery", -1)});
}

void ZyCheckGrid(ZyXmlCheck& check)
{
    ZyCheckLayout(check);
    check.Integers({"columns"}, 1, mostColumns);
    check.Integers({"rows"}, 0, mostRows);
    check.Integers({"columnspancount"}, 0, mostColumns);
    check.Flags({"verticalfill"});
}

ZyLayout& ZyAddGrid(ZyControl& owner, const ZyXMLItem& element)
{
    auto& grid = owner.AddLayout<ZyLayoutGrid>(element.GetAttributeInt("columns", 1), element.GetAttributeInt("rows"));
    grid.SetVerticalFill(element.GetAttributeBool("verticalfill"));
    grid.SetColumnSpanCount(element.GetAttributeInt("columnspancount"));
    return grid;
}

void ZyCheckBorder(ZyXmlCheck& check)
{
    ZyCheckLayout(check);
    check.Offsets({"x1", "y1", "x2", "y2"});
}

/// The bottom is like the top unless it is given.
ZyLayout& ZyAddBorder(ZyControl& owner, const ZyXMLItem& element)
{
    const ZySize low{element.GetAttributeInt("x1"), element.GetAttributeInt("y1")};
    const ZySize high{element.GetAttributeInt("x2"), element.GetAttributeInt("y2", low.y)};
    return owner.AddLayout<ZyLayoutOccupyBorder>(low, high);
}

bool ZyJoinsLayout(const ZyXMLItem& element)
{
    return !element.GetAttributeBool("clientlayout") && !element.GetAttributeBool("overlaycontrol");
}

void ZyPlace(ZyLayout& layout, ZyControl& control, const ZyXMLItem&) { layout.AddControl(control); }

void ZyCheckPlaceInRow(ZyXmlCheck& check) { check.Offsets({"space"}); }

void ZyPlaceInRow(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element)
{
    layout.AddControl(control);
    control.GetPlacement().space = element.GetAttributeInt("space");
}

void ZyCheckPlaceInGrid(ZyXmlCheck& check)
{
    check.Integers({"hspan"}, 1, mostColumns);
    check.Integers({"vspan"}, 1, mostRows);
}

void ZyPlaceInGrid(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element)
{
    layout.AddControl(control);
    ZyPlacement& placement = control.GetPlacement();
    placement.columns = element.GetAttributeInt("hspan", 1);
    placement.rows = element.GetAttributeInt("vspan", 1);
    static_cast<ZyLayoutGrid&>(layout).SkipCells(placement.columns - 1);
}

void ZyCheckPlaceInCorner(ZyXmlCheck& check)
{
    check.Required("target");
    const ZyString target = check.GetElement().GetAttribute("target");
    if (edgeNames.Find(target))
        ZyCheckPlaceInRow(check);
    else if (!cornerNames.Find(target))
        check.Fail("Invalid target for corner layout. It is \"" + target + "\".");
}

void ZyPlaceInCorner(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element)
{
    auto& frame = static_cast<ZyLayoutCorner&>(layout);
    const ZyString& target = element.GetRequiredAttribute("target");
    if (edgeNames.Find(target))
        ZyPlaceInRow(GetStrip(frame, edgeNames.Parse<Edge>(target)), control, element);
    else
        frame.SetCorner(cornerNames.Parse<ZyLayoutCorner::Corner>(target), control);
}

void ZyCheckPlaceInBorder(ZyXmlCheck& check)
{
    check.Fail("Service \"add control to occupy-space layout\" is not implemented.");
}
