/*
 * Turns the JSON of a clip into tracks of keys, and sets the fields of a tree of nodes from them.
 * Parsing resolves each track's field once, but the node and its component are looked up again at
 * each pose; Pose skips those that are absent, while Check throws. ClipPlayer::OnTick lets ClipRun
 * advance from milestone to milestone, calls the events on the way and poses the tree for the time
 * reached. Parse ensures what later steps rely on: each track has a key, and keys and events are
 * in the order of their times.
 */
#include "engine/clip.h"

#include "base/json.h"
#include "engine/app.h"
#include "engine/player_attention.h"
#include "engine/part_reader.h"

namespace Engine {

// ---- What a track may change ----

// The fields that every node has.
static const PartType& NodeType() {
    static const PartType type(
        "Node", [](PartFields& f) { PART_FIELDS(f, Transform, position, rotation, scale); });
    return type;
}

// The fields of a node that has a rectangle.
static const PartType& RectangleType() {
    static const PartType type("rectangle", [](PartFields& f) {
        PART_FIELDS(
            f, RectTransform, anchoredPosition, sizeDelta, anchorMin, anchorMax, offsetMin, offsetMax, pivot);
    });
    return type;
}

// Pose converts Bool and Int32 in branches of their own and writes the rest as floats, so a new
// kind here needs a branch there.
static bool IsNumber(Kind kind) {
    return kind == Kind::Float || kind == Kind::Int32 || kind == Kind::Bool;
}

// Reads the name of a track, such as "Icon:Image.color.a".
static Clip::Track ParseTrackName(std::string_view name) {
    Clip::Track track{.path = {}, .part = nullptr, .field = nullptr, .first = 0, .count = 1, .keys = {}};
    const size_t colon = name.find(':');
    const bool hasType = colon != name.npos;
    // With a colon, the search starts behind the path, so "a.b:Image.color" has the path "a.b".
    // Without one, the first dot ends the path.
    const size_t dot = name.find('.', hasType ? colon : 0);
    if (dot == name.npos) throw FormatError("no field is named: \"path.field\" or \"path:Type.field\"");
    track.path = name.substr(0, hasType ? colon : dot);
    const auto field = name.substr(dot + 1);  // "color.a"
    const auto fieldName = field.substr(0, field.find('.'));
    // For "color" the start would be 6, past the end, where substr throws; min makes it 5, which
    // gives an empty text.
    const auto numberName = field.substr(std::min(fieldName.size() + 1, field.size()));  // "a", or nothing
    if (hasType) {
        const auto typeName = name.substr(colon + 1, dot - colon - 1);
        track.part = Parts::TypeNamed(typeName);
        if (!track.part) throw FormatError(Concat("no component is called ", typeName));
    } else if (field == "active") {
        return track;
    } else if (RectangleType().Field(fieldName)) {
        track.part = &RectangleType();
    }
    auto& type = track.part ? *track.part : NodeType();
    track.field = type.Field(fieldName);
    if (!track.field) throw FormatError(Concat(type.name, " has no such field"));
    auto& value = *track.field->type;
    const bool isNumber = value.kind == PartKind::Plain && IsNumber(value.plain->kind);
    track.count = isNumber ? 1 : value.floats.size();
    if (track.count == 0 || track.count > 4) {
        throw FormatError("only numbers, colours and switches change over time");
    }
    if (!numberName.empty()) {
        track.first = size_t(std::ranges::find(value.floats, numberName) - value.floats.begin());
        track.count = 1;
        if (track.first >= value.floats.size()) {
            throw FormatError(Concat("there is no \"", numberName, "\" in it"));
        }
    }
    return track;
}

// ---- Files ----

static Clip::Key ReadKey(const Clip::Track& track, const Value& from) {
    auto& parts = from.As<Value::List>();
    if (parts.size() < 2 || parts.size() > 3) {
        throw FormatError("a key is [time, value] or [time, value, ease]");
    }
    Clip::Key key{parts[0].To<float>(), {}, Clip::Ease::Smooth};
    // A track for one of several numbers doesn't match here, so its keys hold a bare number. It
    // goes to value[0], and `first` matters only when Pose writes it.
    bool isWholeField = track.field && track.count == track.field->type->floats.size();
    if (isWholeField) {
        PartReader({}).Read(*track.field->type, key.value.data(), parts[1]);
    } else {
        key.value[0] = parts[1].Is<bool>() ? parts[1].As<bool>() : parts[1].To<float>();
    }
    if (parts.size() == 3) {
        auto ease = ParseEnum<Clip::Ease>(parts[2].As<Text>());
        if (!ease) throw FormatError(Concat("no ease is called ", parts[2].As<Text>()));
        key.ease = *ease;
    }
    // Values that are only true or false can't change gradually.
    const bool isSwitch = !track.field ||
        (!isWholeField && track.field->type->kind == PartKind::Plain &&
            track.field->type->plain->kind == Kind::Bool);
    if (isSwitch) key.ease = Clip::Ease::Step;
    return key;
}

static Clip::Track ReadTrack(std::string_view target, const Value& keys) {
    auto track = ParseTrackName(target);
    for (auto& key : keys.As<Value::List>()) track.keys.push_back(ReadKey(track, key));
    if (track.keys.empty()) throw FormatError("it has no keys");
    // Equal times are allowed and make a jump: with the keys [0, 0], [1, 5], [1, 8], the value
    // nears 5 and is 8 from time 1 on.
    if (!std::ranges::is_sorted(track.keys, {}, &Clip::Key::time)) {
        throw FormatError("its keys are not in the order of their times");
    }
    return track;
}

Ref<Clip> Clip::Parse(std::string_view json) {
    auto clip = Make<Clip>();
    auto tree = ParseJson(json, true);
    for (auto& [name, value] : tree.As<Value::Map>()) {
        if (name == "length") {
            clip->length = value.To<float>();
        } else if (name == "loop") {
            clip->loop = value.As<bool>();
        } else if (name == "rests") {
            clip->rests = value.As<bool>();
        } else if (name == "tracks") {
            for (auto& [target, keys] : value.As<Value::Map>()) {
                WithErrorContext(target, [&] { clip->tracks.push_back(ReadTrack(target, keys)); });
            }
        } else if (name == "events") {
            for (auto& event : value.As<Value::List>()) {
                clip->events.push_back({event["at"].To<float>(), event["call"].As<Text>(), event["arg"]});
            }
            // Events at the same time keep their order in the file. ClipRun needs the list sorted
            // because it looks only at the next event.
            std::ranges::stable_sort(clip->events, {}, &Event::time);
        } else if (name != "$type") {
            throw FormatError(Concat("a clip has no \"", name, "\""));
        }
    }
    float lastTime = clip->events.empty() ? 0 : clip->events.back().time;
    for (auto& track : clip->tracks) lastTime = std::max(lastTime, track.keys.back().time);
    // Without a length, the clip ends with its last key or event. A shorter length is refused, as
    // playback stops at the length and would leave them out.
    if (clip->length == 0) clip->length = lastTime;
    if (clip->length < lastTime) throw FormatError("it ends before its last key or event");
    return clip;
}

Ref<Asset> Clip::Load(Archive& archive, std::string_view name) {
    auto file = Concat(name, ".json");
    auto bytes = archive.Read(file);
    if (!bytes || ParseJson(AsChars(*bytes))["$type"].ToText() != "Clip") return {};
    Ref<Clip> clip;
    WithErrorContext([&] { return archive.PathOf(file); }, [&] { clip = Parse(AsChars(*bytes)); });
    return clip;
}

// ---- The values at a time ----

static float Eased(Clip::Ease ease, float t) {
    // `t` is the part of the way from one key to the next. At 0.5, Smooth gives 0.5, In 0.25 and
    // Out 0.75.
    switch (ease) {
        case Clip::Ease::Smooth: return t * t * (3 - 2 * t);
        case Clip::Ease::In: return t * t;
        case Clip::Ease::Out: return t * (2 - t);
        case Clip::Ease::Step: return t < 1 ? 0 : 1;
        default: return t;
    }
}

static std::array<float, 4> ValueAt(const std::vector<Clip::Key>& keys, float time) {
    auto next = std::ranges::upper_bound(keys, time, {}, &Clip::Key::time);
    if (next == keys.begin()) return next->value;
    auto& from = next[-1];
    auto& to = next == keys.end() ? from : *next;
    auto value = from.value;
    // After the last key, `to` is `from`; t = 0 then avoids a division by zero and holds the
    // value.
    float t = to.time > from.time ? Eased(to.ease, (time - from.time) / (to.time - from.time)) : 0;
    for (size_t i = 0; i < 4; ++i) value[i] = Lerp(value[i], to.value[i], t);
    return value;
}

static Component* FindPart(const Node& node, const PartType& type) {
    for (auto& part : node.Components()) {
        if (Parts::TypeOf(*part) == &type) return part.get();
    }
    return nullptr;
}

// The object whose field the track changes, or null if the node doesn't have it.
static void* ObjectOf(const Clip::Track& track, Node& node) {
    if (!track.part) return &node.Place();
    if (track.part == &RectangleType()) return node.Rect();
    return FindPart(node, *track.part);
}

void Clip::Pose(Node& root, float time) const {
    for (auto& track : tracks) {
        Node* node = track.path.empty() ? &root : root.Find(track.path);
        if (!node) continue;
        auto value = ValueAt(track.keys, time);
        // This must come before ObjectOf: an "active" track has no part either, so it would get
        // the transform and then use a null field.
        if (!track.field) {
            node->SetActive(value[0] >= 0.5f);
            continue;
        }
        void* object = ObjectOf(track, *node);
        if (!object) continue;
        track.field->ChangeValue(object, [&](void* to) {
            auto* plain = track.field->type->plain;
            if (plain && plain->kind == Kind::Bool) {
                *static_cast<bool*>(to) = value[0] >= 0.5f;
            } else if (plain && plain->kind == Kind::Int32) {
                *static_cast<int*>(to) = int(std::lround(value[0]));
            } else {
                // A track of one number with first = 1 writes value[0] to the second float and
                // leaves the others alone.
                std::copy_n(value.begin(), track.count, static_cast<float*>(to) + track.first);
            }
        });
    }
}

static const PartMethod* FindMethod(const Component& part, std::string_view name) {
    auto* type = Parts::TypeOf(part);
    return type ? type->Method(name) : nullptr;
}

void Clip::CallEvent(Node& root, size_t index) const {
    auto& event = events[index];
    Pose(root, event.time);
    for (size_t i = 0; i < root.Components().size(); ++i) {
        auto& part = *root.Components()[i];
        auto* method = FindMethod(part, event.method);
        if (!method) continue;
        try {
            method->call(part, event.arg);
        } catch (...) {
            MainThread::Report(Concat(root.Path(), ": ", event.method));
        }
        return;
    }
}

void Clip::Check(Node& root) const {
    for (auto& track : tracks) {
        Node* node = track.path.empty() ? &root : root.Find(track.path);
        if (!node) throw FormatError(Concat("clip ", name, " moves a node that is not there: ", track.path));
        if (track.part && !ObjectOf(track, *node)) {
            throw FormatError(Concat("clip ", name, ": ", node->Path(), " has no ", track.part->name));
        }
    }
    for (auto& event : events) {
        bool isKnown = std::ranges::any_of(
            root.Components(), [&](auto& part) { return FindMethod(*part, event.method); });
        if (!isKnown) {
            throw FormatError(
                Concat("clip ", name, " calls ", event.method, ", which no component beside the player has"));
        }
    }
}

// ---- The player ----

ClipRun::Milestone ClipRun::Advance(float& seconds) {
    // With time 0.2, 0.1 seconds and an event at 0.25, the first call stops at 0.25 and leaves
    // 0.05 seconds; the next one goes on to 0.3. An event at the clip's end is met before End is
    // returned.
    const bool meetsEvent = nextEvent < clip->events.size() && clip->events[nextEvent].time <= time + seconds;
    const float until = meetsEvent ? clip->events[nextEvent].time : std::min(clip->length, time + seconds);
    seconds = std::max(0.f, seconds - (until - time));
    time = until;
    if (meetsEvent) {
        ++nextEvent;
        return Milestone::Event;
    }
    return time >= clip->length ? Milestone::End : Milestone::Nothing;
}

void ClipPlayer::Play(const Ref<Clip>& clip) {
    // Also counts a restart of the same clip, which OnTick couldn't tell from the clip's pointer.
    ++_playCount;
    _run = {clip};
    _startTime = Time::Unscaled();
    // Shows the first values at once. Events at time 0 wait for OnTick.
    if (clip) clip->Pose(*node, 0);
}

void ClipPlayer::PlayNamed(Text name) {
    auto found = std::ranges::find_if(clips, [&](auto& clip) { return clip && clip->name == name; });
    if (found == clips.end()) throw InvalidArgument(Concat(node->Path(), " has no clip called ", name));
    Play(*found);
}

void ClipPlayer::OnEnabled() {
    if (playOnEnable && !clips.empty()) Play(clips[0]);
}

void ClipPlayer::OnTick() {
    float secondsLeft = Time::Delta() * speed;
    // An event may start another clip. That one moves on from the next frame.
    for (int playCount = _playCount; _run.clip && playCount == _playCount;) {
        // An event may call Play or Stop, and Stop below clears _run.clip. This reference keeps
        // the clip alive for the calls that still use it.
        auto clip = _run.clip;
        auto milestone = _run.Advance(secondsLeft);
        if (milestone == ClipRun::Milestone::Event) {
            clip->CallEvent(*node, _run.nextEvent - 1);
            continue;
        }
        // A looping clip of length 0 would use up no time and keep OnTick in this loop, so it ends
        // like one that doesn't loop.
        if (milestone == ClipRun::Milestone::End && clip->loop && clip->length > 0) {
            // Without input, the clip waits at the end of the round.
            if (clip->rests && !IsLookedAt(_startTime)) return clip->Pose(*node, _run.time);
            // The seconds left carry over: from 0.9 in a clip of 1 second, a frame of 0.3 ends at
            // 0.2 of the next round.
            _run.Restart();
            continue;
        }
        clip->Pose(*node, _run.time);
        if (milestone == ClipRun::Milestone::Nothing) return;
        // Stopping comes before the signal, so that a listener can play the next clip without
        // having it stopped here.
        Stop();
        ended.Raise(*clip);
    }
}

void ClipPlayer::Check() const {
    for (auto& clip : clips) {
        if (clip) clip->Check(*node);
    }
}

void ClipPlayer::Describe(PartFields& f) {
    PART_FIELDS(f, ClipPlayer, clips, playOnEnable, speed);
    // An event of a clip can call these too, as the player is itself a component on that node.
    f.Method("Play", &ClipPlayer::PlayNamed);
    f.Method("Stop", &ClipPlayer::Stop);
    f.Check(&ClipPlayer::Check);
}

}
