// One box, or a handful of loose rewards, as it is shown.
#pragma once
#include "framework/mvvm/model_base.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

class BaseVanityModel;

enum class PrizeBoxTiers : int32_t { Tier_0 = 0, TIER_1 = 1, TIER_2 = 2, TIER_3 = 3 };
ENUM_NAMES(PrizeBoxTiers, Tier_0, TIER_1, TIER_2, TIER_3)

PrizeBoxTiers ChestTier(const Text& styleId);
// where its pictures are; a style without any looks like its tier's default
Routine FindChest(Text styleId, Text* archive);

// the higher, the rarer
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

enum class PrizeBoxPerk : int32_t { NONE = 0, LEAGUE = 1, VIDEO = 2 };  // what has added it to the box

struct PrizeBoxRewardModel {
    Ref<HarbixRewardModel> RewardModel;
    PrizeBoxItemTiers RewardTier{};
    PrizeBoxPerk Perk{};
    bool EnableBonus = false;  // his league has added to its amount

    // ---- What it fills: the tile of which it is a card, or the room that there is for its kind ----
    Ref<BaseVanityModel> Parent{};
    int QuantityStart = 0, QuantityEnd = 0, QuantityMax = 0;
    // the tile's cards; Claimed are those that he has with this one
    std::vector<Ref<HarbixRewardModel>> Siblings{};

    PrizeBoxCompletionStates CompletionState() const;
};

// More for a video, offered when the rest has been seen.
struct PrizeBoxAdvertismentModel : ModelBase {
    PrizeBoxAdvertismentState State{};
    Text Place;  // where the box was won
    Text RewardedAdId;
    Ref<HarbixRewardModel> VideoAdCardCommodity;  // whose odds hold
    Action<> AdsHandler;                          // plays the video

    bool IsPending() const {
        return State != PrizeBoxAdvertismentState::ADVERT_DISABLED &&
            State != PrizeBoxAdvertismentState::ADVERT_DISMISS;
    }
    bool IsRewardedVideoFlowActive = false;
    void ChangeState(PrizeBoxAdvertismentState state) { State = state, RaiseChange(); }
};

struct PrizeBoxModel : Object {
    Text CommodityKey;  // none for loose rewards
    PrizeBoxTiers Tier{};
    Text Archive;  // of the chest's pictures

    // ---- Of a box that was won in a league ----
    int LeagueBonus = 0;  // percent, for its stars
    Text LeagueName;
    Ref<AssetConfig> LeagueIcon;
    bool LeagueBanner = false;

    std::vector<PrizeBoxRewardModel> Rewards;
    const Ref<PrizeBoxAdvertismentModel> AdvertismentModel = Make<PrizeBoxAdvertismentModel>();

    // currencies add up
    void Add(const Text& commodityKey, int quantity, PrizeBoxItemTiers tier = {}, PrizeBoxPerk perk = {});
    void SortRewards();                 // the largest first, the rarest last, then the perks
    // equal ones of several boxes, or of a video, are one
    std::vector<Ref<HarbixRewardModel>> Summary() const;
    void ReckonProgress(size_t first);  // of the rewards from that one on, before they are credited
};

}
