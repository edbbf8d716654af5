// Shows the player the rewards that the server has granted. All features of the game use this service.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"

namespace Lexaro {

struct HarbixRewardModel;

// Where the rewards come from.
namespace PrizeBoxPlace {
inline constexpr const char *PURCHASE = "Purchase", *CHALLENGE = "Challenge", *INVENTORY = "Inventory",
                            *REWARDS_GRANTED = "RewardsGranted", *LEVEL_UP = "LevelUp", *INBOX = "Inbox",
                            *LOOT_CHEST_DISCLOSURE = "LootChestDisclosure", *DAILY_PUZZLE = "DailyPuzzle";
}

// Raised each time rewards appear, so that loading screens can close.
struct PrizeBoxPopupOpenedEvent {};

class IPrizeBoxService : public virtual IBaseService {
public:
    // Shows rewards that the server has granted, and credits them on this device. Prize boxes are opened if
    // they have a PrizeBoxId; their contents are shown together with the loose rewards. Card packs come last.
    // Answers when the player has seen everything. If other rewards are being shown at the moment, answers
    // with an error, and opens the boxes and packs later. Boxes that remain closed are in the player's inbox.
    virtual void Show(const Text& place, std::vector<Ref<HarbixRewardModel>> rewards,
        Answer<HarbixResponse<>> callback) = 0;
    virtual void SetLeagueBanner(bool showBanner) = 0;  // the next rewards are the prize of a league
    // Shows what the box may contain, and how likely that is.
    virtual void ShowDisclosure(const Ref<HarbixRewardModel>& box) = 0;
};

}
