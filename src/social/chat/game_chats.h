// The chat rooms that belong to games.
#pragma once
#include "rules/play/api/enums/game.h"
#include "social/chat/chat_room_controller.h"

namespace Lexaro {

struct GameDetailDto;

namespace GameChats {

void CreateChatRooms(const std::vector<Ref<GameDetailDto>>& games);  // and listens to them
// of the open game; null when there is nobody to write to
Ref<ChatRoomController> CreateChatRoomController(GameMode mode);

}

}
