// The chests that a day's points fill, one after the other.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "metagame/api/challenge_model.h"

namespace Lexaro {

// Offline: none is left today
enum class DailyPointChestStates : int32_t { Online = 0, ReadyToCollect = 1, Offline = 2, Loading = 4 };
ENUM_NAMES(DailyPointChestStates, Online, ReadyToCollect, Offline, Loading)

struct DailyPointChestModel : ModelBase {
    Ref<ChallengeModel> CurrentChallenge;
    std::vector<Ref<ChallengeModel>> AvailableChallenges;  // the day's row
    std::optional<DateTime> ResetTime;
    DailyPointChestStates ChestState = DailyPointChestStates::Loading;

    // then the next one is on its way
    void Hydrate(Ref<ChallengeModel> assigned, std::optional<DateTime> nextRefill, bool isOpened = false);
    Ref<ChallengeModel> Shown() const;  // the current one, or else the last of the row; null without any
    bool IsCurrentChallenge(int index) const;
};

class IDailyPointChestService : public virtual IBaseService {
public:
    const Ref<DailyPointChestModel> Model = Make<DailyPointChestModel>();

    Ref<ChallengeModel> CurrentChallenge() const { return Model->CurrentChallenge; }
    bool IsOnline() const { return Model->ChestState == DailyPointChestStates::Online; }  // it takes points
    bool IsReadyToCollect() const {
        return Model->ChestState == DailyPointChestStates::ReadyToCollect && !CurrentChallenge()->Locked;
    }

    virtual bool IsBusy() const = 0;
    virtual void Collect(Answer<bool> collected) = 0;  // answers once the player has seen what was in it

    // ---- Where the server wants it, all chests but the first are opened by watching a video ----
    virtual bool DPCAdsEnabled() const = 0;
    virtual bool CheckAdLock(const Text& challengeId) const = 0;
    virtual void UnlockChallengeViaAd(const Text& challengeId, Answer<bool> unlocked) = 0;  // shows the video
};

}
