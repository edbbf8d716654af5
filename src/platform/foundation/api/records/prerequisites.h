#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

enum class PrerequisiteStateType { Incremental = 0, Volatile = 1 };

// A condition on the player.
struct Prerequisite : Record {
    Text Id;  // within its owner: a quest's trigger, a store listing

    PrerequisiteStateType StateType() const;  // what is Volatile may cease to be met
    // the same for equal conditions of all owners, "KD.2.Gems.500"; absent where there is none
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

struct RandomIntervalPrerequisite : Prerequisite {
    DateTime StartDate;
    TimeSpan Period;
    int Combinations = 0;
    std::vector<int> ActiveOn;

    // The variant that holds throughout the period, on every device: 0 to Combinations - 1; -1 before the start.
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
