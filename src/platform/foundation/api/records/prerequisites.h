// Conditions that a player must meet, for example to get a quest or an offer.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

enum class PrerequisiteStateType { Incremental = 0, Volatile = 1 };

struct Prerequisite : Record {
    Text Id;  // unique within the quest or offer that has it

    PrerequisiteStateType StateType() const;  // Volatile if a player can stop meeting the condition
    // Equal conditions have the same global id, such as "KD.2.Gems.500". It is absent for types without one.
    Text GlobalId() const;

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

// Is met during some periods, which are chosen at random.
struct RandomIntervalPrerequisite : Prerequisite {
    DateTime StartDate;
    TimeSpan Period;
    int Combinations = 0;
    std::vector<int> ActiveOn;

    // Returns a random number from 0 to Combinations - 1. It is the same throughout a period and on all
    // devices. Before StartDate, returns -1.
    int GetActiveCombination(DateTime now) const;
    bool IsActive(DateTime now) const {
        return std::ranges::find(ActiveOn, GetActiveCombination(now)) != ActiveOn.end();
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnknownPrerequisite : Prerequisite {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
