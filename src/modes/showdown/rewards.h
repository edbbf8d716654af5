// What a showdown brings, and how it is handed over.
#pragma once
#include "metagame/api/rewarded_video_purchase_module.h"
#include "modes/showdown/event_model.h"

namespace Lexaro {

using ShowdownRewards = std::vector<Ref<HarbixRewardModel>>;

Ref<LineItemAdjustmentDto> LineOf(const Text& commodityKey, int quantity);

// As they are shown: without what the player could not use now.
ShowdownRewards ParseShowdownRewards(const std::vector<Ref<LineItemAdjustmentDto>>& lines);

// A row of the table of prizes.
struct ShowdownRewardsItemModel : ModelBase {
    int Round = 0;  // from 1
    bool IsLastOne = false;
    ShowdownRewards Rewards;

    // the last round first
    static std::vector<Ref<ShowdownRewardsItemModel>> AllOf(const ShowdownEventModel& event);
};

class ShowdownRewardsController : public Tracked {
public:
    explicit ShowdownRewardsController(Ref<ShowdownEventModel> event);

    // Shows and claims those of the last round that he has come through; all of them has only the winner.
    void StartGetRewardsFlow(int roundsCompleted, OrderedMap<Text, Text> videoDetails, Action<> onFinish);

private:
    void Claim(ShowdownExitType exit, ShowdownClaimRewardsType type, const ShowdownRewards& expected);
    void UpdateInventory(const InventoryAdjustmentDto& granted);
    void Finish();

    const Ref<ShowdownEventModel> _event;
    RewardedVideoPurchaseModule _bonusVideo;
    Action<> _onFinish;
};

}
