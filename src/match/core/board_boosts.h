// What boosters do in the match on the board: they use the rules, mark squares and lay tiles. It needs no screen.
// It also counts the words that the player's rack can make, and keeps the game service's boosters up to date.
#pragma once
#include "base/answer.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/board_tiles.h"
#include "match/core/move_cacher.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

class BoardModel;
class LexaroBoostModel;

class BoardBoosts {
public:
    using Turn = Ref<LexaroTurnData>;

    explicit BoardBoosts(BoardModel& board) : _board(board) {}
    void Init();  // once the board has its record

    // ---- Uses. One is made and paid for once for a rack; after that it is only shown again. Null: it was refused. ----

    Turn Use(LexaroBoostModel& boost);
    Turn UseOf(BoostType type) const;  // or null
    Turn QuickWordBoost(LexaroBoostModel& boost);
    Turn RadarBoost(LexaroBoostModel& boost);  // a second time: off
    void HideRadar();
    // lays a word through one of the squares it found
    Turn VadiRiveerSelectBoost(LexaroBoostModel& boost, int boardIndex);
    Turn LastSelection() const;
    Turn BlankTileBoost(LexaroBoostModel& boost, const Ref<TileModel>& tile);  // each time anew
    // the gauntlet's board for another
    Turn SwapBoardBoost(LexaroBoostModel& boost);
    // of a move that the coach has objected to
    Turn UndoBoost(LexaroBoostModel& boost);

    // each on its BoardIndex; the others go back to the rack
    void LayWord(const std::vector<Ref<Tile>>& word);
    void ResetBoosters();  // the rack is another one: what they show is put away
    Signal<> OnReset;

    // ---- What the server has prepared for them ----

    template <class P>
    Ref<P> Prepared() const {
        return GetParcel<P>(Parcels());
    }
    bool IsPrepared(BoostType type) const;  // not for a rack that the server has not seen yet
    void ForgetPrepared();

    // ---- Suggestions ----

    // that the player could have made; its status is ERROR without one
    void GetPreviousTurnBestMove(Answer<Turn> callback);
    void CreateScholarTiles(const LexaroTurnData& move);
    void RemoveGhostTiles();

    const MoveCacher& Moves() const { return _moves; }
    Signal<> OnReshuffle;  // a rack without a move has been replaced, in a mode that does so

private:
    const DataParcels& Parcels() const;
    void UpdateCache();
    void GiveMoves(ActionBase& use);
    void AddGhost(const Tile& tile, int square, float delay);
    Routine FindBestMove(Answer<Turn> callback);

    BoardModel& _board;
    Service<ILexaroGameService> _game;
    Service<ILexaroTurnService> _turns;

    MoveCacher _moves;
    std::vector<Text> _letters;  // of the rack that was scanned
    MoveCacher::Tiles _rack;
    std::optional<BoostType> _radar;  // whose marks are on the board
    Turn _lastBestMove;  // until the next turn
    Connections _connections;
    Routines _routines;
};

}
