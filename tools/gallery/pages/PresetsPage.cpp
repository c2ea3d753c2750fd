// A text with presets: the bar in a caption, the buttons with the menu, and the submission.

#include "gallery/PageParts.h"
#include "gui/edits/ZyEdit.h"
#include "presets/editor/ZyPresetBar.h"
#include "presets/editor/ZySendPreset.h"

namespace
{
// The order of the members matters: the text comes first, as the manager's functions use it, and
// the bar comes after the manager that it is built with. The constructor's body then only arranges
// them.
class TextWithPresets final : public ZyPanel
{
public:
    explicit TextWithPresets(const ZyGalleryLog& log) : ZyPanel("Text")
    {
        SetCaption("A text with presets");
        SetMinimalClientSize({420, 0});
        m_presetBar.AddRandomButton();
        m_presetBar.AddToCaption();
        // The text is read when the notification comes, not when the handler is connected, so the
        // line shows what the edit holds by then.
        m_presets.OnNotify.Connect(*this, [this, log] { log("loaded " + m_text.GetText()); });

        ZyBeginRow(*this);
        // The edit is already a child of the panel through its member initializer, so here it only
        // needs a place in the row.
        GetLastLayout()->AddControl(m_text);
        ZyBeginRow(*this);
        m_presetBar.AddButtons(*GetLastLayout());
        ZyAddToLayout<ZyButton>(*this, "Submit", "Submit preset").OnClick.Connect(*this, [this] {
            ZySendPreset(m_presets, *this);
        });
    }

private:
    ZyEdit& m_text = AddChild<ZyEdit>("text", "Some words");
    // A preset holds nothing but the text of the edit. Both functions capture this, so they are
    // valid only as long as the panel stays where it is.
    ZyPresetManager m_presets{{.type = "ZyGallery",
                               .store = [this](ZyXMLItem& preset) { preset.SetText(m_text.GetText()); },
                               .load = [this](const ZyXMLItem& preset) { m_text.SetText(preset.GetText()); }}};
    ZyPresetBar m_presetBar{*this, m_presets};
};
} // namespace

void FillPresetsPage(ZyControl& page, const ZyGalleryLog& log)
{
    ZyBeginRow(page);
    ZyAddToLayout<TextWithPresets>(page, log);
}
