/*
 * Registers the message records, giving every member the number and name that the record system
 * uses.
 */
#include "platform/foundation/api/records/messages.h"

#include "platform/foundation/api/enums/messages.h"

namespace Kindrel {

RECORD(Attachment, Url = 1, MimeType = 2);
RECORD(Message, Id = 1, ConversationId = 2, SenderUserId = 3, Text = 4, MessageType = 5, SentDate = 6, Attachment = 7);
RECORD(DezadMessagesResponse, Data = 1, Version = 2);

}
