/*
 * Checks small rules about store and progress data, each test handing a hand-built record to one
 * rule. Most of the cases sit at an edge: a missing category, a text that is no number, a status
 * that contradicts the amount. The tests share no state and can run in any order.
 */
#include <gtest/gtest.h>

#include "base/json.h"
#include "spare/metagame_rules.h"
#include "spare/store_front_keys.h"
#include "spare/records/framework.h"

using namespace Lexaro;

TEST(MetagameRules, CommodityTypesDependOnTheExactCategory) {
    const std::pair<const char*, CommodityType> cases[] = {
        {"Tiles", CommodityType::VANITY_ITEM},
        {"AvatarFrames", CommodityType::VANITY_ITEM},
        {"tiles", CommodityType::GENERIC},
        {"HomeTurfItems", CommodityType::HOME_TURF_ITEM},
        {nullptr, CommodityType::GENERIC},
    };
    // "Tiles" and "tiles" give different types, so the comparison is case-sensitive, and a missing
    // category falls back to GENERIC.
    for (auto [category, type] : cases) {
        Lexaro::CommodityDto commodity;
        commodity.CategoryKey = category;
        EXPECT_EQ(CommodityTypeOf(commodity), type) << (category ? category : "none");
    }
}

TEST(MetagameRules, AListingsRarityIsReadOnlyFromANumber) {
    const std::pair<const char*, MetagameRarity> cases[] = {
        {"3", MetagameRarity::EPIC},
        {"rare", MetagameRarity::UNDEFINED},
        {"", MetagameRarity::UNDEFINED},
    };
    for (auto [property, rarity] : cases) {
        StoreListingSkuDto listing;
        // The rarity arrives as text. A name such as "rare" gives UNDEFINED, just as an empty text
        // does, and is no error.
        listing.DisplayDetails = {{"MetagameRarity", property}};
        EXPECT_EQ(RarityOf(listing), rarity) << property;
    }
}

TEST(MetagameRules, AStartedObjectIsNotLocked) {
    UserMetagameObjectDto object;
    object.Status = MetagameObjectStatus::LOCKED;
    EXPECT_TRUE(IsMetagameObjectLocked(object));
    // The status stays LOCKED here, so it is the amount alone that unlocks the object.
    object.Amount = 1;
    EXPECT_FALSE(IsMetagameObjectLocked(object));
}

TEST(MetagameRules, AnUploadNeedsAPlatform) {
    AssetBundleUpload upload;
    upload.Name = "lobby";
    upload.VersionHash = "1f";
    EXPECT_FALSE(IsValid(upload));
    upload.Platform = Platform::Android;
    EXPECT_TRUE(IsValid(upload));
}

TEST(MetagameRules, TaskEventsContainTheirKeyAndId) {
    MetagameTaskCompletedEvent event;
    event.Key = "Tile.Woods.Cherry";
    event.TaskId = 3;
    event.DateCompleted = DateTime(2024, 1, 30, 12);
    // The first 40 characters end at the quote that opens the third key, so the format of the date
    // is not tested.
    EXPECT_EQ(
        ToJson(Value(event.ToEventSpec())).substr(0, 40), R"({"key":"Tile.Woods.Cherry","task_id":3,")");
    EXPECT_EQ(ToEvent(DynamicErrors::BAD_TOKEN_DEFAULT).Code, 675);
}

TEST(MetagameRules, StorefrontKeysAreUnique) {
    const auto keys = StoreFrontContexts::GetConstants();
    // A set drops duplicates, so the sizes differ as soon as two keys are equal.
    EXPECT_EQ(std::set(keys.begin(), keys.end()).size(), keys.size());
    EXPECT_TRUE(std::ranges::count(keys, Text("PreGameBoosts_LEXARO_MODERN")));
}
