// What the server asks of players before it gives them something: conditions that hold or don't, and goals on the way to which
// they are. Whoever knows about a kind of either enters how to tell; nobody meets one that is unknown.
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

// Reads what a player has done about something of the server's, by its exact kind.
template <class Condition, class Result>
class StateReader : public Tracked {
public:
    struct Handler {
        Function<bool()> IsStateReady;
        Function<Result(const Condition&)> Read;
        Function<void(Answer<>)> LoadState;  // once, when it doesn't come by itself
    };
    template <class Kind>
    void Register(Function<bool()> isReady, Function<Result(const Kind&)> read,
        Function<void(Answer<>)> load = nullptr) {
        auto untyped = [read = std::move(read)](
                           const Condition& condition) { return read(static_cast<const Kind&>(condition)); };
        _handlers.insert_or_assign(
            &Kind::record, Make<Held>(Handler{std::move(isReady), std::move(untyped), std::move(load)}));
    }

    std::optional<Result> TryRead(const Condition& condition) const;  // none: it is not known yet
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
    PrerequisiteService();  // with the platform's own: CommodityOwnedPrerequisite

    std::optional<bool> TryEvaluate(const std::vector<Ref<Prerequisite>>& all) const;
    // one after the other, up to the first that doesn't hold
    void Evaluate(std::vector<Ref<Prerequisite>> all, Answer<bool> callback);

    // Something that conditions of a kind ask about has changed.
    Signal<const RecordType&> PrerequisiteChanged;
    template <class Kind>
    void RaisePrerequisiteChangedEvent() {
        PrerequisiteChanged.Raise(Kind::record);
    }
};

// Goals that grow with what happens belong to a tracker, who keeps how far they are.
class IObjectiveTracker {
public:
    virtual ~IObjectiveTracker() = default;
    virtual std::vector<Ref<Objective>> Objectives() = 0;
    virtual Ref<Object> ObjectivesState() { return nullptr; }  // what he keeps about them
    virtual void TrackProgress(
        const Objective& objective, int contribution, const std::vector<ObjectiveStateChange>& changes) = 0;
    virtual void OnObjectiveChange() {}  // the state behind the others has changed
};

class ObjectiveService : public StateReader<Objective, int> {
public:
    ObjectiveService();  // with the platform's own: CommodityObjective, ActiveCommodityObjective

    std::optional<bool> TryEvaluateComplete(const Objective& objective) const;
    // by their ids
    void GetObjectivesProgress(std::vector<Ref<Objective>> all, Answer<std::map<Text, int>> callback);

    // What an event means for goals of a kind: how much it adds, and what else its tracker is to keep.
    struct Contribution {
        int Quantity = 0;
        std::vector<ObjectiveStateChange> Changes = {};
    };
    template <class Kind, class Event>
    void RegisterActive(Function<Contribution(const Kind&, const Event&, const Ref<Object>& state)> count) {
        _active.insert_or_assign({&Kind::record, typeid(Event)},
            [count = std::move(count)](
                const Objective& objective, const void* event, const Ref<Object>& state) {
                return count(static_cast<const Kind&>(objective), *static_cast<const Event*>(event), state);
            });
    }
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
