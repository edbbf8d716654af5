// An animation of a tree of nodes: fields that change over time, and methods that are called on the way.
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
// A track changes one field. It is named "path.field" for a field of a node, or "path:Type.field" for a
// field of a component, and its path leads there from the ClipPlayer's node. "Icon.scale.x" changes only
// one of the field's numbers. A key is [time in seconds, value] or [time, value, ease]. The value changes
// smoothly from the key before, unless the ease is "Linear", "In", "Out" or "Step".
//
// An event calls a method of a component on the ClipPlayer's node, by the name that the component's type
// has registered for it.
//
// With "loop" the clip starts again whenever it ends. When there has been no input for a while, it pauses
// at the end of a round. So a loop should be short, and end as it begins. Only an animation that shows work
// in progress should have "rests": false, which lets it go on.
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
        const PartType* part;  // a component or the rectangle; null if every node has the field
        const PartField* field;  // null if the track sets whether the node is active
        size_t first, count;  // which of the field's numbers it changes
        std::vector<Key> keys;
    };
    struct Event {
        float time;
        Text method;
        Value arg;
    };

    float length = 0;  // seconds
    bool loop = false, rests = true;
    std::vector<Track> tracks;
    std::vector<Event> events;  // sorted by time

    static Ref<Clip> Parse(std::string_view json);
    static Ref<Asset> Load(Archive& archive, std::string_view name);

    // Gives all fields the values that they have at this time.
    void Pose(Node& root, float time) const;
    // Poses the tree for the event's time, then calls the event's method.
    void CallEvent(Node& root, size_t event) const;
    // Throws if a track or an event refers to something that `root` doesn't have.
    void Check(Node& root) const;
};
ENUM_NAMES(Clip::Ease, Smooth, Linear, In, Out, Step)

// How far a clip has been played. It advances from one event to the next, so that a long frame skips none.
struct ClipRun {
    enum class Milestone : uint8_t { Nothing, Event, End };

    Ref<Clip> clip;
    float time = 0;
    size_t nextEvent = 0;  // the index of the next event

    // Plays for `seconds`, but only up to the next event or the end, and subtracts the time that this took.
    // After Event, that event is events[nextEvent − 1].
    Milestone Advance(float& seconds);
    void Restart() {
        time = 0;
        nextEvent = 0;
    }
};

// Plays clips, one at a time, on its node and the nodes below.
class ClipPlayer : public Component {
public:
    std::vector<Ref<Clip>> clips;
    bool playOnEnable = false;  // plays the first clip
    float speed = 1;

    void Play(const Ref<Clip>& clip);  // from the start
    void PlayNamed(Text name);  // plays one of `clips`; throws if none has this name
    void Stop() { _run.clip = nullptr; }
    bool IsPlaying() const { return _run.clip != nullptr; }
    const Ref<Clip>& CurrentClip() const { return _run.clip; }
    void Pose(const Clip& clip, float time) { clip.Pose(*node, time); }

    Signal<const Clip&> ended;  // not raised for a clip that was stopped

    static void Describe(PartFields& f);

protected:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    void OnTick() override;

private:
    void Check() const;
    ClipRun _run;
    double _startTime = 0;  // when the clip was started
    // Counts calls of Play, so that OnTick notices when an event has started another clip.
    int _playCount = 0;
};

}
