// The match on the board, as the player plays it. It needs no screen:
//
//   dictionaries->UseManager(locale, false, …);   // first, and wait for it
//   game->InitData(record);
//   BoardModel board;
//   tile->Move(square, TileLayer::BOARD, TileAnimationType::SNAP);
//   board.PlaceTurn(false);             // what it would score
//   auto turn = board.PlaceTurn(true);  // played if its status is PLAYED
//   board.UpdateRack(turn);             // new letters
//   board.GetOpponentsTurn(turn->ActionId, [&](auto& answer) { …; board.Tiles.IsBusy.Set(false); });   // once it was shown
//
// Where tiles are is the work of BoardTiles; what the rules say, that of BoardRules.
#pragma once
#include "base/routine.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/board_rules.h"
#include "match/core/board_tiles.h"
#include "match/core/score_pip_model.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"

namespace Lexaro {

class BoardModel : public Tracked {
    Service<ILexaroGameService> _game;
    Service<ILexaroTurnService> _turns;
    Service<IGameDataService> _gameData;
    Service<IDictionaryService> _dictionaries;
    std::unique_ptr<BoardRules> _rules;

public:
    using TurnCallback = Function<void(const Ref<LexaroTurnData>&)>;

    BoardModel();  // of the match that the game service has open

    BoardSquares Squares;
    BoardTiles Tiles{Squares};
    ScorePipModel PreviousScorePip{TileLayer::BOARD};  // what the last turn scored
    ScorePipModel CurrentScorePip{TileLayer::BOARD};   // what the tiles score as they lie

    const BoardRules& Rules() const { return *_rules; }
    Text GameId() const { return _rules->Game->GameId; }
    bool IsMyTurn() const;
    bool IsGameOver() const { return _rules->Game->IsGameOver(); }

    // ---- The player's turn. What was refused has an error for its status, and changes nothing. ----

    Ref<LexaroTurnData> PlaceTurn(bool commit, bool forcedPlay = false);
    Ref<LexaroTurnData> SwapTurn(const BoardTiles::TileList& tiles);
    Ref<LexaroTurnData> PassTurn();
    Ref<LexaroTurnData> ForfeitTurn();
    int UpdateRack(const Ref<LexaroTurnData>& turn);  // how many letters are new
    Signal<Ref<LexaroTurnData>> OnTurnUpdate;         // played, or seen before it is

    // ---- The opponent's ----

    // Lays the tiles of the next one after that action, once it comes. The board is busy until whoever shows it says otherwise.
    void GetOpponentsTurn(const Text& afterActionId, TurnCallback callback);
    Ref<LexaroTurnData> OpponentTurnPending() const { return _pendingTurn; }  // made while the board was closed, to be shown first
    void ShowPendingTurn();
    Signal<> OnGameOver;  // all has been shown

    void Reinit();  // everything anew, from the record that the turn service has

private:
    void Take(const Ref<GameDetailDto>& game);
    void HoldBackUnseenTurn();
    void LayBoard();
    void FillRack();
    void AddTile(const Ref<Tile>& tile, TileLayer layer, TileAnimationType anim, int delay = 0);

    Ref<LexaroTurnData> TryPlay(bool commit, bool forcedPlay);
    Ref<LexaroTurnData> Complete(const Ref<ActionBase>& action);
    Ref<LexaroTurnData> Refuse(PlayWordStatus status) const;
    void Post();
    void UpdateCurrentBubble(const TilePlacement& placement);

    void ShowOpponentsTurn(const Ref<LexaroTurnData>& turn);
    int CountOpponentTurns() const;
    Routine EndGame();

    Ref<LexaroTurnData> _pendingTurn;
    Connections _connections;
    Routines _routines;
};

}
