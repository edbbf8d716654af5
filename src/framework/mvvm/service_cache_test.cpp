/*
 * Runs ServiceCache against a fake proxy and a test clock, and records as text what the owner's
 * handler, the callers and the server get to see. Each test starts a load, lets AnswerAll deliver
 * the pending answers and compares the texts through ExpectEvents, which also empties them. The
 * proxy outlives the cache, so a test can create a second cache over the same stored record.
 */
#include "framework/mvvm/service_cache.h"

#include <gtest/gtest.h>

#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"

using namespace Harbix;
using Kindrel::Testing::TestClock;

namespace {

// ServiceCache finds the member LastRefresh at compile time and takes the record's age from it.
// Without it, no calendar would go stale or expire.
struct Calendar : Record {
    int Days = 0;
    DateTime LastRefresh;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
const RecordType Calendar::record =
    RecordType::Of<Calendar>("TestCalendar", {RECORD_FIELDS(Calendar, Days = 1, LastRefresh = 2)});

// Stands in for the disk and the server. Requests to the server wait until the test calls AnswerAll.
struct Proxy : IDiskCacheProxy {
    Ref<Record> storedData;
    std::vector<OnLoad> pendingRequests;
    std::string requests;

    Text Key() const override { return "Calendar.1"; }
    Ref<Record> Get() override { return storedData; }
    void Set(Ref<Record> data) override {
        // The cache listens to this signal to clear its dirty mark, so a fake that didn't raise it
        // would leave the cache dirty after a refresh.
        OnCacheSet.Raise();
        storedData = data;
    }
    void Reset() override { storedData = nullptr; }
    void GetOrCreateAsync(OnLoad onLoad, NetworkRequestPriority priority) override {
        if (storedData) {
            // The answer comes before the call returns, and without a store, because this record
            // is already saved.
            onLoad({storedData, HarbixDataState::SUCCESS_CACHE}, nullptr);
        } else {
            FetchRemote(std::move(onLoad), priority);
        }
    }
    void FetchRemote(OnLoad onLoad, NetworkRequestPriority priority) override {
        requests += EnumName(priority).Str() + ' ';
        pendingRequests.push_back(std::move(onLoad));
    }
    void MarkOutdated() override {}
    void AnswerAll(const Response& response) {
        // The list is emptied before the handlers run. A request that one of them makes waits for
        // the next AnswerAll and doesn't change the vector during the loop.
        for (auto& onLoad : std::exchange(pendingRequests, {})) {
            onLoad(response,
                response.IsSuccess() ? Store([this](Ref<Record> data) { Set(std::move(data)); }) : Store());
        }
    }
};

struct ServiceCaches : testing::Test {
    Ref<TestClock> clock = Make<TestClock>(DateTime(2024, 5, 1));
    Ref<Proxy> proxy = Make<Proxy>();
    std::string loaded;    // what the cache has passed to its owner
    std::string answered;  // what the callers have received
    std::optional<ServiceCache<Calendar>> cache;

    ServiceCaches() {
        CommonServiceFactory::Register<IClock>(clock);
        // A dirty mark left by another test would be read by the cache's constructor, so the
        // values are deleted before CreateCache.
        PlayerPrefsProxy::DeleteAll();
        CreateCache();
    }
    // Creates the cache. Calendars of 13 days are invalid.
    void CreateCache() {
        cache.emplace(
            proxy,
            [this](auto& response, auto store) {
                loaded += Describe(response);
                if (store) store(response.Data);
            },
            [](const Calendar& calendar) { return calendar.Days != 13; });
    }
    Ref<Calendar> CalendarOf(int days, int hoursAgo = 0) {
        auto calendar = Make<Calendar>();
        calendar->Days = days;
        // A negative hoursAgo lies in the future: -2 gives a time two hours after the clock's.
        calendar->LastRefresh = clock->now.AddHours(-hoursAgo);
        return calendar;
    }
    static std::string Describe(const HarbixResponse<Ref<Calendar>>& response) {
        const char* source = "failed";
        if (response.IsSuccess()) source = "new";
        // Checked last, so that an answer from the disk reads "kept" even if it also counts as a
        // success. A new calendar of 30 days gives "new30 ", and an error without data gives
        // "failed0 ".
        if (response.IsCache()) source = "kept";
        return Concat(source, response.Data ? response.Data->Days : 0, ' ');
    }
    auto RecordAnswer() {
        return [this](const HarbixResponse<Ref<Calendar>>& response) { answered += Describe(response); };
    }
    // What has happened. `requests` lists the priorities of the requests to the server.
    struct Events {
        // Whatever a test leaves out is expected to be empty, so an unexpected request or answer
        // fails the check, too.
        const char *loaded = "", *answered = "", *requests = "";
    };
    // Checks what has happened since the last call.
    void ExpectEvents(const Events& expected) {
        EXPECT_EQ(std::exchange(loaded, ""), expected.loaded);
        EXPECT_EQ(std::exchange(answered, ""), expected.answered);
        EXPECT_EQ(std::exchange(proxy->requests, ""), expected.requests);
    }
};

}

TEST_F(ServiceCaches, AreFilledFromTheServerOnce) {
    cache->GetOrCreateAsync(RecordAnswer());
    ExpectEvents({.requests = "High "});

    proxy->AnswerAll({CalendarOf(30), HarbixDataState::SUCCESS});
    ExpectEvents({.loaded = "new30 ", .answered = "new30 "});

    // The first answer was stored by the owner's handler, so this call is served from the disk and
    // makes no request.
    cache->GetOrCreateAsync(RecordAnswer());
    ExpectEvents({.loaded = "kept30 ", .answered = "kept30 "});
    EXPECT_EQ(cache->Get()->Days, 30);
}

TEST_F(ServiceCaches, StaleDataIsStillUsedButExpiredDataIsNot) {
    cache->StaleCacheTimeSpan = TimeSpan(1, 0, 0);
    cache->ExpiredCacheTimeSpan = TimeSpan(24, 0, 0);
    // The first calendar is two hours old. The second one comes from the future, so the clock must have been
    // set back since.
    for (int hoursAgo : {2, -2}) {
        proxy->storedData = CalendarOf(30, hoursAgo);
        cache->GetOrCreateAsync(RecordAnswer());
        // Two hours, in either direction, lie between the limits of 1 and 24 hours. The old
        // calendar is therefore handed out at once, and a background request follows.
        ExpectEvents({.loaded = "kept30 ", .answered = "kept30 ", .requests = "Background "});
        proxy->AnswerAll({CalendarOf(31), HarbixDataState::SUCCESS});
        // The background request has no caller, so only the owner's handler sees its answer.
        ExpectEvents({.loaded = "new31 "});
    }

    // An expired calendar is only used if the caller allows it.
    proxy->storedData = CalendarOf(30, 25);
    EXPECT_EQ(cache->Get(), nullptr);
    EXPECT_EQ(cache->Get(/*checkExpiration=*/false)->Days, 30);
    cache->GetOrCreateAsync(RecordAnswer(), /*lazyLoadOnCache=*/false, NetworkRequestPriority::Alone);
    // 25 hours exceed the limit of 24, so the caller has to wait for the server, and the request
    // carries the caller's own priority.
    ExpectEvents({.requests = "Alone "});
    proxy->AnswerAll({CalendarOf(31), HarbixDataState::SUCCESS});
    ExpectEvents({.loaded = "new31 ", .answered = "new31 "});

    // An invalid calendar isn't used, not even if the server fails.
    proxy->storedData = CalendarOf(13);
    cache->GetOrCreateAsync(RecordAnswer());
    ExpectEvents({.requests = "High "});
    proxy->AnswerAll(HarbixDataState::ERROR);
    // The fallback applies the validity rule even when it ignores the age, so the 13 days are
    // refused and the error arrives without data.
    ExpectEvents({.loaded = "failed0 ", .answered = "failed0 "});
}

TEST_F(ServiceCaches, DirtyDataIsUsedOnlyIfTheServerFails) {
    proxy->storedData = CalendarOf(30);
    cache->SetDirty();
    // The new cache can learn of the mark only from PlayerPrefsProxy, because the old object and
    // its _dirty are gone.
    CreateCache();  // as after a restart of the program
    EXPECT_EQ(cache->Get(), nullptr);

    cache->GetOrCreateAsync(RecordAnswer());
    proxy->AnswerAll(HarbixDataState::ERROR);
    ExpectEvents({.loaded = "kept30 ", .answered = "kept30 ", .requests = "High "});
    // The error came without a store, so nothing was saved and the mark stays.
    EXPECT_TRUE(cache->GetDirty());

    cache->Refresh(RecordAnswer());
    proxy->AnswerAll({CalendarOf(31), HarbixDataState::SUCCESS});
    // This time the handler's store reached the proxy's Set, whose signal cleared the mark.
    EXPECT_FALSE(cache->GetDirty());
    EXPECT_EQ(cache->Get()->Days, 31);
}

TEST_F(ServiceCaches, PendingRequestsFailWhenTheCacheIsDestroyed) {
    cache->Refresh(RecordAnswer());
    cache.reset();
    proxy->AnswerAll({CalendarOf(31), HarbixDataState::SUCCESS});
    MainThread::RunPostedWork();
    // The cache's own callback returns early once the cache is gone, so nothing is loaded. The
    // caller still gets a failure, which is looked for after the posted work has run.
    ExpectEvents({.answered = "failed0 ", .requests = "High "});
}
