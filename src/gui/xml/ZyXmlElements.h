#pragma once

#include "gui/xml/ZyXmlCheck.h"

#include <span>

class ZyControl;
class ZyLayout;

/// An element that stands for a control.
struct ZyXmlControl
{
    const char* name;
    std::unique_ptr<ZyControl> (*create)(ZyString name); ///< The control then reads its element itself.
    ZyXmlCheck::Function* check;
};

/// An element that stands for a layout of the control around it.
struct ZyXmlLayout
{
    const char* name;
    ZyLayout& (*add)(ZyControl& owner, const ZyXMLItem& element);
    ZyXmlCheck::Function* check;
    /// These two take the element of a control inside the layout's.
    void (*place)(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element);
    ZyXmlCheck::Function* checkPlacement;
};

std::span<const ZyXmlControl> ZyGetXmlControls();
std::span<const ZyXmlLayout> ZyGetXmlLayouts();

// Null for other names. Case does not count.
const ZyXmlControl* ZyFindXmlControl(const ZyString& name);
const ZyXmlLayout* ZyFindXmlLayout(const ZyString& name);
