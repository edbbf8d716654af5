// Keeps the list of the player's games, and sends the server what the player does to them.
#pragma once
#include "match/core/pending_moves.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/games/api/game_data_service.h"

namespace Lexaro {

struct HarbixGamesListResponse;
class ILexaroPlayerService;
class ILexaroProfileService;

class GameDataService : public BaseService, public IGameDataService, public Tracked {
public:
    GameDataService();

    const GameList& Games() const override { return _games; }
    void Refresh() override;
    void GetGameFromServer(const Text& gameId, GameAnswer callback, bool fromGameUpdate) override;
    void ClearGamesByGameMode(GameMode mode) override;

    void CreateGame(Ref<LexaroGameCreateRequest> request, GameAnswer callback) override;
    void GetOrCreateGame(const Endpoint<LexaroGameCreateRequest, GetOrCreateGameResponse>& endpoint,
        Ref<LexaroGameCreateRequest> request, GameAnswer callback) override;
    void FindGame(TypedRequest<GameDetailDto> request, GameAnswer callback) override;

    void PlayTurn(Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn, GameAnswer callback) override;
    void StoreTurn(Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn) override;
    bool HasPendingAction(const Text& gameId) const override { return _pendingMoves.HasMoves(gameId); }
    bool HasProcessingAction(const Text& gameId) const override { return _pendingMoves.IsPosting(gameId); }
    bool HasAnyPendingAction() const override { return _pendingMoves.Any(); }
    void TryPostPendingGameActions(const Text& gameId) override { _pendingMoves.Post(gameId); }
    void PlayTurnNow(Ref<GameDetailDto> game, Ref<ProcessEventsRequest> turn, GameAnswer callback) override;

    void NudgeGame(const Text& gameId) override;
    void OnGameResultsShown(const Text& gameId, GameAnswer callback) override;
    void ProcessRefunds(Answer<Ref<RefundDTO>> callback) override;

protected:
    void Init() override;

private:
    using Response = Ref<ResponseOf<GameDetailDto>>;

    // ---- The list (game_data_service.cpp) ----
    void SubscribeToEvents();
    void AddOrReplace(Ref<GameDetailDto> game);
    void AddUnconfirmedGame(Ref<GameDetailDto> game);
    GameList ConfirmedGames() const;
    void AddOrUpdateGame(Ref<GameDetailDto> game);
    void RemoveGame(const Text& gameId);
    void RemoveFinishedGame(const Ref<GameDetailDto>& game);
    void ClearGames();
    void SaveGames();
    bool IsNewerRecord(const GameDetailDto& game) const;
    void OnList(const HarbixGamesListResponse& answer);
    void FetchGame(const Text& gameId, bool fromGameUpdate);
    void OnGameReceived(const Text& gameId, const Response& answer);

    // ---- Requests (game_requests.cpp) ----
    void OnGameStarted(const Response& answer, GameAnswer callback);
    void SendNudge(const Text& gameId);
    void SaveNudges();
    void ResendNudges();
    void OnMovesSettled(const Text& gameId, const Response& answer, bool wasDisconnected, MovesFate fate);

    GameList _games;
    // Listed games whose records contain moves that the server hasn't confirmed yet.
    OrderedSet<Text> _unconfirmedGameIds;
    PendingMoves _pendingMoves;
    OrderedSet<Text> _requestedGameIds;  // games for which a request of their own is under way
    // Games that have changed while an answer was on its way. It may lack the change: they are fetched again.
    OrderedSet<Text> _outdatedGameIds;
    std::map<Text, std::vector<GameAnswer>>
        _callbacksByGame;  // called with the next answer that contains the game
    OrderedSet<Text> _pendingNudges;  // sent, but not answered yet
    TickerTimeout _refreshTimeout;  // runs while the answer to Refresh is awaited
    bool _isListOutdated = false;  // events were missed while the list was on its way

    Service<DiskBasedCache> _cache;
    Service<NetworkService> _network;
    Service<INetworkRequestService> _requests;
    Service<ILexaroPlayerService> _players;
    Service<ILexaroProfileService> _profile;
};

}
