/*
 * Plays short sequences of requests and changes against a pretend server, through a ServiceCache
 * on top of the proxy. The first answer is held back until all steps are done, so each change
 * after an "ask" falls into a running request. The number of calls and the week that callers hear
 * then show whether the data was requested again.
 */
#include "platform/services/disk_cache_proxy.h"

#include <gtest/gtest.h>

#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/service_cache.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/clock.h"
#include "platform/network/testing.h"

using namespace Harbix;

namespace {

// The smallest record that can tell a first answer from a later one.
struct Week : Record {
    int Number = 0;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
const RecordType Week::record = RecordType::Of<Week>("TestWeek", {RECORD_FIELDS(Week, Number = 1)});

constexpr Endpoint<void, Week> GetWeek{HttpMethod::Get, "week"};

}

// When the player changes something while a request is under way, the answer to it is outdated, and the data
// is requested again.
TEST(DiskCacheProxies, AskAgainIfDataChangesDuringARequest) {
    using Steps = std::vector<std::string>;
    // In the first case nothing changes, so week 1 is delivered. A change during the request costs
    // a second one, and all callers hear week 2; two changes still cost only one repeat. After a
    // failure nothing is repeated and the cache stays dirty. A change before the first request
    // makes no difference.
    const struct {
        Steps steps;
        bool firstFails;
        size_t requests;
        std::string heard;  // what the callers get: the number of the week, or "-" after a failure
        bool isDirty;
    } cases[] = {
        {{"ask"}, false, 1, "1 ", false},
        {{"ask", "change", "ask"}, false, 2, "2 2 ", false},
        {{"ask", "change", "change"}, false, 2, "2 ", false},
        {{"ask", "change", "ask"}, true, 1, "- - ", true},
        {{"change", "ask"}, false, 1, "1 ", false},
    };
    for (auto& expected : cases) {
        Kindrel::Testing::PretendServer server;
        CommonServiceFactory::Register<IClock, Clock>();
        PlayerPrefsProxy::DeleteAll();
        // Removes the week that the previous case stored, which would otherwise be found without a
        // request.
        Service<DiskBasedCache>()->Flush();
        ServiceCache<Week> cache(Make<DiskCacheProxy<Week>>(CacheKey("Week", 0),
                                     [](auto priority) { return GetWeek().At(priority); }),
            [](auto& response, auto store) {
                if (store) store(response.Data);
            });

        auto envelope = [](int number) {
            auto week = Make<Week>();
            week->Number = number;
            return Response::Success<Week>(week);
        };
        // The first answer is week 1 or a failure. All later ones are week 2.
        server.Answer("week", envelope(2));
        const Ref<Response> first = expected.firstFails ? Response::Failure(Make<Error>(7, "Closed", 200))
                                                        : Ref<Response>(envelope(1));
        // Applies to the first request only: its reply waits for Release.
        server.SetFaults({server.Held(server.Reply(*first))});

        std::string heard;
        for (auto& step : expected.steps) {
            if (step == "change") {
                cache.SetDirty();
            } else {
                cache.GetOrCreateAsync([&](const auto& response) {
                    heard += response.Data ? Concat(response.Data->Number, ' ') : "- ";
                });
                // Without this wait, the next "change" could come before the request was sent, and
                // nothing would be outdated.
                server.RunUntil([&] { return !server.Calls().empty(); });  // the request is under way
            }
        }
        server.Release();
        server.RunUntil([&] { return heard.size() == expected.heard.size(); });
        // Runs on after the expected answers, so that a surplus request or callback would show in
        // the checks below.
        server.Pass(20);

        EXPECT_EQ(heard, expected.heard);
        EXPECT_EQ(server.Calls().size(), expected.requests);
        EXPECT_EQ(cache.GetDirty(), expected.isDirty);
    }
}
