#pragma once

class ZyControl;
class ZyLayout;
class ZyXMLItem;
class ZyXmlCheck;

// What the layouts read from their own elements.

void ZyCheckLayout(ZyXmlCheck& check);
void ZyReadLayoutSpaces(ZyLayout& layout, const ZyXMLItem& element); ///< Of every kind.

void ZyCheckGrid(ZyXmlCheck& check);
ZyLayout& ZyAddGrid(ZyControl& owner, const ZyXMLItem& element);

void ZyCheckBorder(ZyXmlCheck& check);
ZyLayout& ZyAddBorder(ZyControl& owner, const ZyXMLItem& element);

// What they read from the elements of their controls. Each takes only a layout of its kind.

/// False for a control that fills what the layouts leave, or floats above them.
bool ZyJoinsLayout(const ZyXMLItem& element);
void ZyPlace(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element);

void ZyCheckPlaceInRow(ZyXmlCheck& check);
void ZyPlaceInRow(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element);

void ZyCheckPlaceInGrid(ZyXmlCheck& check);
void ZyPlaceInGrid(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element);

void ZyCheckPlaceInCorner(ZyXmlCheck& check);
void ZyPlaceInCorner(ZyLayout& layout, ZyControl& control, const ZyXMLItem& element);

void ZyCheckPlaceInBorder(ZyXmlCheck& check); ///< Always throws: a border has no room for a control.
