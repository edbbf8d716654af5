// The match on the board, as the player plays it. It needs no screen:
//
//   dictionaries->UseManager(locale, false, …);   // first, and wait for it
//   game->Open(record);
//   BoardModel board;
//   tile->Move(square, TileLayer::BOARD, TileAnimationType::SNAP);
//   board.PlaceTurn(false);             // what it would score
//   auto turn = board.PlaceTurn(true);  // played if its status is PLAYED
//   board.UpdateRack(turn);             // new letters
//   board.EndTurn(turn);
//   board.GetOpponentsTurn([&](auto& answer) { …; board.EndOpponentsTurn(); board.Tiles.IsBusy.Set(false); });   // once shown
//
// Where tiles are is the work of BoardTiles; what the rules say, that of BoardRules.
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

    BoardModel();  // of the match that the game service has open
    void Dispose();  // it tells nothing any more, and takes no answers

    BoardSquares Squares;
    BoardTiles Tiles{Squares};
    ::Lexaro::OpponentRack OpponentRack{Tiles};
    BoardBoosts Boosts{*this};
    ScorePipModel PreviousScorePip{TileLayer::BOARD};  // what the last turn scored
    ScorePipModel CurrentScorePip{TileLayer::BOARD};  // what the tiles score as they lie

    const BoardRules& Rules() const { return *_match->Rules; }
    Text GameId() const { return Rules().Game->GameId; }
    ::Lexaro::GameMode GameMode() const { return Rules().Game->GameMode; }
    bool IsMyTurn() const;
    bool IsGameOver() const { return Rules().Game->IsGameOver(); }
    // the newest that the board shows, or null
    Ref<LexaroTurnData> LastProcessedTurn() const { return _match->Shown; }

    // ---- The player's turn. What was refused has an error for its status, and changes nothing. ----

    Ref<LexaroTurnData> PlaceTurn(bool commit, bool forcedPlay = false);
    // with one, the turn goes on
    Ref<LexaroTurnData> SwapTurn(
        const BoardTiles::TileList& tiles, const Ref<LexaroBoostModel>& boost = nullptr);
    Ref<LexaroTurnData> PassTurn();
    Ref<LexaroTurnData> AutoPassTurn();  // the time is over; who has missed too many turns loses
    Ref<LexaroTurnData> ForfeitTurn();
    Signal<Ref<LexaroTurnData>> OnTurnUpdate;  // played, or seen before it is
    Signal<> OnTurnOver;  // anybody's
    Ref<LexaroTurnData> UseBoost(const Ref<ActionBase>& action);  // the turn goes on; null when it is refused

    // exchanged ones leave; they are gone with ClearPendingTiles
    void SendOff(const BoardTiles::TileList& tiles);
    void ClearPendingTiles();
    int UpdateRack(const Ref<LexaroTurnData>& turn);  // how many letters are new
    // from its dance until it is over: tells the tiles, and the bubbles stand still
    void OnSquish(bool squished);
    // it has been shown: from now on it counts in the scores
    void EndTurn(const Ref<LexaroTurnData>& turn);

    // ---- Games with a coach ----

    // null when it is refused
    Ref<AssessMoveAction> AssessMove(AssessMoveKind kind, const BoardTiles::TileList& tiles);
    // of a move that he has objected to, when nothing was done since
    Ref<AssessMoveAction> OpenAssessment() const;

    // ---- Games that one plays alone ----

    void PrePurchaseSwapTurn(const PurchaseItemModel& item);  // another rack, bought before the round starts
    bool Reshuffle();  // new letters for a rack that has no move; they come with ReshuffleAnimation
    void ReshuffleAnimation();
    bool HasToReshuffle() const { return _reshuffle != nullptr; }
    void AddLetterToRack(const Ref<GoldenTile>& golden);  // unless that is full
    void OnTimerExpire() { EndAlone(GameStatus::Won, GameOverReason::RAN_OUT_OF_TIME); }
    void EndAlone(GameStatus status, GameOverReason reason);
    bool ExtendRound(const RoundExtension& metadata, const PurchaseItemModel& purchasedItem);

    // ---- The opponent's ----

    // Lays the tiles of the next turn that the board does not show, once it comes; or tells of the game's end. The board is
    // busy until whoever shows it says otherwise.
    void GetOpponentsTurn(TurnCallback callback);
    void StopWaiting() { _waiting = nullptr; }
    void EndOpponentsTurn();
    // counts in the scores, but has not been shown whole
    Ref<LexaroTurnData> OpponentTurnPending() const { return _pendingTurn; }
    ILexaroTurnService::TurnList UnseenTurns() const;
    bool HasTurnToShow() const { return !UnseenTurns().empty(); }
    // but for those who have left while the player was at it: the end tells of them
    bool HasShownAll() const;
    Signal<> OnGameOver;  // all has been shown

    // ---- The server's record ----

    // by the player, on another device: his moves there are still to come to this board
    bool WasPlayedElsewhere() const;
    // once it has that turn
    void SyncLastTurn(const Ref<LexaroTurnData>& turn, Function<void(bool agreed)> callback);
    void Refresh(Function<void()> callback = nullptr);
    // snap: they are laid without being shown
    void RefreshTurns(Function<void(bool laid)> callback, bool snapUnprocessedTurns);
    void ShowEnd();  // of a game that is over: the final scores
    void Reinit();  // everything anew, from the record that the turn service has

private:
    void Take(Ref<GameDetailDto> game);
    void TakeNewest();
    void CatchUp();
    void HoldBackUnseenTurns();
    void LayBoard();
    void FillRack(TileAnimationType anim);
    void KeepRackOrder();
    void KeepLaidTiles();
    void LayKeptTiles();
    Ref<TileModel> AddToRack(const Text& letter, TileAnimationType anim, int delay);  // null when it is full
    Ref<TileModel> AddTile(const Ref<Tile>& tile, TileLayer layer, TileAnimationType anim, int delay = 0);

    Ref<LexaroTurnData> TryPlay(bool commit, bool forcedPlay);
    Ref<LexaroTurnData> Complete(const Ref<ActionBase>& action);
    Ref<LexaroTurnData> Refuse(PlayWordStatus status) const;
    Ref<LexaroTurnData> TurnOf(const Ref<ActionBase>& action, int index = -1) const;
    void AnnounceRewards(LexaroTurnData& turn);
    void Post();
    void UpdateCurrentBubble(const TilePlacement& placement);

    void ShowOpponentsTurn(const Ref<LexaroTurnData>& turn, bool animate);
    void MakeRoomFor(const LexaroTurnData& turn);
    void MarkLastWord(const LexaroTurnData& turn);
    void SetLastTurn(const Ref<LexaroTurnData>& turn);
    void UpdateOpponentRack(TileAnimationType anim);
    bool IsClientRackSyncedWithServer() const;
    void ListenForGameOver();
    Routine EndGame();

    Ref<LexaroTurnData> _pendingTurn, _reshuffle;
    BoardTiles::TileList _pendingTiles;
    TurnCallback _waiting;
    RoutineHandle _ending;
    Connections _connections;
    Routines _routines;
};

}
