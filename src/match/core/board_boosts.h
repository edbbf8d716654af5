// Carries out the boosters of the match on the board: applies the rules, marks squares and lays tiles. It
// needs no screen. It also counts the words that the player's rack can make, and keeps the game service's
// boosters up to date.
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
    void Init();  // called once the board has its record

    // ---- Using boosters. The player pays once for a rack; after that, the same use is shown again. ----

    // All of these return null if the rules have refused the use.
    Turn UseOnce(LexaroBoostModel& boost);
    Turn FindUse(BoostType type) const;  // the use for the present rack, or null
    Turn QuickWordBoost(LexaroBoostModel& boost);
    Turn RadarBoost(LexaroBoostModel& boost);  // the second call hides the marks again
    void HideRadar();
    // Lays a word through one of the squares that the word finder (VadiRiveer) has found.
    Turn VadiRiveerSelectBoost(LexaroBoostModel& boost, int boardIndex);
    Turn LastSelectedWord() const;  // the last of these words, if it is for the present rack
    Turn BlankTileBoost(LexaroBoostModel& boost, const Ref<TileModel>& tile);  // each call is a new use
    // Replaces the board of a gauntlet.
    Turn SwapBoardBoost(LexaroBoostModel& boost);
    // Takes back a move to which the coach has objected.
    Turn UndoBoost(LexaroBoostModel& boost);

    // Lays each tile on its BoardIndex. Tiles that the player has laid before go back to the rack.
    void LayWord(const std::vector<Ref<Tile>>& word);
    void ResetBoosters();  // called when the rack has changed: hides what boosters are showing
    Signal<> OnReset;

    // ---- What the server has prepared for boosters ----

    template <class P>
    Ref<P> PreparedParcel() const {
        return GetParcel<P>(Parcels());
    }
    bool IsPrepared(BoostType type) const;  // false for a rack that the server hasn't seen yet
    void ForgetPreparedMoves();

    // ---- Suggestions ----

    // Finds the best move that the player could have made in the last turn. If there was none, the status of
    // the turn is ERROR.
    void GetPreviousTurnBestMove(Answer<Turn> callback);
    void CreateScholarTiles(const LexaroTurnData& move);
    void RemoveGhostTiles();

    const MoveCacher& Moves() const { return _moves; }
    Signal<> OnReshuffle;  // a rack without a possible move has been replaced, in modes that do so

private:
    const DataParcels& Parcels() const;
    void UpdateCache();
    void PassMovesTo(ActionBase& use);
    void AddGhostTile(const Tile& tile, int square, float delay);
    Routine FindBestMove(Answer<Turn> callback);

    BoardModel& _board;
    Service<ILexaroGameService> _game;
    Service<ILexaroTurnService> _turns;

    MoveCacher _moves;
    std::vector<Text> _rackLetters;  // of the rack for which _rack was made
    MoveCacher::Tiles _rack;
    std::optional<BoostType> _shownRadar;  // the booster whose marks are on the board
    Turn _lastBestMove;  // kept until the next turn
    Connections _connections;
    Routines _routines;
};

}
