// The match on the board, with everything that the player can do in it. It needs no screen:
//
//   dictionaries->UseManager(locale, false, …);   // first, and wait for it
//   game->Open(record);
//   BoardModel board;
//   tile->Move(square, TileLayer::BOARD, TileAnimationType::SNAP);
//   board.PlaceTurn(false);             // what the tiles would score
//   auto turn = board.PlaceTurn(true);  // played if the turn's status is PLAYED
//   board.UpdateRack(turn);             // new letters
//   board.EndTurn(turn);
//   board.GetOpponentsTurn([&](auto& answer) {
//       …                               // show the answer
//       board.EndOpponentsTurn();
//       board.Tiles.IsBusy.Set(false);
//   });
//
// BoardTiles knows where the tiles are, and BoardRules applies the rules.
#pragma once
#include "base/routine.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/board_boosts.h"
#include "match/core/board_tiles.h"
#include "match/core/open_match.h"
#include "match/core/opponent_rack.h"
#include "match/core/score_pip_model.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "rules/modes/api/enums/coaching_assessment.h"

namespace Lexaro {

struct AssessMoveAction;
struct PurchaseItemModel;
struct RoundExtension;

class BoardModel : public Tracked {
    Service<ILexaroGameService> _game;
    Service<ILexaroTurnService> _turns;
    Service<IGameDataService> _gameData;
    Service<IDictionaryService> _dictionaries;
    Ref<OpenMatch> _match;

public:
    using TurnCallback = Function<void(const Ref<LexaroTurnData>&)>;

    BoardModel();  // for the match that the game service has opened
    void Dispose();  // ends all notifications, and ignores answers that are still to come

    BoardSquares Squares;
    BoardTiles Tiles{Squares};
    ::Lexaro::OpponentRack OpponentRack{Tiles};
    BoardBoosts Boosts{*this};
    ScorePipModel PreviousScorePip{TileLayer::BOARD};  // what the last turn scored
    ScorePipModel CurrentScorePip{TileLayer::BOARD};  // what the laid tiles would score

    const BoardRules& Rules() const { return *_match->Rules; }
    Text GameId() const { return Rules().Game->GameId; }
    ::Lexaro::GameMode GameMode() const { return Rules().Game->GameMode; }
    bool IsMyTurn() const;
    bool IsGameOver() const { return Rules().Game->IsGameOver(); }
    // The newest turn that the board shows, or null.
    Ref<LexaroTurnData> LastProcessedTurn() const { return _match->LastShownTurn; }

    // ---- The player's turn. If an action is refused, its status is an error, and nothing changes. ----

    Ref<LexaroTurnData> PlaceTurn(bool commit, bool forcedPlay = false);
    // With a booster, the exchange doesn't end the player's turn.
    Ref<LexaroTurnData> SwapTurn(
        const BoardTiles::TileList& tiles, const Ref<LexaroBoostModel>& boost = nullptr);
    Ref<LexaroTurnData> PassTurn();
    Ref<LexaroTurnData> AutoPassTurn();  // when time has run out; the player loses if no such pass is left
    Ref<LexaroTurnData> ForfeitTurn();
    Signal<Ref<LexaroTurnData>> OnTurnUpdate;  // raised by PlaceTurn, also if the tiles aren't played
    Signal<> OnTurnOver;  // raised after every player's turn
    Ref<LexaroTurnData> UseBoost(const Ref<ActionBase>& action);  // doesn't end the turn; null if refused

    // Lets exchanged tiles fly away. They are removed by ClearPendingTiles().
    void FlyTilesAway(const BoardTiles::TileList& tiles);
    void ClearPendingTiles();
    int UpdateRack(const Ref<LexaroTurnData>& turn);  // returns the number of new tiles
    // Tells the tiles whether a played word is being animated, and ends the animation of the score bubbles.
    void OnSquish(bool isAnimating);
    // Has to be called when the turn has been shown. From then on, it counts in the scores.
    void EndTurn(const Ref<LexaroTurnData>& turn);

    // ---- Games with a coach ----

    // Asks the coach about a move. Null if the rules refuse that.
    Ref<AssessMoveAction> AssessMove(AssessMoveKind kind, const BoardTiles::TileList& tiles);
    // The coach's objection to the last move, or null if the player has done anything since.
    Ref<AssessMoveAction> CurrentObjection() const;

    // ---- Games that the player plays alone ----

    void PrePurchaseSwapTurn(const PurchaseItemModel& item);  // a new rack, bought before the round starts
    bool Reshuffle();  // replaces a rack without a possible move; ReshuffleAnimation() shows the new one
    void ReshuffleAnimation();
    bool HasToReshuffle() const { return _pendingReshuffle != nullptr; }
    void AddLetterToRack(const Ref<GoldenTile>& golden);  // unless the rack is full
    void OnTimerExpire() { EndSoloGame(GameStatus::Won, GameOverReason::RAN_OUT_OF_TIME); }
    void EndSoloGame(GameStatus status, GameOverReason reason);
    bool ExtendRound(const RoundExtension& metadata, const PurchaseItemModel& purchasedItem);

    // ---- The opponent's turn ----

    // Waits for the next turn that the board doesn't show yet, lays its tiles, and calls back. The end of the
    // game counts as a turn, too. The board is busy until the caller sets Tiles.IsBusy to false.
    void GetOpponentsTurn(TurnCallback callback);
    void StopWaitingForTurn() { _opponentTurnCallback = nullptr; }
    void EndOpponentsTurn();
    // The opponent whose tiles the header counts: the one on turn, or the next one. 0 if it counts none.
    int OwnerOfOpponentRack() const;
    // A turn of the opponent that counts in the scores, but hasn't been shown completely. Or null.
    Ref<LexaroTurnData> OpponentTurnPending() const { return _pendingTurn; }
    ILexaroTurnService::TurnList UnseenTurns() const;
    bool HasTurnToShow() const { return !UnseenTurns().empty(); }
    // Whether all turns have been shown. Players who have left during the player's own turn don't count: they
    // are shown at its end.
    bool HasShownAllTurns() const;
    Signal<> OnGameOver;  // raised when the game is over, and everything has been shown

    // ---- The server's record ----

    // Whether the player has made a move on another device that this board doesn't have yet.
    bool WasPlayedElsewhere() const;
    // Calls back when the record has this turn. `agreed` is false if the record differs from the board.
    void SyncLastTurn(const Ref<LexaroTurnData>& turn, Function<void(bool agreed)> callback);
    void Refresh(Function<void()> callback = nullptr);
    // With `snapUnprocessedTurns`, turns that haven't been shown are laid on the board without animation.
    void RefreshTurns(Function<void(bool laid)> callback, bool snapUnprocessedTurns);
    void ShowFinalScores();  // shows the final scores if the game is over
    void Rebuild();  // sets up the whole board again from the newest record

private:
    void UseRecord(Ref<GameDetailDto> game);
    void OnNewRecord();
    void CatchUpWithServer();
    void HoldBackUnseenTurns();
    void SetUpBoard();
    void FillRack(TileAnimationType anim);
    void StoreRackOrder();
    void StoreLaidTiles();
    void RestoreLaidTiles();
    // Null if the rack is full.
    Ref<TileModel> AddToRack(const Text& letter, TileAnimationType anim, int delay);
    Ref<TileModel> AddTile(const Ref<Tile>& tile, TileLayer layer, TileAnimationType anim, int delay = 0);

    Ref<LexaroTurnData> TryPlay(bool commit, bool forcedPlay);
    Ref<LexaroTurnData> CompleteTurn(const Ref<ActionBase>& action);
    Ref<LexaroTurnData> RefusedTurn(PlayWordStatus status) const;
    Ref<LexaroTurnData> TurnOf(const Ref<ActionBase>& action, int index = -1) const;
    void AnnounceRewards(LexaroTurnData& turn);
    void Post();
    void UpdateCurrentBubble(const TilePlacement& placement);

    void ShowOpponentsTurn(const Ref<LexaroTurnData>& turn, bool animate);
    void MakeRoomFor(const LexaroTurnData& turn);
    void ShowPreviousScore(const LexaroTurnData& turn);
    void SetLastShownTurn(const Ref<LexaroTurnData>& turn);
    void UpdateOpponentRack(TileAnimationType anim);
    bool IsClientRackSyncedWithServer() const;
    void ListenForGameOver();
    Routine EndGame();

    Ref<LexaroTurnData> _pendingTurn, _pendingReshuffle;
    BoardTiles::TileList _exchangedTiles;
    TurnCallback _opponentTurnCallback;
    RoutineHandle _gameEndRoutine;
    Connections _connections;
    Routines _routines;
};

}
