// The daily chests. The points that the player earns in a day fill them one after the other.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "metagame/api/challenge_model.h"

namespace Lexaro {

// Online: the chest is being filled. Offline: no chest is left today.
enum class DailyPointChestStates : int32_t { Online = 0, ReadyToCollect = 1, Offline = 2, Loading = 4 };
ENUM_NAMES(DailyPointChestStates, Online, ReadyToCollect, Offline, Loading)

struct DailyPointChestModel : ModelBase {
    Ref<ChallengeModel> CurrentChallenge;
    std::vector<Ref<ChallengeModel>> AvailableChallenges;  // all chests of the day
    std::optional<DateTime> ResetTime;
    DailyPointChestStates ChestState = DailyPointChestStates::Loading;

    // `isOpened` means that the player has opened this chest, and that the next one hasn't been assigned yet.
    void Hydrate(Ref<ChallengeModel> assigned, std::optional<DateTime> nextRefill, bool isOpened = false);
    Ref<ChallengeModel> ShownChallenge()
        const;  // the current chest, or else the last one of the day, or null
    bool IsCurrentChallenge(int index) const;
};

class IDailyPointChestService : public virtual IBaseService {
public:
    const Ref<DailyPointChestModel> Model = Make<DailyPointChestModel>();

    Ref<ChallengeModel> CurrentChallenge() const { return Model->CurrentChallenge; }
    // Whether the current chest is being filled.
    bool IsOnline() const { return Model->ChestState == DailyPointChestStates::Online; }
    bool IsReadyToCollect() const {
        return Model->ChestState == DailyPointChestStates::ReadyToCollect && !CurrentChallenge()->Locked;
    }

    virtual bool IsBusy() const = 0;
    virtual void Collect(Answer<bool> collected) = 0;  // answers when the player has seen the contents

    // ---- If the server's settings say so, a video unlocks each chest except the first ----
    virtual bool DPCAdsEnabled() const = 0;
    virtual bool CheckAdLock(const Text& challengeId) const = 0;
    virtual void UnlockChallengeViaAd(const Text& challengeId, Answer<bool> unlocked) = 0;  // shows the video
};

}
