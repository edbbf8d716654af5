#include "modes/api/records/challenges.h"

#include "base/order.h"
#include "education/api/enums/exercises.h"
#include "modes/api/enums/challenges.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/records/game.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

RECORD(ChallengeInventoryAdjustmentsDto, ChallengeId = 1, Adjustments = 2);
RECORD(ChallengeAcknowledgedResponse, ChallengeInventoryAdjustments = 101);
RECORD(ChallengeAssetsDto, AssetBundle = 1, LobbyIconAssetName = 2, RedemptionIconAssetName = 3);
RECORD(ChallengeDismissResponse, ChallengeInventoryAdjustments = 101);
RECORD(ChallengeMilestoneDto, Milestone = 1, NotifyPlayer = 2, Rewards = 3, EligibilityRules = 4, CanPurchase = 5);
RECORD(ChallengeDto, Id = 1, Label = 2, Description = 3, Goal = 4, Progress = 5, Rewards = 6, Expiration = 7, ChallengeAssets = 8,
    Type = 9, ActionText = 10, ActionDeepLink = 11, Tier = 12, RedemptionDescription = 14, ClaimLockKey = 15,
    ActionsFromNewGames = 16, StyleId = 17, Subtasks = 18, Extensions = 19, Milestones = 20, SortPriority = 21, DisplayStyle = 22,
    AcknowledgedProgress = 23, ChallengeId = 24, ProgressEligibility = 25, StartDate = 26, RedeemedDate = 27, Metadata = 28);

int ChallengeDto::CompareTo(const ChallengeDto& other) const {
    static constexpr double MinDifference = 0.01;
    auto key = [](const ChallengeDto& dto) {
        return std::tuple(dto.Tier != ChallengeTier::FTUE, dto.Tier, dto.IsExpired(), !dto.IsComplete(),
            dto.Expiration.value_or(DateTime::Max()));
    };
    if (auto order = key(*this) <=> key(other); order != 0) return Sign(order);
    const double lead = Progress / Goal - other.Progress / other.Goal;
    if (lead > MinDifference) return -1;
    return lead < -MinDifference ? 1 : 0;
}

RECORD(FtueQuestPushConfig, HoursExpirationWarning = 1, AlmostDoneThreshold = 2, SecondsAlmostDoneDelay = 3);

Ref<FtueQuestPushConfig> FtueQuestPushConfig::Default() {
    auto config = Make<FtueQuestPushConfig>();
    config->HoursExpirationWarning = 2;
    config->AlmostDoneThreshold = 1;
    config->SecondsAlmostDoneDelay = 5;
    return config;
}

RECORD(ChallengesGetResponse, Challenges = 101, NextRefill = 102);
RECORD(DailyPointsManifestResponse, Challenges = 101);
RECORD(MultiChallengeDismissRequest, ChallengeIds = 1);
RECORD(PurchaseChallengeProgressRequest, ChallengeId = 1, Milestone = 2, ListingId = 3);
RECORD(ChallengesAssignedDomainEvent, Challenges = 1);
RECORD(ChallengeUpdatedDomainEvent, Challenge = 1, MilestoneAchieved = 2);

}
