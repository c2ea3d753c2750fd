#pragma once

#include "drawing/ZyStyleItems.h"
#include "gui/base/ZyAlignment.h"
#include "gui/base/ZyAttributeTable.h"
#include "gui/base/ZyControlType.h"

/// Of every control.
struct ZyControlAttributes : ZyAttributeTable
{
    Attribute name = Text("id");
    Attribute isVisible = Flag("visible");
    Attribute isEnabled = Flag("enabled");
    Attribute isTabStop = Flag("tabstop");

    Attribute controlType = Choice("controltype", zyControlTypeNames);
    Attribute font = Choice("font", zyStdFontNames);
    Attribute caption = Text("caption");
    Attribute captionType = Choice("captiontype", zyCaptionTypeNames);
    Attribute isCollapsable = Flag("collapsable");
    Attribute isCollapsed = Flag("collapsed");

    Attribute x = Offset("posx");
    Attribute y = Offset("posy");
    Attribute width = Length("sizex");
    Attribute height = Length("sizey");
    Attribute minimalWidth = Length("minclientsizex");
    Attribute minimalHeight = Length("minclientsizey");
    Attribute detectsMinimalSize = Flag("autodetectminimalsize");
    Attribute adaptsSize = Flag("adaptsize");
    Attribute isPlastic = Flag("plastic");
    Attribute fitsScreenAspect = Flag("plasticadaptsize");

    Attribute isClient = Flag("clientlayout");
    Attribute isFloating = Flag("overlaycontrol");
    Attribute alignment = Choice("layoutplacement", zyAlignmentNames);
    Attribute ratioX = Length("layoutratiox");
    Attribute ratioY = Length("layoutratioy");
    Attribute savesRatio = Flag("layoutsaveratio");
    Attribute borderX = Offset("layoutborderx");
    Attribute borderY = Offset("layoutbordery");

    Attribute help = Text("help");
    Attribute showsHelp = Flag("showhelp");
    Attribute usesParentHelp = Flag("useparenthelp");
    Attribute storesState = Flag("enablesavestate");
    Attribute storesChildrenState = Flag("savesubcontrolstate");
};

struct ZyWindowAttributes : ZyAttributeTable
{
    Attribute closesOnEscape = Flag("closeonescape");
    Attribute centersOnScreen = Flag("movetoscreencenter");
    Attribute savesStateFile = Flag("autosavestate");
    Attribute savesPosition = Flag("savewindowpos");
    Attribute savesSize = Flag("savewindowsize");
};

/// Of every element that has a ZyContentData.
struct ZyContentAttributes : ZyAttributeTable
{
    Attribute text = Text("text");
    Attribute markup = Text("stml");
    Attribute icon = Choice("icon", zyStdIconNames);
    Attribute bitmap = Choice("bitmap", zyStdBitmapNames);
    Attribute font = Choice("font", zyStdFontNames);
    Attribute alignment = Choice("alignment", zyAlignmentNames);
    Attribute borderX = Offset("borderx");
    Attribute borderY = Offset("bordery");
    Attribute space = Offset("spacebetweentextandbitmap");
};
