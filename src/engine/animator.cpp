/*
 * Plays clips on a node through layers of states, and changes states as parameters and clip time
 * allow. Each tick moves every layer forward through transitions, events and loops, and then poses
 * the node from all layers in order. The running values and layers lie parallel to the lists in
 * the graph, and BeginGraph rebuilds both from it. Calls that may come before the component is
 * enabled begin the graph themselves. Names are checked by AnimatorGraph::Check, and the
 * transition code relies on that when it uses an index without testing it.
 */
#include "engine/animator.h"

#include "engine/app.h"

namespace Engine {

// This is the 32-bit FNV-1a hash. The cast to uint8_t keeps characters above 127 from being
// extended with their sign. The result may be negative: an empty name gives -2128831035.
int Animator::Hash(std::string_view name) {
    uint32_t hash = 2166136261;
    for (char c : name) hash = (hash ^ uint8_t(c)) * 16777619;
    return int(hash);
}

// ---- Parameters ----

size_t Animator::IndexOf(Id parameter) const {
    // For an unknown parameter the result is the number of parameters, which Set and Get recognize
    // as out of range. The graph must exist.
    auto& all = (*graph)->parameters;
    return size_t(std::ranges::find(all, parameter.hash, [](auto& p) { return Hash(p.name); }) - all.begin());
}

void Animator::Set(Id parameter, float value) {
    if (!*graph) return;
    // The graph has to begin first, because BeginGraph would overwrite the new value with the
    // default.
    if (!_hasBegun) BeginGraph();
    size_t index = IndexOf(parameter);
    if (index < _values.size()) _values[index] = value;
}

float Animator::Get(Id parameter) const {
    // Get doesn't begin the graph. Before the first BeginGraph it returns 0, not the parameter's
    // default.
    size_t index = *graph ? IndexOf(parameter) : 0;
    return index < _values.size() ? _values[index] : 0;
}

// ---- States ----

void Animator::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    // Other properties, such as the speed, change without a restart.
    if (property != &graph) return;
    _hasBegun = false;
    if (IsActiveAndEnabled()) BeginGraph();
}

void Animator::OnEnabled() {
    // If another component was enabled first and has set a parameter, the animator has begun already.
    if (*graph && !_hasBegun) BeginGraph();
}

void Animator::BeginGraph() {
    // The flag is set first, because entering a state raises an event, and a handler that calls
    // Set or Play mustn't begin the graph again.
    _hasBegun = true;
    _values.clear();
    for (auto& parameter : (*graph)->parameters) _values.push_back(parameter.value);
    _layers.assign((*graph)->layers.size(), {});
    // Each layer starts in its first state.
    for (size_t i = 0; i < _layers.size(); ++i) EnterState(i, 0);
}

void Animator::EnterState(size_t layer, size_t state) {
    auto& current = _layers[layer];
    current.state = state;
    current.run = {CurrentState(layer).clip};
    // A state without a clip has nothing to wait for, so its timed transitions count as due at
    // once.
    current.hasPlayedOnce = !current.run.clip;
    if (current.run.clip) current.run.clip->Pose(*node, 0);
    // The event comes last, when the new state is complete. A handler may change the layers, so
    // `current` isn't used after it.
    stateEntered.Raise(CurrentState(layer).name, int(layer));
}

void Animator::Play(Id state, int layer) {
    // A negative layer becomes a huge number by the cast and is rejected, too. A missing layer is
    // ignored, while a missing state throws.
    if (!*graph || size_t(layer) >= (*graph)->layers.size()) return;
    if (!_hasBegun) BeginGraph();
    auto& states = (*graph)->layers[size_t(layer)].states;
    auto found = std::ranges::find(states, state.hash, [](auto& s) { return Hash(s.name); });
    if (found == states.end()) {
        throw InvalidArgument(Concat(node->Path(), ": the animator has no such state"));
    }
    EnterState(size_t(layer), size_t(found - states.begin()));
}

int Animator::StateHash(int layer) const {
    return size_t(layer) < _layers.size() ? Hash(CurrentState(size_t(layer)).name) : 0;
}

std::vector<Ref<Clip>> Animator::PlayingClips(int layer) const {
    if (size_t(layer) >= _layers.size() || !_layers[size_t(layer)].run.clip) return {};
    return {_layers[size_t(layer)].run.clip};
}

// ---- Transitions ----

static bool Holds(AnimatorGraph::Compare compare, float value, float wanted) {
    using enum AnimatorGraph::Compare;
    // Set and NotSet ignore the wanted value. The default case is the remaining comparison, below.
    switch (compare) {
        case Set: return value != 0;
        case NotSet: return value == 0;
        case Is: return value == wanted;
        case IsNot: return value != wanted;
        case Above: return value > wanted;
        default: return value < wanted;
    }
}

bool Animator::IsOpen(const AnimatorGraph::Transition& transition, const Layer& layer) const {
    // `after` is a fraction of the clip: 0.75 of a clip of 2 seconds is due at 1.5. A negative
    // value means no waiting. After one full play the transition stays due, even if a loop has
    // started again from 0.
    const bool isPlayed = transition.after < 0 || layer.hasPlayedOnce ||
        (layer.run.clip && layer.run.time >= transition.after * layer.run.clip->length);
    // Without conditions, the time alone opens the transition.
    return isPlayed && std::ranges::all_of(transition.when, [&](auto& condition) {
        return Holds(condition.compare, Get(condition.parameter), condition.value);
    });
}

size_t Animator::StateIndex(size_t layer, const Text& name) const {
    auto& states = (*graph)->layers[layer].states;
    return size_t(std::ranges::find(states, name, &AnimatorGraph::State::name) - states.begin());
}

const AnimatorGraph::Transition* Animator::FindOpenTransition(size_t layer) const {
    auto& current = _layers[layer];
    for (auto& transition : (*graph)->layers[layer].any) {
        // While its condition holds, such a transition would otherwise enter its own target again
        // and again.
        const bool leadsOn = StateIndex(layer, transition.to) != current.state;
        if (leadsOn && IsOpen(transition, current)) return &transition;
    }
    for (auto& transition : CurrentState(layer).next) {
        if (IsOpen(transition, current)) return &transition;
    }
    return nullptr;
}

bool Animator::TryTransition(size_t layer) {
    auto* transition = FindOpenTransition(layer);
    if (!transition) return false;
    // The transition belongs to the graph, which a handler may replace in EnterState, so it is
    // read completely before that call.
    const size_t nextState = StateIndex(layer, transition->to);
    // A trigger is used up by the transition that it opens.
    for (auto& condition : transition->when) {
        size_t index = IndexOf(condition.parameter);
        if ((*graph)->parameters[index].type == AnimatorGraph::Type::Trigger) _values[index] = 0;
    }
    // Fields that the next clip doesn't change keep the values that the old clip gives them now.
    if (auto& run = _layers[layer].run; run.clip) run.clip->Pose(*node, run.time);
    EnterState(layer, nextState);
    return true;
}

// ---- Time ----

// Returns the time in the clip at which the next transition can open without a change of any parameter.
float Animator::NextExitTime(size_t layer) const {
    auto& run = _layers[layer].run;
    float next = run.clip->length;
    for (auto& transition : CurrentState(layer).next) {
        float at = transition.after * run.clip->length;
        // Times already passed don't count. With a length of 2, exits at 0.25 and 0.75, and a time
        // of 0.6, the result is 1.5.
        if (at > run.time) next = std::min(next, at);
    }
    return next;
}

void Animator::Advance(size_t layer, float seconds) {
    // Transitions that follow one another without any time between them may form an endless circle.
    constexpr int maxInstantTransitions = 100;
    int instantTransitions = 0;
    // Events and handlers may replace the graph, so both conditions are tested again in each
    // round.
    while (_hasBegun && layer < _layers.size()) {
        if (instantTransitions < maxInstantTransitions && TryTransition(layer)) {
            ++instantTransitions;
            continue;
        }
        auto& current = _layers[layer];
        auto& run = current.run;
        const float pace = speed * CurrentState(layer).speed;
        if (!run.clip || seconds <= 0 || pace <= 0) break;
        // The end is handled only after the last event has been called. A clip that doesn't loop
        // keeps its last pose, and one without length would loop forever.
        if (run.time >= run.clip->length && run.nextEvent == run.clip->events.size()) {
            if (!run.clip->loop || run.clip->length <= 0) break;
            run.Restart();
        }
        // The lower limit keeps the step above zero when the clip is already at its end but still
        // has events to call.
        const float untilExit = std::max(NextExitTime(layer) - run.time, 1e-6f);
        const float stepLength = std::min(seconds * pace, untilExit);
        float unplayed = stepLength;
        auto milestone = run.Advance(unplayed);
        // Clip time is converted back to real time. At pace 2, 0.1 seconds allow a step of 0.2. If
        // an exit comes after 0.05, that costs 0.025 and leaves 0.075 seconds.
        seconds -= (stepLength - unplayed) / pace;
        if (stepLength > unplayed) {
            instantTransitions = 0;
        } else if (milestone == ClipRun::Milestone::Nothing) {
            break;  // the time is too short to change the position in the clip
        }
        if (milestone == ClipRun::Milestone::End) current.hasPlayedOnce = true;
        if (milestone == ClipRun::Milestone::Event) {
            // The event may change everything here, so `current` isn't used after it.
            auto clip = run.clip;
            // The run has already moved past this event, hence the - 1. The copied reference keeps
            // the clip alive if the event replaces the state.
            clip->CallEvent(*node, run.nextEvent - 1);
        }
    }
}

void Animator::Advance(float seconds) {
    if (!*graph) return;
    if (!_hasBegun) BeginGraph();
    for (size_t i = 0; i < _layers.size(); ++i) Advance(i, seconds);
    // Posing waits until all layers have advanced. Where two clips change the same field, the
    // later layer wins.
    for (auto& layer : _layers) {
        if (layer.run.clip) layer.run.clip->Pose(*node, layer.run.time);
    }
}

void Animator::OnTick() {
    Advance(Time::Delta());
}

// ---- In files ----

void AnimatorGraph::Check() const {
    auto check = [&](const Layer& layer, const Transition& transition) {
        // A transition can only lead to a state of its own layer.
        if (std::ranges::find(layer.states, transition.to, &State::name) == layer.states.end()) {
            throw FormatError(Concat("there is no state ", transition.to));
        }
        for (auto& condition : transition.when) {
            bool isKnown =
                std::ranges::find(parameters, condition.parameter, &Parameter::name) != parameters.end();
            if (!isKnown) throw FormatError(Concat("there is no parameter ", condition.parameter));
        }
    };
    for (auto& layer : layers) {
        // BeginGraph enters state 0 without looking, so an empty layer must be refused here.
        if (layer.states.empty()) throw FormatError("a layer has no states");
        for (auto& transition : layer.any) check(layer, transition);
        for (auto& state : layer.states) {
            for (auto& transition : state.next) check(layer, transition);
        }
    }
}

void Animator::Check() const {
    if (!*graph) return;
    for (auto& layer : (*graph)->layers) {
        for (auto& state : layer.states) {
            if (state.clip) state.clip->Check(*node);
        }
    }
}

// The value is only the start value. Changes go to the animator's own copy, so the graph stays as
// it was loaded.
void AnimatorGraph::Parameter::Describe(PartFields& f) {
    PART_FIELDS(f, Parameter, name, type, value);
}
void AnimatorGraph::Condition::Describe(PartFields& f) {
    PART_FIELDS(f, Condition, parameter, compare, value);
}
void AnimatorGraph::Transition::Describe(PartFields& f) {
    PART_FIELDS(f, Transition, to, when, after);
}
void AnimatorGraph::State::Describe(PartFields& f) {
    PART_FIELDS(f, State, name, clip, speed, next);
}
void AnimatorGraph::Layer::Describe(PartFields& f) {
    PART_FIELDS(f, Layer, states, any);
}
void AnimatorGraph::Describe(PartFields& f) {
    PART_FIELDS(f, AnimatorGraph, parameters, layers);
    f.Check(&AnimatorGraph::Check);
}
void Animator::Describe(PartFields& f) {
    PART_FIELDS(f, Animator, graph, speed, keepState);
    // Clips are checked here and not with the graph, because that check needs the node they are
    // played on.
    f.Check(&Animator::Check);
}

}
