#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "io/network/ZyHTTPStream.h"
#include "support/Failure.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>

#include <future>

namespace
{
using namespace std::chrono_literals;
} // namespace

TEST(HTTPStream, SendsRequestsAndReadsReplies)
{
    TestServer server(R"(reply('line 1\nline 2' + 5000 * 'x', headers='X-Thing:  value \r\n'))");
    const ZyHTTPStream::Fields form{{"cmd", "check"}, {"product", "ä & b\n"}};
    ZyHTTPStream get;
    get.OpenGet(ZySplitURL(server.GetHost() + "/my page.php"), form);
    EXPECT_TRUE(get.Request());
    EXPECT_EQ(get.GetStatus(), 200);
    EXPECT_EQ(get.GetHeader("x-thing"), ZyString("value"));
    EXPECT_EQ(get.GetSize(), 5013);
    EXPECT_EQ(get.ReadRequiredLine(), ZyString("line 1"));
    EXPECT_EQ(get.ReadAllText().GetLength(), 5006u);
    EXPECT_EQ(server.GetRequest(), "GET /my%20page.php?cmd=check&product=%C3%A4%20%26%20b%0A HTTP/1.0\r\nHost: " +
                                       server.GetHost().ToUTF8() + "\r\nConnection: Close\r\n\r\n");

    ZyHTTPStream post;
    post.OpenPost(ZySplitURL(server.GetHost()), form);
    EXPECT_TRUE(post.Request());
    EXPECT_EQ(server.GetRequest(), "POST / HTTP/1.0\r\nContent-Type: application/x-www-form-urlencoded\r\n"
                                   "Content-Length: 37\r\nHost: " +
                                       server.GetHost().ToUTF8() + "\r\nConnection: Close\r\n\r\n");
    EXPECT_EQ(server.GetForm(), "cmd=check\nproduct=ä & b\n\n");
}

TEST(HTTPStream, LargeFormsAndRepliesArriveWhole)
{
    TestServer server("send('HTTP/1.0 200 OK\\n\\n' + form[0][1])"); // Ended by the end of the connection.
    const ZyString data(std::string(3'000'000, 'x') + "end");
    ZyHTTPStream stream;
    stream.OpenPost(ZySplitURL(server.GetHost()), {{"data", data}});
    EXPECT_TRUE(stream.Request());
    EXPECT_TRUE(stream.ReadAllText() == data);
}

TEST(HTTPStream, FollowsRedirections)
{
    TestServer other("reply('other')", "127.0.0.2");
    TestServer server("away = 'http://" + other.GetHost().ToUTF8() + R"(/'
places = {'/dir/relative': 'end?a=b', '/away': away, '/secure': 'https://127.0.0.1/'}
if path.startswith('/dir/end'):
    reply('end')
else:
    reply('moved', '302 Found', f'Location: {places[path]}\r\n' if path in places else ''))");
    const ZyString host = server.GetHost();
    ZyHTTPStream stream;
    stream.OpenPost(ZySplitURL(host + "/dir/relative"), {{"a", "b"}});
    EXPECT_TRUE(stream.Request());
    EXPECT_EQ(stream.ReadAllText(), ZyString("end"));
    EXPECT_EQ(server.GetRequest().substr(0, 18), "POST /dir/end?a=b ");
    EXPECT_EQ(server.GetForm(), "a=b\n");

    stream.OpenGet(ZySplitURL(host + "/dir/relative"), {});
    EXPECT_FALSE(stream.Request(0));
    EXPECT_EQ(stream.ReadAllText(), ZyString("moved"));

    stream.OpenGet(ZySplitURL(host + "/away"));
    EXPECT_TRUE(stream.Request());
    EXPECT_EQ(stream.ReadAllText(), ZyString("other"));

    const auto getFailure = [&](const char* path) {
        stream.OpenPost(ZySplitURL(host + path), {{"secret", "x"}});
        return GetFailure([&] { stream.Request(); });
    };
    EXPECT_EQ(getFailure("/away"),
              ZyString("Nothing has been sent to \"127.0.0.2\", to which the server \"127.0.0.1\" refers."));
    EXPECT_EQ(other.GetForm(), "");
    EXPECT_EQ(getFailure("/secure"),
              ZyString("Could not open \"https://127.0.0.1/\": only unencrypted \"http\" connections are possible."));
    EXPECT_EQ(getFailure("/nowhere"), ZyString("Requested HTTP header not found."));
}

TEST(HTTPStream, RefusalsAreReadable)
{
    TestServer server("reply('no such page', '404 Not Found')");
    ZyHTTPStream stream;
    stream.OpenGet(ZySplitURL(server.GetHost()));
    EXPECT_FALSE(stream.Request());
    EXPECT_EQ(stream.GetStatus(), 404);
    EXPECT_EQ(stream.ReadAllText(), ZyString("no such page"));
}

TEST(HTTPStream, WithoutAReadableLengthAReplyEndsWithItsConnection)
{
    TestServer server("send('HTTP/1.0 200 OK\\r\\nContent-Length: ' + form[0][1] + '\\r\\n\\r\\nRefused.')");
    for (const char* const length : {"", "x", "-1", "3, 3", "3 bytes"})
    {
        ZyHTTPStream stream;
        stream.OpenPost(ZySplitURL(server.GetHost()), {{"length", length}});
        EXPECT_TRUE(stream.Request());
        EXPECT_EQ(stream.ReadAllText(), ZyString("Refused.")) << length;
    }
}

TEST(HTTPStream, EveryBadReplyHasItsOwnError)
{
    const std::pair<const char*, const char*> cases[]{
        {"", "Invalid HTTP reply header."},
        {"send('SSH-2.0\\r\\n'); time.sleep(60)", "Invalid HTTP reply header line."},
        {"send('HTTP/1.0 200 OK\\r\\nnonsense\\r\\n\\r\\n')", "ZyHTTPStream invalid HTTP reply header line."},
        {"send('HTTP/1.0 200 OK\\r\\nA: b\\r\\n')", "ZyHTTPStream reading HTTP reply header."},
        {"send('HTTP/1.0 200 OK\\r\\n' + ''.join(f'{i}: x\\r\\n' for i in range(50000)) + '\\r\\n')",
         "The server's answer is too long."},
        {"send('HTTP/1.0 200 OK\\r\\nContent-Length: 10\\r\\n\\r\\nshort')", "The server's reply is incomplete."},
        {"send('HTTP/1.0 200 OK\\r\\nContent-Length: 10000000000\\r\\n\\r\\n'); time.sleep(60)",
         "The server's answer is too long."},
        {"send('HTTP/1.0 200 OK\\r\\nContent-Length: 99999999999999999999\\r\\n\\r\\nx')",
         "The server's answer is too long."},
        {"send('HTTP/1.0 200 OK\\r\\n\\r\\n')\nwhile True: send(10000 * 'x')", "The server's answer is too long."},
        {"while True: send(10000 * 'x')", "The server's answer is too long."},
        {"time.sleep(60)", "The server did not answer in time."},
        {"send('HTTP/1.0 200 OK\\r\\n\\r\\n')\nwhile True: send('x'); time.sleep(0.05)",
         "The server did not answer in time."},
        {"send('HTTP/1.0 200 OK\\r\\n\\r\\n')\nwhile True: send(100 * 'x'); time.sleep(0.05)",
         "The server did not answer in time."}, // Each piece is in time.
        {"import socket, struct\n"
         "self.request.setsockopt(socket.SOL_SOCKET, socket.SO_LINGER, struct.pack('ii', 1, 0))\n"
         "send('HTTP/1.0 200 OK\\r\\n\\r\\nx')\ntime.sleep(0.1)\nself.request.close()",
         "The connection to the server has been lost."},
    };
    TestServer server("exec(urllib.parse.unquote(path[1:]))");
    for (const auto& [answer, message] : cases)
    {
        SCOPED_TRACE(answer);
        const auto start = std::chrono::steady_clock::now();
        // A busy machine may take its time for the other answers.
        const bool isLate = std::string_view(message) == "The server did not answer in time.";
        ZyHTTPStream stream(
            {}, {.timeOut = isLate ? 1500ms : 30s, .answer = 1'000'000, .end = start + (isLate ? 4s : 30s)});
        stream.OpenGet(ZySplitURL(server.GetHost() + "/" + ZyEncodeFormValue(answer)));
        EXPECT_EQ(GetFailure([&] { stream.Request(); }), ZyString(message));
        EXPECT_LT(std::chrono::steady_clock::now() - start, 30s);
    }
}

TEST(HTTPStream, FailedConnectionsSayWhy)
{
    std::uint16_t port = 0;
    {
        TestServer server("");
        port = server.GetPort(); // Nobody listens there afterwards.
    }
    ZyHTTPStream stream;
    const ZyWebAddress nobody{"127.0.0.1", "/", port};
    EXPECT_EQ(GetFailure([&] { stream.OpenGet(nobody); }),
              ZyFormat("Could not connect to a TCP server (host 127.0.0.1, port {0}, code -1).", port));
    EXPECT_EQ(GetFailure([&] { stream.Request(); }), ZyString("The network socket stream has not been initialized."));
}

TEST(HTTPStream, HostsHaveNames)
{
#ifdef __SANITIZE_THREAD__
    GTEST_SKIP() << "The sanitizer does not know the system's own threads, which look names up.";
#endif
    TestServer server("reply('')");
    ZyHTTPStream stream;
    stream.OpenGet({"localhost", "/", server.GetPort()});
    EXPECT_TRUE(stream.Request());

    const ZyWebAddress unknown{std::string(70, 'x'), "/"}; // Too long to be asked for.
    EXPECT_EQ(GetFailure([&] { stream.OpenGet(unknown); }), "Could not resolve network name \"" + unknown.host + "\".");
}

TEST(HTTPStream, AnotherThreadCanCancel)
{
    TestServer server("time.sleep(60)");
    std::stop_source source;
    ZyHTTPStream stream(source.get_token());
    stream.OpenGet(ZySplitURL(server.GetHost()));
    const auto cancelling = std::async(std::launch::async, [&] {
        std::this_thread::sleep_for(50ms);
        source.request_stop();
    });
    const ZyString cancelled("The connection to the server has been cancelled.");
    EXPECT_EQ(GetFailure([&] { stream.Request(); }), cancelled);
    EXPECT_EQ(GetFailure([&] { stream.OpenGet(ZySplitURL(server.GetHost())); }), cancelled);
}
