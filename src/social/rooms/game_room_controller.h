// Controls a game room: keeps its model up to date, subscribes to its events and its chat, and does what the
// player wants to do as a member.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "social/api/game_rooms_service.h"
#include "social/chat/chat_room_model.h"
#include "social/rooms/room_requests.h"
#include "social/rooms/room_tournaments.h"

namespace Lexaro {

class GroupChatRoomController;

class GameRoomController : public Object, public Tracked {
public:
    explicit GameRoomController(const Text& id);
    const Ref<GameRoomModel> Model;
    const Ref<RoomTournaments> Tournaments;

    void Sync();  // requests the room's record, unless a request is under way
    // Subscribes to the events of the room and its chat, or ends that. Only members need them.
    void SetSubscribed(bool isSubscribed);
    // Called when the player has joined. What the others have written before isn't new to a new member.
    void MarkChatAsRead();

    // ---- The room's screen ----

    // Called when the screen opens, and when it has gone. Opening returns the room's chat, or null if chats
    // in game rooms are switched off.
    Ref<GroupChatRoomController> OnOpen();
    void OnClose();
    bool IsViewOpened() const { return _isViewOpened; }

    // ---- Games ----

    bool IsMatchOfTheDayAvailable() const;
    void StartGame();  // against any member
    void StartGame(int userId, const Text& funnel);  // `funnel` tells analytics from where

    // ---- Members. Changes take effect when the server has accepted them. ----

    // The players whom the player has invited to this room on that day.
    std::set<int> InvitedUserIds;
    DateTime InvitationDate;
    void SetAdmin(int userId, bool isAdmin);
    void Kick(int userId);
    Signal<int> MemberKicked;
    void Edit(const Text& name, const Text& description, Function<void()> onSaved);
    void ChangePicture(const Bytes& picture);

private:
    Ref<ChatRoomModel> ChatRoom() const;
    void CloseScreen();
    void RequestOnlineCount();
    void OnUpdate(const Ref<GameRoomResponse>& answer, const Ref<Error>& error);
    void SendChange(TypedRequest<GameRoomResponse> request, Function<void()> onAccepted);

    const Text _chatRoomId;
    int _openScreenCount = 0;  // can be 2 for a moment, when the screen is opened again
    bool _syncRequestInProgress = false, _isViewOpened = false;
    bool _isSubscribed = false;  // the events were requested; the connection may be lost
    Ref<GroupChatRoomController> _chat;
    Connections _connections, _screenConnections;
};

}
