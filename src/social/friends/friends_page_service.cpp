/*
 * Decides which sections the friends page has and which query fills each of them, and watches for
 * friends who are new or have returned. Signing in and resuming the app both start a check, which
 * asks the server who has come since a date kept in the player's prefs. A positive total is
 * stored, raised as an event and shown as a toast. It then holds back further checks until
 * ConsumeTotalNewFriends sets it to zero.
 */
#include "social/friends/friends_page_service.h"

#include "app/lobby/api/home_lobby_service.h"
#include "app/popups/api/toasts.h"
#include "app/startup/api/auth_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_config.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/user_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/records/friends_config.h"
#include "social/api/records/settings.h"

namespace Lexaro {

// The friends test writes this key by its literal name, so both must change together.
static Text LastCheckKey() {
    return PlayerKey("LastDateForCheckNewAndReturnedFriends");
}

RECORD(GameModuleConfiguration, GameModuleType = 1, IsActive = 2, Order = 3, Cap = 4);
RECORD(FriendsModuleClientConfig, GameModules = 1, SocialItemFacebookOrder = 2,
    SocialItemAddressbookOrder = 3, SocialItemRewardedInviteOrder = 4);

Ref<FriendsModuleClientConfig> FriendsModuleClientConfig::Default() {
    auto config = Make<FriendsModuleClientConfig>();
    for (auto& type : EnumNamesOf(GameModuleType{}).Members()) {
        auto& section = *config->GameModules.emplace_back(Make<GameModuleConfiguration>());
        section.GameModuleType = GameModuleType(type.value);
        section.IsActive = true;
        // Orders start at 1: NEW_AND_RECENTLY_RETURNED (0) gets 1, and EDUCATION (11) gets 12.
        section.Order = int(type.value) + 1;
        section.Cap = 10;
    }
    config->SocialItemFacebookOrder = 1;
    config->SocialItemAddressbookOrder = 2;
    config->SocialItemRewardedInviteOrder = 3;
    return config;
}

namespace {

const Setting<Ref<FriendsModuleClientConfig>> SectionsSetting{
    "friends-module-client-config-multiplayer", FriendsModuleClientConfig::Default};

bool IsGameStreamlined() {
    return Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
}

}

void FriendsPageService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<AuthenticationCompleteEvent>([this](auto&) {
        ReadSettings();
        FetchNewAndReturnedFriendsTotalNumber();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        // The event is raised for pausing and for resuming. Only resuming leads to a check.
        if (!e.IsPaused) FetchNewAndReturnedFriendsTotalNumber();
    });
}

void FriendsPageService::ReadSettings() {
    // The mode is looked up only here, so a change of mode reaches the value at the next sign-in.
    // Until the first one, DefaultOnlineHours applies.
    auto& rules = IsGameStreamlined() ? Settings::FriendsRulesOfStreamline : Settings::FriendsRules;
    _recentlyOnlineMaxAgeHours = rules()->RecentlyOnlineMaxAgeHours;
}

// ---- The page ----

Ref<PopupConfig> FriendsPageService::PageConfig() const {
    auto config = Make<PopupConfig>("FriendsPagePopup", "popups/friendspage.ab");
    config->UpdateAnalyticsData(Make<PopupContentAnalyticsModel>(
        "play_with_friends", "play_with_friends", UIScreenType::Screen, "friends", "", ""));
    return config;
}

Ref<FriendsModuleClientConfig> FriendsPageService::SectionsConfig() const {
    return SectionsSetting();
}

std::optional<FriendsQuery> FriendsPageService::SectionQuery(GameModuleType section, int limit) const {
    auto makeQuery = [&](FriendSortOrder order, FriendTraits trait) {
        return FriendsQuery(order, limit, AllFriends, FriendTraits::REMOVE_DUPLICATES | trait,
            ExpirationCacheType::SHORT_EXPIRATION);
    };
    switch (section) {
        case GameModuleType::ONLINE_NOW:
            return makeQuery(FriendSortOrder::ALPHABETICALLY, FriendTraits::ONLINE);
        case GameModuleType::ACTIVE:
            return makeQuery(FriendSortOrder::ACTIVE_FIRST, FriendTraits::ACTIVE_FRIENDS_ONLY);
        case GameModuleType::NEW_AND_RECENTLY_RETURNED: {
            auto query =
                makeQuery(FriendSortOrder::NEW_RECENT_FRIENDS, FriendTraits::NEW_AND_RETURNED_FRIENDS);
            // This date comes from the latest check, so the section lists the friends whom that
            // check counted.
            query.Request->FromDateTime = _lastDateNewFriendsRequest;
            return query;
        }
        case GameModuleType::RECOMMENDED: {
            auto query = RecommendedOpponentsQuery(limit);
            if (!IsGameStreamlined() && !Service<IHomeLobbyService>()->IsEnabled()) {
                // The filter is added to those that the query already has, and only if both
                // streamline mode and the home lobby are off.
                query.Request->Filter = query.Request->Filter | FriendFilters::MATCH_OF_THEDAY;
            }
            return query;
        }
        default: return std::nullopt;
    }
}

// ---- New and returned friends ----

int FriendsPageService::ConsumeTotalNewFriends() {
    // The number is copied first, because the next call overwrites it.
    const int newFriends = _totalNewFriends;
    SetNewFriendsCount(0);
    return newFriends;
}

void FriendsPageService::SetNewFriendsCount(int count) {
    // The count is stored before the event is raised, so a handler that reads it sees the new
    // value. Handlers also get the 0 of a reset.
    _totalNewFriends = count;
    FetchNewAndReturnedFriendsEvent::Raise(count);
}

void FriendsPageService::FetchNewAndReturnedFriendsTotalNumber() {
    if (_totalNewFriends > 0) return;  // the player hasn't seen these yet
    const DateTime now = Clock::Instance()->ServerTime();
    // A missing date reads as the latest possible one, so the branch for future dates handles it,
    // too.
    _lastDateNewFriendsRequest = PlayerPrefsProxy::GetDateTime(LastCheckKey(), DateTime::Max());
    // On a new device, there is no date yet. A date in the future was saved while the clock was ahead. In
    // both cases, only friends who come from now on count as new.
    if (_lastDateNewFriendsRequest > now) {
        _lastDateNewFriendsRequest = now;
        PlayerPrefsProxy::PutDateTime(LastCheckKey(), now);
    }
    const int pauseMinutes = Settings::SocialPlayerServiceShortExpirationCacheTimeMinutes();
    // With a pause of 5 minutes and a last check at 12:00, a check at 12:04 ends here and one at
    // 12:05 goes on.
    if (_lastDateNewFriendsRequest.AddMinutes(pauseMinutes) > now) return;

    // Only the total of the answer is used, so the limit is 0 and the order doesn't matter. The
    // dereference relies on SectionQuery having a query for this section.
    auto query = *SectionQuery(GameModuleType::NEW_AND_RECENTLY_RETURNED, 0);
    query.Request->Order = FriendSortOrder::DEFAULT;
    Service<ISocialPlayerService> social;
    social->SetDirty(query);  // the cached answer is for an earlier date
    // The answer can come after the service is gone, hence the weak reference. The captured time
    // is that of the request, so friends who come while it is under way fall into the next check.
    social->Get(query, [self = Weak(this), now](const ISocialPlayerService::Friends& answer) {
        if (!self) return;
        // The check starts again from the top, with a new time and a new look at the count and the
        // pause.
        if (WasCancelled(answer)) return self->FetchNewAndReturnedFriendsTotalNumber();
        if (!answer.IsSuccess()) return;  // the next check will find these friends
        // Saved even if nobody is new, so the next check starts from here. The member keeps the
        // older date, which the page's section still needs.
        PlayerPrefsProxy::PutDateTime(LastCheckKey(), now);
        if (answer.Data.Total <= 0) return;
        self->SetNewFriendsCount(answer.Data.Total);
        // The toast reads the stored count, so it must come after SetNewFriendsCount.
        self->ShowToast();
    });
}

void FriendsPageService::ShowToast() {
    auto toast = Make<LexaroToastModel>();
    toast->Title = "TOAST_NEW_FRIENDS_TITLE"_text;
    toast->Message = "TOAST_NEW_FRIENDS_DESC"_text;
    toast->MessageParameters = Concat(_totalNewFriends);
    toast->Priority = ToastPriorities::H2H_NORMAL;
    toast->ToastSelected = [] {
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_FRIENDS_PAGE);
    };
    Service<IToastService>()->QueueToast(toast);
}

}
