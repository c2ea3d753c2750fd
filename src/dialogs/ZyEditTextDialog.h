#pragma once

#include "core/text/ZyCharFilter.h"
#include "dialogs/ZyDialogWindow.h"
#include "gui/base/ZyContentData.h"

class ZyEdit;

struct ZyOnStringParams : ZyEventParams
{
    ZyString text;
};

/// What a ZyEditTextDialog asks, and how: {.info = "Enter a name", .text = oldName}.
struct ZyTextPrompt
{
    ZyContentData info{};
    ZyString text{};    ///< What the edit begins with; a single line is selected, so that typing replaces it.
    ZyString caption{}; ///< Without one the window has no title bar, and is dragged by any free place.
    ZyCharFilter filter = ZyCharFilter::AllFilter;
    bool hasCancel = true;
    bool isPassword = false;
    bool isMultiLine = false;
};

/// Asks the user for one text, which it doesn't check: an empty one is an answer, too.
class ZyEditTextDialog final : public ZyDialogWindow
{
public:
    explicit ZyEditTextDialog(const ZyTextPrompt& prompt);

    /// Returns when the user has answered; nothing unless with OK. The owner may be null.
    static std::optional<ZyString> AskForText(const ZyTextPrompt& prompt, ZyControl* owner);

    ZyEdit& GetEditor() const { return m_editor; }

    /// Fired when the dialog was closed with OK.
    ZyEvent<ZyOnStringParams> OnString;

private:
    ZyControl& AddInfo(const ZyContentData& content);
    void LayOutSingleLine(ZyControl* info);
    void LayOutMultiLine(ZyControl* info);

    ZyEdit& m_editor;
};
