// Messages between players, and messages that the server shows in the game.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/messages.h"

namespace Kindrel {

struct Attachment : Record {
    Text Url;
    Text MimeType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The member Text hides the type of the same name, so the text members here have to be declared as
// ::Base::Text.
struct Message : Record {
    int64_t Id = 0;
    ::Base::Text ConversationId;
    int SenderUserId = 0;
    ::Base::Text Text;
    ::Kindrel::MessageType MessageType{};
    DateTime SentDate;
    // Null if the message has no attachment, so test it before reading Url or MimeType.
    Ref<::Kindrel::Attachment> Attachment;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Version is a text, unlike the number in InventoryResponse, so it can't be compared as a number.
struct DezadMessagesResponse : Record {
    Text Data;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
