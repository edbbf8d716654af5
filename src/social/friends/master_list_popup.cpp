/*
 * Fills a popup with a paged, sortable list of friends, and with boards and event promos. Sorting,
 * scrolling to the bottom and a cleared friends cache lead to RequestFriends, whose answer reaches
 * OnFriendsRetrieve unless a newer request has been made. Index 0 stands for a new list, and a
 * higher index adds to the one shown. The type of the config tells whether the lobby has opened
 * the popup, which decides about analytics and about what happens to an empty list.
 */
#include "social/friends/master_list_popup.h"

#include "app/games/start/user_search_popup.h"
#include "app/lobby/api/home_lobby_service.h"
#include "framework/shell/api/popups_service.h"
#include "modes/api/express_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_health_service.h"
#include "social/api/records/settings.h"
#include "social/api/triggers.h"
#include "social/friends/friends_page_service.h"
#include "social/invites/invite_popups.h"
#include "social/leaderboards/circle_boards.h"

namespace Lexaro {

using MasterList = MasterListPopupContent;
using namespace HomeLobbyAnalyticsStrings;

// Sort types without a case of their own, such as ALPHABETICALLY, end in the alphabetical order.
static FriendSortOrder OrderOf(SortType sort) {
    switch (sort) {
        case SortType::RECENTACTIVITY: return FriendSortOrder::ACTIVE_FIRST;
        case SortType::AVGWORDSCORE: return FriendSortOrder::AVG_WORD_SCORE;
        case SortType::FAVORITES: return FriendSortOrder::FAVORITES;
        default: return FriendSortOrder::ALPHABETICALLY;
    }
}

MasterList::HomeLobbyFriendsScreenConfig::HomeLobbyFriendsScreenConfig() {
    UpdateAnalyticsData(Make<::Harbix::PopupContentAnalyticsModel>(ScreenNames::FriendsList,
        ScreenNames::FriendsList, UIScreenType::Screen, ScreenCategories::Friends, ScreenSubCategories::Lobby,
        FlowNames::FriendsList));
}

void MasterList::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _homeLobbyPlayerList, _headerContainers, _currentSortType, _isLoading, _hasFriends,
        _isEmpty, _boards, _hasBoards, _search, _openInviteFriendsPopup, _sortAlphabeticallyClick,
        _sortRecentActivityClick, _sortAvgWordScoreClick, _sortLexaroFavoritesClick);
    PopupContent::Fields(binder);
}

void MasterList::ProcessConfig() {
    PopupContent::ProcessConfig();
    Service<FriendsPageService>()->ConsumeTotalNewFriends();
    Service<CircleBoardsService> circle;
    _boards.Set(circle->Boards());
    _hasBoards.Set(bool(_boards.Value()));
    circle->MarkSeen();
    // Promos join the header in the order in which they finish loading, and one that fails to load
    // is left out. The callback holds the promo itself, but the popup only weakly, so closing it
    // early does no harm.
    for (auto& promo : Service<IDynamicEventPromoService>()->GetEventPromos(
             Triggers::HomeLobby2FriendsScreenHeaderContainer)) {
        promo->Load([self = Weak(this), promo](bool loaded) {
            if (self && loaded) self->_headerContainers.Add(promo);
        });
    }
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& e) {
        if (!e.IsReachable()) Cancel();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<OnListBottomReachedEvent>([this](auto&) {
        // While a page is loading, the count hasn't grown yet and would give the same index twice.
        // With 40 of 65 friends shown, the next request starts at index 40; with 65 shown, none is
        // sent.
        if (!_isLoading && _homeLobbyPlayerList.Count() < _totalFriends) {
            RequestFriends(_homeLobbyPlayerList.Count());
        }
    });
    // Reloads at least as many friends as are shown now.
    _connections += DomainEvents::RegisterDomainEventHandler<SocialPlayerCacheClearedEvent>(
        [this](auto&) { RequestFriends(0, _homeLobbyPlayerList.Count()); });
    RequestFriends(0);
}

void MasterList::TrackInLobby(void (IHomeLobbyAnalyticsModule::*report)()) {
    if (popupConfig.Is<HomeLobbyFriendsScreenConfig>()) {
        (Service<IHomeLobbyService>()->AnalyticsModule().*report)();
    }
}

void MasterList::OnAnalyticsReadyToTrack() {
    PopupContent::OnAnalyticsReadyToTrack();
    TrackInLobby(&IHomeLobbyAnalyticsModule::TrackFriendsListShown);
}

void MasterList::OnClose() {
    PopupContent::OnClose();
    TrackInLobby(&IHomeLobbyAnalyticsModule::TrackFriendsListClose);
}

void MasterList::OpenSearch() {
    auto search = Make<UserSearchPopupContent::Config>();
    search->FromFriends = popupConfig.Is<HomeLobbyFriendsScreenConfig>();
    Cancel();
    Service<IPopupsService>()->OpenPopup(search);
}

void MasterList::OpenInvitePopup() {
    TrackInLobby(&IHomeLobbyAnalyticsModule::TrackFriendsListClickInviteFriends);
    Service<IPopupsService>()->OpenPopup(Make<InvitePopupConfig>(InviteSource::FriendsModule));
}

void MasterList::Sort(SortType sort) {
    TrackInLobby(&IHomeLobbyAnalyticsModule::TrackFriendsListOrderBy);
    // Must be set before RequestFriends, which reads the order from it.
    _currentSortType.Set(sort);
    RequestFriends(0);
}

void MasterList::RequestFriends(int initialIndex, int minCount) {
    const auto order = OrderOf(_currentSortType);
    // If the setting is 50 and 120 friends are shown, a reload asks for 120, so the list doesn't
    // shrink under the player.
    FriendsQuery query(order, std::max(Settings::MasterListMaxFriendsAtTime(), minCount), AllFriends,
        FriendTraits::REMOVE_DUPLICATES, ExpirationCacheType::LONG_EXPIRATION);
    query.Request->Skip = initialIndex;
    query.Request->SortOptions = order == FriendSortOrder::AVG_WORD_SCORE
        ? FriendSortOptions::NONE
        : FriendSortOptions::NO_DEVALUATE_CURRENT_OPPONENTS;
    _isLoading.Set(true);
    // The players' online status changes quickly, so a new list never comes from the cache.
    if (initialIndex == 0) Service<ISocialPlayerService>()->SetDirty(query);
    // Numbers the requests. If the player picks another order while request 3 is loading, request
    // 4 starts, and answer 3 no longer matches the count.
    ++_requestCount;
    Service<ISocialPlayerService>()->Get(query,
        [self = Weak(this), initialIndex, request = _requestCount](
            const ISocialPlayerService::Friends& page) {
            // A cancelled answer can be dropped without ending the loading state: after
            // cancelling, the friends service raises SocialPlayerCacheClearedEvent, and the
            // handler in ProcessConfig sends a new request.
            if (self && self->_requestCount == request && !self->IsBeingClosed() && !WasCancelled(page)) {
                self->OnFriendsRetrieve(page, initialIndex);
            }
        });
}

void MasterList::OnFriendsRetrieve(const ISocialPlayerService::Friends& page, int initialIndex) {
    _isLoading.Set(false);
    // If a later page fails, the rows stay and no popup appears. Since _isLoading is off again,
    // the next scroll to the bottom asks for the same page.
    if (!page.IsSuccess()) {
        if (initialIndex == 0) ShowFriendsFailedPopup();
        return;
    }
    _totalFriends = page.Data.Total;
    // The old rows stay until the new list has arrived, and a failed reload keeps them.
    if (initialIndex == 0) _homeLobbyPlayerList.Clear();
    for (auto& user : page.Data.Items) {
        auto offer = Make<SearchPlayerDataModel>(
            *user, StartContext::FriendsPageModule, Service<ILexaroExpressService>()->DefaultGameMode());
        offer->SortType = _currentSortType;
        _homeLobbyPlayerList.Add(
            Make<HomeLobbyFriendInvitePvpGameCardModel>(offer, FlowNames::FriendsListInteraction));
    }
    _hasFriends.Set(_homeLobbyPlayerList.Any());
    _isEmpty.Set(!_hasFriends);
    if (_isEmpty && !popupConfig.Is<HomeLobbyFriendsScreenConfig>()) Cancel();
}

}
