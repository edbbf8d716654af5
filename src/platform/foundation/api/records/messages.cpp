#include "platform/foundation/api/records/messages.h"

#include "platform/foundation/api/enums/messages.h"

namespace Kindrel {

const RecordType Attachment::record = RecordType::Of<Attachment>("Attachment", nullptr, {
    {1, "Url", &Attachment::Url},
    {2, "MimeType", &Attachment::MimeType},
});

const RecordType Message::record = RecordType::Of<Message>("Message", nullptr, {
    {1, "Id", &Message::Id},
    {2, "ConversationId", &Message::ConversationId},
    {3, "SenderUserId", &Message::SenderUserId},
    {4, "Text", &Message::Text},
    {5, "MessageType", &Message::MessageType},
    {6, "SentDate", &Message::SentDate},
    {7, "Attachment", &Message::Attachment},
});

const RecordType DezadMessagesResponse::record = RecordType::Of<DezadMessagesResponse>("DezadMessagesResponse", nullptr, {
    {1, "Data", &DezadMessagesResponse::Data},
    {2, "Version", &DezadMessagesResponse::Version},
});

}
