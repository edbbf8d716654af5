#include "server/modes/blitz.h"

#include "base/numbers.h"
#include "modes/api/records/settings.h"
#include "platform/foundation/clock.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "server/core/content.h"
#include "server/games/board_games.h"
#include "server/games/mode.h"
#include "server/modes/calendar.h"
#include "server/social/tournaments.h"

namespace Lexaro::Server {

template <class T>
static void ActForPlayerOnTurn(HxGameProgressManager& manager, double secondsFromNow = 0) {
    auto action = Make<T>();
    action->UserId = manager.CurrentGame->CurrentPlayerId;
    action->TurnDate = Now().AddSeconds(secondsFromNow);
    manager.ProcessAction(action);
}

static void AddClocks(GameDetailDto& game, double seconds) {
    auto clocks = Make<BlitzTimerDataParcel>();
    clocks->TimeLimitSeconds = seconds;
    game.Data.push_back(clocks);
    // The clocks come first, so that a late turn doesn't reach the other modules.
    game.Config->Modules.insert(game.Config->Modules.begin(), "BlitzTimerModule");
}

void EndTurnOnTime(HxGameProgressManager& manager) {
    if (GetParcel<OverTimeDataParcel>(manager.CurrentGame->Data)) {
        ActForPlayerOnTurn<CheckOverTimeAction>(manager);
    } else {
        ActForPlayerOnTurn<PassTurnAction>(manager);
    }
    auto rules = GetParcelOrFail<GameRulesDataParcel>(manager.CurrentGame->Data);
    if (rules->TurnCount() > 0) return;
    // The rules treat a match without turns as one that never began, and mark its result as seen. But this
    // match was lost, and the players still have to see that.
    for (auto& player : rules->Players) player->SeenGameResults = false;
}

Ref<GameDetailDto> NewBlitzGame(Call& call, const LexaroGameCreateRequest& request,
    const std::vector<int>& players, double seconds, double secondsUntilStart) {
    auto game = NewBoardGame(request, players, GameMode::BLITZ);
    AddBoosts(*game, FreeBoosts);
    AddPowerMeter(*game);
    AddClocks(*game, seconds);
    BeginGame(call, game);
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(request.Locale));
    ActForPlayerOnTurn<StartTimerAction>(manager, secondsUntilStart);
    return game;
}

static Ref<Response> CreateBlitzGame(Call& call, const LexaroGameCreateRequest& request) {
    // The client first shows the opponent. The clock starts when the player can see the letters.
    static constexpr double SecondsUntilBoardIsOpen = 4;
    return SaveNewGame(call,
        NewBlitzGame(call, request, FindPlayers(call, request, 2), Settings::BlitzPlayerSeconds(),
            SecondsUntilBoardIsOpen));
}

// The rules charge a turn with the time since the latest turn that has an earlier date. If the clock was set
// back, that would be an older turn, and the time since then would be charged again. So the action gets at
// least the date of the last turn.
static Ref<Error> AdmitBlitzAction(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    auto refusal = AdmitTimedAction(call, game, action, Posted::WithBoosts);
    for (auto& earlier : GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions) {
        if (earlier.Is<CompleteTurnActionBase>()) {
            action->TurnDate = std::max(action->TurnDate, earlier->TurnDate);
        }
    }
    return refusal;
}

const Mode BlitzGames{
    .GameMode = GameMode::BLITZ,
    .Host = BoardGames,
    .LockKey = nullptr,
    .Create = CreateBlitzGame,
    .AdmitAction = AdmitBlitzAction,
    .HandleTimeout = EndTurnOnTime,
    .UpdateProgress = UpdateTournament,
    .PayPlayers = PayForTurnsAndWin,
};

}
