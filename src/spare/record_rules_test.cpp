// What the platform's records have in common with the server's rules.
#include <gtest/gtest.h>

#include "metagame/store/offline_play.h"
#include "spare/account_rules.h"
#include "spare/commodity_rules.h"
#include "spare/common_state.h"
#include "spare/game_list_rules.h"
#include "spare/leaderboard_pages.h"
#include "spare/ledger_entries.h"
#include "spare/round_schedules.h"
#include "spare/start_context.h"

using namespace Kindrel;
using Lexaro::FromStoreListing;

TEST(CommodityRules, SayWhatIsOwnedAndHowItIsCalled) {
    Commodity coins;
    coins.Key = "Coins", coins.Name = "coin", coins.PluralName = "coins", coins.Cap = 0;
    EXPECT_TRUE(IsCapped(coins));
    EXPECT_FALSE(IsRechargeable(coins));
    coins.Cap = 5, coins.RechargeAmount = 1, coins.RechargeTime = TimeSpan::FromMinutes(5);
    EXPECT_TRUE(IsRechargeable(coins));
    for (auto [quantity, name] : {std::pair{0, "0 coins"}, {1, "1 coin"}, {5, "5 coins"}}) EXPECT_EQ(FormatName(*CreditOf(coins, "Money", quantity)), name);
    auto gifts = CreditOf(coins, "Money", 2);
    gifts->ItemType = CommodityItemType::Giftable;
    EXPECT_EQ(ToString(*gifts), "2 gifts of Coins");

    InventoryGetResponse inventory;
    auto item = Make<InventoryInfo>();
    item->CommodityId = 7, item->CommodityKey = "Coins";
    inventory.Items = {item};
    EXPECT_FALSE(HasItem(inventory, 7) || HasCommodityKey(inventory, "Coins"));
    EXPECT_TRUE(HasItemAndQuantity(inventory, 7, 0));
    item->Quantity = 1;
    EXPECT_TRUE(HasItem(inventory, 7) && HasCommodityKey(inventory, "Coins"));
    EXPECT_EQ(std::size(CommodityKeys::All), 19u);
}

TEST(CommodityRules, TellWhatATransactionGave) {
    InventoryTransactionResponse transaction;
    EXPECT_EQ(ToGrantedRewardModels(transaction), std::nullopt);
    transaction.Adjustments = Make<InventoryAdjustmentDto>();
    EXPECT_TRUE(ToGrantedRewardModels(transaction)->empty());
    auto line = Make<LineItemAdjustmentDto>();
    line->CommodityKey = "Chest", line->Quantity = 2, line->Tags = {"daily"};
    transaction.Adjustments->Adjustments = {line};
    transaction.Adjustments->CommodityInstanceIds.Set("Chest", {"a", "b"});
    const auto granted = ToGrantedLineItemAdjustmentModels(transaction)->at(0);
    EXPECT_EQ(granted->CommodityInstanceIds, (std::vector<Text>{"a", "b"}));
    EXPECT_EQ(granted->Tags, std::vector<Text>{"daily"});
}

TEST(CommodityRules, APurchaseKeepsItsListing) {
    StoreListingSkuDto listing;
    listing.Name = "ten-gems", listing.PurchaseLimitPerCustomer = 3, listing.Signature = "signed";
    listing.Debit = Make<InventoryAdjustmentDto>();
    const auto again = ToStoreListing(*FromStoreListing(listing));
    EXPECT_EQ(again->Name, listing.Name);
    EXPECT_EQ(again->Debit, listing.Debit);
    EXPECT_EQ(again->PurchaseLimitPerCustomer, 3);
    EXPECT_EQ(again->Signature, nullptr);
    BasePurchaseCreateRequest purchase;
    EXPECT_TRUE(IsValid(purchase).IsValid());
    purchase.Store = PlatformStore::GoogleCheckout;
    EXPECT_EQ(IsValid(purchase).Messages, (std::vector<Text>{"StoreReceiptData is required", "StoreReceiptSignature is required"}));
}

TEST(RoundSchedules, FindTheRoundThatRunsAndTheNext) {
    auto at = [](int day, int hour, int minute = 0) { return DateTime(2024, 1, day, hour, minute, 0, 0, DateTimeKind::Utc); };  // the first is a Monday
    auto evening = Make<SitAndGoTierScheduleDto>();
    evening->StartDate = at(1, 20), evening->IsRepeatable = true, evening->RepeatInterval = RepeatInterval::Daily;
    const TierSchedules daily{evening};
    EXPECT_EQ(ScheduledStart(daily, 60, at(3, 20, 30)), at(3, 20));
    EXPECT_EQ(ScheduledStart(daily, 60, at(3, 21)), std::nullopt);
    EXPECT_EQ(NextScheduledStart(daily, at(3, 20, 30)), at(4, 20));
    EXPECT_EQ(NextScheduledStart(daily, at(1, 20)), std::nullopt);  // it begins just now
    evening->EndDate = at(4, 20);
    EXPECT_EQ(NextScheduledStart(daily, at(3, 20, 30)), std::nullopt);
    evening->EndDate = {}, evening->RepeatInterval = RepeatInterval::Weekly;
    EXPECT_EQ(NextScheduledStart(daily, at(7, 0)), at(8, 20));
    EXPECT_FALSE(IsScheduledActive(daily, 60, at(7, 0)));
    EXPECT_TRUE(IsScheduledActive({}, 60, at(7, 0)));
    for (auto [seconds, cost] : {std::pair{90, 15}, {61, 11}, {0, 0}}) EXPECT_EQ(LinearCooldownBypassCost(TimeSpan::FromSeconds(seconds), 10), cost);
}

TEST(RoundSchedules, KnowTheRoundBefore) {
    auto june = [](int day) { return DateTime(2024, 6, day, 0, 0, 0, 0, DateTimeKind::Utc); };
    PeriodicScheduledDate weekly;
    weekly.StartDate = june(1), weekly.EndDate = june(10), weekly.Period = TimeSpan::FromDays(7);
    const auto before = GetActiveDatesBefore(weekly, june(9));
    EXPECT_EQ(before.start, june(1));
    EXPECT_EQ(before.end, june(8));
}

TEST(GameLists, ShowLittleOfAPlayer) {
    PlayerStateBase player;
    player.UserId = 7, player.Score = 90, player.Scores = {40, 50}, player.LastNudgeDate = DateTime::UtcNow();
    const auto shown = GetDataForList(player);
    EXPECT_EQ(shown->Score, 90);
    EXPECT_TRUE(shown->Scores.empty() && !shown->LastNudgeDate);
    EndGameRewardContext reward;
    reward.PopulateEndGameReward(150, true, nullptr, {});
    EXPECT_EQ(reward.EndGameReward, 30);
    SetScratchersInfo(reward, nullptr);
    EXPECT_EQ(reward.EndGameReward, 0);
}

TEST(StartContexts, HaveGroups) {
    using enum StartContext;
    struct {
        StartContext context;
        bool promoted, phantom, rematch, noOpponent;
    } cases[] = {{MatchOfTheDay, true, false, false, false}, {PhantomNUXGame, false, true, false, true}, {RematchList, false, false, true, false},
                 {Gauntlet, false, false, false, true},      {GameRoom, false, false, false, false}};
    for (auto& [context, promoted, phantom, rematch, noOpponent] : cases) {
        SCOPED_TRACE(EnumName(context));
        EXPECT_EQ(IsPromoted(context), promoted);
        EXPECT_EQ(IsPhantom(context), phantom);
        EXPECT_EQ(IsRematch(context), rematch);
        EXPECT_EQ(HasNoOpponent(context), noOpponent);
    }
    EXPECT_FALSE(IsWin(GameOutcome::Tied) || IsLoss(GameOutcome::Tied));
}

TEST(LeaderboardPages, KeepOrderAndPrices) {
    EXPECT_EQ(ToSimpleRequest({.Start = 100, .End = 150})->PageSize, 50);
    EXPECT_EQ(ToSimpleRequest({.PageSize = 20, .Start = 100, .End = 150})->PageSize, 20);
    EXPECT_EQ(ToSimpleRequest({.Start = 100})->PageSize, std::nullopt);
    TournamentHeaderDto tournament;
    EXPECT_EQ(GetCurrentEntryCost(tournament, 0), nullptr);
    tournament.EntryCost = {Make<TournamentCommodity>(), Make<TournamentCommodity>()};
    for (auto [paid, price] : {std::pair{0, 0}, {1, 1}, {5, 1}}) EXPECT_EQ(GetCurrentEntryCost(tournament, paid), tournament.EntryCost[size_t(price)]);
}

TEST(AccountRules, TellNoSecretAndShareNoProgress) {
    UserCreateRequest request;
    request.Email = "ann@example.org", request.Password = "seven tiles", request.SsoToken = "token";
    EXPECT_TRUE(IsEmail(request));
    EXPECT_EQ(ToString(request).View().find("tiles"), std::string_view::npos);
    EXPECT_EQ(ToString(request).View().find("=token"), std::string_view::npos);

    UserDto user;
    user.Id = 7, user.Name = "Ann", user.DisplayName = "Annie";
    UserInfo info;
    PopulateFromUser(info, user, false);
    EXPECT_EQ(info.DisplayName, "Ann");

    Achievement achievement;
    achievement.Id = 3, achievement.TimeStamp = 9;
    const auto begun = WithProgress(achievement, 4);
    EXPECT_EQ(begun->TimeStamp, 0);
    EXPECT_EQ(ToDto(*begun)->MetricProgress, 4);
    EXPECT_EQ(ToDto(*begun)->Status, AchievementStatus::Incomplete);
}

TEST(LedgerEntryType, TravelsAsARecordOfItsOwn) {
    Ref<LedgerEntryTypeDto> cost = LedgerEntryTypes::CampaignEntryCost;
    EXPECT_EQ(cost->QuellonTransactionSubType->InternalValue, "EntryCost");
    EXPECT_EQ(cost->LegacyValue, std::nullopt);
    EXPECT_TRUE(LedgerEntryTypes::CampaignEntryCost.Is(FromDto(cost)));
    EXPECT_EQ(Ref<LedgerEntryType>(LedgerEntryTypes::PvPWageringChallenge)->InternalValue, "WagerPlaced");
    EXPECT_EQ(ToDto(nullptr), nullptr);
}

TEST(CommonState, ReadsWhatItWroteAndNothingElse) {
    Value::Map state;
    EXPECT_TRUE(BasicInventory.ReadFrom(state).Empty());
    BasicInventory.WriteTo(state, {{"Coins", 5}});
    EXPECT_EQ(BasicInventory.ReadFrom(state).Get("Coins"), 5);
    state.Set("BasicInventory", "five");
    EXPECT_TRUE(BasicInventory.ReadFrom(state).Empty());
}
