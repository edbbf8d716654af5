/*
 * Plays tests made of steps and turns taps, drags and typing into such steps. Run takes the steps
 * in order: WhyNotYet tells what a step still waits for, frame by frame until its time is up, and
 * then Do posts input events or does whatever else the step asks. AddressOf writes the names of
 * nodes while recording and FindNode compares with the same form while playing, so the two must
 * agree. The console commands link both halves by a JSON file, which harness-save writes and a
 * RunTest step reads.
 */
#include "tools/harness/harness.h"

#include "base/files.h"
#include "base/json.h"
#include "base/numbers.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/main.h"
#include "platform/foundation/log.h"

namespace Lexaro::Harness {

using namespace Engine;

const RecordType Step::record = RecordType::Of<Step>("Step", nullptr, {
    {1, "Type", &Step::Type}, {2, "Target", &Step::Target}, {3, "Data", &Step::Data}, {4, "Timeout", &Step::Timeout}, {5, "X", &Step::X},
    {6, "Y", &Step::Y}, {7, "IsRequired", &Step::IsRequired}, {8, "SkipOnFailure", &Step::SkipOnFailure},
});
const RecordType Test::record = RecordType::Of<Test>("Test", nullptr, {{1, "Name", &Test::Name}, {2, "Steps", &Test::Steps}});

// A click on "Row" gives "Click Row"; with the data "Hi", a ValidateText step gives "ValidateText
// Row: Hi".
std::string Step::Describe() const { return Concat(EnumName(Type), Target.Empty() ? "" : " ", Target, Data.Empty() ? "" : ": ", Data); }

// ---- Addresses ----

static std::vector<Node*> Siblings(const Node& node) {
    if (node.Parent()) return node.Parent()->Children();
    std::vector<Node*> roots;
    for (auto& root : node.scene->Roots()) roots.push_back(root.get());
    return roots;
}

// Counts the siblings of the same name that come before the node: the third "Row" under "Canvas"
// has two before it and is "Canvas/Row[2]", while the first has no number. So a new sibling of
// that name in front changes the addresses of those behind it, also for tests already recorded.
std::string AddressOf(const Node& node) {
    int before = 0;
    for (auto* sibling : Siblings(node)) {
        if (sibling == &node) break;
        before += sibling->name == node.name;
    }
    const std::string name = before ? Concat(node.name, '[', before, ']') : node.name.Str();
    return node.Parent() ? Concat(AddressOf(*node.Parent()), '/', name) : name;
}

Node* FindNode(std::string_view address) {
    // The slash in front of both sides makes only whole names match: "Row" finds "Canvas/Row" but
    // not "Canvas/BigRow", and a complete address matches as well. "Row" doesn't find
    // "Canvas/Row[1]" either.
    const std::string end = Concat('/', address);
    Node* found = nullptr;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([&](Node& node) {
                // The first match wins, in the order of scenes and roots, so a short address that
                // fits several nodes gives just one of them.
                if (!found && node.ActiveInHierarchy() && Concat('/', AddressOf(node)).ends_with(end)) found = &node;
                return !found && node.ActiveInHierarchy();
            });
        }
    }
    return found;
}

// ---- Running ----

static std::string WhyUntouchable(Node* node) {
    if (!node) return "it is not there";
    const auto hits = EventSystem::RaycastAll(Hand::Middle(*node));
    if (hits.empty()) return "it takes no pointers";
    Node& top = *hits[0].component->node;
    // The first hit may be a part of the node, such as a label on a button, or something that the
    // node lies in; only a node from another branch covers it.
    return top.IsBelow(*node) || node->IsBelow(top) ? "" : Concat("it is covered by ", AddressOf(top));
}

// A missing node, a node without a label and an empty label all give the same empty string.
static std::string TextOf(Node* node) {
    auto* label = node ? node->GetFirstInChildren<Label>() : nullptr;
    return label ? label->text->Str() : "";
}

// Null as soon as the step may be done, or has been; why not, until then.
static std::string WhyNotYet(const Step& step) {
    switch (step.Type) {
        case StepType::AwaitActive: return FindNode(step.Target.View()) ? "" : "it is not there";
        // FindNode passes over inactive nodes, so hiding a node is as good as removing it.
        case StepType::AwaitInactive: return FindNode(step.Target.View()) ? "it is still there" : "";
        case StepType::Click:
        case StepType::Drag: return WhyUntouchable(FindNode(step.Target.View()));
        case StepType::ValidateText: {
            const auto shown = TextOf(FindNode(step.Target.View()));
            return shown == step.Data.View() ? "" : Concat("it says \"", shown, '"');
        }
        // The other steps wait for nothing, so their timeout doesn't matter here; Do takes that of
        // a Wait step as its length.
        default: return "";
    }
}

static void Point(Input::Event::Kind kind, Vec2 at) { Input::Post({kind, Input::Mouse, at}); }

static Routine Do(const Step& step, std::shared_ptr<Outcome> outcome) {
    if (step.Type == StepType::Click || step.Type == StepType::Drag) {
        const int moves = step.Type == StepType::Drag ? 10 : 0;
        // The node can be dereferenced because Run comes here only after WhyNotYet has found it.
        // The start is kept as a point, so the drag doesn't follow a node that moves with it.
        const Vec2 from = Hand::Middle(*FindNode(step.Target.View())), way{step.X, step.Y};
        Point(Input::Event::Move, from);
        Point(Input::Event::Down, from);
        // A drag by X = 100 moves in ten frames to 10, 20 and so on up to 100. A click has no
        // moves and is let go in the next frame where it began.
        for (int i = 1; i <= moves; ++i) {
            co_await NextFrame();
            Point(Input::Event::Move, from + way * (float(i) / float(moves)));
        }
        co_await NextFrame();
        Point(Input::Event::Up, moves ? from + way : from);
    } else if (step.Type == StepType::Type) {
        Input::Post({Input::Event::Type, 0, {}, {.text = step.Data}});
    } else if (step.Type == StepType::Wait) {
        co_await RealSeconds(step.Timeout);
    } else if (step.Type == StepType::Console) {
        if (!GameConsole::Parse(step.Data)) outcome->failure = "the command has failed";
    } else if (step.Type == StepType::Screenshot) {
        // FileOf ends in ".json", which is replaced here, so a picture lies beside the tests under
        // its own name.
        Display::SaveScreenshot(FileOf(step.Data).replace_extension(".png"));
    } else if (step.Type == StepType::RunTest) {
        const auto file = ReadFile(FileOf(step.Data));
        if (!file) outcome->failure = "there is no such test";
        else co_await Run(FromJson<Test>(AsChars(*file), true), outcome);
    }
    // Gives the game a frame to take in what was posted before the next step looks at the nodes.
    co_await NextFrame();
}

Routine Run(Ref<Test> test, std::shared_ptr<Outcome> outcome) {
    const double began = Frame::RealNow();
    for (size_t i = 0; i < test->Steps.size(); ++i) {
        const auto& step = *test->Steps[i];
        // Each step has its own limit, counted from when its turn comes and not from the start of
        // the test.
        const double limit = Frame::RealNow() + step.Timeout;
        std::string why;
        while (!(why = WhyNotYet(step)).empty() && Frame::RealNow() < limit) co_await NextFrame();
        // A fresh outcome for each step keeps the failure of an optional one out of the result of
        // the test.
        auto done = std::make_shared<Outcome>();
        if (why.empty()) co_await Do(step, done);
        else done->failure = why;
        if (done->failure.empty()) continue;
        const auto failure = Concat("Step ", i + 1, " of ", test->Name, ", ", step.Describe(), ": ", done->failure);
        Log::Warn(failure);
        if (step.IsRequired) {
            outcome->failure = failure;
            break;
        }
        outcome->skipped += 1 + step.SkipOnFailure;
        // The loop itself adds one more: if the first step fails with SkipOnFailure 1, i goes from
        // 0 to 1 and then to 2, so the third step is next, and two count as skipped.
        i += size_t(std::max(step.SkipOnFailure, 0));
    }
    outcome->seconds = Frame::RealNow() - began;
}

// ---- Recording ----

Recorder::Recorder() : _frames(Harbix::Main::OnUpdate().Connect([this] { Watch(); })) {}

void Recorder::Watch() {
    auto add = [this](StepType type) -> Step& {
        // The reference is to the step itself and not to its place in the list, so it holds even
        // when the list grows.
        auto& step = *Recorded->Steps.emplace_back(Make<Step>());
        step.Type = type;
        return step;
    };
    for (auto& event : Input::Events()) {
        if (event.kind == Input::Event::Down) {
            const auto hits = EventSystem::RaycastAll(event.position);
            // The address is taken at the press, because the tap may remove or rename the node
            // before it is let go. A press on nothing leaves it empty, and then the release isn't
            // recorded.
            _pressed = hits.empty() ? "" : AddressOf(*hits[0].component->node);
            _at = event.position;
        } else if (event.kind == Input::Event::Up && !_pressed.empty()) {
            const Vec2 way = event.position - _at;
            const bool isDrag = std::hypot(way.x, way.y) > EventSystem::dragThreshold;
            auto& step = add(isDrag ? StepType::Drag : StepType::Click);
            // Emptying _pressed makes sure that one press gives no more than one step.
            step.Target = std::exchange(_pressed, {});
            if (isDrag) step.X = way.x, step.Y = way.y;
        } else if (event.kind == Input::Event::Type && !event.keystroke.text.Empty() && EventSystem::Selected()) {
            auto& steps = Recorded->Steps;
            // Typing in a row is joined: "h" and then "i" become one step with "hi". A tap in
            // between begins a new one.
            auto& step = !steps.empty() && steps.back()->Type == StepType::Type ? *steps.back() : add(StepType::Type);
            step.Data = Concat(step.Data, event.keystroke.text);
        }
    }
}

// ---- For the console ----

std::filesystem::path FileOf(const Text& name) {
    // Without slashes the name stays a single file in the folder; "a/b" and "ab" therefore mean
    // the same file.
    std::string file = name.Str();
    std::erase_if(file, [](char c) { return c == '/' || c == '\\'; });
    return Device::DataFolder() / "harness" / (file + ".json");
}

void AddCommands(Connections& commands) {
    // The three commands share one of these, and their callbacks keep it alive.
    struct Harness : Object {
        std::unique_ptr<Recorder> recorder;
        Routines routines;

        Routine RunNamed(Text name) {
            // Wrapping the name in a RunTest step sends it the same way as a test within a test,
            // so reading the file and reporting a missing one are done in one place, in Do.
            auto step = Make<Step>();
            step->Type = StepType::RunTest;
            step->Data = name;
            auto test = Make<Test>();
            test->Name = name;
            test->Steps = {step};
            auto outcome = std::make_shared<Outcome>();
            co_await Run(test, outcome);
            if (outcome->failure.empty()) Log::Warn(Concat("Test ", name, " has passed"), {{"seconds", outcome->seconds}, {"skipped", outcome->skipped}});
            else Log::Error(Concat("Test ", name, " has failed"));
        }
    };
    auto harness = Make<Harness>();
    using Harbix::GameConsole;
    constexpr auto asTyped = GameConsole::CaseSensitive::YES;
    // Beginning again replaces the recorder, and what the old one had recorded is dropped.
    commands += GameConsole::AddCallback("harness-record", [harness] { harness->recorder = std::make_unique<Recorder>(); },
                                         "Records taps, drags and typing from now on");
    commands += GameConsole::AddCallback("harness-save", [harness](Text name) {
        if (!harness->recorder) return Log::Warn("Nothing is being recorded: harness-record begins");
        // Taking the recorder out ends the recording, since its connection goes with it; the
        // reference keeps the test beyond that.
        auto test = std::exchange(harness->recorder, nullptr)->Recorded;
        test->Name = name;
        WriteFile(FileOf(name), AsBytes(ToJson(test)));
        Log::Warn("Saved", {{"file", FileOf(name).string()}, {"steps", int(test->Steps.size())}});
    }, "[harness-save name] ends the recording and keeps it", asTyped);
    commands += GameConsole::AddCallback("harness-run", [harness](Text name) { harness->routines.Start(harness->RunNamed(name)); },
                                         "[harness-run name] plays a recorded test", asTyped);
}

}
