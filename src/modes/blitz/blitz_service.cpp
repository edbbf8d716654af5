/*
 * Keeps the player clocks of timed games in step with the server's records, and asks for
 * confirmation before the player leaves a board while their own clock runs. The service holds one
 * controller per game, made on demand or when a games update arrives, and hands out its model to
 * the screens. Each update resets the clocks and a timer that asks the server for the game after
 * the turn has run out. Board events tell the closing controller which game is open, and clear
 * away controllers whose games are gone. The popup handlers mainly report to analytics.
 */
#include "modes/blitz/blitz_service.h"

#include "education/api/onboarding_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/api/board_events.h"
#include "match/core/api/turn_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/triggers.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/limit_parcels.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/care/api/customer_care.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

// ---- One game ----

BlitzGameController::BlitzGameController(
    const GameDetailDto& game, const BlitzTimerDataParcel& blitzData, int selfUserId)
    : Model(Make<BlitzGameModel>(int(game.Players.size()), TimeSpan::FromSeconds(blitzData.TimeLimitSeconds),
          game.GameId, selfUserId)) {
    // The model starts with only the player count, the time limit and the player's own id. This
    // call adds opponents and clocks, if the first turn has begun.
    Update(game);
}

void BlitzGameController::Update(const GameDetailDto& game) {
    auto clocks = GetParcel<BlitzTimerDataParcel>(game.Data);
    if (!clocks) {
        return Log::Error("Error when trying to refresh blitz timers with a game without blitz data");
    }
    // Returning here also leaves the opponents unset, so the model can remain uninitialized for a
    // while. Callers such as TryLeaveBoard check for that before they use a clock.
    if (!clocks->CurrentTurnExpiration) return;  // the game hasn't begun

    // The opponents are filled in once, on the first update that has a running turn, and must be
    // known before the clocks are updated below.
    if (!Model->Initialized()) {
        std::vector<int> opponents;
        for (auto& player : game.Players) {
            if (player->UserId != Model->SelfTimer().UserId) opponents.push_back(player->UserId);
        }
        Model->UpdateOpponentIds(opponents);
    }
    Model->Update(
        game.CurrentPlayerId, *clocks->CurrentTurnExpiration, clocks->UserTimeLeft, game.IsGameOver());
    if (game.IsGameOver()) {
        _expiryTimer.Stop();
    } else {
        // The buffer puts the request a little after the turn's expiration, rather than at the
        // very moment it runs out. Each update with a new expiration moves the timer along.
        _expiryTimer.Start(clocks->CurrentTurnExpiration->AddSeconds(EXPIRE_TIME_BUFFER_SECONDS));
    }
}

// Freezes the clocks at the server's time but keeps the model, for a board that still shows a
// removed game.
void BlitzGameController::Stop() {
    _expiryTimer.Stop();
    for (auto& clock : Model->UserTimers) clock.Timer->Pause(Clock::Instance()->ServerTime());
}

// The timer is set again before the request goes out, so the retries don't depend on an answer.
// They go on until a fresh record reaches Update, which sets the timer to the new expiration or
// stops it when the game is over, or until Stop is called.
void BlitzGameController::OnTimerExpired() {
    // Ask again later: this device's clock may be ahead of the server's, or the request may fail.
    _expiryTimer.Start(RetrySeconds);
    Service<IGameDataService>()->GetGameFromServer(
        Model->GameId, /*callback=*/nullptr, /*fromGameUpdate=*/false);
}

// ---- The two popups ----

namespace {

// The names of a popup in analytics.
struct TrackedPopup {
    const char *screen, *subcategory, *flow;
};
constexpr TrackedPopup LeavingPopup{"timer_wont_pause_popup", "confirmation", "blitz_turn_not_played"};
constexpr TrackedPopup NotificationsPopup{"push_notification_popup", "information", "blitz_active_pn"};

// The id and the name of the screen are the same string. Showing a popup is step 1 of its flow and
// tapping a button is step 2, as the two helpers below pass them.
void Track(const TrackedPopup& popup, std::string_view interaction, const char* object, int order) {
    AnalyticsModule().Publish(UIAnalyticsModel{.ScreenId = popup.screen,
        .ScreenName = popup.screen,
        .ScreenType = UIScreenType::Screen,
        .ScreenCategory = "lexaro_blitz",
        .ScreenSubcategory = popup.subcategory,
        .InteractionType = interaction,
        .InteractionObject = object,
        .PreviousScreenName = "lexaro_blitz_turn",
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = popup.flow,
        .FlowOrder = order});
}
void TrackShown(const TrackedPopup& popup) {
    Track(popup, UIInteractionType::Load, "screen", 1);
}
void TrackTap(const TrackedPopup& popup, const char* button) {
    Track(popup, UIInteractionType::Tap, button, 2);
}

}

// Receives null for a game without clocks, which TryLeaveBoard then lets go at once. Clearing the
// confirmation makes every newly opened board ask again.
void BlitzCloseGameController::OnGameOpened(Ref<BlitzGameModel> game) {
    _currentGameModel = std::move(game);
    _isConfirmed = false;
}

// Returns true if the board may close now. That is so without a timed game, after a confirmation,
// or while the player's own clock is paused or not yet set up. Otherwise the result depends on the
// trigger: if it doesn't fire, the player leaves without being asked.
bool BlitzCloseGameController::TryLeaveBoard() {
    if (!_currentGameModel || _isConfirmed) return true;
    const bool isClockRunning =
        _currentGameModel->Initialized() && !_currentGameModel->SelfTimer().Timer->IsPaused();
    if (!isClockRunning) return true;
    // The trigger opens the popup that asks the player to confirm. Meanwhile the board stays open.
    return !Service<ITriggerService>()->CheckTrigger(
        Triggers::ClickBlitzBoardBack, /*callback=*/nullptr, /*allowDynamic=*/false);
}

void BlitzCloseGameController::OnCloseConfirmationPopupShown() {
    TrackShown(LeavingPopup);
}

void BlitzCloseGameController::OnCloseConfirmationPopupAccepted() {
    // Has to be set before the retry, or the next call of TryLeaveBoard would open the popup again
    // instead of letting the player go.
    _isConfirmed = true;
    _boardLeaveHelper.LaunchRetryLeaveBoard();
    TrackTap(LeavingPopup, "leave_button");
}

// Leaves _isConfirmed false, so the next attempt to leave asks once more.
void BlitzCloseGameController::OnCloseConfirmationPopupCanceled() {
    TrackTap(LeavingPopup, "keep_playing_button");
}

void BlitzEnableNotificationsController::OnEnableNotificationsPopupShown() {
    TrackShown(NotificationsPopup);
    Service<ILexaroOnboardingService>()->AnalyticsController()->TrackDontMissATurnPopup();
}

void BlitzEnableNotificationsController::OnEnableNotificationsPopupAccepted() {
    TrackTap(NotificationsPopup, "ok");
    Service<IPushNotificationService>()->PromptForPushOrOptions();
    Service<ILexaroOnboardingService>()->AnalyticsController()->TrackDontMissATurnPopupAccept();
}

void BlitzEnableNotificationsController::OnEnableNotificationsPopupCanceled() {
    TrackTap(NotificationsPopup, "close");
    Service<ILexaroOnboardingService>()->AnalyticsController()->TrackDontMissATurnPopupClose();
}

// ---- All games ----

void BlitzService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](auto& updated) {
        for (auto& game : updated.GameDtos) {
            if (!ModeRules::HasPlayerClocks(game->GameMode)) continue;
            // A known game needs an explicit Update, since GetOrCreateGame would return its
            // controller unchanged. A new one is updated by its constructor.
            if (auto knownGame = _blitzGames.Get(game->GameId)) {
                knownGame->Update(*game);
            } else {
                GetOrCreateGame(*game);
            }
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>([this](auto& removed) {
        const auto openGame = Service<ILexaroTurnService>()->GameDetailDto();
        // The controller can go at once unless its game is the one on the board.
        if (!openGame || openGame->GameId != removed.GameId) {
            _blitzGames.Remove(removed.GameId);
        } else if (auto shownGame = _blitzGames.Get(removed.GameId)) {
            // The board still shows the clocks of this game. OnBoardState removes it when the board closes.
            shownGame->Stop();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>(
        [this](auto& change) { OnBoardState(change); });
}

void BlitzService::OnBoardState(const LexaroBoardStateEvent& change) {
    if (change.IsUnloading()) {
        CloseGameController.OnGameClosed();
        // Drops every controller whose game the data service no longer has, including one that was
        // only stopped because its board was open.
        for (auto& id : _blitzGames.Keys()) {
            if (!Service<IGameDataService>()->GetGameById(id)) _blitzGames.Remove(id);
        }
    }
    // From here on the turn service must have a game, as its id is read without a check. The
    // lookup doesn't create a controller, so a game without clocks gives null and can be left
    // freely.
    if (!change.IsLoadingFinished()) return;
    auto game = _blitzGames.Get(Service<ILexaroTurnService>()->GameDetailDto()->GameId);
    CloseGameController.OnGameOpened(game ? game->Model : nullptr);
}

bool BlitzService::IsEnabled() const {
    return Service<IGameRoomsService>()->IsConfigEnabled() || OffersQuickMatch();
}

bool BlitzService::OffersQuickMatch() {
    return Settings::BlitzQuickMatchEnabled();
}

// Can create the controller as a side effect. The result is null if the game is unknown or has no
// clocks, so callers must check it.
Ref<BlitzGameModel> BlitzService::GetClocks(const Text& gameId) {
    auto game = GetOrCreateGame(gameId);
    return game ? game->Model : nullptr;
}

std::vector<Ref<BlitzGameModel>> BlitzService::GamesWithRunningClock() {
    // One reading of the time serves both the filter and the sort, so a clock can't change its
    // place between comparisons.
    const DateTime now = Clock::Instance()->ServerTime();
    auto timeLeft = [now](auto& game) { return game->SelfTimer().Timer->CalculateTimeLeft(now); };
    std::vector<Ref<BlitzGameModel>> games;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (!ModeRules::HasPlayerClocks(game->GameMode) || game->IsGameOver()) continue;
        // Only games where it is the player's turn count.
        if (game->CurrentPlayerId != OwnUserId()) continue;
        const auto controller = GetOrCreateGame(*game);
        if (!controller || controller->Model->SelfTimer().Timer->IsPaused()) continue;
        const TimeSpan left = timeLeft(controller->Model);
        // Both ends are excluded: 23 hours left is listed, while a full day or an expired clock is
        // not.
        if (left > TimeSpan() && left < TimeSpan::FromDays(1)) games.push_back(controller->Model);
    }
    // The least time left comes first.
    std::ranges::sort(games, {}, timeLeft);
    return games;
}

// Looks at the clocks of all players, and at the limit rather than the time left: a running clock
// with a limit of one hour counts, but one of two hours with five minutes left doesn't. Games
// without a controller are not considered.
bool BlitzService::IsFastClockRunning() const {
    return std::ranges::any_of(_blitzGames, [](auto& entry) {
        return std::ranges::any_of(entry.second->Model->UserTimers, [](auto& clock) {
            return !clock.Timer->IsPaused() && clock.Timer->TimeLimit <= TimeSpan::FromHours(1);
        });
    });
}

Ref<BlitzGameController> BlitzService::GetOrCreateGame(const Text& gameId) {
    // Controllers come first, so a removed game that is still on the board keeps its clocks even
    // if the data service has dropped it.
    if (auto knownGame = _blitzGames.Get(gameId)) return knownGame;
    if (auto game = Service<IGameDataService>()->GetGameById(gameId)) return GetOrCreateGame(*game);
    Log().WithDimension("game_id", gameId).Error("Couldn't find blitz game for the id");
    return nullptr;
}

// Makes at most one controller per stored game, so that every screen shares the same model. A
// wrong mode or missing clock data is logged and gives null. Nothing is stored in that case, and a
// later call with complete data can still succeed.
Ref<BlitzGameController> BlitzService::GetOrCreateGame(const GameDetailDto& game) {
    if (auto knownGame = _blitzGames.Get(game.GameId)) return knownGame;
    if (!ModeRules::HasPlayerClocks(game.GameMode)) {
        Log()
            .WithDimension("game_id", game.GameId)
            .WithDimension("game_mode", EnumName(game.GameMode))
            .Error("Expected blitz game mode when creating a BlitzGameController");
    } else if (auto clocks = GetParcel<BlitzTimerDataParcel>(game.Data)) {
        auto created = Make<BlitzGameController>(game, *clocks, OwnUserId());
        _blitzGames[game.GameId] = created;
        return created;
    } else {
        Log()
            .WithDimension("game_id", game.GameId)
            .Error("Error when trying to create a BlitzGameController without BlitzTimerDataParcel");
    }
    return nullptr;
}

}
