#include "core/ZyException.h"
#include "io/network/ZyTCPClient.h"
#include "support/ChildProcess.h"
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
    for (const int freeDescriptors : {0, 1})
    {
        const int status = Fork([&] {
            const int firstFree = dup(STDERR_FILENO);
            close(firstFree);
            const auto count = static_cast<rlim_t>(firstFree + freeDescriptors);
            const rlimit limit{count, count};
            setrlimit(RLIMIT_NOFILE, &limit);
            try
            {
                ZyTCPClient("127.0.0.1", 1, {}, {});
            }
            catch (const ZyException& failure)
            {
                _exit(failure.GetMessage() == "Could not create TCP socket." ? 2 : 1);
            }
        });
        EXPECT_EQ(WEXITSTATUS(status), 2) << freeDescriptors;
    }
}
