#pragma once

#include "gui/controls/ZyStatic.h"
#include "io/values/ZyValueRef.h"

/// A word that is a switch: bright while on, dim while off. A press flips it and posts OnNotify.
class ZyStaticSwitchButton final : public ZyStatic
{
public:
    ZyStaticSwitchButton(ZyString name, ZyContentData content, ZyValueRef<bool> isOn);

    bool IsSwitched() const { return m_isOn.Get(); }

protected:
    void Paint(ZyDrawer& drawer) override;
    bool OnPress(const ZyMouseEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::Link; }

private:
    ZyValueRef<bool> m_isOn;
};
