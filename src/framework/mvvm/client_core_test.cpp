/*
 * Tests the core of the client with a clock that moves only when a test says so. The fixture
 * registers a fake server clock and a ClientClock that runs on fake engine time; AdvanceClock adds
 * seconds and updates the clock, which also drives whatever waits for time to pass, such as the
 * saving of preferences. Services, events and preferences are global, so tests replace the
 * services they need and hold their event handlers in local connections. The tests cover services
 * and responses first, then time and preferences, and last the root component, event priorities
 * and pauses.
 */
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
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/log_error_once.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/api/trigger_service.h"
#include "platform/foundation/testing.h"

using namespace Harbix;

namespace {

struct TestTime : IEngineClock {
    // With 100 seconds already passed, the clock under test works out 11:58:20 as the time of the
    // start. A start of 0 seconds would not show whether that subtraction is done.
    DateTime utcNow = DateTime(2024, 5, 1, 12, 0, 0, 0, DateTimeKind::Utc);
    double secondsSinceStart = 100;
    DateTime UtcNow() const override { return utcNow; }
    double RealtimeSinceStartup() const override { return secondsSinceStart; }
};
struct TestServerClock : IServerClock {
    // Empty until a test sets it, so the client begins without any answer from the server.
    std::optional<DateTime> time;
    std::optional<DateTime> ApproximateServerTime() const override { return time; }
};

struct ClientCore : testing::Test {
    Ref<TestTime> time = Make<TestTime>();
    Ref<TestServerClock> server = Make<TestServerClock>();
    Ref<ClientClock> clock;

    ClientCore() {
        // The server's clock must be registered before the Update below, which asks it for the
        // time.
        CommonServiceFactory::Register<IServerClock>(server);
        clock = Make<ClientClock>(time);
        CommonServiceFactory::Register<IClock>(clock);
        clock->Update();
    }
    // Removes the nodes that a test has left behind, so that they don't react to the events of the
    // next test.
    ~ClientCore() override { Scene::UnloadAll(); }

    void AdvanceClock(double seconds) {
        time->secondsSinceStart += seconds;
        clock->Update();
    }
};

}

// ---- Services ----

TEST_F(ClientCore, AServiceReportsOnceThatItIsReady) {
    struct IQuests : virtual IBaseService {};
    struct Quests : BaseService, IQuests {
        bool initializedInInit = false;
        void Init() override { initializedInInit = IsInitialized(); }
        void Loaded() {
            OnInitCallback();
            LogInfo().WithDimension("quests", 3).Message("Loaded");
        }
    };

    Kindrel::Testing::HeardLog log;
    Quests quests;
    int readyCount = 0;
    static_cast<IQuests&>(quests).Initialize([&] { ++readyCount; });
    EXPECT_TRUE(quests.initializedInInit);
    // Initialize only starts the service. It counts as ready when it calls OnInitCallback itself,
    // which may be much later than Init.
    EXPECT_EQ(readyCount, 0);

    quests.Loaded();
    quests.Loaded();
    EXPECT_EQ(readyCount, 1);

    // Both calls of Loaded write their line; only the callback is limited to one call.
    ASSERT_EQ(log.Lines().size(), 2);
    // The name of the service's class comes first, ahead of the "quests" dimension that Loaded
    // adds.
    EXPECT_EQ(log.Lines()[0].dimensions[0].value, "Quests");
}

TEST_F(ClientCore, AServiceHasOnlyTheSubscriptionsOfItsLastStart) {
    struct PointsOfPlayer {
        int _points = 0;
    };
    // The points live in the OfPlayer base and the subscription in _connections. The test shows
    // that a teardown clears both, and that a new start drops the old subscription.
    struct Points : BaseService, OfPlayer<PointsOfPlayer> {
        Signal<int> onWord;
        void Init() override {
            _connections += onWord.Connect([this](int points) { _points += points; });
        }
        int Count() const { return _points; }
    };

    Points points;
    points.Initialize();
    points.Initialize();  // the player tries a failed start again
    points.onWord.Raise(7);
    // If the connection of the first Initialize were still there, the 7 would be added twice and
    // give 14.
    EXPECT_EQ(points.Count(), 7);

    TeardownStartEvent::Raise();
    points.onWord.Raise(7);
    // The count is 0 only if the 7 from before the teardown is gone and the second 7 reached no
    // handler.
    EXPECT_EQ(points.Count(), 0);
}

TEST_F(ClientCore, AThrottledErrorIsLoggedOnceForEachKey) {
    Kindrel::Testing::HeardLog log;
    for (auto* key : {"a", "a", "b"}) LoggerExtension::ThrottledError({}, "No sound", key);
    // The second "a" is dropped although the message is the same for all three; the key alone
    // decides.
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 2);
}

TEST_F(ClientCore, DomainEventsPassTheirFieldsToHandlers) {
    auto state = SceneLoadedEvent::ERROR;
    auto c = DomainEvents::RegisterDomainEventHandler<SceneLoadedEvent>(
        [&](const SceneLoadedEvent& e) { state = e.State; });
    SceneLoadedEvent::Raise(SceneLoadedEvent::GAME);
    EXPECT_EQ(state, SceneLoadedEvent::GAME);

    // Without arguments the event carries the default of its field, not the GAME of the raise
    // before.
    SceneLoadedEvent::Raise();
    EXPECT_EQ(state, SceneLoadedEvent::LOBBY);
}

TEST_F(ClientCore, ResponsesTellSuccessFromFailure) {
    using ErrorResponse = HarbixResponse<Ref<Error>>;
    // A null error still makes the response an error, since the constructor that is chosen
    // decides, not the value. In the same way, the number 0 is a success.
    EXPECT_TRUE(ErrorResponse(Ref<Error>()).IsError());
    EXPECT_TRUE(HarbixResponse<int>(0).IsSuccess());
    // A response that was created without a result is neither a success nor a failure, so IsError
    // can't be replaced by !IsSuccess.
    EXPECT_FALSE(ErrorResponse().IsSuccess() || ErrorResponse().IsError());

    auto data = Make<Error>(-7, "data", 200);
    ErrorResponse good(Response::Success<Error>(data));
    EXPECT_TRUE(good.IsSuccess());
    EXPECT_EQ(good.Data, data);
    EXPECT_EQ(good.ConvertResponseData(5).Data, 5);
    ErrorResponse bad(Response::Failure<Error>(Make<Error>(-3, "", 400)));
    EXPECT_EQ(bad.ToString(), "ERROR (-3)");
    // A missing response counts as a failure too.
    EXPECT_TRUE(ErrorResponse(Ref<ResponseOf<Error>>()).IsError());

    // An answer that is dropped before it is called reports a failure.
    bool failed = false;
    {
        Answer<ErrorResponse> lost([&](const ErrorResponse& response) { failed = response.IsError(); });
    }
    // The failure is delivered as work posted to the main thread, after `lost` is gone. This is
    // why `failed` is declared outside the block.
    MainThread::RunPostedWork();
    EXPECT_TRUE(failed);
}

// ---- Time ----

TEST_F(ClientCore, DeviceTimeIgnoresChangesOfTheSystemClock) {
    auto start = clock->DeviceTime();
    EXPECT_EQ(start, time->utcNow);

    // The system clock jumps by an hour, but the client read it only in its constructor. Just the
    // 30 seconds below count.
    time->utcNow = time->utcNow.AddHours(1);
    AdvanceClock(30);
    EXPECT_EQ(clock->DeviceTime(), start.AddSeconds(30));
    EXPECT_EQ(clock->ServerTime(), clock->DeviceTime());

    AdvanceClock(1);
    // The fallback to the device's time isn't kept as the server's time, so it moves on as well:
    // 30 + 1 seconds.
    EXPECT_EQ(clock->ServerTime(), start.AddSeconds(31));
}

TEST_F(ClientCore, ServerTimeIgnoresSmallStepsBackUntilASync) {
    DateTime noon(2024, 6, 1, 12);
    server->time = noon;
    AdvanceClock(1);

    // A step back of one second is less than the limit of a minute, so the clock stays at noon.
    server->time = noon.AddSeconds(-1);
    AdvanceClock(1);
    EXPECT_EQ(clock->ServerTime(), noon);

    clock->Sync();
    // Sync forgets the stored time, and the next call of ServerTime asks the server's clock at
    // once, without an Update. Now the smaller time is accepted.
    EXPECT_EQ(clock->ServerTime(), noon.AddSeconds(-1));

    server->time = noon.AddHours(-2);  // the server's clock was set back
    AdvanceClock(1);
    EXPECT_EQ(clock->ServerTime(), noon.AddHours(-2));
}

TEST_F(ClientCore, ChangedPreferencesAreSavedOnceAfterTenSeconds) {
    // The value on the disk, after all writing is done.
    auto stored = [](const char* key) {
        while (!TryFinishPoolWork()) std::this_thread::yield();
        // A new Preferences object reads the file, so the test sees what was written and not what
        // the proxy holds in memory.
        return Preferences(Device::DataFolder() / "preferences.json").GetInt(key);
    };
    PlayerPrefsProxy::keyPrefix = "dev-";
    PlayerPrefsProxy::Save();

    PlayerPrefsProxy::PutInt("first", 1);
    AdvanceClock(3);
    PlayerPrefsProxy::PutBool("second", true);
    AdvanceClock(6);
    // Nine seconds have passed since the first change, so nothing is written yet.
    EXPECT_EQ(stored("dev-first"), 0);
    AdvanceClock(1);
    EXPECT_EQ(stored("dev-first"), 1);
    // The second value is saved after only 7 seconds. The ten seconds run from the first unsaved
    // change, and later changes don't start them again.
    EXPECT_EQ(stored("dev-second"), 1);

    PlayerPrefsProxy::PutInt("first", 2);
    AdvanceClock(10);
    // A change after a save starts ten new seconds.
    EXPECT_EQ(stored("dev-first"), 2);

    // Callers don't see the seed.
    EXPECT_TRUE(PlayerPrefsProxy::HasKey("first"));
    // The proxy puts the prefix before each key, so this looks for "dev-dev-first".
    EXPECT_FALSE(PlayerPrefsProxy::HasKey("dev-first"));
    EXPECT_TRUE(PlayerPrefsProxy::GetBool("none", true));

    // A value of another type counts as missing.
    DateTime date(2024, 2, 3, 4, 5, 6, 7, DateTimeKind::Utc);
    PlayerPrefsProxy::PutDateTime("date", date);
    EXPECT_EQ(PlayerPrefsProxy::GetDateTime("date", DateTime()), date);
    // "first" holds the number 2, which is no date, so the default is returned.
    EXPECT_EQ(PlayerPrefsProxy::GetDateTime("first", date), date);

    PlayerPrefsProxy::DeleteAll();
    // The clock hasn't moved since DeleteAll, so the deletion doesn't wait for the ten seconds.
    EXPECT_EQ(stored("dev-first"), 0);
    // The prefix is static and would otherwise carry over into later tests.
    PlayerPrefsProxy::keyPrefix = "";
}

// ---- The root component ----

namespace {

// Holds the event that the back button binder in the template below raises through its "_dismiss"
// field.
struct DismissVM : ObservableBehaviour {
    ObservableEvent _dismiss;
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _dismiss); }
};

// Creates a popup that adds its name to `dismissed` when the player dismisses it with the back key.
Node& NewPopup(std::string& dismissed, const char* name, Connections& c) {
    REGISTER_PARTS(DismissVM, AndroidBackButtonBinder);
    const auto popupTemplate = Template::Parse(R"({"DismissVM": {},
        "AndroidBackButtonBinder": {"_dismissAction": {"vm": ":DismissVM", "field": "_dismiss"}}})");
    Node& popup = popupTemplate->Instantiate();
    // The handler keeps a reference to `dismissed` and the bare pointer `name`. The string must
    // outlive the connections in `c`, and the name should be a literal.
    c += popup.Get<DismissVM>()->_dismiss.AddListener([&dismissed, name] { dismissed += name; });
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
    std::string dismissed;
    Connections c;
    c += Main::OnUpdate().Connect([&] { ++frames; });
    auto& first = NewPopup(dismissed, "first ", c);
    auto& second = NewPopup(dismissed, "second ", c);

    // While the navigation is busy, the back key does nothing.
    navigation->busy = true;
    Hand::Press(Key::Back);
    EXPECT_EQ(dismissed, "");
    // Shows that Main did run frames during the press. Otherwise the empty string above would
    // prove nothing.
    EXPECT_GT(frames, 0);

    navigation->busy = false;
    Hand::Press(Key::Back);
    second.SetActive(false);
    Hand::Press(Key::Back);
    second.SetActive(true);
    first.DestroyNow();
    Hand::Press(Key::Back);
    // The first press reaches the newest popup. The second goes to "first", because "second" is
    // inactive, and the third to "second" again, which is active once more while "first" is
    // destroyed.
    EXPECT_EQ(dismissed, "second first second ");

    Main::Instance()->node->DestroyNow();
    EXPECT_EQ(Main::Instance(), nullptr);
}

TEST_F(ClientCore, ShutDownRemovesServicesAndEventHandlers) {
    int callCount = 0;
    auto events =
        DomainEvents::RegisterDomainEventHandler<GameEndEvent>([&](const GameEndEvent&) { ++callCount; });
    // Runs during the shutdown, while event handlers and services must still work: the event adds
    // 1 and the registered clock adds 10.
    auto end = Main::ShuttingDown().Connect([&] {
        GameEndEvent::Raise();
        if (CommonServiceFactory::ServiceExists<IClock>()) callCount += 10;
    });

    Main::ShutDown();
    GameEndEvent::Raise();

    // The raise after the shutdown finds no handler. If it did, the count would be 12.
    EXPECT_EQ(callCount, 11);
    EXPECT_FALSE(CommonServiceFactory::ServiceExists<IClock>());
}

TEST_F(ClientCore, EventHandlersAreCalledByPriority) {
    std::string calls;
    auto add = [&](char name, int priority, bool stops = false) {
        return PriorityEvents<BackButtonEvent>::Register(
            [&calls, name, stops](BackButtonEvent& e) {
                calls += name;
                e.stopPropagation = stops;
            },
            priority);
    };
    auto raise = [&] {
        BackButtonEvent e;
        PriorityEvents<BackButtonEvent>::Raise(e);
        // Returns the letters of this raise and empties the string for the next one.
        return std::exchange(calls, "");
    };
    EXPECT_EQ(raise(), "");

    auto a = add('A', 0);
    auto b = add('B', 5);
    auto c = add('C', 5);
    auto d = add('D', -1);
    // Higher priorities come first. B and C have the same priority and keep the order in which
    // they were registered.
    EXPECT_EQ(raise(), "BCAD");

    auto highest = PriorityEvents<BackButtonEvent>::RegisterHighestPriority([&](BackButtonEvent&) {
        calls += 'E';
        // Disconnects B while the event is being raised. B must not be called any more, even in
        // this same raise, so the result is "ECADF" without a B.
        b = {};
    });
    auto lowest =
        PriorityEvents<BackButtonEvent>::RegisterLowestPriority([&](BackButtonEvent&) { calls += 'F'; });
    EXPECT_EQ(raise(), "ECADF");

    auto stop = add('X', 0, /*stops=*/true);
    // X has the priority of A but was registered later, so it follows A. It stops the event, and D
    // and even the lowest handler F are left out.
    EXPECT_EQ(raise(), "ECAX");
}

TEST_F(ClientCore, PausesOverAMinuteCountAsLong) {
    // Plays the service that may restart the client after a pause, and records what it was told
    // about ads.
    struct Teardown : QuietTeardown {
        bool restarts = false;
        bool wasPausedByAd = false;
        bool TryTeardownAfterPause(TimeSpan, bool isPausedByAd) override {
            wasPausedByAd = isPausedByAd;
            return restarts;
        }
    };
    auto teardown = Make<Teardown>();
    CommonServiceFactory::Register<ITeardownService>(teardown);
    ApplicationPauseHandler handler;
    std::string events;
    auto c =
        DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([&](const ApplicationPauseEvent& e) {
            events += e.IsPaused ? "away" : "back";
            if (e.IsPausedForLongTime) events += " long";
            if (e.IsPausedByAd) events += " ad";
            events += ", ";
        });
    // Leaves the game for so many seconds. Returns the events.
    auto leaveFor = [&](double seconds) {
        handler.PauseEvent(true);
        AdvanceClock(seconds);
        handler.PauseEvent(false);
        return std::exchange(events, "");
    };

    // Exactly 60 seconds is not yet long; the limit must be exceeded.
    EXPECT_EQ(leaveFor(60), "away, back, ");
    EXPECT_EQ(leaveFor(61), "away, back long, ");

    // A sleep is reported as a whole pause, with both events, though PauseEvent was never called
    // for it. Its length is passed in, as the test's clock stands still.
    handler.HandleSleep(TimeSpan::FromHours(8));
    EXPECT_EQ(std::exchange(events, ""), "away, back long, ");

    AdsOverlayChangedEvent::Raise(true);
    EXPECT_EQ(leaveFor(1), "away ad, back ad, ");

    // If the teardown service restarts the client, the player's return isn't reported.
    teardown->restarts = true;
    // The ad still counts, because no event has ended it. The pause is long enough for "back
    // long", but the restart suppresses that event.
    EXPECT_EQ(leaveFor(100), "away ad, ");
    EXPECT_TRUE(teardown->wasPausedByAd);
    teardown->restarts = false;
    // The restart has also cleared the ad, as neither event mentions it now.
    EXPECT_EQ(leaveFor(1), "away, back, ");
}
