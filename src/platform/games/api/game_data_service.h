// The player's games: the list for lobby, cards and board, and the moves that the server doesn't have yet.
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

    virtual const GameList& Games() const = 0;  // in the order in which they were added
    Ref<GameDetailDto> GetGameById(const Text& gameId) const;
    GameList GetGamesForGameMode(GameMode mode, bool onlyActive) const;
    Ref<GameDetailDto> GetActiveGameWithPlayer(int userId) const;
    bool HasAnyActivePvPGame() const;  // whether the player is on turn in a running match
    // Returns false if the player has resigned after very few turns.
    static bool ShouldShowMatchSummary(const GameDetailDto& game);

    virtual void Refresh() = 0;
    // Fetches the game's record. Without a connection, the callback gets a failure. In modes that can be
    // played offline, this contains the listed record.
    virtual void GetGameFromServer(
        const Text& gameId, GameAnswer callback = nullptr, bool fromGameUpdate = false) = 0;
    virtual void ClearGamesByGameMode(GameMode mode) = 0;

    // ---- New games. They are in the list when the callback is called. ----

    virtual void CreateGame(Ref<LexaroGameCreateRequest> request, GameAnswer callback) = 0;
    virtual void GetOrCreateGame(const Endpoint<LexaroGameCreateRequest, GetOrCreateGameResponse>& endpoint,
        Ref<LexaroGameCreateRequest> request, GameAnswer callback) = 0;
    virtual void FindGame(TypedRequest<GameDetailDto> request, GameAnswer callback) = 0;

    // ---- Moves. They are saved to disk at once, so that neither a crash nor the network can lose them. ----

    // `localGame` already contains the moves. The callback is called when the server has accepted or refused
    // all moves in the game.
    virtual void PlayTurn(
        Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn, GameAnswer callback = nullptr) = 0;
    // Saves moves that will be sent with the next turn.
    virtual void StoreTurn(Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn) = 0;
    // Whether the player has made moves that the server's record doesn't contain yet.
    virtual bool HasPendingAction(const Text& gameId) const = 0;
    virtual bool HasProcessingAction(const Text& gameId) const = 0;  // whether such moves are being sent
    virtual bool HasAnyPendingAction() const = 0;
    virtual void TryPostPendingGameActions(const Text& gameId) = 0;

    // For games in real time, in which late moves are useless. The moves aren't saved, and are sent only
    // once. If that fails, the board returns to the server's record.
    virtual void PlayTurnNow(
        Ref<GameDetailDto> game, Ref<ProcessEventsRequest> turn, GameAnswer callback) = 0;

    // ---- Other requests ----

    virtual void NudgeGame(const Text& gameId) = 0;
    virtual void OnGameResultsShown(const Text& gameId, GameAnswer callback = nullptr) = 0;
    virtual void ProcessRefunds(Answer<Ref<RefundDTO>> callback) = 0;  // null if there was no refund
};

}
