// Metagame objects, such as tiles and cards, and the requests that change them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/metagame.h"
#include "metagame/api/records/commodities.h"
#include "platform/foundation/api/records/response.h"

namespace Kindrel {

struct InventoryAdjustmentDto;
struct RewardModel;

}

namespace Harbix {

struct RuleDto;

}

namespace Lexaro {

// The header only declares these types, so code that looks inside the metadata, state or costs
// must include their headers too.
struct BaseMetadata;
struct BaseUserState;
struct CommodityCost;

struct AutoExchangeRequest : Record {
    // Collections are given by number here, whereas CompleteMetagameObjectRequest names its object
    // by a text key.
    std::vector<int> UpgradeableCollectionIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CompleteMetagameObjectRequest : Record {
    Text Key;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The player's side of an object: it holds progress and status and refers to the object by Key,
// while MetagameObjectDto holds the definition.
struct UserMetagameObjectDto : Record {
    Text Key;
    int Amount = 0;
    MetagameObjectStatus Status{};
    // Maps a number to a time, so a task is stored once, with a single completion time.
    OrderedMap<int, DateTime> TasksCompleted;
    // Keyed by time, so two changes with exactly the same time can't both be kept.
    OrderedMap<DateTime, MetagameObjectStatus> StatusHistory;
    int UserId = 0;
    // Held through the base type, so the actual kind of state has to be found at run time.
    Ref<BaseUserState> UserState;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Both fields are named after their types. The leading :: and namespace make the compiler look up
// the type instead of the member.
struct CompleteMetagameObjectResponse : Response {
    Ref<::Lexaro::UserMetagameObjectDto> UserMetagameObjectDto;
    Ref<::Kindrel::InventoryAdjustmentDto> InventoryAdjustmentDto;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EquipMetagameObjectRequest : Record {
    Text ParentKey;
    Text Key;
    // One record serves both directions: by default it equips, and true reverses that.
    bool Unequip = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ManifestRequest : Record {
    std::vector<int> RootIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds the number of its object in MetagameObjectId, so a task can be matched to it even outside
// the CompletionTasks list.
struct MetagameObjectTaskDto : Record {
    int Id = 0;
    int MetagameObjectId = 0;
    Text Name;
    Text Description;
    std::vector<Ref<RuleDto>> Rules;
    int Points = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MetagameObjectDto : LexaroCommodityMetadata {
    int Id = 0;
    Text Key;
    // ParentId and RootId are plain numbers, not references, so following them takes a lookup by
    // Id.
    int ParentId = 0;
    Text Name;
    Text PluralName;
    Text Description;
    bool Active = false;
    // Not optional, unlike the dates of CardCollectionsGachaEventDto, so absence can't be told
    // from the value itself.
    DateTime DateStart;
    DateTime DateEnd;
    ::Lexaro::MetagameObjectType MetagameObjectType{};
    Text CommodityCategory;
    std::vector<Ref<RuleDto>> EligibilityRules;
    std::vector<Ref<CommodityCost>> Costs;
    std::vector<Ref<MetagameObjectTaskDto>> CompletionTasks;
    std::vector<Ref<RewardModel>> CompletionRewards;
    // Points to the base type because the fields depend on the kind of object. Check the actual
    // type before reading them.
    Ref<BaseMetadata> Metadata;
    int RootId = 0;
    int Weight = 0;
    Text Title;
    DateTime DateModified;
    std::vector<Ref<RuleDto>> VisibilityRules;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ManifestResponse : Record {
    // A flat list: parents don't contain their children, so a tree has to be built from the
    // ParentId values.
    std::vector<Ref<MetagameObjectDto>> Objects;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
