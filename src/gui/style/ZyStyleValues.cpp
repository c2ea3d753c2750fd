/*
 * Reads control sizes, metrics, icons, fonts, cursors and colours out of a style source in one go.
 * The constructor runs the readers above it one after the other, and an exception that leaves any
 * of them ends the construction. Lengths from the source's root may already be enlarged, so the
 * readers apply just the size factors that the source's settings still hold. Icons, bitmaps and
 * cursors draw on the same pixel count of the source, which is why it is passed to their readers
 * as non-const.
 */
#include "gui/style/ZyStyleValues.h"

#include "core/ZyException.h"
#include "gui/style/ZyStyleAttributes.h"
#include "gui/style/ZyStyleDefinition.h"

#include <algorithm>

namespace
{
constexpr int largestScale = 4;

ZyStyleValues::ForType ReadType(ZyControlType type, const ZyStyleSource& source)
{
    const ZyXMLItem& root = source.GetRoot();
    const ZyString name = zyControlTypeNames.GetName(type);
    ZyStyleValues::ForType values;

    // Set before the lookup, so that types without an element of their own get 100 rather than the
    // structure's 0.
    values.textShadowAlpha = 100;
    const ZyXMLItem* const all = root.FindSubItem("contentrendering");
    if (const ZyXMLItem* const rendering = all ? all->FindSubItem(name) : nullptr)
    {
        // The fallback of 255 means that nothing was said. Any value above 1 likewise leaves the
        // optional empty, and the control follows its parent.
        if (const std::uint8_t invert = ZyReadStyleByte(*rendering, "invert", 255); invert <= 1)
            values.invertsColors = invert == 1;
        values.textShadowAlpha = ZyReadStyleByte(*rendering, "textshadowalpha", values.textShadowAlpha);
    }
    if (type == ZyControlType::Empty || type == ZyControlType::NoBackground || type == ZyControlType::Window)
        return values; // Styles say nothing of their sizes.

    // The general sizes cross: the default one stands in for a missing minimal size, and the other way round.
    const ZyXMLItem& defaults = ZyGetStyleElement(root, "defaultcontrolsizes");
    const ZyXMLItem& minimums = ZyGetStyleElement(root, "minimalcontrolsizes");
    // An empty name asks for the element's general size. If a type has no minimal size and the
    // general default is 20 by 20, its minimal size is 20 by 20.
    values.minimalSize = ZyReadStyleLengths(minimums, name, ZyReadStyleLengths(defaults, "", {12, 12}));
    // Taking the larger one keeps a type without a default size of its own from starting below its
    // minimum.
    const ZySize fallback = ZyMax(values.minimalSize, ZyReadStyleLengths(minimums, "", {12, 12}));
    // Both factors apply to the default size. The minimal size keeps its width, and its height can
    // only grow: 20 stays 20 at a factor of 0.8 and becomes 30 at 1.5.
    values.defaultSize = source.GetSettings().Scale(ZyReadStyleLengths(defaults, name, fallback));
    // Rows are as high as the default size says, and a panel that measured less would cut off its last one.
    values.minimalSize.y = std::max(values.minimalSize.y, source.GetSettings().Scale(values.minimalSize).y);
    return values;
}

int ReadMetric(ZyStyleMetric metric, const ZyStyleSource& source)
{
    const int value = ZyReadStyleOffset(source.GetRoot(), zyStyleMetricNames.GetName(metric));
    const ZySize scaled = source.GetSettings().Scale({value, value});
    // Metrics listed here follow the factor of their direction, and the rest stay as read. At
    // factors of 1.25 and 1, a value of 8 gives 10 in the first group and 8 in the second.
    switch (metric)
    {
        using enum ZyStyleMetric;
    case VSplitterSize:
    case XSpaceInContent:
    case XBorderInContent:
    case WindowBorderSizeX:
    case MaxStdIconSizeX:
    case MaxStdBitmapSizeX:
        return scaled.x;
    case DefaultListBoxItemHeight:
    case DefaultTreeItemHeight:
    case HSplitterSize:
    case MaxStdIconSizeY:
    case MaxStdBitmapSizeY:
        return scaled.y;
    default:
        return value;
    }
}

void Invert(ZyBitmap& picture)
{
    for (int y = 0; y < picture.GetHeight(); ++y)
        for (ZyColor& pixel : std::span(picture.GetRow(y), static_cast<std::size_t>(picture.GetWidth())))
            pixel = pixel.Inverted();
}

ZyBitmap ReadIcon(const ZyString& name, bool isInverted, ZyStyleSource& source)
{
    ZyBitmap icon = source.CopyPicture(name);
    const auto [x, y] = source.GetSettings().sizeFactors;
    // Slight growth is left out to spare the icon the blur: 16 pixels stay 16 at 1.25, but become
    // 12 at 0.8. After an enlargement in the source the factors are what remains, so an icon is
    // not enlarged twice. The lower bound matters for a side of one pixel, which would be cut to 0
    // when shrunk.
    if (std::min(x, y) < 1 || std::max(x, y) >= ZyStyleSource::leastEnlargement)
        icon = source.Scale(icon, ZyMax(source.GetSettings().Scale(icon.GetSize()), {1, 1}));
    if (isInverted)
        Invert(icon);
    return icon;
}

/// Loads the first of the element's system fonts that is installed, and returns its element.
const ZyXMLItem* LoadFace(ZyFont& font, const ZyXMLItem& item)
{
    // The order in the document is the order of preference.
    for (const ZyXMLItem& face : item.GetSubItems("face"))
    {
        try
        {
            if (face.GetAttribute("name").IsEmpty())
                continue;
            font.LoadSystemFont(face.GetAttribute("name"), face.GetAttributeBool("bold"),
                                face.GetAttributeBool("italic"), true);
            return &face;
        }
        catch (const ZyException&)
        {
            // The next one may be there.
        }
    }
    // Null tells ReadFont to take the font from the pack instead.
    return nullptr;
}

/// Some fonts take only certain sizes: tries ever smaller ones.
void SetNearestSize(ZyFont& font, double height, double width)
{
    // Each refusal takes a tenth off the height, as in 12, 10.8, 9.72, until it falls below 1; the
    // width stays the same. A width without a height gets a single try. If none succeeds, the
    // function returns without throwing.
    for (bool isWanted = height >= 1 || width >= 1; isWanted; height *= 0.9, isWanted = height >= 1)
    {
        try
        {
            return font.SetSize(height, width);
        }
        catch (const ZyException&)
        {}
    }
}

ZyFont ReadFont(ZyStdFont which, const ZyStyleSource& source)
{
    const ZyXMLItem& fonts = ZyGetStyleElement(source.GetRoot(), "fonts");
    // A definition without "large4" gets its "large3" at three times the size: a height of 14
    // there becomes 42.
    const bool isBorrowed = which == ZyStdFont::Large4 && !fonts.FindSubItem("large4");
    const ZyXMLItem& item = ZyGetStyleElement(fonts, isBorrowed ? "large3" : zyStdFontNames.GetName(which));
    const double enlargement = isBorrowed ? 3 : 1;

    ZyFont font;
    double height = ZyReadStyleFraction(item, "height", 12 * enlargement),
           width = ZyReadStyleFraction(item, "width", 0);
    if (const ZyXMLItem* face = LoadFace(font, item))
    {
        // What the face says wins, and the element's own values stand in for what it lacks.
        height = ZyReadStyleFraction(*face, "height", height);
        width = ZyReadStyleFraction(*face, "width", width);
    }
    else
    {
        // The pack's font is the last resort, so a missing one throws here and is not caught.
        font.LoadFromMemory(source.GetDefinition().GetFontData(ZyGetStyleText(item, "id")));
        font.SetSynthesizedStyle(item.GetAttributeBool("bold"), item.GetAttributeBool("italic"));
    }
    const auto factors = source.GetSettings().sizeFactors;
    // Below that letters merge.
    constexpr double leastHeight = 9;
    height *= enlargement;
    // The limit stops shrinking but never enlarges a font that is small by design: at a factor of
    // 0.8 a height of 14 becomes 11.2, 10 becomes 9 and 8 stays 8.
    SetNearestSize(font, std::max(height * factors.y, std::min(height, leastHeight)), width * enlargement * factors.x);
    font.SetSpaceBetweenChars(ZyReadStyleOffset(item, "spacebetweenchars"));
    return font;
}

ZyCursor ReadCursor(ZyStdCursor which, ZyStyleSource& source)
{
    const ZyString name = "cursor" + zyStdCursorNames.GetName(which);
    ZyCursor cursor{source.CopyRequiredPicture(name)};
    // Cannot be null, because copying the required picture above would have thrown.
    const ZyXMLItem& resource = *source.GetDefinition().FindResource(name);
    const ZyPoint hotSpot = ZyReadStyleLengths(resource, "hot");
    // Keeps the hot spot inside the picture: 40 in a cursor 32 pixels wide becomes 31.
    cursor.hotSpot = {std::min(hotSpot.x, cursor.image.GetWidth() - 1),
                      std::min(hotSpot.y, cursor.image.GetHeight() - 1)};
    cursor.alphaThreshold = ZyReadStyleByte(resource, "minalpha", 50);
    return cursor;
}

void ReadColors(ZyStyleValues& values, const ZyXMLItem& item)
{
    // The colours have no fallback here, unlike the factors below, whose default of 1 leaves an
    // alpha as it is.
    values.colors.Generate(
        [&](ZyStdColor color) { return ZyColor::ParseHex(ZyGetStyleText(item, zyStdColorNames.GetName(color))); });
    values.disabledFactor = static_cast<float>(ZyReadStyleFraction(item, "disabledalpha", 1));
    values.focusedFactor = static_cast<float>(ZyReadStyleFraction(item, "focusedalpha", 1));
    values.hoveredFactor = static_cast<float>(ZyReadStyleFraction(item, "highlightedalpha", 1));
    values.pressedFactor = static_cast<float>(ZyReadStyleFraction(item, "clickedalpha", 1));
}
} // namespace

ZyStyleValues::ZyStyleValues(ZyStyleSource& source)
{
    const ZyXMLItem& root = source.GetRoot();
    ZyGetStyleText(root, "iconcolor"); // Part of every definition, though icons carry their own colour.

    scale = std::clamp(ZyReadStyleLength(root, "scale", 1), 1, largestScale);
    types.Generate([&](ZyControlType type) { return ReadType(type, source); });
    metrics.Generate([&](ZyStyleMetric metric) { return ReadMetric(metric, source); });
    // Has to follow both types and metrics, as it reads one to correct the other. With an icon
    // size of 16, a check box width of 12 becomes 16 in both sizes.
    for (ZySize* size : {&types[ZyControlType::CheckBox].defaultSize, &types[ZyControlType::CheckBox].minimalSize})
        size->x = std::max(size->x, metrics[ZyStyleMetric::CheckBoxIconSize]);

    icons.Generate([&](ZyStdIcon icon) {
        return ReadIcon("icon" + zyStdIconNames.GetName(icon), root.GetAttributeBool("inverticons"), source);
    });
    bitmaps.Generate([&](ZyStdBitmap bitmap) {
        return ReadIcon("bitmap" + zyStdBitmapNames.GetName(bitmap), root.GetAttributeBool("invertbitmaps"), source);
    });
    fonts.Generate([&](ZyStdFont font) { return ReadFont(font, source); });
    cursors.Generate([&](ZyStdCursor cursor) { return ReadCursor(cursor, source); });
    ReadColors(*this, ZyGetStyleElement(root, "colors"));
}
