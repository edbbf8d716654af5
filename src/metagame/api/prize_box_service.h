// Through which every feature shows what the player has won.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"

namespace Lexaro {

struct HarbixRewardModel;

// From where a box comes.
namespace PrizeBoxPlace {
inline constexpr const char *PURCHASE = "Purchase", *CHALLENGE = "Challenge", *INVENTORY = "Inventory",
                            *REWARDS_GRANTED = "RewardsGranted", *LEVEL_UP = "LevelUp", *INBOX = "Inbox",
                            *LOOT_CHEST_DISCLOSURE = "LootChestDisclosure", *DAILY_PUZZLE = "DailyPuzzle";
}

struct PrizeBoxPopupOpenedEvent {};

class IPrizeBoxService : public virtual IBaseService {
public:
    // What the server has granted: all that is loose, which is credited on this device, with what is in each box that has its
    // PrizeBoxId, then the card packs. Answers when the player has seen it all; with an error while others are being shown.
    // A box that is not opened waits for him in the inbox.
    virtual void Show(const Text& place, std::vector<Ref<HarbixRewardModel>> rewards,
        Answer<HarbixResponse<>> callback) = 0;
    virtual void SetLeagueBanner(bool showBanner) = 0;  // over the next box: it is the prize of a league
    // what it may hold, and at which odds
    virtual void ShowDisclosure(const Ref<HarbixRewardModel>& box) = 0;
};

}
