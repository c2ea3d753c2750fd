#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "gui/base/ZyContentData.h"

#include <vector>

/// The small window that tells or asks something: a picture, a message that wraps, and a row of buttons.
///
/// The three ready-made boxes return when the user has answered. They block the owner's window, which may be null, and
/// never the host. An empty caption stands for "Information", "Error" or "Question".
class ZyMessageDialogWindow final : public ZyDialogWindow
{
public:
    struct Answer
    {
        ZyContentData content;
        ZyModalValue result;
    };

    /// The button of the default answer has the focus, and Enter presses it.
    ZyMessageDialogWindow(ZyString caption, ZyContentData message, ZyContentData picture,
                          const std::vector<Answer>& answers, ZyModalValue defaultAnswer);

    static void ShowInformation(const ZyContentData& message, ZyControl* owner, const ZyString& caption = {});
    static void ShowError(const ZyContentData& message, ZyControl* owner, const ZyString& caption = {});
    /// True only for Yes. Escape doesn't answer. What can't be undone takes more than Enter, so Yes is the default only
    /// where it does no harm. The picture may be that of what the question is about.
    static bool ShowQuestion(const ZyContentData& message, ZyControl* owner,
                             ZyModalValue defaultAnswer = ZyModalValue::No, const ZyString& caption = {},
                             const ZyContentData& picture = ZyStdBitmap::Question);

    /// Lets the rooms below show their errors, and ask before a window closes. Call it on the GUI thread before the
    /// first window opens; more calls do no harm.
    static void InstallServices();

private:
    void AddMessage(ZyContentData message);
};
