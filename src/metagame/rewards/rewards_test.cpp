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

TEST(Rewards, LooseOnesFlyInTurnToTheBarAndBoxesAreOpenedAfterwards) {
    RunningGame game;
    game.purseDiffers = true;  // what is flown in is given by nobody
    game.Start();
    std::string busy = "429";
    for (int i = 0; i < 100; ++i) busy += ",429";
    game.TellServer("faults=" + busy);  // it would take it away again
    auto boxes = Make<Boxes>();
    CommonServiceFactory::Register<IPrizeBoxService>(boxes);
    Service<IRewardService> counters;
    auto self = Service<ILexaroProfileService>()->Self();
    auto header = counters->RewardHeaderModel();
    counters->EnableHeader("Rewards");
    game.Await("Purse");

    RewardsController::Rewards rewards{Make<HarbixRewardModel>("Coins", 250),
        Make<HarbixRewardModel>("Box.A", "PrizeBoxes", 1), Make<HarbixRewardModel>("Gems", 7),
        Make<HarbixRewardModel>("Box.B", "PrizeBoxes", 1)};
    for (size_t shown : {0u, 2u}) {
        Assets::Load<Template>("ui/common/Reward")
            ->Instantiate(&game.Await("HeaderToolbar"))
            .Get<HarbixRewardVM>()
            ->Bind(rewards[shown]);
    }
    RewardsController controller;
    bool done = false;
    controller.ShowRewards(rewards, rewards, "Test", [&] { done = true; });

    game.Until([&] { return header->Coins == 1250; });
    game.Shot("rewards-flying");
    EXPECT_EQ(std::tuple(header->Gems, self->Coins, self->Gems), std::tuple(50, 1250, 57))
        << "his at once; the counters wait for what flies";
    game.Until([&] { return !boxes->opened.empty(); });
    EXPECT_EQ(boxes->opened, (std::vector<Text>{"Box.A", "Box.B"}));
    EXPECT_EQ(
        std::tuple(header->Coins, header->Gems, self->Coins, self->Gems), std::tuple(1250, 57, 1250, 57));

    boxes->close(HarbixDataState::ERROR);
    game.Wait(0.8);
    EXPECT_FALSE(done);
    game.Until([&] { return done; }, 0.5);
    counters->DisableHeader();
    game.Until([&] { return !game.Sees("Purse"); });

    // Another popup has come over the first one, or gone: each tells so before the other does.
    for (const bool isWanted : {true, true, false}) counters->UpdateHeaderState(isWanted);
    EXPECT_EQ(std::tuple(header->IsEnabled, counters->GetSortingLayer()), std::tuple(true, "Popups"));
    counters->SetDisplayLayer("BlackoutLoading");  // a claim, whose chest covers them
    counters->UpdateHeaderState(false);
    EXPECT_EQ(std::tuple(header->IsEnabled, counters->GetSortingLayer()), std::tuple(false, "Default"));

    // One that is cancelled has arrived, but tells nobody; one that can't fly tells at once.
    int told = 0;
    counters->SetLockState(true);
    counters->FlyUp({.CommodityKeys{"coins", "Nothing"}, .Counts{5, 1}, .Callback = [&] { ++told; }});
    counters->CancelAll();
    EXPECT_EQ(std::tuple(told, header->Coins), std::tuple(1, 1255));
}
