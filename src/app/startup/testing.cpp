/*
 * Runs the client in a hidden window against a test server, and drives it for tests. Frame is the
 * heart of it: it waits for pending work, then moves the server's clock and the client's by the
 * same step. The waiting and tapping functions repeat Frame until something holds, and throw when
 * a limit has passed. Settings must be made before BeginStart, which sends them during the
 * startup. Quit gathers complaints before and after it shuts the client down, and the next start
 * finds the same server data as long as the server number stays the same.
 */
#include "app/startup/testing.h"

#include "app/startup/game_main.h"
#include "app/startup/game_server.h"
#include "base/awaited.h"
#include "base/encoding.h"
#include "base/pool.h"
#include "base/wake.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/progress_routes.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/random.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_service.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "server/core/testing.h"
#include "all_features.h"

namespace Lexaro {

using namespace std::chrono_literals;

namespace {

// Notified when a request or work on the pool has ended. It is never destroyed, because threads may notify it
// until the process ends.
auto& workEnded = *new std::condition_variable;
std::mutex workEndedLock;
// Takes the lock although it changes no data. Otherwise the notice could fall between Frame's
// check and the start of its wait, and would be lost.
void NotifyWorkEnded() {
    std::lock_guard hold(workEndedLock);
    workEnded.notify_one();
}

// Throws, so that the test ends here and its destructors run. The message names the place in the
// test that called the helper.
[[noreturn]] void FailAt(std::string_view reason, RunningGame::Where where) {
    throw InvalidOperation(Concat(where.file_name(), ":", where.line(), ": ", reason));
}

int earlierExceptions = 0;  // uncaught ones in the client's log before the current run

std::string testOfPictures;
int pictureCount = 0;  // in the current test

// Keeps the pictures for the next run in this process. Unpacking them takes a quarter of the time.
void CachePictures() {
    // By archive. One sprite keeps the pictures of its whole archive.
    static auto& spritesByArchive = *new std::map<Text, Ref<Sprite>>;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([](Node& node) {
                auto* image = node.Get<Image>();
                const auto sprite = image ? *image->sprite : nullptr;
                // The first sprite of an archive is enough, and later ones change nothing. The
                // reference in the map outlives the scene.
                if (sprite && sprite->isFromAtlas) spritesByArchive.try_emplace(sprite->archive, sprite);
                return true;
            });
        }
    }
}

}

RunningGame::RunningGame()
    : _serverData(std::filesystem::temp_directory_path() / Guid::New().Digits()),
      _time(_serverData / "time") {
    // Each of these excuses one kind of complaint that Quit would otherwise collect. A test sets
    // them to true if it provokes such errors.
    allowsClientErrors = false;
    allowsExceptions = false;
    allowsOtherBalance = false;
    allowsServerErrors = false;
    // The player begins in the lobby, without signing in and without a first match.
    settings["ftue-flow-config-abtest"] = R"({"Weights": [100], "Configs": [{"ShowAuthGate": false}]})";
    // Both random generators get a fixed seed, so that a test sees the same numbers in every run.
    Random::Seed(1);
    ThreadSafeRandom::Random() = GeneralRandom(1);
    // What an earlier run has left on the disk must not influence this one.
    std::filesystem::remove_all(Device::DataFolder());
    Preferences::Shared().DeleteAll();
    RegisterAllFeatures();
    // The gestures of Hand take time, and this makes them pass it through Frame. The function
    // refers to this object, so the destructor removes it.
    Hand::makeFrame = [this](double seconds) { Frame(seconds); };
    MainThread::SetWaker(&NotifyWorkEnded);
    int width = 1156, height = 650;
    // With "800x600", both numbers are replaced. If only the first can be read, the height stays
    // 650.
    if (const char* size = std::getenv("LEXARO_SIZE")) std::sscanf(size, "%dx%d", &width, &height);
    Display::OpenHidden(width, height);
    settings["ads-enabled"] = "false";  // adverts would cover what other tests look at
}

void RunningGame::UseNarrowWindow() {
    Display::OpenHidden(366, 650);
}

RunningGame::~RunningGame() {
    // The picture must be taken before Quit, which shuts the client down. A pending exception
    // tells that the test has failed by a throw.
    if (const char* picture = std::getenv("LEXARO_FAILURE_PICTURE"); picture && std::uncaught_exceptions()) {
        // An exception that left the destructor during another one would end the whole process, so
        // it is caught and logged.
        try {
            Display::SaveScreenshot(picture);
        } catch (const std::exception& e) {
            Log::Error(Concat("No picture of the failure: ", e.what()));
        }
    }
    // Quit comes before the folder is removed, because it reads the server's errors from there.
    Quit();
    Hand::makeFrame = nullptr;
    MainThread::SetWaker(nullptr);
    // With an error code, remove_all doesn't throw if a file can't be deleted.
    std::error_code stillInUse;
    std::filesystem::remove_all(_serverData, stillInUse);
    Display::Close();
}

void RunningGame::BeginStart() {
    _isRunning = true;
    CommonServiceFactory::Register<Corvane::IErrorReporterApi, Corvane::NoErrorReports>();
    // The counts go on over several runs, so Quit subtracts what was there at the start.
    _earlierErrors = Testing::UnheardErrors();
    earlierExceptions = Testing::UnheardExceptions();
    // The settings can be sent only when the client knows the server's address. Entries that are
    // changed after this state don't reach the server by this way.
    _settingsSender = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
        if (e.State != StartupState::INIT_KD_EXIT) return;
        for (auto& [key, value] : settings) {
            // Values may be JSON, whose quotes and braces would not survive in an address.
            ControlServer(Concat("setting=", UrlEscape(Concat(key, ':', value))));
        }
    });
    // The folder is named after the server's number. The server gets the path of the file that
    // _time advances, so both follow one clock.
    GameMain::Begin(Make<GameServer>(_serverData / Concat(_serverNumber),
        std::vector<std::string>{"--test", "--time", _serverData / "time"}));
}

void RunningGame::Start(Where where) {
    BeginStart();
    auto startup = CommonServiceFactory::GetService<IStartupService>();
    // An error counts as an end too, so that a failed start is reported at once and not after a
    // minute.
    auto isOver = [&] { return startup->IsComplete() || startup->State() == StartupState::ERROR; };
    // Some settings lead past the page for signing in. So this waits for its button or for the
    // end, whichever comes first.
    WaitUntil([&] { return isOver() || IsShown("Guest"); }, 60, where);

    if (!isOver()) Tap("Guest", where);
    WaitUntil(isOver, 60, where);
    if (!startup->IsComplete()) FailAt("The start has failed", where);
}

void RunningGame::Quit() {
    // The destructor calls Quit again after a test has done so, and this makes the second call
    // harmless.
    if (!_isRunning) return;
    // After an exception, the test has failed already, and the client may be in any state.
    const bool endsNormally = !std::uncaught_exceptions();
    // Needs the running client, because it makes frames and sends a request. So it comes before
    // everything that shuts down.
    if (endsNormally && !allowsOtherBalance) CompareBalances();
    const int errors = Testing::UnheardErrors() - _earlierErrors;
    if (endsNormally && !allowsClientErrors && errors) {
        complaints.push_back(Concat("Errors in the log: ", errors));
    }
    const int exceptions = Testing::UnheardExceptions() - earlierExceptions;
    if (endsNormally && !allowsExceptions && exceptions) {
        complaints.push_back(Concat("Uncaught exceptions in the log: ", exceptions));
    }

    _isRunning = false;
    _openingPopup.clear();
    // Must come before the shutdown, as long as the nodes with their pictures still exist.
    CachePictures();
    App::ShutDown();
    Main::ShutDown();
    Testing::Reset();
    if (!std::uncaught_exceptions()) ReportServerErrors();
}

void RunningGame::ReportServerErrors() {
    const auto errors = Server::Testing::ErrorsIn(_serverData / Concat(_serverNumber));
    // The log is read as a whole each time, but holds the errors of earlier runs as well. If 2
    // were seen and there are now 5, the last 3 are added. The min keeps the start within the list
    // if the log has become shorter.
    size_t& seen = _knownServerErrors[_serverNumber];
    if (!allowsServerErrors) {
        std::copy(errors.begin() + ptrdiff_t(std::min(seen, errors.size())), errors.end(),
            std::back_inserter(complaints));
    }
    // Counts allowed errors too, so that they aren't reported after a later run.
    seen = errors.size();
}

void RunningGame::CompareBalances() {
    Service<ILexaroProfileService> profile;
    auto startup = CommonServiceFactory::GetService<IStartupService>();
    // Without a completed startup, the client has no balance that could be compared.
    if (!startup || !startup->IsComplete()) return;

    Frame();  // if the client has just requested its inventory, it gets that one first
    const auto response = std::make_shared<Ref<ResponseOf<LexaroInventoryResponse>>>();  // it may come late
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetFullInventory(), [response](auto given) { *response = given; });
    for (double end = Time::Unscaled() + 3; !*response && Time::Unscaled() < end;) Frame();
    const auto answer = *response;
    if (!answer || !answer->IsSuccess) return;  // the server has ended before the client

    for (auto key : {CommodityKeys::Coins, CommodityKeys::Gems}) {
        const auto item = answer->Data->OwnedItems.Find(key);
        // An item that the server doesn't list counts as 0.
        const int serverCount = item ? (*item)->Count : 0;
        const int clientCount = profile->GetInventory(key);
        if (clientCount != serverCount) {
            // A difference is only noted, because Quit still has to shut everything down.
            complaints.push_back(Concat(key, ": ", clientCount, " here, ", serverCount, " on the server"));
        }
    }
}

// Makes one step of the simulated time. It first waits in real time for work on the pool and for
// answers of the server, so that they arrive in the same frame however fast the computer is.
void RunningGame::Frame(double seconds) {
    auto isIdle = [this] { return TryFinishPoolWork() && (!_waitsForServer || Http::IsIdle()); };
    {
        std::unique_lock hold(workEndedLock);
        // The wait ends early when work has ended, and returns false after 8 seconds without
        // success. The first time, the server is given up. Work on the pool is waited for without
        // a limit.
        while (!workEnded.wait_for(hold, 8s, isIdle)) {
            if (std::exchange(_waitsForServer, false)) {
                Log::Warn("The server has kept silent for 8 seconds: time goes on without it");
            }
        }
    }
    // If a request is still open here, the server was given up, and the next frames don't wait for
    // it. One held request thus costs 8 seconds once, not in each frame. When nothing is open any
    // more, waiting begins again.
    _waitsForServer = Http::IsIdle();
    // The server's clock moves before the client's step, so requests sent in this step already
    // meet the new time.
    _time.Advance(TimeSpan(std::llround(seconds * TimeSpan::PerSecond)));
    App::Step(seconds);
    // AwaitPopup has only noted the popup's name. The picture is taken in the first frame after
    // the popup had time to open.
    const bool hasPopupOpened = !_openingPopup.empty() && Time::Unscaled() >= _popupPictureTime;
    if (hasPopupOpened) SaveNextPicture(std::exchange(_openingPopup, {}));
}

void RunningGame::Wait(double seconds) {
    for (double end = Time::Unscaled() + seconds; Time::Unscaled() < end;) Frame();
}

// Checks the condition before the first frame, so one that already holds takes no time.
void RunningGame::WaitUntil(const std::function<bool()>& condition, double limitSeconds, Where where) {
    for (double end = Time::Unscaled() + limitSeconds; !condition(); Frame()) {
        if (Time::Unscaled() > end) FailAt(Concat("It has not happened within ", limitSeconds, " s"), where);
    }
}

bool RunningGame::IsShown(std::string_view node) {
    return Hand::TryFind(node);
}

Node& RunningGame::AwaitNode(std::string_view node, Where where) {
    for (double end = Time::Unscaled() + DefaultLimit; !IsShown(node); Frame()) {
        if (Time::Unscaled() > end) FailAt(Concat("No node called ", node, " has come"), where);
    }
    return Hand::Find(node);
}

bool RunningGame::TryTap(std::string_view node) {
    return Hand::TryTap(node);
}

// Taps a node once nothing covers it and it stands still. Both are needed, because a tap on a
// moving button could miss it.
void RunningGame::Tap(std::string_view node, Where where) {
    std::optional<Vec2> previousPlace;
    for (double end = Time::Unscaled() + DefaultLimit;; Frame()) {
        auto obstacle = Hand::Obstacle(node);
        auto place = obstacle.empty() ? std::optional(Hand::Middle(Hand::Find(node))) : std::nullopt;
        // Compares the places in two successive frames. A move from 100 to 100.4 counts as
        // standing still, one from 100 to 112 doesn't. A covered node has no place, so after that
        // two new frames are needed.
        if (place && previousPlace && (*place - *previousPlace).Length() < 1) {
            _openingPopup.clear();  // if the popup is still open, this picture shows it
            SaveNextPicture(node);
            return Hand::Tap(node);
        }
        if (Time::Unscaled() > end) {
            // Says which of the two conditions was missing at the end.
            FailAt(place ? Concat("Node ", node, " does not stand still") : obstacle, where);
        }
        previousPlace = place;
    }
}

void RunningGame::TapChild(std::string_view parent, size_t index, Where where) {
    WaitUntil(
        [&] { return IsShown(parent) && Hand::Find(parent).ChildCount() > index; }, DefaultLimit, where);
    // Tap finds nodes by their names, so the child gets a name of its own for a moment.
    const Weak<Node> child(&Hand::Find(parent).Child(index));
    const Text name = std::exchange(child->name, "ChildToTap");
    Tap("ChildToTap", where);
    // The tap may have destroyed the child, for instance by closing its popup. The weak pointer is
    // then empty.
    if (child) child->name = name;
}

void RunningGame::ScrollTo(std::string_view list, std::string_view node, Where where) {
    WaitUntilStill();
    for (double end = Time::Unscaled() + DefaultLimit; !Hand::Obstacle(node).empty(); Wait(1)) {
        if (Time::Unscaled() > end) FailAt(Hand::Obstacle(node), where);
        // Drags only if the list itself is free. Otherwise the loop just waits, and the second
        // after each drag lets the list come to rest.
        if (Hand::Obstacle(list).empty()) Hand::Drag(list, {0, 100}, 30);
    }
}

// Joins the texts of the visible labels below a node. Labels with "Coins" and "2500" give "Coins |
// 2500". Returning false leaves out a hidden node with all its children.
std::string RunningGame::TextOf(std::string_view name) {
    std::string text;
    Hand::Find(name).Walk([&](Node& node) {
        if (!node.ActiveInHierarchy()) return false;
        if (auto* label = node.Get<Label>(); label && !label->text->Empty()) {
            text += Concat(text.empty() ? "" : " | ", label->text->Str());
        }
        return true;
    });
    return text;
}

void RunningGame::AwaitText(
    std::string_view node, std::string_view beginning, double limitSeconds, Where where) {
    WaitUntil([&] { return IsShown(node) && TextOf(node).starts_with(beginning); }, limitSeconds, where);
}

bool RunningGame::Shows(std::string_view node, std::string_view text) {
    return IsShown(node) && TextOf(node).find(text) != std::string::npos;
}

// Waits for six still frames in a row, but for no more than 1.5 seconds. Running out of time is no
// failure, so an endless animation doesn't stop a test.
void RunningGame::WaitUntilStill() {
    Service<IPopupsService> popups;
    int stillFrames = 0;  // frames in a row
    for (double end = Time::Unscaled() + 1.5; stillFrames < 6 && Time::Unscaled() < end;) {
        Frame();
        // One frame with movement, or a popup that is still loading, sets the count back to 0.
        stillFrames = Display::CheckStandstill() && !popups->IsLoadingAnyPopup() ? stillFrames + 1 : 0;
    }
}

std::string RunningGame::PageInFront() {
    Service<IPopupsService> popups;
    return popups->IsPopupOpen() ? popups->CurrentPopupName().Str()
                                 : EnumName(Service<INavigationService>()->Current()->View).Str();
}

void RunningGame::AwaitPopup(std::string_view name, Where where) {
    Service<IPopupsService> popups;
    auto isOpen = [&] {
        // A part of the name is enough. Only the topmost popup is looked at, so one that lies
        // below another doesn't count.
        return popups->IsPopupOpen() && popups->CurrentPopupName().View().find(name) != name.npos;
    };
    for (double end = Time::Unscaled() + DefaultLimit; !isOpen(); Frame()) {
        if (Time::Unscaled() > end) {
            FailAt(
                Concat("No popup called ", name, " has come; open is ", popups->CurrentPopupName()), where);
        }
    }
    constexpr double openingSeconds = 0.4;
    // The test goes on at once, and Frame takes the picture later. If a tap comes sooner, Tap
    // drops this one and takes its own.
    _openingPopup = name;
    _popupPictureTime = Time::Unscaled() + openingSeconds;
}

void RunningGame::AwaitNoPopup(Where where) {
    Service<IPopupsService> popups;
    WaitUntil([&] { return !popups->IsPopupOpen(); }, DefaultLimit, where);
}

void RunningGame::AwaitPopupAfterMatch(std::string_view name, Where where) {
    Service<INavigationService> navigation;
    Tap("MatchMe", where);
    AwaitPopup("LexaroMatchStartPopupContent", where);
    // Lets go of requests that the test may have held back. The frames of zero seconds that follow
    // take in the answers without moving the clocks.
    ControlServer("hold=off");
    while (!Http::IsIdle()) Frame(0);
    WaitUntil([&] { return navigation->CurrentScene() == NavigationRoute::GAME; }, DefaultLimit, where);
    // Gives a popup that is wrongly shown during the match the time to appear.
    Wait(5);
    if (Service<IPopupsService> popups; popups->IsPopupOpen()) {
        FailAt(Concat(popups->CurrentPopupName(), " lies over the match"), where);
    }
    navigation->Navigate(NavigationViews::LOBBY_HOME);
    AwaitPopup(name, where);
}

void RunningGame::CollectPrizes(Where where) {
    Service<IPopupsService> popups;
    // Between two popups, none may be open for a moment. So the loop also goes on while one is
    // loading.
    for (double end = Time::Unscaled() + 60; popups->IsPopupOpen() || popups->IsLoadingAnyPopup();
        Wait(0.3)) {
        if (Time::Unscaled() > end) FailAt(Concat(popups->CurrentPopupName(), " does not close"), where);
        // Taps at most one button in each round, and the order decides which: "Collect" comes
        // before "Skip", so a prize is taken if both can be tapped.
        for (auto* button :
            {"Floating/Buttons/NextStep", "Collect", "Skip", "Done", "Card/Close", "Accept", "Anywhere"}) {
            if (TryTap(button)) break;
        }
    }
}

void RunningGame::Give(const Text& commodityKey, int quantity, Where where) {
    // The server must be told to accept such credits before the request is sent.
    ControlServer("setting=inventory-adjust-may-credit:true");
    auto request = Make<CommodityCreditRequest>();
    request->CommodityKey = commodityKey;
    request->Quantity = quantity;
    const auto answer =
        std::make_shared<Ref<ResponseOf<InventoryTransactionResponse>>>();  // it may come late
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::AdjustInventory(request), [answer](auto given) { *answer = given; });
    WaitUntil([&] { return *answer != nullptr; }, DefaultLimit, where);
    if (!(*answer)->IsSuccess) FailAt(Concat("The server does not give ", commodityKey), where);
    // The client books the answer too. Otherwise its balance would differ from the server's, and
    // CompareBalances would complain.
    Service<ILexaroProfileService>()->ProcessInventoryTransactionResponse((*answer)->Data);
}

void RunningGame::EarnStarsFor(FeatureLocks feature, Where where) {
    Service<ILevelUpService> levels;
    // The limits of the levels are read next, so the service must be ready.
    WaitUntil([&] { return levels->CheckLevelup() && levels->ReadyToCheck(); }, DefaultLimit, where);
    const int needed = levels->GetMinMaxXP(levels->GetLevelToUnlock(feature)).Min;
    const int owned = Service<ILexaroProfileService>()->GetInventory(CommodityKeys::XP);
    // Gives just the difference. If the level begins at 500 and the player owns 120, that is 380.
    Give(CommodityKeys::XP, needed - owned, where);
}

// Credits the missing stars, claims the levels on the server and restarts the client, which then
// loads the new level. References to nodes of the old run are invalid afterwards.
void RunningGame::ReachLevel(int level, Where where) {
    Service<ILexaroProfileService> profile;
    const int needed = Service<ILevelUpService>()->GetMinMaxXP(level).Min;
    Give(CommodityKeys::XP, needed - profile->GetInventory(CommodityKeys::XP), where);

    auto levels = Make<AchievementCompleteRequest>();
    // Starts at 2, so level 4 claims 2, 3 and 4.
    for (int next = 2; next <= level; ++next) levels->Ids.push_back(next);
    const Awaited<void> answered;
    Service<INetworkRequestService>()->SendNetworkRequest(Api::ClaimLevels(levels), answered.Callback());
    WaitUntil([&] { return answered.Ready(); }, DefaultLimit, where);

    profile->SetDirty(profile->Self()->UserId);
    profile->RefreshInventory();
    Quit();
    Start(where);
    WaitUntil([&] { return !IsShown("Loading") && profile->Self()->Level == level; }, DefaultLimit, where);
}

int RunningGame::CountNodes() {
    int count = 0;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([&](Node&) {
                ++count;
                // Returning true leads on to the children, so hidden nodes are counted too.
                return true;
            });
        }
    }
    return count;
}

void RunningGame::SavePicture(std::string_view name) {
    const char* folder = std::getenv("LEXARO_SHOTS");
    // Without this variable, tests save no pictures and lose no time on them.
    if (!folder || !*folder) return;
    std::filesystem::create_directories(folder);
    // Drawing and saving the picture changes what CheckStandstill returns, on which the test's time depends.
    // So the result is the same afterwards as before.
    const bool hasMoved = !Display::CheckStandstill();
    Display::SaveScreenshot(std::filesystem::path(folder) / Concat(name, ".png"));
    // Uses up the change that the picture itself has caused. If there was movement before, a
    // redraw is requested so that the next check sees it again.
    Display::CheckStandstill();
    if (hasMoved) App::RequestRedraw();
}

void RunningGame::NamePicturesAfter(std::string test) {
    // Names of parameterized tests contain slashes, which would be taken for folders in the path.
    std::ranges::replace(test, '/', '-');
    testOfPictures = std::move(test);
    pictureCount = 0;
}

void RunningGame::SaveNextPicture(std::string_view nodeOrPopup) {
    const int number = ++pictureCount;
    // Keeps what follows the last slash, so "Coins2500/Buy" becomes "Buy". Without a slash, npos +
    // 1 is 0, and the whole name stays.
    const std::string_view name = nodeOrPopup.substr(nodeOrPopup.rfind('/') + 1);
    // Fills the number up to three digits, so that the files sort in the order of the test: 7
    // becomes 007.
    SavePicture(Concat(testOfPictures, '-', number / 100, number / 10 % 10, number % 10, '-', name));
}

void RunningGame::ControlServer(const std::string& parameters) {
    auto has = [&](std::string_view key) { return parameters.find(key) != parameters.npos; };
    // Errors that the test itself provokes must not count as complaints. The flags stay set when
    // the fault is over.
    allowsServerErrors |= has("disk=");
    allowsClientErrors |= has("faults=") || has("hold=");
    // Goes around the client's own requests. The loop below waits without making frames, so the
    // client stands still until the server has answered.
    auto call = Http::Send(
        {.url = Concat(CommonServiceFactory::GetService<NetworkService>()->BaseUrl, "/test?", parameters),
            .method = "POST"});
    while (!call.Ready()) std::this_thread::sleep_for(100us);
    if (!call.Result().Ok()) throw InvalidOperation("The server does not take " + parameters);
}

Base::Connection RunningGame::HoldRequests() {
    // Made before the hold begins, so that the hold is also ended if the next call throws. The
    // caller must keep the result for as long as requests are to be held.
    Connection hold([] { ControlServer("hold=off"); });
    ControlServer("hold=on");
    return hold;
}

void RunningGame::RefuseRequests(const std::string& route) {
    // The first entry stands before the loop, so that no comma leads the list. The loop adds 499
    // more, which makes 500 answers with status 503.
    std::string faults = "503";
    for (int i = 1; i < 500; ++i) faults += ",503";
    ControlServer(Concat("route=", route, "&faults=", faults));
}

Kindrel::SqliteFile RunningGame::ServerDatabase() const {
    return Kindrel::SqliteFile(_serverData / "0" / "server.db");
}

}
