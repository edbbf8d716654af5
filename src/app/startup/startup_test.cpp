// Tests the whole start of the client, with its screen and the real game server.
#include <gtest/gtest.h>

#include "app/startup/auth_service.h"
#include "app/startup/config_settings_service.h"
#include "app/startup/game_main.h"
#include "app/startup/service_registration.h"
#include "app/startup/session_service.h"
#include "app/startup/testing.h"
#include "base/files.h"
#include "base/pool.h"
#include "engine/device.h"
#include "engine/display.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/telemetry_events.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/user_local_database.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/event_census.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/storage_files.h"
#include "platform/foundation/testing.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/disk_based_cache.h"
#include "server/api/server_process.h"

using namespace Lexaro;
using enum StartupState;
using States = std::vector<StartupState>;

namespace {

// The states of an undisturbed first start, in their order. Tests compare what they recorded with
// the whole list, or cut it at a state: a failed step splits it at LOAD_CONFIGS_ENTER, and a
// restart takes the tail from INIT_ANONYMOUS_SERVICES_ENTER. A state that is added to the start
// must be put in its place here too.
const States AllStates{REGISTER_SERVICES_ENTER, REGISTER_SERVICES_EXIT, REGISTER_EVENTS_ENTER,
    REGISTER_EVENTS_EXIT, INIT_KD_ENTER, INIT_KD_EXIT, INIT_ANONYMOUS_SERVICES_ENTER,
    INIT_ANONYMOUS_SERVICES_EXIT, INIT_SESSION_ENTER, INIT_SESSION_EXIT, LOAD_CONFIGS_ENTER,
    LOAD_CONFIGS_EXIT, AUTH_ENTER, AUTH_EXIT, INIT_PROFILE, NAVIGATION, COMPLETE};

struct Startup : testing::Test, RunningGame {
    Startup() { allowsClientErrors = true; }
    States states;
    Connection listening;
    std::map<StartupState, std::function<void()>> onceAt;  // called once, when the state begins

    // Hides the base class's method. The handler is registered before the start begins, so that
    // REGISTER_SERVICES_ENTER is recorded as well.
    void BeginStart() {
        states.clear();
        listening = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
            states.push_back(e.State);
            // The entry leaves the map before it is called. So an action may itself change the
            // state, which raises this event again inside the call, without being called twice.
            // The extracted node keeps the function alive until the call returns.
            if (auto found = onceAt.extract(e.State)) found.mapped()();
        });
        RunningGame::BeginStart();
    }
    // Looks only at the present state. After a teardown this works because the state has already
    // left COMPLETE when Teardown returns; otherwise the wait would end with the old start.
    void RunTo(StartupState state, Where where = Where::current()) {
        WaitUntil([&] { return Service<IStartupService>()->State() == state; }, 120, where);
    }
    static std::string Message() { return TextOf("Message"); }
    static int UserId() { return Service<UserService>()->User->Id; }
    // Leaves out the labels, which all listen for a new language: after another start, the lobby may show one
    // label more.
    static std::map<std::string, int> CountHandlers() {
        auto all = CountDomainEventHandlers();
        all.erase("Harbix::LocalizationsUpdatedEvent");
        return all;
    }
};

}

TEST_F(Startup, TheLoadingScreensTilesFallIntoPlace) {
    RegisterMain();
    CommonServiceFactory::Register<IClock, Clock>();
    GameMain::ShowLoadingScreen();
    // The colour of the last tile to fall, at a place that the letter leaves free.
    auto lastTile = [] {
        auto& picture = Display::Picture();
        // Row 391 of 650, counted from the other end: 650 - 1 - 391 = 258.
        return picture.Row(650 - 1 - 391)[picture.width / 2 + 109];
    };

    // Two steps bring the animation to 0.1, and the 20 below to 1.1. The tile must still be
    // missing at the first point and lie in place at the second.
    for (int i = 0; i < 2; ++i) App::Step(0.05);
    EXPECT_GT(lastTile().g, lastTile().r);  // still the backdrop
    for (int i = 0; i < 20; ++i) App::Step(0.05);
    EXPECT_GT(lastTile().r, 200);
    EXPECT_GT(lastTile().r, lastTile().b + 60);
    App::ShutDown();
}

TEST_F(Startup, EachStartSignsInTheDevicesAccount) {
    // Must be set before the start, because the new profile takes its primary language from it.
    setenv("LANG", "en_GB.UTF-8", 1);
    BeginStart();
    RunTo(COMPLETE);
    unsetenv("LANG");
    EXPECT_EQ(states, AllStates);
    const int me = UserId();
    EXPECT_GT(me, 0);
    EXPECT_EQ(Service<ILexaroProfileService>()->PrimaryLanguage(), GameLocale::English_GB);
    // COMPLETE doesn't promise an open session, so this waits for one instead of checking at once.
    WaitUntil([] { return Service<SessionService>()->IsSessionOpen(); });

    Quit();
    // The data folder is kept, so the same id shows that the account was found again and not
    // created anew.
    BeginStart();
    RunTo(COMPLETE);
    EXPECT_EQ(UserId(), me);
}

TEST_F(Startup, AFailedStepIsExplainedAndCanBeRetried) {
    // At INIT_KD_EXIT the server already takes commands, and the configs haven't been loaded yet.
    // Faults that are set later could miss the request.
    onceAt[INIT_KD_EXIT] = [] {
        ControlServer("route=config&faults=garbage,garbage,garbage,garbage,garbage,garbage");
    };

    BeginStart();
    RunTo(ERROR);
    Frame();
    EXPECT_EQ(Message(), "The game server’s answer makes no sense.");
    // Replaces the faults for the configs, so that none of them is left to spoil the retry.
    ControlServer("route=none&faults=503");
    Tap("Retry");
    EXPECT_EQ(Message(), "Reading the house rules…");
    RunTo(COMPLETE);

    // LOAD_CONFIGS_ENTER fails and is repeated.
    const auto failing = std::ranges::find(AllStates, LOAD_CONFIGS_ENTER);
    // The first 11 states, up to and including the failed one, then ERROR, then the 7 from the
    // failed state to COMPLETE: 19 in all.
    States expected(AllStates.begin(), failing + 1);
    expected.push_back(ERROR);
    expected.insert(expected.end(), failing, AllStates.end());
    EXPECT_EQ(states, expected);
}

TEST_F(Startup, ADatabaseOfANewerVersionIsReported) {
    std::filesystem::create_directories(_serverData / "0");
    SqliteFile games(_serverData / "0" / "server.db");
    games.Run("CREATE TABLE games (id)");
    // SQLite keeps this number in the file for the program's own use. It only has to be higher
    // than the version that the server knows. The file must exist before the start, in which the
    // server opens it.
    games.Run("PRAGMA user_version = 1000000");
    BeginStart();
    RunTo(ERROR);
    Frame();
    EXPECT_NE(Message().find("newer version"), std::string::npos);
}

TEST_F(Startup, AGameThatIsOpenOnAnotherComputerCanBeClosedThere) {
    const auto folder = _serverData / "0";
    ServerProcess other(folder, {"--test"});
    // Written while the other server runs. The text doesn't match this computer, so the folder
    // seems to be in use elsewhere.
    WriteFile(folder / "computer", AsBytes("another number"));
    BeginStart();
    RunTo(ERROR);
    Frame();
    EXPECT_NE(Message().find("another computer"), std::string::npos) << Message();

    // Ends only the process. The test leaves the strange text in the file, so the text alone must
    // not stop the retry.
    other.Kill();
    Tap("Retry");
    RunTo(COMPLETE);
}

TEST_F(Startup, RetrySignsInAgainAfterARefusal) {
    onceAt[INIT_KD_EXIT] = [] {
        Service<NetworkService>()->AllowNetworkRequestBatching = false;  // requests in a batch get no faults
        ControlServer("route=users$&faults=garbage");
    };

    BeginStart();
    RunTo(ERROR);
    Frame();
    EXPECT_EQ(Message(), "The game server won’t let you in.");
    Tap("Retry");
    RunTo(COMPLETE);
    // Retry goes back to INIT_SESSION_ENTER here and doesn't just repeat the step that failed.
    // Compare `retryFrom` in the steps of StartupService.
    EXPECT_EQ(std::ranges::count(states, INIT_SESSION_ENTER), 2);
}

TEST_F(Startup, AnAccountLostByTheServerIsReplacedByANewOne) {
    Start();
    Text token = Service<UserService>()->User->SecretKey;
    Service<ILexaroProfileService>()->SetDisplayName("Forgotten");
    PlayerPrefsProxy::PutInt("mine", 1);
    // Gives the new name time to reach the server, whose files serve as the backup below.
    Wait(1);
    Quit();

    ReplaceServer();
    BeginStart();
    WaitUntil([] { return Service<SessionService>()->IsSessionOpen(); });
    RunTo(COMPLETE);
    // The account must be replaced without the player's help, so the start may not even pass
    // through ERROR.
    EXPECT_EQ(std::ranges::count(states, ERROR), 0);
    EXPECT_NE(Service<UserService>()->User->SecretKey, token);
    EXPECT_EQ(Service<ILexaroProfileService>()->Self()->DisplayName(), "Player1");
    EXPECT_TRUE(PlayerPrefsProxy::HasKey("mine"));
    Wait(2);
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());
    Quit();

    // The player restores a backup: the next server gets the files of the first one.
    ReplaceServer();
    // The servers' folders are numbered: the first had 0, its replacement 1, and this one gets 2.
    // The rename must come before Start, so that the third server opens the old files and not an
    // empty folder.
    std::filesystem::rename(_serverData / "0", _serverData / "2");
    Start();
    EXPECT_EQ(Service<ILexaroProfileService>()->Self()->DisplayName(), "Forgotten");
}

TEST_F(Startup, ASilentServerIsCalledSlowAndAskedAgain) {
    onceAt[INIT_KD_EXIT] = [] { ControlServer("hold=on"); };
    BeginStart();
    RunTo(INIT_KD_ENTER);
    std::set<std::string> messages;
    // Runs until the client itself gives up and counts as offline. The message about slowness must
    // have been shown at some time before that.
    for (Service<NetworkService> network; network->IsOnline();) {
        App::Step(
            TryFinishPoolWork() ? 0.25 : 0);  // unlike Frame, this doesn't wait for the server's answers
        messages.insert(Message());
    }
    EXPECT_TRUE(messages.contains("The game server is slow today. One moment…"));
    ControlServer("hold=off");
    RunTo(COMPLETE);
}

TEST_F(Startup, GoesOnByItselfOnceTheServerIsBack) {
    for (const char* fault : {"569", "die"}) {
        // The action refers to the loop's variable. That is fine because it is called during this
        // round's start, before `fault` changes.
        onceAt[INIT_KD_EXIT] = [&] { ControlServer(Concat("route=config&faults=", fault)); };
        BeginStart();
        // A server that was started again has the usual settings. So the player must accept the terms.
        if (fault == std::string_view("die")) Tap("Accept");
        RunTo(COMPLETE);
        Quit();
        // Makes the next round a first start again. It comes after Quit, when the client no longer
        // uses the folder.
        std::filesystem::remove_all(Device::DataFolder());
    }

    BeginStart();
    onceAt[INIT_KD_EXIT] = [] {
        // The events are raised by hand and each message is read right after, with no frame
        // between, so the handlers must set the text at once. A maintenance event without a text
        // gets the usual sentence; one with a text is shown word for word.
        DomainEvents::Raise(ConnectivityChangedEvent{false, "test"});
        EXPECT_EQ(Message(), "The game server isn’t answering. Still trying…");
        DomainEvents::Raise(MaintenanceModeEvent{/*OnMaintenance=*/true, /*ErrorMessage=*/nullptr});
        EXPECT_EQ(Message(), "The game server is down for maintenance. Please come back in a little while.");
        DomainEvents::Raise(MaintenanceModeEvent{true, "Back at noon"});
        EXPECT_EQ(Message(), "Back at noon");
    };
    // No event takes back the maintenance, yet the start must get to its end.
    RunTo(COMPLETE);
}

TEST_F(Startup, DamagedFilesDoNotChangeTheAccount) {
    BeginStart();
    RunTo(COMPLETE);
    const int me = UserId();
    auto data = Device::DataFolder();
    // The path is asked for while the services exist. The damage is done after Quit.
    auto user = Service<DiskBasedCache>()->FilePath(CacheKey::UserKey());
    auto emptyAccount = [&] { WriteFile(user, {}); };
    auto removeCopies = [&] { std::filesystem::remove_all(data / "DiskBasedCacheDirectory"); };
    auto spoilCounts = [&] {
        for (auto& file : std::filesystem::directory_iterator(data / "lexaro-userdb")) {
            WriteFile(file.path(), AsBytes(std::string(9000, 'x')));
        }
    };
    const std::pair<const char*, std::function<void()>> damages[] = {
        {"an empty account", emptyAccount},
        {"no copies", removeCopies},
        {"counts that make no sense", spoilCounts},
    };
    // Each damage meets the files that the start before it has left, so that start has had the
    // chance to repair the earlier damage.
    for (auto& [what, damage] : damages) {
        SCOPED_TRACE(what);
        // Quit comes first, or the running client could write good data over the damage.
        Quit();
        damage();
        BeginStart();
        RunTo(COMPLETE);
        EXPECT_EQ(UserId(), me);
    }
}

TEST_F(Startup, AnErrorAtTheSignInDoesNotReplaceAGuestsAccount) {
    BeginStart();
    RunTo(COMPLETE);
    const int me = UserId();
    WriteFile(Service<DiskBasedCache>()->FilePath(CacheKey::UserKey()), {});
    Quit();

    onceAt[INIT_KD_EXIT] = [] {
        // Senseless answers are an error and not a refusal. The client must stop at ERROR and keep
        // the account, where an account that the server doesn't know would be replaced.
        ControlServer("route=me/sessions&faults=garbage,garbage,garbage,garbage,garbage,garbage");
    };
    BeginStart();
    RunTo(ERROR);
    Frame();
    ControlServer("route=none&faults=503");
    Tap("Retry");
    RunTo(COMPLETE);
    EXPECT_EQ(UserId(), me);
}

TEST_F(Startup, ARestartLeavesNoNodesOrHandlersBehind) {
    BeginStart();
    RunTo(COMPLETE);
    // Lets the lobby settle before the counts are taken. `restart` waits just as long before it
    // compares.
    Wait(2);
    const int me = UserId();
    const int nodes = CountNodes();
    const auto handlers = CountHandlers();
    auto restart = [&](bool clearDiskCache) {
        states.clear();
        Service<ITeardownService>()->Teardown("test", clearDiskCache);
        // Teardown changes the state before it returns, and the new start hasn't gone further yet.
        EXPECT_EQ(states, States{UNKNOWN});
        RunTo(COMPLETE);
        // The platform stays, so the start goes on behind INIT_KD_EXIT.
        States expected(std::ranges::find(AllStates, INIT_ANONYMOUS_SERVICES_ENTER), AllStates.end());
        expected.insert(expected.begin(), UNKNOWN);
        EXPECT_EQ(states, expected);
        Wait(2);
        EXPECT_EQ(CountNodes(), nodes);
        EXPECT_EQ(CountHandlers(), handlers);
        EXPECT_EQ(UserId(), me);
    };

    // Both restarts are compared with the counts of the first start, so whatever the first one
    // leaves behind would still show in the second.
    restart(/*clearDiskCache=*/false);
    restart(/*clearDiskCache=*/true);
}

TEST_F(Startup, ServicesThatAreInitializedAgainHandleEventsOnce) {
    // As when the player tries a failed start again, many services are initialized twice without a teardown.
    onceAt[NAVIGATION] = [] { Service<IStartupService>()->ChangeState(INIT_SESSION_ENTER); };
    BeginStart();
    RunTo(COMPLETE);
    Wait(2);
    const auto handlers = CountHandlers();

    // This start initializes the services once. Equal counts show that the double initialization
    // above added no second handler.
    Service<ITeardownService>()->Teardown("test", /*clearDiskCache=*/false);
    RunTo(COMPLETE);
    Wait(2);
    EXPECT_EQ(handlers, CountHandlers());
}

TEST_F(Startup, FinishesAllProcessesWithoutWarningsOrRedraws) {
    Testing::HeardLog log;
    // Multisets, so that a process that ended twice, or never, makes the two differ even if its
    // name occurs in both.
    std::multiset<Text> begun, ended;
    auto beginning = DomainEvents::RegisterDomainEventHandler<StartTelemetryProcessEvent>(
        [&](auto& e) { begun.insert(e.Name); });
    auto ending = DomainEvents::RegisterDomainEventHandler<EndTelemetryProcessEvent>(
        [&](auto& e) { ended.insert(e.Name); });
    Start();
    Wait(4);
    for (auto* process : {"GameLoaderService.LoadGameLoader", "GameLoaderService.CreateGameLoader", "Startup",
             "NAVIGATION", "Kindrel.InitPlatform", "ConfigSettings.LoadLevelsManifest",
             "GameDataService.LoadCache", "AuthEnterState.InitializeGameDependantServices", "BotService.Init",
             "BotService.FirstRefresh", "AssetService.LoadScene(Lobby2)", "ConfigSettings.FirstRefresh"}) {
        EXPECT_EQ(begun.count(process), 1) << process;
    }
    EXPECT_EQ(begun, ended);
    EXPECT_EQ(log.Messages(LogLevel::Warn), std::vector<std::string>());

    // Draws whatever is still due, so that the count below starts from an up-to-date picture.
    // After that, asking for the picture must not draw a new one as long as nothing has changed.
    Display::Picture();
    int drawn = Display::DrawnPictureCount();
    for (int i = 0; i < 30; ++i) {
        Frame();
        Display::Picture();
    }
    EXPECT_EQ(Display::DrawnPictureCount(), drawn)
        << "Something keeps moving in an idle lobby, which costs a whole picture in every frame";
}

TEST_F(Startup, AClientThatIsTooOldOffersItsUpdate) {
    onceAt[AUTH_ENTER] = [] { Service<IStartupService>()->ChangeState(FORCE_UPDATE); };
    BeginStart();
    AwaitNode("Update");
    WaitUntilStill();
    EXPECT_EQ(Message(), "This version of the game is too old to play.");
    // Trying again can't help an old client, so both the button and the progress must be gone.
    EXPECT_FALSE(IsShown("Retry") || IsShown("Progress"));
}

TEST_F(Startup, SigningOutClearsDataButKeepsTheDevicesAccount) {
    Start();
    Service<IAccountService> account;
    int me = account->UserId();
    EXPECT_TRUE(account->IsNewUser());
    PlayerPrefsProxy::PutInt("mine", 1);

    Service<ITeardownService>()->Teardown("test", /*clearDiskCache=*/false, /*logout=*/true);
    EXPECT_FALSE(account->IsComplete());
    RunTo(COMPLETE);
    EXPECT_EQ(account->UserId(), me);
    EXPECT_FALSE(account->IsNewUser());
    // Unlike a replaced account, which keeps the player's preferences, signing out removes them.
    EXPECT_FALSE(PlayerPrefsProxy::HasKey("mine"));
}

TEST_F(Startup, AfterTwoFailedStartsTheServerMayClearTheCaches) {
    // One failed start isn't enough: with 1 the caches stay, with 2 the event is raised. Either
    // way, a start that succeeds removes the count.
    for (int failed : {1, 2}) {
        PlayerPrefsProxy::PutInt("login-attempts", failed);
        PlayerPrefsProxy::PutBool("prev-session-exception", true);
        bool cleared = false;
        auto clearing =
            DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>([&](auto&) { cleared = true; });
        Start();
        EXPECT_EQ(cleared, failed == 2);
        EXPECT_FALSE(PlayerPrefsProxy::HasKey("login-attempts"));
        Quit();
    }
}

TEST_F(Startup, ADamagedCacheFileIsWipedAtTheThirdStart) {
    Start();
    const auto file = Service<DiskBasedCache>()->FilePath(CacheKey("scheduled_local_notes", 2));
    Quit();
    Bytes noteWithoutContent{0x0A, 0x03, 0x0A, 0x01, 'x'};
    Obfuscate(noteWithoutContent);
    WriteFile(file, noteWithoutContent);

    allowsExceptions = true;  // the damaged file ends the first two starts
    // Nothing mends the file between the starts. The first two fail and are counted, so the third
    // finds two failed attempts, clears the caches and gets through.
    for (StartupState end : {ERROR, ERROR, COMPLETE}) {
        BeginStart();
        RunTo(end);
        Quit();
    }
}

TEST_F(Startup, OldCountsOfEventsArePruned) {
    Start();
    UserLocalDatabase database;
    auto note = [&](const char* name, int daysAgo) {
        // Writes the row directly, since the event must lie in the past.
        database.Connection().Run("INSERT INTO EventOccurrences VALUES (?, ?, 1)",
            {name, Clock::Instance()->ServerTime().AddDays(-daysAgo).Ticks()});
    };
    // Asks for the test's own names only, because the start may have counted other events.
    auto kept = [&] {
        return database.Connection()
            .Run("SELECT 1 FROM EventOccurrences WHERE EventName IN ('old', 'just kept', 'older')")
            .size();
    };

    note("old", 61);
    note("just kept", 60);
    database.PruneEventOccurrences();
    // The limit lies between the two: 61 days are too old, 60 are not.
    EXPECT_EQ(kept(), 1);
    note("older", 90);
    database.PruneEventOccurrences();  // does nothing within an hour of the last time
    // "just kept" and "older" are both there. At 90 days, "older" would be gone if this call had
    // pruned.
    EXPECT_EQ(kept(), 2);
}
