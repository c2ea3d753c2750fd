#include "plugin/editor/Frame.h"

#include "core/files/ZyFile.h"
#include "gui/base/ZyClipboard.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZySelector.h"
#include "gui/edits/ZyEdit.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/values/ZyKnob.h"
#include "gui/values/ZyTracker.h"
#include "gui/values/ZyValueButton.h"
#include "io/ZyConfigurationFile.h"
#include "parameters/ZyPanelParameters.h"
#include "parameters/editor/ZyPluginParameters.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/editor/ZyControllerEditor.h"
#include "plugin/editor/ZySettingsWindow.h"
#include "support/TestServer.h"

namespace
{
ZyString ReadValue(const ZyControl& root, const char* name)
{
    return ZyFindControl<ZyControlValue>(root, name).GetContent().GetText();
}

void SendMIDI(const Frame& frame, std::vector<std::uint8_t> bytes) { frame.plugin->ProcessMIDIEvent(0, bytes); }

void SetUpService(const ZyString& host)
{
    ZyConfigurationFile::ForAllPlugins().Change([&](ZyXMLItem& settings) {
        settings.SetAttributes(
            {{"WebServiceHost", host}, {"WebServicePath", "/service"}, {"WebServiceSupportMail", "help@maker.test"}});
    });
}

/// The window "Settings" where its explanations need several lines.
struct SettingsOnSmallScreen
{
    explicit SettingsOnSmallScreen(int width)
    {
        user.desktop->AddScreen({1920, 0, width, 600});
        user.Open();
        user.window.SetRect(ZyRect::FromSize(2000, 10, 300, 200));
        settings.ShowModeless(&user.window);
    }

    void ExpectWholeExplanations() const
    {
        for (const char* name : {"TabletMode", "SurroundActivated"})
        {
            const auto& box = ZyFindControl<ZyCheckBox>(settings, name);
            const ZyRect& room = box.GetClientRect();
            EXPECT_EQ(room.GetHeight(), box.GetContent().ComputeHeight(box.GetDrawStyle(), room.GetWidth())) << name;
        }
    }

    User user;
    const Frame frame;
    ZySettingsWindow settings{*frame.plugin};
};
} // namespace

// Header and slots.

GUI_TEST(EditorFrame, KnobsShowAutomationSlotsAndLoadedProjects)
{
    User user;
    Frame frame;
    EXPECT_EQ(frame.window->GetSize(), (ZySize{800, 450}));
    frame.plugin->SetParameter(0, 0.25);
    const auto project = frame.plugin->StoreState();
    user.Advance(50ms);
    EXPECT_EQ(ReadValue(*frame.window, "Gain"), "+0.50 dB");
    EXPECT_TRUE(frame.automation.empty());

    SendMIDI(frame, {0xC0, 10});
    user.Advance(50ms);
    EXPECT_EQ(ZyFindControl<ZySelector>(*frame.window, "presets").GetSelection(), 2);
    EXPECT_EQ(ReadValue(*frame.window, "Gain"), "+1.00 dB");

    frame.plugin->LoadState(project);
    user.Advance(50ms);
    EXPECT_EQ(ReadValue(*frame.window, "Gain"), "+0.50 dB");
}

GUI_TEST(EditorFrame, ParametersThatTheScreenHasNoRoomForCanBeScrolledTo)
{
    User user;
    Frame frame;
    const ZyEditorWindow large(frame.plugin, {800, 1200}, nullptr); // Its view shrinks instead.
    EXPECT_TRUE(large.GetContentView().IsEmpty());
    ZyParameterSource::Parameters many;
    for (int index = 0; index < 100; ++index)
        many.push_back(
            std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = index < 99 ? "Some" : "Last"}, ZyFloatRange{}));
    frame.effect->SetDynamicParameters(many);
    user.Advance(50ms);
    const ZyControl& last = ZyFindControl(*frame.window, "Last");
    EXPECT_TRUE(last.GetVisibleRect().IsEmpty());
    const ZyControl& slots = ZyFindControl(*frame.window, "AH");
    EXPECT_EQ(slots.GetVisibleRect(), slots.GetBounds());
    frame.window->ScrollContentTo(frame.window->GetContentHeight());
    EXPECT_FALSE(last.GetVisibleRect().IsEmpty());
}

// Its desktop then lets the pointer be fetched back from the edge of the screen.
GUI_TEST(EditorFrame, ExplainsItselfInWordsThatHoldForEveryEffect)
{
    User user;
    Frame frame;
    const std::function<void(const ZyControl&)> read = [&read](const ZyControl& control) {
        for (const char16_t* of : {u"measur", u"color of the track"}) // An analyzer.
            EXPECT_FALSE(control.GetHelp().Find(of)) << control.GetHelp().ToUTF8();
        for (const auto& child : control.GetChildren())
            read(*child);
    };
    read(*frame.window);
    EXPECT_TRUE(FindCaptionButton(*frame.window, "ChannelMode").GetHelp().Find(u"processes"));
}

GUI_TEST(EditorFrame, KnobHidesThePointerWhileItIsDragged)
{
    User user;
    Frame frame;
    const auto& native = static_cast<const ZyMemoryDesktop::Window&>(*frame.window->GetNativeWindow());
    user.Move(ZyFindControl(*frame.window, "Gain"), {5, 5});
    EXPECT_FALSE(native.HidesCursor());
    user.Press();
    EXPECT_FALSE(native.HidesCursor());
    user.Move(ZyFindControl(*frame.window, "Gain"), {5, 4});
    EXPECT_TRUE(native.HidesCursor());
    user.Release();
    EXPECT_FALSE(native.HidesCursor());
}

GUI_TEST(EditorFrame, TellsWhatToDoWhereTheHostIsNoProgramOfX11)
{
    User user;
    Frame frame;
    user.ExpectMessage("start the host with QT_QPA_PLATFORM=xcb");
    frame.window->OfferEvent({.type = ZyNativeEvent::Type::HostMissing});
    user.WaitForMessages();
}

GUI_TEST(EditorFrame, LastProgramChangeDoesNotWaitForTheNextOpening)
{
    User user;
    Frame frame;
    const auto project = frame.plugin->StoreState();
    SendMIDI(frame, {0xC0, 3});
    frame.window->CloseEditor();
    EXPECT_EQ(frame.plugin->GetSlot(), 3);

    frame.plugin->LoadState(project);
    SendMIDI(frame, {0xC0, 5});
    frame.window->OpenIn(1);
    user.Advance(50ms);
    EXPECT_EQ(frame.plugin->GetSlot(), 0);
}

GUI_TEST(EditorFrame, TakesTheReleaseOfAKeyOnlyWithItsPress)
{
    User user;
    Frame frame;
    ZyPluginEditor editor(frame.plugin, {800, 450});
    editor.Open(1);
    const auto send = [&editor](bool isDown) {
        constexpr int tab = 2;
        return editor.ProcessKey({.code = tab, .isDown = isDown});
    };
    EXPECT_FALSE(send(false)) << "The host had the press.";
    EXPECT_TRUE(send(true));
    EXPECT_TRUE(send(false));
    EXPECT_TRUE(send(true));
    editor.Close(); // The key is let go, and pressed again in the host.
    editor.Open(1);
    EXPECT_FALSE(send(false));
    editor.Close();
    ZyWindowSystem::Get().SetStateFolder({}); // Opening it has named one, where later tests would meet windows.
}

GUI_TEST(EditorFrame, BypassGoesBothWaysAndPanicReportsTheLatency)
{
    User user;
    Frame frame;
    user.ClickCaption(*frame.window, "Bypass");
    EXPECT_TRUE(frame.plugin->IsBypassed());
    frame.plugin->SetBypass(false);
    user.Advance(50ms);
    user.ClickCaption(*frame.window, "Bypass");
    user.ClickCaption(*frame.window, "Bypass");
    EXPECT_EQ(frame.bypasses, (std::vector{true, true, false}));

    const auto before = frame.plugin->StoreState();
    user.ClickCaption(*frame.window, "Panic");
    EXPECT_EQ(frame.latencyReports, 1);
    EXPECT_EQ(frame.plugin->StoreState(), before);
}

GUI_TEST(EditorFrame, TheHostHearsOfEditsThatNoParameterShowsButNotOfItsOwnAutomation)
{
    User user;
    Frame frame;
    const auto hears = [&](const std::function<void()>& act) {
        const int before = frame.stateChanges;
        act();
        user.Advance(500ms);
        return frame.stateChanges != before;
    };
    EXPECT_TRUE(hears([&] { user.Click(ZyFindControl(*frame.window, "Hidden")); }));
    EXPECT_TRUE(hears([&] { user.Click(ZyFindControl(*frame.window, "AH")); }));
    EXPECT_TRUE(hears([&] {
        user.ClickCaption(*frame.window, "ChannelMode");
        user.ChooseInMenu(static_cast<int>(ZyChannelMode::Left));
    }));
    EXPECT_TRUE(hears([&] {
        user.ClickCaption(*frame.window, "presetbutton");
        user.WhenModal([&](ZyWindow&) { user.Key(ZyKeyEnter); });
        user.Click(ZyFindControl(ZyFindControl(User::GetNewest(), "listbox"), "add"));
    })) << "the current preset is another one";
    EXPECT_TRUE(hears([&] {
        ZyWindow& settings = user.Choose(frame, MIDISettingsRow);
        user.ClickCaption(ZyFindControl(settings, "Notes"), "Enable");
        settings.Close();
    }));
    EXPECT_TRUE(hears([&] { user.Click(ZyFindControl(user.Choose(frame, SettingsRow), "Extreme protection")); }));
    EXPECT_FALSE(hears([&] { frame.plugin->SetParameter(0, 0.7); }));
    EXPECT_FALSE(hears([&] { frame.plugin->LoadState(frame.plugin->StoreState()); }));
}

GUI_TEST(EditorFrame, ABLeavesTheSlotThatAProjectOpensOn)
{
    User user;
    Frame frame;
    ZyTarvelonAudioEffectPlugin saved("Test", std::make_unique<TestEffect>(), {});
    saved.SetSlot(1);
    frame.plugin->LoadState(saved.StoreState());
    for (const int slot : {0, 1, 0})
    {
        user.Click(ZyFindControl(*frame.window, "AH"));
        EXPECT_EQ(frame.plugin->GetSlot(), slot);
    }
}

GUI_TEST(EditorFrame, PastedSettingsReachTheHostAndDamagedOnesChangeNothing)
{
    User user;
    Frame frame;
    frame.plugin->SetParameter(0, 0.25);
    const ZyControl &copy = ZyFindControl(*frame.window, "copy"), &paste = ZyFindControl(*frame.window, "paste");
    user.Click(copy);
    EXPECT_FALSE(copy.IsFocusControl()) << "An Enter too many would copy what has changed since.";
    frame.plugin->SetParameter(0, 1);
    user.Click(paste);
    EXPECT_EQ(frame.automation[0], 0.25);
    EXPECT_FALSE(paste.IsFocusControl()) << "An Enter too many would paste over what has changed since.";

    const auto before = frame.plugin->StoreState();
    for (const auto& [format, data] : {std::pair{"ZyAudioPluginSettings", "<Settings parameterGain=\"2\" para"},
                                       {"ZyAudioPluginSettings", "<Other a=\"1\"/>"},
                                       {"ZyAudioPluginSettings", "<Settings ZyPlugin=\"Other\" parameterGain=\"2\"/>"},
                                       {ZyDesktop::textFormat, "words"}})
    {
        user.desktop->WriteClipboard(format, data);
        user.ExpectMessage("Could not paste the settings.");
        user.Click(paste);
        EXPECT_EQ(frame.plugin->StoreState(), before) << data;
    }
}

GUI_TEST(EditorFrame, SurroundIsOfferedOnlyWhereThereAreChannelsForIt)
{
    User user;
    ZyPluginSettings::SetSurround(true);
    for (const bool hasChannels : {false, true})
    {
        Frame frame({.surround = hasChannels});
        user.ClickCaption(*frame.window, "ChannelMode");
        EXPECT_TRUE(FindCaptionButton(*frame.window, "ChannelMode").IsSwitched());
        EXPECT_EQ(dynamic_cast<ZyMenu&>(user.GetNewest()).GetItem(7).isEnabled, hasChannels);
        user.ChooseInMenu(5);
        EXPECT_FALSE(FindCaptionButton(*frame.window, "ChannelMode").IsSwitched());
        EXPECT_EQ(FindCaptionButton(*frame.window, "ChannelMode").GetContent().GetText(), "M+S");

        const ZyWindow& settings = user.Choose(frame, SettingsRow);
        EXPECT_TRUE(ZyFindControl<ZyCheckBox>(settings, "Mid + Side").IsChecked());
        EXPECT_EQ(ZyFindControl(settings, "Surround").IsEnabled(), hasChannels);
        if (!hasChannels)
            continue;
        user.WhenModal([&](ZyWindow& surround) {
            user.Click(ZyFindControl(surround, "check4"), {5, 8});
            surround.Close();
        });
        user.Click(ZyFindControl(settings, "SurroundSettings"));
        EXPECT_FALSE(frame.plugin->IsSurroundChannelOn(3));
        EXPECT_TRUE(frame.plugin->IsSurroundChannelOn(4));
    }
}

// Settings and defaults.

GUI_TEST(EditorSettings, EachBoxLastsWithTheProjectOrTheConfiguration)
{
    User user;
    Frame frame;
    const ZyWindow& settings = user.Choose(frame, SettingsRow);
    EXPECT_TRUE(ZyFindControl<ZyCheckBox>(settings, "High protection").IsChecked());
    user.ExpectMessage("The automation compatibility mode has been changed.");
    user.ExpectMessage("remove the plugin and insert it anew"); // Or surround tracks fall silent.
    for (const char* box : {"showconfirmations", "automationcompatibilitymode", "TabletMode", "SurroundActivated",
                            "Side", "Side", "Extreme protection"})
    {
        ZyFindControl<ZyCheckBox>(settings, box).Toggle();
        user.Settle();
    }
    EXPECT_FALSE(ZyPluginSettings::IsConfirmationEnabled() || ZyPluginSettings::OrdersParameters());
    EXPECT_TRUE(ZyPluginSettings::HasSurround() && ZyWindowSystem::Get().IsTabletMode());
    EXPECT_FALSE(ZyFindControl<ZyCheckBox>(settings, "High protection").IsChecked());

    ZyWindowSystem::Get().SetTabletMode(false);
    Frame reopened;
    reopened.plugin->LoadState(frame.plugin->StoreState());
    EXPECT_TRUE(ZyWindowSystem::Get().IsTabletMode());
    EXPECT_EQ(reopened.plugin->GetChannelMode(), ZyChannelMode::Side);
    EXPECT_EQ(reopened.plugin->GetGlideStep(), 1);
}

GUI_TEST(EditorSettings, AnotherEnterAfterTheOneThatOpensThemChangesNothing)
{
    User user;
    Frame frame;
    user.ClickCaption(*frame.window, "settings");
    user.Key(ZyKeyEnter);
    EXPECT_EQ(user.GetNewest().GetName(), "Settings");
    const auto before = frame.plugin->StoreState();
    const unsigned revision = frame.plugin->GetSettingsRevision();
    user.Key(ZyKeyEnter);
    EXPECT_FALSE(ZyPluginSettings::ExchangesPresets());
    EXPECT_EQ(frame.plugin->StoreState(), before);
    EXPECT_EQ(frame.plugin->GetSettingsRevision(), revision);
}

GUI_TEST(EditorSettings, TickedChannelModeStartsTheProcessingAnew)
{
    User user;
    Frame frame;
    auto& box = ZyFindControl<ZyCheckBox>(user.Choose(frame, SettingsRow), "Left + Right");
    const unsigned before = frame.plugin->GetSettingsRevision();
    user.Click(box);
    EXPECT_TRUE(box.IsChecked());
    EXPECT_EQ(frame.plugin->GetSettingsRevision(), before + 1);
}

GUI_TEST(EditorSettings, WindowScrollsOnlyWhereTheScreenIsTooLowForIt)
{
    User user;
    Frame frame;
    for (const double factor : {2, 1})
    {
        auto look = ZyStartStyle().GetSettings();
        look.sizeFactors = {factor, factor};
        ZyStartStyle().SetSettings(look);
        frame.window->TakeHostSize(frame.window->GetMinimalSize());
        ZyWindow& settings = user.Choose(frame, SettingsRow);
        EXPECT_LE(settings.GetSize().y, settings.GetWorkArea().GetHeight());
        EXPECT_EQ(settings.GetContentView().IsEmpty(), factor == 1);
        EXPECT_GT(ZyFindControl(settings, "onlinepresetexchangenow").GetWindowPosition().x, settings.GetSize().x / 2);

        frame.plugin->SetGlideStep(32);
        user.Wheel(settings, -100);
        user.Click(ZyFindControl(settings, "Extreme protection"));
        EXPECT_EQ(frame.plugin->GetGlideStep(), 1);
        settings.Close();
    }
}

GUI_TEST(EditorSettings, WindowIsNoWiderThanItsScreen)
{
    const SettingsOnSmallScreen ui(500);
    EXPECT_EQ(ui.settings.GetSize().x, 500);
    const ZyControl& button = ZyFindControl(ui.settings, "onlinepresetexchangenow");
    EXPECT_EQ(button.GetVisibleRect(), button.GetBounds());
    ui.ExpectWholeExplanations();
}

GUI_TEST(EditorSettings, ExplanationsStayWholeInAnotherSize)
{
    SettingsOnSmallScreen ui(800);
    for (const double factor : {2.0, 1.75, 1.0, 1.5, 1.0})
    {
        SCOPED_TRACE(factor);
        ZyStartStyle().SetSettings({ZyStartStyle().GetSettings().mainColors, {factor, factor}});
        ui.user.Settle();
        ui.ExpectWholeExplanations();
    }
}

GUI_TEST(EditorSettings, ConfigurationThatCannotBeWrittenLeavesAWholeEditorAndIsReported)
{
    User user;
    std::ofstream(user.GetPath("config")) << "A file where the folder should be.";
    Frame frame;
    EXPECT_NO_THROW(ZyFindControl(*frame.window, "paste"));
    auto& box = ZyFindControl<ZyCheckBox>(user.Choose(frame, SettingsRow), "showconfirmations");
    user.ExpectMessage("config");
    user.Click(box);
    EXPECT_TRUE(box.IsChecked());
    box.GetWindow()->Close();
    user.ExpectMessage("config");
    user.Choose(frame, DefaultSettingsRow);
    user.ExpectMessage("config");
    user.Choose(frame, SlidersRow);
    EXPECT_NO_THROW(ZyFindControl<ZyTracker>(*frame.window, "Gain"));
}

GUI_TEST(EditorSettings, ModeRebuildsTheEditorAndStaysForTheNext)
{
    User user;
    Frame frame;
    frame.plugin->SetSlot(3);
    frame.window->TakeHostSize({900, 500});
    user.Choose(frame, SlidersRow);
    EXPECT_NO_THROW(ZyFindControl<ZyTracker>(*frame.window, "Gain"));
    EXPECT_EQ(ZyFindControl<ZySelector>(*frame.window, "presets").GetSelection(), 3);
    EXPECT_EQ(frame.window->GetSize(), (ZySize{900, 500})) << "as large as the user has made it";
    EXPECT_NO_THROW(ZyFindControl<ZyTracker>(*Frame().window, "Gain"));

    user.Choose(frame, ButtonsRow);
    EXPECT_NO_THROW(ZyFindControl<ZyValueButton>(*frame.window, "Gain"));
    EXPECT_NO_THROW(ZyFindControl<ZyValueButton>(*Frame().window, "Gain"));
    user.Choose(frame, KnobsRow);
    EXPECT_NO_THROW(ZyFindControl<ZyKnob>(*frame.window, "Gain"));
    EXPECT_NO_THROW(ZyFindControl<ZyKnob>(*Frame().window, "Gain"));
}

GUI_TEST(EditorSettings, AViewThatIsMadeForANewModeFindsIt)
{
    const User user;
    ZyEditorMode found{};
    const Frame frame({}, [&](ZyControl&, auto&) {
        found = ZyPluginSettings::GetEditorMode();
        return nullptr;
    });
    user.Choose(frame, ButtonsRow);
    EXPECT_EQ(found, ZyEditorMode::Buttons);
}

GUI_TEST(EditorSettings, AModeGivesBackTheRoomThatOnlyItNeeds)
{
    const User user;
    Frame frame;
    ZyParameterSource::Parameters row;
    for (int index = 0; index < 5; ++index)
        row.push_back(std::make_shared<ZyParameterFloat>(
            ZyParameterInfo{.name = "A rather long name", .look = {.columns = {.buttons = index == 0 ? 5 : 0}}},
            ZyFloatRange{0, 1, 0}));
    frame.effect->SetDynamicParameters(row);
    frame.window->RebuildEditor(ZyEditorMode::Buttons);
    EXPECT_GT(frame.window->GetSize().x, 800);
    frame.window->RebuildEditor(ZyEditorMode::Knobs);
    EXPECT_EQ(frame.window->GetSize(), (ZySize{800, 450}));
    EXPECT_EQ(frame.wantedSize, (ZyHostSize{800, 450})) << "The host could still grant the larger size.";
}

GUI_TEST(EditorSettings, DefaultsLastUntilTheyAreReset)
{
    User user;
    Frame frame;
    frame.window->TakeHostSize({900, 500});
    frame.plugin->SetParameter(0, 0.25);
    user.ExpectMessage("Default editor size has successfully been set.");
    user.Choose(frame, DefaultSizeRow);
    user.ExpectMessage("Default settings have successfully been set.");
    user.Choose(frame, DefaultSettingsRow);
    ZyStartStyle().SetSettings({});
    ZyStoreStyleConfiguration(ZyStartStyle());
    EXPECT_TRUE(ZyFile::Exists(ZyGetOwnDataPath() + "/Style.cfg"));
    user.ExpectMessage("Are you sure", ZyModalValue::No);
    user.Choose(frame, ResetRow);
    {
        const auto defaults = ZyPluginSettings::GetDefaultSettings();
        const Frame next({.defaultSettings = &defaults.value()});
        EXPECT_EQ(next.window->GetSize(), (ZySize{900, 500}));
        EXPECT_EQ(next.plugin->GetParameter(0), 0.25);
    }
    user.ExpectMessage("Are you sure", ZyModalValue::Yes);
    user.ExpectMessage("reverted to original settings");
    user.Choose(frame, ResetRow);
    EXPECT_EQ(Frame().window->GetSize(), (ZySize{800, 450}));
    EXPECT_FALSE(ZyFile::Exists(ZyGetOwnDataPath() + "/Style.cfg"));
}

GUI_TEST(EditorSettings, OtherDefaultSettingsAreReplacedOnlyAfterAQuestion)
{
    User user;
    Frame frame;
    const auto choose = [&](double gain) {
        frame.plugin->SetParameter(0, gain);
        user.Choose(frame, DefaultSettingsRow);
        user.WaitForMessages();
        return ZyPluginSettings::GetDefaultSettings()->GetAttribute("parameterGain");
    };
    constexpr const char *question = "There are default settings already.", *done = "Default settings have";
    user.ExpectMessage(done);
    const ZyString first = choose(0.25);
    frame.plugin->SetSlot(2);
    frame.plugin->GetPresets().SetCurrent({.index = 3, .mark = 4});
    user.ExpectMessage(done);
    EXPECT_EQ(choose(0.25), first) << "Neither the slot nor the preset is a default.";
    user.ExpectMessage(question, ZyModalValue::No);
    EXPECT_EQ(choose(0.5), first);
    user.ExpectMessage(question, ZyModalValue::Yes);
    user.ExpectMessage(done);
    EXPECT_NE(choose(0.5), first);
}

GUI_TEST(EditorSettings, AnotherDefaultSizeIsReplacedOnlyAfterAQuestion)
{
    User user;
    Frame frame;
    const auto choose = [&](int width) {
        frame.window->TakeHostSize({width, 500});
        user.Choose(frame, DefaultSizeRow);
        user.WaitForMessages();
        return ZyPluginSettings::GetDefaultSize("Test")->x;
    };
    constexpr const char *question = "The default editor size is 900 x 500.", *done = "Default editor size has";
    for (int time = 0; time < 2; ++time)
    {
        user.ExpectMessage(done);
        EXPECT_EQ(choose(900), 900);
    }
    user.ExpectMessage(question, ZyModalValue::No);
    EXPECT_EQ(choose(1000), 900);
    user.ExpectMessage(question, ZyModalValue::Yes);
    user.ExpectMessage(done);
    EXPECT_EQ(choose(1000), 1000);
}

// The web.

GUI_TEST(EditorWeb, CommandsSayThatNothingIsSetUp)
{
    User user;
    Frame frame;
    for (const Row row : {UpdateRow, HomeRow, TutorialsRow, ContactRow, MailRow})
    {
        user.ExpectMessage("The README says how to set one up.");
        user.Choose(frame, row);
    }
}

GUI_TEST(EditorWeb, AddressesAreOpenedOrElseShown)
{
    User user;
    Frame frame;
    SetUpService("maker.test");
    for (const auto& [row, opened, shown] :
         {std::tuple{HomeRow, "http://maker.test/plugins/product.php?id=Test", "product.php?id=Test"},
          {TutorialsRow, "http://maker.test/audiotutorials/", "http://maker.test/audiotutorials/"},
          {MailRow, "mailto:help@maker.test?subject=Test", "help@maker.test"}})
    {
        user.SetOpenerResult(3);
        user.ExpectMessage(shown);
        user.Choose(frame, row);
        user.WaitForMessages();
        EXPECT_EQ(user.GetOpened(), opened);
    }
}

GUI_TEST(EditorWeb, UpdateCheckShowsThatItWaitsAndOffersOnlyWhatIsNewer)
{
    User user;
    Frame frame;
    constexpr const char *none = "No new updates have been found.", *failed = "Couldn't connect to Tarvelon server.";
    const std::filesystem::path seen = user.GetPath("seen");
    for (const auto& [answer, message] : {std::pair<std::string, const char*>{"reply('OK\\n7.10\\n')", none},
                                          {"reply('OK\\n7.9\\n')", none},
                                          {"reply('Sorry\\n')", none},
                                          {"reply('OK\\n')", failed},
                                          {"reply('OK\\nSee www.example.org for 8.0\\n')", failed},
                                          {"reply('OK\\n" + std::string(21, '8') + "\\n')", failed},
                                          {"reply('<!DOCTYPE html>\\n<title>Log in</title>\\n')", failed},
                                          {"reply(' \\t\\r\\n<html>Log in</html>\\n')", failed},
                                          {"pass", failed},
                                          {"reply('OK\\r\\n10.0\\r\\n')", "There is a newer version 10.0 available."}})
    {
        const TestServer server("while not os.path.exists('" + seen.string() + "'): time.sleep(0.01)\n" + answer);
        SetUpService(server.GetHost());
        user.WhenModal([&](ZyWindow& progress) {
            EXPECT_NE(ReadTexts(progress).find("Checking for updates..."), std::string::npos);
            std::ofstream{seen};
            User::WaitUntil([&] { return !progress.IsOpen(); });
            user.ExpectMessage(message, ZyModalValue::Yes);
        });
        user.Choose(frame, UpdateRow);
        user.WaitForMessages();
        EXPECT_TRUE(server.GetRequest().starts_with("GET /updatecheck.php?cmd=check&product=Test "));
        remove(seen);
    }
    user.WaitUntil([&] { return user.GetOpened().ends_with("/updatecheck.php?cmd=redirect&product=Test"); });
}

namespace
{
/// Closes the editor while a window of it waits for the server, and paints until then.
std::chrono::steady_clock::time_point CloseWhileItWaits(User& user, const Frame& frame, const TestServer& server)
{
    user.WaitUntil([&] { return !server.GetRequest().empty(); });
    frame.plugin->SetParameter(0, 0);
    user.Advance(50ms);
    EXPECT_EQ(ReadValue(*frame.window, "Gain"), "0.00 dB");
    const auto now = std::chrono::steady_clock::now();
    frame.window->CloseEditor();
    return now;
}
} // namespace

GUI_TEST(EditorWeb, SlowServerHoldsUpNeitherTheEditorNorItsClosing)
{
    User user;
    Frame frame;
    const TestServer server("time.sleep(600)");
    SetUpService(server.GetHost());
    std::chrono::steady_clock::time_point closed;
    user.WhenModal([&](ZyWindow&) { closed = CloseWhileItWaits(user, frame, server); });
    user.ClickCaption(*frame.window, "settings");
    user.ChooseInMenu(UpdateRow);
    EXPECT_LT(std::chrono::steady_clock::now() - closed, 15s) << "It has waited for the time-out.";
    EXPECT_EQ(ZyWindowSystem::GetActiveWindow(), nullptr);
}

GUI_TEST(EditorWeb, NoteToASlowServerLeavesTheEditorPaintingAndEndsWithIt)
{
    User user;
    Frame frame;
    const TestServer server("time.sleep(600)");
    SetUpService(server.GetHost());
    std::chrono::steady_clock::time_point closed;
    user.WhenModal([&](ZyWindow& form) {
        ZyFindControl<ZyEdit>(form, "text").SetText("Well done");
        user.WhenModal([&](ZyWindow&) { closed = CloseWhileItWaits(user, frame, server); });
        user.Click(ZyFindControl(form, "okbutton"));
    });
    user.Choose(frame, ContactRow);
    EXPECT_LT(std::chrono::steady_clock::now() - closed, 15s) << "It has waited for the time-out.";
    EXPECT_EQ(ZyWindowSystem::GetActiveWindow(), nullptr);
}

GUI_TEST(EditorWeb, NoteStaysInItsFormUntilItIsPosted)
{
    User user;
    Frame frame;
    const std::string signal = user.GetPath("answer").string();
    const std::string wait =
        "while not os.path.exists('" + signal + "'): time.sleep(0.01)\nos.remove('" + signal + "')\n";
    const TestServer refusing(wait + "reply('Not now.')"), accepting(wait + "reply('')");
    const auto letServerAnswer = [&](const ZyWindow& progress) {
        std::ofstream{signal};
        user.WaitUntil([&] { return !progress.IsOpen(); });
    };
    SetUpService(refusing.GetHost());
    user.WhenModal([&](ZyWindow& form) {
        ZyFindControl<ZyEdit>(form, "text").SetText("Well done");
        user.WhenModal(letServerAnswer);
        user.ExpectMessage("Not now.");
        user.Click(ZyFindControl(form, "okbutton"));
        SetUpService(accepting.GetHost());
        user.WhenModal(letServerAnswer);
        user.Click(ZyFindControl(form, "okbutton"));
        user.ExpectMessage("Your note has successfully been posted.");
    });
    user.Choose(frame, ContactRow);
    EXPECT_TRUE(accepting.GetRequest().starts_with("POST /service/submitnoteprog.php "));
    EXPECT_NE(accepting.GetForm().find("Well done"), std::string::npos);
    EXPECT_NE(accepting.GetForm().find("Test (prog)"), std::string::npos);
}

// MIDI.

GUI_TEST(EditorMIDI, LearningLastsFromTheClickUntilTheWindowCloses)
{
    User user;
    Frame frame;
    ZyWindow& window = user.Choose(frame, MIDISettingsRow);
    const ZyControl& section = ZyFindControl(window, "Controllers");
    const ZyController& first = frame.plugin->GetMIDIControllers().GetController(0);
    EXPECT_FALSE(ZyFindControl(section, "Parameter").IsEnabled());
    user.ClickCaption(section, "Enable");

    SendMIDI(frame, {0xB0, 20, 1});
    user.ClickCaption(ZyFindControl(section, "MIDI"), "Learn");
    user.Advance(50ms);
    EXPECT_EQ(first.controller, 1);

    SendMIDI(frame, {0xB2, 74, 1});
    user.Advance(50ms);
    EXPECT_EQ(ReadValue(section, "Controller"), "74 - Brightness");
    EXPECT_EQ(first.channel, 3);
    EXPECT_EQ(frame.plugin->GetMIDIControllers().GetController(1).controller, 1);
    EXPECT_EQ(frame.plugin->GetPresetController().controller, 0);

    user.Click(ZyFindControl(window, "okbutton"));
    SendMIDI(frame, {0xB0, 20, 1});
    user.Advance(50ms);
    EXPECT_EQ(first.controller, 74);
}

GUI_TEST(EditorMIDI, WhatHasLearnedKeepsItWhileTheNextOneLearns)
{
    User user;
    Frame frame;
    const ZyControl& window = user.Choose(frame, MIDISettingsRow);
    const ZyControl &section = ZyFindControl(window, "Controllers"), &notes = ZyFindControl(window, "Notes");
    auto& controllers = frame.plugin->GetMIDIControllers();
    const auto learn = [&](const ZyControl& panel, std::initializer_list<std::uint8_t> message) {
        user.ClickCaption(panel, "Learn");
        SendMIDI(frame, message);
        user.Advance(50ms);
    };
    user.ClickCaption(section, "Enable");
    user.ClickCaption(notes, "Enable");
    learn(ZyFindControl(section, "MIDI"), {0xB0, 20, 1});
    ZyFindControl<ZyListBox>(section, "Controllers").SetCurrentIndex(1, ZyNotify::Yes);
    learn(ZyFindControl(section, "MIDI"), {0xB0, 21, 1});
    learn(ZyFindControl(notes, "MIDI"), {0x90, 60, 100});
    learn(ZyFindControl(window, "PresetSwitchTrigger"), {0xB0, 22, 1});
    EXPECT_EQ(controllers.GetController(0).controller, 20);
    EXPECT_EQ(controllers.GetController(1).controller, 21);
    EXPECT_EQ(controllers.GetNoteController(0).note, 60);
    EXPECT_EQ(frame.plugin->GetPresetController().controller, 22);

    auto& list = ZyFindControl<ZyListBox>(section, "Controllers");
    list.SetCurrentIndex(2, ZyNotify::Yes);
    user.ClickCaption(ZyFindControl(section, "MIDI"), "Learn");
    list.SetCurrentIndex(3, ZyNotify::Yes);
    learn(ZyFindControl(section, "MIDI"), {0xB0, 23, 1});
    EXPECT_EQ(controllers.GetController(2).controller, 23) << "Those that still wait learn together.";
    EXPECT_EQ(controllers.GetController(3).controller, 23);
}

GUI_TEST(EditorMIDI, ChosenControllerIsShownAndLearnsFromThenOn)
{
    User user;
    Frame frame;
    auto& window = dynamic_cast<ZyControllerEditor&>(user.Choose(frame, MIDISettingsRow));
    const ZyControl& section = ZyFindControl(window, "Controllers");
    SendMIDI(frame, {0xB0, 20, 1});
    window.ChooseController(5, true);
    window.ChooseController(32, true);
    user.Advance(50ms);
    EXPECT_EQ(ReadValue(section, "Controller"), "1 - Modulation wheel");

    SendMIDI(frame, {0xB0, 74, 1});
    user.Advance(50ms);
    EXPECT_EQ(ReadValue(section, "Controller"), "74 - Brightness");
    EXPECT_EQ(frame.plugin->GetMIDIControllers().GetController(5).controller, 74);
}

GUI_TEST(EditorMIDI, LongParameterNameLeavesTheWindowUsable)
{
    User user;
    Frame frame;
    const std::string name(ZyParameterBinding::longestName, 'W'),
        state = R"(<settings><Controllers><Controller0 Enabled="1" ParameterName=")" + name +
                R"("/></Controllers></settings>)";
    ASSERT_TRUE(frame.plugin->LoadState(std::as_bytes(std::span(state))));
    const ZyWindow& window = user.Choose(frame, MIDISettingsRow);
    EXPECT_LT(window.GetSize().x, 2000);
    EXPECT_NE(ReadTexts(window).find("WWW..."), std::string::npos);
    const auto stored = frame.plugin->GetMIDIControllers().GetController(0).parameter.GetName();
    EXPECT_EQ(stored.GetLength(), name.size()) << "only what is shown is shorter";
}

GUI_TEST(EditorMIDI, SelectorThatOutlastsItsEditorKeepsTheInstance)
{
    User user;
    auto frame = std::make_unique<Frame>();
    const std::weak_ptr plugin = frame->plugin;
    const ZyControl& section = ZyFindControl(user.Choose(*frame, MIDISettingsRow), "Controllers");
    user.ClickCaption(section, "Enable");
    user.WhenModal([&](ZyWindow&) {
        frame = nullptr;
        EXPECT_FALSE(plugin.expired());
    });
    user.Click(ZyFindControl(section, "Parameter"));
    EXPECT_TRUE(plugin.expired());
}

GUI_TEST(EditorMIDI, NoteTeachesNoteControllersAndTheTrigger)
{
    User user;
    Frame frame;
    const ZyWindow& window = user.Choose(frame, MIDISettingsRow);
    const ZyControl& notes = ZyFindControl(window, "Notes");
    user.ClickCaption(notes, "Enable");
    ZyFindControl<ZyListBox>(notes, "NoteControllers").SetCurrentIndex(2, ZyNotify::Yes);
    user.ClickCaption(ZyFindControl(notes, "MIDI"), "Learn");
    user.ClickCaption(ZyFindControl(window, "PresetSwitchTrigger"), "Learn");
    SendMIDI(frame, {0x99, 60, 100});
    user.Advance(50ms);
    EXPECT_EQ(frame.plugin->GetMIDIControllers().GetNoteController(2).note, 60);
    EXPECT_EQ(frame.plugin->GetMIDIControllers().GetNoteController(0).note, 48);
    EXPECT_EQ(frame.plugin->GetPresetController().channel, 10);
    EXPECT_EQ(frame.plugin->GetPresetController().controller, ZyController::noteOnVelocity);
}

/// It would replace what is being set.
GUI_TEST(EditorMIDI, WhileLearnWaitsWhatTheUserMovesLoadsNoPreset)
{
    User user;
    Frame frame, other;
    other.window->CloseEditor();
    for (const Frame* const each : {&frame, &other})
    {
        each->plugin->SetHostAdapter(nullptr); // No worker takes the steps.
        each->plugin->GetPresetController().enabled = true;
        each->plugin->GetPresetController().controller = ZyController::noteOnVelocity;
    }
    const auto play = [](const Frame& each) {
        SendMIDI(each, {0x90, 60, 100});
        return each.plugin->TakePresetSteps();
    };
    const ZyWindow& window = user.Choose(frame, MIDISettingsRow);
    const ZyControl& trigger = ZyFindControl(window, "PresetSwitchTrigger");
    user.ClickCaption(trigger, "Learn");
    EXPECT_EQ(play(frame), 0);
    EXPECT_EQ(play(other), 1);
    user.ClickCaption(trigger, "Learn");
    EXPECT_EQ(play(frame), 1);

    // A controller that moves the parameter for it.
    ZyMIDIControllers& controllers = frame.plugin->GetMIDIControllers();
    ZyController& first = controllers.GetController(0);
    controllers.controllersEnabled = true;
    first.enabled.SetValue(1);
    first.parameter.Bind(frame.plugin->GetParameterList(), frame.plugin->GetParameterCount() - 1);
    const auto countSteps = [&frame](const std::function<void(bool isDown)>& move) {
        float samples[64]{};
        float* const buffers[]{samples, samples};
        for (const bool isDown : {false, true})
        {
            move(isDown);
            frame.plugin->ProcessAudio(buffers, buffers, 64);
        }
        return frame.plugin->TakePresetSteps();
    };
    const auto press = [&] {
        return countSteps([&frame](bool isDown) {
            SendMIDI(frame, {0xB0, 1, static_cast<std::uint8_t>(isDown ? 127 : 0)});
        });
    };
    EXPECT_EQ(press(), 1);
    user.Advance(50ms);
    user.ClickCaption(ZyFindControl(ZyFindControl(window, "Controllers"), "MIDI"), "Learn");
    EXPECT_EQ(press(), 0);
    first.enabled.SetValue(0);
    const auto automate = [&frame](bool isDown) {
        frame.plugin->SetParameter(frame.plugin->GetParameterCount() - 1, isDown);
    };
    EXPECT_EQ(countSteps(automate), 1) << "The song goes on.";
    first.enabled.SetValue(1);
    frame.window->CloseEditor();
    EXPECT_EQ(press(), 1);
}

GUI_TEST(EditorMIDI, ControlsEditTheCurrentControllerInTheUnitsOfItsParameter)
{
    User user;
    Frame frame;
    const ZyControl& section = ZyFindControl(user.Choose(frame, MIDISettingsRow), "Controllers");
    auto& list = ZyFindControl<ZyListBox>(section, "Controllers");
    ZyController& second = frame.plugin->GetMIDIControllers().GetController(1);
    user.ClickCaption(section, "Enable");
    list.SetCurrentIndex(1, ZyNotify::Yes);
    list.ToggleCheck(1, ZyNotify::Yes);
    user.WhenModal([](ZyWindow& selector) { selector.Close(ZyModalValue::Ok); });
    user.Click(ZyFindControl(section, "Parameter"));
    EXPECT_EQ(list.GetSelectedText(), "Gain");
    EXPECT_EQ(ReadValue(section, "MaxValue"), "+2.00 dB");

    ZyFindControl<ZyTracker>(section, "MaxValue").GetValue()->SetText("0.5");
    SendMIDI(frame, {0xB0, 1, 127});
    EXPECT_EQ(frame.effect->gain.GetValue(), 0.5);

    second.enabled.SetValue(0);
    user.Advance(50ms);
    EXPECT_EQ(list.GetItem(1).check, ZyCheckBoxState::Off);
}

GUI_TEST(EditorMIDI, DynamicParametersAreShownMovedAndStoredButNotCountedForTheHost)
{
    User user;
    Frame frame;
    const int count = frame.plugin->GetParameterCount();
    const auto make = [](const char* name) {
        return std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = name}, ZyFloatRange{});
    };
    const auto low = make("Low"), high = make("High");
    frame.effect->SetDynamicParameters({high});
    ZyController& controller = frame.plugin->GetMIDIControllers().GetController(0);
    frame.plugin->GetMIDIControllers().controllersEnabled = true;
    controller.enabled.SetValue(1);
    controller.parameter.Bind(frame.plugin->GetParameterList(), count);

    frame.effect->SetDynamicParameters({low});
    SendMIDI(frame, {0xB0, 1, 127});
    frame.effect->SetDynamicParameters({low, high});
    SendMIDI(frame, {0xB0, 1, 127});
    const auto project = frame.plugin->StoreState();
    high->SetValue(0);
    frame.plugin->LoadState(project);
    user.Advance(50ms);
    EXPECT_EQ(ReadValue(*frame.window, "Low"), "0.0000");
    EXPECT_EQ(ReadValue(*frame.window, "High"), "1.0000");
    EXPECT_EQ(controller.parameter.GetIndex(), count + 1);
    EXPECT_EQ(frame.plugin->GetParameterCount(), count);
}

GUI_TEST(EditorFrame, TheHostHearsWhatAnActionHasChanged)
{
    User user;
    Frame frame;
    TestEffect& effect = *frame.effect;
    std::function<void()> act;
    frame.effect->SetDynamicParameters(
        {std::make_shared<ZyParameterAction>(ZyParameterInfo{.name = "Act"}, [&act] { act(); })});
    user.Advance(50ms);
    const auto click = [&](std::function<void()> action) {
        act = std::move(action);
        frame.automation.clear();
        frame.stateChanges = 0;
        user.Click(ZyFindControl(ZyFindControl<ZyPluginParameters>(*frame.window, "MainPluginParameters"), "Button4"));
    };
    click([&effect] {
        effect.gain.SetValue(0.5);
        effect.voices.SetValue(effect.voices.GetValue());
    });
    EXPECT_EQ(frame.automation, (std::map<int, double>{{0, 0.25}}));
    click([&effect] { effect.hidden.SetValue(1); });
    EXPECT_TRUE(frame.automation.empty());
    EXPECT_GT(frame.stateChanges, 0) << "The host would not offer to save the project.";
    click([] {});
    EXPECT_EQ(frame.stateChanges, 0);
}
