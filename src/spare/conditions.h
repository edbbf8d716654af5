// Evaluates the server's conditions for the player. Prerequisites are met or not. Objectives have a number
// that grows until it reaches a goal. A condition without a registered handler for its type is never met.
//
//   auto all = Make<PrerequisiteService>();
//   all->Evaluate(listing->Prerequisites, [](bool met) { … });
#pragma once
#include <typeindex>

#include "base/answer.h"
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prerequisites.h"
#include "platform/foundation/common_service_factory.h"
#include "spare/tool_records.h"
#include "wire/api/records/objectives.h"

namespace Kindrel {

class InventoryService;

// Reads the player's state for a condition, with the handler for the condition's exact type.
template <class Condition, class Result>
class StateReader : public Tracked {
public:
    struct Handler {
        Function<bool()> IsStateReady;
        Function<Result(const Condition&)> Read;
        // Called at most once, if the state doesn't become ready by itself.
        Function<void(Answer<>)> LoadState;
    };
    template <class Kind>
    void Register(Function<bool()> isReady, Function<Result(const Kind&)> read,
        Function<void(Answer<>)> load = nullptr) {
        auto untyped = [read = std::move(read)](
                           const Condition& condition) { return read(static_cast<const Kind&>(condition)); };
        _handlers.insert_or_assign(
            &Kind::record, Make<Held>(Handler{std::move(isReady), std::move(untyped), std::move(load)}));
    }

    std::optional<Result> TryRead(const Condition& condition) const;  // empty if the state isn't ready
    // Waits a few seconds for the state, and then loads it if `loadState` is set. If it still isn't ready,
    // the result is false or 0.
    void Read(Ref<Condition> condition, Answer<Result> callback, bool loadState = true) {
        _routines.Start(Wait(condition, std::move(callback), loadState));
    }

private:
    struct Held : Object {
        explicit Held(Handler handler) : handler(std::move(handler)) {}
        Handler handler;
        bool isLoading = false;
    };
    Routine Wait(Ref<Condition> condition, Answer<Result> callback, bool loadState);
    Ref<Held> HandlerOf(const Condition& condition) const;

    std::map<const RecordType*, Ref<Held>> _handlers;

protected:
    Routines _routines;
};

class PrerequisiteService : public StateReader<Prerequisite, bool> {
public:
    PrerequisiteService();  // registers the handler for CommodityOwnedPrerequisite

    // Whether all conditions are met. Empty if this isn't known yet.
    std::optional<bool> TryEvaluate(const std::vector<Ref<Prerequisite>>& all) const;
    // Reads the conditions one after the other, and stops at the first that isn't met.
    void Evaluate(std::vector<Ref<Prerequisite>> all, Answer<bool> callback);

    // Raised with a type of condition when the state behind it has changed.
    Signal<const RecordType&> PrerequisiteChanged;
    template <class Kind>
    void RaisePrerequisiteChangedEvent() {
        PrerequisiteChanged.Raise(Kind::record);
    }
};

// Owns objectives that count events, and stores how far the player is.
class IObjectiveTracker {
public:
    virtual ~IObjectiveTracker() = default;
    virtual std::vector<Ref<Objective>> Objectives() = 0;
    // What the tracker stores about its objectives. Handlers of events can use it.
    virtual Ref<Object> ObjectivesState() { return nullptr; }
    virtual void TrackProgress(
        const Objective& objective, int contribution, const std::vector<ObjectiveStateChange>& changes) = 0;
    virtual void OnObjectiveChange() {}  // called when the player's inventory has changed
};

class ObjectiveService : public StateReader<Objective, int> {
public:
    ObjectiveService();  // registers the handlers for CommodityObjective and ActiveCommodityObjective

    std::optional<bool> TryEvaluateComplete(const Objective& objective) const;
    // Calls back with the progress of each objective, by its id.
    void GetObjectivesProgress(std::vector<Ref<Objective>> all, Answer<std::map<Text, int>> callback);

    // What an event contributes to an objective: an amount, and changes of the tracker's state.
    struct Contribution {
        int Quantity = 0;
        std::vector<ObjectiveStateChange> Changes = {};
    };
    // Registers how events of a type contribute to objectives of a type.
    template <class Kind, class Event>
    void RegisterActive(Function<Contribution(const Kind&, const Event&, const Ref<Object>& state)> count) {
        _active.insert_or_assign({&Kind::record, typeid(Event)},
            [count = std::move(count)](
                const Objective& objective, const void* event, const Ref<Object>& state) {
                return count(static_cast<const Kind&>(objective), *static_cast<const Event*>(event), state);
            });
    }
    // Counts an event for the objectives of all trackers.
    template <class Event>
    void TrackActiveObjective(const Event& event) {
        Track(typeid(Event), &event);
    }
    void RegisterTracker(IObjectiveTracker* tracker) { _trackers.push_back(tracker); }
    void UnregisterTracker(IObjectiveTracker* tracker) { std::erase(_trackers, tracker); }

private:
    Routine ReadOneByOne(std::vector<Ref<Objective>> all, Answer<std::map<Text, int>> callback);
    void Track(std::type_index type, const void* event);

    std::map<std::pair<const RecordType*, std::type_index>,
        Function<Contribution(const Objective&, const void* event, const Ref<Object>& state)>>
        _active;
    std::vector<IObjectiveTracker*> _trackers;
    Connections _connections;
};

}
