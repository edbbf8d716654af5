/*
 * Tests both condition services with handlers that the tests supply, so that readiness and loading
 * are under their control. Time passes through Frame::Step, which lets the waiting routines go on.
 * The first test covers the order of prerequisites, the second both ways of measuring objectives:
 * counting events and reading the state.
 */
#include "spare/conditions.h"

#include <gtest/gtest.h>

#include "platform/foundation/domain_events.h"
#include "platform/services/inventory_service.h"

using namespace Kindrel;

namespace {

struct Tracker : IObjectiveTracker {
    std::vector<Ref<Objective>> objectives;
    std::map<Text, int> progressById;
    std::vector<Ref<Objective>> Objectives() override { return objectives; }
    void TrackProgress(
        const Objective& objective, int contribution, const std::vector<ObjectiveStateChange>&) override {
        // A new id starts at 0, so the map contains just the ids for which something was reported.
        progressById[objective.Id] += contribution;
    }
};

template <class Kind>
Ref<Kind> MakeObjective(const char* id, const char* commodityKey = "") {
    auto objective = Make<Kind>();
    objective->Id = id;
    if constexpr (requires { objective->CommodityKey; }) objective->CommodityKey = commodityKey;
    return objective;
}

}

TEST(Conditions, AreCheckedUntilTheFirstFailure) {
    PrerequisiteService service;
    bool isLoaded = false;
    std::string checkedKeys;
    auto isMet = [&](auto& owned) {
        checkedKeys += owned.CommodityKey.Str();
        return owned.CommodityKey != "B";
    };
    auto load = [&](Answer<> done) {
        isLoaded = true;
        done();
    };
    // Replaces the handler from the constructor, so the real inventory isn't asked.
    service.Register<CommodityOwnedPrerequisite>([&] { return isLoaded; }, isMet, load);
    std::vector<Ref<Prerequisite>> conditions;
    for (auto* key : {"A", "B", "C"}) {
        auto owned = Make<CommodityOwnedPrerequisite>();
        owned->CommodityKey = key;
        conditions.push_back(owned);
    }
    // Nothing is loaded yet, so isMet doesn't run and checkedKeys stays empty.
    EXPECT_EQ(service.TryEvaluate(conditions), std::nullopt);
    std::optional<bool> areMet;
    service.Evaluate(conditions, [&](bool result) { areMet = result; });
    // Up to 10 steps of one second outlast the 5 seconds that Wait gives the state before it calls
    // load.
    for (int i = 0; i < 10 && !areMet; ++i) Frame::Step(1);
    EXPECT_EQ(areMet, false);
    // A is met and B isn't, so C is never read.
    EXPECT_EQ(checkedKeys, "AB");
    EXPECT_EQ(service.TryEvaluate({}), true);
}

TEST(Objectives, CountIncreasesOfTheirGoods) {
    ObjectiveService service;
    Tracker tracker;
    tracker.objectives = {
        MakeObjective<ActiveCommodityObjective>("stars", "Stars"),
        MakeObjective<ActiveCommodityObjective>("gems", "Gems"),
        MakeObjective<QuestGroupCompletedObjective>("quests"),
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

    // Stars gain 15, then lose 5, which counts as 0. No objective wants Coins, and "words" adds
    // its 5 letters to quests. Gems is missing from the result because contributions of 0 aren't
    // reported.
    change("Stars", 10, 25);
    change("Stars", 25, 20);
    change("Coins", 0, 5);
    service.TrackActiveObjective(Text("words"));
    EXPECT_EQ(tracker.progressById, (std::map<Text, int>{{"stars", 15}, {"quests", 5}}));

    bool isLoaded = false;
    auto load = [&](Answer<> done) {
        isLoaded = true;
        done();
    };
    service.Register<QuestGroupCompletedObjective>([&] { return isLoaded; }, [](auto&) { return 3; }, load);
    std::map<Text, int> progress;
    service.GetObjectivesProgress(
        {tracker.objectives[2], MakeObjective<QuestGroupCompletedObjective>("more")},
        [&](const std::map<Text, int>& all) { progress = all; });
    // 100 steps of 0.1 seconds make about 10 seconds, again longer than the wait. The load for the
    // first objective serves the second, too.
    for (int i = 0; i < 100 && progress.empty(); ++i) Frame::Step(0.1);
    EXPECT_EQ(progress, (std::map<Text, int>{{"quests", 3}, {"more", 3}}));
    EXPECT_EQ(service.TryEvaluateComplete(*tracker.objectives[2]), true);
}
