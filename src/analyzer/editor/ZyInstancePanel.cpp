/*
 * Builds the controls for the look of the editor's own track and keeps them in step with it. The
 * colour and the check boxes read and write the look through bindings, while the name is copied in
 * both directions by Rename and FollowLook. m_look holds the look last shown, which tells
 * FollowLook what has changed. When height is short, FitHeight works out what the panel takes
 * without some check boxes, and SpareRow hides those that do not fit.
 */
#include "analyzer/editor/ZyInstancePanel.h"

#include "analyzer/editor/ZyLookControls.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyStatic.h"
#include "gui/edits/ZyEdit.h"

#include <algorithm>
#include <utility>

namespace
{
/// Not shown where there is no room for the whole of it.
class SpareRow final : public ZyLayoutSide
{
public:
    SpareRow() : ZyLayoutSide(Side::Top) {}

    // Decides anew at each arrangement, so a hidden row comes back when there is room. The row
    // must have its control by then.
    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override
    {
        ZyControl& control = *GetControls().front();
        const int height = control.GetMinimalSize().y;
        // All or nothing: a control 20 high gets 20 in an area of 20, but 0 in one of 19.
        SetExtent(control, ZyAxis::Y, height <= area.GetHeight() ? height : 0);
        return ZyLayoutSide::Arrange(owner, area);
    }
};
} // namespace

ZyInstancePanel::ZyInstancePanel(ZyQuorlithAudioEffectPlugin& analyzer)
    : ZyPanel("Visuals"), m_analyzer(analyzer), m_look(analyzer.GetTrack().GetLook())
{
    SetCaption(ZyTranslate("This instance"), ZyCaptionType::Normal);
    SetHelp(ZyTranslate("<name>This instance panel</name> contains visual properties of analyzer/sonogram for this "
                        "instance and these parameters are shared between instances. So for example when you set color "
                        "to red, this track will be red in all instances of the plugin."));
    m_presetBar.AddButtons(AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top));
    AddNameAndColor();
    AddCheckBox("ThickLine", "Thick line", &ZyTrackLook::thickLine,
                "<name>Thick line</name> controls if the analyzer line should be thick for this instance.");
    AddCheckBox("ShowArea", "Fill the graph", &ZyTrackLook::showArea,
                "<name>Fill the graph</name> controls if the area under the analyzer line should be filled for better "
                "visibility for this instance.");
}

void ZyInstancePanel::AddNameAndColor()
{
    AddLayout<ZyLayoutGrid>(2);
    m_name = &AddChild<ZyEdit>("Name", m_look.name);
    m_name->SetMaxLength(ZyTrackLook::longestName);
    m_name->SetHelp(ZyTranslate("<name>Name</name> defines name of this instance."));
    m_name->OnNotify.Connect(*this, &ZyInstancePanel::Rename);
    ZyStatic::CreateLabel(*this, ZyTranslate("Name"), *m_name);

    ZyControl& color = ZyAddColorButton(*this, m_analyzer.GetTracks(), m_analyzer.ShareTrack());
    color.SetHelp(
        ZyTranslate("<name>Color</name> controls color of the analyzer and sonogram graphs for this instance."));
    ZyStatic::CreateLabel(*this, ZyTranslate("Color"), color);
}

void ZyInstancePanel::AddCheckBox(ZyString name, const ZyString& text, bool ZyTrackLook::*member, const ZyString& help)
{
    auto& box =
        AddChild<ZyCheckBox>(std::move(name), ZyTranslate(text),
                             ZyBindLook<ZyCheckBoxState>(m_analyzer.GetTracks(), m_analyzer.ShareTrack(), member));
    box.SetHelp(ZyTranslate(help));
    AddLayout<SpareRow>().AddControl(box);
    m_spareRows.push_back(&box);
}

// Starts from the track's present look, not from m_look, so that a colour or line changed
// elsewhere is not overwritten.
void ZyInstancePanel::Rename()
{
    ZyTrackLook look = m_analyzer.GetTrack().GetLook();
    // The name goes into m_look as well; otherwise FollowLook would take the user's own typing for
    // a change from elsewhere and set the text again.
    m_look.name = look.name = m_name->GetText();
    m_analyzer.SetLook(look);
    m_analyzer.ReportEdit();
}

void ZyInstancePanel::FollowLook()
{
    const ZyTrackLook before = std::exchange(m_look, m_analyzer.GetTrack().GetLook());
    // Other changes leave the text alone, as the user may be editing it.
    if (m_look.name != before.name)
        m_name->SetText(m_look.name);
    if (m_look != before)
        Invalidate();
}

// Takes off one spare row with its space at a time until the rest fits. With a full height of 200,
// rows of 20 and spaces of 8, a room of 180 gives 172, and a room of 170 gives 144.
int ZyInstancePanel::FitHeight(int room) const
{
    int height = GetMinimalSize().y;
    for (const ZyControl* const row : m_spareRows)
        if (height > room)
            height -= row->GetMinimalSize().y + GetStyle().GetMetric(ZyStyleMetric::DefLayoutSpace);
    // Even without the spare rows, the panel may need more than there is.
    return std::min(height, room);
}
