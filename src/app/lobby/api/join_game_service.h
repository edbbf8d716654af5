// Has the server make new games. Who asked goes there himself.
#pragma once
#include "framework/mvvm/base_service.h"
#include "rules/board/api/enums/game_locale.h"

namespace Kindrel {
struct LineItemAdjustmentDto;
template <class T>
struct ResponseOf;
}

namespace Lexaro {

struct GameDetailDto;
struct LexaroGameCreateRequest;
struct SocialCardModel;

class IJoinGameService : public virtual IBaseService {
public:
    using OnRequest = Function<void()>;           // it is on its way; may be empty
    // null when it failed, which an ErrorDomainEvent then tells the player
    using OnCreate = Answer<Ref<GameDetailDto>>;
    using OnAnswer = Answer<Ref<ResponseOf<GameDetailDto>>>;  // for who wants to know why it failed

    // At once: the practice bot (−1 without one) and the game that is running against it ("" and null without one).
    virtual void GetPracticeBotGameId(
        Function<void(int botUserId, const Text& gameId, const Ref<GameDetailDto>& game)> callback) = 0;

    virtual void PlaySocial(
        const SocialCardModel& model, OnRequest onGameRequest, OnCreate onGameCreate, GameLocale locale) = 0;
    virtual void PlayMultiplayer(const Ref<LexaroGameCreateRequest>& request, OnCreate onGameCreate) = 0;
    virtual void PlayGameRoomMatchmaking(const Text& gameRoomId, GameMode mode, GameLocale locale,
        int opponentUserId, const Text& gameCreationFunnel, OnRequest onGameRequest,
        OnCreate onGameCreate) = 0;

    // Each of these has one game at a time: older ones leave the list.
    virtual void PlayGauntlet(const Text& treeClimbId, Ref<LineItemAdjustmentDto> expectedCost,
        OnAnswer answered, GameLocale locale) = 0;
    virtual void PlayAdventure(const Text& treeClimbId, OnRequest onGameRequest, OnCreate onGameCreate,
        const Text& ftueFunnel, GameLocale locale) = 0;
    virtual void PlayEducation(int opponentUserId, const Text& coachingLevel, GameLocale locale,
        const Text& gameCreationFunnel, OnCreate onGameCreate) = 0;
};

}
