#pragma once

#include "gui/base/ZyAttributeTable.h"
#include "gui/base/windows/ZyModalValue.h"

// Of the standard controls, beside those of every control.

struct ZyButtonAttributes : ZyAttributeTable
{
    Attribute isDefault = Flag("default");
    Attribute isSwitchable = Flag("switchable");
    Attribute canSwitchOff = Flag("unswitchable");
    Attribute isSwitched = Flag("switched");
    Attribute switchedValue = Integer("switchedvalue");
    Attribute unswitchedValue = Integer("unswitchedvalue");
    Attribute modalValue = Choice("modalvalue", zyModalValueNames);
    Attribute showsBackground = Flag("showbackground");
};

struct ZyCheckBoxAttributes : ZyAttributeTable
{
    Attribute isThreeState = Flag("threestate");
    Attribute defaultState = Integer("default", 0, 2);
    Attribute state = Integer("check", 0, 2);
};

struct ZyProgressBarAttributes : ZyAttributeTable
{
    Attribute minimum = Number("mmin");
    Attribute maximum = Number("mmax");
    Attribute value = Number("value");
};

struct ZyScrollBarAttributes : ZyAttributeTable
{
    Attribute isVertical = Flag("vertical");
    Attribute minimum = Integer("mmin");
    Attribute maximum = Integer("mmax");
    Attribute pageSize = Integer("pagesize");
    Attribute increase = Integer("increase");
    Attribute position = Integer("position");
};

struct ZyZoomerAttributes : ZyAttributeTable
{
    Attribute isVertical = Flag("vertical");
    Attribute start = Number("mmin");
    Attribute end = Number("mmax");
    Attribute viewStart = Number("position");
    Attribute viewSpan = Number("pagesize");
    Attribute minimalSpan = Number("minpagesize");
};

struct ZySplitterAttributes : ZyAttributeTable
{
    Attribute columns = Integer("columns", 1, 256);
    Attribute rows = Integer("rows", 1, 256);
    Attribute hasBackground = Flag("background");
};
