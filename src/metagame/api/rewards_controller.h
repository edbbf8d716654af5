// Shows the rewards that the server has just granted, and credits the loose ones on this device. Currencies
// fly one after the other from their tiles on the screen to the counters. Then chests, card packs and
// cosmetics are opened together. Each feature's service has a controller of its own.
#pragma once
#include "base/answer.h"
#include "metagame/api/commodity_model.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class RewardsController : public Tracked {
public:
    using Rewards = std::vector<Ref<HarbixRewardModel>>;
    ~RewardsController();

    // `tileRewards` are the models that the tiles on the screen show. Answers when the player has seen all
    // rewards. ShowRewards can be called again before that.
    void ShowRewards(Rewards rewards, Rewards tileRewards, Text prizeBoxPlace, Answer<> callback);

private:
    struct RewardSequence;
    // Shows the rewards from the next one on. Called again when a reward has arrived at its counter.
    void ShowNextReward(Ref<RewardSequence> sequence);
    void ShowBoxedRewards(Ref<RewardSequence> sequence);

    Connection _boxPopupOpened;
};

}
