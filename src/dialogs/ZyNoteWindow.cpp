#include "dialogs/ZyNoteWindow.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "dialogs/ZyProgressWindow.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyStatic.h"
#include "gui/edits/ZyEdit.h"

namespace
{
/// Holds what was typed last time. Who comes here with the keys and types it once more doesn't want it twice.
class Field final : public ZyEdit
{
public:
    using ZyEdit::ZyEdit;

protected:
    void OnFocusGained() override
    {
        ZyEdit::OnFocusGained();
        if (!IsPressed())
            SelectAll();
    }

    void OnFocusLost() override
    {
        ZyEdit::OnFocusLost();
        ClearSelection();
    }
};
} // namespace

ZyNoteForm::ZyNoteForm(ZyString name, ZyString caption, const ZyContentData& info)
    : ZyDialogWindow(std::move(name), std::move(caption))
{
    SetMinimalClientSize({400, 0}); // The info wraps at this width.
    if (!info.IsEmpty())
        AddInfo(info);
    AddLayout<ZyLayoutOccupyBorder>(ZySize{0, 8}, ZySize{0, 8});
    AddLayout<ZyLayoutGrid>(2);
}

void ZyNoteForm::AddInfo(const ZyContentData& content)
{
    auto& info = AddChild<ZyStaticMultiLine>("info", content);
    info.SetPlastic(true);
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(info);
}

ZyEdit& ZyNoteForm::AddField(ZyString name, const ZyString& label)
{
    auto& edit = AddChild<Field>(std::move(name), ZyString(), true);
    ZyStatic::CreateLabel(*this, ZyTranslate(label), edit);
    return edit;
}

void ZyNoteForm::AddButtons()
{
    ZyButton& ok = ZyButtonRow::AddOkCancelBar(*this);
    ok.SetModalValue(ZyModalValue::None);
    ok.OnClick.Connect(*this, &ZyNoteForm::Send);
    auto& cancel = ZyFindControl<ZyButton>(*this, "cancelbutton");
    cancel.SetModalValue(ZyModalValue::None);
    cancel.OnClick.Connect(*this, [this] { CloseIfAllowed(); });
}

void ZyNoteForm::Send()
try
{
    if (!IsOpen())
        return;
    const ZyNote note = MakeNote();
    const ZyWebService service = ZyWebService::Load();
    ZyProgressWindow window({.info = ZyTranslate("Sending...")});
    if (window.Run(this, [&](ZyProgress& progress) { ZySendNote(note, service, progress.GetStopToken()); }))
        Close(ZyModalValue::Ok);
}
catch (const ZyException& error)
{
    ZyMessageDialogWindow::ShowError(error.GetMessage(), this);
}

ZyNoteWindow::ZyNoteWindow(ZyString name, ZyString subject, const ZyContentData& info, const ZyString& caption)
    : ZyNoteForm(std::move(name), ChooseCaption(caption, "Enter your note"), info),
      m_subject(std::move(subject)),
      m_email(AddField("email", "E-mail")),
      m_text(AddChild<ZyMultiLineEdit>("text", ZyString(), true))
{
    m_text.SetWrapLines(true);
    m_text.SetMinimalClientSize({300, 300});
    SetOverlayControl(&m_text);
    AddButtons();
}

const ZyString& ZyNoteWindow::GetEmail() const { return m_email.GetText(); }

const ZyString& ZyNoteWindow::GetNote() const { return m_text.GetText(); }

bool ZyNoteWindow::ConfirmLoss()
{
    if (GetNote().IsEmpty())
        return true;
    if (!ZyMessageDialogWindow::ShowQuestion(ZyTranslate("Are you sure you want to discard your note?"), this))
        return false;
    m_text.SetText({});
    return true;
}

/// Where the host has closed the editor, nobody was asked, and the note waits for the next time.
bool ZyNoteWindow::StoreState(ZyXMLItem& state) const
{
    m_text.SetStoresState(GetResult() != ZyModalValue::Ok);
    return ZyNoteForm::StoreState(state);
}

ZyNote ZyNoteWindow::MakeNote() const
{
    if (GetNote().IsEmpty())
        throw ZyException(ZyTranslate("You did not specify any note."));
    return {m_subject, GetEmail(), GetNote()};
}

namespace
{
ZyContentData ExplainSubmission()
{
    const ZyString text = ZyTranslate(
        "If you click Ok, current settings will be sent to Tarvelon. We can then make it public in the next version "
        "or even create a template from it. You can specify info about you, which may be seen by all users of the "
        "preset. Creators of good presets may be also awarded by software for free.");
    return ZyContentData(text, ZyContentData::wrapped | ZyTextJustify).SetImage(ZyStdBitmap::Notice);
}
} // namespace

ZyNoteWindowWithAttachement::ZyNoteWindowWithAttachement(ZyString name, NoteMaker makeNote, const ZyString& caption)
    : ZyNoteForm(std::move(name), ChooseCaption(caption, "Submit preset"), ExplainSubmission()),
      m_makeNote(std::move(makeNote)),
      m_author(AddField("name", "Name")),
      m_email(AddField("email", "E-mail")),
      m_website(AddField("www", "Website")),
      m_notes(AddField("note", "Notes"))
{
    for (ZyEdit* edit : {&m_author, &m_website, &m_notes})
        edit->SetHint(ZyTranslate("Not required"));
    AddButtons();
}

ZyNote ZyNoteWindowWithAttachement::MakeNote() const
{
    return m_makeNote({m_author.GetText(), m_email.GetText(), m_website.GetText(), m_notes.GetText()});
}
