#include "server/core/router.h"

#include "base/encoding.h"
#include "base/hash.h"
#include "base/strings.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/foundation/request_signing.h"
#include "platform/foundation/storage_names.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/triggers/rule_engine.h"
#include "server/core/archives.h"
#include "server/core/client_logs.h"
#include "server/core/developer_commands.h"
#include "server/core/downloads.h"
#include "server/economy/adverts.h"
#include "server/economy/client_actions.h"
#include "server/economy/home_turf.h"
#include "server/economy/inventory.h"
#include "server/economy/store.h"
#include "server/modes/leagues.h"
#include "server/modes/masters.h"
#include "server/players/accounts.h"
#include "server/players/player_facts.h"
#include "server/players/players.h"
#include "server/players/statistics.h"
#include "server/social/gifts.h"
#include "server/social/residents.h"

namespace Lexaro::Server {

// Each request as if it had come alone; what all have in common stands in the batch's own query.
static Ref<Response> RunBatch(Call& batch) {
    if (batch.isBatched) return Response::Failure(Errors::General::ParameterValidationFailed);  // or they could stand in each other without end
    auto answer = Make<BatchedResponse>();
    for (auto& request : Serializer().Deserialize<std::vector<Ref<BatchedRequest>>>(batch.body)) {
        Call call = batch;
        for (auto& [name, value] : request->QueryParams) call.query.Set(name, value);
        call.body = request->Content;
        call.isBatched = true;
        answer->Data.push_back(Pack(*batch.router.Run(request->Method, request->MethodName, call)));
    }
    return answer;
}

Router::Router(const std::filesystem::path& data)
    : _database(data / "server.db"), _routes{{Api::RunBatch, RunBatch, true}, {Api::RunParallelBatch, RunBatch, true}} {
    for (auto& routes : {AccountRoutes(), PlayerRoutes(), FriendRoutes(), InviteRoutes(), LeaderboardRoutes(), ContactRoutes(), BlockRoutes(), ChatRoutes(), GameRoomRoutes(), TournamentRoutes(),
                         AdventureRoutes(), AdvertRoutes(), ContentRoutes(), DownloadRoutes(), ArchiveRoutes(), DefinitionRoutes(), GameRoutes(), ArenaRoutes(), InventoryRoutes(),
                         ExpressRoutes(), ShowdownRoutes(), DuelRoutes(), GauntletRoutes(), PuzzleRoutes(), LevelRoutes(), MetagameRoutes(),
                         LooksRoutes(), CharmRoutes(), CoachingRoutes(), RatingRoutes(), StoreRoutes(), ClientActionRoutes(), PrizeBoxRoutes(),
                         CollectionRoutes(), LeagueRoutes(), MastersRoutes(), InboxRoutes(), GiftRoutes(), HomeTurfRoutes(), LiveOpsRoutes(), QuestRoutes(),
                         LiveMatchRoutes(), ResidentRoutes(), PushRoutes(), ClientLogRoutes(), DeveloperCommandRoutes()}) {
        _routes.insert(_routes.end(), routes.begin(), routes.end());
    }
    CommonServiceFactory::Register<IRuleEngineService, LexaroRuleEngineService>();
    CommonServiceFactory::Register<IRuleDataService>(Make<PlayerFacts>(_database));
    CommonServiceFactory::Register<IPlayerStatsService>(Make<PlayerStatistics>(_database));
    CommonServiceFactory::Register<ICommonInventoryService>(Make<Inventory>(_database));
    CommonServiceFactory::Register<ICommonStorefrontService, Listings>();
    CommonServiceFactory::Register<ICommonLeagueService>(Make<LeagueTiers>(_database));
}

static bool IsSigned(const Request& request) {
    using Signing = RequestSigningUtility;
    std::string token = request.token.empty() ? Signing::GetDefaultSessionToken() : std::string(request.token);
    std::string message = Signing::BuildMessageString(EnumName(request.method), request.route, request.query, request.obfuscated, request.body);
    return SameSecret(request.signature, Signing::ComputeSignature(Signing::DeriveSigningKey(token), message));
}

static OrderedMap<Text, Text> Parameters(std::string_view query) {
    OrderedMap<Text, Text> parameters;
    for (auto& pair : Split(query, "&", true)) {
        size_t end = std::min(pair.View().find('='), pair.Size());
        parameters.Set(UrlUnescape(pair.View().substr(0, end)), UrlUnescape(pair.View().substr(std::min(end + 1, pair.Size()))));
    }
    return parameters;
}

// ---- Residents ----

void Router::RunErrands() {
    std::lock_guard hold(_lock);
    RunDueErrands();
}

void Router::RunDueErrands() {
    for (;;) {
        Database::Change change(_database);
        const auto errand = TakeErrand(_database);
        if (!errand) return;
        auto answer = Run(errand->method, errand->route, {*this, _database, push, errand->userId, {}, {}, errand->body});
        if (answer && !answer->IsSuccess) Log::Warn("A resident was refused", {{"route", errand->route}, {"error", answer->Error->Message}});
        change.Keep();
    }
}

void Router::Attend() {
    static constexpr double LongestPause = 60;  // in seconds; the clock may be set
    for (std::unique_lock hold(_lock);;) {
        double seconds = LongestPause;
        try {
            RunDueErrands();
            if (const auto next = NextErrand(_database)) seconds = (*next - Clock::Instance()->ServerTime()).TotalSeconds();
        } catch (const DiskFullError& failure) {
            Log::Error(failure);
        }
        _answered.wait_for(hold, std::chrono::duration<double>(std::clamp(seconds, 0.05, LongestPause)));
    }
}

// ---- Requests ----

Bytes Router::Answer(const Request& request) {
    if (!IsSigned(request)) return Pack(*Response::Failure(Errors::General::RequestMustBeSigned));
    if (request.obfuscated) {
        Bytes body(request.body.begin(), request.body.end());
        Obfuscate(body);
        Bytes answer = AnswerSigned({request.method, request.route, request.query, request.token, request.signature, body, request.guest});
        Obfuscate(answer);
        return answer;
    }
    return AnswerSigned(request);
}

Bytes Router::AnswerSigned(const Request& request) {
    static constexpr auto BetweenTries = std::chrono::milliseconds(100);
    for (;; std::this_thread::sleep_for(BetweenTries)) {
        if (auto answer = TryToAnswer(request)) return std::move(*answer);
    }
}

// Nothing has changed when the disk refuses; the client sends it again later.
std::optional<Bytes> Router::TryToAnswer(const Request& request) try {
    std::lock_guard hold(_lock);
    RunDueErrands();
    int userId = 0;
    if (!request.token.empty()) {
        userId = FindAccount(_database, request.token);
        if (!userId) return Pack(*Response::Failure(Errors::Sessions::SessionTokenInvalid));
    }
    Call call{*this, _database, push, userId, {}, Parameters(request.query), request.body};

    // The signature stands for everything in a request, its player and its nonce, too.
    auto known = _database.Run("SELECT answer FROM answers WHERE signature = ?", {request.signature});
    if (!known.empty()) return known[0][0].As<Bytes>();
    Database::Change change(_database);
    if (!userId && !request.guest.Empty()) call.userId = userId = AccountOfGuest(call, request.guest);
    if (userId && request.method != HttpMethod::Get) NoteSeen(call);
    auto changes = [&] { return _database.Run("SELECT total_changes()")[0][0].To<int64_t>(); };
    const int64_t before = changes();
    const auto response = Run(request.method, request.route, call);
    if (!response) {
        change.Keep();
        return std::nullopt;
    }
    Bytes answer = Pack(*response);
    if (request.method != HttpMethod::Get || changes() != before) {
        _database.Run("INSERT INTO answers (signature, answer) VALUES (?, ?)", {request.signature, answer});
    }
    change.Keep();
    _answered.notify_all();
    return answer;
} catch (const DiskFullError& failure) {
    Log::Error(failure, {{"route", request.route}});
    return Pack(*Response::Failure(LexaroErrors::General::DiskFull));
}

std::optional<std::pair<int, Text>> Router::FindGuest(const Text& guest) {
    std::lock_guard hold(_lock);
    return Server::FindGuest(_database, guest);
}

// The parts of a path that stand where the pattern has {}; none when it does not fit.
static std::optional<std::vector<Text>> Match(std::string_view pattern, std::span<const Text> path) {
    auto parts = Split(pattern, "/");
    if (parts.size() != path.size()) return std::nullopt;
    std::vector<Text> names;
    for (size_t i = 0; i < parts.size(); ++i) {
        if (parts[i] == "{}") names.push_back(UrlUnescape(path[i]));
        else if (parts[i] != path[i]) return std::nullopt;
    }
    return names;
}

Ref<Response> Router::Run(HttpMethod method, std::string_view path, Call call) {
    auto parts = Split(path, "/", true);
    for (auto& route : _routes) {
        auto names = route.endpoint.Method == method ? Match(route.endpoint.Path, parts) : std::nullopt;
        if (!names) continue;
        if (!route.everybody && !call.userId) return Response::Failure(Errors::Sessions::SessionTokenRequired);
        call.names = *names;
        if (BeforeRoute) BeforeRoute(route);
        Database::Change change(_database);
        try {
            auto answer = route.answer(call);
            if (!answer || answer->IsSuccess) change.Keep();
            return answer;
        } catch (const CommonException& refused) {
            if (refused.Error) return Response::Failure(refused.Error);
            Log::Error(refused, {{"route", route.endpoint.Path}});
        } catch (const DiskFullError&) {
            throw;
        } catch (const std::exception& failure) {
            Log::Error(failure, {{"route", route.endpoint.Path}});
        }
        return Response::Failure(Errors::General::InternalServerError);
    }
    return Response::Failure(Errors::General::EntityNotFound);
}

}
