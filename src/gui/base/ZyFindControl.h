#pragma once

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyControl.h"

#include <deque>

/// The control of that name and kind inside another one, the outermost first. Throws when there is none.
template <typename T = ZyControl>
T& ZyFindControl(const ZyControl& root, const ZyString& name)
{
    for (std::deque<const ZyControl*> parents{&root}; !parents.empty(); parents.pop_front())
        for (const auto& child : parents.front()->GetChildren())
        {
            if (auto* found = dynamic_cast<T*>(child.get()); found && child->GetName() == name)
                return *found;
            parents.push_back(child.get());
        }
    throw ZyException(ZyFormat(ZyTranslate("There is no control \"{0}\"."), name));
}
