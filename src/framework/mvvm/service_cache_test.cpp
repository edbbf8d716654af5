#include "framework/mvvm/service_cache.h"

#include <gtest/gtest.h>

#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"

using namespace Harbix;
using Kindrel::Testing::TestClock;

namespace {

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
    Ref<Record> disk;
    std::vector<OnLoad> waiting;
    std::string asked;

    Text Key() const override { return "Calendar.1"; }
    Ref<Record> Get() override { return disk; }
    void Set(Ref<Record> data) override {
        OnCacheSet.Raise();
        disk = data;
    }
    void Reset() override { disk = nullptr; }
    void GetOrCreateAsync(OnLoad onLoad, NetworkRequestPriority priority) override {
        if (disk) {
            onLoad({disk, HarbixDataState::SUCCESS_CACHE}, nullptr);
        } else {
            FetchRemote(std::move(onLoad), priority);
        }
    }
    void FetchRemote(OnLoad onLoad, NetworkRequestPriority priority) override {
        asked += EnumName(priority).Str() + ' ';
        waiting.push_back(std::move(onLoad));
    }
    void Outdate() override {}
    void AnswerAll(const Response& response) {
        for (auto& onLoad : std::exchange(waiting, {})) {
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
        PlayerPrefsProxy::DeleteAll();
        Open();
    }
    // Creates the cache. Calendars of 13 days are invalid.
    void Open() {
        cache.emplace(
            proxy,
            [this](auto& response, auto store) {
                loaded += Say(response);
                if (store) store(response.Data);
            },
            [](const Calendar& calendar) { return calendar.Days != 13; });
    }
    Ref<Calendar> Of(int days, int hoursAgo = 0) {
        auto calendar = Make<Calendar>();
        calendar->Days = days;
        calendar->LastRefresh = clock->now.AddHours(-hoursAgo);
        return calendar;
    }
    static std::string Say(const HarbixResponse<Ref<Calendar>>& response) {
        const char* source = "failed";
        if (response.IsSuccess()) source = "new";
        if (response.IsCache()) source = "kept";
        return Concat(source, response.Data ? response.Data->Days : 0, ' ');
    }
    auto Done() {
        return [this](const HarbixResponse<Ref<Calendar>>& response) { answered += Say(response); };
    }
    // What has happened. `requests` lists the priorities of the requests to the server.
    struct Events {
        const char *loaded = "", *answered = "", *requests = "";
    };
    // Checks what has happened since the last call.
    void ExpectEvents(const Events& expected) {
        EXPECT_EQ(std::exchange(loaded, ""), expected.loaded);
        EXPECT_EQ(std::exchange(answered, ""), expected.answered);
        EXPECT_EQ(std::exchange(proxy->asked, ""), expected.requests);
    }
};

}

TEST_F(ServiceCaches, AreFilledFromTheServerOnce) {
    cache->GetOrCreateAsync(Done());
    ExpectEvents({.requests = "High "});

    proxy->AnswerAll({Of(30), HarbixDataState::SUCCESS});
    ExpectEvents({.loaded = "new30 ", .answered = "new30 "});

    cache->GetOrCreateAsync(Done());
    ExpectEvents({.loaded = "kept30 ", .answered = "kept30 "});
    EXPECT_EQ(cache->Get()->Days, 30);
}

TEST_F(ServiceCaches, StaleDataIsStillUsedButExpiredDataIsNot) {
    cache->StaleCacheTimeSpan = TimeSpan(1, 0, 0);
    cache->ExpiredCacheTimeSpan = TimeSpan(24, 0, 0);
    // The first calendar is two hours old. The second one comes from the future, so the clock must have been
    // set back since.
    for (int hoursAgo : {2, -2}) {
        proxy->disk = Of(30, hoursAgo);
        cache->GetOrCreateAsync(Done());
        ExpectEvents({.loaded = "kept30 ", .answered = "kept30 ", .requests = "Background "});
        proxy->AnswerAll({Of(31), HarbixDataState::SUCCESS});
        ExpectEvents({.loaded = "new31 "});
    }

    // An expired calendar is only used if the caller allows it.
    proxy->disk = Of(30, 25);
    EXPECT_EQ(cache->Get(), nullptr);
    EXPECT_EQ(cache->Get(/*checkExpiration=*/false)->Days, 30);
    cache->GetOrCreateAsync(Done(), /*lazyLoadOnCache=*/false, NetworkRequestPriority::Alone);
    ExpectEvents({.requests = "Alone "});
    proxy->AnswerAll({Of(31), HarbixDataState::SUCCESS});
    ExpectEvents({.loaded = "new31 ", .answered = "new31 "});

    // An invalid calendar isn't used, not even if the server fails.
    proxy->disk = Of(13);
    cache->GetOrCreateAsync(Done());
    ExpectEvents({.requests = "High "});
    proxy->AnswerAll(HarbixDataState::ERROR);
    ExpectEvents({.loaded = "failed0 ", .answered = "failed0 "});
}

TEST_F(ServiceCaches, DirtyDataIsUsedOnlyIfTheServerFails) {
    proxy->disk = Of(30);
    cache->SetDirty();
    Open();  // as after a restart of the program
    EXPECT_EQ(cache->Get(), nullptr);

    cache->GetOrCreateAsync(Done());
    proxy->AnswerAll(HarbixDataState::ERROR);
    ExpectEvents({.loaded = "kept30 ", .answered = "kept30 ", .requests = "High "});
    EXPECT_TRUE(cache->GetDirty());

    cache->Refresh(Done());
    proxy->AnswerAll({Of(31), HarbixDataState::SUCCESS});
    EXPECT_FALSE(cache->GetDirty());
    EXPECT_EQ(cache->Get()->Days, 31);
}

TEST_F(ServiceCaches, PendingRequestsFailWhenTheCacheIsDestroyed) {
    cache->Refresh(Done());
    cache.reset();
    proxy->AnswerAll({Of(31), HarbixDataState::SUCCESS});
    MainThread::RunPosted();
    ExpectEvents({.answered = "failed0 ", .requests = "High "});
}
