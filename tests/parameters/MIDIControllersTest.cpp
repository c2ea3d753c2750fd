/*
 * Drives a bank of MIDI controllers and note controllers inside a small plugin with two
 * parameters, to pin down how messages become parameter values and how bindings survive storing. A
 * message passes the bank's switch, then the controller's channel and source, is mapped through a
 * window and lands on the bound parameter. A binding is an index while its parameter exists and is
 * found again by name after loading or when the temporary parameters change. Several tests load
 * into a second plugin, whose earlier settings must then give way. The last test covers name
 * matching alone.
 */
#include "parameters/ZyMIDIControllers.h"

#include "io/ZyXMLItem.h"
#include "parameters/ZyParameterList.h"

#include <gtest/gtest.h>

#include <cmath>

namespace
{
// The controllers work on the parameter list they are given, so the list is declared before them:
// it is built first and destroyed after them.
struct Plugin
{
    Plugin()
    {
        // The controllers register before Gain and Mix, yet AssignNumbers still gives those two
        // the indices 0 and 1 and lets the controllers begin at 2.
        controllers.AddToParameters();
        parameters.Add(gain);
        parameters.Add(mix);
        parameters.AssignNumbers(true);
    }

    ZyParameterFloat gain{{.name = "Gain", .qualifier = "Band 2"}, {}};
    ZyParameterFloat mix{{.name = "Mix"}, {}};
    ZyParameterList parameters;
    ZyMIDIControllers controllers{parameters};
};

// Joins what controller 3 and note controller 3 store into one list, so that two plugins can be
// compared by all their stored attributes at once.
std::vector<ZyAttribute> ListSettings(Plugin& plugin)
{
    ZyXMLItem controller, noteController;
    plugin.controllers.GetController(3).Store(controller);
    plugin.controllers.GetNoteController(3).Store(noteController);
    std::vector<ZyAttribute> list = controller.GetAttributes();
    list.insert(list.end(), noteController.GetAttributes().begin(), noteController.GetAttributes().end());
    return list;
}
} // namespace

TEST(Controller, RangeModesFormTheWindow)
{
    // UpAndDown centres the range on the value and narrows it evenly at an edge: 0.1 with range 1
    // leaves 0 to 0.2. FullRange keeps its width and shifts instead: 0.9 with range 0.4 gives 0.6
    // to 1. UpOnly and DownOnly start at the value and stop at 1 or 0. Interval runs from value to
    // maxValue, and an unknown mode stays at the value.
    const struct
    {
        ZyRangeMode mode;
        double value, maxValue, range;
        // Where the inputs 0 and 1 must end up; atZero above atOne means that the parameter runs
        // backwards.
        double atZero, atOne;
    } cases[] = {
        {ZyRangeMode::UpAndDown, .1, 1, 1, 0, .2},        {ZyRangeMode::UpAndDown, .5, 1, .4, .3, .7},
        {ZyRangeMode::FullRange, .1, 1, .5, 0, .5},       {ZyRangeMode::FullRange, .9, 1, .4, .6, 1},
        {ZyRangeMode::UpOnly, .1, 1, .5, .1, .6},         {ZyRangeMode::UpOnly, .8, 1, .5, .8, 1},
        {ZyRangeMode::DownOnly, .3, 1, .5, .3, 0},        {ZyRangeMode::DownOnly, .8, 1, .5, .8, .3},
        {ZyRangeMode::Interval, .2, .8, .5, .2, .8},      {ZyRangeMode::Interval, .8, .2, .5, .8, .2},
        {static_cast<ZyRangeMode>(77), .4, 1, 1, .4, .4},
    };
    ZyController controller(1);
    for (const auto& [mode, value, maxValue, range, atZero, atOne] : cases)
    {
        controller.rangeMode = mode;
        controller.value.SetValue(value);
        controller.maxValue.SetValue(maxValue);
        controller.range.SetValue(range);
        // One controller serves all cases, so the inversion left on by the case before has to be
        // undone first.
        controller.invert.SetValue(false);
        EXPECT_NEAR(controller.MapValue(0), atZero, 1e-9) << static_cast<int>(mode);
        EXPECT_NEAR(controller.MapValue(1), atOne, 1e-9) << static_cast<int>(mode);
        controller.invert.SetValue(true);
        EXPECT_NEAR(controller.MapValue(0), atOne, 1e-9) << static_cast<int>(mode);
    }
}

TEST(MIDIControllers, AreHostParametersBehindTheOthers)
{
    Plugin plugin;
    // 32 controllers with five parameters each make 160, and 32 note controllers with three each
    // make 96.
    ASSERT_EQ(plugin.parameters.GetCount(), 2 + 160 + 96);
    EXPECT_EQ(plugin.parameters.GetID(0), "Band 2 - Gain");
    EXPECT_EQ(plugin.parameters.GetID(2), "MIDI controllers - Controller 1 Enabled");
    EXPECT_EQ(plugin.parameters.GetName(6), "Controller 1 Invert");
    EXPECT_EQ(plugin.parameters.GetID(162), "MIDI note controllers - Note controller 1 Enabled");
    EXPECT_EQ(plugin.parameters.GetID(257), "MIDI note controllers - Note controller 32 MaxValue");
    // 258 is one past the last index and gives an empty ID instead of a failure.
    EXPECT_EQ(plugin.parameters.GetID(258), "");
    // Writing through the list reaches the controller's own field. The names count from 1, but
    // GetController counts from 0.
    plugin.parameters.SetValue(2, 1);
    EXPECT_TRUE(plugin.controllers.GetController(0).enabled.IsOn());
}

TEST(MIDIControllers, MoveTheirParameter)
{
    Plugin plugin;
    ZyController& controller = plugin.controllers.GetController(3);
    controller.enabled.SetValue(true);
    controller.channel = 5;
    controller.controller = 7;
    // The bank is still switched off for this message, and the next one meets a controller without
    // a parameter; neither may touch Gain or Mix.
    plugin.controllers.ApplyController(5, 7, 1);
    plugin.controllers.controllersEnabled = true;
    plugin.controllers.ApplyController(5, 7, 1);
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(plugin.parameters.GetValue(i), 0) << "not yet assigned";

    // Index 1 is Mix. The next two messages miss by channel and by controller number and leave it
    // at 0; the third matches both and passes 0.5 on unchanged.
    controller.parameter.Bind(plugin.parameters, 1);
    plugin.controllers.ApplyController(4, 7, .5);
    plugin.controllers.ApplyController(5, 8, .5);
    EXPECT_EQ(plugin.mix.GetValue(), 0);
    plugin.controllers.ApplyController(5, 7, .5);
    EXPECT_EQ(plugin.mix.GetValue(), .5);

    // The velocity of a note can be a source in place of a controller number. Releases don't
    // count, so the 0.75 below must leave Mix at 0.25.
    controller.controller = ZyController::noteOnVelocity;
    plugin.controllers.ApplyNote(5, 60, .25, true, false);
    plugin.controllers.ApplyNote(5, 60, .75, false, false);
    EXPECT_EQ(plugin.mix.GetValue(), .25);
}

TEST(MIDIControllers, NotesSetPitchesAndSwitches)
{
    Plugin plugin;
    plugin.controllers.noteControllersEnabled = true;
    ZyNoteController& controller = plugin.controllers.GetNoteController(0);
    controller.enabled.SetValue(true);
    controller.parameter.Bind(plugin.parameters, 0);
    const auto play = [&](int note, bool on) {
        plugin.controllers.ApplyNote(1, note, 1, on, false);
        return plugin.gain.GetValue();
    };
    // Positions cover the three decades from 20 to 20000 Hz logarithmically, so 440 Hz lies at
    // log10(22) / 3, about 0.4475.
    const auto getPosition = [](double frequency) { return std::log10(frequency / 20) / 3; };

    EXPECT_NEAR(play(69, true), getPosition(440), 1e-9);
    // A full bend raises the held note by one semitone at once, without a new note.
    plugin.controllers.ApplyPitchBend(1, 1);
    EXPECT_NEAR(plugin.gain.GetValue(), getPosition(440 * std::exp2(1 / 12.0)), 1e-9);
    play(69, false);
    // With the key released the bend no longer moves the parameter, but it is still taken in: the
    // next note sounds at an unbent 440 Hz.
    plugin.controllers.ApplyPitchBend(1, 0);
    EXPECT_NEAR(plugin.gain.GetValue(), getPosition(440 * std::exp2(1 / 12.0)), 1e-9) << "no note is held";
    // Linear measures plain distance in hertz: (440 - 20) / (20000 - 20), about 0.021.
    controller.mode = ZyNoteControllerMode::Linear;
    EXPECT_NEAR(play(69, true), 420 / 19980.0, 1e-9);

    // Note 24 works here although the Switch mode below answers to 48, two octaves higher.
    // Releasing 25, a different note, changes nothing; releasing 24 turns the parameter off.
    controller.mode = ZyNoteControllerMode::OnOffAllOctaves;
    EXPECT_EQ(play(24, true), 1);
    EXPECT_EQ(play(25, false), 1);
    EXPECT_EQ(play(24, false), 0);
    // Without all octaves 60 is ignored. Each press of 48 flips the parameter and its release does
    // nothing, hence 1, 1 and then 0.
    controller.mode = ZyNoteControllerMode::Switch;
    EXPECT_EQ(play(60, true), 0);
    EXPECT_EQ(play(48, true), 1);
    EXPECT_EQ(play(48, false), 1);
    EXPECT_EQ(play(48, true), 0);
}

TEST(MIDIControllers, StoreWhatChangedAndFindTheirParameterAgain)
{
    Plugin plugin;
    ZyController& controller = plugin.controllers.GetController(5);
    controller.enabled.SetValue(true);
    controller.parameter.Bind(plugin.parameters, 1);
    // A third has no finite decimal form, which shows that twelve digits are written.
    controller.value.SetValue(1 / 3.0);
    controller.rangeMode = ZyRangeMode::DownOnly;
    ZyNoteController& noteController = plugin.controllers.GetNoteController(0);
    noteController.enabled.SetValue(true);
    noteController.mode = ZyNoteControllerMode::SwitchAllOctaves;
    ZyXMLItem item;
    plugin.controllers.Store(item);
    plugin.controllers.Store(item);
    ASSERT_EQ(item.FindSubItem("Controllers")->GetSubItems().size(), 1u) << "storing twice replaces";
    EXPECT_EQ(item.FindSubItem("Controllers")->GetSubItems()[0]->GetAttribute("Value"), "0.333333333333");

    Plugin other;
    // Controller 9 is not in the stored item, so loading has to reset it rather than leave it
    // enabled.
    other.controllers.GetController(9).enabled.SetValue(true);
    other.controllers.Load(item);
    EXPECT_EQ(other.controllers.GetController(5).parameter.GetIndex(), 1);
    EXPECT_EQ(other.controllers.GetController(5).rangeMode, ZyRangeMode::DownOnly);
    EXPECT_EQ(other.controllers.GetController(5).maxValue.GetValue(), 1);
    EXPECT_EQ(other.controllers.GetNoteController(0).mode, ZyNoteControllerMode::SwitchAllOctaves);
    EXPECT_FALSE(other.controllers.GetController(9).enabled.IsOn());

    // This edits the stored item in place, so the next Load sees it. Without the exact name the
    // looser ParameterName is matched, and the binding then takes over the current ID of what it
    // found.
    ZyXMLItem& older = *item.FindSubItem("Controllers")->GetSubItems()[0];
    older.RemoveAttribute("ExactParameterName");
    older.SetAttribute("ParameterName", "Gain (Band 2)");
    other.controllers.Load(item);
    EXPECT_EQ(other.controllers.GetController(5).parameter.GetIndex(), 0);
    EXPECT_EQ(other.controllers.GetController(5).parameter.GetName(), "Band 2 - Gain") << "what it is called now";

    // A name that matches nothing unassigns the binding but is kept, so that the parameter can
    // still be found later.
    older.SetAttribute("ParameterName", "Quux");
    other.controllers.Load(item);
    EXPECT_EQ(other.controllers.GetController(5).parameter.GetIndex(), ZyParameterBinding::unassigned);
    EXPECT_EQ(other.controllers.GetController(5).parameter.GetName(), "Quux") << "it may come back";
}

TEST(MIDIControllers, ThoseThatAreNotTickedComeBackToo)
{
    // Each change is made alone on a controller that stays disabled, and has to be enough for that
    // controller to be stored.
    const std::pair<const char*, void (*)(Plugin&)> changes[] = {
        {"channel", [](Plugin& plugin) { plugin.controllers.GetController(3).channel = 5; }},
        {"source", [](Plugin& plugin) { plugin.controllers.GetController(3).controller = 7; }},
        {"range mode", [](Plugin& plugin) { plugin.controllers.GetController(3).rangeMode = ZyRangeMode::UpOnly; }},
        {"parameter", [](Plugin& plugin) { plugin.controllers.GetController(3).parameter.Bind(plugin.parameters, 1); }},
        {"value", [](Plugin& plugin) { plugin.controllers.GetController(3).maxValue.SetValue(0.5); }},
        {"note", [](Plugin& plugin) { plugin.controllers.GetNoteController(3).note = 60; }},
        {"mode", [](Plugin& plugin) { plugin.controllers.GetNoteController(3).mode = ZyNoteControllerMode::OnOff; }},
        {"note's parameter",
         [](Plugin& plugin) { plugin.controllers.GetNoteController(3).parameter.Bind(plugin.parameters, 0); }},
    };
    // Shared by all cases on purpose: a setting that Load failed to reset would show up in the
    // comparison of the next case.
    Plugin other;
    for (const auto& [what, change] : changes)
    {
        Plugin plugin;
        change(plugin);
        ZyXMLItem item;
        plugin.controllers.Store(item);
        other.controllers.Load(item);
        EXPECT_EQ(ListSettings(other), ListSettings(plugin)) << what;
    }
}

TEST(MIDIControllers, NoneMovesAnotherParameterInPlaceOfAMissingOne)
{
    // These names end in "Mix", so a loose match could settle on the plugin's own Mix. The long
    // one checks that length does not open that way either.
    const ZyString longName = "Echo of /home/" + std::u16string(1000, u'u') + " Mix";
    const std::pair<ZyString, bool> cases[] = {{"Echo Mix", false}, {"Echo Mix", true}, {longName, true}};
    for (const auto& [name, isThereWhenStored] : cases)
    {
        SCOPED_TRACE(name.ToUTF8().substr(0, 10) + (isThereWhenStored ? " is there" : ""));
        const auto echo = std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = name}, ZyFloatRange{});
        Plugin plugin;
        ZyParameterBinding& binding = plugin.controllers.GetController(0).parameter;
        plugin.parameters.SetTemporary({echo});
        // GetCount leaves out the temporary parameters, so it is also the index of the first of
        // them.
        binding.Bind(plugin.parameters, plugin.parameters.GetCount());
        if (!isThereWhenStored)
            plugin.parameters.SetTemporary({});
        // Where the echo was taken away before storing, the binding has just its remembered name
        // left to store.
        plugin.controllers.FollowTemporaryParameters();
        ZyXMLItem item;
        plugin.controllers.Store(item);

        Plugin other;
        other.controllers.Load(item);
        const ZyParameterBinding& loaded = other.controllers.GetController(0).parameter;
        EXPECT_EQ(loaded.GetIndex(), ZyParameterBinding::unassigned);
        // Once the echo is back, following has to find it at the first temporary index.
        other.parameters.SetTemporary({echo});
        other.controllers.FollowTemporaryParameters();
        EXPECT_EQ(loaded.GetIndex(), other.parameters.GetCount());
    }
}

TEST(MIDIControllers, TellParametersOfTheSameNameApart)
{
    // The qualifier differs from that of the others in case alone, so a comparison that ignores
    // case sees the same name four times.
    const auto makeTemporary = [] {
        return std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = "Gain", .qualifier = "band 2"},
                                                  ZyFloatRange{});
    };
    Plugin plugin, other;
    ZyParameterFloat namesakes[] = {ZyParameterFloat({.name = "Gain", .qualifier = "Band 2"}, {}),
                                    ZyParameterFloat({.name = "Gain", .qualifier = "Band 2"}, {})};
    plugin.parameters.Add(namesakes[0]);
    other.parameters.Add(namesakes[1]);
    for (Plugin* const each : {&plugin, &other})
    {
        each->parameters.AssignNumbers(true);
        each->parameters.SetTemporary({makeTemporary(), makeTemporary()});
    }
    // Three parameters and 256 controller parameters make 259, so the two temporary ones have the
    // indices 259 and 260.
    const int last = plugin.parameters.GetCount() + 1;
    for (const int index : {0, 2, last - 1, last})
    {
        plugin.controllers.GetController(0).parameter.Bind(plugin.parameters, index);
        plugin.controllers.GetNoteController(0).parameter.Bind(plugin.parameters, index);
        // Following must not move a binding to a namesake while its own parameter is still there.
        plugin.controllers.FollowTemporaryParameters();
        EXPECT_EQ(plugin.controllers.GetController(0).parameter.GetIndex(), index);
        ZyXMLItem item;
        plugin.controllers.Store(item);
        other.controllers.Load(item);
        EXPECT_EQ(other.controllers.GetController(0).parameter.GetIndex(), index);
        EXPECT_EQ(other.controllers.GetNoteController(0).parameter.GetIndex(), index);
    }

    // The loop left the binding on the second temporary namesake. With one remaining it must
    // become unassigned and not slip to the first.
    other.parameters.SetTemporary({makeTemporary()});
    other.controllers.FollowTemporaryParameters();
    EXPECT_EQ(other.controllers.GetController(0).parameter.GetIndex(), ZyParameterBinding::unassigned);
}

TEST(MIDIControllers, LoadSourcesOutOfRangeAsTheirWindowShowsThem)
{
    ZyXMLItem item;
    ZyXMLItem& stored = item.GetOrAddSubItem("Controllers").AddSubItem("Controller0");
    // Values beyond the range go to its nearest end: channel 99 to 16, controller 999 to
    // noteOnVelocity and range mode 77 to Interval. For the note controller -3 becomes 0 and 128
    // becomes 127.
    stored.SetAttributes({{"Enabled", "1"}, {"Channel", "99"}, {"Controller", "999"}, {"FullRange", "77"}});
    ZyXMLItem& note = item.GetOrAddSubItem("NoteControllers").AddSubItem("NoteController0");
    note.SetAttributes({{"Channel", "-3"}, {"Note", "128"}});
    Plugin plugin;
    plugin.controllers.Load(item);
    const ZyController& controller = plugin.controllers.GetController(0);
    EXPECT_EQ(controller.rangeMode, ZyRangeMode::Interval);
    EXPECT_TRUE(controller.Hears(16, ZyController::noteOnVelocity));
    EXPECT_EQ(plugin.controllers.GetNoteController(0).channel, 0);
    EXPECT_EQ(plugin.controllers.GetNoteController(0).note, 127);
}

TEST(ParameterList, FindsParametersByOlderNames)
{
    ZyParameterFloat parameters[] = {
        ZyParameterFloat({.name = "Gain", .qualifier = "Band 1"}, {}),
        ZyParameterFloat({.name = "Gain", .qualifier = "Band 2"}, {}),
        ZyParameterFloat({.name = "Delay time", .qualifier = "Echo"}, {}),
        ZyParameterFloat({.name = "Shape", .qualifier = "Band 1 - Shape"}, {}),
    };
    ZyParameterList list;
    for (ZyParameterFloat& parameter : parameters)
        list.Add(parameter);
    list.AssignNumbers(false);
    // Case is ignored, a bare name takes the first that has it, and the qualifier may follow in
    // brackets. Words may also be in another order, as in "Time delay". Empty text and mere
    // punctuation match nothing.
    const std::pair<const char*, std::optional<int>> cases[] = {
        {"band 2 - gain", 1}, {"Gain", 0}, {"Gain (Band 2)", 1}, {"Band 1 Shape", 3}, {"Time delay", 2},
        {"Something", {}},    {"", {}},    {"((((", {}},         {"- ()) -", {}},
    };
    for (const auto& [name, index] : cases)
        EXPECT_EQ(list.Match(name), index) << name;
    // The same words matched above; the padding makes the text longer than longestID, and it is
    // refused for that.
    EXPECT_EQ(list.Match("Time delay" + std::u16string(ZyParameterList::longestID, u' ')), std::nullopt)
        << "nobody waits for that";
}
