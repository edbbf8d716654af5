/*
 * Collects the rewards of a box and works out what the popup shows about them. Rewards is the
 * shared state, and the order of calls matters: first AddReward(), then SortRewards(), then
 * CalculateProgress(). The progress of a line builds on the lines before it, and isn't updated if
 * an amount is merged or moved later.
 */
#include "metagame/prize_boxes/prize_box_model.h"

#include "base/awaited.h"
#include "framework/assets/api/asset_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/reward_sums.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// A style id begins with the name of its tier, so "TIER_2_X" gives TIER_2. Any other id counts as
// having no chest.
PrizeBoxTiers ChestTier(const Text& styleId) {
    for (auto tier : EnumValues<PrizeBoxTiers>()) {
        if (styleId.View().starts_with(EnumName(tier).View())) return tier;
    }
    return PrizeBoxTiers::Tier_0;
}

// The chests of special events are large. Their archives, under dlc/, are downloaded when they are needed.
Routine FindChestArchive(Text styleId, Text* archive) {
    const auto tier = ChestTier(styleId);
    if (tier == PrizeBoxTiers::Tier_0) co_return;
    // Only the third tier has event chests: "TIER_3_META" leads to
    // "dlc/prizebox/TIER_3_META/animation.ab", but "TIER_1_META" to "prizebox/TIER_1_META.ab".
    const bool isEventChest =
        tier == PrizeBoxTiers::TIER_3 && styleId.View().find("META") != std::string_view::npos;
    *archive = isEventChest ? Concat("dlc/prizebox/", styleId, "/animation.ab")
                            : Concat("prizebox/", styleId, ".ab");
    // `archive` may be written again after this wait, so it must outlive the routine.
    Awaited<bool> exists;
    Connection existsCheck =
        Service<IAssetService>()->CheckIfAssetExistsInBundle({"Body", *archive}, exists.Callback());
    if (co_await exists) co_return;
    Log::Warn("PrizeBoxService.Invalid Manifest", {{"style_id", styleId}});
    *archive = Concat("prizebox/", EnumName(tier), "_DEFAULT.ab");
}

static bool IsCombinable(const HarbixRewardModel& reward) {
    const auto type = reward.RewardType();
    return reward.IsCurrency() || reward.IsThemedCoin() || type == PrizeBoxRewardType::LEXARO_MASTERS ||
        type == PrizeBoxRewardType::MASTER_COIN;
}

static PrizeBoxItemTiers ParseVanityRarity(const BaseVanityModel& model) {
    using enum PrizeBoxItemTiers;
    // NONE never lowers anything, since AddReward() takes the higher of this and the tier it was
    // given.
    if (model.ParentId == 0) return NONE;
    if (model.Rarity >= MetagameRarity::EPIC) return TIER_3;
    return model.Rarity == MetagameRarity::RARE ? TIER_2 : TIER_1;
}

PrizeBoxCompletionStates PrizeBoxRewardModel::CompletionState() const {
    using enum PrizeBoxCompletionStates;
    // Tested first, so that only the reward that fills the last gap is COMPLETING. With a maximum
    // of 10, 4 to 7 is INCOMPLETE, 4 to 10 COMPLETING and 10 to 10 COMPLETED. Without a maximum,
    // the result is COMPLETED.
    if (QuantityStart >= QuantityMax) return COMPLETED;
    return QuantityEnd >= QuantityMax ? COMPLETING : INCOMPLETE;
}

void PrizeBoxModel::AddReward(
    const Text& commodityKey, int quantity, PrizeBoxItemTiers tier, PrizeBoxPerk perk) {
    if (quantity <= 0) return;
    if (!Service<IHarbixCommodityService>()->CheckCommodityKey(commodityKey)) {
        return Log::Warn("Failed GetCommodity", {{"reward_item_id", commodityKey}});
    }
    const auto reward = Make<HarbixRewardModel>(commodityKey, quantity);
    if (auto cosmetic = Service<IVanityService>()->GetBaseVanityModelByKey(commodityKey)) {
        tier = std::max(tier, ParseVanityRarity(*cosmetic));
    } else if (reward->CategoryKey == "Cards" && Service<ICollectionsService>()->FeatureEnabled()) {
        // A card that belongs to no tile is left out while albums are enabled.
        return;
    }

    auto existing = std::ranges::find_if(Rewards,
        [&](auto& line) { return line.RewardModel->CommodityKey == commodityKey && line.Perk == perk; });
    // 50 gems and then 30 with the same perk become one line of 80. Rewards of the league always
    // keep a line of their own.
    if (existing == Rewards.end() || !IsCombinable(*reward) || perk == PrizeBoxPerk::LEAGUE) {
        return Rewards.push_back({reward, tier, perk});
    }
    existing->RewardModel->Quantity += quantity;
    existing->RewardTier = std::max(existing->RewardTier, tier);
}

void PrizeBoxModel::SortRewards() {
    std::ranges::stable_sort(Rewards, {}, [](auto& reward) {
        // The minus puts 100 before 20. Complete ties stay in the order in which they were added.
        return std::tuple(reward.Perk, reward.RewardTier, -reward.RewardModel->Quantity);
    });
}

std::vector<Ref<HarbixRewardModel>> PrizeBoxModel::Summary() const {
    return SumUpRewards(Rewards | std::views::transform(&PrizeBoxRewardModel::RewardModel));
}

// The quantities of a tile are added to the line, so each line may be calculated only once. Lines
// before `firstIndex` aren't counted as owned here.
void PrizeBoxModel::CalculateProgress(size_t firstIndex) {
    Service<IVanityService> vanity;
    // The amounts of the rewards so far. They count as owned, although they haven't been credited yet.
    std::map<Text, int> earlierAmounts;
    auto ownedAmount = [&](const Text& key) {
        return Service<ILexaroProfileService>()->GetInventory(key) + earlierAmounts[key];
    };

    for (auto& line : std::span(Rewards).subspan(firstIndex)) {
        auto& reward = *line.RewardModel;
        const Text key = reward.CapacityCommodityKey();
        const auto card = vanity->GetTileCardModel(key);
        if (card) line.Parent = vanity->GetBaseVanityModelByRefId(card->ParentId);
        if (!line.Parent) {
            line.QuantityMax = HarbixRewardModel(key, 1).Capacity.value_or(0);
            // With 8 owned and a cap of 10, rewards of 1 and 3 go from 8 to 9 and from 9 to 10.
            // Without a cap, all three numbers are 0.
            line.QuantityStart = std::min(ownedAmount(key), line.QuantityMax);
            line.QuantityEnd = std::min(ownedAmount(key) + reward.Quantity, line.QuantityMax);
        } else {
            // Each card is capped by itself, so spare parts of one don't fill another. If two
            // cards need 4 and 6, the player has 4 and 2, and 3 of the second arrive, the line
            // goes from 6 to 9 of 10.
            for (auto& sibling :
                vanity->GetBaseVanityModelsByParentId(card->ParentId, line.Parent->CategoryKey)) {
                const int needed = sibling->PartsTotalNeeded;
                const int before = ownedAmount(sibling->CommodityKey);
                const int after = before + (sibling->CommodityKey == key ? reward.Quantity : 0);
                line.QuantityMax += needed;
                line.QuantityStart += std::min(before, needed);
                line.QuantityEnd += std::min(after, needed);
                auto& shownCard =
                    line.Siblings.emplace_back(Make<HarbixRewardModel>(sibling->CommodityKey, after));
                shownCard->Claimed = after >= needed;
            }
        }
        // Comes last, so that the line doesn't count its own amount twice.
        earlierAmounts[key] += reward.Quantity;
    }
}

}
