// Animates a node with a state machine. Each state has a clip, and parameters decide when the next state
// begins. The states are described in a file:
//
//   {
//     "$type": "AnimatorGraph",
//     "parameters": [["open", "Bool"], ["count", "Int", 3], ["skip", "Trigger"]],
//     "layers": [{
//       "states": [
//         {"name": "Closed", "clip": "closed",
//             "next": [{"to": "Opening", "when": [["open"], ["count", "Above", 0]]}]},
//         {"name": "Opening", "clip": "opening", "next": [{"to": "Open", "after": 1}]},
//         {"name": "Open"}
//       ],
//       "any": [{"to": "Open", "when": [["skip"]]}]
//     }]
//   }
#pragma once
#include "engine/clip.h"

namespace Engine {

class AnimatorGraph final : public Asset {
public:
    enum class Type : uint8_t { Int, Float, Bool, Trigger };
    enum class Compare : uint8_t { Set, NotSet, Is, IsNot, Above, Below };

    struct Parameter {
        Text name;
        Type type = Type::Int;
        float value = 0;
        static void Describe(PartFields& f);
    };
    struct Condition {
        Text parameter;
        Compare compare = Compare::Set;
        float value = 0;
        static void Describe(PartFields& f);
    };
    struct Transition {
        Text to;
        std::vector<Condition> when;  // all of them have to hold
        float after = -1;  // the part of the clip that must have been played, up to 1; −1: no condition
        static void Describe(PartFields& f);
    };
    struct State {
        Text name;
        Ref<Clip> clip;  // null: nothing moves, and the state counts as played at once
        float speed = 1;
        std::vector<Transition> next;
        static void Describe(PartFields& f);
    };
    struct Layer {
        std::vector<State> states;  // the layer begins with the first
        std::vector<Transition> any;  // possible in every state, except the one to which they lead
        static void Describe(PartFields& f);
    };

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;

    static void Describe(PartFields& f);
    void Check() const;
};
ENUM_NAMES(AnimatorGraph::Type, Int, Float, Bool, Trigger)
ENUM_NAMES(AnimatorGraph::Compare, Set, NotSet, Is, IsNot, Above, Below)

class Animator : public Component {
public:
    Property<Ref<AnimatorGraph>> graph{this};
    float speed = 1;  // at any speed, all events of all clips are called, and in order
    bool keepState = false;  // true: the animator goes on where it was when it is enabled again

    static int Hash(std::string_view name);
    // The name of a parameter or a state, as its hash.
    struct Id {
        int hash;
        Id(int hash) : hash(hash) {}
        Id(std::string_view name) : hash(Hash(name)) {}
        Id(const char* name) : Id(std::string_view(name)) {}
        Id(const Text& name) : Id(name.View()) {}
    };
    void SetInt(Id parameter, int value) { Set(parameter, float(value)); }
    void SetFloat(Id parameter, float value) { Set(parameter, value); }
    void SetBool(Id parameter, bool value) { Set(parameter, value); }
    void SetTrigger(Id parameter) { Set(parameter, 1); }
    void ResetTrigger(Id parameter) { Set(parameter, 0); }
    float Get(Id parameter) const;  // 0 if there is no such parameter

    int StateHash(int layer = 0) const;
    std::vector<Ref<Clip>> PlayingClips(int layer = 0) const;
    void Play(Id state, int layer = 0);
    void Pose(const Clip& clip, float time) { clip.Pose(*node, time); }
    void Advance(float seconds);

    Signal<Text, int> stateEntered;  // the name of the new state, and its layer

    static void Describe(PartFields& f);
    void OnPropertyChanged(const void* property) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override { _hasBegun = _hasBegun && keepState; }
    void OnTick() override;

private:
    struct Layer {
        size_t state = 0;
        ClipRun run;
        bool hasPlayedOnce = false;  // the clip of the current state has reached its end, or there is none
    };
    void BeginGraph();
    void Set(Id parameter, float value);
    size_t IndexOf(Id parameter) const;
    const AnimatorGraph::State& CurrentState(size_t layer) const {
        return (*graph)->layers[layer].states[_layers[layer].state];
    }
    void EnterState(size_t layer, size_t state);
    bool TryTransition(size_t layer);  // makes the first open transition, and returns whether there was one
    const AnimatorGraph::Transition* FindOpenTransition(size_t layer) const;  // null if none is open
    bool IsOpen(const AnimatorGraph::Transition& transition, const Layer& layer) const;
    size_t StateIndex(size_t layer, const Text& name) const;
    float NextExitTime(size_t layer) const;
    void Advance(size_t layer, float seconds);
    void Check() const;

    std::vector<float> _values;  // of the parameters, in their order
    std::vector<Layer> _layers;
    bool _hasBegun = false;
};

}
