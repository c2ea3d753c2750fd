#pragma once

#include "core/text/ZyEnumNames.h"
#include "drawing/ZyDrawer.h"
#include "drawing/ZyImageSource.h"

#include <map>

class ZyXMLItem;

/// No length in a document exceeds it, so that no markup can make the sums overflow. As a width, it wraps nothing.
constexpr int ZySTMLUnlimited = 1 << 24;

constexpr int ZySTMLBounded(std::int64_t length)
{
    return static_cast<int>(std::clamp<std::int64_t>(length, -ZySTMLUnlimited, ZySTMLUnlimited));
}

/// A decimal attribute, within what a length in markup may be.
int ZySTMLReadNumber(const ZyXMLItem& tag, const ZyString& name, int otherwise);
/// Fills with a gradient that makes the rectangle look slightly raised.
void ZySTMLFillRaised(ZyDrawer& drawer, const ZyRect& rect, ZyColor color);

/// What items are measured with.
struct ZySTMLContext
{
    const ZyDrawStyle& style;
    ZyStdFont font; ///< Of text outside of font tags.
    const std::map<std::uint32_t, ZyImageSource>& images;
};

/// What items are drawn with.
struct ZySTMLCanvas : ZySTMLContext
{
    ZyDrawer& drawer;
    ZyColor color; ///< Of text outside of colour tags.
};

/// A width or a height as an attribute gives it.
struct ZySTMLSizeSpec
{
    enum class Mode
    {
        Pixels,
        Percent,
        Metric
    };
    Mode mode = Mode::Pixels;
    int value = 0;
    ZyStyleMetric metric{};

    static ZySTMLSizeSpec Parse(const ZyString& text);
    void Load(const ZyXMLItem& tag, const ZyString& name);

    bool IsPercent() const { return mode == Mode::Percent; }
    /// In the style's pixels; 0 for a percentage.
    int GetFixedWidth(const ZyDrawStyle& style) const;
    int GetFixedHeight(const ZyDrawStyle& style) const;
    /// Its part of the room; a fixed length gets no more than there is.
    int GetShare(int room, int fixedLength) const;
};

/// Where something lies in its room, along one axis.
enum class ZySTMLPlace
{
    Start,
    Center,
    End
};
inline constexpr auto zyHorizontalObjectLayoutNames = ZyEnumNames::UpTo<ZySTMLPlace::End>(u"Left|Center|Right");
inline constexpr auto zyVerticalObjectLayoutNames = ZyEnumNames::UpTo<ZySTMLPlace::End>(u"Top|Center|Bottom");

/// The border and the ground of an item.
struct ZySTMLBackground
{
    bool isInverting = false;
    std::uint8_t fillAlpha = 0; ///< Fills with the text colour, and comes before the fill colour.
    ZyColor fillColor;
    int border = 0;
    std::uint8_t borderAlpha = 255;

    void LoadFill(const ZyXMLItem& tag);
    void LoadBorder(const ZyXMLItem& tag);
    /// True when what lies on it is to be drawn in inverted colours.
    bool Draw(ZyDrawer& drawer, const ZyRect& rect, bool isInverted) const;
};

/// Anything that takes a band across its container.
///
/// Its life: the parser builds it; Prepare asks the style for its measures; then it can be measured at will, laid out
/// for a size, and drawn at that size.
class ZySTMLItem : public ZyObject
{
public:
    void Prepare(const ZySTMLContext& context) { m_leastSize = ComputeLeastSize(context); }
    /// The widest part that can't be broken, and the height with one line for each paragraph.
    ZySize GetLeastSize() const { return m_leastSize; }
    /// What it uses of a width, and the height that it needs there.
    virtual ZySize Measure(int width) const = 0;
    /// Whether its height depends on its width.
    virtual bool StartsNewLine() const { return false; }

    int LayOut(ZySize room) { return m_height = std::max(ComputeLayoutSize(room), 0); }
    int GetLayoutHeight() const { return m_height; }
    virtual void Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const = 0;

protected:
    /// Also keeps whatever else it needs to know of the style, and prepares the items in it.
    virtual ZySize ComputeLeastSize(const ZySTMLContext& context) = 0;
    /// Returns the height that it takes, and lays out the items in it.
    virtual int ComputeLayoutSize(ZySize room) = 0;

private:
    ZySize m_leastSize{0, 0};
    int m_height = 0;
};
