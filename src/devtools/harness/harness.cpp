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

static std::vector<Node*> Siblings(const Node& node) {
    if (node.Parent()) return node.Parent()->Children();
    std::vector<Node*> roots;
    for (auto& root : node.scene->Roots()) roots.push_back(root.get());
    return roots;
}

std::string AddressOf(const Node& node) {
    int before = 0;
    for (auto* sibling : Siblings(node)) {
        if (sibling == &node) break;
        if (sibling->name == node.name) ++before;
    }
    const std::string name = before ? Concat(node.name, '[', before, ']') : node.name.Str();
    return node.Parent() ? Concat(AddressOf(*node.Parent()), '/', name) : name;
}

// Finds an active node below another one, or in all scenes if `below` is null.
static Node* FirstOf(Node* below, const std::function<bool(const Node&)>& isMeant) {
    Node* found = nullptr;
    auto visit = [&](Node& node) {
        if (!found && node.ActiveInHierarchy() && &node != below && isMeant(node)) found = &node;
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
    std::erase_if(items, [](Node* item) { return !item->ActiveSelf(); });
    const int number = ParseNumber<int>(address.substr(1, end - 1)).value_or(0);
    if (end == address.npos || number < 1 || size_t(number) > items.size()) return nullptr;
    Node* const item = items[size_t(number) - 1];
    return end + 1 == address.size() ? item : FindNode(address.substr(end + 2), item);
}

Node* FindNode(std::string_view address, Node* below) {
    if (const size_t item = address.find("/("); item != address.npos) {
        const Node* list = FindNode(address.substr(0, item), below);
        return list ? FindInList(*list, address.substr(item + 1)) : nullptr;
    }
    if (address.starts_with('#')) {
        return FirstOf(below, [tag = Text(address.substr(1))](auto& node) { return node.tag == tag; });
    }
    if (address.size() > 1 && address.starts_with('"')) {
        return FirstOf(below, [text = Text(address.substr(1, address.size() - 2))](auto& node) {
            const auto* label = node.template Get<Label>();
            return label && label->text == text;
        });
    }
    return FirstOf(below,
        [end = Concat('/', address)](auto& node) { return Concat('/', AddressOf(node)).ends_with(end); });
}

// ---- Running ----

// Returns why a tap doesn't reach the node, or "" if it does.
static std::string WhyUntouchable(Node* node) {
    if (!node) return "it is not there";
    const auto hits = EventSystem::RaycastAll(Hand::Middle(*node));
    if (hits.empty()) return "it takes no pointers";
    Node& top = *hits[0].component->node;
    const bool isReached = top.IsBelow(*node) || node->IsBelow(top);
    return isReached ? "" : Concat("it is covered by ", AddressOf(top));
}

static std::string TextOf(Node* node) {
    auto* label = node ? node->GetFirstInChildren<Label>() : nullptr;
    return label ? label->text->Str() : "";
}

// Where a node was in the last frame, and for how many frames it has been there. WhyNotStill updates it.
struct Sight {
    Vec2 place;
    int frames = -1;
};
static std::string WhyNotStill(Node* node, Sight& sight, int frames) {
    if (!node) return "it is not there";
    const Vec2 now = Hand::Middle(*node);
    const bool hasStayed = sight.frames >= 0 && (now - sight.place).Length() < 1;
    sight.frames = hasStayed ? sight.frames + 1 : 0;
    sight.place = now;
    return sight.frames >= frames ? "" : "it does not stand still";
}

// Returns why the step can't be done yet, or why the condition that it waits for isn't met. Empty if nothing
// is missing.
static std::string WhyNotYet(const Step& step, Sight& sight) {
    Node* const target = FindNode(step.Target.OrIfEmpty("").View());
    switch (step.Type) {
        case StepType::AwaitActive: return target ? "" : "it is not there";
        case StepType::AwaitInactive: return target ? "it is still there" : "";
        case StepType::AwaitStill: return WhyNotStill(target, sight, /*minFrames=*/10);
        case StepType::Drop:
            if (!FindNode(step.Data.View())) return Concat("there is no ", step.Data);
            [[fallthrough]];
        case StepType::Click:
        case StepType::Drag: {
            const auto why = WhyUntouchable(target);
            return why.empty() ? WhyNotStill(target, sight, /*minFrames=*/1) : why;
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

static void Point(Input::Event::Kind kind, Vec2 at) {
    Input::Post({kind, Input::Mouse, at});
}

// Presses a node with the mouse, and drags it by `way` if there is one.
static Routine Press(Node* node, std::optional<Vec2> way) {
    BeforeTouch().Raise(*node);
    const int moves = way ? 10 : 0;
    const Vec2 from = Hand::Middle(*node);
    const Vec2 to = from + way.value_or(Vec2());
    Point(Input::Event::Move, from);
    Point(Input::Event::Down, from);
    for (int i = 1; i <= moves; ++i) {
        co_await NextFrame();
        Point(Input::Event::Move, from + (to - from) * (float(i) / float(moves)));
    }
    co_await NextFrame();
    Point(Input::Event::Up, to);
}

static Routine Do(const Step& step, const Test& test, std::shared_ptr<Outcome> outcome) {
    Node* const target = FindNode(step.Target.OrIfEmpty("").View());
    switch (step.Type) {
        case StepType::Click: co_await Press(target, {}); break;
        case StepType::Drag: co_await Press(target, Vec2{step.X, step.Y}); break;
        case StepType::Drop:
            co_await Press(target, Hand::Middle(*FindNode(step.Data.View())) - Hand::Middle(*target));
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
            outcome->parent = test.Name;
            if (const auto inner = Load(step.Data)) {
                co_await Run(inner, outcome);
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

static Routine RunOnce(Ref<Test> test, std::shared_ptr<Outcome> outcome, float pause) {
    for (size_t i = 0; i < test->Steps.size(); ++i) {
        const auto& step = *test->Steps[i];
        const double limit = Frame::RealNow() + step.Timeout;
        Sight sight;
        std::string why = WhyNotYet(step, sight);
        while (!why.empty() && Frame::RealNow() < limit) {
            co_await NextFrame();
            why = WhyNotYet(step, sight);
        }
        auto done = std::make_shared<Outcome>();
        done->failure = why;
        try {
            if (why.empty()) co_await Do(step, *test, done);
        } catch (const std::exception& fault) {
            // For example, a picture can't be written, or an inner test can't be read.
            if (done->failure.empty()) done->failure = fault.what();
        }
        if (done->failure.empty()) {
            if (IsAction(step.Type)) co_await RealSeconds(pause);
            continue;
        }
        const auto failure =
            Concat("Step ", i + 1, " of ", test->Name, ", ", step.Describe(), ": ", done->failure);
        Log::Warn(failure);
        if (step.SucceedOnFailure) {
            outcome->skipped += int(test->Steps.size() - i);
            co_return;
        }
        if (step.IsRequired) {
            outcome->failure = failure;
            outcome->place = done->place.empty() ? step.Target.OrIfEmpty("").Str() : done->place;
            Display::SaveScreenshot(FileOf(test->Name + "-failed").replace_extension(".png"));
            co_return;
        }
        outcome->skipped += 1 + step.SkipOnFailure;
        i += size_t(std::max(step.SkipOnFailure, 0));
    }
}

Routine Run(Ref<Test> test, std::shared_ptr<Outcome> outcome) {
    const double began = Frame::RealNow();
    const float pause = Settings::Read()->SecondsBetweenActions;
    for (int left = std::max(test->Repeats, 1); left > 0 && outcome->failure.empty(); --left) {
        co_await RunOnce(test, outcome, pause);
    }
    outcome->seconds = Frame::RealNow() - began;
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

Recorder::Recorder() : _frames(Harbix::Main::OnUpdate().Connect([this] { Watch(); })) {
    Recorded->Width = int(Screen::Size().x);
    Recorded->Height = int(Screen::Size().y);
}

Step& Recorder::Add(StepType type) {
    const double now = Frame::RealNow();
    const double waited = now - std::exchange(_lastStep, now);
    if (_settings->RecordsWaits) Recorded->Steps.emplace_back(Make<Step>())->Timeout = float(waited);
    auto& step = *Recorded->Steps.emplace_back(Make<Step>());
    step.Type = type;
    return step;
}

// Returns the node's text in quotes, which says more than its path. If it has no text, or if another node
// with the same text would be found first, this returns the path.
static std::string NameFor(Node& node, bool prefersLabels) {
    const auto label = prefersLabels ? TextOf(&node) : "";
    const auto said = Concat('"', label, '"');
    const Node* first = label.empty() ? nullptr : FindNode(said);
    return first && (first == &node || first->IsBelow(node)) ? said : AddressOf(node);
}

// Whether the node belongs to the console or to the harness itself. What is done there isn't recorded.
static bool IsDevelopers(const Node& node) {
    return std::ranges::any_of(std::array{"ConsoleCanvas", "HarnessCanvas"}, [&](auto* name) {
        const auto* canvas = Scene::Lasting().Find(name);
        return canvas && node.IsBelow(*canvas);
    });
}

void Recorder::Watch() {
    const auto* field = EventSystem::Selected();
    if (field && IsDevelopers(*field->node)) field = nullptr;
    for (auto& event : Input::Events()) {
        if (event.kind == Input::Event::Down) {
            const auto hits = EventSystem::RaycastAll(event.position);
            Node* const node = hits.empty() ? nullptr : hits[0].component->node;
            _pressed = !node || IsDevelopers(*node) ? "" : NameFor(*node, _settings->PrefersLabels);
            _at = event.position;
        } else if (event.kind == Input::Event::Up && !_pressed.empty()) {
            const Vec2 way = event.position - _at;
            const bool isDrag = std::hypot(way.x, way.y) > EventSystem::dragThreshold;
            auto& step = Add(isDrag ? StepType::Drag : StepType::Click);
            step.Target = std::exchange(_pressed, {});
            if (isDrag) {
                step.X = way.x;
                step.Y = way.y;
            }
        } else if (event.kind == Input::Event::Type && !event.keystroke.text.Empty() && field) {
            // Everything that is typed without a tap in between becomes one step.
            auto& steps = Recorded->Steps;
            const bool isTyping = !steps.empty() && steps.back()->Type == StepType::Type;
            auto& step = isTyping ? *steps.back() : Add(StepType::Type);
            step.Data = Concat(step.Data, event.keystroke.text);
        }
    }
}

// ---- For the console ----

std::filesystem::path FileOf(const Text& name) {
    if (name.View().ends_with(".json")) return name.Str();
    std::string file = name.Str();
    std::erase_if(file, [](char c) { return c == '/' || c == '\\'; });
    return Device::DataFolder() / "harness" / (file + ".json");
}

Ref<Test> Load(const Text& name) {
    const auto path = FileOf(name);
    const auto file = ReadFile(path);
    auto test = file ? FromJson<Test>(AsChars(*file), /*strict=*/true) : nullptr;
    if (test) test->Name = path.stem().string();  // a copied file still contains the old name
    return test;
}

Ref<Settings> Settings::Read() {
    const auto file = ReadFile(FileOf("settings"));
    return file ? FromJson<Settings>(AsChars(*file), /*strict=*/true) : Make<Settings>();
}

void AddCommands(Connections& commands) {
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
            auto& test = *harness->recorder->Recorded;
            test.Name = name;
            const Text file = FileOf(name).string();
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
            const auto test = Load(name);
            if (!test) return Log::Error("There is no such test", {{"file", FileOf(name).string()}});
            if (!harness->results) harness->results.emplace();
            harness->routines.Start(Run(test, std::make_shared<Outcome>()));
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
