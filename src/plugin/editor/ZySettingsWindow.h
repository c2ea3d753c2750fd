#pragma once

#include "gui/base/windows/ZyWindow.h"

class ZyAudioPlugin;
class ZyCheckBox;

/// General settings, channel mode and automation protection. Each click takes effect, and is stored, at once.
class ZySettingsWindow final : public ZyWindow
{
public:
    explicit ZySettingsWindow(ZyAudioPlugin& plugin);

private:
    bool CanNarrow() const override { return true; } // Long explanations go on in a second line.
    void AddGeneralSettings(ZyControl& panel);
    void ExchangeNow();
    void AddChannelModes(ZyControl& panel);
    void AddProtectionLevels(ZyControl& panel);
    /// `store` may throw; the box then goes back, and the user is told.
    void OnToggle(ZyCheckBox& box, bool isOn, std::function<void(bool)> store, const ZyString& notice = {});

    ZyAudioPlugin& m_plugin;
};

/// Which of the eight channels the mode Surround gives to the effect.
class ZySurroundSettingsWindow final : public ZyWindow
{
public:
    explicit ZySurroundSettingsWindow(ZyAudioPlugin& plugin);
};
