// The lists of rooms: the player's own, those that the server recommends, and what a search has found.
#pragma once
#include "social/api/game_rooms_service.h"
#include "social/rooms/room_requests.h"

namespace Lexaro {

class GameRoomController;
struct GameRoomsResponse;

enum class GameRoomsFooterTab : int32_t { NEW_ROOMS = 0, MY_ROOMS = 1 };

class GameRoomsLobby : public ModelBase, public Tracked {
public:
    using Rooms = std::vector<Ref<GameRoomModel>>;

    Rooms UserRooms, RecommendedRooms, SearchResult;  // of the recommended, the first is featured
    GameLocale GameLanguage{};                        // of the latter two
    GameRoomsFooterTab SelectedTab{};

    bool IsLoading() const { return _recommended.isAwaited; }
    bool IsSearching() const { return _search.isAwaited; }
    static Rooms FilterRooms(const Text& text, Rooms rooms);

    void LoadGameRoomLists();  // at the start: his own, from the disk and then from the server
    void FollowLanguage();  // the profile's: chosen for rooms, or else that in which he plays
    void SyncGameRoomLists();
    void OnShown();  // whoever has paged down in the recommended rooms stays there
    void SearchRooms(const Text& query);
    void LastItemReached(const Ref<GameRoomModel>& room);
    void SelectTab(GameRoomsFooterTab tab);
    void OpenLanguagePopup();
    void OpenGameRoomDetails(const Ref<GameRoomModel>& room, const SectionRoomDetails& section);

    void OnJoined(GameRoomController& room);
    void OnLeft(GameRoomController& room);

private:
    struct Paging {
        const char* filter;
        Rooms GameRoomsLobby::* rooms;
        int next = 0;      // where the next page begins
        int requests = 0;  // only the answer to the last counts
        bool isAwaited = false, isAtEnd = false;
    };

    void Request(Paging& list, bool fromStart);
    void Take(Paging& list, const GameRoomsResponse& page, bool fromStart);
    void OnUserRoomsChanged();
    void CheckFtue();

    Paging _user{"user", &GameRoomsLobby::UserRooms},
        _recommended{"recommend", &GameRoomsLobby::RecommendedRooms};
    Paging _search{"q", &GameRoomsLobby::SearchResult};
    Text _currentSearch;
};

}
