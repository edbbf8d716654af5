// Holds the open match, its players, and the boosters that can be used in it.
#pragma once
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/game_boosts.h"
#include "match/core/game_peer_controller.h"
#include "match/core/open_match.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {
struct PlayerStateBase;
}

namespace Lexaro {

// Serves one match at a time. Match, Game, BoardModel, Self and Opponent can each return null, so
// callers must check them unless they know that a match is open and filled.
class LexaroGameService : public BaseService, public ILexaroGameService {
public:
    void Open(Ref<GameDetailDto> game) override;
    // The full name is needed because BoardModel alone means the member function inside this
    // class.
    void EnterGame(::Lexaro::BoardModel& board) override;
    void ExitGame() override;

    Ref<OpenMatch> Match() const override { return _match; }
    Ref<LexaroGameData> Game() const override { return _match ? _match->Data : nullptr; }
    ::Lexaro::BoardModel* BoardModel() const override;
    // Refers to the list itself, which Refresh empties and fills again. Don't hold on to the
    // reference or loop over it across a Refresh.
    const PlayerList& Players() const override { return _players; }
    Ref<LexaroPlayerData> Self() const override { return _self; }
    Ref<LexaroPlayerData> Opponent() const override { return _opponent; }
    std::vector<int> OpponentsIds() const override;
    bool IsMultiplayer() const override;
    bool IsPVP() const override;
    GameBoosts& Boosts() override { return _boosts; }

    void Refresh(const Ref<GameDetailDto>& game) override;
    void RefreshGameData(const Ref<GameDetailDto>& game) override;
    void RefreshUI() override;
    void RefreshTimer() override;
    void SetPlayedTurn(const Ref<LexaroTurnData>& turn) override;
    bool IsBufferTimeExpired() const override;
    void SendGameEndedStatusToOpponents() override;
    bool CanShowTallHeader() const override;

private:
    void UpdatePlayers();
    Ref<LexaroPlayerData> PlayerOf(const Ref<PlayerStateBase>& state) const;

    Ref<OpenMatch> _match;
    // Weak, so the service doesn't keep the board alive.
    Weak<::Lexaro::BoardModel> _board;
    Connection _tileMoveConnection;
    // Has a value only between EnterGame and ExitGame, and only in modes that notify peers.
    std::optional<GamePeerController> _peerController;
    PlayerList _players;
    GameBoosts _boosts;
    // Both point to entries of _players. The opponent is null while one is still being searched
    // for.
    Ref<LexaroPlayerData> _self, _opponent;

    Service<ILexaroPlayerService> _playerService;
    Service<ILexaroTurnService> _turns;
};

}
