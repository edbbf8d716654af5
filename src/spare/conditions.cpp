/*
 * Finds out whether conditions are met and how far objectives have come, with handlers registered
 * by exact record type. TryRead answers at once or with nothing, while Read starts the routine
 * Wait, which gives the state time and may load it. Objectives have a second path: an event goes
 * through Track to the trackers, which are told what it contributes. Inventory changes feed that
 * path as gains.
 */
#include "spare/conditions.h"

#include "base/awaited.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/services/inventory_service.h"
#include "spare/server_inventory.h"

namespace Kindrel {

// ---- Reading the state ----

template <class Condition, class Result>
auto StateReader<Condition, Result>::HandlerOf(const Condition& condition) const -> Ref<Held> {
    auto found = _handlers.find(&condition.recordType());
    if (found != _handlers.end()) return found->second;
    Log::Warn("This kind of condition does not have a registered handler and will always fail evaluation",
        {{"type", condition.recordType().Name()}});
    return nullptr;
}

template <class Condition, class Result>
std::optional<Result> StateReader<Condition, Result>::TryRead(const Condition& condition) const {
    auto held = HandlerOf(condition);
    // Result{} is false or 0, and unlike nullopt it is a final answer: waiting wouldn't bring a
    // handler.
    if (!held) return Result{};
    return held->handler.IsStateReady() ? std::optional(held->handler.Read(condition)) : std::nullopt;
}

template <class Condition, class Result>
Routine StateReader<Condition, Result>::Wait(
    Ref<Condition> condition, Answer<Result> callback, bool loadState) {
    constexpr double Patience = 5;  // seconds
    auto held = HandlerOf(*condition);
    if (!held) co_return callback(Result{});
    // The Ref keeps the handler alive during the waits, even if Register replaces it meanwhile.
    auto isReady = [held] { return held->handler.IsStateReady(); };
    co_await Until(isReady, Patience);
    const bool needsLoading = !isReady() && loadState && held->handler.LoadState && !held->isLoading;
    if (needsLoading) {
        // Set before the load starts and never cleared, so a later Wait doesn't load again, not
        // even after a load that failed.
        held->isLoading = true;
        Awaited<void> loaded;
        held->handler.LoadState(loaded.Callback());
        co_await loaded;
    }
    callback(isReady() ? held->handler.Read(*condition) : Result{});
}

// The members are defined here and not in the header, so another combination of types needs its
// own line to link.
template class StateReader<Prerequisite, bool>;
template class StateReader<Objective, int>;

// ---- Prerequisites ----

static bool IsInventoryKnown() {
    return Service<InventoryService>()->IsAvailable();
}
static void LoadInventory(Answer<> done) {
    // The error can be dropped because Wait asks IsStateReady again after the load. If the
    // inventory is still unknown, the result is false or 0.
    ServerInventory::Refresh([done = std::move(done)](const Ref<Error>&) { done(); });
}

PrerequisiteService::PrerequisiteService() {
    Register<CommodityOwnedPrerequisite>(
        IsInventoryKnown,
        [](auto& owned) {
            return Service<InventoryService>()->CanAfford(owned.CommodityKey, owned.Quantity);
        },
        LoadInventory);
}

std::optional<bool> PrerequisiteService::TryEvaluate(const std::vector<Ref<Prerequisite>>& all) const {
    std::optional<bool> result = true;
    for (auto& condition : all) {
        auto met = TryRead(*condition);
        // One failure settles the result even if earlier conditions are unknown: unknown, then
        // false gives false, but unknown, then true gives nullopt. An empty list gives true.
        if (met == false) return false;
        if (!met) result = std::nullopt;
    }
    return result;
}

void PrerequisiteService::Evaluate(std::vector<Ref<Prerequisite>> all, Answer<bool> callback) {
    if (all.empty()) return callback(true);
    auto first = all.front();
    all.erase(all.begin());
    // The rest of the list moves into the callback, so the next condition isn't read until this
    // one is met. The answer is false if the service is gone by then.
    Read(first, [self = Weak(this), all = std::move(all), callback = std::move(callback)](bool met) mutable {
        if (!self || !met) return callback(false);
        self->Evaluate(std::move(all), std::move(callback));
    });
}

// ---- Objectives ----

ObjectiveService::ObjectiveService() {
    // Progress is the current balance, so it can fall again when the player spends.
    Register<CommodityObjective>(
        IsInventoryKnown,
        [](auto& goal) { return Service<InventoryService>()->GetBalance(goal.CommodityKey); }, LoadInventory);
    _connections += DomainEvents::RegisterDomainEventHandler<InventoryUpdatedEvent>([this](auto&) {
        // The loop uses a copy, because trackers may come and go during the calls.
        for (auto* tracker : std::vector(_trackers)) tracker->OnObjectiveChange();
    });
    RegisterActive<ActiveCommodityObjective, LineItemAdjustmentDto>([](auto& goal, auto& gain, auto&) {
        return Contribution{gain.CommodityKey == goal.CommodityKey ? std::max<int>(gain.Quantity, 0) : 0};
    });
    _connections += DomainEvents::RegisterDomainEventHandler<InventoryItemUpdatedEvent>([this](auto& change) {
        LineItemAdjustmentDto gain;
        gain.CommodityKey = change.InventoryItem->CommodityKey;
        // The difference, not the new total: 10 to 25 is a gain of 15. 25 to 20 gives -5, which
        // the handler above turns into 0.
        gain.Quantity = change.InventoryItem->Quantity - change.PreviousQuantity;
        TrackActiveObjective(gain);
    });
}

std::optional<bool> ObjectiveService::TryEvaluateComplete(const Objective& objective) const {
    auto progress = TryRead(objective);
    if (!progress) return std::nullopt;
    // An UnknownObjective without a handler reads as 0, which would already reach a RequiredValue
    // of 0.
    return *progress >= objective.RequiredValue && &objective.recordType() != &UnknownObjective::record;
}

void ObjectiveService::GetObjectivesProgress(
    std::vector<Ref<Objective>> all, Answer<std::map<Text, int>> callback) {
    _routines.Start(ReadOneByOne(std::move(all), std::move(callback)));
}

// Reads the objectives one after the other. What is loaded for one of them is then ready for the others.
Routine ObjectiveService::ReadOneByOne(
    std::vector<Ref<Objective>> all, Answer<std::map<Text, int>> callback) {
    std::map<Text, int> progress;
    for (auto& objective : all) {
        Awaited<int> known;
        Read(objective, known.Callback());
        progress[objective->Id] = co_await known;
    }
    callback(std::move(progress));
}

void ObjectiveService::Track(std::type_index type, const void* event) {
    for (auto* tracker : std::vector(_trackers)) {
        for (auto& objective : tracker->Objectives()) {
            // Both types must match exactly, which is what makes the casts in RegisterActive
            // valid.
            const auto count = _active.find({&objective->recordType(), type});
            if (count == _active.end()) continue;
            const Contribution contribution = count->second(*objective, event, tracker->ObjectivesState());
            // An amount of 0 or less is passed on only together with state changes.
            if (contribution.Quantity > 0 || !contribution.Changes.empty()) {
                tracker->TrackProgress(*objective, contribution.Quantity, contribution.Changes);
            }
        }
    }
}

}
