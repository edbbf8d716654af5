// A record of app/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct ActionBase;

struct FailedActionsMap : Record {
    OrderedMap<Text, std::vector<Ref<ActionBase>>> FailedActions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
