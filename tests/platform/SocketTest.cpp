#include "platform/ZySocket.h"

#include <gtest/gtest.h>

#include <sys/eventfd.h>
#include <unistd.h>

#include <optional>
#include <thread>

TEST(Socket, StopNeverWritesIntoWhatWasOpenedAfterIt)
{
    for (int i = 0; i < 300; ++i)
    {
        std::stop_source source;
        std::optional<ZySocket> socket(std::in_place, source.get_token());
        std::jthread stopping([&] { source.request_stop(); });
        socket.reset();
        const int next = eventfd(0, EFD_NONBLOCK); // Takes the lowest free number, which was the socket's.
        stopping.join();
        eventfd_t written = 0;
        EXPECT_NE(eventfd_read(next, &written), 0);
        close(next);
    }
}
