#include "io/network/ZySendNote.h"

#include "core/ZyDateTime.h"
#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyShorten.h"
#include "core/text/ZyTranslate.h"
#include "io/crypto/ZyMD5Stream.h"
#include "io/network/ZyHTTPStream.h"

namespace
{
/// The year times the service's factor, in 32 bits.
ZyString MakeSubmissionCheckText(std::int32_t factor)
{
    const auto year = static_cast<std::uint32_t>(ZyDateTime::NowUTC().year);
    return ZyString::FromInteger(static_cast<std::int32_t>(year * static_cast<std::uint32_t>(factor)));
}

/// A refusal ends up in a message box, and may be a whole web page.
ZyString Shorten(const ZyString& answer)
{
    constexpr std::size_t mostLetters = 600;
    constexpr int mostLines = 12;
    std::size_t length = 0;
    for (int lines = 0; length < answer.GetLength() && length < mostLetters && lines < mostLines; ++length)
        lines += answer[length] == u'\n';
    return ZyShorten(answer, length);
}
} // namespace

ZyNote ZyMakePresetNote(const ZyPresetAuthor& author, ZyStream& preset, const ZyString& subject,
                        const ZyString& attachmentName)
{
    ZyString text = "TESTING PRESET\n";
    for (const auto& [label, value] : {std::pair("Name: ", author.name), std::pair("E-mail: ", author.email),
                                       std::pair("WWW: ", author.website), std::pair("Notes: ", author.notes)})
        if (!value.IsEmpty())
            text += label + value + "\n";
    preset.Seek(0);
    return {subject, author.email, text, attachmentName, preset.ReadAllHex(), true};
}

void ZySendNote(const ZyNote& note, const ZyWebService& service, std::stop_token stop)
{
    const ZyString check = ZyComputeMD5Text(MakeSubmissionCheckText(service.checkFactor) + note.subject + note.email);
    ZyHTTPStream::Fields form{{"email", note.email}, {"text", note.text}, {"subject", note.subject}, {"hash", check}};
    if (!note.attachmentName.IsEmpty())
    {
        form.push_back({"attachementname", note.attachmentName});
        form.push_back({note.isAttachmentHexadecimal ? "attachementhex" : "attachement", note.attachment});
    }

    ZyHTTPStream page(std::move(stop));
    page.OpenPost(ZySplitURL(service.GetPage("submitnoteprog.php")), form);
    const bool isAccepted = page.Request();
    const ZyString answer = page.ReadAllText();
    if (!answer.IsEmpty())
        throw ZyException(Shorten(answer));
    if (!isAccepted)
        throw ZyException(ZyFormat(ZyTranslate("The web service refused the note (status {0})."), page.GetStatus()),
                          ZyErrorCode::HTTP);
}
