#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "engine/template.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/rewards_controller.h"
#include "metagame/rewards/reward_views.h"
#include "platform/foundation/common_service_factory.h"

using namespace Lexaro;

namespace {

struct Boxes : IPrizeBoxService {
    void ShowDisclosure(const Ref<HarbixRewardModel>&) override {}
    std::vector<Text> opened;
    Answer<HarbixResponse<>> close;
    void Show(const Text&, std::vector<Ref<HarbixRewardModel>> rewards,
        Answer<HarbixResponse<>> callback) override {
        for (auto& reward : rewards) opened.push_back(reward->CommodityKey);
        close = std::move(callback);
    }
    void SetLeagueBanner(bool /*showBanner*/) override {}
};

}

TEST(Rewards, CoinsAndGemsFlyToTheBarBeforeBoxesOpen) {
    RunningGame game;
    game.allowsOtherBalance = true;  // the server doesn't know of the rewards that this test shows
    game.Start();
    // The server refuses the next requests, so that no inventory from it takes the rewards away again.
    std::string refusals = "429";
    for (int i = 0; i < 100; ++i) refusals += ",429";
    game.ControlServer("faults=" + refusals);

    auto boxes = Make<Boxes>();
    CommonServiceFactory::Register<IPrizeBoxService>(boxes);
    Service<IRewardService> counters;
    auto self = Service<ILexaroProfileService>()->Self();
    auto header = counters->RewardHeaderModel();
    counters->EnableHeader("Rewards");
    game.AwaitNode("Purse");

    RewardsController::Rewards rewards{Make<HarbixRewardModel>("Coins", 250),
        Make<HarbixRewardModel>("Box.A", "PrizeBoxes", 1), Make<HarbixRewardModel>("Gems", 7),
        Make<HarbixRewardModel>("Box.B", "PrizeBoxes", 1)};
    for (size_t shown : {0u, 2u}) {
        Assets::Load<Template>("ui/common/Reward")
            ->Instantiate(&game.AwaitNode("HeaderToolbar"))
            .Get<HarbixRewardVM>()
            ->Bind(rewards[shown]);
    }
    RewardsController controller;
    bool isDone = false;
    controller.ShowRewards(rewards, rewards, "Test", [&] { isDone = true; });

    game.WaitUntil([&] { return header->Coins == 1250; });
    EXPECT_EQ(self->Coins, 1250);
    EXPECT_EQ(self->Gems, 57);
    EXPECT_EQ(header->Gems, 50)
        << "The player has the gems at once, but they are still flying to the counter";

    game.WaitUntil([&] { return !boxes->opened.empty(); });
    EXPECT_EQ(boxes->opened, (std::vector<Text>{"Box.A", "Box.B"}));
    EXPECT_EQ(header->Coins, 1250);
    EXPECT_EQ(header->Gems, 57);
    EXPECT_EQ(self->Coins, 1250);
    EXPECT_EQ(self->Gems, 57);

    boxes->close(HarbixDataState::ERROR);
    game.Wait(0.8);
    EXPECT_FALSE(isDone);
    game.WaitUntil([&] { return isDone; }, 0.5);
    counters->DisableHeader();
    game.WaitUntil([&] { return !game.IsShown("Purse"); });

    // Two popups have asked for the counters. When one of them closes, the other one still needs them.
    for (const bool isWanted : {true, true, false}) counters->UpdateHeaderState(isWanted);
    EXPECT_TRUE(header->IsEnabled);
    EXPECT_EQ(counters->GetSortingLayer(), "Popups");
    // A prize is being claimed, and its chest covers the counters.
    counters->SetDisplayLayer("BlackoutLoading");
    counters->UpdateHeaderState(false);
    EXPECT_FALSE(header->IsEnabled);
    EXPECT_EQ(counters->GetSortingLayer(), "Default");

    // The coins are cancelled: they are counted, but don't call back. The other reward is unknown and can't
    // fly, so it calls back at once.
    int callbackCount = 0;
    counters->SetLockState(true);
    counters->FlyUp(
        {.CommodityKeys{"coins", "Nothing"}, .Counts{5, 1}, .Callback = [&] { ++callbackCount; }});
    counters->CancelAll();
    EXPECT_EQ(callbackCount, 1);
    EXPECT_EQ(header->Coins, 1255);
}
