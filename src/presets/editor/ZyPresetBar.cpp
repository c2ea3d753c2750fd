/*
 * Puts preset buttons into a control's caption or one of its layouts and carries out what they do.
 * A click opens the window or the menu, loads a random preset, steps or randomizes, and this work
 * runs inside Try, which shows a ZyException as an error of the owner. Where the manager reports
 * no success, Check makes such an exception of it. The window is modeless and belongs to the bar,
 * which keeps it until the next one takes its place.
 */
#include "presets/editor/ZyPresetBar.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/controls/ZyButton.h"
#include "presets/editor/ZyPresetWindow.h"
#include "presets/editor/ZyShowPresetMenu.h"

namespace
{
struct Arrow
{
    const char* name;
    ZyStdIcon icon;
    int step;
    const char* help;
};
// The click handlers keep references to these entries, so the table needs static storage.
constexpr Arrow arrows[]{
    {"presetprevious", ZyStdIcon::Left, -1, "<name><img icon=left> button</name> loads previous preset."},
    {"presetnext", ZyStdIcon::Right, 1, "<name><img icon=right> button</name> loads next preset."},
};

// Returns silently on success and throws otherwise. What opening the list throws comes first; the
// complaint is left for a list that opens without trouble.
void Check(bool hasLoaded, const ZyPresetManager& manager, const char* complaint = "There are no presets yet.")
{
    if (hasLoaded)
        return;
    manager.GetList().Open(); // Tells when there is one that can't be read.
    throw ZyException(ZyTranslate(complaint));
}

ZyContentData GetLabel() { return ZyContentData(ZyTranslate("Presets")).SetImage(ZyStdIcon::Process); }
} // namespace

ZyPresetBar::ZyPresetBar(ZyControl& owner, ZyPresetManager& manager, ZyPresetPicture picture)
    : m_owner(owner), m_manager(manager), m_picture(std::move(picture))
{}

// Defined here, where ZyPresetWindow is complete, since m_window has to delete one.
ZyPresetBar::~ZyPresetBar() = default;

ZyCaptionButton& ZyPresetBar::AddToCaption(Opens opens)
{
    ZyCaptionButton& presets = AddPresetsButton(GetLabel(), opens);
    // Only the right arrow, with its step of 1, is set apart; the left one has -1.
    for (const Arrow& arrow : arrows)
        AddCaptionButton(arrow.name, arrow.icon, arrow.help, [this, &arrow] {
            Step(arrow.step);
        }).SetSeparated(arrow.step > 0);
    return presets;
}

ZyCaptionButton& ZyPresetBar::AddIconToCaption(Opens opens)
{
    ZyCaptionButton& presets = AddPresetsButton(ZyStdIcon::Process, opens);
    presets.SetSeparated(true);
    return presets;
}

ZyCaptionButton& ZyPresetBar::AddRandomButton()
{
    ZyCaptionButton& random = AddCaptionButton(
        "Random", ZyTranslate("Random"), "<name>Random button</name> generates random settings using existing presets.",
        [this] { Randomize(); });
    random.SetSeparated(true);
    return random;
}

ZyButton& ZyPresetBar::AddButtons(ZyLayout& layout, Opens opens)
{
    ZyButton& presets = AddButton(layout, "presetbutton", GetLabel(), [this, opens] { Open(opens); });
    for (const Arrow& arrow : arrows)
    {
        ZyButton& button = AddButton(layout, arrow.name, arrow.icon, [this, &arrow] { Step(arrow.step); });
        // The arrows take no share of the spare width, which leaves it to the first button.
        button.GetPlacement().ratio.x = 0;
        button.SetHelp(ZyTranslate(arrow.help));
    }
    return presets;
}

ZyCaptionButton& ZyPresetBar::AddPresetsButton(ZyContentData content, Opens opens)
{
    return AddCaptionButton("presetbutton", std::move(content),
                            "<name>Presets button</name> displays a window where you can load and manage available "
                            "presets. Hold <control>Ctrl</control> to load a random preset instead.",
                            [this, opens] { Open(opens); });
}

ZyCaptionButton& ZyPresetBar::AddCaptionButton(ZyString name, ZyContentData content, const ZyString& help,
                                               std::function<void()> action)
{
    ZyCaptionButton& button =
        m_owner.AddContent(std::make_unique<ZyCaptionButton>(std::move(name), std::move(content)));
    button.SetHelp(ZyTranslate(help));
    button.OnItem.Connect(*this, std::move(action));
    return button;
}

ZyButton& ZyPresetBar::AddButton(ZyLayout& layout, ZyString name, ZyContentData content, std::function<void()> action)
{
    auto& button = m_owner.AddChild<ZyButton>(std::move(name), std::move(content));
    button.SetFocusedByClick(false); // As in captions. An Enter too many after a message would load the next preset.
    button.OnClick.Connect(*this, std::move(action));
    layout.AddControl(button);
    return button;
}

// Ctrl is looked at when the click arrives, and only where the button opens the window; with
// Opens::Menu it changes nothing.
void ZyPresetBar::Open(Opens opens)
{
    if (opens == Opens::Menu)
        OpenMenu();
    else if (m_owner.GetHeldKeys().HasControl())
        Try([this] { Check(m_manager.LoadRandomPreset(), m_manager); });
    else
        OpenWindow();
}

void ZyPresetBar::OpenWindow()
{
    Try([this] {
        if (m_window)
            m_window->Close(); // That ends its dialogs, and stores the place for the new one.
        // The new window is constructed before the assignment destroys the old one, so both exist
        // for a moment.
        m_window = std::make_unique<ZyPresetWindow>(m_manager, m_picture);
        m_window->ShowModeless(&m_owner);
    });
}

void ZyPresetBar::OpenMenu()
{
    Try([this] {
        // True means that the user wants the window instead. OpenWindow has a Try of its own,
        // which deals with its failures before this one could.
        if (ZyShowPresetMenu(m_manager, m_picture, m_owner))
            OpenWindow();
    });
}

void ZyPresetBar::Step(int step)
{
    Try([this, step] { Check(m_manager.StepPreset(step), m_manager); });
}

void ZyPresetBar::Randomize()
{
    Try([this] {
        // This call gives a number, of which 0 brings the complaint.
        Check(m_manager.RandomizeWithPresets() > 0, m_manager,
              "Random settings are mixed from presets, and there are less than two.");
    });
}

// Only a ZyException ends here; others pass on to the caller. The hold covers the error message as
// well, because the owner is still needed after the action has ended.
void ZyPresetBar::Try(const std::function<void()>& action)
{
    const ZyControlHold hold(m_owner); // And with it this bar.
    try
    {
        action();
    }
    catch (const ZyException& failure)
    {
        m_owner.ShowError(failure.GetMessage());
    }
}
