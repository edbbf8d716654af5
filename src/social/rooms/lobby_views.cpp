// The lobby of the game rooms, where the player finds rooms and opens them, and the cards of the rooms.
#include "engine/parts.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_interfaces.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/delayed_callback.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/clock.h"
#include "social/rooms/game_rooms_service.h"
#include "social/rooms/register.h"

namespace Lexaro {

namespace {

using enum GameRoomsFooterTab;

// Shows one of three things: the player's own rooms, the results of a search, or the recommended
// rooms. The selected tab and the search text decide which, and ShowRooms refills all the lists
// from the model whenever either of them or the model changes. Typing filters at once what is
// already loaded, while the search on the server waits for a pause.
class GameRoomsFooterLobbyVM final : public ViewModel<GameRoomsLobby> {
public:
    void OnGameRoomInfoClicked(const Ref<GameRoomModel>& room) {
        if (std::ranges::count(Model()->UserRooms, room)) {
            return Service<GameRoomsService>()->OpenGameRoom(room->Id, "LOBBY_GAME_ROOMS");
        }
        Model()->OpenGameRoomDetails(room, SectionOf(room));
    }

private:
    static constexpr float SUBMIT_SEARCH_DELAY = 1;  // seconds
    enum class Emptiness : int32_t {
        NONE = 0,
        LOADING = 1,
        NO_RESULTS = 2,
        NO_ROOMS_YET = 3,
        NO_MORE_ROOMS = 4
    };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _featuredRooms, _moreRooms, _searchedRooms, _myRooms, _hasFeaturedRoom,
            _hasMoreRooms, _emptiness, _selectedTab, _gameLanguage, _searchText, _myRoomCount,
            _roomsScrollPosition, _findGameRoom, _showMyRooms, _submitSearch, _onSelectLanguageButtonPressed);
        ViewModel::Fields(binder);
    }

    // ShowRooms never fills the search results and the featured room together, so at most one of
    // these checks can match. A room found in neither counts as one of the further rooms.
    const SectionRoomDetails& SectionOf(const Ref<GameRoomModel>& room) const {
        if (_searchedRooms.Contains(room)) return SearchSectionRoomDetails;
        if (_featuredRooms.Contains(room)) return FeaturedSectionRoomDetails;
        return MoreRoomsSectionRoomDetails;
    }

    // The lobby is fetched anew each time because a restart of the client replaces it. Without
    // one, nothing is bound and the tournaments aren't marked as seen.
    void OnEnabled() override {
        auto lobby = Service<GameRoomsService>()->Lobby();
        if (!lobby) return;
        Bind(lobby);
        lobby->OnShown();
        Service<GameRoomsService>()->MarkTournamentsSeen();
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _searchTextChanges = _searchText.AddListener([this](const Text&) { OnSearchTextChange(); });
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (_selectedTab.Value() != Model()->SelectedTab) {
            _selectedTab.Set(Model()->SelectedTab);
            _roomsScrollPosition.Set(0, /*forceSet=*/true);
            // Setting _lastSearchText first keeps OnSearchTextChange from starting a search.
            _lastSearchText = "";
            _searchText.Set(_lastSearchText);
        }
        // The comparison has to come before the new language is stored. Storing it before the
        // search also means that an update raised during the search wouldn't find a new language
        // again. ShowRooms comes last, so that it sees whether a search is running.
        const bool isNewLanguage = _gameLanguage.Value() != Model()->GameLanguage;
        _gameLanguage.Set(Model()->GameLanguage);
        if (isNewLanguage) SubmitSearch();
        ShowRooms();
    }

    void ShowRooms() {
        auto& lobby = *Model();
        _myRoomCount.Set(int(lobby.UserRooms.size()));
        const Text& text = _searchText;
        const bool isMine = _selectedTab.Value() == MY_ROOMS;
        const bool isSearch = !isMine && !text.Empty();
        const GameRoomsLobby::Rooms noRooms;
        // This is a copy, so the iterators taken from it below stay valid even if the model's list
        // changes.
        const GameRoomsLobby::Rooms recommended = isMine || isSearch ? noRooms : lobby.RecommendedRooms;
        // The first recommended room is featured.
        const auto secondRoom = recommended.begin() + (recommended.empty() ? 0 : 1);
        _myRooms.Update(isMine ? lobby.FilterRooms(text, lobby.UserRooms) : noRooms, false);
        _myRooms.Sort();  // the player's role in a room may have changed, or the room's name
        // While a new search is pending, SearchResult can still belong to the previous text.
        // Filtering it by the present text leaves only the rooms that still match.
        _searchedRooms.Update(isSearch ? lobby.FilterRooms(text, lobby.SearchResult) : noRooms, false);
        // Of three recommended rooms, the first goes here and the other two into _moreRooms. If
        // there are none, both ranges are empty.
        _featuredRooms.Update({recommended.begin(), secondRoom}, false);
        _moreRooms.Update({secondRoom, recommended.end()}, false);
        _hasFeaturedRoom.Set(_featuredRooms.Any());
        _hasMoreRooms.Set(_moreRooms.Any());

        using enum Emptiness;
        // _moreRooms needs no check, since it has rooms only if there is a featured one.
        if (_myRooms.Any() || _searchedRooms.Any() || _featuredRooms.Any()) return _emptiness.Set(NONE);
        bool isLoading = !isMine && lobby.IsLoading();
        // The wait before a search counts as loading too. Otherwise the screen would report no
        // results before the server had been asked.
        if (isSearch) isLoading = _pendingSearch || lobby.IsSearching();
        if (isLoading) {
            _emptiness.Set(LOADING);
        } else if (!text.Empty()) {
            _emptiness.Set(NO_RESULTS);
        } else {
            _emptiness.Set(isMine ? NO_ROOMS_YET : NO_MORE_ROOMS);
        }
    }

    void OnSearchTextChange() {
        if (_lastSearchText == _searchText.Value()) return;
        _lastSearchText = _searchText.Value();
        // Each change of the text replaces the running timer. With changes at 0 and 0.4 seconds,
        // the search starts at 1.4 seconds. The timer must be set before ShowRooms, which reads it
        // to choose between LOADING and NO_RESULTS.
        _pendingSearch = TickerTimeout(SUBMIT_SEARCH_DELAY, [this] { SubmitSearch(); });
        ShowRooms();
    }
    void SubmitSearch() {
        _pendingSearch.Dispose();
        // The player's own rooms are only filtered locally. A timer left over from before a change
        // of tab does no harm either, because the text has been cleared by then and no search is
        // sent.
        if (_selectedTab.Value() == NEW_ROOMS && !_searchText.Value().Empty()) {
            Model()->SearchRooms(_searchText);
        }
    }

    Text _lastSearchText = "";
    TickerTimeout _pendingSearch;
    Connection _searchTextChanges;

    // Only the player's own rooms are sorted here. The server decides the order of the others.
    ObservableList<Ref<GameRoomModel>> _featuredRooms{true}, _moreRooms{true}, _searchedRooms{true}, _myRooms;
    Observable<bool> _hasFeaturedRoom, _hasMoreRooms;
    Observable<Emptiness> _emptiness;
    Observable<GameRoomsFooterTab> _selectedTab;
    Observable<GameLocale> _gameLanguage;
    Observable<Text> _searchText{""};
    Observable<int> _myRoomCount;
    Observable<float> _roomsScrollPosition;
    Observable<Action<>> _findGameRoom{[this] { Model()->SelectTab(NEW_ROOMS); }};
    Observable<Action<>> _showMyRooms{[this] { Model()->SelectTab(MY_ROOMS); }};
    Observable<Action<>> _submitSearch{{this, &GameRoomsFooterLobbyVM::SubmitSearch}};
    Observable<Action<>> _onSelectLanguageButtonPressed{[this] { Model()->OpenLanguagePopup(); }};
};

class GameRoomFactsVM : public ViewModel<GameRoomModel> {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _description, _image, _membersCount, _onlineMembersCount, _locale);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& room = *Model();
        _name.Set(room.Name);
        _description.Set(room.Description);
        _membersCount.Set(room.MembersCount);
        _onlineMembersCount.Set(room.OnlineMembersCount);
        _locale.Set(room.Locale);
        // The present image object is kept while its URL is the same, so the frequent updates of
        // other facts, such as the number of members online, don't replace it.
        if (room.ImageUrl.Empty() || (_image.Value() && _image.Value()->OriginalUrl == room.ImageUrl)) return;
        auto image = Make<CompressedImageDto>();
        image->OriginalUrl = room.ImageUrl;
        _image.Set(image);
    }

private:
    Observable<Text> _name, _description;
    Observable<Ref<CompressedImageDto>> _image;
    Observable<int> _membersCount, _onlineMembersCount;
    Observable<GameLocale> _locale;
};

// The card of one room. It must sit below a GameRoomsFooterLobbyVM in the node tree, because it
// passes clicks and the news that the end of the list is visible to that screen without checking
// that it exists.
class GameRoomInfoVM final : public GameRoomFactsVM, public IPaginableOnLastItem {
public:
    // The remark on a room's card. The numbers from 1 to 6 are those of GameRoomReasonToJoin.
    enum class Remark : int32_t {
        NONE = 0,
        BUDDIES = 1,
        TOURNAMENTS = 2,
        CHATTY = 3,
        SAME_TIME_ZONE = 4,
        TOP_MEMBERS = 5,
        TIP = 6,
        LEADER = 10,
        ADMIN = 11,
        PLAYER_TURNS = 12,
    };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _remark, _playerTurnCount, _showLocale, _hasNewMessages,
            _openedTournamentsCount, _buddies, _onClick);
        GameRoomFactsVM::Fields(binder);
    }
    void OnModelUpdate() override {
        GameRoomFactsVM::OnModelUpdate();
        auto& room = *Model();
        node->name = "Room-" + room.Id;
        _playerTurnCount.Set(room.PlayerTurnCount);
        _showLocale.Set(room.ShowLocale);
        _hasNewMessages.Set(room.HasNewMessages);
        _openedTournamentsCount.Set(
            room.OpenStandardTournamentsCount + int(room.OpenSpecialTournamentsIds.size()));
        ShowBuddies();
        // The first match wins: a reason to join, then the player's role, then waiting turns. A
        // leader with 2 waiting turns therefore gets LEADER, while _playerTurnCount still holds 2.
        if (room.ReasonToJoin) {
            _remark.Set(Remark(*room.ReasonToJoin));
        } else if (room.SelfRole() == GameRoomMemberRole::LEADER) {
            _remark.Set(Remark::LEADER);
        } else if (room.SelfRole() == GameRoomMemberRole::ADMIN) {
            _remark.Set(Remark::ADMIN);
        } else {
            _remark.Set(room.PlayerTurnCount > 0 ? Remark::PLAYER_TURNS : Remark::NONE);
        }
    }
    // Shows some of the player's friends in the room. If there are more, the others follow after a while.
    void ShowBuddies() {
        const auto& buddyIds = Model()->Buddies;
        std::vector<Ref<LexaroPlayerModel>> buddies;
        // Of five friends, the first round shows those at 0, 1 and 2, the next 3, 4 and 0, then 1,
        // 2 and 3. Taking the smaller number keeps a friend from appearing twice, and with no
        // friends the loop doesn't run, so nothing is divided by zero.
        for (size_t i = 0; i < std::min(buddyIds.size(), MaxFaces); ++i) {
            buddies.push_back(
                Service<ILexaroPlayerService>()->GetPlayer(buddyIds[(_firstBuddy + i) % buddyIds.size()]));
        }
        _buddies.Update(buddies, false);
        // Each round starts the timer for the next one. Up to three friends all fit, so they stay
        // without a timer.
        if (buddyIds.size() > MaxFaces) _nextBuddies.Start(BuddiesSeconds);
    }
    GameRoomsFooterLobbyVM& Lobby() const { return *node->GetInParents<GameRoomsFooterLobbyVM>(); }
    void OnEnterViewportAsLastItem() override { Lobby().Model()->LastItemReached(Model()); }

    static constexpr size_t MaxFaces = 3;
    static constexpr double BuddiesSeconds = 4;

    size_t _firstBuddy = 0;
    DelayedCallback _nextBuddies{[this] {
        _firstBuddy += MaxFaces;
        // The card may have lost its model by the time the timer fires, and ShowBuddies reads the
        // model without a check.
        if (Model()) ShowBuddies();
    }};
    Observable<Remark> _remark;
    Observable<bool> _showLocale, _hasNewMessages;
    Observable<int> _playerTurnCount, _openedTournamentsCount;
    ObservableList<Ref<LexaroPlayerModel>> _buddies{true};
    Observable<Action<>> _onClick{[this] { Lobby().OnGameRoomInfoClicked(Model()); }};
};
ENUM_NAMES(GameRoomInfoVM::Remark, NONE, BUDDIES, TOURNAMENTS, CHATTY, SAME_TIME_ZONE, TOP_MEMBERS, TIP,
    LEADER, ADMIN, PLAYER_TURNS)

}

void RegisterRoomsLobbyViews() {
    REGISTER_PARTS(GameRoomsFooterLobbyVM, GameRoomFactsVM, GameRoomInfoVM);
}

}
