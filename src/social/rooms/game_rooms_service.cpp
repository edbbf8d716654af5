/*
 * Holds one controller for each game room id, and connects the rooms with the lobby, the badge,
 * the navigation and the server. Joining and leaving go through ChangeRoom, which shows the
 * errors; after a success the lobby is told first, and the navigation follows. The badge is worked
 * out anew from the room models and a stored list of seen tournaments. Registration comes before
 * Init, which makes the lobby and the feature gate, so a few methods check whether those exist.
 * Joining, leaving and bans need Init to have run.
 */
#include "social/rooms/game_rooms_service.h"

#include "app/games/game_records.h"
#include "app/lobby/api/enums/lobby.h"
#include "app/lobby/api/global_popup_manager.h"
#include "app/lobby/api/lobby_events.h"
#include "app/lobby/api/records/settings.h"
#include "app/popups/api/error_popups.h"
#include "base/json.h"
#include "devtools/api/game_command_service.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_model.h"
#include "metagame/progression/feature_popups.h"
#include "platform/games/api/deep_link_route.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/services/user_service.h"
#include "rules/board/api/lexaro_errors.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/contacts.h"
#include "social/api/records/game_room_routes.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/settings.h"
#include "social/rooms/register.h"
#include "social/rooms/room_popup.h"

namespace Lexaro {

// ---- Requests and reports ----

void OpenRoomErrorPopup(const Ref<Error>& error) {
    Service<IPopupsService> popups;
    // No error record is treated like a lost connection, so callers may pass null.
    if (!error || IsNetworkError(*error)) {
        return popups->OpenPopup(Make<NetworkTimeoutPopupContent::Config>());
    }
    // Code 77 gives the keys "ERROR_CODE_TITLE:77" and "ERROR_CODE:77". Title and message fall
    // back separately, so a code that has only a message appears under the generic title.
    const Text titleKey = Concat("ERROR_CODE_TITLE:", error->ErrorCode);
    const Text messageKey = Concat("ERROR_CODE:", error->ErrorCode);
    auto hasText = [](const Text& key) {
        return bool(Service<ILocalizationService>()->TryGetLocalizedValue(key));
    };
    auto config = Make<ErrorPopupContent::Config>();
    config->localizedTitle = {hasText(titleKey) ? titleKey : "GENERIC_HEADER_ERROR"};
    config->localizedMessage = {hasText(messageKey) ? messageKey : "GENERIC_MESSAGE_ERROR"};
    config->Args = Concat('(', error->ErrorCode, ") ", error->Message);
    popups->OpenPopup(config);
}

void ChangeRoom(Weak<Tracked> sender, TypedRequest<GameRoomResponse> request,
    Function<void(Ref<GameRoomResponse>, bool)> onDone) {
    RequestBehindLoadingScreen(sender, std::move(request),
        [done = std::move(onDone)](const Ref<ResponseOf<GameRoomResponse>>& answer) {
            // If the player is already in the room, a request to join has reached its goal.
            const bool success = answer->IsSuccess || LexaroErrors::GameRooms::UserIsInRoom.Is(answer->Error);
            // The callback runs on failure too, and may get null data even on success. It comes
            // before the error popup, so that a callback which destroys popups can't take this one
            // away.
            done(answer->Data, success);
            if (!success) OpenRoomErrorPopup(answer->Error);
        });
}

void RoomScreen::Track(const Text& flow, int order, const Text& tapped) {
    // One method reports two kinds of event: without `tapped` it is a Load of "screen", and with
    // "invite", for example, a Tap on "invite".
    AnalyticsModule().Publish(UIAnalyticsModel{.ScreenId = Id,
        .ScreenName = Name,
        .ScreenType = UIScreenType::Screen,
        .ScreenCategory = "game_rooms",
        .ScreenSubcategory = Subcategory,
        .InteractionType = tapped.Null() ? UIInteractionType::Load : UIInteractionType::Tap,
        .InteractionObject = tapped.Or("screen"),
        .PreviousScreenName = PreviousName,
        .PreviousScreenCategory = PreviousCategory,
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = flow,
        .FlowOrder = order});
}

// ---- Setup ----

void GameRoomsService::Init() {
    // Made first, because the handlers below use it without a check.
    _lobby = Make<GameRoomsLobby>();
    _featureGate = std::make_unique<FeatureEnabledHelper>(FeatureGate{
        .IsOn = Settings::GameRoomsEnabled, .Name = "game-room", .Lock = FeatureLocks::GAME_ROOMS});
    Service<IHomeLobbyService>()->SetPipCounter(TopLevelRoute::GAMEROOMS, {this, Life()});

    _connections += _featureGate->EnabledStateChanged.Connect([this](bool enabled) {
        if (enabled) _lobby->LoadGameRoomLists();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GameRoomUserBanDomainEvent>(
        [this](auto& ban) { OnUserBanned(ban.GameRoomId); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](auto&) { UpdateTurnCounters(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>(
        [this](auto&) { _lobby->UpdateLanguage(); });
    AddConsoleCommands();
    // Has to follow the connection to EnabledStateChanged above, so that the handler hears of the
    // first state and can load the lists.
    _featureGate->RefreshAndNotify();
    // Counts the games that are already there, which would otherwise wait for the next
    // GamesUpdatedEvent.
    UpdateTurnCounters();
}

void GameRoomsService::AddConsoleCommands() {
    _connections += GameConsole::AddCallback(
        "tournament-show", [this](Text id) { OpenTournament(id); }, "Opens the tournament of that id",
        GameConsole::CaseSensitive::YES);
    _connections += GameConsole::AddCallbackNonOverridable(
        "tournament-open",
        [](GameConsole::Words words) {
            // The answer comes later, so the callback looks the service up again instead of
            // holding on to this object. An empty id means that there is no tournament to open.
            Service<IGameCommandService>()->Post("tournament-open", std::move(words), [](const Text& id) {
                if (!id.Empty()) Service<GameRoomsService>()->OpenTournament(id);
            });
        },
        "[tournament-open 8 roomid] makes a tournament for so many players in that room, and opens it");
    _connections += GameConsole::AddCallback(
        "addressbook-set-connected",
        [](bool connected) {
            DomainEvents::Raise(AddressBookConnectedStatusChangedEvent{
                connected ? ConnectedStatus::Connected : ConnectedStatus::None});
        },
        "Says that the address book is connected, or is not");
}

// Other services may call this before Init.
bool GameRoomsService::IsConfigEnabled() const {
    // Without the gate, the setting is read directly.
    return _featureGate ? _featureGate->IsConfigEnabled() : Settings::GameRoomsEnabled();
}

bool GameRoomsService::IsInFooter() const {
    using enum FeatureAccessPointLocation;
    return Settings::FeatureAccessPoint.Or(HEADER, "GAME_ROOMS") == FOOTER;
}

// ---- The badge on the lobby's tab ----

static Text SeenTournamentsKey() {
    // Despite the word Number, the value is a JSON list of tournament ids.
    return PlayerKey("GameRooms.Badge.SeenTournamentsNumber");
}

static std::vector<Text> LoadSeenTournaments() {
    const Text seen = PlayerPrefsProxy::GetString(SeenTournamentsKey(), "[]");
    try {
        return ParseJson(seen).To<std::vector<Text>>();
    } catch (const Exception& unreadable) {
        // An unreadable list counts as nothing seen. Open tournaments then appear as new until
        // MarkTournamentsSeen overwrites the list.
        Log::Error(unreadable, {{"seen_tournaments", seen}});
        return {};
    }
}

std::set<Text> GameRoomsService::NewTournamentIds() const {
    std::set<Text> ids;
    // A set, so that a tournament listed by two rooms counts once. With A and B open in one room,
    // B and C in another, and A and D seen, B and C remain; erasing D does nothing.
    for (auto& room : _lobby->UserRooms) {
        ids.insert(room->OpenSpecialTournamentsIds.begin(), room->OpenSpecialTournamentsIds.end());
    }
    for (auto& seen : LoadSeenTournaments()) ids.erase(seen);
    return ids;
}

int GameRoomsService::GetLobbyPipCount() const {
    if (!_lobby) return 0;
    // Three rooms with new messages and two unseen tournaments make 5.
    return int(std::ranges::count_if(_lobby->UserRooms, [](auto& room) { return room->HasNewMessages; }) +
        std::ssize(NewTournamentIds()));
}

void GameRoomsService::UpdatePipCount() {
    LobbyFooterCounterChangeEvent::Raise(FooterTab::GAME_ROOMS, GetLobbyPipCount());
}

// Stores only tournaments that are still open, so that the list doesn't grow.
void GameRoomsService::MarkTournamentsSeen() {
    // With nothing new, neither the stored list nor the badge would change.
    if (!_lobby || NewTournamentIds().empty()) return;
    std::vector<Value> openIds;
    // Takes in the ids that were seen before as well, because the new list replaces the old one.
    // Left out, they would count as new again. An id that occurs twice does no harm, as the reader
    // only erases by it.
    for (auto& room : _lobby->UserRooms) {
        std::ranges::copy(room->OpenSpecialTournamentsIds, std::back_inserter(openIds));
    }
    PlayerPrefsProxy::PutString(SeenTournamentsKey(), ToJson(Value(openIds)));
    UpdatePipCount();
}

// ---- Rooms ----

Ref<GameRoomController> GameRoomsService::GetOrCreateController(const Text& id) {
    // Only a new controller requests its record here. Its model has little more than the id until
    // the answer comes, so callers must cope with an unfinished room.
    if (!_gameRooms.Contains(id)) {
        _gameRooms.Add(id, Make<GameRoomController>(id));
        _gameRooms.Get(id)->Sync();
    }
    return _gameRooms.Get(id);
}

Ref<GameRoomController> GameRoomsService::GetOrCreateController(const GameRoomDto& dto) {
    // The record is at hand, so no request is needed. A room that is already known is updated as
    // well.
    if (!_gameRooms.Contains(dto.Id)) _gameRooms.Add(dto.Id, Make<GameRoomController>(dto.Id));
    auto room = _gameRooms.Get(dto.Id);
    room->Model->Update(dto);
    return room;
}

void GameRoomsService::UpdateTurnCounters() {
    // Turns are counted first and then written to the known rooms, including those without an
    // entry. If a room had 2 and none of its games waits for the player now, it gets 0.
    OrderedMap<Text, int> turnsByRoom;
    for (auto& game : Service<IGameDataService>()->Games()) {
        const Text id = GetGameRoomId(*game);
        // Leaves running blitz games that belong to a room.
        if (id.Empty() || !game->IsBlitzGame() || game->IsGameOver()) continue;
        if (!LexaroPlayerServiceHelper::GetIsSelf(game->CurrentPlayerId)) continue;
        turnsByRoom.Set(id, turnsByRoom.Get(id) + 1);
        GetOrCreateController(id);  // so that the loop below finds the room
    }
    for (auto& [id, room] : _gameRooms) {
        const int count = turnsByRoom.Get(id);
        if (room->Model->PlayerTurnCount == count) continue;
        room->Model->PlayerTurnCount = count;
        room->Model->RaiseChange();
    }
}

// ---- Joining and leaving ----

void GameRoomsService::Join(const Text& id, GameRoomRegistrationContext context, Answer<bool> onJoined) {
    auto request = Make<GameRoomJoinRequest>();
    request->Context = context;
    ChangeRoom(_lobby, Api::JoinRoom(request, id),
        [=, this, joined = std::move(onJoined)](auto answer, bool success) {
            // ChangeRoom opens the error popup itself, after this returns.
            if (!success) return joined(false);
            // An accepted answer may lack the record, for example if the player was in the room
            // already. The controller is then found by id, and a new one requests the record.
            auto room = answer && answer->GameRoom ? GetOrCreateController(*answer->GameRoom)
                                                   : GetOrCreateController(id);
            _lobby->OnJoined(*room);
            // Both branches open the same screen; they differ in where analytics says the player
            // came from. For a room named Owls, the second reports "JOIN_ROOM_Owls".
            if (context == GameRoomRegistrationContext::INVITE) {
                OpenGameRoom(id, "inbox_invites", "inbox");
            } else {
                OpenGameRoom(id, "JOIN_ROOM_" + room->Model->Name);
            }
            joined(true);
        });
}

void GameRoomsService::Leave(const Text& id) {
    ChangeRoom(_lobby, Api::LeaveRoom(id), [=, this](auto, bool success) {
        if (!success) {
            Log().WithDimension("game_room_id", id).Error("Couldn't leave game room");
            // The lists here may no longer match the server, so they are requested again.
            return _lobby->SyncGameRoomLists();
        }
        LogInfo().WithDimension("game_room_id", id).Message("Left game room");
        _lobby->OnLeft(*GetOrCreateController(id));
        NavigateToGameRoomsLobby();
    });
}

void GameRoomsService::DeclineInvitation(const Text& id) {
    // Without a callback, a failure goes unnoticed here and no popup appears.
    Service<INetworkRequestService>()->SendNetworkRequest(Api::DeclineRoom(id), nullptr);
}

void GameRoomsService::OnUserBanned(const Text& id) {
    // Doesn't create a controller: for a room that isn't known here, there is nothing to remove.
    auto room = _gameRooms.Get(id);
    if (!room) return;
    std::erase(_lobby->SearchResult, room->Model);
    _lobby->OnLeft(*room);
    // The player is told only if the room is on the screen. The popup must open after the
    // navigation, which destroys popups.
    if (!room->IsViewOpened()) return;
    NavigateToGameRoomsLobby();
    // No request has failed, so the error is made here to give the popup its code.
    OpenRoomErrorPopup(Response::Failure(LexaroErrors::GameRooms::UserIsBanned)->Error);
}

// ---- Screens ----

void GameRoomsService::OpenGameRoom(
    const Text& id, const Text& previousScreen, const Text& previousCategory) {
    RoomScreen screen{.Id = "LOBBY_ROOM_" + id,
        .Name = "LOBBY_ROOM_" + GetOrCreateGameRoom(id)->Name,
        .Subcategory = "lobby",
        .PreviousName = previousScreen,
        .PreviousCategory = previousCategory};
    screen.Track("game_room_lobby", /*order=*/1);
    // The id travels with the navigation, and the popup registered for this view turns it into a
    // controller.
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_GAME_ROOM_LOBBY, id);
}

void GameRoomsService::OpenTournament(const Text& id) {
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_TOURNAMENT_LOBBY, id);
}

Text GameRoomsService::FindRoomOfTournament(const Text& id) const {
    for (auto& [roomId, room] : _gameRooms) {
        if (room->Tournaments->HasTournament(id)) return roomId;
    }
    // A room may not know the tournament yet, but a game of the player can name both in its
    // metadata. If neither source has it, the result is null.
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (MetadataOf(*game, "TournamentId") == id) return GetGameRoomId(*game);
    }
    return nullptr;
}

void GameRoomsService::NavigateToGameRoomsLobby() {
    using enum NavigationViews;
    // Popups that should stay visible must be opened after this call.
    Service<IPopupsService>()->DestroyAllPopups();
    NavigationViews view = POPUP_GAME_ROOM_MAIN;
    // Tested first: a feature that is switched off leads home, even if it has a place in the
    // footer.
    if (!IsConfigEnabled()) {
        view = LOBBY_HOME;
    } else if (IsInFooter()) {
        view = LOBBY_GAME_ROOMS;
    }
    Service<INavigationService>()->Navigate(view);
}

Ref<PopupConfig> GameRoomsService::ReplaceIfLocked(Ref<PopupConfig> popup) const {
    // Null means no popup at all, for a feature that is off or not yet set up. A locked feature
    // gets a popup about the lock instead.
    if (!_lobby || !IsConfigEnabled()) return nullptr;
    return _featureGate->FeatureLocked()
        ? Ref<PopupConfig>(LockedFeaturePopupContent::ConfigFor(FeatureLocks::GAME_ROOMS))
        : popup;
}

static void RegisterGameRoomsService() {
    auto rooms = Make<GameRoomsService>();
    // The same object under both types, so that either lookup reaches the same rooms.
    CommonServiceFactory::Register<GameRoomsService>(rooms);
    CommonServiceFactory::Register<IGameRoomsService>(rooms);

    Service<GlobalPopupManager> router;
    router->AddPopup(NavigationViews::POPUP_GAME_ROOM_MAIN, [](auto&) {
        return Service<GameRoomsService>()->ReplaceIfLocked(
            Make<PopupConfig>("GameRoomsPopupContent", "lobby/gamerooms.ab"));
    });
    auto addRoomPopup = [&](NavigationViews view, const char* asset, const char* archive) {
        // Runs at each navigation, long after this function has returned, so it copies the
        // parameters instead of referring to them.
        router->AddPopup(view, [=](const NavigationModel& nav) -> Ref<PopupConfig> {
            if (nav.Id.Empty()) {
                Log::Error("Trying to navigate to a game room with an empty or null ID");
                return nullptr;
            }
            Service<GameRoomsService> service;
            return service->ReplaceIfLocked(
                Make<RoomPopup::Config>(asset, archive, service->GetOrCreateController(nav.Id)));
        });
    };
    addRoomPopup(
        NavigationViews::POPUP_GAME_ROOM_LOBBY, "GameRoomMainLobby_Popup", RoomPopup::ScreensArchive);
    addRoomPopup(NavigationViews::POPUP_GAME_ROOM_INVITE, "GameRoomInviteList", RoomPopup::ScreensArchive);
    addRoomPopup(NavigationViews::POPUP_GAME_ROOM_LEADERBOARD, "GameRoomLeaderboard", "lobby/gamerooms.ab");
}

static Ref<NavigationModel> FollowRoomLink(const DeepLinkRoute&, const Text& id) {
    using enum NavigationViews;
    Service<GameRoomsService> rooms;
    if (rooms->IsConfigEnabled()) {
        // Locks aren't checked here; ReplaceIfLocked does that when the popup is made.
        if (!id.Empty()) return Make<NavigationModel>(POPUP_GAME_ROOM_LOBBY, id);
        return Make<NavigationModel>(rooms->IsInFooter() ? LOBBY_GAME_ROOMS : POPUP_GAME_ROOM_MAIN, id);
    }
    Log::Warn("Trying to navigate to GameRooms with the feature disabled", {{"id", id}});
    return Make<NavigationModel>(LOBBY_HOME, "");
}

// The service is registered separately from its late start, so others can find it before Init has
// run.
const Feature GameRoomsFeature{
    .parts = RegisterGameRooms,
    .services = RegisterGameRoomsService,
    .start = {{StartStage::LATE, Initialize<IGameRoomsService>}},
    .links = {{.route = TopLevelRoute::GAMEROOMS, .find = FollowRoomLink}},
};

}
