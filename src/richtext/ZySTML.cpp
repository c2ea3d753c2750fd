#include "richtext/ZySTML.h"

#include "core/ZyException.h"
#include "drawing/ZyBitmap.h"
#include "drawing/ZyFont.h"
#include "richtext/ZySTMLParser.h"

#include <array>

namespace
{
constexpr int lastFont = static_cast<int>(ZyStdFont::Large4);
constexpr int lastMetric = static_cast<int>(ZyStyleMetric::WindowBorderSizeY);

/// All that a layout depends on: the font of plain text, the scale, every font (Own too) and every metric.
using StyleMeasures = std::array<std::int64_t, 3 + (lastFont + 2) + (lastMetric + 1)>;

StyleMeasures GetStyleMeasures(const ZySTMLContext& context)
{
    constexpr int probe = 1000;
    StyleMeasures measures{static_cast<int>(context.font), context.style.ScaleX(probe), context.style.ScaleY(probe)};
    auto next = measures.begin() + 3;
    for (int font = static_cast<int>(ZyStdFont::Own); font <= lastFont; ++font)
        *next++ = static_cast<std::int64_t>(context.style.GetStdFont(static_cast<ZyStdFont>(font)).GetVersion());
    for (int metric = 0; metric <= lastMetric; ++metric)
        *next++ = context.style.GetMetric(static_cast<ZyStyleMetric>(metric));
    return measures;
}

/// Keeps the answer to the last question.
template <typename Question, typename Answer>
class LastAnswer
{
public:
    template <typename Compute>
    Answer Get(Question question, Compute compute)
    {
        if (m_question != question)
        {
            m_answer = compute();
            m_question = question;
        }
        return m_answer;
    }

private:
    std::optional<Question> m_question;
    Answer m_answer{};
};

int FindMinimalWidth(const ZySTMLItem& item, int height)
{
    int narrow = item.GetLeastSize().x, wide = item.Measure(ZySTMLUnlimited).x;
    while (wide - narrow > 1)
    {
        const int middle = (narrow + wide) / 2;
        (item.Measure(middle).y <= height ? wide : narrow) = middle;
    }
    return wide;
}
} // namespace

struct ZySTML::Insides
{
    /// What is known for one style.
    struct Known
    {
        std::optional<StyleMeasures> style;
        std::vector<ZySize> imageSizes = {};
        LastAnswer<int, ZySize> sizeAtWidth = {};
        LastAnswer<int, int> widthAtHeight = {};
        LastAnswer<ZySize, int> layout = {};
    };

    /// Has the items take their measures from the style, unless they have those already.
    ZySTMLContext Prepare(const ZyDrawStyle& style, ZyStdFont font)
    {
        const ZySTMLContext context{style, font == ZyStdFont::Own ? ZyStdFont::Normal : font, images};
        const StyleMeasures measures = GetStyleMeasures(context);
        std::vector<ZySize> sizes; // A callback may give another picture than the last time.
        for (const auto& [number, image] : images)
            sizes.push_back(image.Get(style).GetSize());
        if (known.style != measures || known.imageSizes != sizes)
        {
            known = {};
            root.Prepare(context);
            known.style = measures;
            known.imageSizes = std::move(sizes);
        }
        return context;
    }

    ZySTMLContainer root;
    std::map<std::uint32_t, ZyImageSource> images;
    bool isSingleLine = false;
    Known known;
};

ZySTML::ZySTML(bool isSingleLine) : m_insides(std::make_unique<Insides>()) { m_insides->isSingleLine = isSingleLine; }

ZySTML::ZySTML(ZySTML&&) noexcept = default;
ZySTML& ZySTML::operator=(ZySTML&&) noexcept = default;
ZySTML::~ZySTML() = default;

void ZySTML::SetText(const ZyString& markup)
{
    m_insides->known = {};
    ZySTMLParser::Parse(markup, m_insides->root, m_insides->isSingleLine);
}

ZySTML ZySTML::CreateAsFarAsPossible(const ZyString& markup, bool isSingleLine)
{
    ZySTML document(isSingleLine);
    try
    {
        document.SetText(markup);
    }
    catch (const ZyException&)
    {}
    return document;
}

void ZySTML::SetImage(std::uint32_t number, ZyImageSource image)
{
    m_insides->known = {};
    m_insides->images[number] = std::move(image);
}

bool ZySTML::CanWrap() const { return m_insides->root.StartsNewLine(); }

ZySize ZySTML::ComputeLeastSize(const ZyDrawStyle& style, ZyStdFont font) const
{
    m_insides->Prepare(style, font);
    return m_insides->root.GetLeastSize();
}

ZySize ZySTML::Measure(const ZyDrawStyle& style, int width, ZyStdFont font) const
{
    m_insides->Prepare(style, font);
    return m_insides->known.sizeAtWidth.Get(width, [&] { return m_insides->root.Measure(ZySTMLBounded(width)); });
}

int ZySTML::ComputeMinimalWidth(const ZyDrawStyle& style, int height, ZyStdFont font) const
{
    m_insides->Prepare(style, font);
    return m_insides->known.widthAtHeight.Get(height, [&] { return FindMinimalWidth(m_insides->root, height); });
}

void ZySTML::Draw(ZyDrawer& drawer, const ZyRect& rect, ZyStdFont font, ZyColor color, bool isInverted) const
{
    const ZySTMLCanvas canvas{m_insides->Prepare(drawer.GetStyle(), font), drawer,
                              color.alpha != 0 ? color : drawer.GetStdColor(ZyStdColor::Text)};
    const ZySize size{rect.GetWidth(), rect.GetHeight()};
    m_insides->known.layout.Get(size, [&] { return m_insides->root.LayOut(size); });
    m_insides->root.Draw(canvas, rect, isInverted);
}
