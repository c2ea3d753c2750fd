// The progress window, and the forms that send their notes behind one.

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "dialogs/ZyNoteWindow.h"
#include "dialogs/ZyProgressWindow.h"
#include "gui/base/ZyControlContent.h"
#include "gui/base/ZyFindControl.h"
#include "gui/edits/ZyEdit.h"
#include "io/ZyConfigurationFile.h"
#include "support/TemporaryFolder.h"
#include "support/TemporarySettings.h"
#include "support/TestDesktop.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

#include <atomic>

namespace
{
std::string GetText(const ZyControl& window, const char* name)
{
    return ZyFindControl<ZyControlContent>(window, name).GetContent().GetText().ToUTF8();
}

void WorkUntilCancelled(ZyProgress& progress)
{
    for (;; std::this_thread::yield())
        progress.SetValue(1);
}

void WaitUntilClosed(ZyWindow& window)
{
    while (window.IsOpen())
        TestDesktop::Settle();
}

/// The user's settings name a server of the test's, which refuses notes with the word "spam".
struct WebService
{
    WebService()
    {
        ZyConfigurationFile::ForAllPlugins().Change(
            [this](ZyXMLItem& item) { item.SetAttribute("WebServiceHost", server.GetHost()); });
    }

    TemporarySettings settings;
    TestServer server{"reply('Refused.' if 'spam' in str(form) else '')"};
};
} // namespace

GUI_TEST(Progress, DeeperLevelsMoveTheBarsAboveThem)
{
    ZyProgress progress(10, 20, 12);
    progress.SetValue(15, 1);
    progress.SetValue(99, 2);
    EXPECT_THAT(progress.TakeReport(3).values, testing::ElementsAre(12.6, 16, 20, 10));
    EXPECT_EQ(progress.TakeReport(1).values[0], 12);
    progress.AddValue(1);
    EXPECT_THAT(progress.TakeReport(3).values, testing::ElementsAre(13, 10, 10, 10));
}

GUI_TEST(Progress, HasItsTitleOnABarAcrossTheWindow)
{
    TestDesktop ui;
    ZyProgressWindow window({.caption = "Analysing"});
    window.ShowAndPaint(nullptr);
    const ZyControl& bar = ZyFindControl(window, "gradient");
    EXPECT_EQ(GetText(window, "gradient"), "Analysing");
    EXPECT_LT(bar.GetWindowPosition().y, 8);
    EXPECT_GT(bar.GetVisibleRect().GetWidth(), window.GetSize().x - 16);
}

GUI_TEST(Progress, IsDraggedByItsTitleAndAnyOtherFreePlace)
{
    TestDesktop ui;
    ZyProgressWindow window({.info = "Sending"});
    window.ShowAndPaint(nullptr);
    for (const char* place : {"gradient", "info", "progress", "Statistics"})
    {
        const ZyControl& control = ZyFindControl(window, place);
        const ZyPoint before = window.GetScreenPosition(), grabbed = TestDesktop::GetCentre(control);
        ui.Drag(control, grabbed, grabbed + ZyPoint{30, 20});
        EXPECT_EQ(window.GetScreenPosition(), before + (ZyPoint{30, 20})) << place;
    }
}

GUI_TEST(Progress, EstimatesTheTime)
{
    TestDesktop ui;
    ZyProgressWindow window({});
    window.ShowAndPaint(nullptr);
    ui.Advance(30s);
    EXPECT_EQ(GetText(window, "Statistics"), "Elapsed: 0 min, 30 sec\nEstimated: \nRemaining: ");
    for (const auto& [percent, estimate] : {std::pair(50.0, "1 min, 0 sec\nRemaining: 0 min, 30 sec"),
                                            std::pair(0.5, "1 hours, 40 min\nRemaining: 1 hours, 39 min"),
                                            std::pair(0.03, "1 days, 3 hours\nRemaining: 1 days, 3 hours")})
    {
        window.SetValue(percent);
        window.SetStatus("Working");
        EXPECT_EQ(GetText(window, "Statistics"), std::string("Elapsed: 0 min, 30 sec\nEstimated: ") + estimate);
    }
    window.SetValue(0);
    ui.Advance(2100ms);
    EXPECT_THAT(GetText(window, "Statistics"), testing::StartsWith("Elapsed: 0 min, 2 sec"));
}

GUI_TEST(Progress, MakesRoomForTheStatisticsOfTheWork)
{
    TestDesktop ui;
    ZyProgressWindow window({});
    window.ShowAndPaint(nullptr);
    window.SetCustomStatistics("12 presets were received\n3 presets were sent");
    ui.Advance(1s);
    auto& custom = ZyFindControl<ZyControlContent>(window, "CustomStatistics");
    EXPECT_THAT(GetText(window, "CustomStatistics"), testing::StartsWith("12 presets"));
    EXPECT_GE(custom.GetVisibleRect().GetWidth(), custom.MeasureText("12 presets were received").x);
}

GUI_TEST(Progress, OnTheGuiThreadCancellingThrowsFromTheNextReport)
{
    TestDesktop ui;
    ui.Open();
    ZyProgressWindow window({});
    window.ShowAndPaint(&ui.window);
    ui.Key(ZyKeyEscape);
    ui.WhenModal([&](ZyWindow&) { ui.Key(ZyKeyEnter); });
    ui.Click(ZyFindControl(window, "cancel"));
    window.AddValue(1);

    ui.WhenModal([&](ZyWindow& box) { ui.Click(ZyFindControl(box, "Answer3")); });
    window.OfferEvent({.type = ZyNativeEvent::Type::Close});
    EXPECT_TRUE(window.IsOpen());
    ui.Advance(2s);
    EXPECT_THAT([&] { window.AddValue(1); }, testing::ThrowsMessage<ZyException>("Processing has been cancelled."));
}

GUI_TEST(Progress, RunTellsHowTheWorkEnded)
{
    TestDesktop ui;
    EXPECT_TRUE(ZyProgressWindow({}).Run(nullptr, [](ZyProgress& progress) { progress.SetValue(100); }));
    const auto fail = [] { ZyProgressWindow({}).Run(nullptr, [](ZyProgress&) { throw ZyException("Disk full."); }); };
    EXPECT_THAT(fail, testing::ThrowsMessage<ZyException>("Disk full."));

    auto editor = std::make_unique<ZyWindow>("editor");
    editor->ShowModeless(nullptr);
    ui.WhenModal([&](ZyWindow&) { editor = nullptr; });
    EXPECT_FALSE(ZyProgressWindow({}).Run(editor.get(), WorkUntilCancelled));
}

GUI_TEST(Progress, WorkMayEndWhileTheUserIsAskedToCancel)
{
    TestDesktop ui;
    std::atomic<bool> mayEnd = false;
    ui.WhenModal([&](ZyWindow& window) {
        ui.WhenModal([&](ZyWindow& question) {
            mayEnd = true;
            WaitUntilClosed(question);
        });
        ui.Click(ZyFindControl(window, "cancel"));
    });
    EXPECT_TRUE(ZyProgressWindow({}).Run(nullptr, [&](ZyProgress& progress) {
        while (!mayEnd)
            progress.CheckCancelled();
    }));
}

GUI_TEST(NoteWindow, StaysOpenWithItsTextUntilTheNoteIsAccepted)
{
    TestDesktop ui;
    const WebService service;
    ZyNoteWindow form("note", "Subject", {});
    form.ShowModeless(nullptr);
    const auto send = [&](const char* text, const char* error) {
        ZyFindControl<ZyEdit>(form, "text").SetText(text);
        // The progress window comes first, unless the server is so quick that it has gone before the user looks.
        const TestDesktop::Script readError = [&](ZyWindow& box) {
            if (dynamic_cast<ZyProgressWindow*>(&box))
            {
                ui.WhenModal(readError);
                return WaitUntilClosed(box);
            }
            EXPECT_EQ(GetText(box, "Info"), error);
            box.Close();
        };
        if (error)
            ui.WhenModal(readError);
        ui.Click(ZyFindControl(form, "okbutton"));
        EXPECT_EQ(form.IsOpen(), error != nullptr) << text;
        EXPECT_EQ(form.GetNote(), text);
    };
    send("", "You did not specify any note.");
    send("spam", "Refused.");
    send("Thanks", nullptr);
    EXPECT_EQ(form.GetResult(), ZyModalValue::Ok);
    EXPECT_THAT(service.server.GetForm(), testing::StartsWith("email=\ntext=Thanks\nsubject=Subject\n"));
}

GUI_TEST(NoteWindow, AsksBeforeItDropsWhatWasWritten)
{
    TestDesktop ui;
    ZyNoteWindow form("note", "Subject", {});
    const std::function<void()> escape = [&] { ui.Key(ZyKeyEscape); },
                                cancel = [&] { ui.Click(ZyFindControl(form, "cancelbutton")); },
                                altF4 = [&] { form.OfferEvent({.type = ZyNativeEvent::Type::Close}); };
    for (const auto& leave : {escape, cancel, altF4})
    {
        form.ShowModeless(nullptr);
        ui.Click(ZyFindControl(form, "text"));
        ui.Type("Thanks");
        for (const char* answer : {"Answer4", "Answer3"}) // No, then Yes.
        {
            ui.WhenModal([&](ZyWindow& box) {
                EXPECT_EQ(GetText(box, "Info"), "Are you sure you want to discard your note?");
                altF4(); // There is no second question.
                EXPECT_EQ(ZyWindowSystem::GetActiveWindow(), &box);
                ui.Click(ZyFindControl(box, answer));
            });
            leave();
            const bool isKept = answer == std::string("Answer4");
            EXPECT_EQ(form.IsOpen(), isKept);
            EXPECT_EQ(form.GetNote(), isKept ? "Thanks" : "");
        }
        form.ShowModeless(nullptr);
        leave();
        EXPECT_FALSE(form.IsOpen()) << "Nothing would be lost.";
    }
}

GUI_TEST(NoteWindow, KeepsANoteWhoseEditorTheHostHasClosed)
{
    TestDesktop ui;
    const WebService service;
    const TemporaryFolder states;
    ZyWindowSystem::Get().SetStateFolder(ZyFile::FromNative(states.GetPath()));
    const auto open = [&](const char* expected, const std::function<void(ZyWindow&)>& leave) {
        ui.Open();
        ZyNoteWindow form("note", "Subject", {});
        form.ShowModeless(&ui.window);
        EXPECT_EQ(form.GetNote(), expected);
        ui.Type("ola@example.org"); // As each time.
        ui.Key(ZyKeyTab);
        EXPECT_EQ(form.GetEmail(), "ola@example.org");
        ZyFindControl<ZyEdit>(form, "text").SetText("Hello,\nthanks");
        leave(form);
        EXPECT_FALSE(form.IsOpen());
    };
    const auto closeEditor = [&](ZyWindow&) { ui.window.Close(); };
    open("", closeEditor);
    open("Hello,\nthanks", [&](ZyWindow& form) { ui.Click(ZyFindControl(form, "okbutton")); });
    open("", closeEditor);
    open("Hello,\nthanks", [&](ZyWindow&) {
        ui.WhenModal([&](ZyWindow& box) { ui.Click(ZyFindControl(box, "Answer3")); });
        ui.Key(ZyKeyEscape);
    });
    open("", closeEditor);
    ZyWindowSystem::Get().SetStateFolder({});
}

GUI_TEST(NoteWindow, SubmissionCarriesItsAuthor)
{
    TestDesktop ui;
    const WebService service;
    ZyNoteWindowWithAttachement form("submit", [](const ZyPresetAuthor& author) {
        return ZyNote{author.name, author.email, author.website + author.notes};
    });
    form.ShowModeless(nullptr);
    for (const char* field : {"name", "email", "www", "note"})
    {
        ui.Click(ZyFindControl(form, field));
        ui.Type(field);
    }
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(form.GetResult(), ZyModalValue::Ok);
    EXPECT_THAT(service.server.GetForm(), testing::StartsWith("email=email\ntext=wwwnote\nsubject=name\n"));
}
