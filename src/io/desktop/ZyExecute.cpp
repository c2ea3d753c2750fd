#include "io/desktop/ZyExecute.h"

#include "core/ZyGuard.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "io/network/ZyWebAddress.h"
#include "platform/ZyProgram.h"

#include <system_error>

namespace
{
/// Runs a function of the system on a file or an address, and names that when it fails.
template <typename Function>
auto Run(const ZyString& target, Function function)
try
{
    return function();
}
catch (const std::system_error& error)
{
    const ZyString message = ZyFormat(ZyTranslate("Could not execute file \"{0}\"."), target);
    throw ZyException(message + " " + error.code().message());
}

/// Only pages, mails and files: the desktop may know schemes that do more than show something.
bool CanBeOpened(const ZyString& address)
{
    for (const char16_t* scheme : {u"http://", u"https://", u"mailto:"})
        if (address.FindNoCase(scheme) == 0u)
            return true;
    return address[0] == u'/' && ZyFile::Exists(address);
}

int RunOrOpen(const ZyProgram& program, bool wait)
try
{
    const auto exitCode = program.Run(wait ? std::chrono::milliseconds::max() : std::chrono::milliseconds(0));
    if (wait && !exitCode)
        throw std::system_error(std::make_error_code(std::errc::no_child_process));
    return wait ? *exitCode : 0;
}
catch (const std::system_error& error)
{
    if (error.code() != std::errc::permission_denied && error.code() != std::errc::executable_format_error)
        throw;
    ZyOpenOnDesktop(program.file);
    return 0;
}
} // namespace

int ZyFile::Execute(const ZyString& file, const ZyStringList& arguments, const ZyString& workingFolder, bool wait)
{
    return Run(file, [&] {
        const auto folder = std::filesystem::current_path() / ToNative(workingFolder);
        ZyProgram program{folder / ToNative(file), {}, folder};
        for (const ZyString& argument : arguments)
            program.arguments.push_back(ToNative(argument));
        return RunOrOpen(program, wait);
    });
}

void ZyFile::ExecuteWWW(const ZyString& address) noexcept
{
    ZyGuard("ZyFile::ExecuteWWW", [&] {
        if (address.IsEmpty())
            return;
        const ZyString full = address.Find(u":") || address[0] == u'/' ? address : "http://" + address;
        if (CanBeOpened(full))
            Run(full, [&] { ZyOpenOnDesktop(ToNative(full), {}, std::chrono::milliseconds(0)); });
    });
}

void ZyFile::OpenAddress(const ZyString& address, const std::stop_token& stop)
{
    Run(address, [&] {
        if (!CanBeOpened(address))
            throw std::system_error(std::make_error_code(std::errc::not_supported));
        ZyOpenOnDesktop(ToNative(address), stop);
    });
}

void ZyFile::ExecuteMail(const ZyString& address, const ZyString& subject, const std::stop_token& stop)
{
    constexpr std::string_view plain = "@.-_";
    ZyString mail = "mailto:" + ZyEncodeFormValue(address, plain);
    if (!subject.IsEmpty())
        mail += "?subject=" + ZyEncodeFormValue(subject, plain);
    Run(mail, [&] { ZyOpenOnDesktop(mail.ToUTF8(), stop); });
}
