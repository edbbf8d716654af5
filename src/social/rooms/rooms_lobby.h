// The lobby's lists of game rooms: the player's own, those that the server recommends, and the search result.
#pragma once
#include "social/api/game_rooms_service.h"
#include "social/rooms/room_requests.h"

namespace Lexaro {

class GameRoomController;
struct GameRoomsResponse;

enum class GameRoomsFooterTab : int32_t { NEW_ROOMS = 0, MY_ROOMS = 1 };
ENUM_NAMES(GameRoomsFooterTab, NEW_ROOMS, MY_ROOMS)

class GameRoomsLobby : public ModelBase, public Tracked {
public:
    using Rooms = std::vector<Ref<GameRoomModel>>;

    Rooms UserRooms;
    Rooms RecommendedRooms;  // the first one is featured
    Rooms SearchResult;
    GameLocale GameLanguage{};  // the language of the recommended rooms and the search result
    GameRoomsFooterTab SelectedTab{};

    bool IsLoading() const { return _recommended.isAwaited; }
    bool IsSearching() const { return _search.isAwaited; }
    static Rooms FilterRooms(const Text& text, Rooms rooms);

    // Called when game rooms have become available. Shows the player's rooms from the disk until the server
    // has answered.
    void LoadGameRoomLists();
    // Uses the language in the profile: the one that the player has chosen for game rooms, or the one in
    // which the player plays. Called when the profile has changed.
    void UpdateLanguage();
    void SyncGameRoomLists();
    // Loads the player's own rooms again, but not the recommended ones, because the player may have scrolled
    // far down in them.
    void OnShown();
    void SearchRooms(const Text& query);
    void LastItemReached(const Ref<GameRoomModel>& room);
    void SelectTab(GameRoomsFooterTab tab);
    void OpenLanguagePopup();
    void OpenGameRoomDetails(const Ref<GameRoomModel>& room, const SectionRoomDetails& section);

    // Called when the player has become a member of a room, and when the player isn't one any more.
    void OnJoined(GameRoomController& room);
    void OnLeft(GameRoomController& room);

private:
    // A list that is loaded page by page.
    struct Paging {
        const char* filter;  // names the list in requests
        Rooms GameRoomsLobby::* rooms;
        int nextIndex = 0;  // where the next page begins
        int requestCount = 0;  // how many requests were sent; only the answer to the latest one is used
        bool isAwaited = false, isAtEnd = false;
    };

    void RequestPage(Paging& list, bool fromStart);
    void ApplyPage(Paging& list, const GameRoomsResponse& page, bool fromStart);
    void OnUserRoomsChanged();
    void CheckFtue();

    Paging _user{"user", &GameRoomsLobby::UserRooms};
    Paging _recommended{"recommend", &GameRoomsLobby::RecommendedRooms};
    Paging _search{"q", &GameRoomsLobby::SearchResult};
    Text _currentSearch;
};

}
