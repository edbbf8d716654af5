#include <gtest/gtest.h>

#include "base/pool.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "engine/parts.h"
#include "engine/preferences.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/application_pause_handler.h"
#include "framework/mvvm/back_button_binder.h"
#include "framework/mvvm/client_clock.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/harbix_response.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/throttled_error.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/api/trigger_service.h"
#include "platform/foundation/testing.h"

using namespace Harbix;

namespace {

struct TestTime : IEngineClock {
    DateTime wall = DateTime(2024, 5, 1, 12, 0, 0, 0, DateTimeKind::Utc);
    double real = 100;
    DateTime UtcNow() const override { return wall; }
    double RealtimeSinceStartup() const override { return real; }
};
struct AnsweringServer : IServerClock {
    std::optional<DateTime> time;
    std::optional<DateTime> ApproximateServerTime() const override { return time; }
};

struct ClientCore : testing::Test {
    Ref<TestTime> time = Make<TestTime>();
    Ref<AnsweringServer> server = Make<AnsweringServer>();
    Ref<ClientClock> clock;

    ClientCore() {
        CommonServiceFactory::Register<IServerClock>(server);
        clock = Make<ClientClock>(time);
        CommonServiceFactory::Register<IClock>(clock);
        clock->Update();
    }
    ~ClientCore() override { Scene::UnloadAll(); }

    void Pass(double seconds) {
        time->real += seconds;
        clock->Update();
    }
};

}

// ---- Services ----

TEST_F(ClientCore, AServiceReportsOnceThatItIsReady) {
    struct IQuests : virtual IBaseService {};
    struct Quests : BaseService, IQuests {
        bool inInit = false;
        void Init() override { inInit = IsInitialized(); }
        void Loaded() {
            OnInitCallback();
            LogInfo().WithDimension("quests", 3).Message("Loaded");
        }
    };

    Kindrel::Testing::HeardLog log;
    Quests quests;
    int ready = 0;
    static_cast<IQuests&>(quests).Initialize([&] { ++ready; });
    EXPECT_TRUE(quests.inInit);
    EXPECT_EQ(ready, 0);

    quests.Loaded();
    quests.Loaded();
    EXPECT_EQ(ready, 1);

    ASSERT_EQ(log.Lines().size(), 2);
    EXPECT_EQ(log.Lines()[0].dimensions[0].value, "Quests");
}

TEST_F(ClientCore, AThrottledErrorIsLoggedOnceForEachKey) {
    Kindrel::Testing::HeardLog log;
    for (auto* key : {"a", "a", "b"}) LoggerExtension::ThrottledError({}, "No sound", key);
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 2);
}

TEST_F(ClientCore, DomainEventsPassTheirFieldsToHandlers) {
    auto heard = SceneLoadedEvent::ERROR;
    auto c = DomainEvents::RegisterDomainEventHandler<SceneLoadedEvent>(
        [&](const SceneLoadedEvent& e) { heard = e.State; });
    SceneLoadedEvent::Raise(SceneLoadedEvent::GAME);
    EXPECT_EQ(heard, SceneLoadedEvent::GAME);

    SceneLoadedEvent::Raise();
    EXPECT_EQ(heard, SceneLoadedEvent::LOBBY);
}

TEST_F(ClientCore, ResponsesTellSuccessFromFailure) {
    using Errors = HarbixResponse<Ref<Error>>;
    EXPECT_TRUE(Errors(Ref<Error>()).IsError());
    EXPECT_TRUE(HarbixResponse<int>(0).IsSuccess());
    EXPECT_FALSE(Errors().IsSuccess() || Errors().IsError());

    auto data = Make<Error>(-7, "data", 200);
    Errors good(Response::Success<Error>(data));
    EXPECT_TRUE(good.IsSuccess());
    EXPECT_EQ(good.Data, data);
    EXPECT_EQ(good.ConvertResponseData(5).Data, 5);
    Errors bad(Response::Failure<Error>(Make<Error>(-3, "", 400)));
    EXPECT_EQ(bad.ToString(), "ERROR (-3)");
    EXPECT_TRUE(Errors(Ref<ResponseOf<Error>>()).IsError());

    // An answer that is dropped before it is called reports a failure.
    bool failed = false;
    {
        Answer<Errors> lost([&](const Errors& response) { failed = response.IsError(); });
    }
    MainThread::RunPosted();
    EXPECT_TRUE(failed);
}

// ---- Time ----

TEST_F(ClientCore, DeviceTimeIgnoresChangesOfTheSystemClock) {
    auto start = clock->DeviceTime();
    EXPECT_EQ(start, time->wall);

    time->wall = time->wall.AddHours(1);
    Pass(30);
    EXPECT_EQ(clock->DeviceTime(), start.AddSeconds(30));
    EXPECT_EQ(clock->ServerTime(), clock->DeviceTime());

    Pass(1);
    EXPECT_EQ(clock->ServerTime(), start.AddSeconds(31));
}

TEST_F(ClientCore, ServerTimeIgnoresSmallStepsBackUntilASync) {
    DateTime noon(2024, 6, 1, 12);
    server->time = noon;
    Pass(1);

    server->time = noon.AddSeconds(-1);
    Pass(1);
    EXPECT_EQ(clock->ServerTime(), noon);

    clock->Sync();
    EXPECT_EQ(clock->ServerTime(), noon.AddSeconds(-1));

    server->time = noon.AddHours(-2);  // the server's clock was set back
    Pass(1);
    EXPECT_EQ(clock->ServerTime(), noon.AddHours(-2));
}

TEST_F(ClientCore, ChangedPreferencesAreSavedOnceAfterTenSeconds) {
    // The value on the disk, after all writing is done.
    auto stored = [](const char* key) {
        while (!PoolIsIdle()) std::this_thread::yield();
        return Preferences(Device::DataFolder() / "preferences.json").GetInt(key);
    };
    PlayerPrefsProxy::seed = "dev-";
    PlayerPrefsProxy::Save();

    PlayerPrefsProxy::PutInt("first", 1);
    Pass(3);
    PlayerPrefsProxy::PutBool("second", true);
    Pass(6);
    EXPECT_EQ(stored("dev-first"), 0);
    Pass(1);
    EXPECT_EQ(stored("dev-first"), 1);
    EXPECT_EQ(stored("dev-second"), 1);

    PlayerPrefsProxy::PutInt("first", 2);
    Pass(10);
    EXPECT_EQ(stored("dev-first"), 2);

    // Callers don't see the seed.
    EXPECT_TRUE(PlayerPrefsProxy::HasKey("first"));
    EXPECT_FALSE(PlayerPrefsProxy::HasKey("dev-first"));
    EXPECT_TRUE(PlayerPrefsProxy::GetBool("none", true));

    // A value of another type counts as missing.
    DateTime date(2024, 2, 3, 4, 5, 6, 7, DateTimeKind::Utc);
    PlayerPrefsProxy::PutDateTime("date", date);
    EXPECT_EQ(PlayerPrefsProxy::GetDateTime("date", DateTime()), date);
    EXPECT_EQ(PlayerPrefsProxy::GetDateTime("first", date), date);

    PlayerPrefsProxy::DeleteAll();
    EXPECT_EQ(stored("dev-first"), 0);
    PlayerPrefsProxy::seed = "";
}

// ---- The root component ----

namespace {

struct DismissVM : ObservableBehaviour {
    ObservableEvent _dismiss;
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _dismiss); }
};

// Creates a popup that adds its name to `heard` when the player dismisses it with the back key.
Node& NewPopup(std::string& heard, const char* name, Connections& c) {
    REGISTER_PARTS(DismissVM, AndroidBackButtonBinder);
    const auto popupTemplate = Template::Parse(R"({"DismissVM": {},
        "AndroidBackButtonBinder": {"_dismissAction": {"vm": ":DismissVM", "field": "_dismiss"}}})");
    Node& popup = popupTemplate->Instantiate();
    c += popup.Get<DismissVM>()->_dismiss.AddListener([&heard, name] { heard += name; });
    return popup;
}

}

TEST_F(ClientCore, TheBackKeyDismissesTheNewestPopup) {
    struct Navigation : QuietNavigation {
        bool busy = false;
        bool IsBusy() const override { return busy; }
    };
    auto navigation = Make<Navigation>();
    CommonServiceFactory::Register<INavigationService>(navigation);
    CommonServiceFactory::Register<ITriggerService, QuietTriggers>();
    Node::New("main").Add<Main>();
    int frames = 0;
    std::string heard;
    Connections c;
    c += Main::OnUpdate().Connect([&] { ++frames; });
    auto& first = NewPopup(heard, "first ", c);
    auto& second = NewPopup(heard, "second ", c);

    // While the navigation is busy, the back key does nothing.
    navigation->busy = true;
    Hand::Press(Key::Back);
    EXPECT_EQ(heard, "");
    EXPECT_GT(frames, 0);

    navigation->busy = false;
    Hand::Press(Key::Back);
    second.SetActive(false);
    Hand::Press(Key::Back);
    second.SetActive(true);
    first.DestroyNow();
    Hand::Press(Key::Back);
    EXPECT_EQ(heard, "second first second ");

    Main::Instance()->node->DestroyNow();
    EXPECT_EQ(Main::Instance(), nullptr);
}

TEST_F(ClientCore, ShutDownRemovesServicesAndEventHandlers) {
    int heard = 0;
    auto events =
        DomainEvents::RegisterDomainEventHandler<GameEndEvent>([&](const GameEndEvent&) { ++heard; });
    auto end = Main::ShuttingDown().Connect([&] {
        GameEndEvent::Raise();
        if (CommonServiceFactory::ServiceExists<IClock>()) heard += 10;
    });

    Main::ShutDown();
    GameEndEvent::Raise();

    EXPECT_EQ(heard, 11);
    EXPECT_FALSE(CommonServiceFactory::ServiceExists<IClock>());
}

TEST_F(ClientCore, EventHandlersAreCalledByPriority) {
    std::string heard;
    auto add = [&](char name, int priority, bool stops = false) {
        return PriorityEvents<BackButtonEvent>::Register(
            [&heard, name, stops](BackButtonEvent& e) {
                heard += name;
                e.stopPropagation = stops;
            },
            priority);
    };
    auto raise = [&] {
        BackButtonEvent e;
        PriorityEvents<BackButtonEvent>::Raise(e);
        return std::exchange(heard, "");
    };
    EXPECT_EQ(raise(), "");

    auto a = add('A', 0);
    auto b = add('B', 5);
    auto c = add('C', 5);
    auto d = add('D', -1);
    EXPECT_EQ(raise(), "BCAD");

    auto highest = PriorityEvents<BackButtonEvent>::RegisterHighestPriority([&](BackButtonEvent&) {
        heard += 'E';
        b = {};
    });
    auto lowest =
        PriorityEvents<BackButtonEvent>::RegisterLowestPriority([&](BackButtonEvent&) { heard += 'F'; });
    EXPECT_EQ(raise(), "ECADF");

    auto stop = add('X', 0, /*stops=*/true);
    EXPECT_EQ(raise(), "ECAX");
}

TEST_F(ClientCore, PausesOverAMinuteCountAsLong) {
    struct Teardown : QuietTeardown {
        bool restarts = false;
        bool byAd = false;
        bool TryTeardownAfterPause(TimeSpan, bool isPausedByAd) override {
            byAd = isPausedByAd;
            return restarts;
        }
    };
    auto teardown = Make<Teardown>();
    CommonServiceFactory::Register<ITeardownService>(teardown);
    ApplicationPauseHandler handler;
    std::string heard;
    auto c =
        DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([&](const ApplicationPauseEvent& e) {
            heard += e.IsPaused ? "away" : "back";
            if (e.IsPausedForLongTime) heard += " long";
            if (e.IsPausedByAd) heard += " ad";
            heard += ", ";
        });
    // Leaves the game for so many seconds. Returns the events.
    auto away = [&](double seconds) {
        handler.PauseEvent(true);
        Pass(seconds);
        handler.PauseEvent(false);
        return std::exchange(heard, "");
    };

    EXPECT_EQ(away(60), "away, back, ");
    EXPECT_EQ(away(61), "away, back long, ");

    handler.Slept(TimeSpan::FromHours(8));
    EXPECT_EQ(std::exchange(heard, ""), "away, back long, ");

    AdsOverlayChangedEvent::Raise(true);
    EXPECT_EQ(away(1), "away ad, back ad, ");

    // If the teardown service restarts the client, the player's return isn't reported.
    teardown->restarts = true;
    EXPECT_EQ(away(100), "away ad, ");
    EXPECT_TRUE(teardown->byAd);
    teardown->restarts = false;
    EXPECT_EQ(away(1), "away, back, ");
}
