#include "core/ZyException.h"
#include "io/network/ZyTCPClient.h"
#include "support/ChildProcess.h"
#include "support/Failure.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>

#include <sys/resource.h>

TEST(TCPClient, SendingIntoALostConnectionOnlyThrows)
{
    TestServer server("");
    ZyTCPClient client("127.0.0.1", server.GetPort(), {}, {});
    client.WriteString("GET / HTTP/1.0\r\n\r\n");
    EXPECT_FALSE(client.ReadTextLine()); // The server has gone, and the next data brings that home.
    EXPECT_THROW(for (;;) client.WriteFiller(100'000), ZyException);
}

TEST(TCPClient, TellsWhenTheSystemHasNoSocketLeft)
{
    const auto findsNoSocket = [] {
        return GetFailure([] { ZyTCPClient("127.0.0.1", 1, {}, {}); }) == "Could not create TCP socket.";
    };
    // Also for the sanitizer, which needs descriptors of its own when it first meets a class.
    EXPECT_FALSE(findsNoSocket());
    for (const int freeDescriptors : {0, 1})
    {
        const int status = Fork([&] {
            const int firstFree = dup(STDERR_FILENO);
            close(firstFree);
            const auto count = static_cast<rlim_t>(firstFree + freeDescriptors);
            const rlimit limit{count, count};
            setrlimit(RLIMIT_NOFILE, &limit);
            _exit(findsNoSocket() ? 2 : 3);
        });
        EXPECT_EQ(WEXITSTATUS(status), 2) << freeDescriptors;
    }
}
