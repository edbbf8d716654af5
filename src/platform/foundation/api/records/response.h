#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct Error;

struct Response : Record {
    Ref<::Kindrel::Error> Error;
    bool IsSuccess = false;
    Text Trace;
    Text AutoConfigGitHash;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
