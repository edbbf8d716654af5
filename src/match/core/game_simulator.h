// A game as it stood at an earlier turn, played anew from its record. The record itself stays as it is.
#pragma once
#include "rules/board/move.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/tile_placement.h"

namespace Lexaro {

struct PlayTilesAction;

class LexaroGameSimulator {
public:
    // before its start
    LexaroGameSimulator(const Ref<GameDetailDto>& game, Ref<DictionaryManager> dictionary);

    // Up to the turn after so many; all of them for a negative count. Throws InvalidOperation for a game without a start.
    void SimulateTurns(int turnCount);
    int CountTurnsBeforeLastOf(int playerId) const;  // -1 when the player has made none

    // ---- In that position; these throw for somebody who is not in the game ----

    const ClassicLexaroDataParcel& Position() const { return *_classic; }
    std::vector<Ref<Tile>> GetCurrentTilesForPlayer(int playerId) const;
    std::vector<Move> ScanPlayerMoveList(int playerId) const;  // on any thread
    Ref<PlayTilesAction> GetPlayTilesActionFromMove(int playerId, const Move& move) const;
    TilePlacement SimulatePlayTilesAction(const Ref<PlayTilesAction>& play);

private:
    HxGameProgressManager _rules;
    Ref<ClassicLexaroDataParcel> _classic;
    Ref<DictionaryManager> _dictionary;
    std::vector<Ref<ActionBase>> _script;
};

}
