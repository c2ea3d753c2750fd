#include "core/ZyException.h"

#include "platform/ZySystem.h"

ZyException::ZyException(ZyString message, ZyErrorCode code)
    : m_message(std::move(message)), m_utf8(m_message.ToUTF8()), m_code(code)
{}

ZyString ZyGetLastErrorText()
{
    const std::string text = ZyGetSystemErrorText();
    return text.empty() ? "No error description available." : text;
}
