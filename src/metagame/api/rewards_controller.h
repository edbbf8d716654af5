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

    // `rewardsObjects` are the models that the tiles on the screen show. ShowRewards can be called again
    // before it has answered.
    void ShowRewards(Rewards rewards, Rewards rewardsObjects, Text prizeBoxPlace, Answer<> callback);

private:
    struct Showing;
    void ShowNext(Ref<Showing> showing);
    void OpenBoxes(Ref<Showing> showing);

    Connection _boxOpened;
};

}
