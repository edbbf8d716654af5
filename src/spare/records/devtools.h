// Records of devtools/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/records/users.h"

namespace Harbix {

struct ConsoleUploadRequest : Record {
    Text SupportMessage;
    // Bytes, not Text, so the upload may hold arbitrary binary data. It sits in the request
    // itself, next to the message.
    Bytes FileUpload;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro {

struct DebugGameConfigOverrideRequest : Record {
    Text Key;
    Text Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Names a setting by two texts, category and name, where DebugGameConfigOverrideRequest uses one
// key. The value is Text in both.
struct DebugSystemConfigOverrideRequest : Record {
    Text Category;
    Text Name;
    Text Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
