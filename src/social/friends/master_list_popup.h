// Lists all of the player's friends, in the order that the player chooses. More friends are loaded when the
// player scrolls to the bottom.
#pragma once
#include "app/games/cards/game_selection_panel.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/event_promo_service.h"
#include "social/api/search_player_model.h"
#include "social/api/social_player_service.h"
#include "social/leaderboards/weekly_boards.h"

namespace Lexaro {

class IHomeLobbyAnalyticsModule;

class MasterListPopupContent final : public PopupContent {
public:
    // Opens the list from the friends page. If there are no friends, it closes again.
    struct Config : PopupConfig {
        Config() : PopupConfig("HomeLobbyFriendsList", "lobby/home2/prefabs.ab") {}
    };
    // Opens the list as the friends page of the lobby. It reports to analytics what the player does.
    struct HomeLobbyFriendsScreenConfig : Config {
        HomeLobbyFriendsScreenConfig();
    };

    void ProcessConfig() override;
    void OnAnalyticsReadyToTrack() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    void TrackInLobby(void (IHomeLobbyAnalyticsModule::*report)());  // only if the lobby has opened the list
    void OpenSearch();
    void OpenInvitePopup();
    void Sort(SortType sort);
    // Requests the friends from this index on: as many as the setting says, or `minCount` if that is more.
    void RequestFriends(int initialIndex, int minCount = 0);
    void OnFriendsRetrieve(const ISocialPlayerService::Friends& page, int initialIndex);

    int _totalFriends = 0;
    int _requestCount = 0;  // so far; only the answer to the latest one is used
    Connections _connections;

    ObservableList<Ref<HomeLobbyBaseGameCardModel>> _homeLobbyPlayerList;
    ObservableList<Ref<DynamicEventPromoModel>> _headerContainers;
    Observable<SortType> _currentSortType{SortType::ALPHABETICALLY};
    Observable<bool> _isLoading, _hasFriends, _isEmpty, _hasBoards;
    Observable<Ref<WeeklyBoardsModel>> _boards;  // this week's ranking of friends and opponents
    Observable<Action<>> _search{{this, &MasterListPopupContent::OpenSearch}},
        _openInviteFriendsPopup{{this, &MasterListPopupContent::OpenInvitePopup}};
    Observable<Action<>> _sortAlphabeticallyClick{[this] { Sort(SortType::ALPHABETICALLY); }};
    Observable<Action<>> _sortRecentActivityClick{[this] { Sort(SortType::RECENTACTIVITY); }};
    Observable<Action<>> _sortAvgWordScoreClick{[this] { Sort(SortType::AVGWORDSCORE); }};
    Observable<Action<>> _sortLexaroFavoritesClick{[this] { Sort(SortType::FAVORITES); }};
};

}
