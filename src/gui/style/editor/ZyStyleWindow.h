#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "presets/ZyPresetManager.h"

class ZyBaseStyle;
class ZyButtonRow;
class ZyPresetBar;

/// What the windows "Style configuration" share: the main colours with their presets, OK and Cancel.
///
/// Each change shows at once in all windows of the style. Closing in any way but OK takes all of them back. The style
/// must outlive the window; keeping its settings for the next start is up to the caller.
class ZyStyleWindow : public ZyDialogWindow
{
public:
    ~ZyStyleWindow() override;

    /// Whether the style was changed, even if that has been taken back.
    bool IsChanged() const { return m_isChanged; }

    /// As large as it needs to be, so that it shrinks with the style again.
    ZyVector2DT<bool> GetAdaptSize() const override { return {false, false}; }

protected:
    explicit ZyStyleWindow(ZyBaseStyle& style);

    /// A grid of the four colours in the parent, and the buttons of their presets in its caption.
    void AddMainColors(ZyControl& parent);
    static void AddOkAndCancel(ZyButtonRow& row);

    /// Runs what changes the style, and tells the user when it fails.
    void Change(const std::function<void()>& change);
    void NoteChange() { m_isChanged = true; }

    ZyBaseStyle& m_edited;

private:
    ZyPresetKind DescribePresets();
    void AddMainColor(ZyControl& parent, std::size_t index);
    void SetMainColor(std::size_t index, ZyColor color);

    const std::function<void()> m_restore; ///< Brings the style back to what it was when the window was made.
    ZyPresetManager m_presets;
    std::unique_ptr<ZyPresetBar> m_presetBar;
    bool m_isChanged = false;
};
