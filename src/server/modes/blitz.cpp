#include "server/modes/blitz.h"

#include "base/numbers.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "server/core/content.h"

namespace Lexaro::Server {

static constexpr int DefaultSeconds = 600;

static DateTime Now() { return Clock::Instance()->ServerTime(); }

template <class T>
static void ActForPlayerOnTurn(HxGameProgressManager& manager) {
    auto action = Make<T>();
    action->UserId = manager.CurrentGame->CurrentPlayerId;
    action->TurnDate = Now();
    manager.ProcessAction(action);
}

void AddClocks(GameDetailDto& game) {
    auto clocks = Make<BlitzTimerDataParcel>();
    clocks->TimeLimitSeconds = ParseNumber<int>(ReadSettings().Get("blitz-player-seconds")).value_or(DefaultSeconds);
    game.Data.push_back(clocks);
    game.Config->Modules.insert(game.Config->Modules.begin(), "BlitzTimerModule");  // a late turn gets no further
}

void StartClocks(HxGameProgressManager& manager) { ActForPlayerOnTurn<StartTimerAction>(manager); }

void RunOutOfTime(HxGameProgressManager& manager) { ActForPlayerOnTurn<PassTurnAction>(manager); }

template <class... Kinds>
static bool IsOneOf(const ActionBase& action) { return (dynamic_cast<const Kinds*>(&action) || ...); }

Ref<Error> TimeOnArrival(const GameDetailDto& game, ActionBase& action) {
    if (!GetParcel<BlitzTimerDataParcel>(game.Data) && game.GameMode != GameMode::DUEL) return nullptr;
    if (IsOneOf<StartTimerAction, ResetTimerAction, StartGameAction, ExtendGameAction, RackReshuffleAction>(action)) {
        return Errors::Turns::InvalidStateTransition;
    }
    action.TurnDate = Now();
    return nullptr;
}

void NoteDeadline(Database& database, const GameDetailDto& game) {
    auto clocks = GetParcel<BlitzTimerDataParcel>(game.Data);
    if (!clocks || !clocks->CurrentTurnExpiration) return;
    if (game.IsGameOver()) database.Run("DELETE FROM deadlines WHERE game_id = ?", {game.GameId});
    else database.Run("INSERT OR REPLACE INTO deadlines VALUES (?, ?)", {game.GameId, clocks->CurrentTurnExpiration->Ticks()});
}

std::vector<Ref<GameDetailDto>> OverdueGames(Call& call) {
    std::vector<Ref<GameDetailDto>> games;
    auto rows = call.database.Run("SELECT game FROM deadlines JOIN seats USING (game_id) JOIN games ON id = game_id WHERE user = ? AND due < ?",
                                  {call.userId, Now().Ticks()});
    for (auto& row : rows) games.push_back(Unpack<GameDetailDto>(row[0].As<Bytes>()));
    return games;
}

}
