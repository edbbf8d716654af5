#include "spare/conditions.h"

#include <gtest/gtest.h>

#include "platform/foundation/domain_events.h"
#include "platform/services/inventory_service.h"

using namespace Kindrel;

namespace {

struct Tracker : IObjectiveTracker {
    std::vector<Ref<Objective>> goals;
    std::map<Text, int> counted;
    std::vector<Ref<Objective>> Objectives() override { return goals; }
    void TrackProgress(
        const Objective& objective, int contribution, const std::vector<ObjectiveStateChange>&) override {
        counted[objective.Id] += contribution;
    }
};

template <class Kind>
Ref<Kind> Goal(const char* id, const char* key) {
    auto goal = Make<Kind>();
    goal->Id = id;
    if constexpr (requires { goal->CommodityKey; }) goal->CommodityKey = key;
    return goal;
}

}

TEST(Conditions, AreCheckedUntilTheFirstFailure) {
    PrerequisiteService all;
    bool isKnown = false;
    std::string asked;
    auto holds = [&](auto& owned) {
        asked += owned.CommodityKey.Str();
        return owned.CommodityKey != "B";
    };
    auto load = [&](Answer<> done) {
        isKnown = true;
        done();
    };
    all.Register<CommodityOwnedPrerequisite>([&] { return isKnown; }, holds, load);
    std::vector<Ref<Prerequisite>> conditions;
    for (auto* key : {"A", "B", "C"}) {
        auto owned = Make<CommodityOwnedPrerequisite>();
        owned->CommodityKey = key;
        conditions.push_back(owned);
    }
    EXPECT_EQ(all.TryEvaluate(conditions), std::nullopt);
    std::optional<bool> met;
    all.Evaluate(conditions, [&](bool result) { met = result; });
    for (int i = 0; i < 10 && !met; ++i) Frame::Step(1);
    EXPECT_EQ(met, false);
    EXPECT_EQ(asked, "AB");
    EXPECT_EQ(all.TryEvaluate({}), true);
}

TEST(Objectives, CountIncreasesOfTheirGoods) {
    ObjectiveService service;
    Tracker tracker;
    tracker.goals = {
        Goal<ActiveCommodityObjective>("stars", "Stars"),
        Goal<ActiveCommodityObjective>("gems", "Gems"),
        Goal<QuestGroupCompletedObjective>("quests", ""),
    };
    service.RegisterTracker(&tracker);
    service.RegisterActive<QuestGroupCompletedObjective, Text>(
        [](auto&, auto& word, auto&) { return ObjectiveService::Contribution{int(word.Size())}; });
    auto change = [](const char* key, int before, int now) {
        InventoryItemUpdatedEvent event;
        event.InventoryItem = Make<InventoryItem>();
        event.InventoryItem->CommodityKey = key;
        event.InventoryItem->Quantity = now;
        event.PreviousQuantity = before;
        DomainEvents::Raise(event);
    };

    change("Stars", 10, 25);
    change("Stars", 25, 20);
    change("Coins", 0, 5);
    service.TrackActiveObjective(Text("words"));
    EXPECT_EQ(tracker.counted, (std::map<Text, int>{{"stars", 15}, {"quests", 5}}));

    bool isLoaded = false;
    auto load = [&](Answer<> done) {
        isLoaded = true;
        done();
    };
    service.Register<QuestGroupCompletedObjective>([&] { return isLoaded; }, [](auto&) { return 3; }, load);
    std::map<Text, int> progress;
    service.GetObjectivesProgress({tracker.goals[2], Goal<QuestGroupCompletedObjective>("more", "")},
        [&](const std::map<Text, int>& all) { progress = all; });
    for (int i = 0; i < 100 && progress.empty(); ++i) Frame::Step(0.1);
    EXPECT_EQ(progress, (std::map<Text, int>{{"quests", 3}, {"more", 3}}));
    EXPECT_EQ(service.TryEvaluateComplete(*tracker.goals[2]), true);
}
