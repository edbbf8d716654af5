// The feature for game rooms, and the functions that register its views.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature GameRoomsFeature;

void RegisterGameRooms();

// RegisterGameRooms calls these.
void RegisterRoomsLobbyViews();
void RegisterRoomMemberViews();
void RegisterGroupChatViews();
void RegisterRoomLeaderboard();

}
