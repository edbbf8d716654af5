/*
 * Plays the weekly exercise through the client's screens and a server whose answers can be
 * spoiled, and checks the model's reward states on their own. The screen tests reach level 6 and
 * wait until the exercise has a cost before they go on. Milestones are bought with taps or by a
 * direct request; after successful direct requests, the client has to refresh its challenges to
 * learn of them.
 */
#include "education/api/exercise_service.h"
#include "education/exercises/exercise_model.h"
#include "education/testing.h"
#include "engine/hand.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/challenges/challenges_service.h"
#include "modes/api/records/challenges.h"
#include "platform/foundation/testing.h"
#include "rules/board/api/lexaro_errors.h"

using namespace Lexaro;

namespace {

// Writes each VisualState as its number, in the order of the models. The positions can be read
// only while each state has one digit.
std::string DescribeStates(const auto& models) {
    std::string states;
    for (auto& model : models) states += Concat(int(model->VisualState));
    return states;
}

struct Exercises : Pupil {
    Service<IExerciseService> service;

    static int OwnedCount(const char* commodity) {
        return Service<ILexaroProfileService>()->GetInventory(commodity);
    }
    // Buys a milestone without the client, as another device might do. Returns the server's error, or null.
    Ref<Error> BuyMilestone(int milestone) {
        auto request = Make<PurchaseChallengeProgressRequest>();
        request->ChallengeId = service->Exercise()->Id;
        request->Milestone = milestone;
        return Post<ChallengesGetResponse>("challenges/500/purchaseprogress", request)->Error;
    }
    // Taps away the prize screens that come up. done() is asked again before each button, since
    // one tap may have ended the sequence and another could hit something else.
    void CollectPrizesUntil(const std::function<bool()>& done) {
        WaitUntil(
            [&] {
                Wait(0.5);
                for (const char* button : {"Skip", "Done", "Accept"}) {
                    if (!done()) TryTap(button);
                }
                return done();
            },
            60);
    }
};

TEST_F(Exercises, TasksOpenDayByDayAndAStepCanBeBought) {
    using namespace LexaroErrors::Challenges;
    Start();
    ReachLevel(6);
    Testing::HeardLog log;
    const auto exercise = service->Exercise();

    WaitUntil([&] { return exercise->Cost != nullptr; });
    EXPECT_EQ(exercise->VisualState, ExerciseStates::ACTIVE_NEW);
    // The tests begin on a Wednesday: the first three tasks are open.
    EXPECT_EQ(DescribeStates(exercise->Tasks), "0013333");

    Tap("QuestsTab");
    WaitUntil([] { return IsShown("Exercise/Card/Bar"); });
    EXPECT_EQ(TextOf("Exercise/Card/Bar"), "0/7");
    Tap("EventsTab");

    // Opening the popup is what turns ACTIVE_NEW into ACTIVE, so the state is checked before and
    // after it.
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_EXERCISES);
    AwaitNode("Page/Buy");
    EXPECT_EQ(exercise->VisualState, ExerciseStates::ACTIVE);

    Tap("Task/Card/Open");
    WaitUntil([] { return IsShown("Details/Go"); });

    constexpr int firstPrice = 300, firstPrize = 100, secondPrice = 400;  // in coins
    const int coins = OwnedCount("Coins");
    // Milestones have to be bought in order: the second is refused as long as the first hasn't
    // been bought.
    EXPECT_TRUE(CannotSkipMilestones.Is(BuyMilestone(2)));

    // If the price has changed while the player was asked, nothing is bought.
    Tap("Page/Buy");
    AwaitNode("Button0");
    // Taking the cost away while the question is open stands for a changed price. It is put back
    // afterwards, because the next purchase needs it.
    const auto cost = std::exchange(exercise->Cost, nullptr);
    Tap("Button0");
    Wait(1);
    EXPECT_EQ(OwnedCount("Coins"), coins);
    exercise->Cost = cost;

    Tap("Page/Buy");
    Tap("Button0");
    CollectPrizesUntil([&] {
        return exercise->ProgressModel->ProgressAcknowledged == 1 && Hand::Obstacle("RewardsTab").empty();
    });
    EXPECT_EQ(TextOf("Page/Progress"), "1/7");
    EXPECT_TRUE(CannotPurchaseEarnedMilestone.Is(BuyMilestone(1)));
    WaitUntil([&] { return OwnedCount("Coins") == coins - firstPrice + firstPrize; });

    // Had the player begun with 1000 coins, there would now be 1000 - 300 + 100 = 800, and
    // refreshing must not change that. The second purchase then leaves 400.
    Service<ILexaroProfileService>()->RefreshInventory();
    Tap("RewardsTab");
    EXPECT_EQ(OwnedCount("Coins"), coins - firstPrice + firstPrize);
    EXPECT_EQ(TextOf("Buy/Cost"), Concat(secondPrice));
    TapChild("Path/Milestones", 2);  // a chest
    AwaitNode("Content/Odds/Row");
    Hand::Press(Key::Back);

    // The milestone is bought although the server's answer is lost.
    ControlServer("route=challenges/500&faults=garbage");
    Tap("Page/Buy");
    Tap("Button0");
    WaitUntil([&] { return OwnedCount("Coins") == coins - firstPrice + firstPrize - secondPrice; });
    // Counted before collecting: the 5 gems have to show up although the answer to the
    // acknowledgement is unreadable.
    const int gems = OwnedCount("Gems");
    ControlServer("route=challenges/acknowledge&faults=garbage");
    Tap("Page/Collect");
    WaitUntil([&] { return OwnedCount("Gems") == gems + 5; });

    Tap("TasksTab");
    Tap("Details/Go");
    AwaitNode("VS");

    const Text id = exercise->Id;
    Quit();
    // Five days after a Wednesday it is Monday, so another exercise has begun, with just its first
    // task open and no progress.
    Skip(TimeSpan::FromDays(5));
    Start();
    WaitUntil([&] { return !service->Exercise()->IsDisabled; });

    EXPECT_NE(service->Exercise()->Id, id);
    EXPECT_EQ(service->Exercise()->VisualState, ExerciseStates::ACTIVE_NEW);
    EXPECT_EQ(DescribeStates(service->Exercise()->Tasks) + ' ' + DescribeStates(service->Exercise()->Rewards),
        "1333333 0444444");
    // The log has listened since before the first purchase, so the spoiled answers must not have
    // led to logged errors either.
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>());
}

// In a narrow window, the guide would cover the tab that this test taps.
TEST_F(Exercises, OpeningTheRewardsContinuesTheGuide) {
    settings["tutorials-enabled"] = "true";
    Start();
    ReachLevel(6);
    WaitUntil([&] { return service->Exercise()->Cost != nullptr; });
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_EXERCISES);
    AwaitText("Floating/Words", "A new task");
    WaitUntilStill();

    Tap("RewardsTab");
    Wait(1);

    EXPECT_TRUE(TextOf("Floating/Words").starts_with("Each task brings")) << TextOf("Floating/Words");
    EXPECT_TRUE(IsShown("Path/Milestones"));
}

TEST_F(Exercises, TheLastStepBringsTheFinalPrizeAndEndsTheWeek) {
    Start();
    ReachLevel(6);
    Give("Coins", 5000);
    const auto exercise = service->Exercise();
    WaitUntil([&] { return exercise->Cost != nullptr; });

    // A null error means success. The first refusal ends the test, since later milestones can't be
    // bought without the earlier ones.
    for (int step = 1; step < 7; ++step) ASSERT_FALSE(BuyMilestone(step));
    // The client hasn't bought these milestones itself, so it has to ask for them.
    Service<ChallengesService>()->RefreshAssignedChallenges();
    WaitUntil([&] { return exercise->IsPendingComplete(); });
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_EXERCISES);
    AwaitNode("Page/Collect");

    ASSERT_FALSE(BuyMilestone(7));
    Service<ChallengesService>()->RefreshAssignedChallenges();
    WaitUntil([&] { return exercise->ProgressModel->IsComplete(); });

    // Taken before the first collection, so that the difference holds the gems of the prizes
    // collected from here on: at least 5 + 15 + 30 = 50.
    const int gems = OwnedCount("Gems");
    Tap("Page/Collect");
    CollectPrizesUntil([&] { return exercise->IsDisabled && !IsShown("Page/Path"); });
    EXPECT_GE(OwnedCount("Gems"), gems + 5 + 15 + 30);
    // The client fetches the exact inventory once nothing has happened for a second. It must agree with the
    // server's when the test ends.
    Wait(2.5);
}

// With progress 3 and 1 acknowledged, milestone 1 is collected (2), 2 and 3 wait to be collected
// (3), 4 is the next to earn (0) and the others are further off (4). A reward that the player
// can't get shows 1 once the progress has reached it, and NextReward() passes over it; before
// that, like milestone 7 at progress 6, it shows 0. When all seven are collected, NextReward()
// stays at the last.
TEST(ExerciseModel, RewardStatesFollowTheProgress) {
    struct Case {
        int progress, acknowledged;
        int notEarnable;  // the milestone whose reward this player can't get, or 0
        const char* rewards;  // the state of each milestone, as ExerciseRewardStates counts them
        int next;
        ExerciseStates state;
    };
    using enum ExerciseStates;
    CommonServiceFactory::Register<IClock, StoppedClock>();
    for (auto [progress, acknowledged, notEarnable, rewards, next, state] :
        {Case{3, 1, 0, "2330444", 2, ACTIVE_COLLECT}, {2, 1, 2, "2104444", 3, ACTIVE_NEW},
            {3, 1, 2, "2130444", 3, ACTIVE_COLLECT}, {6, 6, 7, "2222220", 7, ACTIVE_NEW},
            {7, 7, 0, "2222222", 7, ACTIVE_COLLECT}}) {
        ExerciseModel exercise;
        exercise.IsDisabled = false;
        exercise.ProgressModel->Progress = progress;
        exercise.ProgressModel->ProgressAcknowledged = acknowledged;
        for (auto& reward : exercise.Rewards) reward->IsEarnable = reward->Index != notEarnable;
        exercise.Update();

        EXPECT_EQ(DescribeStates(exercise.Rewards), rewards);
        EXPECT_EQ(exercise.NextReward()->Index, next) << rewards;
        EXPECT_EQ(exercise.VisualState, state) << rewards;
    }
    Testing::Reset();
}

}
