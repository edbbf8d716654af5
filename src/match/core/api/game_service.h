// The match on the board: its game, and who plays.
//
//   game->Open(record);       // before the board is loaded
//   …                         // newer records go through Refresh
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
    bool IsRejoined = false;  // a timed game that was under way before it was opened

    virtual Ref<LexaroGameData> Game() const = 0;          // null outside a match
    virtual ::Lexaro::BoardModel* BoardModel() const = 0;  // null until it is entered
    // the player, then the others in the order of their turns
    virtual const PlayerList& Players() const = 0;
    virtual Ref<LexaroPlayerData> Self() const = 0;
    virtual Ref<LexaroPlayerData> Opponent() const = 0;  // who plays next
    virtual std::vector<int> OpponentsIds() const = 0;
    virtual bool IsMultiplayer() const = 0;
    virtual bool IsPVP() const = 0;
    virtual GameBoosts& Boosts() = 0;

    virtual void Refresh(const Ref<GameDetailDto>& game) = 0;  // of the match; any other is ignored
    // the same, but players and scores stay
    virtual void RefreshGameData(const Ref<GameDetailDto>& game) = 0;

    // What header, footer and ledger show has changed. They listen.
    virtual void RefreshUI() = 0;
    Signal<> OnRefreshUI;
    virtual void RefreshTimer() = 0;  // a turn begins
    Signal<> OnRefreshTimer;
    // the one to tell of: laid, or the last played; or none
    virtual void SetPlayedTurn(const Ref<LexaroTurnData>& turn) = 0;
    Signal<Ref<LexaroTurnData>> OnPlayedTurn;
    Signal<bool> OnTileDragging;

    virtual bool IsBufferTimeExpired() const = 0;  // a turn made now would come too late
    virtual void SendGameEndedStatusToOpponents() = 0;
    virtual bool CanShowTallHeader() const = 0;

    virtual Ref<OpenMatch> Match() const = 0;  // for turn service and board; null outside a match
};

}
