#include "soak/ZyRoutes.h"

using enum ZyKeyCode;

namespace
{
constexpr const char *menu = ZyScreen::popup, *untitled = ZyScreen::untitled;

ZyStep Click(int x, int y, const char* opens = "") { return {.x = x, .y = y, .button = 1, .opens = opens}; }
ZyStep RightClick(int x, int y, const char* opens) { return {.x = x, .y = y, .button = 3, .opens = opens}; }
ZyStep Press(std::vector<ZyKeyCode> keys, const char* opens) { return {.keys = std::move(keys), .opens = opens}; }

std::vector<ZyRoute> MakeRoutes()
{
    const ZyStep mainMenu = Click(-65, 14, menu), presets = Click(-300, 14, "Presets");
    const ZyStep settings = Press({Return}, "Settings"), midi = Press({Down, Return}, "MIDI settings");
    const ZyStep style = Press({Down, Down, Return}, "Style configuration");
    const ZyStep color = Click(120, 158, "Select a color"), exporting = Click(305, -45, "Export preset directory");
    const ZyStep value{.x = 110, .y = 54, .button = 1, .clicks = 2, .opens = untitled};
    const ZyStep enableMIDI = Click(-65, 44), firstController = Click(25, 73);
    return {
        {"the tabs and the help",
         {Click(320, 78), Click(410, 78), Click(500, 78), Click(230, 78), Click(-15, 14, "Information")}},
        {"the channel modes", {Click(-116, 14, menu)}},
        {"an edit's menu", {RightClick(120, 132, menu)}},
        {"the on-screen keyboard", {value, Click(-27, 62, ZyScreen::popup)}},
        {"the surround settings", {mainMenu, settings, Click(300, 570, "Surround settings")}},
        {"the progress of an exchange", {mainMenu, settings, Click(-60, 77, "Wait please...")}},
        {"the parameters of a controller",
         {mainMenu, midi, enableMIDI, firstController, Click(470, 72, "Select parameter")}},
        {"a value's menu", {mainMenu, midi, enableMIDI, firstController, Click(800, 123, menu)}},
        {"the controllers' presets", {mainMenu, midi, Click(-140, 14, "Presets")}},
        {"a color of the style", {mainMenu, style, Click(210, -87, "Select a color")}},
        {"the presets of the style's colors", {mainMenu, style, Click(-120, -120, "Presets")}},
        {"a question", {mainMenu, Press({Down, Down, Down, Down, Return}, "Question")}},
        {"a notice", {mainMenu, Press({Down, Down, Down, Return}, "Information")}},
        {"the note to the maker", {mainMenu, Press({End, Up, Return}, "Enter your note")}},
        {"an error", {Click(-20, -17, "Error")}},
        {"the colors' presets", {color, Click(-140, 14, "Presets")}},
        {"a new preset's name", {presets, Click(-220, -45, untitled)}},
        {"the drives", {presets, exporting, Click(390, -119, menu)}},
        {"a new folder's name", {presets, exporting, Click(220, -119), Click(80, -98, untitled)}},
        {"the import", {presets, Click(395, -45, "Import preset directory")}},
        {"the look's presets", {Click(60, 106, menu), Press({End, Up, Return}, "Presets")}},
    };
}
} // namespace

const std::vector<ZyRoute>& ZyGetRoutes()
{
    static const std::vector<ZyRoute> routes = MakeRoutes();
    return routes;
}
