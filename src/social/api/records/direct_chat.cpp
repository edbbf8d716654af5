#include "social/api/records/direct_chat.h"

#include "platform/foundation/api/records/messages.h"

namespace Lexaro {

const RecordType ChatGetRequest::record = RecordType::Of<ChatGetRequest>("ChatGetRequest", nullptr, {
    {1, "RecipientUserId", &ChatGetRequest::RecipientUserId},
    {2, "BeforeMessageId", &ChatGetRequest::BeforeMessageId},
    {3, "AfterMessageId", &ChatGetRequest::AfterMessageId},
});

const RecordType ChatMessageDomainEvent::record = RecordType::Of<ChatMessageDomainEvent>("ChatMessageDomainEvent", nullptr, {
    {1, "Message", &ChatMessageDomainEvent::Message},
});

const RecordType ChatsListRequest::record = RecordType::Of<ChatsListRequest>("ChatsListRequest", nullptr, {
    {1, "Requests", &ChatsListRequest::Requests},
});

const RecordType ChatsListResponse::record = RecordType::Of<ChatsListResponse>("ChatsListResponse", &Response::record, {
    {101, "Chats", &ChatsListResponse::Chats},
    {102, "UnreadCounts", &ChatsListResponse::UnreadCounts},
});

const RecordType MuteListResponse::record = RecordType::Of<MuteListResponse>("MuteListResponse", &Response::record, {
    {101, "MutedUsers", &MuteListResponse::MutedUsers},
});

const RecordType MuteUserRequest::record = RecordType::Of<MuteUserRequest>("MuteUserRequest", nullptr, {
    {1, "MutedUserId", &MuteUserRequest::MutedUserId},
});

const RecordType WhiteListResponse::record = RecordType::Of<WhiteListResponse>("WhiteListResponse", &Response::record, {
    {101, "WhitelistedUsers", &WhiteListResponse::WhitelistedUsers},
});

}
