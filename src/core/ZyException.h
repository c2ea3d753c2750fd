#pragma once

#include "core/text/ZyString.h"

#include <exception>

/// What kind of failure an exception reports. Several sites may use one code for unlike messages.
enum class ZyErrorCode : std::uint32_t
{
    General = 0,
    NotImplemented = 1,
    InvalidArgument = 2,
    Data = 256, ///< Unreadable, incomplete or corrupt data.
    Open = 257, ///< Something that cannot be opened or set up.
    NotInitialized = 258,
    Network = 512,
    HTTP = 513,
    Drawing = 768,
};

/// The one exception type. Thrown by value, caught by reference; its message is ready to be shown.
class ZyException final : public std::exception
{
public:
    explicit ZyException(ZyString message, ZyErrorCode code = ZyErrorCode::General);

    const ZyString& GetMessage() const noexcept { return m_message; }
    ZyErrorCode GetCode() const noexcept { return m_code; }
    const char* what() const noexcept override { return m_utf8.c_str(); }

private:
    ZyString m_message;
    std::string m_utf8;
    ZyErrorCode m_code;
};

/// Why the calling thread's last system call failed; "No error description available." when the system doesn't say.
ZyString ZyGetLastErrorText();
