#include "dialogs/ZyEditTextDialog.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/edits/ZyEdit.h"
#include "support/TestDesktop.h"

GUI_TEST(Message, QuestionIsConfirmedOnlyByYes)
{
    TestDesktop ui;
    ui.Open();
    const auto ask = [&](ZyModalValue defaultAnswer, TestDesktop::Script script) {
        ui.WhenModal(std::move(script));
        return ZyMessageDialogWindow::ShowQuestion("Delete it?", &ui.window, defaultAnswer);
    };
    EXPECT_TRUE(ask(ZyModalValue::Yes, [&](ZyWindow& box) {
        EXPECT_EQ(box.GetCaption(), "Question");
        ui.Key(ZyKeyEscape);
        ui.Key(ZyKeyEnter);
    }));
    EXPECT_FALSE(ask(ZyModalValue::No, [&](ZyWindow&) { ui.Key(ZyKeyEnter); }));
    EXPECT_TRUE(ask(ZyModalValue::No, [&](ZyWindow& box) { ui.Click(ZyFindControl(box, "Answer3")); }));
    EXPECT_FALSE(ask(ZyModalValue::Yes, [](ZyWindow& box) { box.Close(ZyModalValue::None); }));
    ui.WhenModal([&](ZyWindow&) { ui.Key(ZyKeyEnter); });
    EXPECT_FALSE(ZyMessageDialogWindow::ShowQuestion("Delete it?", &ui.window)) << "Yes is the answer to ask for";
}

GUI_TEST(Message, AllOfALongTextIsShownOnTheScreen)
{
    TestDesktop ui;
    const char* sentence = "The file could not be written, for the disk is full. ";
    for (const auto& [piece, pieces] : {std::pair(sentence, 1), {sentence, 4}, {sentence, 100}, {"/long_path", 100}})
    {
        ZyString text;
        for (int count = 0; count < pieces; ++count)
            text += piece;
        ui.WhenModal([&](ZyWindow& box) {
            auto& info = ZyFindControl<ZyControlContent>(box, "Info");
            const ZyRect room = info.GetClientRect();
            EXPECT_LE(info.GetContent().ComputeHeight(info.GetDrawStyle(), room.GetWidth()), room.GetHeight());
            const ZyRect rect = ZyMove(box.GetBounds(), box.GetPosition());
            EXPECT_EQ(ZyIntersect(rect, box.GetWorkArea()), rect);
            EXPECT_GT(rect.GetWidth(), rect.GetHeight());
            ui.Key(ZyKeyEscape);
        });
        ZyMessageDialogWindow::ShowInformation(text, nullptr);
    }
}

GUI_TEST(Message, PutsTheBusyCursorAside)
{
    TestDesktop ui;
    ZyWindowSystem& system = ZyWindowSystem::Get();
    system.SetGlobalCursor(ZyStdCursor::Wait);
    ui.WhenModal([&](ZyWindow& box) {
        EXPECT_EQ(box.GetCaption(), "Export");
        EXPECT_FALSE(system.GetGlobalCursor());
        ui.Key(ZyKeyEnter);
    });
    ZyMessageDialogWindow::ShowError("It failed.", nullptr, "Export");
    EXPECT_EQ(system.GetGlobalCursor(), ZyStdCursor::Wait);
    system.SetGlobalCursor(std::nullopt);
}

GUI_TEST(Message, ServesTheRoomsBelow)
{
    TestDesktop ui;
    const ZyToolkitServices before = ZyWindowSystem::Get().GetServices();
    ZyMessageDialogWindow::InstallServices();
    ui.Open();
    ui.WhenModal([&](ZyWindow& box) {
        EXPECT_EQ(box.GetCaption(), "Error");
        EXPECT_EQ(ZyFindControl<ZyControlContent>(box, "Info").GetContent().GetText(), "No <clipboard>.");
        ui.Key(ZyKeyEscape);
    });
    ui.window.ShowError("No <clipboard>.");
    ui.Settle();

    ui.window.SetConfirmsClose(true);
    for (const char* answer : {"Answer4", "Answer3"})
    {
        EXPECT_TRUE(ui.window.IsOpen());
        ui.WhenModal([&](ZyWindow& box) { ui.Click(ZyFindControl(box, answer)); });
        ui.window.CloseIfAllowed();
    }
    EXPECT_FALSE(ui.window.IsOpen());
    ZyWindowSystem::Get().GetServices() = before;
}

GUI_TEST(ButtonRow, LiesBelowAllElseAndEnterPressesOk)
{
    TestDesktop ui;
    auto& edit = ui.window.AddChild<ZyEdit>();
    ui.window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom).AddControl(edit);
    ZyButtonRow::AddOkCancelBar(ui.window);
    ui.Open();
    EXPECT_GT(ZyFindControl(ui.window, "okbutton").GetWindowPosition().y, edit.GetWindowPosition().y);
    EXPECT_TRUE(edit.HasFocus());
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.window.GetResult(), ZyModalValue::Ok);
}

GUI_TEST(TextPrompt, AnswersOnlyWithOk)
{
    TestDesktop ui;
    const auto ask = [&](const std::function<void(ZyWindow&)>& finish) {
        ui.WhenModal([&](ZyWindow& dialog) {
            ui.Type("Grüne Wiese");
            finish(dialog);
        });
        return ZyEditTextDialog::AskForText({.info = "Enter a name", .text = "Old name"}, nullptr);
    };
    EXPECT_EQ(ask([&](ZyWindow&) { ui.Key(ZyKeyEnter); }), ZyString("Grüne Wiese"));
    EXPECT_EQ(ask([&](ZyWindow&) { ui.Key(ZyKeyEscape); }), std::nullopt);
    EXPECT_EQ(ask([&](ZyWindow& dialog) { ui.Click(ZyFindControl(dialog, "Cancel")); }), std::nullopt);
}

GUI_TEST(TextPrompt, EnterMayOpenAndAnswerIt)
{
    struct Name final : ZyControl
    {
        Name() { SetMinimalClientSize({20, 20}); }
        bool OnKeyDown(const ZyKeyEvent&) override
        {
            answer = ZyEditTextDialog::AskForText({.text = "Lead"}, this);
            return true;
        }
        std::optional<ZyString> answer;
    };
    TestDesktop ui;
    Name& name = ui.Show<Name>();
    name.SetFocus();
    ui.WhenModal([&](ZyWindow&) { ui.Key(ZyKeyEnter); });
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(name.answer, ZyString("Lead"));
}

GUI_TEST(TextPrompt, FollowsItsOptions)
{
    TestDesktop ui;
    ZyEditTextDialog password({.filter = ZyCharFilter::IntegerFilter, .hasCancel = false, .isPassword = true});
    password.ShowModeless(nullptr);
    ui.Type("1a2");
    EXPECT_EQ(password.GetEditor().GetDisplayText(), "●●");
    EXPECT_EQ(password.GetCaptionType(), ZyCaptionType::None);
    EXPECT_ANY_THROW(ZyFindControl(password, "Cancel"));
    EXPECT_ANY_THROW(ZyFindControl(password, "Info"));
    EXPECT_FALSE(ZyFindControl(password, "Keyboard").IsVisible());
    password.Close();

    ZyWindowSystem::Get().SetTabletMode(true);
    ZyEditTextDialog notes({.info = "Notes", .caption = "Preset", .isMultiLine = true});
    ZyWindowSystem::Get().SetTabletMode(false);
    ZyString entered;
    notes.OnString.Connect(notes, [&](const ZyOnStringParams& params) { entered = params.text; });
    notes.ShowModeless(nullptr);
    ui.Click(ZyFindControl(notes, "A"));
    ui.Key(ZyKeyEnter);
    ui.Click(ZyFindControl(notes, "Ok"));
    EXPECT_EQ(entered, "A\n");
}
