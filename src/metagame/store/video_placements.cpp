/*
 * Maps the storefront of an item to the ad placement of its video, using a table of name prefixes.
 */
#include "metagame/store/video_placements.h"

#include "metagame/api/purchase_item.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {

Text VideoPlacementOf(const PurchaseItemModel& item) {
    using namespace StoreFrontContexts;
    using namespace AdsPlacement;
    // Each entry begins with a storefront's name, or with the beginning of several names.
    static constexpr std::pair<std::string_view, const char*> places[] = {
        {FreeOffers, STORE_REWARDED},
        {"Upsell", OUT_OF_CURRENCY_REWARDED},
        {ShowdownAdEntry, SHOWDOWN_ENTRY_REWARDED},
        {ShowdownImprovedRewards, SHOWDOWN_REWARDS_IMPROVED},
        {CooldownBypassAdventures, ADVENTURES_COOLDOWN_REWARDED},
        {AdventuresRoundExtension, ROUND_EXTENSION_REWARDED_ADVENTURES},
        {OvertimeUpsellGauntlet, ROUND_EXTENSION_REWARDED_GAUNTLET},
        {"OvertimeUpsell_", ROUND_EXTENSION_REWARDED},
    };
    // The first matching entry wins, so an entry with a longer prefix has to stand before a
    // shorter one that covers it. Only the beginning of the name counts: "OvertimeUpsell_1" isn't
    // caught by "Upsell". Storefronts without an entry get the general placement.
    auto place = std::ranges::find_if(
        places, [&](auto& place) { return item.StorefrontContext.View().starts_with(place.first); });
    return place == std::end(places) ? GAME_COMMODITIES_PURCHASE : place->second;
}

}
