// The popup in which the player looks for an opponent. It lists friends and recommended players, and finds
// all others by name.
#pragma once
#include "app/games/api/start_match.h"
#include "app/games/cards/game_selection_panel.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/player_model.h"

namespace Lexaro {

void ShowFriendsFailedPopup();  // opens a popup which says that the friends can't be loaded

class UserSearchPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        bool IsClassic;            // only classic games can be started
        bool FromFriends = false;  // the friends page has opened this popup, and comes back after it

        explicit Config(bool isClassic = false)
            : PopupConfig("HomeLobbyUserSearch", "lobby/home2/prefabs.ab"), IsClassic(isClassic) {}
    };

    void ProcessConfig() override;
    void OnClose() override;

private:
    static constexpr float SUBMIT_SEARCH_DELAY = 1;  // seconds
    using Players = std::vector<Ref<LexaroPlayerModel>>;
    using Invitations = ObservableList<Ref<HomeLobbyBaseGameCardModel>>;

    void Fields(ObservableBinder& binder) override;
    void OnTextChange();
    void SubmitSearch();
    void LoadDefaults();
    void ShowWaysToConnect();
    void Search(const Text& query);
    void OnPlayersFound(const Text& query, std::optional<Players>& result, Players players);
    void AddContactListSearchByName(Players& friends, const Text& query) const;

    GameMode OfferedGameMode() const;
    void AddInvitation(Invitations& list, const Ref<LexaroPlayerModel>& player, StartContext context) const;
    void ClearResults();
    void ShowResults();

    int _searchFriendsMaxResult = 0;
    Text _lastSearchKey = "";
    // The results of a search. They have no value until the server has answered.
    std::optional<Players> _foundFriends, _foundPlayers;
    Players _addressBookFriends;
    RoutineHandle _searchDelay;
    Connections _connections;

    Observable<Text> _searchKey;
    Observable<Action<>> _submitSearch{{this, &UserSearchPopupContent::SubmitSearch}};
    Invitations _friendPlayers, _nonFriendPlayers;
    HomeLobbySections _connectWithFriends;
    Observable<bool> _searchStarted, _noPlayersFound, _showNonFriends, _showFriendsHeader, _isDefaultList;
    Observable<bool> _isClassic, _showMatchMeCard;
    Observable<Ref<LexaroPlayerModel>> _randomOpponent;
    Observable<Ref<StartMatchData>> _randomStartMatchData;
};

}
