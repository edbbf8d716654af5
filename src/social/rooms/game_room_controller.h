// One room: keeps its model in step with the server, listens to its chat, and does what a member may do in it.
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

    void Sync();
    void SetListening(bool listening);  // to it and its chat: while the player is a member

    // ---- Its screen ----

    Ref<GroupChatRoomController> OnOpen();  // with its chat; null where there is none
    void OnClose();
    bool IsViewOpened() const { return _isViewOpened; }

    // ---- Games ----

    bool IsMatchOfTheDayAvailable() const;
    void StartGame();  // against anybody in the room
    void StartGame(int userId, const Text& funnel);

    // ---- Members. Changes hold once the server has agreed. ----

    std::set<int> Invited;  // by this player,
    DateTime InvitedOn;  // on that day
    void SetAdmin(int userId, bool isAdmin);
    void Kick(int userId);
    Signal<int> MemberKicked;
    void Edit(const Text& name, const Text& description, Function<void()> saved);
    void ChangePicture(const Bytes& picture);

private:
    Ref<ChatRoomModel> ChatRoom() const;
    void Close();
    void AskWhoIsOnline();
    void OnUpdate(const Ref<GameRoomResponse>& answer, const Ref<Error>& error);
    void Change(TypedRequest<GameRoomResponse> request, Function<void()> agreed);

    const Text _chatRoomId;
    int _openScreens = 0;
    bool _syncRequestInProgress = false, _isViewOpened = false, _isListening = false;
    Ref<GroupChatRoomController> _chat;
    Connections _connections, _whileOpen;
};

}
