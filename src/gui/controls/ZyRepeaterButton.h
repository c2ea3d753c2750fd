#pragma once

#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyRepeatDelay.h"

/// Clicks when it is pressed, and then again and again, ever faster, until it is let go.
class ZyRepeaterButton final : public ZyButton
{
public:
    explicit ZyRepeaterButton(ZyString name = {}, ZyContentData content = ZyString())
        : ZyButton(std::move(name), std::move(content))
    {}

protected:
    void OnPushed() override;
    void OnLetGo(bool) override { StopTimer(); }
    void OnTimer() override;

private:
    ZyRepeatDelay m_delay;
};
