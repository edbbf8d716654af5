/*
 * Checks purchases, prizes and loot tables. Each ServerStore test starts its own TestServer, sends
 * requests as one or two players, and compares what they own before and after. Customer adds the
 * two ways to pay: Buy for currency, and Redeem for money. Tests that depend on time set the
 * server's clock first and move it on between purchases. The Loot tests need no server: ReadLoot
 * builds a table from short JSON, ScriptedDraws replaces the random numbers, and DrawLoot joins
 * the keys of the drawn items into one string.
 */
#include <gtest/gtest.h>

#include "base/json.h"
#include "base/strings.h"
#include "metagame/api/records/charms.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/inbox_routes.h"
#include "metagame/api/records/purchases.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/store_rules.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/sqlite_file.h"
#include "sdk/ads/api/records/ads.h"
#include "server/core/testing.h"
#include "server/economy/loot.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server;
using namespace Lexaro::Server::Testing;

namespace {

struct Customer : Player {
    using Player::Player;

    // Buys something for currency. Requests with the same id are the same purchase. Returns the code of the
    // error, or 0.
    int Buy(const Text& listing, const std::string& id, const Text& price = nullptr) const {
        HarbixPurchaseRequest request;
        request.StoreListingName = listing;
        // Without a price, the request says nothing about what the player has seen, so only a call
        // that passes one tests the comparison of prices.
        if (!price.Empty()) request.TransactionData = {{"price", price}};
        auto error = Failure(HttpMethod::Post, "store/internal/purchase/" + id, Pack(request));
        return error ? error->ErrorCode : 0;
    }
    // Sends the receipt of a purchase for money.
    TransactionState Redeem(const Text& listing, const Text& transactionId, const Text& receipt) const {
        HarbixPurchaseRequest request;
        request.StoreListingName = listing;
        // This id is new in each call, so the server can recognise a repeated purchase only by the
        // transaction id and the receipt.
        request.ClientTransactionId = Guid::New().ToString();
        request.TransactionId = transactionId;
        request.StoreReceiptData = receipt;
        return Post<HarbixPurchaseResponse>("store/purchase", request)->PurchaseState->TransactionState;
    }
};

}

TEST(ServerStore, AReceiptBuysItsOwnProductOnceAndForOnePlayer) {
    using enum TransactionState;
    TestServer server;
    // Switches off the weekly limit on gifts, which has its own test below, so that a refusal here
    // is due to the receipt.
    server.Set("setting=one-gift-a-week:false");
    const Customer anna(server);
    const Customer ben(server);
    const int before = anna.OwnedCount("Gems");
    const Text receipt = DevelopmentReceipt::Payload("gems_weekly_00499", "t1");

    // The receipt decides what Anna gets, whatever the request says.
    EXPECT_EQ(anna.Redeem("WordsmithBundle", "t1", receipt), RESOLVED);
    EXPECT_EQ(anna.Redeem("WeeklyGems", "t1", receipt), RESOLVED);
    // The receipt has to be known after a restart too, so it isn't enough to remember used
    // receipts in memory.
    server.Restart();
    EXPECT_EQ(anna.Redeem("WeeklyGems", "t1", receipt), RESOLVED);
    // The receipt was made for t1, so it can't pay for another transaction.
    EXPECT_EQ(anna.Redeem("WeeklyGems", "t2", receipt), UNRECOVERABLE);
    EXPECT_EQ(anna.Redeem("WordsmithBundle", "t3", "bundleshop_00599|00"), UNRECOVERABLE);
    EXPECT_EQ(anna.Redeem("WeeklyGems", nullptr, nullptr), UNRECOVERABLE);
    // Anna has already used this receipt. A genuine receipt with the right transaction id still
    // brings Ben nothing.
    EXPECT_EQ(ben.Redeem("WeeklyGems", "t1", receipt), UNRECOVERABLE);

    // Three of Anna's calls were resolved, but they all carried the receipt for t1, so the 280
    // gems arrive once and not three times.
    EXPECT_EQ(anna.OwnedCount("Gems"), before + 280);
    EXPECT_EQ(ben.OwnedCount("Gems"), before);
}

TEST(ServerStore, APlayerCanTakeOneGiftAWeek) {
    using enum TransactionState;
    TestServer server;
    server.Set("clock=2030-05-01T12:00:00Z&setting=one-gift-a-week:true");
    const Customer anna(server);
    const Customer ben(server);
    const int gems = anna.OwnedCount("Gems");
    auto takeGift = [](const Customer& player, const Text& listing, const Text& product, const Text& id) {
        // The same id goes into the request and the receipt, because the server refuses a receipt
        // for another transaction.
        return player.Redeem(listing, id, DevelopmentReceipt::Payload(product, id));
    };
    // The purchase limit that the store shows for a listing, or null.
    auto limitOf = [&](const Text& listing) {
        return anna.Get<StoreResponseDto>("store")->PurchaseCounts->LimitedPurchaseCountsWithResetTime.Get(
            listing);
    };

    EXPECT_FALSE(limitOf("WordsmithBundle"));
    EXPECT_EQ(takeGift(anna, "StarterPack", "bundle_starter_00199", "t1"), RESOLVED);
    // The limit covers all gifts together: the starter pack uses up the week, although Anna has
    // never had this bundle.
    EXPECT_EQ(takeGift(anna, "WordsmithBundle", "bundleshop_00599", "t2"), UNRECOVERABLE);
    // If the same purchase arrives again, it succeeds, but brings nothing more.
    EXPECT_EQ(takeGift(anna, "StarterPack", "bundle_starter_00199", "t1"), RESOLVED);
    // Ben's week is his own, so Anna's gift doesn't count against him.
    EXPECT_EQ(takeGift(ben, "WordsmithBundle", "bundleshop_00599", "t3"), RESOLVED);
    // The starter pack brings 200 gems. The refused bundle and the repeated purchase add nothing.
    EXPECT_EQ(anna.OwnedCount("Gems"), gems + 200);

    // Stops the test here if a limit is missing, because the next lines read through both.
    ASSERT_TRUE(limitOf("WordsmithBundle") && limitOf("StarterPack"));
    // The week ends at midnight, not at the hour of the gift: taken on 1 May at 12:00, it blocks
    // the next one until 8 May at 00:00.
    EXPECT_EQ(limitOf("WordsmithBundle")->ResetTime, DateTime(2030, 5, 8));
    EXPECT_FALSE(limitOf("StarterPack")->ResetTime);  // can be had only once

    // This is exactly the reset time, so the limit must already be gone at that moment, not just
    // after it.
    server.Set("clock=2030-05-08T00:00:00Z");
    EXPECT_FALSE(limitOf("WordsmithBundle"));
    EXPECT_EQ(takeGift(anna, "WordsmithBundle", "bundleshop_00599", "t4"), RESOLVED);
}

TEST(ServerStore, APurchaseIsChargedOnceWithinFundsAndLimits) {
    TestServer server;
    // Two hours before midnight, so that the daily limit ends soon after the purchase, and not 24
    // hours later.
    server.Set("clock=2030-05-01T22:00:00Z");
    const Customer anna(server);
    const int coins = anna.OwnedCount("Coins");
    const int gems = anna.OwnedCount("Gems");

    // The refused purchases come first. None of them may change the balances, which are compared
    // with the starting values at the end.
    EXPECT_EQ(
        anna.Buy("WeeklyGems", "a"), Errors::Economy::ExternalTransactionRequiredForThisPurchase.ErrorCode);
    EXPECT_EQ(anna.Buy("Coins8000", "b"), Errors::Economy::InsufficientFunds.ErrorCode);
    EXPECT_EQ(anna.Buy("Nothing", "c"), Errors::Store::StoreListingNotFound.ErrorCode);
    // The deal costs 400 coins. A request with the price 399 is treated as if the listing didn't
    // exist, so nobody pays a price that they haven't seen.
    EXPECT_EQ(anna.Buy("DailyDeal", "d", "399"), Errors::Store::StoreListingNotFound.ErrorCode)
        << "Anna has seen another price";
    EXPECT_EQ(anna.Buy("DailyDeal", "d", "400"), 0);
    // A repeated request with the same id reports success again, as a client may have missed the
    // first answer, but it isn't charged again.
    EXPECT_EQ(anna.Buy("DailyDeal", "d", "400"), 0);
    // With a new id, it is a second purchase on the same day, and the limit of one applies.
    EXPECT_EQ(anna.Buy("DailyDeal", "e"), Errors::Store::PurchaseLimitExceeded.ErrorCode);
    auto limit = anna.Get<StoreResponseDto>("store")->PurchaseCounts->LimitedPurchaseCountsWithResetTime.At(
        "DailyDeal");
    EXPECT_EQ(limit->Count, 1);
    EXPECT_EQ(limit->ResetTime, DateTime(2030, 5, 2));

    server.Set("clock=2030-05-02T00:00:00Z");
    // The id "e" was refused yesterday and works today, so a refusal must not be remembered as the
    // result of that id.
    EXPECT_EQ(anna.Buy("DailyDeal", "e"), 0);
    // Three calls succeeded, but two were for "d". So there are two purchases, each for 400 coins
    // and with 12 gems.
    EXPECT_EQ(anna.OwnedCount("Coins"), coins - 2 * 400);
    EXPECT_EQ(anna.OwnedCount("Gems"), gems + 2 * 12);
}

TEST(ServerStore, AFreeChestCanBeTakenEveryFourHours) {
    TestServer server;
    server.Set("clock=2030-05-01T12:00:00Z");
    const Customer anna(server);
    EXPECT_EQ(anna.Buy("FreeChest", "a"), 0);
    EXPECT_EQ(anna.Buy("FreeChest", "a"), 0);
    EXPECT_EQ(anna.Buy("FreeChest", "b"), Errors::Store::PurchaseLimitExceeded.ErrorCode);
    EXPECT_EQ(anna.OwnedCount("PrizeBox.Wood"), 1);

    // Four hours and one second after the first chest. Unlike the daily deal, this limit counts
    // from the purchase and not from midnight.
    server.Set("clock=2030-05-01T16:00:01Z");
    EXPECT_EQ(anna.Buy("FreeChest", "b"), 0);
    EXPECT_EQ(anna.OwnedCount("PrizeBox.Wood"), 2);
}

TEST(ServerStore, OneChestADayOffersASecondRewardForAVideo) {
    TestServer server;
    server.Set("clock=2030-05-01T12:00:00Z");
    const Customer anna(server);
    auto openChest = [&] {
        anna.Give("PrizeBox.Wood");
        // The first unclaimed box is the new one as long as no other box is waiting, which holds
        // because each chest is opened at once.
        const Text id = anna.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.at(0)->Id;
        return anna.Get<ClaimPrizeboxDto>("prizebox/claim/v2/" + id.Str());
    };

    EXPECT_EQ(openChest()->RewardedAdRewards.size(), 1u);
    // The first chest of the day has used up the offer, so the second has none, even though the
    // video was never watched.
    EXPECT_EQ(openChest()->RewardedAdRewards.size(), 0u);

    server.Set("clock=2030-05-02T12:00:00Z");
    anna.ReachLevel(6);
    const auto chest = openChest();
    ASSERT_EQ(chest->RewardedAdRewards.size(), 1u);
    const Text medals = chest->Contents.back()->CommodityKey;
    // Counted after the chest was opened, so that the difference below is the reward for the video
    // alone.
    const int medalCount = anna.OwnedCount(medals);
    const auto reward =
        anna.Get<RewardedAdResponse>("prizebox/claim/adrewards/" + chest->RewardedAdId.Str())->Rewards.back();
    // The video brings more of the commodity that came last in the chest.
    EXPECT_EQ(reward->CommodityKey, medals);
    EXPECT_EQ(anna.OwnedCount(medals), medalCount + reward->Quantity);
}

TEST(ServerStore, ChangedOrRemovedCharmsBlockNoOtherPrizes) {
    TestServer server;
    server.allowsErrors = true;  // the server logs an error about the charm that no longer exists
    const Customer anna(server);
    SqliteFile database(server.Folder() / "server.db");
    // An update has changed the duration of the first charm, and removed the second.
    auto letter =
        DeepCopy(anna.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed")->UnclaimedRewards.at(0));
    ClaimMultipleRewardsRequest claim;
    // The untouched first letter is claimed together with the two altered ones, to show that they
    // don't hold it up.
    claim.InboxIds = {letter->RewardId};
    for (const char* key : {"Charm.UnlimitedDuels.31m", "Charm.UnlimitedTea.30m"}) {
        letter->RewardId = key;
        // One reward for each letter is enough, and the lines below overwrite it with the charm.
        letter->Rewards.resize(1);
        letter->Rewards[0]->CommodityKey = key;
        letter->Rewards[0]->Quantity = 1;
        // The aggregate max(user) yields a single row, with the highest user id that has a letter.
        // The test relies on this being Anna.
        database.Run("INSERT INTO inbox (user, id, entry) SELECT max(user), ?, ? FROM inbox",
            {letter->RewardId, Pack(*letter)});
        claim.InboxIds.push_back(letter->RewardId);
    }

    const auto waiting = anna.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed")->UnclaimedRewards;
    // The letter was stored with 31 minutes, but is shown with the variant of 30 minutes that
    // exists now.
    EXPECT_TRUE(std::ranges::any_of(waiting,
        [](auto& entry) { return entry->Rewards.at(0)->CommodityKey == "Charm.UnlimitedDuels.30m"; }));
    const auto claimed = anna.Post<ClaimMultipleRewardsResponse>("inbox/claim-multiple", claim);
    ASSERT_TRUE(claimed);
    // All three letters count as claimed, even the one whose charm is gone. Otherwise it would
    // stay in the inbox and fail each time.
    EXPECT_EQ(claimed->RewardIds.size(), 3u);

    // The first round checks the charm from the letter. The second checks it after its stored
    // variant has been changed to one of 29 minutes, which must again be read as 30.
    for (int time : {1, 2}) {
        const auto charms = anna.Get<UserCharmsResponse>("charms/me")->UserCharms;
        // One charm, not two: the removed one brings nothing.
        ASSERT_EQ(charms.size(), 1u) << time;
        EXPECT_EQ(charms[0]->CharmVariant->Id, "BF.Charms.UnlimitedDuels.30m");
        // The next update changes the duration again.
        database.Run("UPDATE charms SET variant = 'BF.Charms.UnlimitedDuels.29m'");
    }
}

TEST(ServerStore, OvertimeWithARadarCanBeBought) {
    TestServer server;
    const Customer anna(server);
    for (auto [listing, extension] : {std::pair("GauntletExtraBoardRadar", "RoundExtension.Turn"),
             {"RushOvertimeRadar", "RoundExtension.Rush"}}) {
        const int gems = anna.OwnedCount("Gems");
        // The listing also serves as the purchase id, which keeps the ids of the two purchases
        // apart.
        EXPECT_EQ(anna.Buy(listing, listing), 0) << listing;
        EXPECT_EQ(anna.OwnedCount(extension), 1) << listing;
        EXPECT_LT(anna.OwnedCount("Gems"), gems) << listing;
    }
}

TEST(ServerStore, TheTimeWithoutAdvertsAddsUp) {
    TestServer server;
    server.Set("clock=2030-05-01T12:00:00Z");
    const Player anna(server);
    auto end = [&] {
        return anna.Get<ProfileResponse>(Concat("profile/get/", anna.userId))->Profile->NoAdsExpiration;
    };

    // Three days from 1 May at 12:00 end on 4 May at 12:00. Each later gift is added to the end of
    // the time before it, not to the present: 12 more hours lead to 5 May at 00:00.
    anna.Give("NoAds.Day", 3);
    EXPECT_EQ(end(), DateTime(2030, 5, 4, 12));
    anna.Give("NoAds.Hour", 12);
    EXPECT_EQ(end(), DateTime(2030, 5, 5));
    anna.ReachLevel(21);  // brings another hour
    EXPECT_EQ(end(), DateTime(2030, 5, 5, 1));
    // Even 500 of these must give a date far in the future, and not one that has overflowed into
    // the past.
    anna.Give("NoAds.Forever", 500);
    EXPECT_GT(end(), DateTime(2100, 1, 1));
}

TEST(ServerStore, APrizeBoxOpensOnceAndHoldsOnlyListedPrizes) {
    TestServer server;
    server.Set("seed=1&clock=2030-05-01T12:00:00Z");
    const Customer anna(server);
    const Customer ben(server);
    ASSERT_EQ(anna.Buy("WoodChest", "a"), 0);
    // Counted after the purchase and before the box is opened, so that the difference is what the
    // box held.
    const int coins = anna.OwnedCount("Coins");
    const auto waiting = anna.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes;
    ASSERT_EQ(waiting.size(), 1u);
    EXPECT_EQ(waiting[0]->Date, DateTime(2030, 5, 1, 12));
    const std::string claim = "prizebox/claim/v2/" + waiting[0]->Id.Str();

    // Ben knows the id of the box, but it isn't his. This comes before Anna opens it, so the
    // refusal can't be due to a box that is already open.
    EXPECT_TRUE(ben.Failure(HttpMethod::Get, claim));
    const auto first = anna.Get<ClaimPrizeboxDto>(claim);
    const auto again = anna.Get<ClaimPrizeboxDto>(claim);
    // Claimed tells whether the box was open before this request. A repeated request gets the same
    // contents again, but they aren't granted twice.
    EXPECT_FALSE(first->Claimed);
    EXPECT_TRUE(again->Claimed);
    EXPECT_EQ(ToJson(first->Contents), ToJson(again->Contents));
    EXPECT_EQ(again->Date, waiting[0]->Date);

    ClaimPrizeBoxesRequest several;
    // The unknown id is left out of the reply without an error, so one box comes back for two ids.
    several.PrizeBoxIds = {waiting[0]->Id, "another's"};
    const auto reply = anna.Build(HttpMethod::Post, "prizebox/claim/prizeboxes", Pack(several)).Send();
    const auto all = Client::Read<std::vector<Ref<PrizeBoxDto>>>(reply)->Data;
    ASSERT_EQ(all.size(), 1u);
    EXPECT_EQ(ToJson(first->Contents), ToJson(all[0]->Contents));

    EXPECT_TRUE(anna.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.empty());
    EXPECT_EQ(anna.OwnedCount("PrizeBox.Wood"), 0);

    const auto catalogue =
        anna.Get<CommodityManifestResponse<Lexaro::CommodityDto>>("config/commodity/manifest")
            ->AllCommodities;
    const auto odds = catalogue.At("PrizeBox.Wood")->MetaData.As<PrizeBoxMetadata>()->Loot;
    ASSERT_GE(first->Contents.size(), 2u);
    for (auto& content : first->Contents) {
        // The catalogue may list a commodity in several lines, so it is enough if one of them
        // allows this quantity.
        EXPECT_TRUE(std::ranges::any_of(odds, [&](auto& line) {
            return line->CommodityKey == content->CommodityKey && line->Min <= content->Quantity &&
                content->Quantity <= line->Max;
        })) << content->CommodityKey;
        // This holds only if the coins are in a single line of the contents, since each line is
        // compared with the whole gain.
        if (content->CommodityKey == "Coins") EXPECT_EQ(anna.OwnedCount("Coins"), coins + content->Quantity);
    }
}

TEST(ServerStore, AGoldenChestHoldsShardsOnlyOfIncompleteJewels) {
    TestServer server;
    const Player anna(server);
    // Gives Anna what she lacks to have so many of a commodity.
    auto fillUp = [&](const Text& key, int count) {
        // Counts what Anna already has, because a chest of an earlier round may have brought her a
        // shard.
        const int missing = count - anna.OwnedCount(key);
        if (missing > 0) anna.Give(key, missing);
    };
    // Opens a golden chest. Returns whether it had a shard.
    auto findShard = [&] {
        fillUp("PrizeBox.Gold", 1);
        const auto box = anna.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.at(0);
        return std::ranges::any_of(anna.Get<ClaimPrizeboxDto>("prizebox/claim/v2/" + box->Id.Str())->Contents,
            [](auto& content) { return content->CommodityKey.View().starts_with("Card.Jewels."); });
    };
    // A jewel is complete with two copies of each shard.
    for (int copies : {1, 2}) {
        for (auto* jewel : {"Amethyst", "Ruby"}) {
            for (int shard : {1, 2, 3}) fillUp(Concat("Card.Jewels.", jewel, ".", shard), copies);
        }
        // With one copy of each shard, the jewels are incomplete and the chest has a shard. With
        // two, none may appear, so a further jewel in the chest would have to be filled up here
        // too.
        EXPECT_EQ(findShard(), copies == 1) << copies;
    }
}

// ---- Loot ----

namespace {

// Reads a loot table from JSON. "<A>" stands for one piece of the commodity A.
Ref<LootItem> ReadLoot(std::string json) {
    // "<A>" becomes {"$type": "CommodityLoot", "Quantity": 1, "CommodityKey": "A"}. Each angle
    // bracket is replaced, so the JSON can't use them for anything else.
    json = Replace(
        Replace(json, "<", R"({"$type": "CommodityLoot", "Quantity": 1, "CommodityKey": ")"), ">", R"("})");
    return FromJson<LootItem>(json, true);
}

// The JSON of a table that repeats another one.
std::string Repeat(int times, const std::string& table) {
    return Concat(
        R"({"$type": "FixedRepeatedLootGenerator", "Times": )", times, R"(, "Entry": )", table, "}");
}

// Returns the given numbers instead of random ones, and notes the upper bounds that it was asked for.
struct ScriptedDraws : GeneralRandom {
    explicit ScriptedDraws(std::deque<int> draws) : GeneralRandom(1), draws(std::move(draws)) {}
    // All kinds of draws end in the overload below, so they share one script and one list of
    // bounds.
    int Next(int max) override { return Next(0, max); }
    int Next(int, int max) override {
        bounds.push_back(max);
        // If a table draws more often than the script allows, at() throws and the test fails.
        const int draw = draws.at(0);
        draws.pop_front();
        return draw;
    }
    // A scripted 50 becomes 0.5 here, and is noted with the bound 100.
    double NextDouble() override { return Next(100) / 100.0; }
    std::deque<int> draws;
    std::vector<int> bounds;
};

// The keys of the items that are drawn from the table, one behind the other. The player owns one piece of the
// commodity "Owned".
std::string DrawLoot(const Ref<LootItem>& table, GeneralRandom& random) {
    // The state is new for each call, so pity counters and pools last for one drawing. Tables that
    // depend on them are therefore wrapped in Repeat.
    LootGeneratorStateDto state;
    LootGenerationContext context{random, state, {{"Owned", 1}}};
    std::string keys;
    for (auto& item : GenerateLoot(table, context)) keys += item->CommodityKey;
    return keys;
}

}

// In the first case, the weights 3, 0 and 1 add up to 4: the draw 2 falls to A, and 3 to C, as B
// has no share. A UniqueLootTable drops what it has given: the bound falls from 5 to 3 after A,
// and the third round draws nothing.
TEST(Loot, EachKindOfTableDrawsTheExpectedItems) {
    const struct {
        // In the pity case, A starts with 10 of 100 and gains 5 with each miss. The draw 50 gives
        // B, 15 of 105 just misses A's 15, and 19 of 110 hits its 20. Then A is back at 10, so the
        // draw 10 gives B. The first pool is refilled when it is empty, so its bounds are 5, 3 and
        // 5.
        std::string table;
        // For chances, 11 misses a chance of 10, while 50 still hits one of 50. A script can be
        // shorter than the number of repetitions, since an empty table and a fallback need no
        // draw.
        std::deque<int> draws;  // the random numbers
        // The bound is exclusive: for one to three repetitions it is 4, so that the draw 3 is
        // possible.
        std::vector<int> bounds;  // the upper bounds for these numbers
        // The order matters too. "ACCB" shows that plain items come before those of nested tables,
        // and that the last nested table is drawn first.
        std::string loot;
    } cases[] = {
        {Repeat(2,
             R"({"$type": "SingleItemLootTable", "Entries": [{"Item": <A>, "Weight": 3}, {"Item": <B>, "Weight": 0}, {"Item": <C>, "Weight": 1}]})"),
            {2, 3}, {4, 4}, "AC"},
        {R"({"$type": "MultiItemLootTable", "Entries": [{"Item": <A>, "Chance": 10}, {"Item": <B>, "Chance": 50}]})",
            {11, 50}, {100, 100}, "B"},
        {R"({"$type": "MultiItemLootTable", "Entries": [{"Chance": 100, "Item": )" + Repeat(1, "<B>") +
                R"(}, {"Chance": 100, "Item": <A>},
                                                        {"Chance": 100, "Item": )" +
                Repeat(2, "<C>") + "}]}",
            {0, 0, 0}, {100, 100, 100}, "ACCB"},
        {Repeat(3,
             R"({"$type": "UniqueLootTable", "Entries": [{"Item": <A>, "Weight": 2}, {"Item": <B>, "Weight": 3}]})"),
            {0, 0}, {5, 3}, "AB"},
        {R"({"$type": "RandomRepeatedLootGenerator", "MinTimes": 1, "MaxTimes": 3, "Entry": <A>})", {3}, {4},
            "AAA"},
        {R"({"$type": "RepeatedLootGenerator", "TimesKey": "nobody's", "Entry": <A>})", {}, {}, ""},
        {Repeat(2,
             R"({"$type": "UnownedCommodityLootGenerator", "Entries": [{"Item": <Owned>, "Weight": 9}, {"Item": <A>, "Weight": 2}], "Fallback": <F>})"),
            {0}, {2}, "AF"},
        {Repeat(4, R"({"$type": "SingleItemLootTableWithPityCounter", "PityGroupKey": "g", "Entries": [
                      {"Item": <A>, "Weight": 10, "PityKey": "a", "PityWeightIncrease": 5}, {"Item": <B>, "Weight": 90}]})"),
            {50, 15, 19, 10}, {100, 105, 110, 100}, "BBAB"},
        {Repeat(3,
             R"({"$type": "PooledLootTable", "PoolKey": "p", "Entries": [{"Item": <A>, "Weight": 2, "Key": "a"}, {"Item": <B>, "Weight": 3, "Key": "b"}]})"),
            {0, 0, 0}, {5, 3, 5}, "ABA"},
        {Repeat(2, R"({"$type": "PooledLootTable", "PoolKey": "p", "RedistributeWeights": true, "Entries": [
                      {"Item": <A>, "Weight": 25, "Key": "a"}, {"Item": <B>, "Weight": 25, "Key": "b"}, {"Item": <F>, "Weight": 50}]})"),
            {0, 49, 0}, {100, 100, 25}, "AB"},
    };
    for (auto& [table, draws, bounds, loot] : cases) {
        ScriptedDraws random(draws);
        EXPECT_EQ(DrawLoot(ReadLoot(table), random), loot) << table;
        // Also catches a table that draws too rarely, because the list of bounds is then shorter
        // than expected.
        EXPECT_EQ(random.bounds, bounds) << table;
    }
}

TEST(Loot, NestedOddsMultiplyAndEndlessTablesAreRefused) {
    const auto table = ReadLoot(
        R"({"$type": "MultiItemLootTable", "Entries": [{"Chance": 50, "Item": {"$type": "SingleItemLootTable", "Entries": [
        {"Weight": 3, "Item": {"$type": "RandomQuantityCommodityLoot", "CommodityKey": "A", "Min": 2, "Max": 6}}, {"Weight": 1, "Item": <B>}]}}]})");
    // The outer chance of 50% is shared by the weights 3 and 1: 0.5 * 3/4 = 0.375 for A, and 0.5 *
    // 1/4 = 0.125 for B.
    EXPECT_EQ(GetPossibleLoot(table), (std::vector<PossibleLoot>{{"A", 2, 6, 0.375}, {"B", 1, 1, 0.125}}));

    // A table that contains itself.
    auto circle = Make<FixedRepeatedLootGenerator>();
    circle->Entry = circle;
    // With one repetition, the drawing doesn't branch, so it is endless through its depth alone.
    circle->Times = 1;
    GeneralRandom random(1);
    LootGeneratorStateDto state;
    LootGenerationContext context{random, state};
    EXPECT_THROW(GenerateLoot(circle, context), InvalidOperation);
    EXPECT_THROW(GetPossibleLoot(circle), InvalidOperation);
    // Cuts the circle, so that the table no longer holds a reference to itself when the test ends.
    circle->Entry = nullptr;
}

// The inner filter leaves one A of three. The outer filter then removes a second A and a second B.
TEST(Loot, AFilterAppliesToAllTablesBelowIt) {
    struct OneOfEach : FilteredLootGenerator {
        std::vector<Ref<CommodityLoot>> Filter(std::vector<Ref<CommodityLoot>> loot) const override {
            std::set<Text> seen;
            // Inserting a key that was already seen reports false, so the first item of each key
            // stays and the later ones go.
            std::erase_if(loot, [&](auto& item) { return !seen.insert(item->CommodityKey).second; });
            return loot;
        }
    };
    auto inner = Make<OneOfEach>();
    auto outer = Make<OneOfEach>();
    inner->Generator = ReadLoot(Repeat(3, "<A>"));
    auto both = Make<MultiItemLootTable>();
    for (auto& item : {Ref<LootItem>(inner), ReadLoot(Repeat(2, "<B>")), ReadLoot("<A>")}) {
        auto& entry = *both->Entries.emplace_back(Make<MultiItemLootEntry>());
        entry.Item = item;
        entry.Chance = Decimal(100);
    }
    outer->Generator = both;

    // One draw for each of the three entries. With a chance of 100, each entry is drawn.
    ScriptedDraws random({0, 0, 0});
    EXPECT_EQ(DrawLoot(outer, random), "AB");
    // The possible loot is found through the filter as well, and the three repetitions of A appear
    // as a single line.
    EXPECT_EQ(GetPossibleLoot(inner), (std::vector<PossibleLoot>{{"A", 1, 1, 1}}));
}
