/*
 * Numbers the fields of the records about muted and heard players; the two that derive from
 * Response start at 101, the others at 1.
 */
#include "social/api/records/direct_chat.h"

#include "platform/foundation/api/records/messages.h"

namespace Lexaro {

RECORD(ChatMessageDomainEvent, Message = 1);
RECORD(MuteListResponse, MutedUsers = 101);
RECORD(MuteUserRequest, MutedUserId = 1);
RECORD(WhiteListResponse, WhitelistedUsers = 101);

}
