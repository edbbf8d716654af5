// Tests of rules that the platform's records share with the server.
#include <gtest/gtest.h>

#include "metagame/store/offline_play.h"
#include "platform/foundation/common_service_factory.h"
#include "spare/account_rules.h"
#include "spare/commodity_rules.h"
#include "spare/common_state.h"
#include "spare/errors.h"
#include "spare/game_list_rules.h"
#include "spare/leaderboard_pages.h"
#include "spare/ledger_entries.h"
#include "spare/names.h"
#include "spare/record_rules.h"
#include "spare/records/commodities.h"
#include "spare/records/purchases.h"
#include "spare/records/tournaments.h"
#include "spare/records/wire.h"
#include "spare/round_schedules.h"
#include "spare/start_kinds.h"
#include "spare/tool_records.h"
#include "wire/serializers.h"

using namespace Kindrel;
using Lexaro::FromStoreListing;

TEST(CommodityRules, FormatQuantitiesAndDetectOwnedItems) {
    Commodity coins;
    coins.Key = "Coins";
    coins.Name = "coin";
    coins.PluralName = "coins";
    // A cap of 0 still counts as a cap. Without a recharge amount and time, the commodity isn't
    // rechargeable.
    coins.Cap = 0;
    EXPECT_TRUE(IsCapped(coins));
    EXPECT_FALSE(IsRechargeable(coins));
    coins.Cap = 5;
    coins.RechargeAmount = 1;
    coins.RechargeTime = TimeSpan::FromMinutes(5);
    EXPECT_TRUE(IsRechargeable(coins));
    // Only the quantity 1 takes the singular name; 0 takes the plural, as 5 does.
    for (auto [quantity, name] : {std::pair{0, "0 coins"}, {1, "1 coin"}, {5, "5 coins"}}) {
        EXPECT_EQ(FormatName(*CreditOf(coins, "Money", quantity)), name);
    }

    auto gifts = CreditOf(coins, "Money", 2);
    // For a gift, the text is built from the key "Coins" and not from the plural name "coins".
    gifts->ItemType = CommodityItemType::Giftable;
    EXPECT_EQ(ToString(*gifts), "2 gifts of Coins");

    InventoryGetResponse inventory;
    auto item = Make<InventoryInfo>();
    item->CommodityId = 7;
    item->CommodityKey = "Coins";
    // The inventory refers to the same item object, so the quantity set further down is seen
    // through it. Until then the entry exists without being owned: HasItem is false, but a demand
    // for a quantity of 0 is met.
    inventory.Items = {item};
    EXPECT_FALSE(HasItem(inventory, 7));
    EXPECT_FALSE(HasCommodityKey(inventory, "Coins"));
    EXPECT_TRUE(HasItemAndQuantity(inventory, 7, 0));
    item->Quantity = 1;
    EXPECT_TRUE(HasItem(inventory, 7));
    EXPECT_TRUE(HasCommodityKey(inventory, "Coins"));
    // Fails when a key is added to or lost from the list, so this number has to change together
    // with the list.
    EXPECT_EQ(std::size(Kindrel::CommodityKeys::All), 19u);
}

TEST(CommodityRules, ClassifyCategoriesByTheirExactKey) {
    using namespace Lexaro::CommodityKeys::CategoryKeys;
    // The columns are the category, whether it is a vanity item and whether it is a metagame
    // object. A different case ("tiles") or a longer key ("VanityTiles") doesn't match, "Locks"
    // belongs to the second group only, and null belongs to neither.
    const std::tuple<Text, bool, bool> cases[] = {
        {"Tiles", true, true},
        {"tiles", false, false},
        {"VanityTiles", false, false},
        {"Locks", false, true},
        {nullptr, false, false},
    };
    for (auto [category, isVanity, isMetagame] : cases) {
        EXPECT_EQ(IsVanityItem(category), isVanity) << category;
        EXPECT_EQ(IsMetagameObject(category), isMetagame) << category;
    }
    // The name of the enum value goes into the key in lower case.
    EXPECT_EQ(Lexaro::Constants::GameSettings::FacebookBragOpportunityConfig(
                  Lexaro::BragOpportunity::LEXARO_GAME_WIN),
        "facebook-brag-lexaro_game_win");
}

TEST(CommodityRules, ListTheRewardsOfATransaction) {
    InventoryTransactionResponse transaction;
    // A transaction without adjustments gives no list at all, while one with an empty set of
    // adjustments gives an empty list. Callers have to tell the two apart.
    EXPECT_EQ(ToGrantedRewardModels(transaction), std::nullopt);
    transaction.Adjustments = Make<InventoryAdjustmentDto>();
    EXPECT_TRUE(ToGrantedRewardModels(transaction)->empty());

    auto line = Make<LineItemAdjustmentDto>();
    line->CommodityKey = "Chest";
    line->Quantity = 2;
    line->Tags = {"daily"};
    transaction.Adjustments->Adjustments = {line};
    // The instance ids aren't stored in the line itself but in a map beside the lines. The
    // conversion joins them by commodity key, so the line for "Chest" receives "a" and "b".
    transaction.Adjustments->CommodityInstanceIds.Set("Chest", {"a", "b"});
    const auto granted = ToGrantedLineItemAdjustmentModels(transaction)->at(0);
    EXPECT_EQ(granted->CommodityInstanceIds, (std::vector<Text>{"a", "b"}));
    EXPECT_EQ(granted->Tags, std::vector<Text>{"daily"});
}

TEST(CommodityRules, APurchaseKeepsItsListingAndNeedsAReceipt) {
    StoreListingSkuDto listing;
    listing.Name = "ten-gems";
    listing.PurchaseLimitPerCustomer = 3;
    listing.Signature = "signed";
    listing.Debit = Make<InventoryAdjustmentDto>();
    // Converts the listing to the game's type and back. Name, debit and purchase limit survive the
    // round trip, but the signature is null afterwards.
    const auto converted = ToStoreListing(*FromStoreListing(listing));
    EXPECT_EQ(converted->Name, listing.Name);
    EXPECT_EQ(converted->Debit, listing.Debit);
    EXPECT_EQ(converted->PurchaseLimitPerCustomer, 3);
    EXPECT_EQ(converted->Signature, nullptr);

    BasePurchaseCreateRequest purchase;
    // An empty purchase is valid. Choosing GoogleCheckout makes both receipt fields required, and
    // each missing field adds its own message, in this order.
    EXPECT_TRUE(IsValid(purchase).IsValid());
    purchase.Store = PlatformStore::GoogleCheckout;
    EXPECT_EQ(IsValid(purchase).Messages,
        (std::vector<Text>{"StoreReceiptData is required", "StoreReceiptSignature is required"}));
}

TEST(RoundSchedules, FindTheCurrentAndTheNextRound) {
    // A time in January 2024, which begins with a Monday.
    auto at = [](int day, int hour, int minute = 0) {
        return DateTime(2024, 1, day, hour, minute, 0, 0, DateTimeKind::Utc);
    };
    auto evening = Make<SitAndGoTierScheduleDto>();
    // The first round begins on January 1 at 20:00, and the schedule repeats from there.
    evening->StartDate = at(1, 20);
    evening->IsRepeatable = true;
    evening->RepeatInterval = RepeatInterval::Daily;
    const TierSchedules daily{evening};
    // A round lasts 60 minutes here. At 20:30 the one from 20:00 is running; at 21:00 it is over,
    // since the end no longer belongs to it.
    EXPECT_EQ(ScheduledStart(daily, 60, at(3, 20, 30)), at(3, 20));
    EXPECT_EQ(ScheduledStart(daily, 60, at(3, 21)), std::nullopt);
    EXPECT_EQ(NextScheduledStart(daily, at(3, 20, 30)), at(4, 20));
    EXPECT_EQ(NextScheduledStart(daily, at(1, 20)), std::nullopt);  // a round begins at this moment
    // The end date equals the start of the next round, January 4 at 20:00. A round that would
    // begin at the end date isn't held, so there is no next one.
    evening->EndDate = at(4, 20);
    EXPECT_EQ(NextScheduledStart(daily, at(3, 20, 30)), std::nullopt);

    // Without the end date, a weekly repeat leads from January 1 to January 8, again at 20:00.
    evening->EndDate = {};
    evening->RepeatInterval = RepeatInterval::Weekly;
    EXPECT_EQ(NextScheduledStart(daily, at(7, 0)), at(8, 20));
    EXPECT_FALSE(IsScheduledActive(daily, 60, at(7, 0)));
    // An empty list of schedules means no restriction, so it counts as active at a time when the
    // weekly schedule isn't.
    EXPECT_TRUE(IsScheduledActive({}, 60, at(7, 0)));

    // The cost is 10 for each minute left, rounded up: 90 seconds cost 15, and 61 seconds come to
    // 10.17 and so cost 11.
    for (auto [seconds, cost] : {std::pair{90, 15}, {61, 11}, {0, 0}}) {
        EXPECT_EQ(LinearCooldownBypassCost(TimeSpan::FromSeconds(seconds), 10), cost);
    }
}

TEST(RoundSchedules, FindThePreviousRound) {
    auto june = [](int day) { return DateTime(2024, 6, day, 0, 0, 0, 0, DateTimeKind::Utc); };
    PeriodicScheduledDate weekly;
    weekly.StartDate = june(1);
    weekly.EndDate = june(10);
    // The periods begin on June 1 and June 8. June 9 lies in the second, so the dates before it
    // are those of the first, June 1 to June 8.
    weekly.Period = TimeSpan::FromDays(7);
    const auto before = GetActiveDatesBefore(weekly, june(9));
    EXPECT_EQ(before.start, june(1));
    EXPECT_EQ(before.end, june(8));
}

TEST(GameLists, OmitDetailsOfEachPlayer) {
    PlayerStateBase player;
    player.UserId = 7;
    player.Score = 90;
    player.Scores = {40, 50};
    // The value itself doesn't matter. It only has to be set, so that its absence from the listed
    // copy shows that it was left out.
    player.LastNudgeDate = DateTime::UtcNow();
    const auto listed = GetDataForList(player);
    EXPECT_EQ(listed->Score, 90);
    EXPECT_TRUE(listed->Scores.empty());
    EXPECT_FALSE(listed->LastNudgeDate);

    EndGameRewardContext reward;
    reward.PopulateEndGameReward(150, /*playerWon=*/true, /*scratchers=*/nullptr, /*thresholdRewards=*/{});
    EXPECT_EQ(reward.EndGameReward, 30);
    // Null scratchers set the reward of 30 back to 0.
    SetScratchersInfo(reward, nullptr);
    EXPECT_EQ(reward.EndGameReward, 0);
}

TEST(StartContexts, DistinguishPromotedPhantomAndRematchGames) {
    using enum StartContext;
    // Each row expects the answers of four predicates for one context. They aren't exclusive:
    // PhantomNUXGame is a phantom game and also has no opponent, whereas Gauntlet has no opponent
    // without being a phantom game. GameRoom answers no to all four.
    struct {
        StartContext context;
        bool promoted, phantom, rematch, noOpponent;
    } cases[] = {
        {MatchOfTheDay, true, false, false, false},
        {PhantomNUXGame, false, true, false, true},
        {RematchList, false, false, true, false},
        {Gauntlet, false, false, false, true},
        {GameRoom, false, false, false, false},
    };
    for (auto& [context, promoted, phantom, rematch, noOpponent] : cases) {
        // Names the context in a failure message, since the checks below are the same for each
        // row.
        SCOPED_TRACE(EnumName(context));
        EXPECT_EQ(IsPromoted(context), promoted);
        EXPECT_EQ(IsPhantom(context), phantom);
        EXPECT_EQ(IsRematch(context), rematch);
        EXPECT_EQ(HasNoOpponent(context), noOpponent);
    }
    // A tie is neither a win nor a loss, so code can't treat "not won" as lost.
    EXPECT_FALSE(IsWin(GameOutcome::Tied));
    EXPECT_FALSE(IsLoss(GameOutcome::Tied));
}

TEST(LeaderboardPages, ComputePageSizesAndEntryCosts) {
    // Without a page size, the range supplies it: 150 - 100 = 50. A page size that is given wins
    // over the range, and a start without an end leaves the size unset.
    EXPECT_EQ(ToSimpleRequest({.Start = 100, .End = 150})->PageSize, 50);
    EXPECT_EQ(ToSimpleRequest({.PageSize = 20, .Start = 100, .End = 150})->PageSize, 20);
    EXPECT_EQ(ToSimpleRequest({.Start = 100})->PageSize, std::nullopt);

    TournamentHeaderDto tournament;
    EXPECT_EQ(GetCurrentEntryCost(tournament, 0), nullptr);
    tournament.EntryCost = {Make<TournamentCommodity>(), Make<TournamentCommodity>()};
    // The number of entries already paid for selects the price: none selects the first, one the
    // second. Beyond the end of the list the last price stays in force, so 5 still selects index
    // 1.
    for (auto [paid, price] : {std::pair{0, 0}, {1, 1}, {5, 1}}) {
        EXPECT_EQ(GetCurrentEntryCost(tournament, paid), tournament.EntryCost[size_t(price)]);
    }
}

TEST(AccountRules, HidePasswordsAndTokensInTexts) {
    UserCreateRequest request;
    request.Email = "ann@example.org";
    request.Password = "seven tiles";
    request.SsoToken = "token";
    EXPECT_TRUE(IsEmail(request));
    EXPECT_EQ(ToString(request).View().find("tiles"), std::string_view::npos);
    // The equals sign restricts the search to a token printed as a value, so the name of the field
    // may still appear.
    EXPECT_EQ(ToString(request).View().find("=token"), std::string_view::npos);

    UserDto user;
    user.Id = 7;
    user.Name = "Ann";
    user.DisplayName = "Annie";
    UserInfo info;
    // Without permission to include the display name "Annie", the field is filled with the name
    // "Ann" instead of being left empty.
    PopulateFromUser(info, user, /*includeDisplayName=*/false);
    EXPECT_EQ(info.DisplayName, "Ann");

    Achievement achievement;
    achievement.Id = 3;
    achievement.TimeStamp = 9;
    // The copy with progress doesn't keep the time stamp: 9 becomes 0. A progress of 4 is carried
    // into the DTO with the status Incomplete.
    const auto begun = WithProgress(achievement, 4);
    EXPECT_EQ(begun->TimeStamp, 0);
    EXPECT_EQ(ToDto(*begun)->MetricProgress, 4);
    EXPECT_EQ(ToDto(*begun)->Status, AchievementStatus::Incomplete);
    // There is no reward yet, so there is no quantity either. The reward added next gets its type
    // from the commodity key "Stars".
    EXPECT_EQ(RewardQuantity(*begun), std::nullopt);
    begun->AchievementRewards = {Make<AchievementReward>()};
    begun->AchievementRewards[0]->CommodityKey = "Stars";
    EXPECT_EQ(RewardType(*begun), AchievementRewardType::Star);

    GameCenterAuthRequest player;
    player.PlayerId = "abc";
    // The part before the @ is the SHA-1 hash of the player id "abc" in upper-case hexadecimal
    // digits.
    EXPECT_EQ(GameCenterEmail(player), "A9993E364706816ABA3E25717850C26C9CD0D89D@gamecenter.example");
    EXPECT_EQ(HashPassword("é"), HashPassword("?"));
    EXPECT_EQ(HashPassword("abc").Size(), 16u);
}

TEST(GameLists, ShowRunningGamesFirst) {
    const DateTime day(2024, 1, 2);
    // Start and last turn are hours after the same day. An empty `last` stands for a game without
    // a turn.
    auto game = [&](Lexaro::GameStatus status, Lexaro::GameMode mode, int start, std::optional<int> last) {
        auto result = Make<Lexaro::GameDetailDto>();
        result->Status = status;
        result->GameMode = mode;
        result->StartDate = day.AddHours(start);
        if (last) result->LastTurnDate = day.AddHours(*last);
        return result;
    };
    using enum Lexaro::GameMode;
    using Lexaro::GameStatus;
    // The expected order: running games come before requested ones, and those before won ones.
    // Among the running games the tournament leads and the express games come last. The classic
    // games with turns at 9 and 4 precede the one without a turn, and of two express games without
    // turns, the one started later comes first.
    std::vector expected{
        game(GameStatus::Playing, TOURNAMENT, 1, 1),
        game(GameStatus::Playing, CLASSIC, 1, 9),
        game(GameStatus::Playing, CLASSIC, 2, 4),
        game(GameStatus::Playing, CLASSIC, 3, std::nullopt),
        game(GameStatus::Playing, EXPRESS, 8, std::nullopt),
        game(GameStatus::Playing, EXPRESS, 7, std::nullopt),
        game(GameStatus::Requested, CLASSIC, 1, 1),
        game(GameStatus::Won, CLASSIC, 5, 5),
    };
    auto sorted = expected;
    // A stable sort leaves elements that compare as equal in their present order. Starting from
    // the reverse, two neighbours that ListedBefore failed to tell apart would stay swapped and be
    // noticed.
    std::ranges::reverse(sorted);
    std::ranges::stable_sort(sorted, [](auto& a, auto& b) { return Lexaro::ListedBefore(*a, *b); });
    EXPECT_EQ(sorted, expected);
}

TEST(RecordRules, ReadPlatformsStoresAndErrorCodes) {
    EXPECT_EQ(VersionNumber({5, 2, 7}), 52);
    // Case doesn't matter. Linux isn't among the names that can be read, although IsDesktop knows
    // it.
    const std::pair<const char*, Platform> platforms[] = {
        {"IOS", Platform::iOS},
        {"tvos", Platform::tvOS},
        {"linux", Platform::Unknown},
    };
    for (auto [name, platform] : platforms) EXPECT_EQ(PlatformFrom(name), platform);
    // Stores can be given by name in any case or by number. Empty text and a number without a
    // store both give Unknown.
    const std::pair<const char*, PlatformStore> stores[] = {
        {"googlecheckout", PlatformStore::GoogleCheckout},
        {"6", PlatformStore::Xsolla},
        {"", PlatformStore::Unknown},
        {"99", PlatformStore::Unknown},
    };
    for (auto [name, store] : stores) EXPECT_EQ(PlatformStoreFrom(name), store) << name;
    EXPECT_TRUE(IsDesktop(Platform::Linux));
    EXPECT_FALSE(IsDesktop(Platform::Mobile));
    // Checks both edges: the codes of rotating shops run from 95001 to 95999, and the neighbours
    // 95000 and 96000 are outside.
    for (auto [code, isShop] : {std::pair{95000, false}, {95001, true}, {95999, true}, {96000, false}}) {
        EXPECT_EQ(Errors::RotatingShops::IsRotatingShopsError(Error(code, "", 400)), isShop) << code;
    }
}

TEST(RecordRules, CompareContentAndReadObjectives) {
    ContentItem one, other;
    one.Item = "board";
    other.Item = "board";
    // A different hash alone doesn't make the content different.
    other.ContentHash = "another";
    EXPECT_TRUE(IsSameContent(one, other));
    // An id of 0 isn't the same as an id that was never set.
    other.Id = 0;
    EXPECT_FALSE(IsSameContent(one, other));

    CommodityCredit prize;
    prize.CommodityKey = "Coins";
    prize.CategoryKey = "Money";
    prize.Quantity = 5;
    EXPECT_EQ(RewardOf(prize)->CommodityCategoryKey, "Money");

    // ObjectivesOf asks the factory for the serializer, so it has to be registered before the
    // first call that reads an objective.
    CommonServiceFactory::Register<ISerializer>(Make<Serializers>());
    CommodityObjective coins;
    coins.CommodityKey = "Coins";
    // The objective is written through its base type, the type that ObjectivesOf asks for when it
    // reads the bytes.
    const Objective& asObjective = coins;
    const Bytes readable = Service<ISerializer>()->Serialize(asObjective);
    // The second objective can't be read.
    ObjectivesDto quest;
    EXPECT_TRUE(ObjectivesOf(quest).empty());
    quest.SerializedObjectives = {readable, {0xFF}, readable};
    const auto objectives = ObjectivesOf(quest);
    // The lines below index the list, so a wrong size has to end the test here.
    ASSERT_EQ(objectives.size(), 3u);
    EXPECT_TRUE(objectives[1].Is<UnknownObjective>());
    EXPECT_EQ(objectives[2].As<CommodityObjective>()->CommodityKey, "Coins");
}

TEST(RecordRules, ListValidationErrorsAndWarnings) {
    ValidationResult result;
    result.AddWarning("old");
    // A warning alone leaves the result valid; only the error added next changes that.
    EXPECT_TRUE(result.IsValid());
    result.AddError("no name");
    // The separator also follows the last message. The warning was added first but is listed after
    // the error.
    EXPECT_EQ(AllMessagesAsString(result, ", "), "Error: no name, Warning: old, ");
    EXPECT_EQ(WarningsAsString(result), "old\n");
    // The exception's message contains the errors only, so "old" is missing from it. Without
    // errors, the message is empty.
    EXPECT_EQ(ValidationResultException(result).Message(), "no name\n");
    EXPECT_EQ(ValidationResultException({}).Message(), "");
}

TEST(LedgerEntryType, SurvivesConversionToItsRecord) {
    Ref<LedgerEntryTypeDto> cost = LedgerEntryTypes::CampaignEntryCost;
    EXPECT_EQ(cost->QuellonTransactionSubType->InternalValue, "EntryCost");
    EXPECT_EQ(cost->LegacyValue, std::nullopt);
    // The type is still recognized after it has been converted to its record and back.
    EXPECT_TRUE(LedgerEntryTypes::CampaignEntryCost.Is(FromDto(cost)));
    EXPECT_EQ(Ref<LedgerEntryType>(LedgerEntryTypes::PvPWageringChallenge)->InternalValue, "WagerPlaced");
    // Null is converted to null, so callers needn't check for it first.
    EXPECT_EQ(ToDto(nullptr), nullptr);
}

TEST(CommonState, ReadsBackItsValueAndIgnoresOtherTypes) {
    Value::Map state;
    EXPECT_TRUE(BasicInventory.ReadFrom(state).Empty());
    BasicInventory.WriteTo(state, {{"Coins", 5}});
    EXPECT_EQ(BasicInventory.ReadFrom(state).Get("Coins"), 5);
    // Puts text under the key that BasicInventory reads. A value of the wrong type is read as an
    // empty inventory, just like a missing one, and doesn't throw.
    state.Set("BasicInventory", "five");
    EXPECT_TRUE(BasicInventory.ReadFrom(state).Empty());
}

TEST(TimeLength, AddsDaysHoursAndMinutes) {
    // 1 day and 30 hours are 54 hours, and 90 minutes add 1:30, which gives 55:30. Hours above 24
    // and minutes above 60 are allowed and carried over.
    EXPECT_EQ((TimeLength{1, 30, 90}).ToTimeSpan(), TimeSpan(55, 30, 0));
}
