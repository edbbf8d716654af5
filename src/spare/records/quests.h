// Records for the quests of other games of the platform. This game's quests have a model of their own (see
// metagame/api/quest_model.h).
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Forward declarations keep this header light. quests.cpp includes the headers for errors,
// inventory, prerequisites and objectives.
struct Error;
struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;
struct Objective;
struct Prerequisite;

struct ActivateQuestsRequest : Record {
    std::vector<Text> Keys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has room for successes and errors side by side, so a filled Activated list doesn't mean that the
// whole request succeeded; look at Errors too.
struct ActivateQuestsResponse : Record {
    std::vector<Text> Activated;
    OrderedMap<Text, Ref<Error>> Errors;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClaimQuestMilestoneResponse : Record {
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Besides the inventory change it lists ActivatedQuests, so completing one quest can report others
// that became active.
struct CompleteQuestResponse : Record {
    Ref<InventoryTransactionResponse> Inventory;
    std::vector<Text> ActivatedQuests;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuestMilestone : Record {
    Text Id;
    int RequiredValue = 0;
    std::vector<Ref<LineItemAdjustmentDto>> CommodityRewards;
    // Stays 0 unless set, which would be below a positive RequiredValue. Check for that before
    // treating the two as a range.
    int RequiredValueMax = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The definition of a quest, with no progress in it; that is in QuestProgressDto, so one
// definition can serve many players.
struct QuestDto : Record {
    Text Key;
    std::vector<Ref<Objective>> Objectives;
    std::vector<Ref<Prerequisite>> Triggers;
    std::vector<Ref<LineItemAdjustmentDto>> CommodityRewards;
    Text Group;
    // Each of the three dates can be missing on its own. Check each one before comparing it with
    // the current time.
    std::optional<DateTime> PublishEndDate;
    std::optional<DateTime> EnableDate;
    std::optional<DateTime> DisableDate;
    bool Repeatable = false;
    // Independent of Repeatable as far as the types go: a quest can be repeatable with no period
    // set, so don't read this on the strength of that flag.
    std::optional<TimeSpan> RecurrencePeriod;
    bool IsAssignable = false;
    // Milestones carry rewards of their own, apart from the CommodityRewards of the quest.
    std::vector<Ref<QuestMilestone>> Milestones;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuestGroupDto : Record {
    Text Key;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuestProgressDto : Record {
    // A count for each text key. Looking up a key that is missing isn't the same as finding a
    // stored 0.
    OrderedMap<Text, int> ObjectiveProgress;
    std::optional<DateTime> Expiration;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ReadyToClaimQuestMilestonesRequest : Record {
    std::vector<Text> Keys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Gives bare texts, without the quest they belong to or their rewards; those have to be looked up
// in the quest definitions.
struct ReadyToClaimQuestMilestonesResponse : Record {
    std::vector<Text> ReadyToClaimMilestones;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ReadyToClaimQuestsRequest : Record {
    std::vector<Text> Keys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ReadyToClaimQuestsResponse : Record {
    std::vector<Text> ReadyToClaim;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Declared but never defined here, so just the specialization below can be created. Using other
// arguments where a complete type is needed fails to compile.
template <class...>
struct QuestManifestResponse;
template <>
struct QuestManifestResponse<QuestDto, QuestGroupDto> : Record {
    // The map has a text key and QuestDto has a Key too, so code that builds this should keep them
    // equal.
    OrderedMap<Text, Ref<QuestDto>> Quests;
    Text Version;
    OrderedMap<Text, Ref<QuestGroupDto>> Groups;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class...>
struct QuestStatusResponse;
// Fixes the progress type to QuestProgressDto. A different progress type needs a specialization of
// its own, with its own static record.
template <>
struct QuestStatusResponse<QuestProgressDto> : Record {
    OrderedSet<Text> Completed;
    OrderedSet<Text> ReadyToClaim;
    // Active quests bring their progress along, while the three sets around it hold just texts.
    // The containers are independent, so moving a quest from Active to ReadyToClaim takes a
    // removal as well as an insertion.
    OrderedMap<Text, Ref<QuestProgressDto>> Active;
    OrderedSet<Text> ReadyToClaimMilestone;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
