/*
 * Checks where the filters let a charm work, and how much charms add to a prize. Each test wraps
 * the function in a lambda that fixes the arguments that don't matter, so neither a game nor a
 * service is needed.
 */
#include "rules/modes/charm_rules.h"

#include <gtest/gtest.h>

#include "metagame/api/records/home_turf.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

static Ref<CharmFilterDto> Filter(CharmFilterType type, std::vector<Text> values) {
    auto filter = Make<CharmFilterDto>();
    filter->FilterType = type;
    filter->FilterValues = std::move(values);
    return filter;
}

TEST(CharmRules, GameFiltersIncludeAndCommodityFiltersExclude) {
    using enum CharmFilterType;
    auto passes = [](std::vector<Ref<CharmFilterDto>> filters, std::optional<GameMode> mode) {
        return CharmsManager::PassesFilters(filters, "Gems", "Currency", std::nullopt, mode);
    };
    EXPECT_TRUE(passes({}, GameMode::CLASSIC));
    EXPECT_TRUE(passes({Filter(GAME_MODE, {"CLASSIC"})}, GameMode::CLASSIC));
    EXPECT_FALSE(passes({Filter(GAME_MODE, {"CLASSIC"})}, GameMode::MODERN));
    // Without a mode there is nothing to compare, so the filter doesn't refuse.
    EXPECT_TRUE(passes({Filter(GAME_MODE, {"CLASSIC"})}, std::nullopt));
    EXPECT_FALSE(passes({Filter(COMMODITY_KEY, {"Gems"})}, std::nullopt));
    EXPECT_TRUE(passes({Filter(COMMODITY_KEY, {})}, std::nullopt));
    // The unknown type 9 ends the check with success before the second filter, which would have
    // refused "Gems".
    EXPECT_TRUE(passes({Filter(CharmFilterType(9), {}), Filter(COMMODITY_KEY, {"Gems"})}, std::nullopt));
}

TEST(CharmRules, CharmsIncreasePrizes) {
    auto granted = [](CharmEffect effect, int amount, std::optional<int> quantity) {
        auto charm = Make<CharmDto>();
        charm->CharmEffect = effect;
        charm->EffectAmount = amount;
        auto prizes = CharmsManager::GetCharmsCommodityGrants(
            {charm}, "Coins", nullptr, quantity, std::nullopt, std::nullopt);
        // -1 means that there was no prize at all, as opposed to a prize of 0.
        return prizes.empty() ? -1 : prizes[0]->Quantity;
    };
    using enum CharmEffect;
    // Halves are rounded to the even number.
    for (auto [won, more] : {std::pair(50, 8), {30, 4}, {10, 2}}) {
        // 15 percent of these are 7.5, 4.5 and 1.5.
        EXPECT_EQ(granted(COMMODITY_BUFF, 15, won), more);
    }
    EXPECT_EQ(granted(COMMODITY_BUFF, 15, std::nullopt), -1);
    // A fixed grant stays at 3, however much was won.
    EXPECT_EQ(granted(COMMODITY_GRANT, 3, 50), 3);
}

}
