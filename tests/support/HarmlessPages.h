#pragma once

#include <array>

/// The pages of the gallery on which a user may do anything at all.
inline constexpr std::array harmlessPages{"Windows", "RichText", "Graphs",  "Buttons", "Displays", "Scrolling",
                                          "Lists",   "Menus",    "Example", "Layouts", "Form",     "Types",
                                          "Icons",   "States",   "Edits",   "Values",  "Messages"};

/// The others lead to presets, files or the network: there a random click could do real harm outside of a sandbox.
inline constexpr std::array pagesThatReachFiles{"Envelope", "Generator", "Presets", "Style",
                                                "Colors",   "Files",     "Editors", "Dialogs"};
