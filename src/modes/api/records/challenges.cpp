#include "modes/api/records/challenges.h"

#include "base/order.h"
#include "education/api/enums/exercises.h"
#include "modes/api/enums/challenges.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/records/game.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

const RecordType ChallengeInventoryAdjustmentsDto::record = RecordType::Of<ChallengeInventoryAdjustmentsDto>("ChallengeInventoryAdjustmentsDto", nullptr, {
    {1, "ChallengeId", &ChallengeInventoryAdjustmentsDto::ChallengeId},
    {2, "Adjustments", &ChallengeInventoryAdjustmentsDto::Adjustments},
});

const RecordType ChallengeAcknowledgedResponse::record = RecordType::Of<ChallengeAcknowledgedResponse>("ChallengeAcknowledgedResponse", &Response::record, {
    {101, "ChallengeInventoryAdjustments", &ChallengeAcknowledgedResponse::ChallengeInventoryAdjustments},
});

const RecordType ChallengeAssetsDto::record = RecordType::Of<ChallengeAssetsDto>("ChallengeAssetsDto", nullptr, {
    {1, "AssetBundle", &ChallengeAssetsDto::AssetBundle},
    {2, "LobbyIconAssetName", &ChallengeAssetsDto::LobbyIconAssetName},
    {3, "RedemptionIconAssetName", &ChallengeAssetsDto::RedemptionIconAssetName},
});

const RecordType ChallengeDismissResponse::record = RecordType::Of<ChallengeDismissResponse>("ChallengeDismissResponse", &Response::record, {
    {101, "ChallengeInventoryAdjustments", &ChallengeDismissResponse::ChallengeInventoryAdjustments},
});

const RecordType ChallengeMilestoneDto::record = RecordType::Of<ChallengeMilestoneDto>("ChallengeMilestoneDto", nullptr, {
    {1, "Milestone", &ChallengeMilestoneDto::Milestone},
    {2, "NotifyPlayer", &ChallengeMilestoneDto::NotifyPlayer},
    {3, "Rewards", &ChallengeMilestoneDto::Rewards},
    {4, "EligibilityRules", &ChallengeMilestoneDto::EligibilityRules},
    {5, "CanPurchase", &ChallengeMilestoneDto::CanPurchase},
});

const RecordType ChallengeDto::record = RecordType::Of<ChallengeDto>("ChallengeDto", nullptr, {
    {1, "Id", &ChallengeDto::Id},
    {2, "Label", &ChallengeDto::Label},
    {3, "Description", &ChallengeDto::Description},
    {4, "Goal", &ChallengeDto::Goal},
    {5, "Progress", &ChallengeDto::Progress},
    {6, "Rewards", &ChallengeDto::Rewards},
    {7, "Expiration", &ChallengeDto::Expiration},
    {8, "ChallengeAssets", &ChallengeDto::ChallengeAssets},
    {9, "Type", &ChallengeDto::Type},
    {10, "ActionText", &ChallengeDto::ActionText},
    {11, "ActionDeepLink", &ChallengeDto::ActionDeepLink},
    {12, "Tier", &ChallengeDto::Tier},
    {14, "RedemptionDescription", &ChallengeDto::RedemptionDescription},
    {15, "ClaimLockKey", &ChallengeDto::ClaimLockKey},
    {16, "ActionsFromNewGames", &ChallengeDto::ActionsFromNewGames},
    {17, "StyleId", &ChallengeDto::StyleId},
    {18, "Subtasks", &ChallengeDto::Subtasks},
    {19, "Extensions", &ChallengeDto::Extensions},
    {20, "Milestones", &ChallengeDto::Milestones},
    {21, "SortPriority", &ChallengeDto::SortPriority},
    {22, "DisplayStyle", &ChallengeDto::DisplayStyle},
    {23, "AcknowledgedProgress", &ChallengeDto::AcknowledgedProgress},
    {24, "ChallengeId", &ChallengeDto::ChallengeId},
    {25, "ProgressEligibility", &ChallengeDto::ProgressEligibility},
    {26, "StartDate", &ChallengeDto::StartDate},
    {27, "RedeemedDate", &ChallengeDto::RedeemedDate},
    {28, "Metadata", &ChallengeDto::Metadata},
});

int ChallengeDto::CompareTo(const ChallengeDto& other) const {
    auto key = [](const ChallengeDto& dto) {
        return std::tuple(dto.Tier != ChallengeTier::FTUE, dto.Tier, dto.IsExpired(), !dto.IsComplete(), dto.Expiration.value_or(DateTime::Max()));
    };
    if (auto order = key(*this) <=> key(other); order != 0) return Sign(order);
    const double ahead = Progress / Goal - other.Progress / other.Goal;
    return ahead > 0.01 ? -1 : ahead < -0.01 ? 1 : 0;
}

const RecordType FtueQuestPushConfig::record = RecordType::Of<FtueQuestPushConfig>("FtueQuestPushConfig", nullptr, {
    {1, "HoursExpirationWarning", &FtueQuestPushConfig::HoursExpirationWarning},
    {2, "AlmostDoneThreshold", &FtueQuestPushConfig::AlmostDoneThreshold},
    {3, "SecondsAlmostDoneDelay", &FtueQuestPushConfig::SecondsAlmostDoneDelay},
});

Ref<FtueQuestPushConfig> FtueQuestPushConfig::Default() {
    auto config = Make<FtueQuestPushConfig>();
    config->HoursExpirationWarning = 2;
    config->AlmostDoneThreshold = 1;
    config->SecondsAlmostDoneDelay = 5;
    return config;
}

const RecordType ChallengesGetResponse::record = RecordType::Of<ChallengesGetResponse>("ChallengesGetResponse", &Response::record, {
    {101, "Challenges", &ChallengesGetResponse::Challenges},
    {102, "NextRefill", &ChallengesGetResponse::NextRefill},
});

const RecordType DailyPointsManifestResponse::record = RecordType::Of<DailyPointsManifestResponse>("DailyPointsManifestResponse", &Response::record, {
    {101, "Challenges", &DailyPointsManifestResponse::Challenges},
});

const RecordType MultiChallengeDismissRequest::record = RecordType::Of<MultiChallengeDismissRequest>("MultiChallengeDismissRequest", nullptr, {
    {1, "ChallengeIds", &MultiChallengeDismissRequest::ChallengeIds},
});

const RecordType PurchaseChallengeProgressRequest::record = RecordType::Of<PurchaseChallengeProgressRequest>("PurchaseChallengeProgressRequest", nullptr, {
    {1, "ChallengeId", &PurchaseChallengeProgressRequest::ChallengeId},
    {2, "Milestone", &PurchaseChallengeProgressRequest::Milestone},
    {3, "ListingId", &PurchaseChallengeProgressRequest::ListingId},
});

const RecordType ChallengesAssignedDomainEvent::record = RecordType::Of<ChallengesAssignedDomainEvent>("ChallengesAssignedDomainEvent", nullptr, {
    {1, "Challenges", &ChallengesAssignedDomainEvent::Challenges},
});

const RecordType ChallengeUpdatedDomainEvent::record = RecordType::Of<ChallengeUpdatedDomainEvent>("ChallengeUpdatedDomainEvent", nullptr, {
    {1, "Challenge", &ChallengeUpdatedDomainEvent::Challenge},
    {2, "MilestoneAchieved", &ChallengeUpdatedDomainEvent::MilestoneAchieved},
});

}
