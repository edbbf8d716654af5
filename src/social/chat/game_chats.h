// Creates the chat rooms of matches, and what the board needs to show a chat.
#pragma once
#include "rules/play/api/enums/game.h"
#include "social/chat/chat_room_controller.h"

namespace Lexaro {

struct GameDetailDto;

namespace GameChats {

// Also subscribes to the messages in these rooms.
void CreateChatRooms(const std::vector<Ref<GameDetailDto>>& games);
// For the chat of the open match. Returns null if there are no opponents to write to.
Ref<ChatRoomController> CreateChatRoomController(GameMode mode);

}

}
