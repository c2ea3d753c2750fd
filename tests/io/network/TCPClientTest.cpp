#include "core/ZyException.h"
#include "io/network/ZyTCPClient.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>

TEST(TCPClient, SendingIntoALostConnectionOnlyThrows)
{
    TestServer server("");
    ZyTCPClient client("127.0.0.1", server.GetPort(), {}, {});
    client.WriteString("GET / HTTP/1.0\r\n\r\n");
    EXPECT_FALSE(client.ReadTextLine()); // The server has gone, and the next data brings that home.
    EXPECT_THROW(for (;;) client.WriteFiller(100'000), ZyException);
}
