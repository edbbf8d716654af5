// Makes the daily chests out of the player's challenges, and opens them.
#pragma once
#include "framework/mvvm/of_player.h"
#include "match/board/api/board_leave.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/challenges/challenges_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

struct DailyChestsOfPlayer {
    bool _isBusy = false;
    Text _openedChestId;  // the id of a chest that the player has opened, but that is still assigned
};

class DailyPointChestService final : public BaseService,
                                     OfPlayer<DailyChestsOfPlayer>,
                                     public IDailyPointChestService,
                                     public Tracked {
public:
    bool IsBusy() const override { return _isBusy; }
    void Collect(Answer<bool> collected) override;

    bool DPCAdsEnabled() const override;
    bool CheckAdLock(const Text& challengeId) const override;
    void UnlockChallengeViaAd(const Text& challengeId, Answer<bool> unlocked) override;

private:
    void Init() override;
    void Refresh();
    void StopWaiting();
    void ScheduleChestAvailablePushNotification();

    // The player can't leave the board while a chest is being opened.
    BoardLeaveHelper _boardLeave{[this] { return !_isBusy; }, ELeaveBoardPriority::MEDIUM};
    Service<ChallengesService> _challenges;
};

}
