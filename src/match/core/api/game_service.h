// The match that is open on the board, and its players.
//
//   game->Open(record);  // before the board is loaded
//   …                    // Refresh takes newer records
//   game->ExitGame();
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class BoardModel;
class GameBoosts;
class LexaroGameData;
class OpenMatch;
struct GameDetailDto;
struct LexaroPlayerData;
struct LexaroTurnData;

class ILexaroGameService : public virtual IBaseService {
public:
    using PlayerList = std::vector<Ref<LexaroPlayerData>>;

    virtual void Open(Ref<GameDetailDto> game) = 0;
    virtual void EnterGame(::Lexaro::BoardModel& board) = 0;
    virtual void ExitGame() = 0;
    bool IsRejoined = false;  // the player returns to a timed game that was already running

    virtual Ref<LexaroGameData> Game() const = 0;          // null outside a match
    virtual ::Lexaro::BoardModel* BoardModel() const = 0;  // null before EnterGame
    // The player first, then the opponents in the order of their turns.
    virtual const PlayerList& Players() const = 0;
    virtual Ref<LexaroPlayerData> Self() const = 0;
    virtual Ref<LexaroPlayerData> Opponent() const = 0;  // the one who plays after the player
    virtual std::vector<int> OpponentsIds() const = 0;
    virtual bool IsMultiplayer() const = 0;
    virtual bool IsPVP() const = 0;
    virtual GameBoosts& Boosts() = 0;

    // Takes a newer record of the match. Records of other matches are ignored.
    virtual void Refresh(const Ref<GameDetailDto>& game) = 0;
    // The same, but without updating the players and their scores.
    virtual void RefreshGameData(const Ref<GameDetailDto>& game) = 0;

    // Tells the header, the footer and the ledger to show what has changed.
    virtual void RefreshUI() = 0;
    Signal<> OnRefreshUI;
    // Sets the clock for the turn that begins.
    virtual void RefreshTimer() = 0;
    Signal<> OnRefreshTimer;
    // The turn that header and footer describe: the tiles as they lie, or else the last turn. Null for none.
    virtual void SetPlayedTurn(const Ref<LexaroTurnData>& turn) = 0;
    Signal<Ref<LexaroTurnData>> OnPlayedTurn;
    Signal<bool> OnTileDragging;

    virtual bool IsBufferTimeExpired() const = 0;  // whether a turn made now would be too late
    virtual void SendGameEndedStatusToOpponents() = 0;
    virtual bool CanShowTallHeader() const = 0;

    // For code that works on the match itself, such as the turn service and the board. Null outside a match.
    virtual Ref<OpenMatch> Match() const = 0;
};

}
