#pragma once

#include "core/text/ZyNameComparison.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"
#include "io/network/ZyTCPClient.h"
#include "io/network/ZyWebAddress.h"

/// One HTTP/1.0 request, and then the body of its reply as a stream.
///
/// Connections, time-outs and the stop are those of ZyTCPClient.
class ZyHTTPStream final : public ZyStream
{
public:
    using Fields = std::vector<ZyAttribute>;

    explicit ZyHTTPStream(std::stop_token stop = {}, const ZyTCPClient::Limits& limits = {})
        : m_stop(std::move(stop)), m_limits(limits)
    {}

    // Both connect to the server and prepare a request with a form.
    void OpenGet(const ZyWebAddress& address, const Fields& form = {});
    void OpenPost(const ZyWebAddress& address, const Fields& form = {});

    /// Sends the request, reads the whole reply and follows redirections; a posted form never goes to another host.
    /// False when the server refuses, with its explanation as the body. An incomplete reply throws.
    bool Request(int redirections = 1);

    int GetStatus() const { return m_status; }             ///< Such as 404; -1 before the reply.
    const ZyString& GetHeader(const ZyString& name) const; ///< Of the reply. Throws when it is missing.

    std::size_t Read(std::span<std::byte> buffer) override { return m_body.Read(buffer); }
    std::int64_t GetPosition() const override { return m_body.GetPosition(); }
    std::int64_t GetSize() const override { return m_body.GetSize(); }
    bool IsEnd() const override { return m_body.IsEnd(); }
    std::span<const std::byte> GetBody() const { return m_body.GetData(); } ///< All of it, until the next request.

private:
    void Open(const ZyWebAddress& address);
    void Redirect();
    void SendRequest();
    void ReadStatus();
    void ReadHeaders();
    void ReadBody();

    const std::stop_token m_stop;
    const ZyTCPClient::Limits m_limits;
    std::unique_ptr<ZyTCPClient> m_connection; ///< Null after its request.
    ZyWebAddress m_address;
    std::optional<ZyString> m_posted; ///< The form of a POST request.

    int m_status = -1;
    ZyNameMap<ZyString> m_headers;
    ZyMemoryStream m_body;
};
