#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct Prerequisite : Record {
    Text Id;

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct AndPrerequisite : Prerequisite {
    std::vector<Ref<Prerequisite>> Prerequisites;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityOwnedPrerequisite : Prerequisite {
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NeverChangedNamePrerequisite : Prerequisite {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NeverConnectedToFacebookPrerequisite : Prerequisite {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NotConnectedToFacebookPrerequisite : Prerequisite {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OrPrerequisite : Prerequisite {
    std::vector<Ref<Prerequisite>> Prerequisites;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerLevelPrerequisite : Prerequisite {
    int Level = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuestCompletedPrerequisite : Prerequisite {
    Text QuestKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuestGroupCompletedPrerequisite : Prerequisite {
    Text Group;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuestObjectivesCompletedPrerequisite : Prerequisite {
    Text QuestKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RandomIntervalPrerequisite : Prerequisite {
    DateTime StartDate;
    TimeSpan Period;
    int Combinations = 0;
    std::vector<int> ActiveOn;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownPrerequisite : Prerequisite {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
