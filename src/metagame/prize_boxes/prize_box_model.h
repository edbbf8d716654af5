// What the prize box popup shows: the contents of chests, or rewards that come without a chest.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/model_base.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

class BaseVanityModel;

enum class PrizeBoxTiers : int32_t { Tier_0 = 0, TIER_1 = 1, TIER_2 = 2, TIER_3 = 3 };
ENUM_NAMES(PrizeBoxTiers, Tier_0, TIER_1, TIER_2, TIER_3)

PrizeBoxTiers ChestTier(const Text& styleId);
// Finds the archive with the chest's pictures. A style without pictures gets the default ones of its tier.
// For Tier_0, which has no chest, `archive` stays as it is.
Routine FindChestArchive(Text styleId, Text* archive);

// The higher the tier, the rarer the reward.
enum class PrizeBoxItemTiers : int32_t { NONE = 0, TIER_1 = 1, TIER_2 = 2, TIER_3 = 3 };
ENUM_NAMES(PrizeBoxItemTiers, NONE, TIER_1, TIER_2, TIER_3)

enum class PrizeBoxCompletionStates : int32_t { INCOMPLETE = 0, COMPLETING = 1, COMPLETED = 2 };
ENUM_NAMES(PrizeBoxCompletionStates, INCOMPLETE, COMPLETING, COMPLETED)

enum class PrizeBoxAdvertismentState : int32_t {
    ADVERT_DISABLED = 0,
    ADVERT_INIT = 1,
    ADVERT_IDLE = 4,
    ADVERT_PLAY = 5,
    ADVERT_DISMISS = 6
};
ENUM_NAMES(PrizeBoxAdvertismentState, ADVERT_DISABLED, ADVERT_INIT, ADVERT_IDLE, ADVERT_PLAY, ADVERT_DISMISS)

// What has added a reward to the box: the player's league, or a video.
enum class PrizeBoxPerk : int32_t { NONE = 0, LEAGUE = 1, VIDEO = 2 };

struct PrizeBoxRewardModel {
    Ref<HarbixRewardModel> RewardModel;
    PrizeBoxItemTiers RewardTier{};
    PrizeBoxPerk Perk{};
    bool EnableBonus = false;  // the player's league has raised the amount

    // ---- Progress ----
    // If the reward is a card of a tile, Parent is that tile, and the quantities count the tile's cards.
    // Otherwise they count what the player owns of the commodity, and QuantityMax is its cap (0 if it has
    // none).
    Ref<BaseVanityModel> Parent{};
    int QuantityStart = 0, QuantityEnd = 0, QuantityMax = 0;
    // All cards of the tile. Claimed is set for those that the player has, including this one.
    std::vector<Ref<HarbixRewardModel>> Siblings{};

    bool IsRare() const { return RewardTier >= PrizeBoxItemTiers::TIER_2; }
    PrizeBoxCompletionStates CompletionState() const;
};

// Offers the player more rewards for watching a video, after the contents of the box have been shown.
struct PrizeBoxAdvertismentModel : ModelBase {
    PrizeBoxAdvertismentState State{};
    Text Place;  // where the box comes from, one of PrizeBoxPlace
    Text RewardedAdId;
    Ref<HarbixRewardModel> VideoAdCardCommodity;  // the box from which the video's rewards are drawn
    Action<> AdsHandler;
    bool IsRewardedVideoFlowActive = false;  // the video's rewards have come into the box

    // Whether the player can still accept the offer, or the video is playing.
    bool IsPending() const {
        return State != PrizeBoxAdvertismentState::ADVERT_DISABLED &&
            State != PrizeBoxAdvertismentState::ADVERT_DISMISS;
    }
    void ChangeState(PrizeBoxAdvertismentState state) {
        State = state;
        RaiseChange();
    }
};

struct PrizeBoxModel : Object {
    Text CommodityKey;  // the chest, if all rewards come from one
    PrizeBoxTiers Tier{};
    Text Archive;  // with the pictures of the chest

    // ---- The player's league, if it has awarded or improved the box ----
    int LeagueBonus = 0;  // percent, added to stars
    Text LeagueName;
    Ref<AssetConfig> LeagueIcon;
    bool LeagueBanner = false;  // says that the box is a prize of the league

    std::vector<PrizeBoxRewardModel> Rewards;
    const Ref<PrizeBoxAdvertismentModel> AdvertismentModel = Make<PrizeBoxAdvertismentModel>();

    // Adds a reward. An amount of a currency is added to an earlier reward, if there is one for it.
    void AddReward(
        const Text& commodityKey, int quantity, PrizeBoxItemTiers tier = {}, PrizeBoxPerk perk = {});
    // Sorts by perk (rewards without one come first), then from common to rare, then from many to few.
    void SortRewards();
    // All rewards, with the quantities of each commodity added up.
    std::vector<Ref<HarbixRewardModel>> Summary() const;
    // Sets the progress of the rewards from index `firstIndex` on. To be called before they are credited.
    void CalculateProgress(size_t firstIndex);
};

}
