#include "social/api/records/chat_rooms.h"

namespace Lexaro {

const RecordType ChatMessageDto::record = RecordType::Of<ChatMessageDto>("ChatMessageDto", nullptr, {
    {1, "TimeStamp", &ChatMessageDto::TimeStamp},
    {2, "PlayerId", &ChatMessageDto::PlayerId},
    {3, "Message", &ChatMessageDto::Message},
    {4, "MessageType", &ChatMessageDto::MessageType},
    {5, "MessageId", &ChatMessageDto::MessageId},
    {6, "IsHidden", &ChatMessageDto::IsHidden},
});

const RecordType LastReadDto::record = RecordType::Of<LastReadDto>("LastReadDto", nullptr, {
    {1, "RoomId", &LastReadDto::RoomId},
    {2, "LastReadMessageDate", &LastReadDto::LastReadMessageDate},
});

const RecordType ChatRoomCountRequest::record = RecordType::Of<ChatRoomCountRequest>("ChatRoomCountRequest", nullptr, {
    {1, "LastSeenMessages", &ChatRoomCountRequest::LastSeenMessages},
});

const RecordType UnreadCountDto::record = RecordType::Of<UnreadCountDto>("UnreadCountDto", nullptr, {
    {1, "RoomId", &UnreadCountDto::RoomId},
    {2, "UnreadCount", &UnreadCountDto::UnreadCount},
});

const RecordType ChatRoomCountResponse::record = RecordType::Of<ChatRoomCountResponse>("ChatRoomCountResponse", nullptr, {
    {1, "Unread", &ChatRoomCountResponse::Unread},
});

const RecordType ChatRoomMessageDomainEvent::record = RecordType::Of<ChatRoomMessageDomainEvent>("ChatRoomMessageDomainEvent", nullptr, {
    {1, "RoomId", &ChatRoomMessageDomainEvent::RoomId},
    {2, "Message", &ChatRoomMessageDomainEvent::Message},
});

const RecordType HideMessageRequest::record = RecordType::Of<HideMessageRequest>("HideMessageRequest", nullptr, {
    {1, "RoomId", &HideMessageRequest::RoomId},
    {2, "TimeStamp", &HideMessageRequest::TimeStamp},
});

const RecordType InitResponse::record = RecordType::Of<InitResponse>("InitResponse", nullptr, {
    {1, "MessageTypes", &InitResponse::MessageTypes},
});

const RecordType MutedRoomsResponse::record = RecordType::Of<MutedRoomsResponse>("MutedRoomsResponse", nullptr, {
    {1, "MutedRooms", &MutedRoomsResponse::MutedRooms},
});

const RecordType ReadMessagesRequest::record = RecordType::Of<ReadMessagesRequest>("ReadMessagesRequest", nullptr, {
    {1, "RoomId", &ReadMessagesRequest::RoomId},
    {2, "NumberOfMessages", &ReadMessagesRequest::NumberOfMessages},
    {3, "Offset", &ReadMessagesRequest::Offset},
});

const RecordType ReadMessagesResponse::record = RecordType::Of<ReadMessagesResponse>("ReadMessagesResponse", nullptr, {
    {1, "ChatMessages", &ReadMessagesResponse::ChatMessages},
});

const RecordType SendMessageRequest::record = RecordType::Of<SendMessageRequest>("SendMessageRequest", nullptr, {
    {1, "RoomId", &SendMessageRequest::RoomId},
    {2, "Message", &SendMessageRequest::Message},
});

const RecordType SendMessageResponse::record = RecordType::Of<SendMessageResponse>("SendMessageResponse", nullptr, {
    {1, "SentMessage", &SendMessageResponse::SentMessage},
});

const RecordType SendQuickReactionRequest::record = RecordType::Of<SendQuickReactionRequest>("SendQuickReactionRequest", nullptr, {
    {1, "RoomId", &SendQuickReactionRequest::RoomId},
    {2, "QuickReaction", &SendQuickReactionRequest::QuickReaction},
});

const RecordType SendQuickReactionResponse::record = RecordType::Of<SendQuickReactionResponse>("SendQuickReactionResponse", nullptr, {
    {1, "SentMessage", &SendQuickReactionResponse::SentMessage},
});

}
