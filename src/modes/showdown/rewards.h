// The rewards of a showdown: how the player sees them, and how they are claimed.
#pragma once
#include "metagame/api/rewarded_video_purchase_module.h"
#include "modes/showdown/event_model.h"

namespace Lexaro {

using ShowdownRewards = std::vector<Ref<HarbixRewardModel>>;

Ref<LineItemAdjustmentDto> MakeLineItem(const Text& commodityKey, int quantity);

// The rewards to be shown. Those that the player can't use now are left out.
ShowdownRewards ParseShowdownRewards(const std::vector<Ref<LineItemAdjustmentDto>>& lines);

// A row in the list of all rewards.
struct ShowdownRewardsItemModel : ModelBase {
    int Round = 0;  // from 1
    bool IsLastOne = false;
    ShowdownRewards Rewards;

    // Begins with the last round.
    static std::vector<Ref<ShowdownRewardsItemModel>> AllOf(const ShowdownEventModel& event);
};

class ShowdownRewardsController : public Tracked {
public:
    explicit ShowdownRewardsController(Ref<ShowdownEventModel> event);

    // Shows the rewards of the last completed round, and claims them when the player closes the popup.
    // Then it calls `onFinish`, even if the claim has failed. Only the winner of the tournament has
    // completed all rounds.
    void StartGetRewardsFlow(int roundsCompleted, OrderedMap<Text, Text> videoDetails, Action<> onFinish);

private:
    void ClaimRewards(ShowdownExitType exit, ShowdownClaimRewardsType type, const ShowdownRewards& expected);
    void UpdateInventory(const InventoryAdjustmentDto& granted);
    void FinishFlow();

    const Ref<ShowdownEventModel> _event;
    RewardedVideoPurchaseModule _bonusVideo;
    Action<> _onFinish;
};

}
