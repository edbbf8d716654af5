// Chat rooms. Only the members of a room can read its messages, write there, and subscribe to its channel.
#pragma once
#include "server/core/call.h"
#include "social/api/enums/chat_rooms.h"
#include "social/api/records/chat_json.h"

namespace Lexaro {
enum class LivePVPEventChatType : int32_t;
struct ChatMessageDto;
struct GameDetailDto;
}

namespace Lexaro::Server {

bool IsChatMember(Database& database, int userId, const Text& roomId);
bool MayListenToChat(const Call& call, const Text& channel);

// Stores a message, and sends it to all members of the room who haven't muted or blocked the sender.
Ref<ChatMessageDto> PostMessage(
    Call& call, const Text& roomId, int senderId, MessageType type, const Text& text);
// Lets one of these computer players send a quick reaction after a few seconds. Leaves out those whom the
// caller has muted or blocked.
void ScheduleReaction(Call& call, std::vector<int> opponents, const Text& roomId, const Text& reaction);
// Writes into the players' chat how a live match or its invitation has ended. `informedBy` is the player who
// has sent or declined the invitation. Only missed invitations count as unread messages.
void PostLiveMatchInChat(Call& call, const GameDetailDto& game, int informedBy, LivePVPEventChatType type);
// Writes the result of a finished game into the players' chat. It doesn't count as an unread message.
void PostResultInChat(Database& database, const GameDetailDto& game);

}
