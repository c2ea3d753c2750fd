#pragma once

#include "core/text/ZyNameComparison.h"
#include "io/ZyMLParser.h"
#include "richtext/ZySTMLParagraph.h"
#include "richtext/ZySTMLTable.h"

/// Builds the items that one text of markup describes.
///
/// Unknown tags, and those that have no place where they stand, are ignored. So are tables nested too deep, and calls
/// of tag sets that call themselves, nest too deep or expand too far: the items stay in proportion to the text.
class ZySTMLParser final : private ZyMLParser
{
public:
    /// Throws where the markup can't be made out; the items before that place stay in the document.
    static void Parse(const ZyString& markup, ZySTMLContainer& document, bool isSingleLine);

private:
    /// A style that tags push and pop, whichever tag of its kind pushed it.
    template <typename Value>
    class Stack
    {
    public:
        explicit Stack(Value base) : m_values{base} {}
        Value GetTop() const { return m_values.back(); }
        void Change(Value value, bool isEnd)
        {
            if (!isEnd)
                m_values.push_back(value);
            else if (m_values.size() > 1)
                m_values.pop_back();
        }

    private:
        std::vector<Value> m_values;
    };
    struct RecordedTag
    {
        ZyXMLItem tag;
        bool isEnd;
    };
    /// All the definitions of one name, in their order.
    struct TagSet
    {
        std::vector<std::vector<RecordedTag>> definitions;
        bool isReplaying = false;
    };

    ZySTMLParser(ZySTMLContainer& document, bool isSingleLine, std::size_t textLength);

    Next OnStartTag(ZyXMLItem& tag) override;
    Next OnEndTag(const ZyString& name) override;
    Next OnText(const ZyString& text) override;
    void RecordOrApply(ZyXMLItem tag, bool isEnd);
    void Apply(const ZyXMLItem& tag, bool isEnd);

    // Each is false for a tag that is not of its kind.
    bool ApplyStyleTag(const ZyXMLItem& tag, bool isEnd);
    bool ApplyParagraphTag(const ZyXMLItem& tag, bool isEnd);
    bool ApplyTableTag(const ZyXMLItem& tag, bool isEnd);
    bool ApplyObjectTag(const ZyXMLItem& tag);

    ZySTMLTextStyle GetStyle() const;
    ZySTMLParagraph* GetParagraph();
    void Enter(ZySTMLContainer* container);
    ZySTMLTableRow* StartRow();
    void EndRow();
    void ApplyCellTag(const ZyXMLItem& tag, bool isEnd);
    void StartListItem(const ZyXMLItem& tag);
    void AddBlock(std::unique_ptr<ZySTMLObject> object, const ZyXMLItem& tag);

    void CallTagSet(const ZyString& name, bool isEnd);
    void Replay(const std::vector<RecordedTag>& tags, bool isEnd);
    bool Spend(const ZyXMLItem& tag);

    ZySTMLContainer& m_document;
    ZySTMLContainer* m_container;            ///< Null in a row, outside of its cells.
    ZySTMLParagraph* m_paragraph = nullptr;  ///< Null until the next one is needed.
    std::vector<ZySTMLTableRow*> m_openRows; ///< The innermost last.

    Stack<ZyStdFont> m_fonts{ZyStdFont::Own};
    Stack<std::optional<ZyStdColor>> m_colors{std::nullopt};
    Stack<std::uint8_t> m_alphas{255};
    int m_inverseDepth = 0;
    ZySTMLParagraph::Alignment m_alignment = ZySTMLParagraph::Alignment::Justify;
    bool m_isSingleLine;

    ZyNameMap<TagSet> m_tagSets;
    std::vector<RecordedTag>* m_recording = nullptr;
    int m_replayDepth = 0;
    std::int64_t m_replayBudget; ///< About the characters of markup that tag sets may still stand for.
};
