/*
 * Checks how clips, state machines and the clip player work in running scenes. The fixture writes
 * a small archive of JSON files into a temporary folder; the tests load a door from it or build
 * one by hand, advance the time themselves, and look at the nodes and at the lines that clip
 * events have said. Those lines gather in one list shared by the tests, so it is emptied after
 * each of them. The archive reads a file only when an asset is loaded, which lets a test rewrite
 * its files first.
 */
#include "engine/animator.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/input.h"
#include "engine/particles.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"

using namespace Engine;

namespace {

std::vector<std::string> spokenLines;

// Remembers the lines that clips say.
struct Ear : Component {
    // Clip events find this method by the name given in Describe, so "call": "Say" in the files
    // depends on that string.
    void Say(Text what) { spokenLines.push_back(what.Str()); }
    static void Describe(PartFields& f) { f.Method("Say", &Ear::Say); }
};

// An archive of files in a folder: a door and its animations.
struct Animations : testing::Test {
    Animations() {
        RegisterEngine();
        REGISTER_PARTS(Ear);
        // The process id keeps test runs that go on at the same time out of each other's files.
        folder = std::filesystem::path(testing::TempDir()) / Concat("animations", getpid());
        // Ear sits on the same node as the Animator because events call the components beside the
        // player. Hinge has no rectangle, which one of the fault cases needs.
        Write("Door.json",
            R"({"Ear": {}, "Animator": {"graph": "DoorStates"}, "children": [{"name": "Leaf", "rect": {"width": 10, "height": 10}}, {"name": "Hinge", "rect": false}]})");
        // count starts at 3 and the condition asks for more than 2, so only open holds the door in
        // Closed.
        Write("DoorStates.json", R"({
            "$type": "AnimatorGraph",
            "parameters": [["open", "Bool"], ["count", "Int", 3], ["skip", "Trigger"]],
            "layers": [{"states": [
                {"name": "Closed", "next": [{"to": "Opening", "when": [["open"], ["count", "Above", 2]]}]},
                {"name": "Opening", "clip": "Opening", "next": [{"to": "Waving", "after": 1}]},
                {"name": "Waving", "clip": "Waving", "next": [{"to": "Closed", "when": [["open", "NotSet"]], "after": 1}]}],
              "any": [{"to": "Waving", "when": [["skip"]]}]}]
        })");
        Write("Opening.json", R"({"$type": "Clip", "tracks": {"Leaf.rotation.z": [[0, 0], [1, 90, "Linear"]]},
            "events": [{"at": 0, "call": "Say", "arg": "creak"}, {"at": 1, "call": "Say", "arg": "bang"}]})");
        // The length of 0.5 goes beyond the last key, so the leaf is inactive for the last 0.1
        // seconds of each round.
        Write("Waving.json",
            R"({"$type": "Clip", "loop": true, "length": 0.5, "tracks": {"Leaf.scale": [[0, 1], [0.25, [2, 3, 1]]], "Leaf.active": [[0, true], [0.4, false]]},
            "events": [{"at": 0.25, "call": "Say", "arg": "wave"}]})");
        archive = Archive::Open("doors.ab", folder);
    }
    ~Animations() override {
        // The scenes go first, while the folder still exists. The list is emptied last, so that
        // lines said during the shutdown don't reach the next test.
        App::ShutDown();
        std::filesystem::remove_all(folder);
        spokenLines.clear();
    }
    void Write(const char* name, std::string_view text) { WriteFile(folder / name, text); }
    using Lines = std::vector<std::string>;
    // Empties the list too, so each check covers only the lines since the one before.
    Lines ConsumeLog() { return std::exchange(spokenLines, {}); }

    std::filesystem::path folder;
    Ref<Archive> archive;
};

}

TEST_F(Animations, ParametersAndClipEndsChangeTheState) {
    auto& door = archive->Load<Template>("Door")->Instantiate();
    auto& leaf = door.Child(0);
    auto& animator = *door.Get<Animator>();
    std::vector<std::string> states;
    auto listening =
        animator.stateEntered.Connect([&](const Text& state, int) { states.push_back(state.Str()); });

    App::Step(0.5);
    EXPECT_EQ(animator.StateHash(), Animator::Hash("Closed"));
    EXPECT_TRUE(animator.PlayingClips().empty());

    animator.SetBool("open", true);
    // The transition and the first half second of Opening fall into the same step: half of 90
    // degrees is 45.
    App::Step(0.5);
    EXPECT_EQ(leaf.Place().rotation->z, 45);
    EXPECT_EQ(ConsumeLog(), Lines{"creak"});
    // The first 0.5 seconds finish Opening, and the remaining 0.375 go on in Waving, past its key
    // and event at 0.25.
    App::Step(0.5 + 0.375);
    EXPECT_EQ(states, (Lines{"Opening", "Waving"}));
    EXPECT_EQ(leaf.Place().rotation->z, 90);
    EXPECT_EQ(*leaf.Place().scale, (Vec3{2, 3, 1}));
    EXPECT_EQ(ConsumeLog(), (Lines{"bang", "wave"}));

    // 0.375 + 0.05 is 0.425, just past the key at 0.4 that switches the leaf off.
    App::Step(0.05);
    EXPECT_FALSE(leaf.ActiveSelf());

    // A trigger can interrupt any state, and is used up then.
    animator.Play("Opening");
    animator.SetTrigger(Animator::Hash("skip"));
    // The step is far shorter than the clip, so the change can't come from the end of Opening.
    App::Step(0.01);
    EXPECT_EQ(animator.StateHash(), Animator::Hash("Waving"));
    EXPECT_EQ(animator.Get("skip"), 0);
}

TEST_F(Animations, FastClipsCallEveryEventInOrder) {
    auto& door = archive->Load<Template>("Door")->Instantiate();
    auto& animator = *door.Get<Animator>();
    animator.speed = 10000;

    animator.SetBool("open", true);
    animator.Advance(0.0003f);  // at this speed, three seconds of the clips
    // Opening takes the first second. The other two hold four rounds of Waving, each with its
    // event at 0.25, and open stays true, so the way back to Closed is shut. The last wave comes
    // after 2.75 seconds, which leaves room for rounding.
    EXPECT_EQ(ConsumeLog(), (Lines{"creak", "bang", "wave", "wave", "wave", "wave"}));
}

TEST_F(Animations, AClipWithoutLengthCallsItsEventOnce) {
    Write("Opening.json",
        R"({"$type": "Clip", "tracks": {"Leaf.rotation.z": [[0, 90]]}, "events": [{"at": 0, "call": "Say", "arg": "bang"}]})");
    Write("DoorStates.json",
        R"({"$type": "AnimatorGraph", "layers": [{"states": [{"name": "Open", "clip": "Opening"}]}]})");
    archive->Load<Template>("Door")->Instantiate();

    App::Step(0.1);
    // This step would say "bang" again if the state restarted its finished clip.
    App::Step(0.1);
    EXPECT_EQ(ConsumeLog(), Lines{"bang"});
}

TEST_F(Animations, AClipPlayerReportsTheEndOfItsClip) {
    auto& node = Node::New("Door");
    Node::New("Leaf", &node);
    node.Add<Ear>();
    auto& player = node.Add<ClipPlayer>();
    player.clips = {archive->Load<Clip>("Opening"), archive->Load<Clip>("Waving")};
    int ends = 0;
    auto listening = player.ended.Connect([&](const Clip&) { ++ends; });

    player.PlayNamed("Opening");
    App::Step(0.5);
    EXPECT_TRUE(player.IsPlaying());
    // Only half a second of the clip is left. The surplus must neither repeat events nor report
    // the end twice.
    App::Step(2);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(ConsumeLog(), (Lines{"creak", "bang"}));

    player.PlayNamed("Waving");
    // In rounds of 0.5 seconds, the event comes at 0.25, 0.75 and 1.25.
    App::Step(1.3);
    EXPECT_EQ(ConsumeLog(), (Lines{"wave", "wave", "wave"}));
}

// After some time without input, looping clips and particles rest. Only those that show work go on.
TEST_F(Animations, LoopsPauseWhileThePlayerIsIdle) {
    Input::Reset();
    // `begin` holds the first fields of the JSON, so that one clip can have "rests": false.
    // Returns the leaf, which is the node that the clip turns.
    auto play = [&](const char* clip, std::string_view begin) -> Node& {
        Write(Concat(clip, ".json").c_str(),
            Concat("{", begin, R"("loop": true, "tracks": {"Leaf.rotation.z": [[0, 0], [1, 30], [2, 0]]}})"));
        auto& node = Node::New("Door");
        auto& leaf = Node::New("Leaf", &node);
        node.Add<ClipPlayer>().Play(archive->Load<Clip>(clip));
        return leaf;
    };
    auto& leaf = play("Swaying", R"("$type": "Clip", )");
    auto& worker = play("Working", R"("$type": "Clip", "rests": false, )");
    auto& sparks = Node::New("Sparks").Add<Particles>();
    // Returns what has moved within this time.
    auto movedParts = [&](double seconds) {
        std::set<std::string> parts;
        for (; seconds > 0; seconds -= 0.125) {
            App::Step(0.125);
            // Any turn away from 0 counts, so a clip that rested halfway would still be listed.
            // The leaf has to come to rest at 0, where its loop begins and ends.
            if (leaf.Place().rotation->z != 0) parts.insert("leaf");
            if (worker.Place().rotation->z != 0) parts.insert("worker");
            if (sparks.ParticleCount() > 0) parts.insert("sparks");
        }
        return parts;
    };

    using PartNames = std::set<std::string>;
    // The second round shows that what rests wakes up again after input.
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_EQ(movedParts(0.5), (PartNames{"leaf", "sparks", "worker"}));
        movedParts(10);
        EXPECT_EQ(movedParts(20), PartNames{"worker"});
        Input::Post({Input::Event::Move});  // the player is back
    }
}

TEST_F(Animations, FaultsInClipsAndStatesAreReported) {
    struct Case {
        const char *file, *text, *message;
    };
    // No step runs here, so each fault has to be found while the door is loaded and created, not
    // when a clip reaches the event concerned.
    for (auto& [file, text, message] : std::initializer_list<Case>{
             {"Opening.json", R"({"$type": "Clip", "tracks": {"Leaf.colour": [[0, 0]]}})",
                 "doors/Opening.json: Leaf.colour: Node has no such field"},
             {"Opening.json", R"({"$type": "Clip", "tracks": {"Sheet.scale": [[0, 0]]}})",
                 "clip Opening moves a node that is not there: Sheet"},
             {"Opening.json", R"({"$type": "Clip", "tracks": {"Hinge.sizeDelta.x": [[0, 0]]}})",
                 "clip Opening: Door/Hinge has no rectangle"},
             {"Opening.json", R"({"$type": "Clip", "events": [{"at": 1, "call": "Sing"}]})",
                 "clip Opening calls Sing, which no component beside the player has"},
             {"DoorStates.json",
                 R"({"$type": "AnimatorGraph", "layers": [{"states": [{"name": "A", "next": [["B"]]}]}]})",
                 "DoorStates.json: there is no state B"},
             {"DoorStates.json", R"({"$type": "Other"})",
                 "there is no AnimatorGraph \"DoorStates\" in doors.ab"},
         }) {
        auto before = *ReadFile(folder / file);
        Write(file, text);
        // Stays if nothing is thrown, so that the check fails with a readable text.
        std::string reported = "nothing";
        try {
            // This reads the new text only if nothing holds the asset from the case before;
            // otherwise Load would return the old object.
            archive->Load<Template>("Door")->Instantiate();
        } catch (const FormatError& e) {
            reported = e.Message();
        }
        EXPECT_NE(reported.find(message), reported.npos) << text << "\n" << reported;
        Write(file, AsChars(before));
    }
}
