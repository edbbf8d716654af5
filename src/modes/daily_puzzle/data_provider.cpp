/*
 * Finds the day's game, the month's calendar and the puzzle's language, with local copies in front
 * of the server for the game and the calendar. The three calls that look for a game try
 * AnswerFromCache first, and go to the game service only if it fails, with a callback that stores
 * the id for the next lookup. A finished game is kept whole on disk instead. The calendar is
 * cached as two entries that are useful only together, though pieces and claims rewrite the
 * player's entry alone.
 */
#include "modes/daily_puzzle/data_provider.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/display_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/game_day.h"
#include "platform/games/game_queries.h"
#include "platform/services/disk_based_cache.h"
#include "rules/modes/api/records/puzzle_routes.h"
#include "match/core/game_action_event.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

static constexpr const char* GAME_ID_KEY = "dpGameId";
static const CacheKey CompletedGameKey("dpCompleted", 0);
static const CacheKey CalendarKey("DailyPuzzle.Calendar", 0);
static const CacheKey StateKey("DailyPuzzle.Calendar.Player", 0);

// ---- The day ----

using GameAnswer = IGameDataService::GameAnswer;

// If the clock was ahead, a game may belong to a day that hasn't begun yet.
static bool IsOfToday(const GameDetailDto& game) {
    // A puzzle date after today is rejected even if the game hasn't expired: with today on the
    // 11th, a game of the 12th is refused. A game without puzzle data is judged by its expiry
    // alone, and one without an expiry counts as current.
    const auto day = GetParcel<DailyPuzzleDataParcel>(game.Data);
    if (day && day->PuzzleDate > Today()) return false;
    return !game.Expires || IsFutureTime(*game.Expires);
}

// Completed games are no longer in the list of games, so they have a cache entry of their own.
static bool AnswerFromCache(GameAnswer& callback) {
    // The list of games is asked first, and the completed copy is read only if the list has
    // nothing under the saved id.
    auto game = Service<IGameDataService>()->GetGameById(PlayerPrefsProxy::GetString(GAME_ID_KEY));
    if (!game) game = Service<DiskBasedCache>()->Get<Ref<GameDetailDto>>(CompletedGameKey);
    if (!game || game->Players.empty()) return false;
    // The cache keys hold no user id, so a game that another account left on this device has to be
    // turned away here. The check above makes sure that there is a first player to compare.
    if (game->Players.at(0)->UserId != OwnUserId() || !IsOfToday(*game)) return false;
    // The callback runs before this function returns. It is taken by reference and left untouched
    // on failure, so that the caller can still move it into a request.
    callback(Response::Success<GameDetailDto>(game));
    return true;
}

// Returns a callback that also saves the id of the received game, by which it is found the next time.
static GameAnswer WithSavedGameId(GameAnswer callback) {
    return [callback = std::move(callback)](const Ref<ResponseOf<GameDetailDto>>& answer) mutable {
        // The id is stored before the callback runs, so a lookup made from within the callback can
        // already use it. A failure, or a success without data, leaves the previous id in place.
        if (answer->IsSuccess && answer->Data) PlayerPrefsProxy::PutString(GAME_ID_KEY, answer->Data->GameId);
        callback(answer);
    };
}

static Ref<LexaroGameCreateRequest> NewPuzzleRequest(GameLocale locale, DailyPuzzleCreationFunnel funnel) {
    auto request = Make<LexaroGameCreateRequest>();
    request->SetOpponentUserId(-1);
    request->Locale = locale;
    request->GameMode = GameMode::DAILY_PUZZLE;
    request->GameType = GameType::ANAGRAM;
    request->StartContext = StartContext::DailyPuzzle;
    request->GameCreationFunnel = EnumName(funnel);
    return request;
}

void DailyPuzzleDayProvider::FindGame(GameAnswer callback) {
    if (!AnswerFromCache(callback)) _games->FindGame(Api::GetPuzzle(), WithSavedGameId(std::move(callback)));
}

void DailyPuzzleDayProvider::GetOrCreateGame(
    GameLocale locale, DailyPuzzleCreationFunnel funnel, GameAnswer callback) {
    // The locale and the funnel matter only if a request is sent. A cached game is returned as it
    // is, even if it is in another language.
    if (!AnswerFromCache(callback)) {
        _games->GetOrCreateGame(
            Api::GetOrCreatePuzzle, NewPuzzleRequest(locale, funnel), WithSavedGameId(std::move(callback)));
    }
}

void DailyPuzzleDayProvider::CreateGame(
    GameLocale locale, DailyPuzzleCreationFunnel funnel, GameAnswer callback) {
    // While the cached game is valid, no new one is made, in spite of the method's name.
    if (!AnswerFromCache(callback)) {
        _games->CreateGame(NewPuzzleRequest(locale, funnel), WithSavedGameId(std::move(callback)));
    }
}

void DailyPuzzleDayProvider::SendActions(
    HxGameProgressManager& day, const Ref<ActionBase>& applied, GameAnswer callback) {
    auto& game = day.CurrentGame;
    auto rules = GetParcel<DailyPuzzleDataParcel>(game->Data);
    // The order id is the action's position in the list, so the last of three actions gets 2. The
    // action must therefore be in the list before this call.
    applied->OrdId = std::ranges::find(rules->Actions, applied) - rules->Actions.begin();
    rules->Events.clear();
    auto self = Service<ILexaroProfileService>()->Self();
    const bool isLandscape = Service<IDisplayService>()->IsLandscape();
    auto event = GameActionDataEvent::Generate(
        *game, applied, {self->Level, self->HasUploadedPhoto(), self->IsFacebookConnected(), isLandscape});
    // Without an event nothing is published, but the turn is still sent.
    if (event) Service<IDataEventService>()->Publish(*event);
    _games->PlayTurn(game, day.GetProcessRequest(), std::move(callback));
}

void DailyPuzzleDayProvider::DayCompleted(Ref<GameDetailDto> game, GameAnswer callback) {
    _games->TryPostPendingGameActions(game->GameId);
    // Pending actions are posted first, so that the request about the results follows them. The
    // finished game is stored only if the server accepts that request, and after the caller's
    // callback has run. The lambda holds its own reference to the game until then.
    _games->OnGameResultsShown(game->GameId,
        [game, callback = std::move(callback)](const Ref<ResponseOf<GameDetailDto>>& answer) mutable {
            callback(answer);
            if (answer->IsSuccess) Service<DiskBasedCache>()->Set(CompletedGameKey, game);
        });
}

// Both places have to be emptied, because AnswerFromCache falls back from one to the other and
// could still return the old game.
void DailyPuzzleDayProvider::RemoveCache() {
    Service<DiskBasedCache>()->Remove(CompletedGameKey);
    PlayerPrefsProxy::DeleteKey(GAME_ID_KEY);
}

// ---- The calendar ----

bool DailyPuzzleCalendarProvider::LoadCachedCalendar(const Callback& callback) {
    auto cachedCalendar = Service<DiskBasedCache>()->Get<Ref<CalendarResponse>>(CalendarKey);
    auto state = Service<DiskBasedCache>()->Get<Ref<CalendarUserProfile>>(StateKey);
    // Half a calendar is no use, so a missing state counts like a missing calendar. Expired
    // entries are ignored here but stay on disk.
    if (!cachedCalendar || !cachedCalendar->Calendar || !state ||
        !IsFutureTime(cachedCalendar->Calendar->EndDate)) {
        return false;
    }
    callback(*cachedCalendar->Calendar, state, /*fromCache=*/true);
    return true;
}

void DailyPuzzleCalendarProvider::GetCalendarAsync(Callback callback) {
    if (!LoadCachedCalendar(callback)) GetCalendarFromServer(std::move(callback));
}

void DailyPuzzleCalendarProvider::GetCalendarFromServer(Callback callback) {
    // The calendar and the player's state come in two answers.
    struct Answers {
        Ref<CalendarResponse> calendar;
        Ref<CalendarUserProfile> state;
    };
    // Shared by both request callbacks, and kept alive by them until the last one is gone.
    auto answers = std::make_shared<Answers>();
    // Runs after each answer, in whichever order they arrive. If the calendar comes first, the
    // state is still null and nothing happens; the state's answer then completes the pair. If
    // either answer has no data, neither entry is written, so the cache never mixes a new half
    // with an old one.
    auto callIfComplete = [answers, callback] {
        if (!answers->calendar || !answers->calendar->Calendar || !answers->state) return;
        Service<DiskBasedCache>()->Set(CalendarKey, answers->calendar);
        Service<DiskBasedCache>()->Set(StateKey, answers->state);
        callback(*answers->calendar->Calendar, answers->state, /*fromCache=*/false);
    };
    _requests->SendNetworkRequest(Api::GetPuzzleCalendar(), [answers, callIfComplete](const auto& answer) {
        answers->calendar = answer->Data;
        callIfComplete();
    });
    _requests->SendNetworkRequest(Api::GetMyPuzzleCalendar(), [answers, callIfComplete](const auto& answer) {
        answers->state = answer->Data;
        callIfComplete();
    });
}

void DailyPuzzleCalendarProvider::ResetCalendar() {
    Service<DiskBasedCache>()->Remove(CalendarKey);
    Service<DiskBasedCache>()->Remove(StateKey);
}

void DailyPuzzleCalendarProvider::GrantPieces(const Ref<CalendarUserProfile>& state, int pieces) {
    // The object is changed in place, so others who hold it see the new count, and it is stored so
    // that the next cached load has it too. With 7 pieces, a grant of 2 gives 9.
    state->MonthlyPieces += pieces;
    Service<DiskBasedCache>()->Set(StateKey, state);
}

void DailyPuzzleCalendarProvider::ClaimCalendarReward(
    Ref<CalendarUserProfile> state, int index, Answer<Ref<Response>> callback) {
    auto request = Make<DailyPuzzleClaimCalendarRewardRequest>();
    request->Index = index;
    _requests->SendNetworkRequest(Api::ClaimPuzzleReward(request),
        [=, callback = std::move(callback)](const Ref<Response>& answer) mutable {
            if (answer->IsSuccess) {
                // The index is recorded only once the server has agreed, and before the callback,
                // which can thus rely on the updated state. The captured reference keeps the state
                // alive while the request is under way.
                state->ClaimedCalendarRewardIndices.push_back(index);
                Service<DiskBasedCache>()->Set(StateKey, state);
            }
            // Failures are passed on too, with the state unchanged.
            callback(answer);
        });
}

// ---- The language ----

void DailyPuzzleDataProvider::GetDefaultLanguage(Function<void(GameLocale)> onReceived) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetPuzzleLanguage(), [found = std::move(onReceived)](const auto& answer) mutable {
            // Nothing is called if the request fails or no language is stored, so callers need a
            // default of their own.
            if (answer->IsSuccess && answer->Data) found(answer->Data->Language);
        });
}

void DailyPuzzleDataProvider::SetDefaultLanguage(GameLocale language) {
    auto request = Make<DailyPuzzleLanguageRequest>();
    request->Language = language;
    // The answer is ignored, so the caller doesn't learn whether the language was saved.
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::SetPuzzleLanguage(request), [](const Ref<Response>&) {});
}

}
