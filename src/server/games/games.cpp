// Routes that create games, list them, and take turns in them.
#include "metagame/api/records/progression.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/games/api/records/game_routes.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/rack_tiles.h"
#include "server/economy/metagame.h"
#include "server/games/board_games.h"
#include "server/games/boosts.h"
#include "server/games/game_store.h"
#include "server/games/mode.h"
#include "server/games/newcomers.h"
#include "server/games/opponents.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/social/blocks.h"
#include "server/social/game_rooms.h"
#include "server/social/match_of_the_day.h"
#include "server/social/residents.h"
#include "social/api/records/reactions.h"

namespace Lexaro::Server {

static constexpr const Mode* AllModes[] = {&ClassicGames, &ModernGames, &ExpressGames, &BlitzGames,
    &CoachedGames, &ChallengeGames, &Duels, &Gauntlets, &Adventures, &ArenaGames, &DailyPuzzles, &Showdowns};

// Null for a mode that this server doesn't have.
static const Mode* FindMode(GameMode gameMode) {
    auto mode = std::ranges::find(AllModes, gameMode, &Mode::GameMode);
    return mode == std::end(AllModes) ? nullptr : *mode;
}

static const Mode& ModeOf(const GameDetailDto& game) {
    auto* mode = FindMode(game.GameMode);
    if (!mode) throw InvalidOperation(Concat("Nobody plays ", EnumName(game.GameMode), " here"));
    return *mode;
}

// ---- Saved games ----

static void EndOverdueGames(Call& call);
static void ResignForRemovedOpponents(Call& call);

// The hosts of all modes, each once.
static const std::vector<const GameHost*>& GameHosts() {
    static const auto hosts = [] {
        std::vector<const GameHost*> hosts;
        for (auto* mode : AllModes) {
            if (!std::ranges::count(hosts, &mode->Host)) hosts.push_back(&mode->Host);
        }
        return hosts;
    }();
    return hosts;
}

// The game that the route names, and its host. Both are null if the caller has no such game.
static std::pair<Ref<GameDetailDto>, const GameHost*> FindGame(Call& call) {
    EndOverdueGames(call);
    for (auto* host : GameHosts()) {
        if (auto game = host->Find(call, call.pathArguments[0])) return {game, host};
    }
    return {};
}

static Ref<Response> GameNotFound() {
    return Response::Failure(Errors::Games::DoesntHaveGame);
}

// The client chooses the next game itself. The tray that offers it stays closed after a turn, because the
// player is looking at the board.
static Ref<Response> ConfigureNextGame(Call&) {
    auto config = Make<EottNextGameResponse>();
    config->IsEndOfTurnTrayVisible = false;
    config->MaxActiveGamesCount = 100;
    config->BotsTimeOut = 60;  // seconds
    return Response::Success<EottNextGameResponse>(config);
}

static Ref<Response> ListGames(Call& call) {
    EndOverdueGames(call);
    ResignForRemovedOpponents(call);
    auto knownVersions = call.Body<LexaroGameListRequest>()->ExistingGames;
    auto list = Make<HarbixGamesListResponse>();
    for (auto* host : GameHosts()) {
        std::ranges::copy(host->FindChanged(call, knownVersions), std::back_inserter(list->Games));
    }
    // Each host has removed the games in the player's list from `knownVersions`. The client can forget the
    // others.
    list->RemovedGameIds = knownVersions.Keys();
    return Response::Success<HarbixGamesListResponse>(list);
}

// The results of games that the client doesn't have yet.
static Ref<Response> ListHistory(Call& call) {
    auto knownVersions = call.Body<LexaroGameListRequest>()->ExistingGames;
    auto history = Make<HarbixGameHistory>();
    history->LastRefresh = Clock::Instance()->ServerTime();
    history->Games = GameStore(call.database).FindChangedResults(call.userId, knownVersions);
    history->RemovedGameIds = knownVersions.Keys();
    return Response::Success<HarbixGameHistory>(history);
}

static Ref<Response> GetGame(Call& call) {
    ResignForRemovedOpponents(call);
    const auto game = FindGame(call).first;
    if (!game) return GameNotFound();
    PlanResidentTurn(call, *game);
    return Response::Success<GameDetailDto>(game);
}

// Whether the game goes on for a player who has asked for its results. The client may have ended it with a
// move that the server refused.
static bool IsStillPlaying(const GameDetailDto& game, int userId) {
    if (game.IsGameOver() || ModeRules::IsForfeitLoss(game.GameMode)) return false;
    return PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game.Data), userId)->Status !=
        LexaroPlayerStatus::Left;
}

// Removes the game from the player's list. An answer without a game confirms this.
static Ref<Response> ShowResults(Call& call) {
    const auto game = GameStore(call.database).Find(call.pathArguments[0], call.userId);
    if (game && IsStillPlaying(*game, call.userId)) return Response::Success<GameDetailDto>(game);
    for (auto* host : GameHosts()) host->DismissFinished(call, call.pathArguments[0]);
    return Response::Success<GameDetailDto>(nullptr);
}

static void SetNextNudgeDate(GameDetailDto& game) {
    game.NextNudgeDate = game.IsGameOver()
        ? std::nullopt
        : std::optional(Clock::Instance()->ServerTime().AddMinutes(MinutesBetweenNudges));
}

static Ref<Response> NudgeOpponent(Call& call) {
    const auto [game, host] = FindGame(call);
    if (!game || host != &BoardGames) return GameNotFound();
    const DateTime now = Clock::Instance()->ServerTime();
    // On the player's own turn, or too early, a nudge does nothing.
    if (game->CurrentPlayerId == call.userId || !game->NextNudgeDate || now < *game->NextNudgeDate) {
        return Response::Success();
    }
    const bool isDelivered = !HasBlocked(call.database, game->CurrentPlayerId, call.userId);
    if (isDelivered) {
        // Clients read the sender's date in games for two, and the date of the nudged player in group games.
        for (int userId : {call.userId, game->CurrentPlayerId}) game->Player(userId)->LastNudgeDate = now;
    }
    SetNextNudgeDate(*game);
    ++game->Version;  // so that clients that are offline now load it later
    GameStore(call.database).Save(*game);
    if (!isDelivered) return Response::Success();
    GameNudgeDomainEvent nudge;
    nudge.SenderId = call.userId;
    nudge.GameId = game->GameId;
    call.push.Send(game->CurrentPlayerId, nudge);
    return Response::Success();
}

// Forwards a message to players who are in a game with the sender.
static Ref<Response> SendPeerData(Call& call) {
    static constexpr int MaxReceivers = 100;
    auto request = call.Body<PeerDataRequest>();
    PeerDataUpdaterEvent message;
    message.InformedBy = call.userId;
    message.Channel = request->Channel;
    message.RequiresFeedback = request->RequiresFeedback;
    message.Message = request->Message;
    const std::set<int> targets(request->TargetPlayers.begin(), request->TargetPlayers.end());
    for (int peer : targets | std::views::take(MaxReceivers)) {
        if (!GameStore(call.database).IsPeer(call.userId, peer) ||
            HasBlocked(call.database, peer, call.userId)) {
            continue;
        }
        if (IsResident(peer)) {
            SendToResident(call, peer, *request);
        } else {
            call.push.Send(peer, message);
        }
    }
    return Response::Success();
}

// The rematch that the other player has already begun. A player who asks for a rematch second
// joins that game.
static Ref<GameDetailDto> FindRematch(Call& call, const GameDetailDto& lastGame) {
    const Text& nextGameId = GetParcelOrFail<GameHeaderDataParcel>(lastGame.Data)->NextGameId;
    auto game = nextGameId.Empty() ? nullptr : GameStore(call.database).Find(nextGameId, call.userId);
    return game && !game->IsGameOver() ? game : nullptr;
}

// Whether people play in the game, other than `ownId`.
static bool HasOtherPeople(const GameDetailDto& game, int ownId) {
    return std::ranges::any_of(game.Players,
        [&](auto& player) { return player->PlayerType == PlayerType::Human && player->UserId != ownId; });
}

static void LinkToRematch(Call& call, GameDetailDto& lastGame, const GameDetailDto& rematch) {
    GetParcelOrFail<GameHeaderDataParcel>(lastGame.Data)->NextGameId = rematch.GameId;
    ++lastGame.Version;
    GameStore(call.database).Save(lastGame);
    NotifyOthers(call, lastGame);
}

static Ref<Response> CreateIfUnlocked(Call& call, const Mode& mode, const LexaroGameCreateRequest& request) {
    const bool isLocked = mode.LockKey && IsLocked(call.database, call.userId, mode.LockKey);
    return isLocked ? Response::Failure(Errors::General::Unauthorized) : mode.Create(call, request);
}

static Ref<Response> CreateGame(Call& call) {
    // In bytes. Parts of the request stay in the game's record, which all players receive with every answer.
    static constexpr size_t MaxRequestBytes = 16 << 10;
    if (call.body.size() > MaxRequestBytes) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    auto request = call.Body<LexaroGameCreateRequest>();
    if (request->Locale == GameLocale::Unknown) request->Locale = GameLocale::English_US;
    if (auto* refusal = PrepareRoomGame(call, *request)) return Response::Failure(*refusal);
    if (IsOfAnotherDay(call, *request)) {
        return Response::Failure(LexaroErrors::HarbixGame::RequestedUserNotMatchOfDay);
    }
    auto* mode = FindMode(request->GameMode.value_or(GameMode::CLASSIC));
    if (!mode) return Response::Failure(LexaroErrors::HarbixGame::GameModuleConfigMissing);

    auto lastGame = request->GameIdToRematch.Empty()
        ? nullptr
        : GameStore(call.database).Find(request->GameIdToRematch, call.userId);
    const bool isRematch = lastGame && lastGame->IsGameOver() && HasOtherPeople(*lastGame, call.userId);
    if (!isRematch) return CreateIfUnlocked(call, *mode, *request);
    if (auto rematch = FindRematch(call, *lastGame)) return Response::Success<GameDetailDto>(rematch);
    auto answer = CreateIfUnlocked(call, *mode, *request);
    if (auto created = answer.As<ResponseOf<GameDetailDto>>(); created && created->Data) {
        LinkToRematch(call, *lastGame, *created->Data);
    }
    return answer;
}

// ---- Turns ----

// Lets computer players take their turns, until the game is over or the player on turn needs time to think.
static void PlayComputerTurns(HxGameProgressManager& manager) {
    auto& game = *manager.CurrentGame;
    while (!game.IsGameOver() && FindOpponent(game.CurrentPlayerId) && !NeedsTimeToThink(game)) {
        try {
            if (manager.ProcessAction(ChooseAction(game))) continue;
        } catch (const CommonException& refused) {
            Log::Error(refused, {{"game_id", game.GameId}});
        }
        // A fault of a computer player must not block the game, so it passes.
        auto pass = Make<PassTurnAction>();
        pass->UserId = game.CurrentPlayerId;
        if (!manager.ProcessAction(pass)) {
            return Log::Error("An opponent can't even pass", {{"game_id", game.GameId}});
        }
    }
}

// Must follow every change of a game. Lets computer players answer, pays the players, saves the game, and
// notifies them.
static void FinishChange(Call& call, HxGameProgressManager& manager) {
    auto& game = manager.CurrentGame;
    auto& mode = ModeOf(*game);
    PlayComputerTurns(manager);
    UpdateInvitationStatus(*game);
    if (game->IsGameOver()) LearnFromResult(*game);
    mode.UpdateProgress(call, *game);
    PrepareBoosts(*game);
    ++game->Version;
    game->LastTurnDate = Clock::Instance()->ServerTime();
    SetNextNudgeDate(*game);
    mode.PayPlayers(call, *game);
    GameStore(call.database).Save(*game);
    NotifyOthers(call, *game);
    ChallengeNewcomerIfDue(call, *game);
}

static void ResignFor(Call& call, const Ref<GameDetailDto>& game, int userId) {
    // In a game for more than two, players only leave on their own turn.
    if (game->IsGameOver() || (game->IsMultiplayer() && game->CurrentPlayerId != userId)) return;
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
    if (game->IsMultiplayer()) {
        auto leave = Make<PlayerLeaveByResignAction>();
        leave->UserId = userId;
        manager.ProcessAction(leave);
    } else {
        manager.ForfeitOutOfTurn(userId);
    }
    FinishChange(call, manager);
}

// Ends matches with computer players that were removed from opponents.json. They would never move, and
// clients can't show them. People aren't affected: even a damaged account has its row in the database.
static void ResignForRemovedOpponents(Call& call) {
    const GameStore games(call.database);
    for (int userId : games.OpponentsWithoutAccount(call.userId)) {
        if (FindOpponent(userId)) continue;
        for (auto& id : games.FindShared(call.userId, userId, false)) {
            ChangeSeparately(call.database, {{"game_id", id}}, [&] {
                if (const auto game = games.Find(id)) ResignFor(call, game, userId);
            });
        }
    }
}

static void ApplyTimeout(Call& call, const Ref<GameDetailDto>& game) {
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
    ModeOf(*game).HandleTimeout(manager);
    FinishChange(call, manager);
}

// Restarts the current turn. Its player gets back the time that was left when it began.
static void RestartTurn(Call& call, GameDetailDto& game) {
    const DateTime now = Clock::Instance()->ServerTime();
    auto& actions = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions;
    for (auto& action : actions) action->TurnDate = std::min(action->TurnDate, now);
    for (auto& action : actions | std::views::reverse) {
        action->TurnDate = now;
        // The clock of the player on turn has been running since this action.
        if (action.Is<CompleteTurnActionBase>() || action.Is<StartTimerAction>()) break;
    }
    game.LastTurnDate = now;
    if (auto clocks = GetParcel<BlitzTimerDataParcel>(game.Data)) {
        clocks->CurrentTurnExpiration = now.AddSeconds(clocks->UserTimeLeft.Get(game.CurrentPlayerId));
    }
    ++game.Version;
    GameStore(call.database).Save(game);
    // If a computer player is on turn, the errand that makes it move may be lost.
    PlanResidentTurn(call, game);
}

// Rounds in arenas keep their dates: they have no turns, and the client has been told when they end.
void RestartTurns(Call& call) {
    const GameStore games(call.database);
    for (auto& id : games.GamesWithDeadline()) {
        ChangeSeparately(call.database, {{"game_id", id}}, [&] {
            const auto game = games.Find(id);
            if (game && !GetParcel<SitNGoDataParcel>(game->Data)) RestartTurn(call, *game);
        });
    }
}

// Whether a computer player is only late because the server was off, so that its errands didn't run.
static bool WasDelayedByShutdown(Call& call, const GameDetailDto& game) {
    const auto clocks = GetParcel<BlitzTimerDataParcel>(game.Data);
    return clocks && NeedsTimeToThink(game) &&
        clocks->UserTimeLeft.Get(game.CurrentPlayerId) > MaxThinkingSeconds(call, game);
}

static void EndOverdueGames(Call& call) {
    for (auto& game : GameStore(call.database).FindOverdue(call.userId, Now())) {
        ChangeSeparately(call.database, {{"game_id", game->GameId}}, [&] {
            if (WasDelayedByShutdown(call, *game)) {
                RestartTurn(call, *game);
            } else {
                ApplyTimeout(call, game);
            }
        });
    }
}

void EndOverdueGame(Call& call, const Text& id) {
    auto game = GameStore(call.database).Find(id);
    if (!game) return;
    if (WasDelayedByShutdown(call, *game)) return RestartTurn(call, *game);
    Call playersCall = call;
    playersCall.userId = game->CurrentPlayerId;
    ApplyTimeout(playersCall, game);
}

static Ref<Response> TakeTurn(Call& call) {
    // A round that was played without a connection arrives in one request.
    static constexpr size_t MaxActions = 1000;
    if (call.Body<ProcessEventsRequest>()->Actions.size() > MaxActions) {
        return Response::Failure(Errors::Turns::InvalidStateTransition);
    }
    const auto [game, host] = FindGame(call);
    return game ? host->TakeTurn(call, game) : GameNotFound();
}

// Returns why the rules don't accept the action, or null if they have applied it.
static Ref<Error> ApplyAction(HxGameProgressManager& manager, const Ref<ActionBase>& action) {
    try {
        return manager.ProcessAction(action) ? nullptr : Ref<Error>(LexaroErrors::HarbixGame::GameDataDesync);
    } catch (const InvalidOperation& failure) {
        // For example, the player asked the coach about a turn, but has already played on at another device.
        Log::Warn(failure, {{"game_id", manager.CurrentGame->GameId}});
        return LexaroErrors::LexaroGame::UnavailableTilesUsed;
    }
}

static Ref<Response> TakeTurnOnBoard(Call& call, const Ref<GameDetailDto>& game) {
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));

    auto postedActions = call.Body<ProcessEventsRequest>()->Actions;
    auto& earlierActions = GetParcelOrFail<GameRulesDataParcel>(game->Data)->Actions;
    auto& mode = ModeOf(*game);
    bool hasChanged = false;
    for (auto& action : postedActions) {
        // Clients repeat actions that weren't answered.
        if (std::ranges::any_of(earlierActions, [&](auto& known) { return known->Id == action->Id; })) {
            continue;
        }
        if (auto refusal = mode.AdmitAction(call, *game, action)) return Response::Failure(refusal);
        if (auto refusal = ApplyAction(manager, action)) return Response::Failure(refusal);
        hasChanged = true;
    }
    if (hasChanged) FinishChange(call, manager);
    return Response::Success<GameDetailDto>(game);
}

const GameHost BoardGames{
    .Find = [](Call& call, const Text& id) { return GameStore(call.database).Find(id, call.userId); },
    .FindChanged =
        [](Call& call, OrderedMap<Text, int>& known) {
            return GameStore(call.database).FindChanged(call.userId, known);
        },
    .TakeTurn = TakeTurnOnBoard,
    .DismissFinished = [](Call& call, const Text& id) { GameStore(call.database).Leave(id, call.userId); },
};

static Ref<Response> ListBots(Call&) {
    auto answer = Make<BotGetResponse>();
    for (auto* opponents : {&Opponents(), &Residents()}) {
        for (auto& opponent : *opponents) {
            auto bot = answer->Bots.emplace_back(Make<TransportBot>());
            bot->UserId = opponent->UserId;
            bot->Identity = opponent->Identity;
            // Both enumerations count from the weakest to the strongest.
            if (auto strength = ParseEnum<BotDifficultyKey>(opponent->Strength)) {
                bot->Difficulty = Difficulty(int(*strength));
            }
        }
    }
    return Response::Success<BotGetResponse>(answer);
}

Routes GameRoutes() {
    return {
        {Api::ListBots, ListBots},
        {Api::CreateGame, CreateGame},
        {Api::CreateRoomGame, CreateGame},
        {Api::ListGames, ListGames},
        {Api::GetNextGame, ConfigureNextGame},
        {Api::ListGameHistory, ListHistory},
        {Api::GetGame, GetGame},
        {Api::TakeTurn, TakeTurn},
        {Api::ShowGameResults, ShowResults},
        {Api::NudgeOpponent, NudgeOpponent},
        {Api::SendPeerData, SendPeerData},
    };
}

}
