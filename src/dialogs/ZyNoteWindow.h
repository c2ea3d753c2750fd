#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "gui/base/ZyContentData.h"
#include "io/network/ZySendNote.h"

class ZyEdit;

/// A form whose OK sends a note to the makers' web service, behind a progress window.
///
/// ShowModal answers Ok only when the service has accepted the note. After a failure the user is told why, and the
/// form stays open with all that was typed.
class ZyNoteForm : public ZyDialogWindow
{
protected:
    ZyNoteForm(ZyString name, ZyString caption, const ZyContentData& info);

    ZyEdit& AddField(ZyString name, const ZyString& label);
    void AddButtons();
    /// Throws when there is nothing to send.
    virtual ZyNote MakeNote() const = 0;

private:
    void AddInfo(const ZyContentData& content);
    void Send();
};

/// The contact form: an e-mail address and a text.
class ZyNoteWindow final : public ZyNoteForm
{
public:
    /// An empty caption stands for "Enter your note". The info may be empty.
    ZyNoteWindow(ZyString name, ZyString subject, const ZyContentData& info, const ZyString& caption = {});

    const ZyString& GetEmail() const;
    const ZyString& GetNote() const;

private:
    bool ConfirmLoss() override;
    bool StoreState(ZyXMLItem& state) const override;
    ZyNote MakeNote() const override;

    ZyString m_subject;
    ZyEdit& m_email;
    ZyEdit& m_text;
};

/// The form with which a preset is submitted: four fields about its author, none of them required.
class ZyNoteWindowWithAttachement final : public ZyNoteForm
{
public:
    /// Called on the GUI thread for each OK, and may throw: see ZyMakePresetNote.
    using NoteMaker = std::function<ZyNote(const ZyPresetAuthor&)>;

    /// An empty caption stands for "Submit preset".
    ZyNoteWindowWithAttachement(ZyString name, NoteMaker makeNote, const ZyString& caption = {});

private:
    ZyNote MakeNote() const override;

    NoteMaker m_makeNote;
    ZyEdit& m_author;
    ZyEdit& m_email;
    ZyEdit& m_website;
    ZyEdit& m_notes;
};
