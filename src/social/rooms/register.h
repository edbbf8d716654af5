// What the screens of game rooms may name, and their service.
#pragma once

namespace Lexaro {

void RegisterGameRooms();
void RegisterGameRoomsService();

void RegisterRoomsLobbyViews();
void RegisterRoomMemberViews();
void RegisterGroupChatViews();
void RegisterRoomLeaderboard();

}
