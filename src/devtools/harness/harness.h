// Tests that developers record in the running game: what they tap, drag and type, by the names of nodes. They run again in any
// client, one frame after the other, and say where they came to a stop.
//
//   harness-record, then play; harness-save NAME; harness-run NAME; harness-edit NAME
//   lexaro --test NAME
//
// A test is a file of JSON in the folder "harness" of the player's data, to be mended and extended by hand.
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

// "Lobby/List/Row[2]/Play": the third of the rows so called. The name of a scene or anything else above may be missing.
// "Lobby/List/(3)/Play": below the third of those that are in the list, whatever they are called.
// "#start": the node with that tag. "\"Play\"": the one that says so.
std::string AddressOf(const Engine::Node& node);
// active; null when there is none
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
    // what is typed, expected or run; the node to drop it on; a predicate; a picture's name
    Text Data;
    float Timeout = 30;  // seconds until it has failed; how long to wait
    float X = 0, Y = 0;  // how far to drag, in pixels
    bool IsRequired = true;  // or else the test goes on without it
    int SkipOnFailure = 0;  // so many steps that make no sense then
    bool SucceedOnFailure = false;  // then the test has passed: there was nothing to do

    std::string Describe() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Test : Record {
    Text Name;
    std::vector<Ref<Step>> Steps;
    int Repeats = 1;
    int Width = 0, Height = 0;  // of the screen on which it was recorded, in pixels; 0: not known

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Settings for all tests: "settings.json" beside them.
struct Settings : Record {
    float SecondsBetweenActions = 0.85f;  // at least
    bool RecordsWaits = false;
    bool PrefersLabels = true;  // a recorded tap names what the button says

    static Ref<Settings> Read();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Outcome {
    std::string failure;  // none: it has passed
    std::string place;  // the address that the failed step names
    double seconds = 0;
    int skipped = 0;
    Text parent;  // the test that has run this one
};

std::filesystem::path FileOf(const Text& name);  // or a path, which ends with ".json"
Ref<Test> Load(const Text& name);  // null when there is none
Routine Run(Ref<Test> test, std::shared_ptr<Outcome> outcome);

Signal<Engine::Node&>& BeforeTouch();  // a node is about to be pressed
Signal<const Test&, const Outcome&>& TestFinished();

class Recorder {
public:
    Recorder();
    Ref<Test> Recorded = Make<Test>();

private:
    void Watch();
    Step& Add(StepType type);

    const Ref<Settings> _settings = Settings::Read();
    std::string _pressed;
    Engine::Vec2 _at;
    double _lastStep = Frame::RealNow();
    Connection _frames;
};

void AddCommands(Connections& commands);

}
