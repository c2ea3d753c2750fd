#pragma once

#include "gui/base/ZyControl.h"

/// An effect's own part of its editor. It paints nothing itself.
class ZyEffectView : public ZyControl
{
public:
    explicit ZyEffectView(ZyString name) : ZyControl(std::move(name))
    {
        SetControlType(ZyControlType::Empty);
        SetTabStop(false);
    }

    /// Shows what has changed in the effect. Called just before the editor opens, when no other window may open yet,
    /// and twenty times a second until it closes.
    virtual void ProcessUpdate() = 0;
    /// Another number than before tells that the user has edited what other instances store.
    virtual unsigned GetSharedEditCount() const { return 0; }
    /// How much of its height it can do without where the screen is too low. Only then the editor scrolls.
    virtual int GetSpareHeight() const { return 0; }
};
