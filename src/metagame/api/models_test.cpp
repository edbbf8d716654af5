/*
 * Tests how player models are filled, named and sorted, and how rewards are categorised, ordered,
 * pictured and split. No user service is registered here, so a player with an id such as 7 counts
 * as someone else, and the models use their fallbacks for services that don't exist.
 */
#include <gtest/gtest.h>

#include "metagame/api/commodity_model.h"
#include "metagame/api/player_model.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"

using namespace Lexaro;

namespace {

Ref<HarbixRewardModel> Reward(const char* key, const char* category = nullptr) {
    return Make<HarbixRewardModel>(key, Text(category), 1);
}

std::vector<Text> KeysOf(const RewardUtils::Rewards& rewards) {
    std::vector<Text> keys;
    for (auto& reward : rewards) keys.push_back(reward->CommodityKey);
    return keys;
}

}

// The first name is trimmed to "Ann Mary Berg", then cut after its first space and given the
// initial of the rest, which makes "Ann M.". "Ann B" gets no dot because nothing was shortened.
// The Turkish names check that a letter of several bytes stays whole.
TEST(PlayerModel, StrangersAreKnownByFirstNameAndInitial) {
    const struct {
        int id;
        const char *name, *shown;
    } cases[] = {
        {7, " Ann Mary Berg ", "Ann M."},
        {7, "Ann B", "Ann B"},
        {7, "Ann", "Ann"},
        {7, "Ayşe Öztürk", "Ayşe Ö."},
        {7, "Ayşe Ö", "Ayşe Ö"},
        {7, "Ann  Berg", "Ann B."},
        {7, "", "Searching"},
        {-5, "Ann Berg", "Searching"},
    };
    for (auto& [id, name, shown] : cases) {
        EXPECT_EQ(LexaroPlayerModel(id, name).DisplayName(), shown) << name;
    }

    // The flag alone is enough to keep the surname; no record is needed.
    LexaroPlayerModel known(7, "Ann Berg");
    known.AddFlag(LexaroPlayerFlags::FB_FRIEND);
    EXPECT_EQ(known.DisplayName(), "Ann Berg");
}

TEST(PlayerModel, ANewRecordReplacesFlagsAndNotifiesOnce) {
    // GetOnlineStatus asks the clock for the server's time, so a clock must be registered before
    // the first call.
    CommonServiceFactory::Register<IClock, Clock>();
    BasePlayer record;
    record.UserId = 7;
    record.Level = 5;
    record.IsFavorite = true;
    record.LastSeen = DateTime::UtcNow() - TimeSpan::FromHours(1);

    LexaroPlayerModel player;
    // The record doesn't contain this flag. If Hydrate merged flags instead of replacing them, the
    // exact comparison with FAVORITE below would fail.
    player.AddFlag(LexaroPlayerFlags::SUGGESTED);
    int changeCount = 0;
    auto changeConnection = player.OnChange([&] { ++changeCount; });

    player.Hydrate(record);
    EXPECT_EQ(changeCount, 1);
    EXPECT_EQ(player.Flags, LexaroPlayerFlags::FAVORITE);
    EXPECT_EQ(player.Level, 5) << "The level comes from the record, even if that has no experience points";
    EXPECT_TRUE(player.GetOnlineStatus());

    // The other player collects the level later than the stars for it, so the experience points don't change.
    record.Level = 6;
    player.Hydrate(record);
    EXPECT_EQ(player.Level, 6);

    record.LastSeen = DateTime::UtcNow() - TimeSpan::FromDays(1);
    LexaroPlayerModel earlier(record);
    EXPECT_FALSE(earlier.GetOnlineStatus());
    // Both models have the same flags, so the time decides: one hour ago comes before one day ago.
    EXPECT_LT(player.CompareTo(earlier), 0);
    // An empty time is less than any other, which puts a player who was never seen last.
    record.LastSeen.reset();
    EXPECT_GT(LexaroPlayerModel(record).CompareTo(earlier), 0);
}

TEST(CommodityModel, CategoriesAreRecognisedAndRewardsSorted) {
    EXPECT_EQ(Reward("Gems", "Gems")->Category(), HarbixCategoryEnum::CURRENCY_GEMS);
    // An explicit category takes precedence over the key.
    EXPECT_EQ(Reward("Gems", "Charms")->Category(), HarbixCategoryEnum::CHARMS);
    EXPECT_EQ(Reward("gems")->Category(), HarbixCategoryEnum::NA);

    // The list is in the expected order. Each pair is compared in both directions, so a CompareTo
    // that contradicts itself fails, too.
    const RewardUtils::Rewards sorted{Reward("Stars"), Reward("Coins"), Reward("Gems"),
        Reward("Box", "PrizeBoxes"), Reward("LexaroTrophies")};
    for (size_t a = 0; a < sorted.size(); ++a) {
        for (size_t b = a + 1; b < sorted.size(); ++b) {
            EXPECT_LT(sorted[a]->CompareTo(*sorted[b]), 0) << a << b;
            EXPECT_GT(sorted[b]->CompareTo(*sorted[a]), 0) << a << b;
        }
    }
}

TEST(CommodityModel, PicturesDependOnAmountAndKey) {
    HarbixCommodityModel coins("Coins");
    coins.IconConfig = Make<AssetConfig>("plain", "a.ab");
    // The numbers are the lowest amounts for each picture: 9 still shows "one" and 10 already
    // shows "some". 0 is below all of them and falls back on IconConfig.
    coins.IconConfigs = {{1, {"one", "a.ab"}}, {10, {"some", "a.ab"}}, {100, {"many", "a.ab"}}};
    for (auto [amount, icon] : {std::pair{0, "plain"}, {9, "one"}, {10, "some"}, {5000, "many"}}) {
        EXPECT_EQ(coins.GetBestHeaderIcon(amount)->assetName, icon);
    }

    EXPECT_EQ(Reward("Tiles.Global.Classic")->GetTileAssetBundleNameFromCommodity(),
        "dlc/tiles/Global/Classic/kestrow/board.ab");
    EXPECT_EQ(Reward("Tiles.Seasonal.Snow")->GetTileAssetBundleNameFromCommodity(),
        "dlc/tiles/Seasonal/Snow/board.ab");
}

TEST(CommodityModel, BoxesAreSplitAndMastersCurrencyIsFilteredOut) {
    // Each id becomes a box of its own with quantity 1; the 5 isn't passed on to them.
    auto boxes = HarbixRewardModel::Parse("Box", 5, {"a", "b", "c"});
    ASSERT_EQ(boxes.size(), 3u);
    EXPECT_EQ(boxes[2]->PrizeBoxId, "c");
    EXPECT_EQ(boxes[2]->Quantity, 1);

    // The currency has no category here, so the filter has to recognise it by its key.
    RewardUtils::Rewards rewards{Reward("LexaroMastersCurrency.May"), Reward("Elm", "AvatarFrames")};
    EXPECT_EQ(KeysOf(RewardUtils::FilterLexaroMastersCurrencyRewards(rewards)), std::vector<Text>{"Elm"});
}
