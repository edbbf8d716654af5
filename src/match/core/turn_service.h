#pragma once
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"

namespace Lexaro {

struct ClassicLexaroDataParcel;

class LexaroTurnService : public BaseService, public ILexaroTurnService, public Tracked {
public:
    LexaroTurnService();

    void RegisterDto(Ref<::Lexaro::GameDetailDto> game) override;
    void Init() override;
    void Destroy() override;
    void OnDtoHydrate(const Ref<ResponseOf<::Lexaro::GameDetailDto>>& response) override;
    void ClearTurns(const Ref<::Lexaro::GameDetailDto>& game) override;
    void Refresh(Answer<bool> callback) override;
    const TurnList& Turns() const override;
    Ref<::Lexaro::GameDetailDto> GameDetailDto() const override;

    void GetTurn(int turnIndex, TurnCallback callback) override;
    void GetOpponentTurn(const Text& afterActionId, TurnCallback callback) override;
    bool HasOpponentTurn(const Text& afterActionId) const override { return FindOpponentTurn(afterActionId) != nullptr; }
    void RegisterGameOverCallback(TurnCallback callback) override { _gameOverCallback = std::move(callback); }
    void RegisterOpponentFound(Function<void(int)> callback) override { _opponentFound = std::move(callback); }
    void RegisterAntesResolved(Function<void()> callback) override { _antesResolved = std::move(callback); }
    void UnregisterCallbacks() override;

    void SetPendingLocalTurn(Ref<LexaroTurnData> turn) override;
    bool GetPendingLocalTurn() const override;
    int GetSelfCompleteTurnIndex() const override { return _nextOwnIndex; }

    bool HasTurns() const override;
    bool IsMyTurn() const override;
    Ref<LexaroTurnData> GetLastNoticableTurn() const override;
    Ref<LexaroTurnData> GetLastWordPlayedTurn() const override;
    Ref<LexaroTurnData> GetGameOverTurn() const override;
    TurnList GetBoostsUsed() const override;
    Ref<LexaroTurnData> GetBoostUsed(BoostType type) const override;
    Ref<LexaroTurnData> GetCelebrationTurnType(CelebrationTurnType type) const override;
    Ref<LexaroPlayerData> GetNextActivePlayerData(int currentUserId) const override;

    bool HasGame(const Text& gameId) const override;
    void SaveTurn(const Text& gameId, const Text& opponentTurnsShown) override;
    int GetTurnIndex(const Text& gameId) const override;
    void ValidateSavedTurn(const Text& gameId, int opponentUserId) override;
    void SetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game, const Text& actionId) override;
    int GetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game) override;
    bool CanShowMatchTransition(const Ref<::Lexaro::GameDetailDto>& game) const override;
    bool IsChallenger(const Ref<::Lexaro::GameDetailDto>& game) const override;

private:
    void Forget();

    // ---- Reading a record ----
    void Read(OpenMatch& match, const Ref<::Lexaro::GameDetailDto>& game);
    bool AreTurnsWrong(const ::Lexaro::GameDetailDto& game) const;
    void TellOpponentFound(const ::Lexaro::GameDetailDto& game, int ownId);
    Ref<LexaroTurnData> TurnOf(const Ref<ActionBase>& action, const ::Lexaro::GameDetailDto& game, int ownId);
    bool IsCloseGame(const ::Lexaro::GameDetailDto& game) const;
    void TellTurn(OpenMatch& match, const Ref<LexaroTurnData>& turn, bool isOwn);
    Ref<LexaroPlayerData> PlayerOf(int userId, std::string_view what) const;

    void OnGamesUpdated(const GamesUpdatedEvent& event);
    bool TakesNews() const;

    template <class Condition>
    Ref<LexaroTurnData> Newest(const Condition& condition) const;
    Ref<LexaroTurnData> FindOpponentTurn(const Text& afterActionId) const;

    int _nextOwnIndex = 0;

    TurnCallback _selfCallback, _opponentCallback, _gameOverCallback;
    Function<void(int)> _opponentFound;
    Function<void()> _antesResolved;

    Service<IGameDataService> _gameData;
    Service<ILexaroGameService> _gameService;
    Service<ILivePVPService> _livePvp;
    Connections _connections;
};

}
