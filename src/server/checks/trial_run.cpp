/*
 * Runs a complete server inside the build process, sends it the requests of new players, and
 * returns what goes wrong as messages. The constructor of TrialRun registers the settings, the
 * clock and the log. Then Run loads the rules, creates the server and repeats the same visit for
 * one language after another: join, load the lists, open prizes, start the modes. Try wraps these
 * steps and turns exceptions and logged errors into faults. The visits share one database and one
 * clock, so later players meet a server that earlier ones have used.
 */
#include "server/checks/trial_run.h"

#include <unistd.h>

#include "metagame/api/records/collection_routes.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/api/records/progression.h"
#include "metagame/api/records/vanity.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/arena_routes.h"
#include "modes/api/records/ladder_routes.h"
#include "modes/api/records/showdown.h"
#include "modes/api/records/showdown_routes.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/log.h"
#include "platform/games/api/records/game_routes.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/puzzle_routes.h"
#include "rules/modes/coach.h"
#include "rules/modes/set_up_rules.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/content.h"
#include "server/core/site.h"
#include "server/core/world_clock.h"
#include "server/economy/collections.h"
#include "server/economy/commodities.h"
#include "server/features.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

namespace {

// Keeps the errors that the server logs.
class ErrorCollector final : public ILogService {
public:
    struct Sink final : ILog {
        std::vector<std::string> errors;
        void Write(const LogEntry& entry) override {
            if (entry.level == LogLevel::Error) errors.emplace_back(entry.message);
        }
    };

    bool IsInfoEnabled() const override { return false; }
    std::vector<Ref<ILog>> Loggers() const override { return {_sink}; }

    // Leaves an empty list behind, so that an error counts for the step during which it was logged
    // and not for later ones too.
    std::vector<std::string> TakeErrors() { return std::exchange(_sink->errors, {}); }

private:
    const Ref<Sink> _sink = Make<Sink>();
};

// Its time only passes between two visits of players.
struct TrialMachine final : Machine {
    TimeSpan uptime = TimeSpan::FromDays(1);
    TimeSpan Uptime() const override { return uptime; }
};

// A server in this process, with one player at a time.
class TrialServer {
public:
    explicit TrialServer(const fs::path& folder)
        : _database(folder / "server.db"), _router(_database, MakeRouterHooks()) {
        RegisterServices(_database);
        CommonServiceFactory::Register<Site>(Make<Site>());
    }

    const Routes& AllRoutes() const { return _router.AllRoutes(); }

    // Runs the route directly as the current player, without a network. A request without content
    // gets an empty body. BeginAsNewPlayer has to come first, because it sets _userId.
    Ref<Response> Send(const NetworkRequestConfig& request) {
        const Bytes body = request.Request ? Pack(*request.Request) : Bytes();
        Call call = MakeCall();
        call.userId = _userId;
        call.session = "trial";
        call.body = body;
        return _router.RunRoute(request.HttpMethod, request.Endpoint.View(), call);
    }
    // Returns the data of the answer, or null if the server refuses the request.
    template <class Answer>
    Ref<Answer> Get(const TypedRequest<Answer>& request) {
        // The type of the response depends on Answer, so `template` is needed for the compiler to
        // read As as a template. The check keeps Data from being read if the cast gives null.
        const auto answer = Send(request).template As<ResponseOf<Answer>>();
        return answer ? answer->Data : nullptr;
    }

    void Give(const Text& commodity, int quantity) {
        auto gift = Make<CommodityCreditRequest>();
        gift->CommodityKey = commodity;
        gift->Quantity = quantity;
        Send(Api::AdjustInventory(gift));
    }

    // From now on, the requests come from a new player with a level at which all modes are open, and with
    // enough to pay for them.
    void BeginAsNewPlayer() {
        static constexpr int Level = 12;
        static constexpr int Quantity = 100'000;
        const Call call = MakeCall();
        // The number makes the name new each time: trial1, trial2 and so on. With a repeated name,
        // this could return the account of an earlier player. Give and ClaimLevels below already
        // act for the new _userId.
        _userId = MakeRouterHooks().getOrCreateGuestAccount(call, Concat("trial", ++_playerCount));
        for (const char* key : {"Stars", "Gems", "Coins", "Tickets", "AdventureHearts"}) Give(key, Quantity);
        auto levels = Make<AchievementCompleteRequest>();
        // Claims the levels 2 to 12 in a single request, so eleven of them. Level 1 is left out.
        for (int level = 2; level <= Level; ++level) levels->Ids.push_back(level);
        Send(Api::ClaimLevels(levels));
    }

private:
    // Contains only what is the same for all calls. Send adds the player, the session and the
    // body. BeginAsNewPlayer uses it as it is, because the player doesn't exist yet.
    Call MakeCall() { return {.router = _router, .database = _database, .push = _router.push}; }

    // Members are constructed in the order of their declaration, and _router is given _database.
    // So the database has to stay first.
    Database _database;
    Router _router;
    int _userId = 0, _playerCount = 0;
};

// Meant for one run: the faults and the known errors pile up in its fields and are never cleared.
class TrialRun {
public:
    explicit TrialRun(const fs::path& folder) : _folder(folder) {
        const auto settings = Make<ServerSettings>();
        settings->Override("inventory-adjust-may-credit", "true");
        CommonServiceFactory::Register<ServerSettings>(settings);
        // The same object is registered under both types, so code that asks for either of them
        // sees the override above.
        CommonServiceFactory::Register<ISettings>(settings);
        CommonServiceFactory::Register<IClock>(Make<WorldClock>(_machine, std::nullopt));
        Log::Initialize(_log);
    }

    std::vector<std::string> Run() {
        ContentFile::LookForEdits();  // a test may have read the files before
        Try("The game doesn't start", [&] {
            SetUpRules(ContentFolder() / "rules");
            // Has to follow SetUpRules. If the rules throw, this line is skipped and _server stays
            // empty.
            _server.emplace(_folder);
        });
        // The visits are three and a half days apart, so that each event of most calendars runs during one of
        // them. Each player speaks another language.
        for (GameLocale locale : LocalesInUse()) {
            // Protects the steps below from an empty _server after a failed start. It also ends
            // the run after the first language with faults, though the visit in which they appear
            // is completed.
            if (!_faults.empty()) break;
            Try("No new player can join", [&] { _server->BeginAsNewPlayer(); });
            LoadAllLists();
            OpenPrizes();
            StartAllModes(locale);
            // The uptime is 24 hours during the first visit, 108 during the second and 192 during
            // the third.
            _machine->uptime = _machine->uptime + TimeSpan::FromHours(84);
        }
        return _faults;
    }

private:
    // What `action` throws is a fault, and so is each error that the server logs. The same one is only reported
    // once.
    void Try(const std::string& consequence, const Function<void()>& action) {
        try {
            action();
        } catch (const std::exception& failure) {
            AddFault(consequence, failure.what());
        }
        // Also runs after an exception, so what was logged before it isn't blamed on the next
        // step. An action that returns normally but logs an error is a fault too.
        for (auto& error : _log->TakeErrors()) AddFault(consequence, error);
    }
    void AddFault(const std::string& consequence, const std::string& error) {
        // Compares the error without its consequence. If the same error comes up in two modes,
        // only the first one is named.
        const bool isNew = _knownErrors.insert(error).second;
        if (isNew) _faults.push_back(Concat(consequence, ": ", error));
    }

    // Sends all requests that only read and need no further names.
    void LoadAllLists() {
        for (auto& route : _server->AllRoutes()) {
            const auto& [method, path] = route.endpoint;
            // A {} in the path stands for a name that has to be filled in, and there is none to
            // put there.
            const bool needsNames = path.find("{}") != path.npos;
            if (method != HttpMethod::Get || needsNames) continue;
            Try(Concat("The game can't load its ", path),
                [&] { _server->Send(NetworkRequestConfig::Get(path)); });
        }
    }

    // Opens a prize box and a card pack of each kind.
    void OpenPrizes() {
        for (auto& key : AllCommodities()->AllCommodities.Keys()) {
            if (!key.View().starts_with("PrizeBox.") && !IsCardPack(key)) continue;
            Try(Concat("Nobody can get a ", key), [&] { _server->Give(key, 1); });
        }
        // The packs and boxes were given one by one, so that a fault names the kind. Here they are
        // opened together.
        Try("Card packs can't be opened", [&] { _server->Send(Api::OpenCardPacks()); });
        Try("Prize boxes can't be opened", [&] {
            // The request needs the Id of each single box, and Give only knows the kinds. So the
            // player's boxes are listed first.
            const auto boxes = _server->Get(Api::ListPrizeBoxes());
            auto request = Make<ClaimPrizeBoxesRequest>();
            for (auto& box : boxes->PrizeBoxes) request->PrizeBoxIds.push_back(box->Id);
            _server->Send(Api::ClaimPrizeBoxes(request));
        });
    }

    void StartAllModes(GameLocale locale) {
        using Request = LexaroGameCreateRequest;
        // `file` is only used for the message. `complete` adds what a mode needs besides mode and
        // language. It runs inside Try, so a failure while it looks up a ladder or a teacher is
        // also reported under that file.
        auto start = [&](const char* file, GameMode mode, const Function<void(Request&)>& complete) {
            Try(Concat("content/", file, ": no game can be started in ", EnumName(locale)), [&] {
                auto request = Make<Request>();
                request->GameMode = mode;
                request->Locale = locale;
                if (complete) complete(*request);
                _server->Send(Api::CreateGame(request));
            });
        };
        start("rules/boards/classic.txt", GameMode::MODERN, nullptr);
        start("rules/boards/classic.txt", GameMode::BLITZ, nullptr);
        start("server/express.json", GameMode::EXPRESS, nullptr);
        start("rules/daily_puzzle.json", GameMode::DAILY_PUZZLE, nullptr);
        start("server/duels.json", GameMode::DUEL,
            [&](Request& request) { request.TreeClimbKey = FirstLadder(Api::ListDuels()); });
        start("server/gauntlet.json", GameMode::GAUNTLET,
            [&](Request& request) { request.TreeClimbKey = FirstLadder(Api::ListGauntlets()); });
        start("server/adventures.json", GameMode::ADVENTURE,
            [&](Request& request) { request.TreeClimbKey = FirstLadder(Api::ListAdventures()); });
        start("server/coaching.json", GameMode::EDUCATION, [&](Request& request) {
            const auto options = _server->Get(Api::GetCoachingOptions());
            request.SetOpponentUserId(options->RecommendedTeacherId);
            // If there are no levels, at(0) throws, and Try reports that as a fault of
            // coaching.json.
            request.Metadata.Set(CoachingLevelKey, options->CoachingLevels.at(0)->Key);
        });
        Try("content/server/showdown.json: nobody can join", [&] { JoinShowdown(locale); });
        const auto arenas = _server->Get(Api::ListArenas());
        if (!arenas) return;
        // All tiers come from one file, but each gets a game of its own. `start` runs its action
        // before it returns, so the reference to `arena` stays valid.
        for (auto& arena : arenas->Tiers) {
            start("server/arenas.json", GameMode::SIT_N_GO,
                [&](Request& request) { request.SitAndGoTierId = arena->TierId; });
        }
    }
    template <class Answer>
    Text FirstLadder(const TypedRequest<Answer>& request) {
        // Only the first ladder is tried. Without an answer or without ladders, the key is empty,
        // and nothing is thrown here.
        const auto ladders = _server->Get(request);
        return ladders && !ladders->Trees.empty() ? ladders->Trees[0]->Key : "";
    }
    void JoinShowdown(GameLocale locale) {
        // An empty list of events makes at(0) throw, which Try reports.
        const int event = _server->Get(Api::ListShowdowns())->Events.at(0)->EventId;
        _server->Send(Api::AcknowledgeShowdown(event));  // brings the free entries
        auto entry = Make<ShowdownStartRequest>();
        entry->EventId = event;
        entry->Locale = locale;
        entry->StartMode = ShowdownGameStartMode::Join;
        entry->ExpectedEntryCost = Make<LineItemAdjustmentDto>();
        // The player pays with one of the free entries, so the acknowledgement above has to come
        // before joining.
        entry->ExpectedEntryCost->CommodityKey = CommodityKeys::SHOWDOWN_FREE_ENTRY;
        entry->ExpectedEntryCost->Quantity = 1;
        _server->Send(Api::JoinShowdown(entry));
    }

    const fs::path _folder;
    const Ref<TrialMachine> _machine = Make<TrialMachine>();
    const Ref<ErrorCollector> _log = Make<ErrorCollector>();
    // Optional because the server can't be created together with the other fields: the services
    // and the rules have to be ready before it.
    std::optional<TrialServer> _server;
    std::set<std::string> _knownErrors;
    std::vector<std::string> _faults;
};

}

std::vector<std::string> FindFaultsInTrialRun() {
    // The process id keeps two builds that run at the same time from sharing a database.
    const fs::path folder = fs::temp_directory_path() / Concat("lexaro-trial-", getpid());
    fs::create_directories(folder);
    // The TrialRun only lives until the end of this line. So its server and database are gone
    // before their folder is deleted.
    const auto faults = TrialRun(folder).Run();
    fs::remove_all(folder);
    return faults;
}

}
