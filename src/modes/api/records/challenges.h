// Records for challenges, which include quests, daily chests and weekly exercises.
#pragma once
#include "platform/foundation/api/setting.h"
#include "base/record.h"
#include "education/api/enums/exercises.h"
#include "modes/api/enums/challenges.h"
#include "platform/foundation/api/records/response.h"

namespace Kindrel {

struct InventoryAdjustmentDto;

}

namespace Harbix {

struct RuleDto;

}

namespace Lexaro {

struct Prize;

struct ChallengeInventoryAdjustmentsDto : Record {
    Text ChallengeId;
    Ref<InventoryAdjustmentDto> Adjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeAcknowledgedResponse : Response {
    std::vector<Ref<ChallengeInventoryAdjustmentsDto>> ChallengeInventoryAdjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeAssetsDto : Record {
    Text AssetBundle;
    Text LobbyIconAssetName;
    Text RedemptionIconAssetName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeDismissResponse : Response {
    std::vector<Ref<ChallengeInventoryAdjustmentsDto>> ChallengeInventoryAdjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeMilestoneDto : Record {
    int Milestone = 0;
    bool NotifyPlayer = false;
    std::vector<Ref<Prize>> Rewards;
    std::vector<Ref<RuleDto>> EligibilityRules;
    bool CanPurchase = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeDto : Record {
    Text Id;
    Text Label;
    Text Description;
    double Goal = 0;
    double Progress = 0;
    std::vector<Ref<Prize>> Rewards;
    std::optional<DateTime> Expiration;
    Ref<ChallengeAssetsDto> ChallengeAssets;
    ChallengeType Type{};
    Text ActionText;
    Text ActionDeepLink = "/home_lobby";
    ChallengeTier Tier{};
    Text RedemptionDescription;
    Text ClaimLockKey;
    int ActionsFromNewGames = 0;
    Text StyleId;
    std::vector<Text> Subtasks;
    int Extensions = 0;
    std::vector<Ref<ChallengeMilestoneDto>> Milestones;
    int SortPriority = 0;
    ChallengeDisplayStyle DisplayStyle{};
    double AcknowledgedProgress = 0;
    int ChallengeId = 0;
    std::vector<Ref<RuleDto>> ProgressEligibility;
    std::optional<DateTime> StartDate;
    std::optional<DateTime> RedeemedDate;
    OrderedMap<Text, Text> Metadata;

    bool IsComplete() const { return Goal <= Progress; }
    bool IsExpired() const { return Expiration && *Expiration <= DateTime::UtcNow(); }
    bool Equals(const ChallengeDto& other) const { return Id == other.Id; }
    size_t Hash() const { return std::hash<Text>()(Id); }
    // Sorts by tier, completion, expiration and progress. This isn't a strict order, because small
    // differences in progress are ignored.
    int CompareTo(const ChallengeDto& other) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// When the player is reminded of the first quest: some time before it expires, and when few steps are left.
struct FtueQuestPushConfig : Record {
    int HoursExpirationWarning = 0;
    int AlmostDoneThreshold = 0;  // the number of steps that are left
    int SecondsAlmostDoneDelay = 0;

    static Ref<FtueQuestPushConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengesGetResponse : Response {
    std::vector<Ref<ChallengeDto>> Challenges;
    DateTime NextRefill;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPointsManifestResponse : Response {
    std::vector<Ref<ChallengeDto>> Challenges;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MultiChallengeDismissRequest : Record {
    std::vector<Text> ChallengeIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PurchaseChallengeProgressRequest : Record {
    Text ChallengeId;
    int Milestone = 0;
    Text ListingId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengesAssignedDomainEvent : Record {
    using ServerEventData = ChallengesAssignedDomainEvent;
    std::vector<Ref<ChallengeDto>> Challenges;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeUpdatedDomainEvent : Record {
    using ServerEventData = ChallengeUpdatedDomainEvent;
    Ref<ChallengeDto> Challenge;
    bool MilestoneAchieved = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
inline const Setting<Ref<FtueQuestPushConfig>> FirstQuestNotices{
    "ftue-quest-push-config", FtueQuestPushConfig::Default};
}

}
