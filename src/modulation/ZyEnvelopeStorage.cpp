#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "modulation/ZyEnvelope.h"
#include "modulation/ZyStoredNumbers.h"

#include <cmath>

namespace
{
using Point = ZyEnvelope::Point;
using PointType = ZyEnvelope::PointType;

/// Beyond it, differences of positions and their squares are no numbers any more.
constexpr double farthest = 1e100;
constexpr int mostUnits = 1000;

PointType GetUsualType(const Point& point) { return std::abs(point.c) < 1e-50 ? PointType::Mode2 : PointType::Mode3; }

void StorePoint(const Point& point, ZyXMLItem& item)
{
    ZyWriteUnless(0.0, item, "x", point.x);
    ZyWriteUnless(0.0, item, "y", point.y);
    ZyWriteUnless(0.0, item, "c", point.c);
    ZyWriteUnless(0.0, item, "cx", point.cx);
    if (point.type != GetUsualType(point))
        item.SetAttribute("Type", ZyEnvelope::GetName(point.type));
    item.SetAttributeInt("Flags", point.flags);
    if (point.smoothingType != ZyEnvelope::SmoothingType::Mode1)
        item.SetAttribute("SmoothingType", ZyEnvelope::smoothingTypeNames.GetName(point.smoothingType));
    ZyWriteUnless(0.0, item, "SmoothX1", point.smoothX1);
    if (!point.Has(ZyEnvelope::LockSides))
        ZyWriteUnless(0.0, item, "SmoothX2", point.smoothX2);
}

Point LoadPoint(const ZyXMLItem& item)
{
    Point point;
    point.x = ZyReadNumber(item, "x", 0);
    point.y = ZyReadNumber(item, "y", 0);
    point.c = ZyReadLimited(item, "c", 0, -1, 1);
    point.cx = ZyReadLimited(item, "cx", 0, -1, 1);
    const ZyString* const type = item.FindAttribute("Type");
    point.type = type ? ZyEnvelope::pointTypeNames.Parse<PointType>(*type) : GetUsualType(point);
    const int olderFlags = item.GetAttributeInt("fixed") | point.flags;
    point.flags = static_cast<std::uint8_t>(item.GetAttributeInt("Flags", olderFlags));
    point.smoothingType =
        ZyEnvelope::smoothingTypeNames.Parse<ZyEnvelope::SmoothingType>(item.GetAttribute("SmoothingType"));
    point.smoothX1 = ZyReadLimited(item, "SmoothX1", 0, 0, 1);
    point.smoothX2 = point.Has(ZyEnvelope::LockSides) ? point.smoothX1 : ZyReadLimited(item, "SmoothX2", 0, 0, 1);
    return point;
}

void LoadRanges(ZyEnvelope& envelope, const ZyXMLItem& item)
{
    envelope.minX = ZyReadLimited(item, "MinX", 0, -farthest, farthest);
    envelope.minY = ZyReadLimited(item, "MinY", 0, -farthest, farthest);
    envelope.maxX = ZyReadLimited(item, "MaxX", 1, envelope.minX, farthest);
    envelope.maxY = ZyReadLimited(item, "MaxY", 1, envelope.minY, farthest);
}
} // namespace

void ZyEnvelope::StoreToXml(ZyXMLItem& item) const
{
    ZyWriteUnless(0, item, "DrawingMode", isDrawingMode);
    ZyWriteUnless(0, item, "SnapToGridX", snapsToGridX);
    ZyWriteUnless(0, item, "SnapToGridY", snapsToGridY);
    ZyWriteUnless(0, item, "OverrideUnitsX", overrideUnitsX);
    ZyWriteUnless(0, item, "OverrideUnitsY", overrideUnitsY);
    if (storesRanges)
    {
        ZyWriteUnless(0.0, item, "MinX", minX);
        ZyWriteUnless(0.0, item, "MinY", minY);
        ZyWriteUnless(1.0, item, "MaxX", maxX);
        ZyWriteUnless(1.0, item, "MaxY", maxY);
    }
    ZyWriteUnless(0, item, "Empty", points.empty());
    item.RemoveSubItems("Point");
    for (const Point& point : points)
        StorePoint(point, item.AddSubItem("Point"));
}

void ZyEnvelope::LoadFromXml(const ZyXMLItem& item)
{
    isDrawingMode = ZyReadFlag(item, "DrawingMode", false);
    snapsToGridX = ZyReadFlag(item, "SnapToGridX", false);
    snapsToGridY = ZyReadFlag(item, "SnapToGridY", false);
    overrideUnitsX = ZyReadInteger(item, "OverrideUnitsX", 0, 0, mostUnits);
    overrideUnitsY = ZyReadInteger(item, "OverrideUnitsY", 0, 0, mostUnits);
    if (storesRanges)
        LoadRanges(*this, item);
    points.clear();
    for (const ZyXMLItem& point : item.GetSubItems("Point"))
        points.push_back(LoadPoint(point));
    Normalize();
}

bool ZyEnvelope::IsStoredIn(const ZyXMLItem& item)
{
    return item.FindSubItem("Point") || ZyReadFlag(item, "Empty", false);
}

void ZyEnvelope::StorePreset(ZyXMLItem& preset) const
{
    StoreToXml(preset); // Comes first, as it removes the ranges that are usual.
    preset.SetAttributeDouble("minx", minX);
    preset.SetAttributeDouble("maxx", maxX);
    preset.SetAttributeDouble("miny", minY);
    preset.SetAttributeDouble("maxy", maxY);
}

bool ZyEnvelope::FitsPreset(const ZyXMLItem& preset) const
{
    const auto fits = [&](const char* name, double end) {
        return std::abs(ZyReadNumber(preset, name, end) - end) <= 1e-11 * std::abs(end);
    };
    return fits("minx", minX) && fits("maxx", maxX) && fits("miny", minY) && fits("maxy", maxY);
}
