// What the screens of game rooms may name, and their service.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature GameRoomsFeature;

void RegisterGameRooms();

void RegisterRoomsLobbyViews();
void RegisterRoomMemberViews();
void RegisterGroupChatViews();
void RegisterRoomLeaderboard();

}
