// Asks the server to create games.
#pragma once
#include "app/lobby/api/join_game_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"

namespace Lexaro {

// The Play methods return nothing. Their outcome arrives through the callbacks: OnCreate gets a
// game or null, OnAnswer the whole answer.
class JoinGameService : public BaseService, public IJoinGameService {
public:
    void GetPracticeBotGameId(Function<void(int, const Text&, const Ref<GameDetailDto>&)> callback) override;
    void PlaySocial(const SocialCardModel& model, OnRequest onGameRequest, OnCreate onGameCreate,
        GameLocale locale) override;
    void PlayMultiplayer(const Ref<LexaroGameCreateRequest>& request, OnCreate onGameCreate) override;
    void PlayGameRoomMatchmaking(const Text& gameRoomId, GameMode mode, GameLocale locale, int opponentUserId,
        const Text& gameCreationFunnel, OnRequest onGameRequest, OnCreate onGameCreate) override;
    void PlayGauntlet(const Text& treeClimbId, Ref<LineItemAdjustmentDto> expectedCost, OnAnswer answered,
        GameLocale locale) override;
    void PlayAdventure(const Text& treeClimbId, OnRequest onGameRequest, OnCreate onGameCreate,
        const Text& ftueFunnel, GameLocale locale) override;
    void PlayEducation(int opponentUserId, const Text& coachingLevel, GameLocale locale,
        const Text& gameCreationFunnel, OnCreate onGameCreate) override;

private:
    // Defined beside RequestGame, the one method that uses its members.
    struct PendingRequest;
    void RequestGame(const Ref<LexaroGameCreateRequest>& request, OnAnswer answered);
    // Wraps RequestGame for callers that want just the game. onGameRequest may be null, but
    // onGameCreate is called without a check.
    void LaunchLexaroGame(
        const Ref<LexaroGameCreateRequest>& request, OnRequest onGameRequest, OnCreate onGameCreate);

    // Weak, because the callback handed to CreateGame owns the entry. When that callback is
    // released, even without an answer, this becomes null by itself, and the next request is sent
    // afresh.
    Weak<PendingRequest> _pendingRequest;  // the latest request, until the server answers
    Service<IGameDataService> _games;
};

}
