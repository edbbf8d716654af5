// Asks the server to create games. The caller then takes the player to the new game.
#pragma once
#include "framework/mvvm/base_service.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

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
    // Called as soon as the request is on its way. May be empty.
    using OnRequest = Function<void()>;
    // Answers null if the server has created no game. An ErrorDomainEvent then tells the player why.
    using OnCreate = Answer<Ref<GameDetailDto>>;
    // For callers that need to know why it failed.
    using OnAnswer = Answer<Ref<ResponseOf<GameDetailDto>>>;

    // Calls back at once. If there is no practice bot, `botUserId` is -1, and an ErrorDomainEvent is raised.
    // `gameId` is empty and `game` is null if no game against the bot is running.
    virtual void GetPracticeBotGameId(
        Function<void(int botUserId, const Text& gameId, const Ref<GameDetailDto>& game)> callback) = 0;

    virtual void PlaySocial(
        const SocialCardModel& model, OnRequest onGameRequest, OnCreate onGameCreate, GameLocale locale) = 0;
    virtual void PlayMultiplayer(const Ref<LexaroGameCreateRequest>& request, OnCreate onGameCreate) = 0;
    virtual void PlayGameRoomMatchmaking(const Text& gameRoomId, GameMode mode, GameLocale locale,
        int opponentUserId, const Text& gameCreationFunnel, OnRequest onGameRequest,
        OnCreate onGameCreate) = 0;

    // These modes have one game at a time. Older games are removed from the player's list.
    virtual void PlayGauntlet(const Text& treeClimbId, Ref<LineItemAdjustmentDto> expectedCost,
        OnAnswer answered, GameLocale locale) = 0;
    virtual void PlayAdventure(const Text& treeClimbId, OnRequest onGameRequest, OnCreate onGameCreate,
        const Text& ftueFunnel, GameLocale locale) = 0;
    virtual void PlayEducation(int opponentUserId, const Text& coachingLevel, GameLocale locale,
        const Text& gameCreationFunnel, OnCreate onGameCreate) = 0;
};

}
