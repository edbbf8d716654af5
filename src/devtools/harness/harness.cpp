/*
 * Turns pointer and text input into test steps and plays such steps back against the running
 * scenes. Recorder names the pressed nodes by address, the console commands store the test as
 * JSON, and RunTest hands a loaded test to RunOnce for each repeat. RunOnce asks WhyStepMustWait
 * once a frame until nothing is missing or the step's time is up, and then PerformStep acts. Both
 * look the nodes up by address again, so these may be created or replaced between frames. Failures
 * travel as texts in an Outcome, where an empty text means success.
 */
#include "devtools/harness/harness.h"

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
#include "sdk/core/service_factory.h"
#include "sdk/predicates/predicates.h"
#include "devtools/harness/overlay.h"
#include "devtools/harness/results.h"

namespace Lexaro::Harness {

using namespace Engine;

RECORD(Step, Type = 1, Target = 2, Data = 3, Timeout = 4, X = 5, Y = 6, IsRequired = 7, SkipOnFailure = 8,
    SucceedOnFailure = 9);
RECORD(Test, Name = 1, Steps = 2, Repeats = 3, Width = 4, Height = 5);
const RecordType Settings::record = RecordType::Of<Settings>("HarnessSettings",
    {RECORD_FIELDS(Settings, SecondsBetweenActions = 1, RecordsWaits = 2, PrefersLabels = 3)});

std::string Step::Describe() const {
    const char* space = Target.Empty() ? "" : " ";
    const char* colon = Data.Empty() ? "" : ": ";
    return Concat(EnumName(Type), space, Target, colon, Data);
}

// ---- Addresses ----

static std::vector<Node*> SiblingsOf(const Node& node) {
    if (node.Parent()) return node.Parent()->Children();
    std::vector<Node*> roots;
    for (auto& root : node.scene->Roots()) roots.push_back(root.get());
    return roots;
}

// Builds the path from the node up to its root. The index counts earlier siblings of the same
// name, inactive ones included, and the first gets none: the third "Row" has two before it and
// becomes "Row[2]". The address thus changes if a sibling of that name is added or removed ahead
// of it.
std::string AddressOf(const Node& node) {
    int index = 0;
    for (auto* sibling : SiblingsOf(node)) {
        if (sibling == &node) break;
        if (sibling->name == node.name) ++index;
    }
    const std::string name = index ? Concat(node.name, '[', index, ']') : node.name.Str();
    return node.Parent() ? Concat(AddressOf(*node.Parent()), '/', name) : name;
}

// Finds an active node below another one, or in all scenes if `below` is null.
static Node* FindFirst(Node* below, const std::function<bool(const Node&)>& matches) {
    Node* found = nullptr;
    auto visit = [&](Node& node) {
        // Nothing below an inactive node can be active, so the walk needn't go deeper there.
        // `below` is passed to the visitor too, but isn't a match itself.
        if (!found && node.ActiveInHierarchy() && &node != below && matches(node)) found = &node;
        return !found && node.ActiveInHierarchy();
    };
    if (below) {
        below->Walk(visit);
        return found;
    }
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) root->Walk(visit);
    }
    return found;
}

// Finds an address such as "(3)/Play" within the list.
static Node* FindInList(const Node& list, std::string_view address) {
    const size_t end = address.find(')');
    auto items = list.Children();
    // Hidden children don't count, unlike in AddressOf. The list itself is active, as FindNode has
    // found it, so ActiveSelf is enough.
    std::erase_if(items, [](Node* item) { return !item->ActiveSelf(); });
    // In "(3)/Play" the ')' is at 2, so this reads the one character "3". Without a ')' the length
    // is far too large and substr takes the rest, but the next line then returns null. It does the
    // same for a number that can't be parsed, which becomes 0.
    const int number = ParseNumber<int>(address.substr(1, end - 1)).value_or(0);
    if (end == address.npos || number < 1 || size_t(number) > items.size()) return nullptr;
    Node* const item = items[size_t(number) - 1];
    return end + 1 == address.size() ? item : FindNode(address.substr(end + 2), item);
}

Node* FindNode(std::string_view address, Node* below) {
    // Tested first, so that the part ahead of the brackets can be a tag, a text or a path of its
    // own.
    if (const size_t item = address.find("/("); item != address.npos) {
        const Node* list = FindNode(address.substr(0, item), below);
        return list ? FindInList(*list, address.substr(item + 1)) : nullptr;
    }
    if (address.starts_with('#')) {
        return FindFirst(below, [tag = Text(address.substr(1))](auto& node) { return node.tag == tag; });
    }
    if (address.size() > 1 && address.starts_with('"')) {
        return FindFirst(below, [text = Text(address.substr(1, address.size() - 2))](auto& node) {
            const auto* label = node.template Get<Label>();
            return label && label->text == text;
        });
    }
    // A slash goes before both sides so that whole names are compared: "Row" fits "Canvas/Row" but
    // not "Canvas/NewRow".
    return FindFirst(below,
        [end = Concat('/', address)](auto& node) { return Concat('/', AddressOf(node)).ends_with(end); });
}

// ---- Running ----

// Returns why a tap doesn't reach the node, or "" if it does.
static std::string WhyUntouchable(Node* node) {
    if (!node) return "it is not there";
    const auto hits = EventSystem::RaycastAll(Hand::Middle(*node));
    if (hits.empty()) return "it takes no pointers";
    Node& top = *hits[0].component->node;
    // A hit on a child counts, such as the label of a button, and so does a hit on an ancestor
    // when the node is part of a larger button.
    const bool isReached = top.IsBelow(*node) || node->IsBelow(top);
    return isReached ? "" : Concat("it is covered by ", AddressOf(top));
}

static std::string TextOf(Node* node) {
    auto* label = node ? node->GetFirstInChildren<Label>() : nullptr;
    return label ? label->text->Str() : "";
}

// Where a node was in the last frame, and for how many frames it has been there. WhyNotStill updates it.
struct Standstill {
    Vec2 place;
    int frames = -1;
};
static std::string WhyNotStill(Node* node, Standstill& standstill, int minFrames) {
    if (!node) return "it is not there";
    const Vec2 now = Hand::Middle(*node);
    // The first look finds frames at -1 and sets 0; a second one less than a pixel away gives 1. A
    // minimum of 1 hence takes two looks, and one of 10 takes eleven. The place is renewed at each
    // look, so a drift of less than a pixel per frame passes as standing still.
    const bool hasStayed = standstill.frames >= 0 && (now - standstill.place).Length() < 1;
    standstill.frames = hasStayed ? standstill.frames + 1 : 0;
    standstill.place = now;
    return standstill.frames >= minFrames ? "" : "it does not stand still";
}

// Returns why the step can't be done yet, or why the condition that it waits for isn't met. Empty if nothing
// is missing.
static std::string WhyStepMustWait(const Step& step, Standstill& standstill) {
    Node* const target = FindNode(step.Target.OrIfEmpty("").View());
    switch (step.Type) {
        case StepType::AwaitActive: return target ? "" : "it is not there";
        // FindNode sees only active nodes, so a hidden node and a missing one both meet this.
        case StepType::AwaitInactive: return target ? "it is still there" : "";
        case StepType::AwaitStill: return WhyNotStill(target, standstill, /*minFrames=*/10);
        case StepType::Drop:
            // The goal has only to be there; the node to be dragged must also be reachable and
            // still, like that of a click.
            if (!FindNode(step.Data.View())) return Concat("there is no ", step.Data);
            [[fallthrough]];
        case StepType::Click:
        case StepType::Drag: {
            const auto why = WhyUntouchable(target);
            return why.empty() ? WhyNotStill(target, standstill, /*minFrames=*/1) : why;
        }
        case StepType::ValidateText: {
            const auto shown = TextOf(target);
            return shown == step.Data.View() ? "" : Concat("it says \"", shown, '"');
        }
        case StepType::Assert:
            return Corvane::SdkService<Corvane::Predicates>()->Eval(step.Data) ? "" : "it is not so";
        default: return "";
    }
}

static void PostPointer(Input::Event::Kind kind, Vec2 at) {
    Input::Post({kind, Input::Mouse, at});
}

// Presses a node with the mouse, and drags it by `distance` if there is one.
static Routine PressNode(Node* node, std::optional<Vec2> distance) {
    // Raised before the position is measured, so what a listener moves is taken into account.
    // After the first wait the node isn't used any more, only the two positions, so the press may
    // destroy it.
    BeforeTouch().Raise(*node);
    // A click has no moves between Down and Up; a drag has ten, one per frame, the last at the
    // full distance.
    const int moves = distance ? 10 : 0;
    const Vec2 from = Hand::Middle(*node);
    const Vec2 to = from + distance.value_or(Vec2());
    PostPointer(Input::Event::Move, from);
    PostPointer(Input::Event::Down, from);
    for (int i = 1; i <= moves; ++i) {
        co_await NextFrame();
        PostPointer(Input::Event::Move, from + (to - from) * (float(i) / float(moves)));
    }
    co_await NextFrame();
    PostPointer(Input::Event::Up, to);
}

static Routine PerformStep(const Step& step, const Test& test, std::shared_ptr<Outcome> outcome) {
    // RunOnce calls this once WhyStepMustWait has found nothing missing, which for Click, Drag and
    // Drop means that the target is there.
    Node* const target = FindNode(step.Target.OrIfEmpty("").View());
    switch (step.Type) {
        case StepType::Click: co_await PressNode(target, {}); break;
        case StepType::Drag: co_await PressNode(target, Vec2{step.X, step.Y}); break;
        case StepType::Drop:
            co_await PressNode(target, Hand::Middle(*FindNode(step.Data.View())) - Hand::Middle(*target));
            break;
        case StepType::Type: Input::Post({Input::Event::Type, 0, {}, {.text = step.Data}}); break;
        case StepType::Wait: co_await RealSeconds(step.Timeout); break;
        case StepType::Console:
            if (!GameConsole::Parse(step.Data)) outcome->failure = "the command has failed";
            break;
        case StepType::Screenshot:
            Display::SaveScreenshot(FileOf(step.Data).replace_extension(".png"));
            break;
        case StepType::RunTest:
            // Set before the inner run, as RunTest raises TestFinished with this same outcome. The
            // inner failure and failed node thereby become those of the step.
            outcome->parentTest = test.Name;
            if (const auto inner = LoadTest(step.Data)) {
                co_await RunTest(inner, outcome);
            } else {
                outcome->failure = "there is no such test";
            }
            break;
        default: break;
    }
    co_await NextFrame();
}

static bool IsAction(StepType type) {
    return type == StepType::Click || type == StepType::Drag || type == StepType::Drop ||
        type == StepType::Type;
}

static Routine RunOnce(Ref<Test> test, std::shared_ptr<Outcome> outcome, float pauseSeconds) {
    for (size_t i = 0; i < test->Steps.size(); ++i) {
        const auto& step = *test->Steps[i];
        const double deadline = Frame::RealNow() + step.Timeout;
        Standstill standstill;
        // Checked once before the loop, so a step can pass with a Timeout of 0. A Click can't, as
        // it needs two looks at the position.
        std::string obstacle = WhyStepMustWait(step, standstill);
        while (!obstacle.empty() && Frame::RealNow() < deadline) {
            co_await NextFrame();
            obstacle = WhyStepMustWait(step, standstill);
        }
        auto stepOutcome = std::make_shared<Outcome>();
        stepOutcome->failure = obstacle;
        try {
            if (obstacle.empty()) co_await PerformStep(step, *test, stepOutcome);
        } catch (const std::exception& fault) {
            // For example, a picture can't be written, or an inner test can't be read.
            if (stepOutcome->failure.empty()) stepOutcome->failure = fault.what();
        }
        if (stepOutcome->failure.empty()) {
            if (IsAction(step.Type)) co_await RealSeconds(pauseSeconds);
            continue;
        }
        const auto failure =
            Concat("Step ", i + 1, " of ", test->Name, ", ", step.Describe(), ": ", stepOutcome->failure);
        Log::Warn(failure);
        if (step.SucceedOnFailure) {
            outcome->skippedSteps += int(test->Steps.size() - i);
            co_return;
        }
        if (step.IsRequired) {
            outcome->failure = failure;
            // Prefers the node at which an inner test failed to the target of the RunTest step
            // itself.
            outcome->failedNode =
                stepOutcome->failedNode.empty() ? step.Target.OrIfEmpty("").Str() : stepOutcome->failedNode;
            Display::SaveScreenshot(FileOf(test->Name + "-failed").replace_extension(".png"));
            co_return;
        }
        // The failed step counts as well. With SkipOnFailure 1 at the first step, two are counted,
        // and the loop goes on at the third. A negative number doesn't move the loop back.
        outcome->skippedSteps += 1 + step.SkipOnFailure;
        i += size_t(std::max(step.SkipOnFailure, 0));
    }
}

// Ends at the first repeat that fails. A SucceedOnFailure step leaves the failure empty, so it
// ends its own repeat but not the following ones. Skipped steps and seconds add up over the
// repeats, and TestFinished is raised for passed and failed runs alike, inner tests included.
Routine RunTest(Ref<Test> test, std::shared_ptr<Outcome> outcome) {
    const double startTime = Frame::RealNow();
    const float pauseSeconds = Settings::Read()->SecondsBetweenActions;
    for (int left = std::max(test->Repeats, 1); left > 0 && outcome->failure.empty(); --left) {
        co_await RunOnce(test, outcome, pauseSeconds);
    }
    outcome->seconds = Frame::RealNow() - startTime;
    TestFinished().Raise(*test, *outcome);
}

Signal<Node&>& BeforeTouch() {
    static Signal<Node&> signal;
    return signal;
}
Signal<const Test&, const Outcome&>& TestFinished() {
    static Signal<const Test&, const Outcome&> signal;
    return signal;
}

// ---- Recording ----

Recorder::Recorder() : _frameEvents(Harbix::Main::OnUpdate().Connect([this] { RecordInput(); })) {
    RecordedTest->Width = int(Screen::Size().x);
    RecordedTest->Height = int(Screen::Size().y);
}

Step& Recorder::AddStep(StepType type) {
    const double now = Frame::RealNow();
    // The time since the last step, or since the recording began. A new Step is of type Wait, so
    // its Timeout is the one thing to fill in.
    const double waited = now - std::exchange(_lastStepTime, now);
    if (_settings->RecordsWaits) RecordedTest->Steps.emplace_back(Make<Step>())->Timeout = float(waited);
    auto& step = *RecordedTest->Steps.emplace_back(Make<Step>());
    step.Type = type;
    return step;
}

// Returns the node's text in quotes, which says more than its path. If it has no text, or if another node
// with the same text would be found first, this returns the path.
static std::string RecordedAddressOf(Node& node, bool prefersLabels) {
    const auto label = prefersLabels ? TextOf(&node) : "";
    const auto quotedLabel = Concat('"', label, '"');
    const Node* first = label.empty() ? nullptr : FindNode(quotedLabel);
    return first && (first == &node || first->IsBelow(node)) ? quotedLabel : AddressOf(node);
}

// Whether the node belongs to the console or to the harness itself. What is done there isn't recorded.
static bool IsDeveloperTool(const Node& node) {
    return std::ranges::any_of(std::array{"ConsoleCanvas", "HarnessCanvas"}, [&](auto* name) {
        const auto* canvas = Scene::Lasting().Find(name);
        return canvas && node.IsBelow(*canvas);
    });
}

void Recorder::RecordInput() {
    const auto* field = EventSystem::Selected();
    if (field && IsDeveloperTool(*field->node)) field = nullptr;
    for (auto& event : Input::Events()) {
        if (event.kind == Input::Event::Down) {
            const auto hits = EventSystem::RaycastAll(event.position);
            Node* const node = hits.empty() ? nullptr : hits[0].component->node;
            // Taken at the press, because the node may have been moved or destroyed by the time of
            // the release. It stays empty for the tools and for empty space, and the release is
            // then ignored.
            _pressed =
                !node || IsDeveloperTool(*node) ? "" : RecordedAddressOf(*node, _settings->PrefersLabels);
            _pressPosition = event.position;
        } else if (event.kind == Input::Event::Up && !_pressed.empty()) {
            const Vec2 distance = event.position - _pressPosition;
            const bool isDrag = std::hypot(distance.x, distance.y) > EventSystem::dragThreshold;
            auto& step = AddStep(isDrag ? StepType::Drag : StepType::Click);
            step.Target = std::exchange(_pressed, {});
            if (isDrag) {
                step.X = distance.x;
                step.Y = distance.y;
            }
        } else if (event.kind == Input::Event::Type && !event.keystroke.text.Empty() && field) {
            // Everything that is typed without a tap in between becomes one step.
            auto& steps = RecordedTest->Steps;
            // With RecordsWaits the wait goes ahead of the new step, so typed text is still last:
            // "a" and then "b" give one step "ab".
            const bool isTyping = !steps.empty() && steps.back()->Type == StepType::Type;
            auto& step = isTyping ? *steps.back() : AddStep(StepType::Type);
            step.Data = Concat(step.Data, event.keystroke.text);
        }
    }
}

// ---- For the console ----

std::filesystem::path FileOf(const Text& name) {
    if (name.View().ends_with(".json")) return name.Str();
    std::string file = name.Str();
    // Separators are dropped, so the name "a/b" becomes "ab.json" in the folder.
    std::erase_if(file, [](char c) { return c == '/' || c == '\\'; });
    return Device::DataFolder() / "harness" / (file + ".json");
}

Ref<Test> LoadTest(const Text& name) {
    const auto path = FileOf(name);
    const auto file = ReadFile(path);
    // A missing file gives null, but a field that Test doesn't have makes the strict reading
    // throw. RunOnce catches this for inner tests.
    auto test = file ? FromJson<Test>(AsChars(*file), /*strict=*/true) : nullptr;
    if (test) test->Name = path.stem().string();  // a copied file still contains the old name
    return test;
}

Ref<Settings> Settings::Read() {
    const auto file = ReadFile(FileOf("settings"));
    return file ? FromJson<Settings>(AsChars(*file), /*strict=*/true) : Make<Settings>();
}

void AddCommands(Connections& commands) {
    // State that the commands share. The callbacks hold it by reference, so it lives as long as
    // one of them.
    struct Harness : Object {
        std::unique_ptr<Recorder> recorder;
        std::optional<Results> results;
        Routines routines;
    };
    auto harness = Make<Harness>();
    using Harbix::GameConsole;
    constexpr auto asTyped = GameConsole::CaseSensitive::YES;
    commands += GameConsole::AddCallback(
        "harness-record", [harness] { harness->recorder = std::make_unique<Recorder>(); },
        "Records taps, drags and what is written into fields from now on; of other keys only the buttons that they tap");
    commands += GameConsole::AddCallback(
        "harness-save",
        [harness](Text name) {
            if (!harness->recorder) return Log::Warn("Nothing is being recorded: harness-record begins");
            auto& test = *harness->recorder->RecordedTest;
            test.Name = name;
            const Text file = FileOf(name).string();
            // The recorder is dropped only after the file has been written, so a failed save loses
            // nothing and can be repeated under another name.
            if (!WriteFile(FileOf(name), AsBytes(ToJson(test, /*indented=*/true)))) {
                return Log::Error("The test can't be written, and is still being recorded", {{"file", file}});
            }
            Log::Warn("Saved", {{"file", file}, {"steps", int(test.Steps.size())}});
            harness->recorder = nullptr;
        },
        "[harness-save name] ends the recording and keeps it", asTyped);
    commands += GameConsole::AddCallback(
        "harness-run",
        [harness](Text name) {
            const auto test = LoadTest(name);
            if (!test) return Log::Error("There is no such test", {{"file", FileOf(name).string()}});
            // Has to exist before the run ends, to hear of TestFinished, and is kept so that later
            // runs add to the same results.
            if (!harness->results) harness->results.emplace();
            harness->routines.Start(RunTest(test, std::make_shared<Outcome>()));
        },
        "[harness-run name] plays a recorded test", asTyped);
    commands += GameConsole::AddCallback(
        "harness-edit", &EditTest, "[harness-edit name] shows a test's steps, to be changed", asTyped);
    commands += GameConsole::AddCallback(
        "harness-time-code",
        [](bool on) {
            if (auto* canvas = Scene::Lasting().Find("HarnessCanvas")) {
                canvas->Find("TimeCode")->SetActive(on);
            }
        },
        "[harness-time-code true] draws the time into the picture, for films");
}

}
