#include "io/network/ZyHTTPStream.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <limits>

namespace
{
constexpr std::size_t mostHead = 1 << 16; ///< What comes before the body, and the beginning of that.

[[noreturn]] void Throw(const char* message) { throw ZyException(ZyTranslate(message), ZyErrorCode::HTTP); }

ZyString EncodeForm(const ZyHTTPStream::Fields& form)
{
    ZyString text;
    for (const auto& [name, value] : form)
        text += (text.IsEmpty() ? "" : "&") + name + "=" + ZyEncodeFormValue(value);
    return text;
}

/// Nothing for what is no number: then the reply ends with the connection, as it does without the header.
std::optional<std::size_t> ParseLength(const ZyString& text)
{
    const std::string digits = text.ToUTF8();
    const char* const textEnd = digits.data() + digits.size();
    std::size_t length = 0;
    const auto [end, error] = std::from_chars(digits.data(), textEnd, length);
    if (error == std::errc::invalid_argument || end != textEnd)
        return std::nullopt;
    return error == std::errc() ? length : std::numeric_limits<std::size_t>::max();
}
} // namespace

void ZyHTTPStream::Open(const ZyWebAddress& address)
{
    m_connection = std::make_unique<ZyTCPClient>(address.host, address.port, m_stop, m_limits);
    m_address = address;
    m_status = -1;
}

void ZyHTTPStream::OpenGet(const ZyWebAddress& address, const Fields& form)
{
    Open(address);
    m_posted.reset();
    if (!form.empty())
        m_address.path += "?" + EncodeForm(form);
}

void ZyHTTPStream::OpenPost(const ZyWebAddress& address, const Fields& form)
{
    Open(address);
    m_posted = EncodeForm(form);
}

bool ZyHTTPStream::Request(int redirections)
{
    if (!m_connection)
        throw ZyException(ZyTranslate("The network socket stream has not been initialized."), ZyErrorCode::Network);
    SendRequest();
    m_connection->LimitAnswer(std::min(mostHead, m_limits.answer));
    ReadStatus();
    ReadHeaders();
    m_connection->LimitAnswer(m_limits.answer);
    ReadBody();
    m_connection.reset();
    if (redirections > 0 && m_status / 100 == 3)
    {
        Redirect();
        return Request(redirections - 1);
    }
    return m_status / 100 == 2;
}

void ZyHTTPStream::Redirect()
{
    const ZyWebAddress target = m_address.Follow(GetHeader("Location"));
    if (m_posted && target.host.ToLower() != m_address.host.ToLower())
        throw ZyException(ZyFormat(ZyTranslate("Nothing has been sent to \"{0}\", to which the server \"{1}\" refers."),
                                   target.host, m_address.host),
                          ZyErrorCode::HTTP);
    Open(target);
}

void ZyHTTPStream::SendRequest()
{
    ZyString request = (m_posted ? "POST " : "GET ") + ZyEscapeURLPath(m_address.path) + " HTTP/1.0\r\n";
    if (m_posted)
        request += ZyFormat("Content-Type: application/x-www-form-urlencoded\r\nContent-Length: {0}\r\n",
                            m_posted->ToUTF8().size());
    request += ZyFormat("Host: {0}:{1}\r\nConnection: Close\r\n\r\n", m_address.host, m_address.port);
    m_connection->WriteString(request + m_posted.value_or(""));
}

void ZyHTTPStream::ReadStatus()
{
    const auto line = m_connection->ReadTextLine();
    if (!line)
        Throw("Invalid HTTP reply header.");
    const auto blank = line->Find(u" ");
    if (!blank)
        Throw("Invalid HTTP reply header line.");
    m_status = static_cast<int>(line->Mid(*blank + 1, 3).ParseInteger());
}

void ZyHTTPStream::ReadHeaders()
{
    m_headers.clear();
    while (const auto line = m_connection->ReadTextLine())
    {
        if (line->IsEmpty())
            return;
        const auto colon = line->Find(u":");
        if (!colon)
            Throw("ZyHTTPStream invalid HTTP reply header line.");
        m_headers[line->Mid(0, *colon).Trim()] = line->Mid(*colon + 1).Trim();
    }
    Throw("ZyHTTPStream reading HTTP reply header.");
}

void ZyHTTPStream::ReadBody()
{
    m_body.Clear();
    const auto header = m_headers.find(u"Content-Length");
    const auto length = header == m_headers.end() ? std::nullopt : ParseLength(header->second);
    m_connection->Expect(length.value_or(0));
    std::size_t rest = length.value_or(std::numeric_limits<std::size_t>::max());
    std::array<std::byte, 4096> buffer;
    for (std::size_t count = buffer.size(); rest > 0 && count > 0; rest -= count)
    {
        count = m_connection->Read(std::span(buffer).first(std::min(rest, buffer.size())));
        m_body.Write(std::span(buffer).first(count));
    }
    if (length && rest > 0)
        Throw("The server's reply is incomplete.");
    m_body.Seek(0);
}

const ZyString& ZyHTTPStream::GetHeader(const ZyString& name) const
{
    const auto header = m_headers.find(name);
    if (header == m_headers.end())
        Throw("Requested HTTP header not found.");
    return header->second;
}
