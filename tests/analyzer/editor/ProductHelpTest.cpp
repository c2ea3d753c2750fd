// Reads all help of the product, window by window.

#include "analyzer/editor/Channel.h"
#include "drawing/ZyStyleItems.h"
#include "help/ZyHelpPage.h"
#include "help/ZyManual.h"
#include "io/ZyMLParser.h"
#include "parameters/editor/ZySelectParameter.h"
#include "plugin/editor/Frame.h"
#include "plugin/editor/ZySettingsWindow.h"
#include "richtext/ZySTML.h"
#include "support/ManualPage.h"

#include <gmock/gmock.h>

#include <set>

using testing::HasSubstr;
using testing::IsSupersetOf;

namespace
{
using Words = std::set<std::string>;

/// Fails for what would show as a raw tag, and for tags that nobody knows or that never end.
class Proofreader final : public ZyMLParser
{
public:
    Proofreader(const ZyString& markup, Words pairs, Words singles)
        : m_pairs(std::move(pairs)), m_singles(std::move(singles))
    {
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
        if (!m_open.empty() && m_open.back() == "name")
            names.insert(ZyString(text).Trim().ToUTF8());
        return Next::Continue;
    }

    const Words m_pairs, m_singles;
    std::vector<std::string> m_open;
};

Proofreader ReadMarkup(const ZyString& markup)
{
    return {markup,
            {"name", "shortcut", "shortcutnop", "control", "value", "reference", "symbol", "example", "range", "b", "i",
             "cred", "cgreen", "cblue", "l1", "l2", "li", "tr", "td"},
            {"p", "img", "left", "center", "s"}};
}

/// What a browser shows of a manual.
std::string ReadManual(const ManualPage& page)
{
    for (const auto& picture : page.GetPictures())
        EXPECT_THAT(ManualPage(picture).html, HasSubstr("PNG")) << picture;
    const Proofreader body(page.html.substr(page.html.find("<body>")),
                           {"body", "div", "span", "h1", "h2", "h3", "ul", "li", "b", "i"}, {"p", "br", "img"});
    std::string text;
    for (const std::string& piece : body.texts)
        text += piece;
    return text;
}

void CheckPage(ZyControl& control, Words& names)
{
    const ZyString markup = ZyHelpPage::Compose(control).markup;
    if (markup.IsEmpty())
        return;
    constexpr std::u16string_view lastDefinition = u"range><cgreen></tagset>";
    names.merge(ReadMarkup(markup.Mid(markup.Find(lastDefinition).value() + lastDefinition.size())).names);
    ZySTML document;
    document.SetText(markup);
    const ZySize size = document.Measure(control.GetDrawStyle(), 360);
    EXPECT_LE(size.x, 360);
    EXPECT_GT(size.y, 0);
}

void CheckTree(ZyControl& control, const std::string& manual, Words& names)
{
    SCOPED_TRACE(control.GetName().ToUTF8());
    CheckPage(control, names);
    for (const std::string& text : ReadMarkup(control.IsShowing() ? control.GetHelp() : ZyString()).texts)
        EXPECT_THAT(manual, HasSubstr(ZyString(text).Trim().ToUTF8()));
    for (const auto& child : control.GetChildren())
        CheckTree(*child, manual, names);
}

class Reader : public User
{
public:
    /// Checks the page of each control and the window's manual, which must explain at least those names.
    void Check(ZyWindow& shown, const Words& wanted = {}) const
    {
        const ManualPage page(ZyWriteManualInto(shown, GetPath("manual").string()).ToUTF8());
        Words names;
        CheckTree(shown, ReadManual(page), names);
        EXPECT_THAT(names, IsSupersetOf(wanted));
    }

    void CheckNextDialog(const Words& wanted = {})
    {
        WhenModal([this, wanted](ZyWindow& dialog) {
            Check(dialog, wanted);
            dialog.Close();
        });
    }

    ZyWindow& ChooseInSettings(int id) const
    {
        Click(FindCaptionButton(editor, "settings"));
        Check(GetNewest());
        ChooseInMenu(id);
        return GetNewest();
    }

    Channel channel;
    ZyWindow& editor = channel.OpenEditor();
};
} // namespace

GUI_TEST(ProductHelp, EditorExplainsItselfOnEveryTab)
{
    Reader ui;
    ui.Advance(100ms);
    ui.Check(ui.editor, {"ZyQuorlith",
                         "Presets button",
                         "! button",
                         "Channel mode button",
                         "Settings button",
                         "Averaging",
                         "Smoothness",
                         "Resolution",
                         "Gain",
                         "Slope",
                         "Decay",
                         "Deharmonize",
                         "This instance panel",
                         "Name",
                         "Color",
                         "Thick line",
                         "Fill the graph",
                         "Tracks panel",
                         "Global disable",
                         "Pause button",
                         "Normalize button",
                         "Super-resolution button",
                         "View type",
                         "Presets A to H",
                         "A/B button"});
    for (const ZyAnalyzerMode mode : {ZyAnalyzerMode::Sonogram, ZyAnalyzerMode::Collisions, ZyAnalyzerMode::Meters})
    {
        ui.channel.analyzer.mode = mode;
        ui.Advance(100ms);
        ui.Check(ui.editor, {mode == ZyAnalyzerMode::Meters ? "Loudness meters" : "View type"});
    }
    EXPECT_EQ(ZyHelpPage::Compose(FindControl(ui.editor, "Shown")).control.GetName(), ZyString("GraphList"));
    EXPECT_EQ(ZyHelpPage::Compose(FindControl(ui.editor, "Channel0")).control.GetName(), ZyString("Meters"));
}

GUI_TEST(ProductHelp, EveryOtherWindowDoes)
{
    Reader ui;
    ui.Check(ui.ChooseInSettings(SettingsRow));
    ui.GetNewest().Close();
    ui.Check(ui.ChooseInSettings(MIDISettingsRow),
             {"MIDI settings", "Controllers panel", "Notes panel", "Preset switch trigger panel", "Learn", "Channel",
              "Controller", "Parameter button", "Range mode", "Value", "Max value", "Depth", "Invert", "Note", "Mode",
              "Min value"});
    ui.GetNewest().Close();
    ui.CheckNextDialog({"Color button"});
    ui.ChooseInSettings(StyleRow);
    ui.CheckNextDialog();
    ui.ChooseInSettings(ContactRow);
    ui.CheckNextDialog();
    ZySurroundSettingsWindow(*ui.channel.plugin).ShowModal(&ui.editor);
    ui.CheckNextDialog();
    ZySelectParameter(ui.channel.plugin->GetParameterList(), 0, &ui.editor);
    ui.CheckNextDialog({"Random button", "Presets button"});
    ui.Click(FindControl(ui.editor, "Color"));

    ui.Click(FindCaptionButton(ui.editor, "presetbutton"));
    ZyWindow& presets = ui.GetNewest();
    ui.Check(presets, {"Preset management window", "Folders tree", "Presets list"});
    for (const char* button : {"add", "import"})
    {
        ui.CheckNextDialog();
        ui.Click(FindControl(FindControl(presets, "tree"), button));
    }
}

GUI_TEST(ProductHelp, QuestionMarkLeadsToTheManualInTheBrowser)
{
    Reader ui;
    ui.WhenModal([&](ZyWindow& help) {
        ui.Check(help, {"View in web browser button"});
        ui.Click(FindControl(help, "Generate"));
    });
    ui.Click(FindControl(*ui.editor.GetCaptionPanel(), "Help"));
    const auto path = ui.GetPath("config/Tarvelon/Documentations/ZyQuorlith/ZyQuorlith_documentation.htm");
    ui.WaitUntil([&] { return ui.GetOpened() == path.string(); });
    EXPECT_THAT(ReadManual(ManualPage(path)), testing::ContainsRegex("First what.*Find what masks what.*Here we will"));
}
