#include "core/ZyException.h"

ZyException::ZyException(ZyString message, ZyErrorCode code)
    : m_message(std::move(message)), m_utf8(m_message.ToUTF8()), m_code(code)
{}
