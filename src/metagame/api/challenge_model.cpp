/*
 * Combines a challenge's record from the server with points that the player has earned since.
 * Hydrate replaces the record, drops those local points and then checks the locks, which are read
 * from the new record. ApplyLocalEvent adds points on top until the next Hydrate sets Progress
 * back to the server's value.
 */
#include "metagame/api/challenge_model.h"

#include "base/culture.h"
#include "base/order.h"
#include "framework/assets/api/localizable_string.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "social/api/contacts.h"

namespace Lexaro {

void ChallengeModel::Hydrate(Ref<ChallengeDto> dto) {
    Dto = std::move(dto);
    Progress = SaturatedInt(Dto->Progress);
    UpdatedLocally = false;
    CheckAllLockTypes();
}

int ChallengeModel::TargetOpponentId() const {
    return ParseNumber<int>(Dto->Metadata.Get("TARGET_USER_ID")).value_or(0);
}

Ref<HarbixRewardModel> ChallengeModel::FirstPrize() const {
    return Dto->Rewards.empty()
        ? nullptr
        : Make<HarbixRewardModel>(Dto->Rewards[0]->CommodityKey, Dto->Rewards[0]->Quantity);
}

Text ChallengeModel::GetMeterLabel() const {
    return Format(
        "GENERIC_COUNT"_text.Localize(), Format("{0:N0}", Progress), Format("{0:N0}", ProgressGoal()));
}

bool ChallengeModel::ApplyLocalEvent(const ChallengeUpdatedLocalEvent& event) {
    if (event.ChallengeId != Id()) return false;
    // With a Progress of 40, 10 points and an expected total of 50 apply. If the server's 50 has
    // arrived first, 50 + 10 misses the total and the points are dropped.
    if (event.ExpectedTotal != 0 && event.ExpectedTotal != Progress + event.Progress) return false;
    Progress += event.Progress;
    UpdatedLocally = true;
    return true;
}

bool ChallengeModel::CheckAllLockTypes() {
    const bool wasLocked = Locked;
    if (Service<IDailyPointChestService> chests; IsChest() && chests->DPCAdsEnabled()) {
        // A free chest skips the ad lock entirely. While chest ads are off, chests take the other
        // branch and depend on their ClaimLockKey.
        const bool isFree =
            Service<IFacebookService>()->IsConnected() || Dto->Tier == ChallengeTier::NOVICE || IsFtueChest();
        Locked = !isFree && chests->CheckAdLock(ChallengeId());
    } else {
        Service<ILevelUpService> levels;
        Locked = !Dto->ClaimLockKey.Empty() &&
            levels->CheckFeatureLocked(levels->GetLockFromMetagameObject(Dto->ClaimLockKey));
    }
    return Locked != wasLocked;
}

int ChallengeModel::CompareTo(const ChallengeModel& other) const {
    const ChallengeDto& a = *Dto;
    const ChallengeDto& b = *other.Dto;
    if (a.SortPriority != b.SortPriority) return Sign(a.SortPriority <=> b.SortPriority);
    if (a.StartDate != b.StartDate) return Sign(b.StartDate <=> a.StartDate);
    // Without both dates, progress decides, which can form a circle. Take equal priorities and
    // starts: progress 1 ending Monday sorts before 2 without an end, 2 before 3 ending Tuesday,
    // but 3 before 1.
    if (a.Expiration && b.Expiration && a.Expiration != b.Expiration) {
        return Sign(b.Expiration <=> a.Expiration);
    }
    return Sign(Progress <=> other.Progress);
}

}
