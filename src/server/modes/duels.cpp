// The ladder of duels. The rivals are computer players, who get stronger towards the top.
#include "app/startup/api/records/settings.h"
#include "base/numbers.h"
#include "modes/api/records/cooldown_bypass.h"
#include "modes/api/records/ladder_routes.h"
#include "modes/api/records/settings.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/play/game_progress_manager.h"
#include "server/core/content.h"
#include "server/economy/trade.h"
#include "server/games/board_games.h"
#include "server/games/game_store.h"
#include "server/games/mode.h"
#include "server/games/opponents.h"
#include "server/modes/ladders.h"

namespace Lexaro::Server {

static const Content<LadderFile> duelsFile{"duels.json", [](auto& file) { PrepareLadder("duels", file); }};
static void EndDuel(Call& call, Climb& climb);
static constexpr LadderKind DuelLadder{
    .Name = "duels",
    .File = duelsFile,
    .InboxTitle = "DUELS_INBOX_TITLE",
    .WaitPrices = Settings::DuelWaitPrices,
    .VideoStorefront = StoreFrontContexts::CooldownBypassDuels,
    .CharmGroup = "UnlimitedDuels",
    .BanksAtSafeZones = false,
    .HoursToFinish = 1,
    .EndGame = EndDuel,
};

int DuelsStep(Database& database, int userId) {
    return PositionOn(DuelLadder, database, userId);
}

// The rival moves at once, but the client needs time to open the board and to show the rival's word. The
// player's clock doesn't run meanwhile.
static constexpr double SecondsToEnter = 5, SecondsToWatch = 3;
// When the player's clock runs out, the client plays the word on the board. It needs time to arrive.
static constexpr double SecondsToArrive = 2;
static constexpr double SecondsUntilAbandoned = 15;  // after the player's clock has run out

// ---- The end of a duel ----

static bool HasMoved(const GameDetailDto& game, int userId) {
    return std::ranges::any_of(
        GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions, [&](const Ref<ActionBase>& action) {
            return action->UserId == userId && action.Is<CompleteTurnActionBase>();
        });
}

static void RecordLoss(Climb& climb, DateTime lossDate = Now()) {
    climb.State->WinStreak = 0;
    climb.StartCooldown(lossDate);
}

static void RecordWin(Climb& climb, const GameDetailDto& game) {
    auto match = Make<TreeClimbMatch>();
    auto& rival = *game.Players[0];
    auto& winner = *game.Players[1];
    match->GameId = game.GameId;
    match->WinnerId = winner.UserId;
    match->MyScore = winner.Score;
    match->OpponentId = rival.UserId;
    match->OpponentScore = rival.Score;
    const int step = climb.State->Position++;
    climb.State->Wins.Set(step, match);
    ++climb.State->WinStreak;
}

// The player's clock starts at the date of the rival's turn. Moves this date to the time when the
// client is ready.
static void StartClockWhenReady(GameDetailDto& game, int userId) {
    auto& actions = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions;
    auto lastOwnTurn = std::find_if(actions.rbegin(), actions.rend(), [&](const Ref<ActionBase>& action) {
        return action->UserId == userId && (action.Is<CompleteTurnActionBase>() || action.Is<AnteUpAction>());
    });
    if (lastOwnTurn == actions.rend()) return;
    const DateTime clockStart =
        (*lastOwnTurn)
            ->TurnDate.AddSeconds(lastOwnTurn->Is<AnteUpAction>() ? SecondsToEnter : SecondsToWatch);
    for (auto laterAction = actions.rbegin(); laterAction != lastOwnTurn; ++laterAction) {
        (*laterAction)->TurnDate = clockStart;
    }
    auto limit = GetParcelOrFail<TimeLimitDataParcel>(game.Data);
    limit->Expiration = clockStart.AddMilliseconds(limit->TimeLimit).AddSeconds(SecondsToArrive);
}

static void UpdateDuel(Call& call, GameDetailDto& game) {
    auto duel = GetParcelOrFail<LexaroDuelDataParcel>(game.Data);
    if (!game.IsGameOver()) return StartClockWhenReady(game, call.userId);
    auto resignation = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions.back().As<ResignAction>();
    const bool neverBegan = resignation && resignation->TimedModeSyncFailed && !HasMoved(game, call.userId);
    if (neverBegan) GameStore(call.database).Close(game.GameId);
    Climb climb(call, DuelLadder, duel->TreeClimbKey);
    const Text expectedGameId = std::exchange(climb.State->GameId, nullptr);
    if (expectedGameId != game.GameId) return;
    const bool isDraw = game.Status == GameStatus::Tied && game.Players[0]->Score == game.Players[1]->Score;
    if (game.Status != GameStatus::Tied && game.WinningPlayerId == call.userId) {
        RecordWin(climb, game);
    } else if (!neverBegan && !isDraw) {
        RecordLoss(climb);
    }
    climb.Save();
}

static void ForfeitDuel(Call& call, const Ref<GameDetailDto>& game) {
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
    if (game->CurrentPlayerId == call.userId) {
        manager.Forfeit(call.userId);
    } else {
        manager.ForfeitOutOfTurn(call.userId);
    }
    ++game->Version;
    PayForTurns(call, *game);
    GameStore(call.database).Save(*game);
}

// Ends a duel that the player has left, since players can't come back to one. It counts as lost if the player
// has moved in it. `evenWithTimeLeft` ends it before the player's clock has run out.
static void EndAbandonedDuel(Call& call, Climb& climb, bool evenWithTimeLeft) {
    const GameStore games(call.database);
    const auto game = games.Find(climb.State->GameId);
    if (!game) return;
    const DateTime clockEnd =
        std::max(GetParcelOrFail<TimeLimitDataParcel>(game->Data)->Expiration, game->StartDate);
    if (!evenWithTimeLeft && Now() < clockEnd.AddSeconds(SecondsUntilAbandoned)) return;
    games.Close(game->GameId);
    climb.State->GameId = nullptr;
    if (HasMoved(*game, call.userId)) {
        const DateTime leftAt = game->LastTurnDate.value_or(Now());
        ForfeitDuel(call, game);
        RecordLoss(climb, leftAt);
    }
    climb.Save();
}

// Ends the duel that the player has left, even if the player's clock hasn't run out.
static void EndDuel(Call& call, Climb& climb) {
    EndAbandonedDuel(call, climb, /*evenWithTimeLeft=*/true);
}

// ---- A new duel ----

static int PickRival(const Climb& climb) {
    static constexpr int CandidateCount = 3;  // the rival is drawn from so many opponents
    static constexpr int SparedCount = 2;  // the best opponents are never drawn
    auto rivals = Opponents();
    std::erase_if(rivals, [](auto& opponent) { return opponent->Identity != BotIdentity::ONLINE_NOW; });
    std::ranges::stable_sort(rivals, {}, [](auto& opponent) { return opponent->Skill->Choice; });
    const int range = std::max(int(rivals.size()) - CandidateCount - SparedCount, 0);
    const int weakest = climb.State->Position * range / std::max(climb.Goal() - 1, 1);
    const size_t chosenIndex = size_t(weakest + ThreadSafeRandom::Random().Next(CandidateCount));
    return rivals.at(std::min(chosenIndex, rivals.size() - 1))->UserId;
}

// The rival begins. It has put in its ante by opening the duel, and moves when the player has done so, too.
static Ref<Response> CreateDuel(Call& call, const LexaroGameCreateRequest& request) {
    const Text gameId = NewGameId();
    auto climb = Climb::FromRequest(call, DuelLadder, request.TreeClimbKey);
    EndDuel(call, climb);  // must come before Enter: a loss starts a wait
    climb.PayForEntry(request);
    climb.State->GameId = gameId;
    climb.Save();

    auto board = ReadBoard(ContentFolder() / "rules/boards/classic.txt", request.Locale);
    auto game = NewClassicGame(gameId, {PickRival(climb), call.userId}, board, request.Locale);
    game->GameMode = GameMode::DUEL;
    const auto config = Settings::DuelRules();
    auto duel = Make<LexaroDuelDataParcel>();
    duel->TreeClimbKey = climb.Key;
    auto turnLimit = Make<TurnLimitDataParcel>();
    turnLimit->TurnLimit = config->TurnCount;
    auto timeLimit = Make<TimeLimitDataParcel>();
    timeLimit->TimeLimit = config->TurnDuration;
    timeLimit->PassOnExpireTurnLimit = config->PassOnExpireTurnLimit;
    timeLimit->StatusOnExpire = GameStatus::Resigned;
    timeLimit->TimeLimitConfirmationBuffer = 3000;  // milliseconds
    game->Data.insert(game->Data.end(), {duel, turnLimit, timeLimit});
    auto& modules = game->Config->Modules;
    modules.insert(modules.begin(), "TimeLimitGameModule");  // first, so that it can stop late turns
    modules.insert(modules.end(), {"DuelGameModule", "TurnLimitGameModule"});
    AddBoosts(*game, /*freeUses=*/0,
        {{BoostType::QuickWordV2Boost, 1}, {BoostType::SwapTileBoost, 1}, {BoostType::WordRadarBoost, 1}});
    CopyRequestDetails(*game, request);
    BeginGame(call, game);
    return SaveNewGame(call, game);
}

const Mode Duels{
    .GameMode = GameMode::DUEL,
    .Host = BoardGames,
    .LockKey = "Lock.Duels",
    .Create = CreateDuel,
    .AdmitAction = AdmitTimedAction<Posted::InDuels>,
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = UpdateDuel,
    .PayPlayers = PayForTurns,  // the prizes come with the ladder
};

// ---- Routes ----

static Ref<LexaroTreeClimbDto> DescribeDuels(const Climb& climb) {
    auto tree = Make<LexaroTreeClimbDto>();
    climb.Describe(*tree);
    tree->StyleId = climb.Event().StyleId;
    tree->AssetName = climb.Event().AssetName;
    tree->WinningMatches = climb.State->Wins;
    if (auto& rewards = tree->FixedRewards; !rewards.empty() && rewards.back()->Score == tree->Goal) {
        tree->CompletionRewards = rewards.back()->Rewards;
        tree->Complete = rewards.back()->Claimed;
        rewards.pop_back();
    }
    return tree;
}

static Ref<Response> RespondWithDuels(const Climb& climb) {
    auto list = Make<LexaroTreeClimbResponse>();
    list->Trees = {DescribeDuels(climb)};
    return Response::Success<LexaroTreeClimbResponse>(list);
}

static Ref<Response> ListDuels(Call& call) {
    Climb::PostRewardsOfPastLadders(call, DuelLadder);
    auto climb = Climb::Current(call, DuelLadder);
    EndAbandonedDuel(call, climb, /*evenWithTimeLeft=*/false);
    // A new duel would end the running one, and the loss would start a wait. Clients are told about this
    // wait, but it isn't saved.
    if (const auto game = GameStore(call.database).Find(climb.State->GameId);
        game && HasMoved(*game, call.userId)) {
        climb.StartCooldown(game->LastTurnDate.value_or(Now()));
    }
    return RespondWithDuels(climb);
}

static Ref<Response> AcknowledgeDuels(Call& call) {
    auto climb = Climb::FromRequest(call, DuelLadder, call.pathArguments[0]);
    auto answer = Make<LexaroTreeClimbAcknowledgeResponse>();
    answer->LastAcknowledgedScore = std::exchange(climb.State->Acknowledged, climb.State->Position);
    answer->Tree = DescribeDuels(climb);
    climb.Save();
    return Response::Success<LexaroTreeClimbAcknowledgeResponse>(answer);
}

// Claims the prize of a step, or the one at the top if the route names no step.
static Ref<Response> ClaimDuelPrize(Call& call) {
    auto climb = Climb::FromRequest(call, DuelLadder, call.pathArguments[0]);
    const int step =
        call.pathArguments.size() > 1 ? ParseNumber<int>(call.pathArguments[1]).value_or(0) : climb.Goal();
    auto granted = climb.ClaimRewards(step, step);
    climb.Save();
    return Response::Success<TreeClimbRewardResponse>(granted);
}

// Only for developers: it gives everybody the top prize.
static Ref<Response> ForceCompleteDuels(Call& call) {
    if (!Settings::DeveloperCommandsEnabled() && !Settings::DuelsForceCompleteAllowed()) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    auto climb = Climb::FromRequest(call, DuelLadder, call.pathArguments[0]);
    climb.State->Position = climb.State->Acknowledged = climb.Goal();
    climb.Save();
    return ClaimDuelPrize(call);
}

static Ref<Response> PayAheadInDuels(Call& call) {
    auto climb = Climb::FromRequest(call, DuelLadder, call.pathArguments[0]);
    EndDuel(call, climb);  // starts the wait that the player pays for
    climb.PayAhead(*call.Body<PayAheadRequest>());
    climb.Save();
    return RespondWithDuels(climb);
}

Routes DuelRoutes() {
    return {
        {Api::ListDuels, ListDuels},
        {Api::AcknowledgeDuels, AcknowledgeDuels},
        {Api::ClaimDuelPrize, ClaimDuelPrize},
        {Api::CompleteDuels, ClaimDuelPrize},
        {Api::ForceCompleteDuels, ForceCompleteDuels},
        {Api::PayAheadInDuels, PayAheadInDuels},
    };
}

}
