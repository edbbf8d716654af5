// The player's games: the one list that lobby, cards and board read, and the moves on their way to the server.
#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/response.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct GameDetailDto;
struct GetOrCreateGameResponse;
struct LexaroGameCreateRequest;
struct ProcessEventsRequest;
struct RefundDTO;

class IGameDataService : public virtual IBaseService {
public:
    using GameList = std::vector<Ref<GameDetailDto>>;
    using GameAnswer = Answer<Ref<ResponseOf<GameDetailDto>>>;

    // ---- The list ----

    virtual const GameList& Games() const = 0;  // in the order in which they came
    Ref<GameDetailDto> GetGameById(const Text& gameId) const;
    GameList GetGamesForGameMode(GameMode mode, bool onlyActive) const;
    Ref<GameDetailDto> GetActiveGameWithPlayer(int userId) const;
    bool HasAnyActivePvPGame() const;  // with the player on turn
    // not of one that the player gave up at once
    static bool ShouldShowMatchSummary(const GameDetailDto& game);

    virtual void Refresh() = 0;
    // What the server has. Without a connection: a failure with the game as it is listed.
    virtual void GetGameFromServer(
        const Text& gameId, GameAnswer callback = nullptr, bool fromGameUpdate = false) = 0;
    virtual void ClearGamesByGameMode(GameMode mode) = 0;

    // ---- New games: listed before they are answered ----

    virtual void CreateGame(Ref<LexaroGameCreateRequest> request, GameAnswer callback) = 0;
    virtual void GetOrCreateGame(const Endpoint<LexaroGameCreateRequest, GetOrCreateGameResponse>& where,
        Ref<LexaroGameCreateRequest> request, GameAnswer callback) = 0;
    virtual void FindGame(TypedRequest<GameDetailDto> request, GameAnswer callback) = 0;

    // ---- Moves. Once this returns, neither a crash nor the network can lose them. ----

    // `localGame` has them already. The callback hears what became of them.
    virtual void PlayTurn(
        Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn, GameAnswer callback = nullptr) = 0;
    // leave with the next turn
    virtual void KeepTurn(Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn) = 0;
    // the server's record does not show it yet
    virtual bool HasPendingAction(const Text& gameId) const = 0;
    virtual bool HasProcessingAction(const Text& gameId) const = 0;  // on its way
    virtual bool HasAnyPendingAction() const = 0;
    virtual void TryPostPendingGameActions(const Text& gameId) = 0;

    // For games in real time, where a late move is worth nothing: sent once. When it fails, the board goes back.
    virtual void PlayTurnNow(
        Ref<GameDetailDto> game, Ref<ProcessEventsRequest> turn, GameAnswer callback) = 0;

    // ---- And the rest ----

    virtual void NudgeGame(const Text& gameId) = 0;
    virtual void OnGameResultsShown(const Text& gameId, GameAnswer callback = nullptr) = 0;
    virtual void ProcessRefunds(Answer<Ref<RefundDTO>> callback) = 0;  // null when nothing was given back
};

}
