#include "social/api/records/direct_chat.h"

#include "platform/foundation/api/records/messages.h"

namespace Lexaro {

const RecordType ChatMessageDomainEvent::record = RecordType::Of<ChatMessageDomainEvent>("ChatMessageDomainEvent", nullptr, {
    {1, "Message", &ChatMessageDomainEvent::Message},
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
