#include "gui/xml/ZyXmlLayouts.h"

#include "gui/base/ZyControl.h"
#include "gui/base/ZyControlAttributes.h"
#include "gui/base/layouts/ZyLayoutCorner.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/xml/ZyXmlCheck.h"

namespace
{
constexpr int mostColumns = 100, mostRows = 1000;

constexpr auto cornerNames = ZyEnumNames::UpTo<ZyLayoutCorner::Corner::RightBottom>(u"corner0|corner1|corner2|corner3");

enum class Edge
{
    Left,
    Top,
    Right,
    Bottom
};
constexpr auto edgeNames = ZyEnumNames::UpTo<Edge::Bottom>(u"left|top|right|bottom");

struct LayoutAttributes : ZyAttributeTable
{
    Attribute space = Offset("layoutspace");
    Attribute borderX = Offset("deflayoutborderx");
    Attribute borderY = Offset("deflayoutbordery");
};

struct GridAttributes : ZyAttributeTable
{
    Attribute columns = Integer("columns", 1, mostColumns);
    Attribute rows = Integer("rows", 0, mostRows);
    Attribute columnSpanCount = Integer("columnspancount", 0, mostColumns);
    Attribute fillsVertically = Flag("verticalfill");
};

struct BorderAttributes : ZyAttributeTable
{
    Attribute left = Offset("x1");
    Attribute top = Offset("y1");
    Attribute right = Offset("x2");
    Attribute bottom = Offset("y2");
};

// Of a control in such a layout.

struct PlaceInRowAttributes : ZyAttributeTable
{
    Attribute space = Offset("space");
};

struct PlaceInGridAttributes : ZyAttributeTable
{
    Attribute columns = Integer("hspan", 1, mostColumns);
    Attribute rows = Integer("vspan", 1, mostRows);
};

ZyLayout& GetStrip(ZyLayoutCorner& frame, Edge edge)
{
    ZyLayout* const strips[] = {&frame.GetLeft(), &frame.GetTop(), &frame.GetRight(), &frame.GetBottom()};
    return *strips[static_cast<int>(edge)];
}
} // namespace

void ZyCheckLayout(ZyXmlCheck& check) { check.Allow(LayoutAttributes()); }

void ZyReadLayoutSpaces(ZyLayout& layout, const ZyXMLItem& element)
{
    constexpr LayoutAttributes attributes;
    layout.SetUnscaledSpace(element.GetAttributeInt(attributes.space));
    layout.SetDefaultBorder(
        {element.GetAttributeInt(attributes.borderX, -1), element.GetAttributeInt(attributes.borderY, -1)});
}

void ZyCheckGrid(ZyXmlCheck& check)
{
    ZyCheckLayout(check);
    check.Allow(GridAttributes());
}

ZyLayout& ZyAddGrid(ZyControl& owner, const ZyXMLItem& element)
{
    constexpr GridAttributes attributes;
    auto& grid = owner.AddLayout<ZyLayoutGrid>(element.GetAttributeInt(attributes.columns, 1),
                                               element.GetAttributeInt(attributes.rows));
    grid.SetVerticalFill(element.GetAttributeBool(attributes.fillsVertically));
    grid.SetColumnSpanCount(element.GetAttributeInt(attributes.columnSpanCount));
    return grid;
}

void ZyCheckBorder(ZyXmlCheck& check)
{
    ZyCheckLayout(check);
    check.Allow(BorderAttributes());
}

/// The bottom is like the top unless it is given.
ZyLayout& ZyAddBorder(ZyControl& owner, const ZyXMLItem& element)
{
    constexpr BorderAttributes attributes;
    const ZySize low{element.GetAttributeInt(attributes.left), element.GetAttributeInt(attributes.top)};
    const ZySize high{element.GetAttributeInt(attributes.right), element.GetAttributeInt(attributes.bottom, low.y)};
    return owner.AddLayout<ZyLayoutOccupyBorder>(low, high);
}

bool ZyJoinsLayout(const ZyXMLItem& element)
{
    constexpr ZyControlAttributes attributes;
    return !element.GetAttributeBool(attributes.isClient) && !element.GetAttributeBool(attributes.isFloating);
}

void ZyPlace(ZyLayout& layout, ZyControl& control, const ZyXMLItem&) { layout.AddControl(control); }

void ZyCheckPlaceInRow(ZyXmlCheck& check) { check.Allow(PlaceInRowAttributes()); }

void ZyPlaceInRow(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element)
{
    layout.AddControl(control);
    control.GetPlacement().space = element.GetAttributeInt(PlaceInRowAttributes().space);
}

void ZyCheckPlaceInGrid(ZyXmlCheck& check) { check.Allow(PlaceInGridAttributes()); }

void ZyPlaceInGrid(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element)
{
    layout.AddControl(control);
    constexpr PlaceInGridAttributes attributes;
    ZyPlacement& placement = control.GetPlacement();
    placement.columns = element.GetAttributeInt(attributes.columns, 1);
    placement.rows = element.GetAttributeInt(attributes.rows, 1);
    static_cast<ZyLayoutGrid&>(layout).SkipCells(placement.columns - 1);
}

void ZyCheckPlaceInCorner(ZyXmlCheck& check)
{
    check.Require("target");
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
