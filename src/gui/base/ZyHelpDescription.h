#pragma once

#include "core/text/ZyString.h"

#include <initializer_list>
#include <vector>

/// What a control tells about itself, for the help window and the manual. All but the name is markup.
///
/// Several controls may fill one in turn: the last texts stand, and the lines add up. A control with built-in help:
///
///     void ZySplitter::GetHelpText(ZyHelpDescription& help) const
///     {
///         ZyControl::GetHelpText(help);
///         help.SetControl("Splitter", "Splitter is typically used to ...");
///         help.AddItems({"<control>Drag a separator</control> to resize a row or column."});
///     }
struct ZyHelpDescription
{
    ZyString info;               ///< The help text of this very control.
    ZyString controlName;        ///< Its kind, such as "Tracker".
    ZyString control;            ///< What that kind is for.
    std::vector<ZyString> items; ///< One line for each gesture or key.

    /// Both translate what they are given.
    void SetControl(const ZyString& name, const ZyString& description);
    void AddItems(std::initializer_list<ZyString> lines);
};
