/*
 * Winds a deep copy of a game's record back to its start and puts the recorded actions through the
 * rules again, so the original stays as it is. The constructor empties the board, racks and scores
 * and sets the actions aside. SimulateTurns then feeds them back up to the wanted turn. The
 * functions for tiles and moves read the position reached so far, so the replay has to come first.
 */
#include "match/core/game_simulator.h"

#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/modes/classic_game_module.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"

namespace Lexaro {

LexaroGameSimulator::LexaroGameSimulator(const Ref<GameDetailDto>& game, Ref<DictionaryManager> dictionary)
    : _rules(DeepCopy(game)), _dictionary(std::move(dictionary)) {
    auto& copy = *_rules.CurrentGame;
    copy.Status = GameStatus::Playing;
    for (auto& player : copy.Players) {
        player->Score = 0;
        player->Scores.clear();
    }
    // With the same seed and state, the same tiles are drawn again.
    GetParcelOrFail<GameHeaderDataParcel>(copy.Data)->RandomState = 0;
    if (auto timer = GetParcel<BlitzTimerDataParcel>(copy.Data)) {
        timer->CurrentTurnExpiration = {};
        timer->UserTimeLeft.Clear();
    }

    // Belongs to the record that the rules work on, so the position read through it follows the
    // replay.
    _classic = GetParcelOrFail<ClassicLexaroDataParcel>(copy.Data);
    // The actions are taken out rather than copied. The parcel's own list must start empty,
    // because SimulateTurns regards every action in it as already applied.
    _recordedActions = std::exchange(_classic->Actions, {});
    _classic->BoardState = Make<BoardState>(*_classic->BoardLayout);
    // A copy, so that drawing tiles doesn't empty the bag in the layout.
    _classic->TileBag = DeepCopy(_classic->BoardLayout->TileBagState);
    for (auto& seat : _classic->Players) {
        auto player = seat.As<LexaroPlayerStateDataParcel>();
        player->Rack.clear();
        player->Status = LexaroPlayerStatus::Pending;  // even if the player has left since
    }
    // Comes last, so that the rules start from the cleared position.
    _rules.Init(_dictionary);
}

void LexaroGameSimulator::SimulateTurns(int turnCount) {
    auto start = std::ranges::find_if(
        _recordedActions, [](auto& action) { return action.template Is<StartGameAction>(); });
    if (start == _recordedActions.end()) {
        throw InvalidOperation("Could not locate a start game action for the simulated game");
    }
    _rules.CurrentGame->CurrentPlayerId = (*start)->UserId;
    for (auto& action : _recordedActions) {
        if (action->ActionType() == ActionType::COMPLETE_TURN) {
            // Set before the possible return, so that the replay stops with the right player to
            // move.
            _rules.CurrentGame->CurrentPlayerId = action->UserId;
            // With a count of 2, two completed turns are replayed and the loop stops at the third
            // before applying it. Whatever was recorded between the second and the third has been
            // applied by then.
            if (turnCount == 0) return;
            --turnCount;
        }
        // Actions that the rules add to another action have been replayed together with that.
        const bool isDone =
            std::ranges::any_of(_classic->Actions, [&](auto& applied) { return applied->Id == action->Id; });
        // With the Replay flag, the tiles of a player who leaves wouldn't return to the bag.
        auto flags =
            action.Is<PlayerLeaveAction>() ? GameModuleProcessFlags::None : GameModuleProcessFlags::Replay;
        if (!isDone) _rules.ProcessAction(action, flags);
    }
}

// The result can be passed to SimulateTurns to reach the position in which the player made the
// last turn. If the turns were made by 7, 3, 7, 3, the answer for 7 is 2, as two turns came before
// the third.
int LexaroGameSimulator::CountTurnsBeforeLastTurnOf(int playerId) const {
    int turns = 0, turnsBefore = -1;
    for (auto& action : _recordedActions) {
        if (action->ActionType() != ActionType::COMPLETE_TURN) continue;
        if (action->UserId == playerId) turnsBefore = turns;
        ++turns;
    }
    return turnsBefore;
}

std::vector<Ref<Tile>> LexaroGameSimulator::GetCurrentTilesForPlayer(int playerId) const {
    return BotMoveHelper::CreateRack(_dictionary->Locale(), PlayerOf(*_classic, playerId)->Rack);
}

std::vector<Move> LexaroGameSimulator::ScanPlayerMoveList(int playerId) const {
    return DawgBoardScanner(_dictionary->Dawg())
        .Scan(
            *_classic->BoardLayout, *_classic->BoardState, GetCurrentTilesForPlayer(playerId), ActualScores);
}

// The move must fit the present rack and board, such as one from ScanPlayerMoveList with no replay
// in between.
Ref<PlayTilesAction> LexaroGameSimulator::GetPlayTilesActionFromMove(int playerId, const Move& move) const {
    auto play = Make<PlayTilesAction>();
    play->UserId = playerId;
    const auto tiles = MoveToPlayedTiles(GetCurrentTilesForPlayer(playerId), move, *_classic->BoardLayout,
        *_classic->BoardState, _dictionary->Locale());
    play->Tiles = BotMoveHelper::ToTransferTiles(tiles);
    return play;
}

TilePlacement LexaroGameSimulator::SimulatePlayTilesAction(const Ref<PlayTilesAction>& play) {
    _rules.ProcessAction(play, GameModuleProcessFlags::Simulate);
    auto& module = _rules.Module<ClassicLexaroGameModule>();
    // The module holds the outcome of the last submitted play only, so it is read right after that
    // play.
    return {module.LastSubmitState, module.LastSuccessfulWords, module.LastFailedWords};
}

}
