/*
 * Turns the ways of starting a match into requests for a new game and sends them so that equal
 * requests which overlap share one answer. The Play methods differ in the fields they fill in. All
 * but the gauntlet then pass through LaunchLexaroGame, which reduces the answer to a game or null,
 * and all end in RequestGame, where the pending request collects callbacks until the answer comes.
 * The search for a running practice game stands apart and creates nothing.
 */
#include "app/lobby/join_game_service.h"

#include "framework/assets/api/localization_service.h"
#include "framework/shell/api/errors_service.h"
#include "metagame/api/bot_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/coach.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "social/api/social_card_model.h"

namespace Lexaro {

// The type is LEXARO unless the caller replaces it afterwards. Modes that name no opponent pass 0.
static Ref<LexaroGameCreateRequest> NewRequest(
    GameMode mode, StartContext context, GameLocale locale, int opponentUserId, Text funnel) {
    auto request = Make<LexaroGameCreateRequest>();
    request->GameType = GameType::LEXARO;
    request->GameMode = mode;
    request->StartContext = context;
    request->Locale = locale;
    request->SetOpponentUserId(opponentUserId);
    request->GameCreationFunnel = std::move(funnel);
    return request;
}

void JoinGameService::PlaySocial(
    const SocialCardModel& model, OnRequest onGameRequest, OnCreate onGameCreate, GameLocale locale) {
    LogInfo().WithDimension("DifficultyKey", model.DifficultyKey).Message("PlaySocial");
    auto request = NewRequest(model.GameMode, model.Context, locale, model.UserId, model.GameCreationFunnel);
    // Replaces the type that NewRequest has set, since the card carries its own.
    request->GameType = model.GameType;
    request->ExpressKey = model.ExpressKey;
    request->DifficultyKey = model.DifficultyKey;
    LaunchLexaroGame(request, std::move(onGameRequest), std::move(onGameCreate));
}

// The caller builds the whole request and must have set its GameMode, because RequestGame
// dereferences it.
void JoinGameService::PlayMultiplayer(const Ref<LexaroGameCreateRequest>& request, OnCreate onGameCreate) {
    LaunchLexaroGame(request, nullptr, std::move(onGameCreate));
}

void JoinGameService::PlayGameRoomMatchmaking(const Text& gameRoomId, GameMode mode, GameLocale locale,
    int opponentUserId, const Text& gameCreationFunnel, OnRequest onGameRequest, OnCreate onGameCreate) {
    LogInfo()
        .WithDimension("GameRoom Id", gameRoomId)
        .WithDimension("Opponent User Id", opponentUserId)
        .WithDimension("GameCreationFunnel", gameCreationFunnel)
        .Message("PlayGameRoomMatchmaking");
    auto request = NewRequest(mode, StartContext::GameRoom, locale, opponentUserId, gameCreationFunnel);
    request->Metadata.Add("GameRoomId", gameRoomId);
    LaunchLexaroGame(request, std::move(onGameRequest), std::move(onGameCreate));
}

void JoinGameService::PlayGauntlet(
    const Text& treeClimbId, Ref<LineItemAdjustmentDto> expectedCost, OnAnswer answered, GameLocale locale) {
    auto request =
        NewRequest(GameMode::GAUNTLET, StartContext::Gauntlet, locale, /*opponentUserId=*/0, /*funnel=*/"");
    request->TreeClimbKey = treeClimbId;
    request->ExpectedEntryCost = std::move(expectedCost);
    // Cleared before the request goes out, so that the game which the answer brings isn't cleared
    // with the old ones.
    _games->ClearGamesByGameMode(GameMode::GAUNTLET);
    // Bypasses LaunchLexaroGame, so the caller gets the whole answer with its error, not just a
    // game or null.
    RequestGame(request, std::move(answered));
}

void JoinGameService::PlayAdventure(const Text& treeClimbId, OnRequest onGameRequest, OnCreate onGameCreate,
    const Text& ftueFunnel, GameLocale locale) {
    auto request =
        NewRequest(GameMode::ADVENTURE, StartContext::Adventure, locale, /*opponentUserId=*/0, ftueFunnel);
    request->TreeClimbKey = treeClimbId;
    _games->ClearGamesByGameMode(GameMode::ADVENTURE);
    LaunchLexaroGame(request, std::move(onGameRequest), std::move(onGameCreate));
}

void JoinGameService::PlayEducation(int opponentUserId, const Text& coachingLevel, GameLocale locale,
    const Text& gameCreationFunnel, OnCreate onGameCreate) {
    auto request =
        NewRequest(GameMode::EDUCATION, StartContext::Education, locale, opponentUserId, gameCreationFunnel);
    request->Metadata.Add(CoachingLevelKey, coachingLevel);
    // This comes from the localization service, not from `locale`, so the coach's language can
    // differ from the game's.
    request->Metadata.Add(CoachLanguageKey, ToIsoString(Service<ILocalizationService>()->Locale()));
    _games->ClearGamesByGameMode(GameMode::EDUCATION);
    LaunchLexaroGame(request, nullptr, std::move(onGameCreate));
}

// A request for a new game, and all callbacks that wait for the answer.
struct JoinGameService::PendingRequest {
    // Null once the answer has come, so that a later request can't join an entry that is finished.
    Ref<LexaroGameCreateRequest> request;
    std::vector<OnAnswer> callbacks;
};

// If the player repeats a request that a slow server hasn't answered yet, both wait for the same game.
// Otherwise the server would create a second one.
void JoinGameService::RequestGame(const Ref<LexaroGameCreateRequest>& request, OnAnswer answered) {
    // Only the latest request can be joined. After A and then B, a repeated A is sent again, while
    // the first A still gets its own answer.
    if (_pendingRequest && Equal(_pendingRequest->request, request)) {
        return _pendingRequest->callbacks.push_back(std::move(answered));
    }
    auto pending = Make<PendingRequest>();
    // A copy, so that the comparison still holds if the caller changes its request later.
    pending->request = DeepCopy(request);
    pending->callbacks.push_back(std::move(answered));
    _pendingRequest = pending;
    _games->CreateGame(request, [mode = *request->GameMode, pending](Ref<ResponseOf<GameDetailDto>> answer) {
        // Must precede the callbacks: one that asks for the same game again, say after a failure,
        // then starts a new request.
        pending->request = nullptr;
        // The list is emptied before the loop, so a callback can't alter it while it is being
        // walked. If two equal requests overlap, both callbacks get the one answer, and a failure
        // is raised once. A null answer reaches them too, but raises nothing.
        for (auto& callback : std::exchange(pending->callbacks, {})) callback(answer);
        // The error is raised last, because a callback may close all popups, and so the error's own.
        if (answer && !answer->IsSuccess) {
            DomainEvents::Raise(ErrorDomainEvent(answer->Error, nullptr, EnumName(mode)));
        }
    });
}

void JoinGameService::LaunchLexaroGame(
    const Ref<LexaroGameCreateRequest>& request, OnRequest onGameRequest, OnCreate onGameCreate) {
    RequestGame(
        request, [onGameCreate = std::move(onGameCreate)](const Ref<ResponseOf<GameDetailDto>>& answer) {
            // A missing answer and a failed one both become null, so the receiver can't tell them
            // apart.
            onGameCreate(answer && answer->IsSuccess ? answer->Data : nullptr);
        });
    // Doesn't wait for the answer, and also runs when the request has merely joined a pending one.
    if (onGameRequest) onGameRequest();
}

// Calls `callback` exactly once, before returning: with -1 if no bot is found, otherwise with the
// bot's id and the first game that fits, or an empty game id if none does.
void JoinGameService::GetPracticeBotGameId(
    Function<void(int, const Text&, const Ref<GameDetailDto>&)> callback) {
    auto bot = Service<IBotService>()->GetSingleBotByIdentity(BotIdentity::PRACTICE, true);
    if (!bot) {
        DomainEvents::Raise(ErrorDomainEvent(
            LexaroErrors::HarbixGame::MissingAvailableBotsList, nullptr, "Get list of practice bots"));
        return callback(-1, "", nullptr);
    }
    for (auto game : _games->Games()) {
        bool hasPracticeBot = std::ranges::any_of(game->Players,
            [](auto& player) { return Service<IBotService>()->IsPracticeBot(player->UserId); });
        // A game without an id is passed over, because an empty id tells the caller that nothing
        // was found.
        if (hasPracticeBot && !game->IsMultiplayer() && !game->IsGameOver() && !game->GameId.Empty()) {
            return callback(bot->UserId, game->GameId, game);
        }
    }
    callback(bot->UserId, "", nullptr);
}

}
