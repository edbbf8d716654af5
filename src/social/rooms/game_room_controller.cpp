/*
 * Keeps one game room's model in step with the server, and carries out what the player does in
 * that room. Answers to Sync and to accepted changes bring whole records, which go through
 * GameRoomModel::Update; domain events and the online count set single fields and then raise the
 * model's change themselves. OnOpen and OnClose come in pairs that may overlap, so a counter
 * decides when the state of the screen is given up. Changes to members and texts go through
 * SendChange, which leaves the model alone until the server has agreed.
 */
#include "social/rooms/game_room_controller.h"

#include "app/games/api/start_match.h"
#include "base/culture.h"
#include "base/order.h"
#include "base/unicode.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/users.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/pusher_service.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game_requests.h"
#include "social/api/records/chat_json.h"
#include "social/api/records/chat_room_ids.h"
#include "social/api/records/game_room_routes.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/players.h"
#include "social/api/records/settings.h"
#include "social/rooms/game_rooms_service.h"
#include "social/rooms/group_chat.h"
#include "social/rooms/room_popup.h"

namespace Lexaro {

// ---- The model ----

void GameRoomModel::Update(const GameRoomDto& dto) {
    IsReady = true;
    Name = dto.Name;
    Description = dto.Description;
    ImageUrl = dto.Image;
    Locale = dto.Locale;
    MembersCount = dto.MembersCount;
    // The online count isn't taken from the record. The old one stays, cut to the new size: 12
    // online in a room that now has 9 members becomes 9.
    OnlineMembersCount = std::min(OnlineMembersCount, MembersCount);
    LeaderId = dto.LeaderId.value_or(0);
    AdminIds = {dto.AdminIds.begin(), dto.AdminIds.end()};
    HasTrustedLeader = dto.HasTrustedLeader;
    Buddies = dto.BuddiesIds;
    // A record without a reason doesn't clear the one that an earlier record brought.
    if (dto.ReasonToJoin) ReasonToJoin = dto.ReasonToJoin;
    MatchOfTheDayExpirationTime = dto.MatchOfTheDayExpirationTime;
    OpenStandardTournamentsCount = dto.OpenStandardTournamentsCount;
    OpenSpecialTournamentsIds = dto.OpenSpecialTournamentIds;
    RaiseChange();
}

GameRoomMemberRole GameRoomModel::GetMemberRole(int userId) const {
    using enum GameRoomMemberRole;
    // Tested first, so a leader whose id is also in AdminIds still counts as LEADER.
    if (userId == LeaderId) return LEADER;
    return AdminIds.contains(userId) ? ADMIN : MEMBER;
}

GameRoomMemberRole GameRoomModel::SelfRole() const {
    return GetMemberRole(Service<ILexaroProfileService>()->Self()->UserId);
}

int GameRoomModel::CompareTo(const GameRoomModel& other) const {
    const auto& culture = Culture::Current();
    // The player's role decides first, in the order of the enum's values, then the name by the
    // rules of the current language. The id comes last, so that two rooms of the same name keep a
    // fixed order.
    return Sign(std::tuple(SelfRole(), culture.SortKey(Name), Id) <=>
        std::tuple(other.SelfRole(), culture.SortKey(other.Name), other.Id));
}

// ---- Updates from the server ----

GameRoomController::GameRoomController(const Text& id)
    : Model(Make<GameRoomModel>()),
      Tournaments(Make<RoomTournaments>(Model)),
      _chatRoomId(ChatRoomIdGenerator::GetChatDomainId(ChatRoomIdGenerator::GameRoom, id)) {
    // The handlers below compare the ids in events with this one. Tournaments already shares the
    // model, but finds no room id in it before this line.
    Model->Id = id;
    _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomPendingMessageEvent>([this](auto& e) {
        if (e.RoomId != _chatRoomId) return;
        const bool hasNewMessages = e.UnreadCount > 0;
        // Only the step between none and some counts: going from 0 to 1 unread message raises a
        // change, going from 3 to 5 doesn't. The badge counts a room once, however many messages
        // wait.
        if (Model->HasNewMessages == hasNewMessages) return;
        Model->HasNewMessages = hasNewMessages;
        Model->RaiseChange();
        Service<GameRoomsService>()->UpdatePipCount();
    });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<GameRoomTournamentsCountDomainEvent>([this](auto& counts) {
            if (counts.GameRoomId != Model->Id) return;
            Model->OpenStandardTournamentsCount = counts.OpenStandardTournamentsCount;
            Model->OpenSpecialTournamentsIds = counts.OpenSpecialTournamentIds;
            Model->RaiseChange();
            Service<GameRoomsService>()->UpdatePipCount();
        });
    _connections += DomainEvents::RegisterDomainEventHandler<GameCreateEvent>([this](auto& e) {
        if (!e.Request || e.Request->Metadata.Get("GameRoomId") != Model->Id) return;
        if (e.Request->GameCreationFunnel != "MatchOfTheDay") return;
        // The next match of the day isn't available until the server sends its date.
        Model->MatchOfTheDayExpirationTime = DateTime::Max();
        Model->RaiseChange();
    });
    // If the player has called off that match, the room offers another one today.
    _connections += DomainEvents::RegisterDomainEventHandler<GamePostedEvent>([this](auto&) {
        // Max marks a match of the day that has been taken. While it stands, a posted game leads
        // to a new request, and the record's date then replaces the mark.
        if (Model->MatchOfTheDayExpirationTime == DateTime::Max()) Sync();
    });
}

void GameRoomController::Sync() {
    // A call during a request is dropped, not queued.
    if (std::exchange(_syncRequestInProgress, true)) return;
    RequestRoomData(
        this, Api::GetRoom(Model->Id), [this](auto answer, auto error) { OnUpdate(answer, error); });
}

void GameRoomController::OnUpdate(const Ref<GameRoomResponse>& answer, const Ref<Error>& error) {
    // Cleared before the early returns below; otherwise one failed request would block later calls
    // of Sync.
    _syncRequestInProgress = false;
    Service<GameRoomsService> rooms;
    if (!answer || !answer->GameRoom || answer->GameRoom->Id != Model->Id) {
        Log::Error("GameRoom update failure",
            {{"game-room", Model->Id}, {"message", error ? error->Message : Text()}});
        // The player may have followed a link to a room that doesn't exist any more.
        if (_isSubscribed && !std::ranges::count(rooms->Lobby()->UserRooms, Model)) SetSubscribed(false);
        // A room that was loaded in the background fails with no more than a log entry. On the
        // screen, the lobby must come first, because navigating there destroys the open popups,
        // and the error popup would go with them.
        if (_isViewOpened) {
            rooms->NavigateToGameRoomsLobby();
            OpenRoomErrorPopup(error);
        }
        return;
    }
    Model->Update(*answer->GameRoom);
    // Being no member is no reason to act by itself: the popup for joining also needs a
    // controller, for a room the player isn't in.
    if (answer->IsMember || !_isViewOpened) return;
    // The player isn't a member: a link has led here, or somebody has removed the player from the room.
    rooms->Lobby()->OnLeft(*this);
    rooms->NavigateToGameRoomsLobby();
    Service<IPopupsService>()->OpenPopup(
        Make<JoinRoomConfig>(rooms->GetOrCreateController(Model->Id), SearchSectionRoomDetails));
}

Ref<ChatRoomModel> GameRoomController::ChatRoom() const {
    return Service<ChatRoomService>()->GetOrCreateChatRoomModel(
        _chatRoomId, {}, {EMessageChannelSubscriptionMethod::Manual});
}

void GameRoomController::SetSubscribed(bool isSubscribed) {
    Service<IPusherService> pusher;
    const Text channel = "private-gameroom-" + Model->Id;
    // Guards the room's own channel against a second subscription. The chat below is handled on
    // each call, even if the flag stays the same, so OnOpen subscribes to it again each time.
    if (_isSubscribed != isSubscribed) {
        _isSubscribed = isSubscribed;
        if (isSubscribed) {
            pusher->Subscribe(channel, nullptr);
        } else {
            pusher->Unsubscribe(channel);
        }
    }
    Service<ChatRoomService> chat;
    if (isSubscribed) {
        chat->SubscribeToPusherChannels({ChatRoom()});
    } else {
        // Takes the id, since ChatRoom() could create a model just to have it removed.
        chat->RemoveRoom(_chatRoomId);
    }
}

void GameRoomController::MarkChatAsRead() {
    Service<ChatRoomService>()->MarkAsRead(*ChatRoom(), Clock::Instance()->ServerTime());
}

// ---- The room's screen ----

Ref<GroupChatRoomController> GameRoomController::OnOpen() {
    // The screen may open again before the old one has closed.
    const bool wasOpen = _openScreenCount > 0;
    // If a new screen opens before the old one closes, the counter goes 1, 2, 1. The second OnOpen
    // gives up the old state itself, and the late OnClose finds 1 and leaves the new screen alone.
    ++_openScreenCount;
    if (wasOpen) CloseScreen();
    // Must follow CloseScreen, which clears it. OnUpdate reads it to decide whether to navigate
    // and show popups.
    _isViewOpened = true;
    _screenConnections += GameConsole::AddCallback(
        "gameroom-leave", [this] { Service<GameRoomsService>()->Leave(Model->Id); },
        "Leaves the open game room");
    _screenConnections += GameConsole::AddCallback(
        "tournament-add",
        [this](int players) { GameConsole::Parse(Concat("tournament-open ", players, ' ', Model->Id)); },
        "[tournament-add 8] makes a tournament for so many players in the open game room, and opens it");
    _screenConnections += GameConsole::AddCallback(
        "tournament-custom-time-limit",
        [this](double minutes) { Tournaments->CreateWithTime(TimeSpan::FromMinutes(minutes)); },
        "Makes a tournament in the open game room, with so many minutes for each player");
    _screenConnections +=
        GameConsole::AddOverride("roomid", [this] { return Model->Id; }, "Id of the game room on the screen");
    Sync();
    RequestOnlineCount();
    Tournaments->StartUpdates();
    // Membership isn't known yet. If Sync fails and the room isn't among the player's rooms,
    // OnUpdate ends the subscription again.
    SetSubscribed(true);
    if (!Settings::GameRoomsChatEnabled()) return nullptr;
    // This configuration is the fallback for when the settings have none for the chats of rooms.
    auto config = ChatRoomController::DefaultConfig("Group");
    config->CharacterLimit = 120;
    config->CopyPasteEnabled = true;
    _chat = Make<GroupChatRoomController>(
        ChatRoom(), Settings::ChatOfRooms.Or(config), Model->Id, "GameRoomMainLobby_Popup");
    return _chat;
}

void GameRoomController::RequestOnlineCount() {
    RequestRoomData(this, Api::CountOnlineMembers(Model->Id), [this](auto online, auto) {
        if (!online) return;
        // The player is online too, so a count of 0 becomes 1. A failed request keeps the old
        // count.
        Model->OnlineMembersCount = std::max(online->Count, 1);
        Model->RaiseChange();
    });
}

void GameRoomController::OnClose() {
    --_openScreenCount;
    if (_openScreenCount == 0) CloseScreen();
}

void GameRoomController::CloseScreen() {
    // The subscription isn't ended here, so the room's events still arrive when its screen has
    // gone.
    _isViewOpened = false;
    _screenConnections.Clear();
    Tournaments->StopUpdates();
    // The member is emptied first, so a second call finds null and doesn't leave the chat twice.
    if (auto chat = std::exchange(_chat, nullptr)) chat->Leave();
}

// ---- Games ----

bool GameRoomController::IsMatchOfTheDayAvailable() const {
    // Without a date, the default DateTime makes the match available at once. DateTime::Max, set
    // when the match has been taken, holds it back.
    return Clock::Instance()->ServerTime() >= Model->MatchOfTheDayExpirationTime.value_or(DateTime());
}

void GameRoomController::StartGame() {
    // This text does more than inform analytics: the handler of GameCreateEvent recognises the
    // match of the day by it, so both places must use the same word.
    const char* funnel = IsMatchOfTheDayAvailable() ? "MatchOfTheDay" : "FindAnOpponent";
    StartGame(Constants::UserConstants::SEARCHING_USER_ID, funnel);
}

void GameRoomController::StartGame(int userId, const Text& funnel) {
    // A new practice game would replace a running one. In this popup, the player can choose.
    if (Service<IBotService>()->IsPracticeBot(userId)) {
        return Service<INavigationService>()->Navigate(NavigationViews::POPUP_SELECT_AI_DIFFICULTY);
    }
    const StartMatchData data{.StartContext = StartContext::GameRoom,
        .GameMode = GameMode::MODERN,
        .GameCreationFunnel = funnel,
        .GameRoom = Model};
    Service<INavigationService>()->Navigate(
        Make<LexaroMatchStartNavigationModel>(Concat(userId), Make<StartMatchData>(data)));
}

// ---- Members ----

void GameRoomController::SendChange(TypedRequest<GameRoomResponse> request, Function<void()> onAccepted) {
    ChangeRoom(this, std::move(request),
        [this, agreed = std::move(onAccepted)](const Ref<GameRoomResponse>& answer, bool success) {
            if (!success) return;
            // The record goes in before the callback runs. It can be missing from an accepted
            // answer, which is why SetAdmin also writes its change to the model itself.
            if (answer && answer->GameRoom) Model->Update(*answer->GameRoom);
            agreed();
        });
}

static Ref<GameRoomMemberRequest> MemberRequest(int userId) {
    auto request = Make<GameRoomMemberRequest>();
    request->UserId = userId;
    return request;
}

void GameRoomController::SetAdmin(int userId, bool isAdmin) {
    auto& route = isAdmin ? Api::PromoteMember : Api::DemoteMember;
    SendChange(route(MemberRequest(userId), Model->Id), [=, this] {
        if (isAdmin) {
            Model->AdminIds.insert(userId);
        } else {
            Model->AdminIds.erase(userId);
        }
        Model->RaiseChange();
    });
}

void GameRoomController::Kick(int userId) {
    SendChange(Api::KickMember(MemberRequest(userId), Model->Id), [=, this] {
        // Listeners hear of it at once, without waiting for the two requests that bring the new
        // counts.
        MemberKicked.Raise(userId);
        Sync();
        RequestOnlineCount();
    });
}

void GameRoomController::Edit(const Text& name, const Text& description, Function<void()> onSaved) {
    // Unchanged texts send nothing, and onSaved isn't called.
    if (name == Model->Name && description == Model->Description) return;
    auto request = Make<GameRoomEditRequest>();
    request->Name = name;
    request->Description = description;
    SendChange(Api::EditRoom(request, Model->Id), std::move(onSaved));
}

void GameRoomController::ChangePicture(const Bytes& picture) {
    auto request = Make<ImageUpload>();
    request->ImageStream = picture;
    // SendChange doesn't fit here, because the answer holds the picture's address and not a room's
    // record.
    RequestBehindLoadingScreen(this, Api::ChangeRoomPicture(request, Model->Id),
        [this](const Ref<ResponseOf<ImageUploadResponse>>& answer) {
            if (!answer->IsSuccess || !answer->Data) return OpenRoomErrorPopup(answer->Error);
            Model->ImageUrl = answer->Data->Url;
            Model->RaiseChange();
        });
}

}
