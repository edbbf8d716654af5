// Tests that developers record in the running game: what they tap, drag and type, by the names of nodes. They run again in any
// client, one frame after the other, and say where they came to a stop.
//
//   harness-record, then play; harness-save NAME; harness-run NAME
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
std::string AddressOf(const Engine::Node& node);
Engine::Node* FindNode(std::string_view address);  // active; null when there is none

enum class StepType : int32_t {
    AwaitActive = 1, AwaitInactive = 2, Click = 3, Type = 5, Wait = 6, RunTest = 8, Console = 11, Drag = 21, ValidateText = 22, Screenshot = 23,
};
ENUM_NAMES(StepType, AwaitActive, AwaitInactive, Click, Type, Wait, RunTest, Console, Drag, ValidateText, Screenshot)

struct Step : Record {
    StepType Type = StepType::Wait;
    Text Target;            // a node's address
    Text Data;              // what is typed, expected or run; a picture's name
    float Timeout = 30;     // seconds until it has failed; how long to wait
    float X = 0, Y = 0;     // how far to drag, in pixels
    bool IsRequired = true;  // or else the test goes on without it
    int SkipOnFailure = 0;  // so many steps that make no sense then

    std::string Describe() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Test : Record {
    Text Name;
    std::vector<Ref<Step>> Steps;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Outcome {
    std::string failure;  // none: it has passed
    double seconds = 0;
    int skipped = 0;
};

std::filesystem::path FileOf(const Text& name);
Routine Run(Ref<Test> test, std::shared_ptr<Outcome> outcome);

class Recorder {
public:
    Recorder();
    Ref<Test> Recorded = Make<Test>();

private:
    void Watch();
    std::string _pressed;
    Engine::Vec2 _at;
    double _lastStep = 0;
    Connection _frames;
};

void AddCommands(Connections& commands);

}
