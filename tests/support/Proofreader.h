/*
 * Checks the help of a window in two forms: the markup of each control's page and the manual that
 * is written to the disk for a browser. The proofreader parses in its constructor, where the
 * callbacks match tags on a stack and gather texts and names. The manual is written and read once;
 * then a walk through the control tree looks in it for the help texts of the controls that are
 * showing. One set collects the names from the pages on the way and is compared at the end.
 */
#pragma once

#include "drawing/ZyStyleItems.h"
#include "gui/base/ZyControl.h"
#include "help/ZyHelpPage.h"
#include "help/ZyManual.h"
#include "io/ZyMLParser.h"
#include "richtext/ZySTML.h"
#include "support/ManualPage.h"

#include <gmock/gmock.h>

#include <set>

using Words = std::set<std::string>;

/// Fails for what would show as a raw tag, and for tags that nobody knows or that never end.
class Proofreader final : public ZyMLParser
{
public:
    Proofreader(const ZyString& markup, Words pairs, Words singles)
        : m_pairs(std::move(pairs)), m_singles(std::move(singles))
    {
        // Parsing calls the overrides below, which fill the members, so it has to run in the body,
        // after all members are built.
        Parse(markup);
        EXPECT_THAT(m_open, testing::IsEmpty());
    }

    std::vector<std::string> texts;
    Words names;

private:
    Next OnStartTag(ZyXMLItem& tag) override
    {
        const std::string name = tag.GetName().ToUTF8();
        if (m_pairs.contains(name))
            m_open.push_back(name);
        else
            EXPECT_TRUE(m_singles.contains(name)) << "Unknown tag " << name;
        if (name == "img")
        {
            EXPECT_TRUE(tag.HasAttribute("src") || zyStdIconNames.Find(tag.GetAttribute("icon")));
        }
        return Next::Continue;
    }

    Next OnEndTag(const ZyString& name) override
    {
        // Pairs must end in reverse order: with b and i opened in that order, an end of b meets i
        // on top and fails. Single tags are not pushed, so their ends pass without touching the
        // stack.
        if (!m_open.empty() && m_open.back() == name.ToUTF8())
            m_open.pop_back();
        else
            EXPECT_TRUE(m_singles.contains(name.ToUTF8())) << "Stray end of " << name.ToUTF8();
        return Next::Continue;
    }

    Next OnText(const ZyString& text) override
    {
        EXPECT_FALSE(text.Find(u">")) << text.ToUTF8();
        texts.push_back(text.ToUTF8());
        // Only the innermost tag counts: a word in b within name is not gathered.
        if (!m_open.empty() && m_open.back() == "name")
            names.insert(ZyString(text).Trim().ToUTF8());
        return Next::Continue;
    }

    const Words m_pairs, m_singles;
    std::vector<std::string> m_open;
};

inline Proofreader ReadMarkup(const ZyString& markup)
{
    return {markup,
            {"name", "shortcut", "shortcutnop", "control", "value", "reference", "symbol", "example", "range", "b", "i",
             "cred", "cgreen", "cblue", "l1", "l2", "li", "tr", "td"},
            {"p", "img", "left", "center", "s"}};
}

/// What a browser shows of a manual.
inline std::string ReadManual(const ManualPage& page)
{
    // Reading stops at the first zero byte, which in a PNG file comes after these letters. A
    // missing file reads as empty and fails.
    for (const auto& picture : page.GetPictures())
        EXPECT_THAT(ManualPage(picture).html, testing::HasSubstr("PNG")) << picture;
    const Proofreader body(page.html.substr(page.html.find("<body>")),
                           {"body", "div", "span", "h1", "h2", "h3", "ul", "li", "b", "i"}, {"p", "br", "img"});
    std::string text;
    // Nothing goes between the pieces, so that a text which the manual splits by tags is still
    // found whole.
    for (const std::string& piece : body.texts)
        text += piece;
    return text;
}

inline void CheckPage(ZyControl& control, Words& names)
{
    const ZyString markup = ZyHelpPage::Compose(control).markup;
    if (markup.IsEmpty())
        return;
    // Proofreading starts behind the tag definitions, since tagset is in neither word list. Where
    // this last piece of them is missing, value() throws.
    constexpr std::u16string_view lastDefinition = u"range><cblue></tagset>";
    names.merge(ReadMarkup(markup.Mid(markup.Find(lastDefinition).value() + lastDefinition.size())).names);
    ZySTML document;
    document.SetText(markup);
    const ZySize size = document.Measure(control.GetDrawStyle(), 360);
    EXPECT_LE(size.x, 360);
    EXPECT_GT(size.y, 0);
}

inline void CheckTree(ZyControl& control, const std::string& manual, Words& names)
{
    SCOPED_TRACE(control.GetName().ToUTF8());
    CheckPage(control, names);
    // A hidden control gives an empty text, so nothing is looked up for it. Its page was still
    // checked, and its children are still visited.
    for (const std::string& text : ReadMarkup(control.IsShowing() ? control.GetHelp() : ZyString()).texts)
        EXPECT_THAT(manual, testing::HasSubstr(ZyString(text).Trim().ToUTF8()));
    for (const auto& child : control.GetChildren())
        CheckTree(*child, manual, names);
}

/// Checks the help page of each control, and the window's manual, which it writes into the folder. Together the pages
/// must explain at least those names.
inline void ProofreadWindow(ZyControl& window, const std::filesystem::path& folder, const Words& wanted)
{
    const ManualPage page(ZyWriteManualInto(window, folder.string()).ToUTF8());
    Words names;
    CheckTree(window, ReadManual(page), names);
    EXPECT_THAT(names, testing::IsSupersetOf(wanted));
}
