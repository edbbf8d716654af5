/*
 * Manages the lobby's three lists of rooms: the player's own, the search results and the
 * recommended ones. Each has a paging state, and RequestPage and ApplyPage serve all three, with
 * special steps for the player's own rooms. Joining and leaving change the lists locally at once
 * and then reload from the server. Once a first page has been applied or a tab selected, CheckFtue
 * looks for a tutorial that fits what is shown.
 */
#include "social/rooms/rooms_lobby.h"

#include "app/games/start/game_language_popup.h"
#include "base/unicode.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "platform/services/disk_based_cache.h"
#include "rules/board/character_mappings.h"
#include "social/api/records/game_room_routes.h"
#include "social/api/records/game_rooms.h"
#include "social/rooms/game_rooms_service.h"
#include "social/rooms/room_popup.h"

namespace Lexaro {

using enum GameRoomsFooterTab;

static CacheKey UserRoomsKey() {
    return {"game-rooms-user-cache", 1};
}

GameRoomsLobby::Rooms GameRoomsLobby::FilterRooms(const Text& text, Rooms rooms) {
    // Both sides are lowercased, so "chess" finds "Chess Fans", in the name or in the description.
    // An empty text matches every room. `rooms` is a copy, so the caller's list stays whole.
    const auto part = ToLower(text);
    auto has = [&](const Text& whole) { return ToLower(whole).find(part) != std::string::npos; };
    std::erase_if(rooms, [&](auto& room) { return !has(room->Name) && !has(room->Description); });
    return rooms;
}

// ---- Lists ----

void GameRoomsLobby::LoadGameRoomLists() {
    UpdateLanguage();
    // The stored page fills the list until the server answers. The change that shows it is raised
    // by RequestPage below, whose answer then replaces these rooms.
    if (auto cachedPage = Service<DiskBasedCache>()->Get<Ref<GameRoomsResponse>>(UserRoomsKey())) {
        ApplyPage(_user, *cachedPage, true);
    }
    RequestPage(_user, true);
}

void GameRoomsLobby::UpdateLanguage() {
    const GameLocale ownLanguage = Service<ILexaroProfileService>()->Self()->GameRoomsLanguage;
    if (GameLanguage == ownLanguage) return;
    // Must be set before the request below, since RequestPage reads it for the locale.
    GameLanguage = ownLanguage;
    if (_recommended.requestCount == 0) return;  // the list hasn't been needed yet
    // Emptied at once, so that rooms in the former language aren't offered while the new ones
    // load.
    RecommendedRooms.clear();
    RequestPage(_recommended, true);
}

void GameRoomsLobby::SyncGameRoomLists() {
    RequestPage(_user, true);
    RequestPage(_recommended, true);
}

void GameRoomsLobby::OnShown() {
    RequestPage(_user, true);
    // A filled list is left alone, because a reload from the start would drop the further pages
    // already loaded.
    if (RecommendedRooms.empty()) RequestPage(_recommended, true);
}

void GameRoomsLobby::SearchRooms(const Text& query) {
    // Stored because later pages of the results need the same query. The old results stay until
    // the new answer is applied.
    _currentSearch = query;
    RequestPage(_search, true);
}

void GameRoomsLobby::LastItemReached(const Ref<GameRoomModel>& room) {
    // A room can be in several lists, and each of them may load its next page. This only checks
    // that the room is in the list; that it is the last one is up to the caller. Skipping an
    // awaited list keeps the same page from being requested twice.
    for (Paging* list : {&_user, &_search, &_recommended}) {
        if (!list->isAwaited && !list->isAtEnd && std::ranges::count(this->*list->rooms, room)) {
            RequestPage(*list, false);
        }
    }
}

void GameRoomsLobby::RequestPage(Paging& list, bool fromStart) {
    auto request = Api::ListRooms().With("filter", list.filter);
    if (&list == &_search) request.AddParameter("q", _currentSearch);
    // The player's own rooms are requested without a locale, so they can be in different
    // languages.
    if (&list != &_user) request.AddParameter("locale", ToIsoString(GameLanguage).Or(""));
    request.AddParameter("from", Concat(fromStart ? 0 : list.nextIndex));
    list.isAwaited = true;
    // Numbers the requests of this list, so that only the newest answer counts. If the search for
    // "ca" is request 1 and "cat" is request 2, a late answer to 1 finds a count of 2 and is
    // dropped, and the list remains awaited for 2.
    ++list.requestCount;
    const int requestNumber = list.requestCount;
    RequestRoomData(this, std::move(request), [=, this, &list](const Ref<GameRoomsResponse>& page, auto) {
        if (list.requestCount != requestNumber) return;
        // Also reset after a failure, which leaves the rooms and `nextIndex` as they were, so the
        // same page can be requested again.
        list.isAwaited = false;
        // Only the first page is stored, because LoadGameRoomLists applies it as a start from
        // zero.
        if (page && fromStart && &list == &_user) Service<DiskBasedCache>()->Set(UserRoomsKey(), page);
        if (page) ApplyPage(list, *page, fromStart);
        RaiseChange();
    });
    if (fromStart) RaiseChange();
}

void GameRoomsLobby::ApplyPage(Paging& list, const GameRoomsResponse& page, bool fromStart) {
    auto& rooms = this->*list.rooms;
    // Has to be read before the clearing; otherwise each reload would look like the first rooms
    // arriving and would move the player to MY_ROOMS.
    const bool wasEmpty = rooms.empty();
    if (fromStart) rooms.clear();
    // A page from 20 with a count of 20 makes the next request start at 40. The index follows the
    // server's numbers and not the size of the list, which can be smaller because duplicates are
    // skipped.
    list.nextIndex = page.From + page.Count;
    // Only an empty page marks the end, so one more request follows the last page that has rooms.
    list.isAtEnd = page.GameRooms.empty();
    for (auto& dto : page.GameRooms) {
        auto room = Service<GameRoomsService>()->GetOrCreateController(*dto);
        if (!std::ranges::count(rooms, room->Model)) rooms.push_back(room->Model);
        if (&list == &_user) room->SetSubscribed(true);
    }
    if (&list == &_user) {
        // A tutorial may be explaining the other tab.
        const bool mayChangeTab = !Service<ITriggerService>()->FtueRunning();
        if (wasEmpty && !rooms.empty() && mayChangeTab) SelectedTab = MY_ROOMS;
        OnUserRoomsChanged();
    }
    if (fromStart) CheckFtue();
}

void GameRoomsLobby::OnUserRoomsChanged() {
    // The languages are shown on all rooms or on none: two English rooms and a French one show it
    // on all three. With an empty list, the first element is never accessed.
    const bool haveDifferentLanguages =
        std::ranges::any_of(UserRooms, [this](auto& room) { return room->Locale != UserRooms[0]->Locale; });
    for (auto& room : UserRooms) {
        room->ShowLocale = haveDifferentLanguages;
        room->ReasonToJoin.reset();
        room->RaiseChange();
    }
    Service<GameRoomsService>()->UpdatePipCount();
}

// ---- Actions of the player ----

void GameRoomsLobby::OnJoined(GameRoomController& room) {
    std::erase(RecommendedRooms, room.Model);
    // Read before the room is added, since the chat is marked as read only for a room that is new
    // to the list.
    const bool wasMember = std::ranges::count(UserRooms, room.Model) > 0;
    if (!wasMember) UserRooms.push_back(room.Model);
    room.SetSubscribed(true);
    if (!wasMember) room.MarkChatAsRead();
    SelectedTab = MY_ROOMS;
    OnUserRoomsChanged();
    RequestPage(_user, true);
}

void GameRoomsLobby::OnLeft(GameRoomController& room) {
    std::erase(UserRooms, room.Model);
    // OnUserRoomsChanged goes through `UserRooms` only and no longer reaches this room, so its
    // flag is reset here.
    room.Model->ShowLocale = false;
    room.SetSubscribed(false);
    // Depends on the room having been erased above: after leaving the last one, the player lands
    // on NEW_ROOMS.
    SelectedTab = UserRooms.empty() ? NEW_ROOMS : MY_ROOMS;
    OnUserRoomsChanged();
    SyncGameRoomLists();
}

void GameRoomsLobby::SelectTab(GameRoomsFooterTab tab) {
    if (SelectedTab != tab) {
        SelectedTab = tab;
        RaiseChange();
    }
    // Runs even if the tab was already selected, because a tutorial may have become possible
    // since.
    CheckFtue();
}

void GameRoomsLobby::OpenLanguagePopup() {
    auto config = Make<LanguageSelectorPopupContent::Config>();
    config->AvailableLocales = {BaseLanguagePopup::GameLocales.begin(), BaseLanguagePopup::GameLocales.end()};
    config->PrimaryLocale = GameLanguage;
    // The popup may outlive the lobby, hence the weak reference. The choice only goes to the
    // profile; `GameLanguage` changes in UpdateLanguage, which also reloads the recommended rooms.
    config->OnAcceptHandler = [self = Weak(this)](GameLocale chosen) {
        if (self && chosen != self->GameLanguage) {
            Service<ILexaroProfileService>()->SetGameRoomsLanguage(chosen);
        }
    };
    Service<IPopupsService>()->OpenPopup(config);
}

void GameRoomsLobby::OpenGameRoomDetails(const Ref<GameRoomModel>& room, const SectionRoomDetails& section) {
    Service<GameRoomsService> rooms;
    // During a tutorial, the player joins without being asked.
    if (Service<ITriggerService>()->FtueRunning()) return rooms->Join(room->Id, section.RegistrationContext);
    const auto previousPlace = Service<INavigationService>()->Previous();
    // The tap is reported as made in the lobby, before the popup opens. Null replaces the default
    // previous category, and the previous name is empty if there was no earlier place.
    RoomScreen lobby{.Id = "LOBBY_GAME_ROOMS",
        .Name = "LOBBY_GAME_ROOMS",
        .Subcategory = "lobby",
        .PreviousName = previousPlace ? Concat(EnumName(previousPlace->View)) : "",
        .PreviousCategory = nullptr};
    lobby.Track(section.FlowName, /*order=*/1, section.InteractionObject);
    Service<IPopupsService>()->OpenPopup(
        Make<JoinRoomConfig>(rooms->GetOrCreateController(room->Id), section));
}

void GameRoomsLobby::CheckFtue() {
    Service<IPopupsService> popups;
    // Tutorials start only while the lobby is visible. It is a scene or a popup.
    if (Service<IGameRoomsService>()->IsInFooter()) {
        // In the footer the lobby is a scene, so any open popup would cover it.
        if (popups->IsPopupOpen()) return;
        if (Service<INavigationService>()->Current()->View != NavigationViews::LOBBY_GAME_ROOMS) return;
    } else if (popups->CurrentPopupName() != "GameRoomsPopupContent") {
        return;
    }
    auto hasRole = [this](GameRoomMemberRole role) {
        return std::ranges::any_of(UserRooms, [=](auto& room) { return room->SelfRole() == role; });
    };
    using enum FtueSequences;
    // Several triggers can apply at once, with the roles first: someone who leads one room and is
    // a plain member of another gets the leader trigger and then the one for joined rooms.
    std::vector<Text> triggers;
    if (SelectedTab == MY_ROOMS) {
        if (hasRole(GameRoomMemberRole::LEADER)) {
            triggers.push_back(EnumName(GAMEROOMS_GROUPSLOBBY_LEADERS));
        }
        if (hasRole(GameRoomMemberRole::ADMIN)) {
            triggers.push_back(EnumName(GAMEROOMS_GROUPSLOBBY_ADMINS));
        }
        if (!UserRooms.empty()) triggers.push_back(EnumName(GAMEROOMS_GROUPSLOBBY_JOINROOM));
    } else if (!RecommendedRooms.empty()) {
        triggers.push_back(EnumName(GAMEROOMS_GROUPSLOBBY_ONBOARDING));
    }
    if (!triggers.empty()) Service<ITriggerService>()->CheckTriggers(triggers);
}

}
