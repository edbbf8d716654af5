#include "server/modes/blitz.h"

#include "base/numbers.h"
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

namespace Lexaro::Server {

static constexpr int DefaultSeconds = 600;

template <class T>
static void ActForPlayerOnTurn(HxGameProgressManager& manager) {
    auto action = Make<T>();
    action->UserId = manager.CurrentGame->CurrentPlayerId;
    action->TurnDate = Now();
    manager.ProcessAction(action);
}

static void AddClocks(GameDetailDto& game) {
    auto clocks = Make<BlitzTimerDataParcel>();
    clocks->TimeLimitSeconds = ParseNumber<int>(ReadSettings().Get("blitz-player-seconds")).value_or(DefaultSeconds);
    game.Data.push_back(clocks);
    game.Config->Modules.insert(game.Config->Modules.begin(), "BlitzTimerModule");  // a late turn gets no further
}

void RunOutOfTime(HxGameProgressManager& manager) { ActForPlayerOnTurn<PassTurnAction>(manager); }

static Ref<Response> CreateBlitzGame(Call& call, const LexaroGameCreateRequest& request) {
    auto game = NewBoardGame(request, FindPlayers(call, request, 2), GameMode::BLITZ);
    OfferBoosts(*game, FreeBoosts);
    OfferPowerMeter(*game);
    AddClocks(*game);
    BeginGame(call, game);
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(request.Locale));
    ActForPlayerOnTurn<StartTimerAction>(manager);
    return KeepGame(call, game);
}

// The server's clock alone counts.
static Ref<Error> WhyRefusedInBlitz(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    action->TurnDate = Now();
    return WhyRefusedOnBoard(call, game, action, Posted::WithBoosts);
}

const Mode BlitzGames{
    .GameMode = GameMode::BLITZ,
    .Create = CreateBlitzGame,
    .WhyRefused = WhyRefusedInBlitz,
    .Follow = NothingFollows,
    .Pay = PayWithBox,
};

}
