/*
 * Runs downloads against a pretend server that answers with prepared faults, and checks the
 * content or the Failure that each one leaves behind.
 */
#include "spare/raw_content.h"

#include <gtest/gtest.h>

#include "platform/foundation/errors.h"
#include "platform/network/testing.h"

using namespace Kindrel;
using Testing::PretendServer;

TEST(RawContent, DownloadsAreRetriedWhileTheServerIsBusy) {
    PretendServer server;
    Routines routines;
    auto downloadNews = [&] {
        auto content = std::make_shared<RawContent>();
        const auto download = routines.Start(DownloadRawContent(server.Address() + "/news", content));
        PretendServer::RunUntil([&] { return !download.IsRunning(); }, 0.01);
        return content;
    };
    // The first download uses up two of these answers, the 503 and, after its retry, the "hello".
    // The 403 is left for the second download.
    server.SetFaults({PretendServer::Status(503),
        [](auto&, auto& response) {
            response.set_header("ETag", "\"7\"");
            response.set_content("hello", "text/plain");
        },
        PretendServer::Status(403)});
    const auto news = downloadNews();
    EXPECT_FALSE(news->Failure);
    EXPECT_EQ(AsChars(news->Data), "hello");
    // The header holds "7" with its quotes, and Hash is stored without them.
    EXPECT_EQ(news->Hash, "7");
    EXPECT_TRUE(Errors::General::Unauthorized.Is(downloadNews()->Failure));

    server.SetFaults({server.Silence()});
    server.Network()->NetworkTimeoutSeconds = 5;
    const auto cancelled = std::make_shared<RawContent>();
    const auto download = routines.Start(DownloadRawContent(server.Address() + "/news", cancelled));
    // Three calls came before: 503, "hello" and 403. The fourth shows that the silent request has
    // arrived, so the cancellation hits a download under way.
    PretendServer::RunUntil([&] { return server.Calls().size() == 4; }, 0);
    CancelAllDownloads();
    PretendServer::RunUntil([&] { return !download.IsRunning(); }, 0.1);
    EXPECT_TRUE(Errors::General::UserCancelledOperation.Is(cancelled->Failure));
}
