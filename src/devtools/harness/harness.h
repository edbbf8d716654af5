// Tests that developers record in the running game. A test is a list of steps: taps, drags and typed text,
// with the addresses of the nodes. Any client can run it, and reports the step that fails.
//
//   harness-record, then play; harness-save NAME; harness-run NAME; harness-edit NAME
//   lexaro --test NAME
//
// A test is a JSON file in the folder "harness" of the player's data, which can be edited by hand.
#pragma once
#include "base/record.h"
#include "base/routine.h"
#include "base/signal.h"
#include "engine/math.h"
#include "platform/foundation/api/layers.h"

namespace Engine {
class Node;
}

namespace Lexaro::Harness {

// Returns the path of a node, such as "Lobby/List/Row[2]/Play". "Row[2]" is the third node named "Row" in the
// list.
std::string AddressOf(const Engine::Node& node);
// Returns the first active node with this address, or null. The start of the path may be missing. Other
// addresses:
//   "Lobby/List/(3)/Play"  "Play" below the third active node in the list, whatever its name is
//   "#start"               the node with this tag
//   "\"Play\""             the node with this text
Engine::Node* FindNode(std::string_view address, Engine::Node* below = nullptr);

enum class StepType : int32_t {
    AwaitActive = 1,
    AwaitInactive = 2,
    Click = 3,
    Type = 5,
    Wait = 6,
    AwaitStill = 7,
    RunTest = 8,
    Drop = 10,
    Console = 11,
    Assert = 20,
    Drag = 21,
    ValidateText = 22,
    Screenshot = 23,
};
ENUM_NAMES(StepType, AwaitActive, AwaitInactive, Click, Type, Wait, AwaitStill, RunTest, Drop, Console,
    Assert, Drag, ValidateText, Screenshot)

struct Step : Record {
    StepType Type = StepType::Wait;
    Text Target;  // a node's address
    // Depends on the type: the text to type or to expect, the command or test to run, the address of the node
    // to drop on, a predicate, or the name of the picture.
    Text Data;
    float Timeout = 30;  // seconds until the step fails; for Wait, how long it takes
    float X = 0, Y = 0;  // how far to drag, in pixels
    bool IsRequired = true;  // false: the test goes on if the step fails
    int SkipOnFailure = 0;  // how many further steps are then left out
    bool SucceedOnFailure = false;  // if the step fails, the test ends and has passed

    std::string Describe() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Test : Record {
    Text Name;
    std::vector<Ref<Step>> Steps;
    int Repeats = 1;
    int Width = 0, Height = 0;  // of the screen at the recording, in pixels; 0 if unknown

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Settings for all tests. They are in the file "settings.json" beside the tests.
struct Settings : Record {
    float SecondsBetweenActions = 0.85f;  // at least
    bool RecordsWaits = false;
    bool PrefersLabels = true;  // a recorded tap names a button by its text

    static Ref<Settings> Read();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Outcome {
    std::string failure;  // empty if the test has passed
    std::string failedNode;  // the address of the node at which it failed
    double seconds = 0;
    int skippedSteps = 0;
    Text parentTest;  // the test that ran this one
};

std::filesystem::path FileOf(const Text& name);  // `name` may also be a path that ends with ".json"
Ref<Test> LoadTest(const Text& name);  // null if there is no such test
Routine RunTest(Ref<Test> test, std::shared_ptr<Outcome> outcome);

Signal<Engine::Node&>& BeforeTouch();  // raised before a test presses a node
Signal<const Test&, const Outcome&>& TestFinished();

// Records what the developer does, from its construction on.
class Recorder {
public:
    Recorder();
    Ref<Test> RecordedTest = Make<Test>();

private:
    void RecordInput();
    Step& AddStep(StepType type);

    const Ref<Settings> _settings = Settings::Read();
    std::string _pressed;  // the address of the node that is being pressed
    Engine::Vec2 _pressPosition;  // where the press began
    double _lastStepTime = Frame::RealNow();
    Connection _frameEvents;
};

void AddCommands(Connections& commands);

}
