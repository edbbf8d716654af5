// All of the player's friends, page after page, in the order that he chooses.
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
    struct Config : PopupConfig {  // from the friends page, to which it goes back when it is empty
        Config() : PopupConfig("HomeLobbyFriendsList", "lobby/home2/prefabs.ab") {}
    };
    struct HomeLobbyFriendsScreenConfig : Config {
        HomeLobbyFriendsScreenConfig();
    };

    void ProcessConfig() override;
    void OnAnalyticsReadyToTrack() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    void Track(void (IHomeLobbyAnalyticsModule::*report)()) const;
    void Search();
    void Invite();
    void Sort(SortType sort);
    void RequestFriends(int initialIndex, int least = 0);
    void OnFriendsRetrieve(const ISocialPlayerService::Friends& page, int initialIndex);

    int _totalFriends = 0;
    int _requests = 0;  // only the answer to the last counts
    Connections _connections;

    ObservableList<Ref<HomeLobbyBaseGameCardModel>> _homeLobbyPlayerList;
    ObservableList<Ref<DynamicEventPromoModel>> _headerContainers;
    Observable<SortType> _currentSortType{SortType::ALPHABETICALLY};
    Observable<bool> _isLoading, _hasFriends, _isEmpty, _hasBoards;
    Observable<Ref<WeeklyBoardsModel>> _boards;  // the top of the week
    Observable<Action<>> _search{{this, &MasterListPopupContent::Search}},
        _openInviteFriendsPopup{{this, &MasterListPopupContent::Invite}};
    Observable<Action<>> _sortAlphabeticallyClick{[this] { Sort(SortType::ALPHABETICALLY); }};
    Observable<Action<>> _sortRecentActivityClick{[this] { Sort(SortType::RECENTACTIVITY); }};
    Observable<Action<>> _sortAvgWordScoreClick{[this] { Sort(SortType::AVGWORDSCORE); }};
    Observable<Action<>> _sortLexaroFavoritesClick{[this] { Sort(SortType::FAVORITES); }};
};

}
