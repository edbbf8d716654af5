#include <gtest/gtest.h>

#include "base/json.h"
#include "platform/foundation/api/records/content.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/prerequisites.h"
#include "platform/foundation/api/records/schedules.h"
#include "platform/foundation/api/records/sign_in.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/inventory_extra_data.h"
#include "platform/foundation/scrambled_int.h"
#include "platform/foundation/start_context.h"
#include "wire/api/records/content_manifest.h"
#include "spare/records/resource_generators.h"

using namespace Kindrel;

TEST(UserLoginRequest, ListsItsInvalidFields) {
    UserLoginRequest request;
    EXPECT_TRUE(request.IsValid().IsValid());

    request.Email = "nobody";
    request.SsoType = SsoType::Facebook;
    EXPECT_EQ(request.IsValid().Messages,
        (std::vector<Text>{
            Errors::Users::InvalidEmailAddress.Message, Errors::Sessions::SsoTokenInvalid.Message}));

    request.Email = "ann@example.org";
    request.GameCenterAuthRequest = Make<GameCenterAuthRequest>();
    EXPECT_EQ(request.IsValid().ErrorsAsString(), "Game Center identity is invalid\n");
    EXPECT_TRUE(UserCreateRequest().IsGuest());
}

TEST(EndGameRewardContext, PaysForEveryFiftyPoints) {
    struct {
        int minimum, maximum;  // of points; 0 means that there is no limit
        int points, reward;
    } cases[] = {
        {0, 0, 49, 5},
        {0, 0, 50, 15},
        {0, 0, 149, 25},
        {0, 0, 150, 35},
        {120, 0, 119, 0},
        {120, 0, 120, 5},
        {120, 0, 150, 15},
        {0, 200, 260, 45},
        {0, 200, 240, 45},
    };
    for (auto& [minimum, maximum, points, reward] : cases) {
        EndGameRewardContext context;
        context.WinningBonus = 5;
        context.MinScoreRewardThreshold = minimum;
        if (maximum) context.MaxScoreRewardThreshold = maximum;
        context.PopulateEndGameReward(points, /*playerWon=*/true, /*scratchers=*/nullptr, {});
        EXPECT_EQ(context.EndGameReward, reward) << points;
    }

    auto coins = [](int quantity) {
        auto item = Make<LineItemAdjustmentDto>();
        item->CommodityKey = "Coins";
        item->Quantity = quantity;
        auto adjustment = Make<InventoryAdjustmentDto>();
        adjustment->Adjustments = {item};
        return adjustment;
    };
    EndGameRewardContext context;
    context.PopulateEndGameReward(
        100, /*playerWon=*/false, /*scratchers=*/nullptr, {{50, coins(1)}, {100, coins(2)}, {101, coins(4)}});
    ASSERT_EQ(context.PvPAdditionalRewards->Adjustments.size(), 1);
    EXPECT_EQ(context.PvPAdditionalRewards->Adjustments[0]->Quantity, 3);
}

TEST(Prerequisite, BuildsItsGlobalIdFromItsValues) {
    CommodityOwnedPrerequisite owned;
    owned.Id = "first";
    owned.CommodityKey = "Gems";
    owned.Quantity = 500;

    EXPECT_EQ(owned.GlobalId(), "KD.2.Gems.500");
    EXPECT_EQ(owned.StateType(), PrerequisiteStateType::Volatile);
    EXPECT_EQ(NeverChangedNamePrerequisite().GlobalId(), "KD.10");
    EXPECT_EQ(AndPrerequisite().GlobalId(), nullptr);
    EXPECT_EQ(UnknownPrerequisite().GlobalId(), "UNKNOWN");
}

TEST(RandomIntervalPrerequisite, DrawsTheSameVariantsEverywhere) {
    RandomIntervalPrerequisite condition;
    condition.StartDate = DateTime(2024, 6, 1);
    condition.Period = TimeSpan::FromDays(1);

    const std::pair<int, std::vector<int>> cases[] = {
        {4, {3, 1, 1, 2, 3, 2, 3, 3}},
        {3, {1, 1, 1, 2, 0, 2, 1, 1}},
    };
    for (auto& [combinations, expected] : cases) {
        condition.Combinations = combinations;
        std::vector<int> drawn;
        for (int day = 0; day < 8; ++day) {
            drawn.push_back(condition.GetActiveCombination(condition.StartDate.AddDays(day + 0.99)));
        }
        EXPECT_EQ(drawn, expected);
    }

    EXPECT_EQ(condition.GetActiveCombination(DateTime(2024, 5, 31)), -1);
    EXPECT_FALSE(condition.IsActive(condition.StartDate));
}

TEST(PeriodicScheduledDate, RepeatsItsWindowUntilItsEndDate) {
    EXPECT_THROW(PeriodicScheduledDate().IsActive(DateTime()), InvalidOperation);

    const auto read =
        FromJson<PeriodicScheduledDate>(R"({"StartDate": "2024-06-01T00:00:00", "Period": "7.00:00:00"})");
    auto& schedule = *read;
    // The days of the month on which a window starts and ends.
    auto window = [&](DateTime date) {
        auto [start, end] = schedule.GetActiveDates(date);
        return std::pair(start->Day(), end->Day());
    };

    EXPECT_EQ(window(DateTime(2024, 6, 9, 12)), std::pair(8, 15));
    EXPECT_EQ(window(DateTime(2024, 6, 8)), std::pair(8, 15));
    EXPECT_EQ(window(DateTime(2024, 5, 31)), std::pair(1, 8));
    EXPECT_FALSE(schedule.IsActive(DateTime(2024, 5, 31)));

    schedule.EndDate = DateTime(2024, 6, 10);
    EXPECT_EQ(window(DateTime(2024, 6, 20)), std::pair(8, 10));
    EXPECT_FALSE(schedule.IsActive(DateTime(2024, 6, 20)));

    schedule.Period = {};
    EXPECT_FALSE(schedule.IsActive(DateTime(2024, 6, 2)));
}

TEST(ScheduledDates, TheCurrentDateIsTheActiveNextOrLastOne) {
    auto schedule = [](int from, int to) {
        auto date = Make<FixedScheduledDate>();
        date->StartDate = DateTime(2024, 6, from);
        date->EndDate = DateTime(2024, 6, to);
        return date;
    };
    ScheduledDatesDto dates;
    EXPECT_EQ(dates.GetCurrentScheduledDate(DateTime()), nullptr);
    dates.Schedule = {schedule(1, 2), schedule(3, 4), schedule(5, 6)};
    EXPECT_EQ(dates.GetCurrentScheduledDate(DateTime(2024, 6, 2)), dates.Schedule[1]);
    EXPECT_EQ(dates.GetCurrentScheduledDate(DateTime(2024, 6, 9)), dates.Schedule[2]);
}

TEST(PassiveResourceGenerator, FillsUpToItsCapacity) {
    LinearCommodityResourceGenerator generator;
    generator.Interval = TimeSpan::FromHours(1);
    generator.Capacity = TimeSpan::FromHours(8);
    generator.Rate = *Decimal::Parse("0.5");
    DateTime epoch(2024, 6, 1);

    EXPECT_EQ(generator.GetElapsedIntervals(epoch.AddMinutes(200), epoch), 3);
    EXPECT_EQ(generator.GetTimeElapsedInInterval(epoch.AddMinutes(200), epoch), TimeSpan::FromMinutes(20));
    EXPECT_EQ(generator.GetElapsedIntervals(epoch.AddHours(10), epoch), 8);
    EXPECT_EQ(generator.GetTimeElapsedInInterval(epoch.AddHours(10), epoch), TimeSpan());
    EXPECT_EQ(generator.GetElapsedIntervals(epoch, std::nullopt), 8);
    EXPECT_EQ(generator.Amount(3), 1);
}

TEST(GetContentResponseV2, BuildsTheUrlsOfItsItems) {
    GetContentResponseV2 manifest;
    manifest.Version = "9";
    manifest.Context = Make<ContentItemContext>();
    manifest.Context->BaseUrls = {"b/"};
    auto item = Make<ContentItemV2>();
    item->Item = "tiles";
    item->Id = 7;
    item->TimeStamp = 1234;
    item->Flags =
        ContentItemFlags(int(ContentItemFlags::WhitelistedUrl) | int(ContentItemFlags::SmallThumbnail));
    manifest.Items = {item};

    auto old = manifest.ToV1Response();
    EXPECT_EQ(old->Version, "9");
    EXPECT_EQ(old->Content[0]->Url, "b/w/7/1234");
    EXPECT_EQ(old->Content[0]->ThumbnailSmallUrl, "b/t/s/7/1234");
    EXPECT_EQ(old->Content[0]->ThumbnailMediumUrl, nullptr);
    EXPECT_EQ(old->Content[0]->Id, 7);

    item->Flags = ContentItemFlags::PictorrUrl;
    manifest.Context->BaseUrls = {"b"};
    EXPECT_EQ(manifest.ToV1Response()->Content[0]->Url, "b/tiles/7/file");
}

TEST(StartContext, RecognisesRandomAndTournamentGames) {
    EXPECT_TRUE(IsRandom(StartContext::MainLobbyNewGameMatchMe));
    EXPECT_TRUE(IsTournament(StartContext::TournamentPromo));
    EXPECT_FALSE(IsTournament(StartContext::BotChallengeRequested));
}

TEST(InventoryExtraData, ReadsAsEmptyIfItIsMissing) {
    EXPECT_TRUE(Read(nullptr, InventoryExtraDataKeys::PrizeBoxes).empty());
    EXPECT_TRUE(Read(Make<InventoryExtraData>(), InventoryExtraDataKeys::PrizeBoxes).empty());
}

TEST(ScrambledInt, KeepsItsValueButLooksDifferentInMemory) {
    for (int value :
        {0, -1, 1, 7, 4'194'305, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()}) {
        const ScrambledInt held(value);
        EXPECT_EQ(int(held), value);
    }

    // Equal values are stored as different bytes.
    std::set<std::string> forms;
    for (int i = 0; i < 20; ++i) {
        const ScrambledInt held(1000);
        forms.emplace(reinterpret_cast<const char*>(&held), sizeof held);
    }
    EXPECT_GT(forms.size(), 1u);

    ScrambledInt purse(5);
    purse -= 7;
    EXPECT_EQ(purse, -2);
}
