#pragma once

#include "gui/base/ZyControl.h"

#include <deque>
#include <stdexcept>

/// The control of that name and kind inside another one, the outermost first. Throws when there is none.
template <typename T = ZyControl>
T& FindControl(const ZyControl& root, const ZyString& name)
{
    for (std::deque<const ZyControl*> parents{&root}; !parents.empty(); parents.pop_front())
        for (const auto& child : parents.front()->GetChildren())
        {
            if (auto* found = dynamic_cast<T*>(child.get()); found && child->GetName() == name)
                return *found;
            parents.push_back(child.get());
        }
    throw std::runtime_error("There is no control \"" + name.ToUTF8() + "\".");
}
