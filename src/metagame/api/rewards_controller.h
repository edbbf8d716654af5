// Shows what the server has just granted, and credits the loose part of it on this device. Currencies fly up from their
// tiles one after the other; chests, packs and adornments are then opened together. A feature's service keeps one.
#pragma once
#include "base/answer.h"
#include "metagame/api/commodity_model.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class RewardsController : public Tracked {
public:
    using Rewards = std::vector<Ref<HarbixRewardModel>>;
    ~RewardsController();

    // `rewardsObjects` are the models that tiles on the screen show. Calls may overlap.
    void ShowRewards(Rewards rewards, Rewards rewardsObjects, Text prizeBoxPlace, Answer<> callback);

private:
    struct Showing;
    void ShowNext(Ref<Showing> showing);
    void OpenBoxes(Ref<Showing> showing);

    Connection _boxOpened;
};

}
