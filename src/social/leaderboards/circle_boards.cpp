/*
 * Fetches the weekly rankings at regular intervals and puts a badge on the social tab when there
 * is somebody to compare with. Init prepares the model, connects its events and starts the first
 * Refresh, which then repeats itself with a timer. When a new current ranking has been stored, the
 * model raises OnRenewed, and ShowBadgeIfDue decides about the badge. The time of the last badge
 * is kept in the player preferences, and MarkSeen renews it when the rankings are opened.
 */
#include "social/leaderboards/circle_boards.h"

#include "app/lobby/api/lobby_events.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/settings.h"

namespace Lexaro {

// Both showing the badge and opening the rankings write this time, so either one starts the pause
// of a day.
static Text BadgeDateKey() {
    return PlayerKey("Social.Leaderboards.LastDailyPipTimeShown");
}

void CircleBoardsService::Init() {
    if (!Settings::SocialLeaderboardsEnabled()) return;
    _boards = Make<WeeklyBoardsModel>();
    // The user id keeps the rankings of different players on one device apart.
    _boards->CacheName = Concat("Social.Leaderboards-", Service<ILexaroProfileService>()->Self()->UserId);
    _boards->IsOfCircle = true;
    // The scores change all the time. But when the player opens the whole ranking from the friends page, it
    // should show the same places and movements as the short one there.
    _boards->StaleSeconds = 60;
    // Must be set before the first Refresh, which may call it. A failed request passes on null and
    // the error, so that the model can keep its cached ranking.
    _boards->SendRequest = [](const Text& period, WeeklyBoardsModel::Callback onAnswer) {
        auto& route = period == "current" ? Api::GetWeeklyBoards : Api::GetLastWeeklyBoards;
        Service<INetworkRequestService>()->SendNetworkRequest(
            route(), [take = std::move(onAnswer)](const auto& answer) {
                take(answer->IsSuccess ? answer->Data : nullptr, answer->Error);
            });
    };
    // Connected before Refresh below, so the first answer can already show the badge.
    _connections += _boards->OnRenewed.Connect([this] { ShowBadgeIfDue(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { _refreshTimer.Stop(); });
    Service<IHomeLobbyService>()->SetPipCounter(TopLevelRoute::SOCIAL_LOBBY, Weak(this));
    Refresh();
}

void CircleBoardsService::Refresh() {
    // The model sends a request only if its cached rankings are too old, so a tick of the timer
    // may cost nothing.
    _boards->Refresh();
    _refreshTimer.Start(Settings::SocialLeaderboardsTimeToRefresh());
}

void CircleBoardsService::ShowBadgeIfDue() {
    const DateTime now = Clock::Instance()->DeviceTime();
    // Not null here: the model raises OnRenewed right after it has stored a complete current
    // ranking.
    const WeeklyBoards boards = _boards->CachedBoards("current");
    const bool hasPeople = std::ranges::any_of(boards->Main->Items, [](auto& item) {
        if (!item->User) return false;
        auto& user = *item->User;
        return !LexaroPlayerServiceHelper::GetIsSelf(user.UserId) && user.PlayerType != PlayerType::Bot &&
            !Service<IBotService>()->IsComputer(user.UserId);
    });
    if (!hasPeople) return;
    // If the badge has never been shown, the default date is far in the past and the badge is due.
    if (IsFresh(PlayerPrefsProxy::GetDateTime(BadgeDateKey(), {}), TimeSpan::FromDays(1), now)) return;
    // Stored at once, because further renewals on the same day must stop at the check above.
    PlayerPrefsProxy::PutDateTime(BadgeDateKey(), now);
    _hasBadge = true;
    LobbyFooterCounterChangeEvent::Raise(FooterTab::SOCIAL, 1);

    // The badge appears wherever the player is, not on the page with the rankings.
    Service<INavigationService> navigation;
    ScreenInteractionEvent impression;
    impression.InteractionType = "IMPRESSION";
    impression.InteractionCategory = "social";
    impression.ScreenName = EnumName(navigation->CurrentScene());
    impression.PreviousScreenName = EnumName(navigation->PreviousScene());
    impression.EntityName = "social_leaderboard";
    Service<IDataEventService>()->Publish(impression);
}

void CircleBoardsService::MarkSeen() {
    // Written even if no badge is showing, so a player who opens the rankings unprompted isn't
    // told about them for a day.
    PlayerPrefsProxy::PutDateTime(BadgeDateKey(), Clock::Instance()->DeviceTime());
    if (std::exchange(_hasBadge, false)) LobbyFooterCounterChangeEvent::Raise(FooterTab::SOCIAL, 0);
}

}
