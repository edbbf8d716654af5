/*
 * Runs actions on one shared match record through a progress manager, which is set up once with
 * the game's word list. Previews are simulated and read back from the classic module, while
 * applied actions and forfeits go into the record. Refusals by the rules are logged and come back
 * as an empty placement or as false.
 */
#include "match/core/board_rules.h"

#include "match/core/api/match_events.h"
#include "platform/foundation/log.h"
#include "rules/board/api/common_exception.h"
#include "rules/modes/classic_game_module.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

// The parameter is moved into Game first, so the later initialisers read the member, and Game has
// to stay declared before them.
BoardRules::BoardRules(Ref<GameDetailDto> game, Ref<DictionaryManager> dictionary, Ref<IRandom> random)
    : Game(std::move(game)),
      Classic(GetParcelOrFail<ClassicLexaroDataParcel>(Game->Data)),
      Dictionary(std::move(dictionary)),
      _manager(Game) {
    if (!Dictionary) throw InvalidOperation("The game's word list has to be loaded before its board is made");
    if (random) {
        _manager.Init(Dictionary, std::move(random));
    } else {
        _manager.Init(Dictionary);
    }
    _manager.Module<ClassicLexaroGameModule>();  // throws for a game that isn't played on a board
    Dictionary->SetupTiles(Classic->BoardState->Tiles());
}

TilePlacement BoardRules::Preview(const Ref<PlayTilesAction>& play) {
    // The end of the game can arrive while the player is still laying tiles.
    if (Classic->IsGameOver()) return {};
    try {
        _manager.ProcessAction(play, GameModuleProcessFlags::Simulate);
    } catch (const CommonException& refusal) {
        Log::Error(refusal, {{"game_id", Game->GameId}});
        return {};
    }
    auto& module = _manager.Module<ClassicLexaroGameModule>();
    return {module.LastSubmitState, module.LastSuccessfulWords, module.LastFailedWords};
}

bool BoardRules::Apply(const Ref<ActionBase>& action) {
    try {
        return _manager.ProcessAction(action);
    } catch (const std::exception& refusal) {
        // This catches all standard exceptions, not just a CommonException as Preview() does, so
        // the caller sees false and the event.
        Log::Error(refusal, {{"game_id", Game->GameId}, {"action", action->ToString()}});
        ProcessActionErrorEvent::Raise();
        return false;
    }
}

Ref<GameOverAction> BoardRules::Forfeit(int userId) {
    // The manager has separate calls for giving up on one's own turn and out of turn.
    return Game->CurrentPlayerId == userId ? _manager.Forfeit(userId) : _manager.ForfeitOutOfTurn(userId);
}

std::vector<Text> BoardRules::RackOf(int userId) const {
    auto player = PlayerOf(*Classic, userId);
    // An unknown player gets an empty rack, just like a player without letters.
    return player ? player->Rack : std::vector<Text>();
}

}
