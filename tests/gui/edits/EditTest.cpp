#include "drawing/ZyFont.h"
#include "gui/base/ZyClipboard.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/layouts/ZyLayoutBuilding.h"
#include "gui/edits/ZyComboEdit.h"
#include "gui/edits/ZyKeyboardControl.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "support/Snapshot.h"
#include "support/TestDesktop.h"
#include "support/XmlItems.h"

#include <random>

namespace
{
constexpr int shift = ZySystemEvent::Shift, control = ZySystemEvent::Control;

/// An edit of a given size with the focus.
template <typename Edit = ZyEdit>
struct Editing : TestDesktop
{
    explicit Editing(const ZyString& text = {}, ZySize size = {200, 20}) : edit(Show<Edit>("edit", text, true))
    {
        edit.SetMinimalClientSize(size);
        edit.InvalidateMinimalSize();
        edit.OnNotify.Connect(edit, [this] { ++changes; });
        edit.SetFocus();
    }

    std::string GetText() const { return edit.GetText().ToUTF8(); }
    std::string GetSelected() const { return edit.GetSelection().Of(edit.GetText()).ToUTF8(); }

    std::vector<std::string> GetLines() const
    {
        std::vector<std::string> lines;
        for (int line = 0; line < edit.GetLines().GetCount(); ++line)
            lines.push_back(edit.GetLines()[line].Of(edit.GetText()).ToUTF8());
        return lines;
    }

    /// Where the caret stands at that position, which it leaves again.
    ZyPoint Locate(int position) const
    {
        const int caret = edit.GetCaretPosition();
        edit.SetCaretPosition(position);
        const ZyRect rect = edit.GetCaretRect();
        edit.SetCaretPosition(caret);
        return {rect.x1, (rect.y1 + rect.y2) / 2};
    }

    bool IsCaretInView() const { return ZyIntersect(edit.GetCaretRect(), edit.GetTextRect()) == edit.GetCaretRect(); }

    ZyMenu& GetMenu() const { return dynamic_cast<ZyMenu&>(*ZyWindowSystem::GetActiveWindow()); }

    /// The entries of the context menu that can be chosen, by their numbers.
    std::string GetEnabledEntries()
    {
        Click(edit, ZyMouseButton::Right);
        std::string enabled;
        for (int index = 0; index < GetMenu().GetItemCount(); ++index)
            enabled += GetMenu().GetItem(index).isEnabled ? std::to_string(index) : "";
        Key(ZyKeyEscape);
        return enabled;
    }

    void ChooseFromContextMenu(int index)
    {
        Click(edit, ZyMouseButton::Right);
        const ZySize size = GetMenu().GetSize();
        Click(GetMenu(), {size.x / 2, size.y * (2 * index + 1) / 8});
    }

    Edit& edit;
    int changes = 0;
};

/// What a single line should do, in whole characters.
struct PlainModel
{
    std::u32string text, clipboard;
    std::size_t caret = 0, anchor = 0, limit = 0;

    static ZyString Convert(const std::u32string& characters)
    {
        ZyString converted;
        for (const char32_t character : characters)
            converted += ZyString(character);
        return converted;
    }

    std::size_t GetStart() const { return std::min(caret, anchor); }
    std::size_t GetEnd() const { return std::max(caret, anchor); }
    std::u32string GetSelected() const { return text.substr(GetStart(), GetEnd() - GetStart()); }

    void Move(std::size_t to, bool extends)
    {
        caret = to;
        anchor = extends ? anchor : to;
    }

    void Step(bool isForward, bool extends)
    {
        if (caret != anchor && !extends)
            Move(isForward ? GetEnd() : GetStart(), false);
        else
            Move(isForward ? std::min(caret + 1, text.size()) : caret - (caret > 0), extends);
    }

    void Replace(const std::u32string& inserted)
    {
        text = text.substr(0, GetStart()) + inserted + text.substr(GetEnd());
        Move(GetStart() + inserted.size(), false);
    }

    void Delete(bool isForward)
    {
        if (caret == anchor)
            Step(isForward, true);
        Replace({});
    }

    void Insert(std::u32string inserted)
    {
        const std::size_t kept = Convert(text).GetLength() - Convert(GetSelected()).GetLength();
        while (kept + Convert(inserted).GetLength() > limit)
            inserted.pop_back();
        if (!inserted.empty())
            Replace(inserted);
    }
};

void ActAtRandom(Editing<>& ui, PlainModel& model, std::mt19937& random)
{
    const bool isForward = random() % 2 != 0, extends = random() % 2 != 0;
    const char32_t character = U"aZ ü7😀𝄞"[random() % 7];
    switch (random() % 12)
    {
    case 0:
    case 1:
    case 2:
        ui.Key(isForward ? ZyKeyRight : ZyKeyLeft, extends ? shift : 0);
        return model.Step(isForward, extends);
    case 3:
        ui.Key(isForward ? ZyKeyEnd : ZyKeyHome, extends ? shift : 0);
        return model.Move(isForward ? model.text.size() : 0, extends);
    case 4:
        ui.Key(isForward ? ZyKeyDelete : ZyKeyBackspace);
        return model.Delete(isForward);
    case 5:
        ui.Key('C', control);
        model.clipboard = model.caret != model.anchor ? model.GetSelected() : model.clipboard;
        return;
    case 6:
        ui.Key('V', control);
        return model.Insert(model.clipboard);
    default:
        ui.Type(ZyString(character));
        return model.Insert({character});
    }
}

} // namespace

GUI_TEST(Edit, RandomEditsAgreeWithAPlainModel)
{
    Editing ui("", {70, 20});
    PlainModel model{.text = {}, .clipboard = {}, .limit = 25};
    ui.edit.SetMaxLength(25);
    std::mt19937 random(1);
    for (int step = 0; step < 5000; ++step)
    {
        ActAtRandom(ui, model, random);
        ASSERT_EQ(ui.edit.GetText(), PlainModel::Convert(model.text)) << step;
        ASSERT_EQ(ui.GetSelected(), PlainModel::Convert(model.GetSelected()).ToUTF8()) << step;
        ASSERT_EQ(static_cast<std::size_t>(ui.edit.GetCaretPosition()),
                  PlainModel::Convert(model.text.substr(0, model.caret)).GetLength());
        ASSERT_TRUE(ui.IsCaretInView()) << step;
    }
}

GUI_TEST(Edit, OnlyTheUserNotifies)
{
    Editing ui("bass");
    ui.edit.SetText("Bass");
    ui.Key(ZyKeyEnd);
    EXPECT_EQ(ui.GetText(), "Bass");
    EXPECT_EQ(ui.changes, 0);
    ui.Type(" 2");
    EXPECT_EQ(ui.changes, 2);
}

GUI_TEST(Edit, EnterAndTabAreLeftToTheWindowUnlessWanted)
{
    Editing ui;
    EXPECT_FALSE(ui.Key(ZyKeyEnter));
    int enters = 0;
    ui.edit.OnEnter.Connect(ui.edit, [&] { ++enters; });
    EXPECT_TRUE(ui.Key(ZyKeyEnter));
    EXPECT_EQ(enters, 1);
    ui.Key(ZyKeyTab);
    ui.Key(ZyKeyTab, control);
    EXPECT_EQ(ui.GetText(), "\t");
}

GUI_TEST(Edit, ReadOnlyStillSelectsAndCopies)
{
    Editing ui("Kick");
    ui.edit.SetReadOnly(true);
    EXPECT_FALSE(ZyFindControl(ui.edit, "Key").IsVisible());
    ui.Key('A', control);
    ui.Key('C', control);
    EXPECT_EQ(ZyClipboard::GetText(), "Kick");
    EXPECT_FALSE(ui.Key(ZyKeyBackspace));
    EXPECT_FALSE(ui.Key('V', control));
    ui.Type("x");
    EXPECT_EQ(ui.GetText(), "Kick");
    EXPECT_EQ(ui.GetEnabledEntries(), "0");
}

GUI_TEST(Edit, MouseSelectsAlsoInCentredText)
{
    for (const bool isCentered : {false, true})
    {
        Editing ui("Lead vöcal 2");
        ui.edit.SetCenterText(isCentered);
        EXPECT_EQ(ui.Locate(0).x > ui.edit.GetTextRect().x1 + 20, isCentered);
        ui.Drag(ui.edit, ui.Locate(7), ui.Locate(2));
        EXPECT_EQ(ui.GetSelected(), "ad vö");
        ui.Hold(shift);
        ui.Click(ui.edit, ui.Locate(10));
        ui.Hold(0);
        EXPECT_EQ(ui.GetSelected(), "cal");

        ui.Move(ui.edit, ui.Locate(6));
        ui.Press(ZyMouseButton::Left, true);
        ui.Move(ui.edit, ui.Locate(7));
        ui.Release();
        EXPECT_EQ(ui.GetSelected(), "vöcal");
    }
}

GUI_TEST(Edit, DoubleClickMarksWordsOfAllAlphabets)
{
    const struct
    {
        const char *before, *word, *after;
    } cases[] = {
        {"", "Kick2", "_in"},    {"- ", "Straße", ", Øst"},
        {"«", "Москва", "»"},    {"(", "Ωδείο", ")…"},
        {"3×", "Łódź", "–2"},    {"e\u0301 ", "cafe\u0301", "!"},
        {"„", "ギター", "。"},   {"\U0001F3B8", "Bass", "\U0001F3B8"},
        {"Bass ", "", "- Lead"},
    };
    for (const auto& [before, word, after] : cases)
    {
        Editing ui(ZyString(before) + word + after, {300, 20});
        const ZyPoint position =
            ui.Locate(static_cast<int>(ZyString(before).GetLength() + ZyString(word).GetLength() / 2));
        ui.Move(ui.edit, position);
        ui.Press(ZyMouseButton::Left, true);
        ui.Release();
        EXPECT_EQ(ui.GetSelected(), word) << ui.GetText();
    }
}

GUI_TEST(Edit, DragBeyondTheEdgeReachesWhatIsScrolledAway)
{
    Editing ui("A name that is much too long for its field", {80, 20});
    ui.Key(ZyKeyEnd);
    const ZyRect caret = ui.edit.GetCaretRect();
    ui.Drag(ui.edit, {caret.x1, caret.y1}, {-500, caret.y1});
    EXPECT_EQ(ui.GetSelected(), ui.GetText());
    EXPECT_TRUE(ui.IsCaretInView());
}

GUI_TEST(Edit, LongTextIsReadFromItsStart)
{
    Editing ui("Lead vocal double left", {80, 20});
    const auto leave = [&] {
        ui.edit.Enable(false);
        ui.edit.Enable(true);
        ui.Settle();
        return ui.edit.GetCaretRect().x1;
    };
    const int start = leave();
    ui.edit.SetFocus();
    ui.Key(ZyKeyEnd);
    EXPECT_TRUE(ui.IsCaretInView());
    EXPECT_GT(leave(), start + ui.edit.GetSize().x) << "The end is shown, which tells no track from its double";
    ui.edit.SetFocus();
    EXPECT_TRUE(ui.IsCaretInView()) << "The next letter goes there";
}

GUI_TEST(Edit, CaretBlinksOnlyWithTheFocus)
{
    Editing ui;
    const ZyPoint point = ui.edit.GetWindowPosition() + ui.Locate(0);
    const auto getCaretPixel = [&] { return ui.window.CaptureImage().GetRow(point.y)[point.x]; };
    const ZyColor shown = getCaretPixel();
    ui.Advance(200ms);
    EXPECT_NE(getCaretPixel(), shown);
    ui.Advance(200ms);
    EXPECT_EQ(getCaretPixel(), shown);

    ui.edit.Enable(false);
    ui.edit.Enable(true);
    ASSERT_FALSE(ui.edit.HasFocus());
    for (int tick = 0; tick < 2; ++tick, ui.Advance(200ms))
        EXPECT_NE(getCaretPixel(), shown);

    ui.edit.SetFocus();
    ZyWindow other;
    other.ShowModeless(nullptr);
    for (int tick = 0; tick < 2; ++tick, ui.Advance(200ms))
        EXPECT_NE(getCaretPixel(), shown) << "The letters go to the other window";
    ui.window.Activate();
    EXPECT_EQ(getCaretPixel(), shown);
}

GUI_TEST(Edit, PasteIsFilteredAndLimited)
{
    const struct
    {
        ZyCharFilter filter;
        int limit;
        const char *clipboard, *result;
    } cases[] = {
        {ZyCharFilter::AllFilter, -1, "a\tb\nc", "1a b c4"},
        {ZyCharFilter::IntegerFilter, -1, "-7.5 dB", "1-754"},
        {ZyCharFilter::AllFilter, 5, "abcdef", "1abc4"},
        {ZyCharFilter::AllFilter, 4, "a😀", "1a4"},
        {ZyCharFilter::AllFilter, -1, "", "1234"},
        {ZyCharFilter::FloatFilter, -1, "loud", "1234"},
        {ZyCharFilter::FloatFilter, -1, "−6,5 dB", "1-6,54"},
    };
    for (const auto& [filter, limit, clipboard, result] : cases)
    {
        Editing ui("1234");
        ui.edit.SetFilter(filter);
        ui.edit.SetMaxLength(limit);
        ui.edit.SetSelection(1, 3);
        ZyClipboard::SetText(clipboard);
        ui.Key('V', control);
        EXPECT_EQ(ui.GetText(), result);
    }
}

GUI_TEST(Edit, OfAnEndlessTextOnlyTheBeginningIsPasted)
{
    Editing ui;
    ZyClipboard::SetText("a" + Repeat("é", 10'000'000));
    ui.Key('V', control);
    EXPECT_EQ(ui.GetText(), "a" + Repeat("é", (ZyClipboard::longestText - 1) / 2));
    ZyClipboard::SetData(ZyDesktop::textFormat, std::string(2 * ZyClipboard::longestText, '\x80')); // No letter at all.
    EXPECT_LE(ZyClipboard::GetText().GetLength(), ZyClipboard::longestText);
}

GUI_TEST(Edit, ContextMenuCutsPastesAndClears)
{
    Editing ui;
    EXPECT_EQ(ui.GetEnabledEntries(), "1");
    ui.Type("Snare top");
    ui.edit.SetSelection(0, 6);
    EXPECT_EQ(ui.GetEnabledEntries(), "0123");
    ui.ChooseFromContextMenu(2);
    EXPECT_EQ(ui.GetText(), "top");
    ui.Key(ZyKeyEnd);
    ui.ChooseFromContextMenu(1);
    EXPECT_EQ(ui.GetText(), "topSnare ");
    ui.ChooseFromContextMenu(3);
    EXPECT_EQ(ui.GetText(), "");
}

GUI_TEST(Edit, MaskedTextIsNeitherShownCopiedNorStored)
{
    Editing ui("secret");
    ZyXMLItem state("state");
    ui.edit.StoreState(state);
    EXPECT_EQ(state.GetAttribute("text"), "secret");

    ui.edit.SetShowCharacter(u'*');
    EXPECT_EQ(ui.edit.GetDisplayText(), "******");
    ui.edit.StoreState(state);
    EXPECT_FALSE(state.HasAttribute("text"));
    ZyClipboard::SetText("before");
    ui.Key('A', control);
    ui.Key('C', control);
    ui.ChooseFromContextMenu(2);
    EXPECT_EQ(ui.GetText(), "");
    EXPECT_EQ(ZyClipboard::GetText(), "before");
}

GUI_TEST(Edit, ReadsItsDescriptionAndState)
{
    Editing ui;
    ui.edit.LoadFromXml(MakeItem({{"text", "12345"},
                                  {"maxlength", "6"},
                                  {"filter", "FLOAT"},
                                  {"selectionstart", "3"},
                                  {"selectionend", "2147483647"}}));
    EXPECT_EQ(ui.GetSelected(), "45");
    ui.Type("x.789");
    EXPECT_EQ(ui.GetText(), "123.78");
    const int changes = ui.changes;
    ui.edit.LoadState(MakeItem({{"text", "1"}}));
    EXPECT_EQ(ui.edit.GetCaretPosition(), 1);
    EXPECT_EQ(ui.changes, changes + 1);
}

GUI_TEST(EditLines, BreakAtWordsAndNeverInsideACharacter)
{
    const ZyControl control;
    const ZyFont& font = control.GetOwnFont();
    using Lines = std::vector<ZyTextRange>;
    const struct
    {
        ZyString text, fitting;
        Lines lines;
    } cases[] = {
        {"aaaa aaaa", "aaaa a", {{0, 4}, {5, 9}}},
        {"aaaaaaa", "aaa", {{0, 3}, {3, 6}, {6, 7}}},
        {"a😀a", "", {{0, 1}, {1, 3}, {3, 4}}},
        {"a\n\na \n", "aaaa", {{0, 1}, {2, 2}, {3, 5}, {6, 6}}},
        {"", "a", {{0, 0}}},
    };
    for (const auto& [text, fitting, expected] : cases)
    {
        const ZyEditLines lines = ZyEditLines::Wrapped(text, font, font.MeasureText(fitting) + 1);
        Lines found;
        for (int line = 0; line < lines.GetCount(); ++line)
            found.push_back(lines[line]);
        EXPECT_TRUE(found == expected) << text.ToUTF8();
    }
}

GUI_TEST(MultiLineEdit, KeysMoveByLinesAndKeepTheCaretInView)
{
    Editing<ZyMultiLineEdit> ui("", {100, 60});
    for (int line = 0; line < 20; ++line)
    {
        ui.Type("nnnn");
        ui.Key(ZyKeyEnter);
        EXPECT_TRUE(ui.IsCaretInView());
    }
    ui.Key(ZyKeyUp);
    ui.Key(ZyKeyRight);
    ui.Key(ZyKeyUp, shift);
    EXPECT_EQ(ui.GetSelected(), "nnn\nn");
    for (int page = 0; page < 19; ++page)
        ui.Key(ZyKeyPageUp);
    EXPECT_EQ(ui.edit.GetCaretPosition(), 1);
    ui.Key(ZyKeyEnd);
    EXPECT_EQ(ui.edit.GetCaretPosition(), 4);

    ui.Wheel(ui.edit, -3);
    ui.Click(ui.edit, {ui.edit.GetTextRect().x1, ui.edit.GetTextRect().y1});
    EXPECT_EQ(ui.edit.GetCaretPosition(), 15);
}

GUI_TEST(MultiLineEdit, BlanksBehindAFullLineKeepTheCaretAtItsEdge)
{
    Editing<ZyMultiLineEdit> ui("", {100, 60});
    while (ui.GetLines().size() == 1)
        ui.Type("n");
    ui.Key(ZyKeyBackspace);
    const int full = ui.edit.GetCaretPosition();
    ui.Type("   ");
    EXPECT_EQ(ui.GetLines().size(), 1u);
    EXPECT_TRUE(ui.IsCaretInView());
    const int edge = ui.edit.GetTextRect().x2, top = ui.edit.GetTextRect().y1;
    ui.Key(ZyKeyHome, shift);
    EXPECT_EQ(Snapshot(ui.edit)(edge, top), Snapshot(ui.edit)(edge - 1, top)) << "The whole line is marked.";
    for (const bool isLast : {true, false})
    {
        ui.Click(ui.edit, {edge, top});
        EXPECT_EQ(ui.edit.GetCaretPosition(), full + (isLast ? 3 : 2)) << "The last blank parts the lines.";
        EXPECT_TRUE(ui.IsCaretInView());
        ui.edit.SetCaretPosition(full + 3);
        ui.Type("n");
        EXPECT_EQ(ui.GetLines().size(), 2u);
    }
}

GUI_TEST(MultiLineEdit, ScrollsSidewaysInsteadOfWrapping)
{
    Editing<ZyMultiLineEdit> ui("A line that is far too long for this edit\nshort", {100, 60});
    EXPECT_GT(ui.GetLines().size(), 2u);
    ui.edit.SetWrapLines(false);
    EXPECT_EQ(ui.GetLines().size(), 2u);
    for (const ZyKey key : {ZyKeyEnd, ZyKeyDown, ZyKeyHome})
    {
        ui.Key(key);
        EXPECT_TRUE(ui.IsCaretInView());
    }
}

GUI_TEST(ComboEdit, ChoiceReplacesTheTextAndEscapeLeavesIt)
{
    Editing<ZyComboEdit> ui("<b>bass");
    ZyXMLItem description("comboedit");
    ZyXMLItem& items = description.AddSubItem("items");
    items.AddSubItem("other");
    for (const char* text : {"Drums", "<b>Bass"})
        items.AddSubItem("Item").SetAttribute("text", text);
    ui.edit.LoadFromXml(description);

    ui.Key(ZyKeyDown);
    EXPECT_EQ(ui.GetMenu().GetItemCount(), 2);
    ui.Key(ZyKeyEscape);
    EXPECT_EQ(ui.changes, 0);
    ui.Click(ZyFindControl(ui.edit, "Menu"));
    ui.Key(ZyKeyEnd);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.GetText(), "<b>Bass");
    EXPECT_EQ(ui.changes, 1);
    ui.Key(ZyKeyDown);
    EXPECT_EQ(ui.GetMenu().GetList().GetCurrentIndex(), 1) << "the present text";
    ui.Key(ZyKeyEscape);

    items.AddSubItem("item");
    EXPECT_ANY_THROW(ui.edit.LoadFromXml(description));
    EXPECT_EQ(ui.edit.GetItems().size(), 2u);
}

GUI_TEST(ComboEdit, HelpNamesTheKeysThatOpenItsMenu)
{
    Editing<ZyComboEdit> ui("");
    ui.edit.SetItems({"Drums"});
    ZyHelpDescription help;
    ui.edit.GetHelpText(help);
    for (const auto& [name, key] : {std::pair(u"Up", ZyKeyUp), {u"Down", ZyKeyDown}, {u"Space", ZyKeySpace}})
    {
        ui.Key(key);
        EXPECT_EQ(help.items.back().Find(name).has_value(), ui.desktop->GetWindows().size() > 1) << key;
        ui.Key(ZyKeyEscape);
    }
}

GUI_TEST(Keyboard, TypesIntoACopyThatComesBackOnClosing)
{
    Editing ui;
    ui.Click(ZyFindControl(ui.edit, "Key"));
    ZyWindow& keyboard = *ZyWindowSystem::GetActiveWindow();
    for (const char* key : {"H", "I", "!", "Spacebar", "A", "B", "Backspace", "CapsLock", "C", "NoCapsLock", ".", "D"})
        ui.Click(ZyFindControl(keyboard, key));
    ui.Type("e");
    EXPECT_EQ(ui.GetText(), "");
    ui.Click(ZyFindControl(keyboard, "closebutton"));
    EXPECT_EQ(ui.GetText(), "Hi! AC.de");
    EXPECT_EQ(ui.changes, 1);
}

GUI_TEST(Keyboard, WritesACapitalOnlyWhereASentenceBegins)
{
    for (const auto& [text, expected, shown] :
         {std::tuple("", "A", u'\0'), {"", "a", u'*'}, {"Ö", "Öa", {}}, {"Да", "Даa", {}}, {"Да! ", "Да! A", {}}})
    {
        Editing ui(text);
        ui.edit.SetShowCharacter(shown);
        ui.Key(ZyKeyEnd);
        ui.edit.ShowKeyboard();
        ZyWindow& keyboard = *ZyWindowSystem::GetActiveWindow();
        ui.Click(ZyFindControl(keyboard, "A"));
        ui.Click(ZyFindControl(keyboard, "closebutton"));
        EXPECT_EQ(ui.GetText(), expected);
    }
}

GUI_TEST(Keyboard, LeavesItsEditInUseAlsoInAPluginsEditor)
{
    Editing ui;
    ui.window.SetClosesOnEscape(false);
    auto& keyboard = ZyAddRow<ZyKeyboardControl>(ui.window, ui.edit);
    ui.Open();
    ui.Click(ZyFindControl(keyboard, "A"));
    ui.Type("b");
    EXPECT_EQ(ui.GetText(), "Ab");
}

GUI_TEST(Keyboard, HasKeysOfOneSizeForFingers)
{
    Editing ui;
    ui.edit.ShowKeyboard();
    const ZyWindow& keyboard = *ZyWindowSystem::GetActiveWindow();
    for (const char* key : {"Q", "L", "M", "7", "0", "+", "~"})
    {
        EXPECT_EQ(ZyFindControl(keyboard, key).GetSize(), ZyFindControl(keyboard, "A").GetSize()) << key;
        EXPECT_GE(ZyFindControl(keyboard, key).GetSize().x, 40) << key;
    }
}

GUI_TEST(Keyboard, HasTheKeysThatTheEditCanUse)
{
    Editing<ZyMultiLineEdit> ui;
    ui.edit.SetFilter(ZyCharFilter::IntegerFilter);
    ui.edit.ShowKeyboard();
    ZyWindow& keyboard = *ZyWindowSystem::GetActiveWindow();
    EXPECT_ANY_THROW(ZyFindControl(keyboard, "Letters"));
    EXPECT_FALSE(ZyFindControl(keyboard, ".").IsEnabled());
    for (const char* key : {"7", "Tab", "Enter"})
        ui.Click(ZyFindControl(keyboard, key));
    ui.Key(ZyKeyEscape);
    EXPECT_EQ(ui.GetText(), "7\t\n");
}

GUI_TEST(Edit, CollapsesByItsCaptionAndThenTakesNoKeys)
{
    TestDesktop ui;
    auto& notes = ui.Show<ZyEdit>("notes", "text");
    notes.SetCollapsable(true);
    notes.SetCaption("Notes");
    ui.Settle();
    ui.DoubleClick(notes, {10, 5});
    EXPECT_TRUE(notes.IsCollapsed());
    ui.Type("a");
    EXPECT_EQ(notes.GetText(), "text");
}

GUI_TEST(Edit, MayDoWithoutTheClipboard)
{
    Editing ui("secret");
    ZyClipboard::SetText("before");
    ui.edit.SetClipboardEnabled(false);
    ui.edit.SelectAll();
    ui.Key('C', ZySystemEvent::Control);
    ui.Key('V', ZySystemEvent::Control);
    EXPECT_EQ(ZyClipboard::GetText().ToUTF8(), "before");
    EXPECT_EQ(ui.GetText(), "secret");
    EXPECT_EQ(ui.GetEnabledEntries(), "23");
}
