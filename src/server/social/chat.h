// Chat rooms: only their members read, write and listen.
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

// kept, and pushed
Ref<ChatMessageDto> PostMessage(
    Call& call, const Text& roomId, int senderId, MessageType type, const Text& text);
// One of these computer players whom the caller hears, after some seconds, as people do.
void LetReact(Call& call, std::vector<int> opponents, const Text& roomId, const Text& reaction);
// `informedBy` is from whom the one who reads it learns of it. Only a missed invitation is news.
void NoteLiveMatchInChat(Call& call, const GameDetailDto& game, int informedBy, LivePVPEventChatType type);
// of one that is over; nobody is disturbed by it
void NoteResultInChat(Database& database, const GameDetailDto& game);

}
