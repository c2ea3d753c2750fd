#include "gui/base/ZyControlHold.h"

#include "gui/base/ZyControl.h"
#include "platform/ZyErrorReport.h"
#include "platform/ZyGuiThread.h"

#include <algorithm>
#include <cassert>

namespace
{
std::vector<ZyControl*> heldControls; ///< Of all holds, the newest last.
std::vector<ZyControl*> deletedControls;
bool isDestructionPosted = false;
} // namespace

ZyControlHold::ZyControlHold(ZyControl* control)
{
    assert(ZyGuiThread::IsCurrent());
    heldControls.push_back(control);
}

/// Nothing dies here: whoever called the function with the hold may still go on with the control.
ZyControlHold::~ZyControlHold()
{
    heldControls.pop_back();
    const auto isStillInUse = [](const ZyControl* control) { return IsInUse(*control); };
    if (isDestructionPosted || std::ranges::all_of(deletedControls, isStillInUse))
        return;
    isDestructionPosted = true;
    if (!ZyGuiThread::Post(DestroyUnused))
        ZyGuiThread::AtEnd(DestroyUnused);
}

/// A control that has moved into a window that it opened leads round in a circle. There a walk at half the speed is met
/// again.
bool ZyControlHold::IsInUse(const ZyControl& control)
{
    for (const ZyControl* held : heldControls)
    {
        const ZyControl* slower = held;
        bool isSlowersTurn = false;
        for (const ZyControl* outer = held; outer; isSlowersTurn = !isSlowersTurn)
        {
            if (outer == &control)
                return true;
            outer = outer->GetParentOrOpener();
            if (isSlowersTurn)
                slower = slower->GetParentOrOpener();
            if (outer == slower)
                break;
        }
    }
    return false;
}

void ZyControlHold::DestroyLater(ZyControl& control) { deletedControls.push_back(&control); }

void ZyControlHold::DestroyUnused()
{
    isDestructionPosted = false;
    // A destructor may delete further controls, so the search starts anew each time.
    while (true)
    {
        const auto unused =
            std::ranges::find_if(deletedControls, [](ZyControl* control) { return !IsInUse(*control); });
        if (unused == deletedControls.end())
            return;
        ZyControl* control = *unused;
        deletedControls.erase(unused);
        delete control;
    }
}

/// Only a control that is not on the heap by itself can die while it is held.
void ZyControlHold::Forget(const ZyControl& control)
{
    if (std::ranges::find(heldControls, &control) == heldControls.end())
        return;
    std::ranges::replace(heldControls, &control, nullptr);
    ZyReportError("A control died during one of its own calls. A std::unique_ptr should own it.");
}
