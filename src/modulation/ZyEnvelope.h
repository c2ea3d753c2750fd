#pragma once

#include "core/text/ZyEnumNames.h"
#include "core/text/ZyString.h"
#include "modulation/ZyAssignmentCount.h"

#include <cstdint>
#include <vector>

class ZyXMLItem;

/// A curve within a rectangle, given by control points. A plain value: ZyEnvelopeComputer evaluates it.
///
/// Whoever changes points or ranges calls Normalize afterwards.
struct ZyEnvelope
{
    /// The shape of the segment that starts at a point.
    enum class PointType
    {
        Mode1,
        Mode2,
        Mode3,
        Free1,
        Double1,
        Smooth1,
        Smooth2,
        Stairs,
        Pulses,
        Saw,
        Triangles,
        Sines,
    };
    static constexpr auto pointTypeNames = ZyEnumNames::UpTo<PointType::Sines>(
        u"Mode 1|Mode 2|Mode 3|Free 1|Double 1|Smooth 1|Smooth 2|Stairs|Pulses|Saw|Triangles|Sines");
    static constexpr int pointTypeCount = pointTypeNames.GetCount();

    struct PointTypeInfo
    {
        bool isCurvatureXEditable;
        bool isCurvatureEditable;
        bool isCurvatureRelative; ///< Its handle lies on the middle of the curve and is dragged relatively.
        bool isRepeated;          ///< The curvature sets how often.
        const char* description;
    };
    /// Both throw for a number that is no type.
    static const PointTypeInfo& GetInfo(PointType type);
    static ZyString GetName(PointType type);

    enum class SmoothingType
    {
        Mode1, ///< Slower, but usually gives less unnecessary curving.
        Mode2, ///< Faster, but can give unnecessary curving.
    };
    static constexpr auto smoothingTypeNames = ZyEnumNames::UpTo<SmoothingType::Mode2>(u"Mode 1|Mode 2");

    enum Flag : std::uint8_t
    {
        FixedX = 1,
        FixedY = 2,
        LockSides = 4,    ///< smoothX1 counts for both sides.
        Proportional = 8, ///< The smoothing reaches equally far to both sides.
        Selected = 16,
        Locked = 64,
    };

    struct Point
    {
        double x = 0;
        double y = 0;
        std::uint8_t flags = LockSides | Proportional;
        double cx = 0;       ///< Horizontal curvature, -1 to 1.
        double c = 0;        ///< Curvature, -1 to 1.
        double smoothX1 = 0; ///< How much of the left side of GetSmoothingRange is rounded, 0 to 1.
        double smoothX2 = 0; ///< The same on the right.
        PointType type = PointType::Mode2;
        SmoothingType smoothingType = SmoothingType::Mode1;

        bool Has(int anyOfFlags) const { return (flags & anyOfFlags) != 0; }
        void Set(Flag flag, bool isOn) { flags = static_cast<std::uint8_t>(isOn ? flags | flag : flags & ~flag); }
        bool IsFixed() const { return Has(FixedX) && Has(FixedY); }

        friend bool operator==(const Point&, const Point&) = default;
    };

    struct Range
    {
        double left;
        double right;
    };

    /// How close Normalize lets movable points come.
    static constexpr double pointDistance = 1e-10;

    std::vector<Point> points;
    double minX = 0;
    double maxX = 1;
    double minY = 0;
    double maxY = 1;

    // How it is edited.
    bool isDrawingMode = false;
    bool snapsToGridX = false;
    bool snapsToGridY = false;
    int overrideUnitsX = 0; ///< Into how many units the axis is divided; 0 leaves the editor's own labels.
    int overrideUnitsY = 0;

    bool storesRanges = false; ///< Otherwise the ranges are the owner's, and loading leaves them alone.

    ZyAssignmentCount assignments{};

    /// Brings the points into the ranges, sorts them, and moves those apart that share a position. Points that are
    /// FixedX or Locked stay; another one for which there is no room is removed. Returns the former index of each
    /// point.
    std::vector<std::size_t> Normalize();
    /// Moves a point sideways, but not beyond its neighbours or the range: all indices stay valid.
    void MovePointX(std::size_t index, double x);

    /// How far the smoothing of a point reaches at its full amount. Needs two points or more.
    Range GetSmoothingRange(std::size_t index) const;
    /// For a single value; many are cheaper from a ZyEnvelopeComputer.
    double GetValueAt(double x) const;

    /// Replaces what an earlier call wrote into the item.
    void StoreToXml(ZyXMLItem& item) const;
    /// Repairs whatever it finds.
    void LoadFromXml(const ZyXMLItem& item);
    /// False for an item that has lost its points, such as in a mix of presets.
    static bool IsStoredIn(const ZyXMLItem& item);

    /// Like StoreToXml, and notes the ranges. LoadFromXml reads it.
    void StorePreset(ZyXMLItem& preset) const;
    /// Whether a preset was made for the same ranges, as far as it names them and holds their digits.
    bool FitsPreset(const ZyXMLItem& preset) const;

    friend bool operator==(const ZyEnvelope&, const ZyEnvelope&) = default;
};
