/*
 * Ties the fields of the chat records to explicit numbers. A number belongs to a name and not to a
 * position, so members can be reordered in the header without renumbering. Within a record no
 * number may be used twice, and a new field needs a line here as well as a member.
 */
#include "social/api/records/chat_rooms.h"

namespace Lexaro {

RECORD(ChatMessageDto, TimeStamp = 1, PlayerId = 2, Message = 3, MessageType = 4, MessageId = 5, IsHidden = 6);
RECORD(LastReadDto, RoomId = 1, LastReadMessageDate = 2);
RECORD(ChatRoomCountRequest, LastSeenMessages = 1);
RECORD(UnreadCountDto, RoomId = 1, UnreadCount = 2);
RECORD(ChatRoomCountResponse, Unread = 1);
RECORD(ChatRoomMessageDomainEvent, RoomId = 1, Message = 2);
RECORD(ChatRoomMessageHiddenEvent, RoomId = 1, MessageId = 2);
RECORD(HideMessageRequest, RoomId = 1, TimeStamp = 2);
RECORD(InitResponse, MessageTypes = 1);
RECORD(MutedRoomsResponse, MutedRooms = 1);
RECORD(ReadMessagesRequest, RoomId = 1, NumberOfMessages = 2, Offset = 3);
RECORD(ReadMessagesResponse, ChatMessages = 1);
RECORD(SendMessageRequest, RoomId = 1, Message = 2);
RECORD(SendMessageResponse, SentMessage = 1);
RECORD(SendQuickReactionRequest, RoomId = 1, QuickReaction = 2);
RECORD(SendQuickReactionResponse, SentMessage = 1);

}
