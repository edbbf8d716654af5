// A movement of a tree of nodes: values over time, and calls on the way.
//
//   {
//     "$type": "Clip",
//     "tracks": {
//       "Icon.scale": [[0, 0.5], [0.15, 1.1], [0.25, 1]],
//       ":CanvasGroup.alpha": [[0, 0], [0.1, 1, "Linear"]],
//       "Badge.active": [[0, false], [0.2, true]]
//     },
//     "events": [{"at": 0.25, "call": "IntroComplete"}]
//   }
//
// A track is named by the way from the player's node to a node, or "path:Type", then a field; of several numbers also one
// alone, "Icon.scale.x". Numbers reach a key smoothly from the one before unless it says "Linear", "In", "Out" or "Step".
// Events call a method, by the name that its type registered, of a component on the player's node.
//
// With "loop" a player goes on as long as somebody may be looking, and then rests as a round ends: it should be short, and end as it
// begins. Only what says that something is under way has "rests": false.
#pragma once
#include "engine/parts.h"

namespace Engine {

class Clip final : public Asset {
public:
    enum class Ease : uint8_t { Smooth, Linear, In, Out, Step };
    struct Key {
        float time;
        std::array<float, 4> value;
        Ease ease;
    };
    struct Track {
        std::string path;  // to the node
        const PartType* part;  // null: a field of the node itself
        const PartField* field;  // null: whether the node is active
        size_t first, count;  // which of the field's numbers
        std::vector<Key> keys;
    };
    struct Event {
        float time;
        Text method;
        Value arg;
    };

    float length = 0;
    bool loop = false, rests = true;
    std::vector<Track> tracks;
    std::vector<Event> events;  // in the order of their times

    static Ref<Clip> Parse(std::string_view json);
    static Ref<Asset> Load(Archive& archive, std::string_view name);

    void Pose(Node& root, float time) const;
    void Call(Node& root, size_t event) const;  // as the tree then stands
    void Check(const Node& root) const;  // throws when a track or an event finds nothing there
};
ENUM_NAMES(Clip::Ease, Smooth, Linear, In, Out, Step)

// A clip under way. Goes from one thing that happens to the next, so that however long a step is, nothing is passed over.
struct ClipRun {
    enum class Met : uint8_t { Nothing, Event, End };

    Ref<Clip> clip;
    float time = 0;
    size_t next = 0;  // of the events

    Met Advance(float& seconds);  // takes off what it used; after Event, it was events[next − 1]
    void Restart() { time = 0, next = 0; }
};

// Plays clips on its node and what is below.
class ClipPlayer : public Component {
public:
    std::vector<Ref<Clip>> clips;
    bool playOnEnable = false;  // the first one
    float speed = 1;

    void Play(const Ref<Clip>& clip);  // from its start
    void PlayNamed(Text name);  // one of `clips`, or else a warning
    void Stop() { _run.clip = nullptr; }
    bool IsPlaying() const { return _run.clip != nullptr; }
    const Ref<Clip>& Playing() const { return _run.clip; }
    void Pose(const Clip& clip, float time) { clip.Pose(*node, time); }

    Signal<const Clip&> ended;  // by itself

    static void Describe(PartFields& f);

protected:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    void OnTick() override;

private:
    void Check() const;
    ClipRun _run;
    double _since = 0;  // it plays this one
    int _plays = 0;  // counts, to notice when a call starts another clip
};

}
