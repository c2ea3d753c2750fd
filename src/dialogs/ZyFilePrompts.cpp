#include "dialogs/ZyFilePrompts.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyEditTextDialog.h"
#include "dialogs/ZyMessageDialogWindow.h"

#include <algorithm>

namespace
{
std::optional<ZyString> AskForName(const ZyString& info, const ZyString& name, ZyControl& owner)
{
    std::optional<ZyString> answer = ZyEditTextDialog::AskForText({.info = info, .text = name}, &owner);
    if (answer)
        answer->Trim();
    return answer;
}

bool Confirm(const char* question, const ZyString& name, ZyControl& owner, const ZyString& more = {})
{
    return ZyMessageDialogWindow::ShowQuestion(
        ZyFormat(ZyTranslate(question), ZyFilePrompts::MakeShowable(name)) + more, &owner);
}

ZyString DescribeContent(const ZyString& folder)
{
    constexpr std::size_t most = 1000; // Counting on would keep the user waiting.
    const std::size_t count = ZyFile::CountFiles(folder, most);
    if (count == 0)
        return {};
    return "\n\n" + ZyFormat(ZyTranslate(count < most ? "Files in it: {0}." : "Files in it: {0} or more."), count);
}
} // namespace

ZyString ZyFilePrompts::MakeShowable(const ZyString& name)
{
    std::u16string shown(name.begin(), name.end());
    std::ranges::replace_if(
        shown, [](char16_t character) { return character < u' '; }, u'\uFFFD');
    return ZyString(std::move(shown));
}

std::optional<ZyString> ZyFilePrompts::AskForFolderName(ZyControl& owner)
{
    return AskForName(ZyTranslate("Enter new directory name"), {}, owner);
}

std::optional<ZyString> ZyFilePrompts::AskForNewName(const ZyString& name, bool isFolder, ZyControl& owner)
{
    const char* info = isFolder ? "Rename directory \"{0}\" to" : "Rename file \"{0}\" to";
    return AskForName(ZyFormat(ZyTranslate(info), MakeShowable(name)), name, owner);
}

bool ZyFilePrompts::ConfirmRewrite(const ZyString& path, ZyControl& owner)
{
    return Confirm("Are you sure you want to rewrite file \"{0}\"?", path, owner);
}

bool ZyFilePrompts::ConfirmDeletion(const ZyString& path, const ZyString& name, bool isFolder, ZyControl& owner)
{
    if (!isFolder)
        return Confirm("Are you sure you want to delete file \"{0}\"?", name, owner);
    return Confirm("Are you sure you want to delete directory \"{0}\" and all subdirectories?", name, owner,
                   DescribeContent(path));
}

void ZyFilePrompts::TellToSelectFile(ZyControl& owner)
{
    ZyMessageDialogWindow::ShowInformation(ZyTranslate("You have to select a file."), &owner);
}

void ZyFilePrompts::TellFolderIsInaccessible(ZyControl& owner)
{
    ZyMessageDialogWindow::ShowError(ZyTranslate("Sorry, this directory is not accessible."), &owner);
}

bool ZyFilePrompts::TryChange(ZyControl& owner, const std::function<void()>& change)
try
{
    change();
    return true;
}
catch (const ZyException& error)
{
    ZyMessageDialogWindow::ShowError(error.GetMessage(), &owner);
    return false;
}
