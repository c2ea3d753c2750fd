/*
 * Turns markup into paragraphs, rows and objects inside a container. The base parser reports tags
 * and text in turn. While a tag set is being defined, its tags are only stored; otherwise Apply
 * tries a tag as style, paragraph, table and object, and last as the name of a tag set, whose
 * stored tags are then applied. m_container is where the next item goes and m_paragraph is what
 * text joins, so a change of container must also drop the paragraph. Styles are kept apart from
 * both, and so outlast paragraphs and cells.
 */
#include "richtext/ZySTMLParser.h"

#include "core/text/ZyEnumNames.h"

namespace
{
constexpr std::size_t maximalRowDepth = 32;
constexpr int maximalReplayDepth = 16;
// Markup of 1,000 characters gets a budget of 50,000 + 32 * 1,000 = 82,000. Each replayed tag
// costs at least 8, so the work that nested sets can cause grows only in step with the text.
constexpr std::int64_t leastReplayBudget = 50'000, replayBudgetPerCharacter = 32, leastTagCost = 8;

// The index of a name is cast to the enum, so the names must stand in the enum's order, here and
// in the next table.
constexpr auto fontTags = ZyEnumNames::UpTo<ZyStdFont::Large4>(u"normal|b|i|s|l1|l2|l3|l4");
constexpr auto alignmentTags = ZyEnumNames::UpTo<ZySTMLParagraph::Alignment::Justify>(u"left|center|right|justify");

std::optional<ZyStdColor> FindColorTag(const ZyString& name)
{
    constexpr ZyEnumNames tags(u"cd|clight|cdark|cred|cgreen|cblue");
    constexpr ZyStdColor colors[] = {ZyStdColor::Text, ZyStdColor::Light, ZyStdColor::Dark,
                                     ZyStdColor::Red,  ZyStdColor::Green, ZyStdColor::Blue};
    // This catches a missing entry but not a swapped one: names and colours belong together by
    // position alone.
    static_assert(tags.GetCount() == std::size(colors));
    const std::optional<int> index = tags.Find(name);
    return index ? std::optional(colors[*index]) : std::nullopt;
}
} // namespace

void ZySTMLParser::Parse(const ZyString& markup, ZySTMLContainer& document, bool isSingleLine)
{
    // The base has to be named, because the static Parse hides its method. Each text gets a parser
    // of its own, so styles and tag sets don't carry over to the next.
    ZySTMLParser(document, isSingleLine, markup.GetLength()).ZyMLParser::Parse(markup);
}

ZySTMLParser::ZySTMLParser(ZySTMLContainer& document, bool isSingleLine, std::size_t textLength)
    : ZyMLParser(RepeatedAttribute::FirstCounts),
      m_document(document),
      m_container(&document),
      m_isSingleLine(isSingleLine),
      m_replayBudget(leastReplayBudget + replayBudgetPerCharacter * static_cast<std::int64_t>(textLength))
{}

ZyMLParser::Next ZySTMLParser::OnStartTag(ZyXMLItem& tag)
{
    RecordOrApply(std::move(tag), false);
    return Next::Continue;
}

ZyMLParser::Next ZySTMLParser::OnEndTag(const ZyString& name)
{
    RecordOrApply(ZyXMLItem(name), true);
    return Next::Continue;
}

ZyMLParser::Next ZySTMLParser::OnText(const ZyString& text)
{
    if (ZySTMLParagraph* paragraph = GetParagraph())
        paragraph->AddText(text);
    return Next::Continue;
}

void ZySTMLParser::RecordOrApply(ZyXMLItem tag, bool isEnd)
{
    // A name that is defined again gets a further definition behind the earlier ones. The tagset
    // tags themselves are never stored, so a replay can't change the definitions it is walking
    // through.
    if (tag.IsNamed("tagset"))
        m_recording = isEnd ? nullptr : &m_tagSets[tag.GetAttribute("name")].definitions.emplace_back();
    else if (m_recording)
        m_recording->push_back({std::move(tag), isEnd});
    else
        Apply(tag, isEnd);
}

void ZySTMLParser::Apply(const ZyXMLItem& tag, bool isEnd)
{
    // The first match ends the search, so a built-in name wins over a tag set of the same name.
    const bool isKnown = ApplyStyleTag(tag, isEnd) || ApplyParagraphTag(tag, isEnd) || ApplyTableTag(tag, isEnd) ||
                         (!isEnd && ApplyObjectTag(tag));
    if (!isKnown)
        CallTagSet(tag.GetName(), isEnd);
}

ZySTMLTextStyle ZySTMLParser::GetStyle() const
{
    return {m_fonts.GetTop(), m_colors.GetTop(), m_alphas.GetTop(), m_inverseDepth > 0};
}

/// The open paragraph or a new one; null where there is no place for one.
ZySTMLParagraph* ZySTMLParser::GetParagraph()
{
    if (!m_paragraph && m_container)
        m_paragraph = &m_container->Add(std::make_unique<ZySTMLParagraph>(m_alignment, m_isSingleLine, GetStyle()));
    return m_paragraph;
}

bool ZySTMLParser::ApplyStyleTag(const ZyXMLItem& tag, bool isEnd)
{
    if (const auto font = fontTags.Find(tag.GetName()))
        m_fonts.Change(static_cast<ZyStdFont>(*font), isEnd);
    else if (const auto color = FindColorTag(tag.GetName()))
        m_colors.Change(color, isEnd);
    else if (tag.IsNamed("alpha"))
        m_alphas.Change(static_cast<std::uint8_t>(ZySTMLReadNumber(tag, "value", 255)), isEnd);
    else if (tag.IsNamed("ci"))
        m_inverseDepth += isEnd ? -1 : 1;
    else
        return false;
    // In a row but outside its cells there is no paragraph. The style has changed all the same,
    // and the next paragraph starts with it.
    if (ZySTMLParagraph* paragraph = GetParagraph())
        paragraph->SetStyle(GetStyle());
    return true;
}

bool ZySTMLParser::ApplyParagraphTag(const ZyXMLItem& tag, bool isEnd)
{
    const auto alignment = alignmentTags.Find(tag.GetName());
    if (!alignment && !tag.IsNamed("p"))
        return false;
    // Start and end tags both close the open paragraph. An end tag doesn't put the alignment back:
    // it holds for the paragraphs that follow.
    m_paragraph = nullptr;
    if (isEnd)
        return true;
    if (alignment)
        m_alignment = static_cast<ZySTMLParagraph::Alignment>(*alignment);
    if (ZySTMLParagraph* paragraph = GetParagraph())
        paragraph->LoadAttributes(tag);
    return true;
}

bool ZySTMLParser::ApplyTableTag(const ZyXMLItem& tag, bool isEnd)
{
    if (tag.IsNamed("td"))
        ApplyCellTag(tag, isEnd);
    else if (!tag.IsNamed("tr") && !tag.IsNamed("li"))
        return false;
    else if (isEnd)
        EndRow();
    else if (tag.IsNamed("li"))
        StartListItem(tag);
    else if (ZySTMLTableRow* row = StartRow())
        row->LoadAttributes(tag);
    // True even where the tag had no place, so that it isn't looked up as a tag set.
    return true;
}

void ZySTMLParser::Enter(ZySTMLContainer* container)
{
    m_container = container;
    m_paragraph = nullptr;
}

/// Null where there is no place for a row.
ZySTMLTableRow* ZySTMLParser::StartRow()
{
    if (!m_container || m_openRows.size() == maximalRowDepth)
        return nullptr;
    // The container owns the row; m_openRows only points to it.
    m_openRows.push_back(&m_container->Add(std::make_unique<ZySTMLTableRow>()));
    // Until a cell is opened there is no container, and text directly in the row is dropped.
    Enter(nullptr);
    return m_openRows.back();
}

void ZySTMLParser::EndRow()
{
    if (m_openRows.empty())
        return;
    m_openRows.pop_back();
    // A row inside another can only have been opened in a cell, so the outer row has a last cell
    // here. What follows goes on in that cell, in a new paragraph.
    Enter(m_openRows.empty() ? &m_document : m_openRows.back()->GetLastCell());
}

void ZySTMLParser::ApplyCellTag(const ZyXMLItem& tag, bool isEnd)
{
    if (m_openRows.empty())
        return;
    if (isEnd)
        return Enter(nullptr);
    ZySTMLTableCell& cell = m_openRows.back()->AddCell();
    cell.LoadAttributes(tag);
    Enter(&cell);
}

void ZySTMLParser::StartListItem(const ZyXMLItem& tag)
{
    ZySTMLTableRow* row = StartRow();
    if (!row)
        return;
    // A missing size counts as 2, and a size other than 1 or 2 gets the third bullet.
    const int size = ZySTMLReadNumber(tag, "size", 2);
    const ZyStdIcon bullet = size == 1 ? ZyStdIcon::Bullet1 : size == 2 ? ZyStdIcon::Bullet2 : ZyStdIcon::Bullet3;
    ZySTMLTableCell& bulletCell = row->AddCell();
    bulletCell.FitBullet();
    bulletCell.Add(std::make_unique<ZySTMLImage>(bullet));
    // The text of the item goes into a second cell, beside the bullet.
    Enter(&row->AddCell());
}

bool ZySTMLParser::ApplyObjectTag(const ZyXMLItem& tag)
{
    if (tag.IsNamed("img"))
    {
        auto image = std::make_unique<ZySTMLImage>();
        image->LoadAttributes(tag);
        if (ZySTMLParagraph* paragraph = GetParagraph())
            paragraph->AddObject(std::move(image));
    }
    else if (tag.IsNamed("hline"))
    {
        AddBlock(std::make_unique<ZySTMLLine>(), tag);
        // Text after a line starts a new paragraph below it. A rectangle or an indicator leaves
        // the paragraph open, so later text still joins the one before it.
        m_paragraph = nullptr;
    }
    else if (tag.IsNamed("rectangle"))
        AddBlock(std::make_unique<ZySTMLRectangle>(), tag);
    else if (tag.IsNamed("indicator"))
        AddBlock(std::make_unique<ZySTMLIndicator>(), tag);
    else
        return false;
    return true;
}

void ZySTMLParser::AddBlock(std::unique_ptr<ZySTMLObject> object, const ZyXMLItem& tag)
{
    // The attributes are loaded through the reference that Add returns, as object has been moved
    // from by then.
    if (m_container)
        m_container->Add(std::move(object)).LoadAttributes(tag);
}

void ZySTMLParser::CallTagSet(const ZyString& name, bool isEnd)
{
    const auto found = m_tagSets.find(name);
    // isReplaying stops a set that calls itself, directly or through others. Depth alone doesn't
    // limit the work: if four sets hold ten tags each and every tag calls the next set, the fourth
    // is replayed 10 * 10 * 10 = 1,000 times. The budget puts an end to that.
    if (found == m_tagSets.end() || found->second.isReplaying || m_replayDepth == maximalReplayDepth)
        return;
    TagSet& set = found->second;
    set.isReplaying = true;
    ++m_replayDepth;
    // An empty definition costs too.
    for (std::size_t i = 0; i < set.definitions.size() && --m_replayBudget > 0; ++i)
        Replay(set.definitions[i], isEnd);
    --m_replayDepth;
    set.isReplaying = false;
}

/// The end tag of a set ends what the set started, the last first.
void ZySTMLParser::Replay(const std::vector<RecordedTag>& tags, bool isEnd)
{
    for (std::size_t i = 0; i < tags.size(); ++i)
    {
        const RecordedTag& recorded = tags[isEnd ? tags.size() - 1 - i : i];
        if (!Spend(recorded.tag))
            return;
        // A set that stored b and then cred ends cred first and then b. Stored end tags count only
        // when the set starts.
        if (!isEnd || !recorded.isEnd)
            Apply(recorded.tag, isEnd || recorded.isEnd);
    }
}

/// False once the budget is used up.
bool ZySTMLParser::Spend(const ZyXMLItem& tag)
{
    // An alpha tag with the value 128 costs 8 + 5 + 5 + 3 = 21. The budget is never refilled, so
    // once it is used up, tag sets do nothing for the rest of the text.
    std::size_t length = tag.GetName().GetLength();
    for (const ZyAttribute& attribute : tag.GetAttributes())
        length += attribute.name.GetLength() + attribute.value.GetLength();
    m_replayBudget -= leastTagCost + static_cast<std::int64_t>(length);
    return m_replayBudget > 0;
}
