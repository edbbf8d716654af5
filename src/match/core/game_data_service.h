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
    void GetOrCreateGame(const Endpoint<LexaroGameCreateRequest, GetOrCreateGameResponse>& where,
        Ref<LexaroGameCreateRequest> request, GameAnswer callback) override;
    void FindGame(TypedRequest<GameDetailDto> request, GameAnswer callback) override;

    void PlayTurn(Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn, GameAnswer callback) override;
    void KeepTurn(Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn) override;
    bool HasPendingAction(const Text& gameId) const override { return _moves.Has(gameId); }
    bool HasProcessingAction(const Text& gameId) const override { return _moves.IsPosting(gameId); }
    bool HasAnyPendingAction() const override { return _moves.Any(); }
    void TryPostPendingGameActions(const Text& gameId) override { _moves.Post(gameId); }
    void PlayTurnNow(Ref<GameDetailDto> game, Ref<ProcessEventsRequest> turn, GameAnswer callback) override;

    void NudgeGame(const Text& gameId) override;
    void OnGameResultsShown(const Text& gameId, GameAnswer callback) override;
    void ProcessRefunds(Answer<Ref<RefundDTO>> callback) override;

protected:
    void Init() override;

private:
    using Response = Ref<ResponseOf<GameDetailDto>>;

    // ---- The list (game_data_service.cpp) ----
    void Listen();
    void Put(Ref<GameDetailDto> game);
    void PutOwn(Ref<GameDetailDto> game);
    GameList FromServer() const;
    void AddOrUpdateGame(Ref<GameDetailDto> game);
    void RemoveGame(const Text& gameId);
    void Drop(const Ref<GameDetailDto>& game);
    void ClearGames();
    void Save();
    bool IsNews(const GameDetailDto& game) const;
    void OnList(const HarbixGamesListResponse& answer);
    void Fetch(const Text& gameId, bool fromGameUpdate);
    void OnGame(const Text& gameId, const Response& answer);

    // ---- What is sent (game_requests.cpp) ----
    void OnStarted(const Response& answer, GameAnswer callback);
    void SendNudge(const Text& gameId);
    void KeepNudges();
    void ResumeNudges();
    void OnMovesSettled(const Text& gameId, const Response& answer, bool wasDisconnected, MovesFate fate);

    GameList _games;
    // listed as the player left them; the server's word is still to come
    OrderedSet<Text> _ownRecords;
    PendingMoves _moves;
    OrderedSet<Text> _fetching;                       // asked for, one by one
    // of those, or with moves on their way: news came before the answer, which may lack it
    OrderedSet<Text> _overtaken;
    std::map<Text, std::vector<GameAnswer>> _waiting;  // for the next answer that has the game
    OrderedSet<Text> _nudges;                         // not answered yet
    TickerTimeout _refreshTimeout;                    // while it runs, the list is still to come
    bool _isListOvertaken = false;                    // news were missed after it was asked for

    Connections _connections;
    Service<DiskBasedCache> _cache;
    Service<NetworkService> _network;
    Service<INetworkRequestService> _requests;
    Service<ILexaroPlayerService> _players;
    Service<ILexaroProfileService> _profile;
};

}
