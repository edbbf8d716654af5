// The requests about chats, and about blocked and muted players.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/friends.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/direct_chat.h"

namespace Lexaro::Api {

// Takes no request record although it is a Post. The answer lists the message types as texts.
inline constexpr Endpoint<void, InitResponse> ListMessageTypes{Post, "chatroom/init"};
inline constexpr Endpoint<ReadMessagesRequest, ReadMessagesResponse> ReadMessages{
    Post, "chatroom/readMessages"};
// Covers many rooms in one call, as the rooms are in the body and not in the path.
inline constexpr Endpoint<ChatRoomCountRequest, ChatRoomCountResponse> CountMessages{Post, "chatroom/count"};
inline constexpr Endpoint<SendMessageRequest, SendMessageResponse> SendMessage{Post, "chatroom/sendMessage"};
inline constexpr Endpoint<SendQuickReactionRequest, SendQuickReactionResponse> SendQuickReaction{
    Post, "chatroom/sendQuickReaction"};
// A Delete with a body: the room and the time of the message are in HideMessageRequest, and the
// path has no slot to fill.
inline constexpr Endpoint<HideMessageRequest> HideMessage{Delete, "chatroom/delete"};

inline constexpr Endpoint<void, MutedRoomsResponse> ListMutedRooms{Get, "chatroom/mutedRooms"};
// The {} is a slot that the caller fills, here with the room. Nothing is sent or returned besides
// that.
inline constexpr Endpoint<> MuteRoom{Post, "chatroom/muteRoom/{}"};
inline constexpr Endpoint<> UnmuteRoom{Post, "chatroom/unmuteRoom/{}"};
inline constexpr Endpoint<void, BlockListIdsResponse> ListBlockedUsers{Get, "me/blocklist-ids"};
// Blocking sends the player in a record, while UnblockUser puts the player into the path. MuteUser
// and UnmuteUser differ in the same way.
inline constexpr Endpoint<BlockListRequest> BlockUser{Post, "me/blocklist"};
inline constexpr Endpoint<> UnblockUser{Delete, "me/blocklist/{}"};
inline constexpr Endpoint<void, MuteListResponse> ListMutedUsers{Get, "chat/mutelist"};
inline constexpr Endpoint<MuteUserRequest> MuteUser{Post, "chat/mutelist"};
inline constexpr Endpoint<> UnmuteUser{Delete, "chat/mutelist/{}"};
// Players who are heard although all others are muted, so this list matters together with the mute
// list.
inline constexpr Endpoint<void, WhiteListResponse> ListHeardUsers{Get, "chat/whitelist"};
inline constexpr Endpoint<> ReportUser{Post, "chat/report/{}"};
inline constexpr Endpoint<> ReportProfile{Post, "chat/report/{}/profile"};

}
