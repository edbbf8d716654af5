// Objectives: what a player has to achieve, for example to complete a quest.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Can't be created by itself, so in the message of a new objective the subtype's part has to come
// before fields 1 and 2, or reading fails.
struct Objective : Record {
    int RequiredValue = 0;
    Text Id;

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct ActiveAnyMatchingObjective : Objective {
    std::vector<Ref<Objective>> Objectives;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same field as CommodityObjective; in a message, only 100002 in place of 100001 tells
// them apart.
struct ActiveCommodityObjective : Objective {
    Text CommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityObjective : Objective {
    Text CommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuestGroupCompletedObjective : Objective {
    Text Group;

    // A message without field 1 thus gives 1 here, but 0 in the other objectives. If the field is
    // there, its value replaces the 1.
    QuestGroupCompletedObjective() { RequiredValue = 1; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownObjective : Objective {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
