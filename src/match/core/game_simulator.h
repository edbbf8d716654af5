// Replays a game up to an earlier turn, in a copy of its record.
#pragma once
#include "rules/board/move.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/tile_placement.h"

namespace Lexaro {

struct PlayTilesAction;

class LexaroGameSimulator {
public:
    // Begins with the position before the first turn.
    LexaroGameSimulator(const Ref<GameDetailDto>& game, Ref<DictionaryManager> dictionary);

    // Replays so many turns, and what was done before the next one. A negative count replays the whole game.
    // Throws InvalidOperation if the game has no start.
    void SimulateTurns(int turnCount);
    int CountTurnsBeforeLastTurnOf(int playerId) const;  // -1 if the player has made no turn

    // ---- The position after the replay. These functions throw for a user who isn't in the game. ----

    const ClassicLexaroDataParcel& Position() const { return *_classic; }
    std::vector<Ref<Tile>> GetCurrentTilesForPlayer(int playerId) const;
    std::vector<Move> ScanPlayerMoveList(int playerId) const;  // can run on any thread
    Ref<PlayTilesAction> GetPlayTilesActionFromMove(int playerId, const Move& move) const;
    TilePlacement SimulatePlayTilesAction(const Ref<PlayTilesAction>& play);

private:
    HxGameProgressManager _rules;
    Ref<ClassicLexaroDataParcel> _classic;
    Ref<DictionaryManager> _dictionary;
    std::vector<Ref<ActionBase>> _recordedActions;
};

}
