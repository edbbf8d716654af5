// What the harness shows over the game: an editor for the steps of a test, and how a test has gone. If a test
// has failed, the node at which it failed blinks.
#include "devtools/harness/overlay.h"

#include "base/files.h"
#include "base/json.h"
#include "engine/canvas.h"
#include "engine/graphic.h"
#include "engine/input_field.h"
#include "engine/parts.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/observable_behaviour.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "devtools/harness/results.h"

namespace Lexaro::Harness {

using namespace Engine;

namespace {

// Carries a test's name from EditTest to the panel, so that the caller needs no reference to the
// panel.
struct EditTestEvent {
    Text Name;
};

// Shows a test's steps one at a time, and changes them.
class StepsPanel final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, StepsPanel, _panel, _timeout); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _step, _isRequired, _toggleRequired, _previous, _next, _delete, _save, _close);
    }
    void OnCreated() override {
        _panel->SetActive(false);
        _editRequests = DomainEvents::RegisterDomainEventHandler<EditTestEvent>(
            [this](auto& event) { OpenTest(event.Name); });
        // Writes to whichever step _stepIndex names at that moment. Text that doesn't parse as a
        // number leaves the timeout as it was.
        _timeoutChanges = _timeout->changed.Connect([this](const Text& text) {
            if (const auto seconds = ParseNumber<float>(text); seconds && CurrentStep()) {
                CurrentStep()->Timeout = *seconds;
            }
        });
    }
    // If the test can't be loaded, this returns before it changes a member, so a test that is
    // already open stays open.
    void OpenTest(const Text& name) {
        const auto file = FileOf(name);
        const auto test = LoadTest(name);
        if (!test) return Log::Error("There is no such test", {{"file", file.string()}});
        _test = test;
        _file = file;
        _stepIndex = 0;
        _panel->SetActive(true);
        ShowCurrentStep();
    }
    // Null before a test is opened and when the index is out of range. The cast turns a negative
    // index into a huge number, so one comparison covers both ends.
    Step* CurrentStep() const {
        return _test && size_t(_stepIndex) < _test->Steps.size() ? _test->Steps[size_t(_stepIndex)].Get()
                                                                 : nullptr;
    }
    // MoveBy and Delete may leave the index out of range; this brings it back. With 3 steps, index
    // 3 becomes 2 and -1 becomes 0. With none it becomes 0, and CurrentStep gives null. _test must
    // be set.
    void ShowCurrentStep() {
        const int count = int(_test->Steps.size());
        _stepIndex = std::clamp(_stepIndex, 0, std::max(count - 1, 0));
        const Step* step = CurrentStep();
        _step.Set(step ? Concat("Step ", _stepIndex + 1, " of ", count, ": ", step->Describe())
                       : "No steps are left");
        _isRequired.Set(step && step->IsRequired);
        // The index already names the step shown, so if this assignment sets off the changed
        // handler, the value goes to that same step.
        _timeout->text = step ? Text(Concat(step->Timeout)) : Text("");
    }
    void MoveBy(int steps) {
        _stepIndex += steps;
        ShowCurrentStep();
    }
    void Delete() {
        // The index stays, and now names the step that followed. After step 3 of 3 is deleted,
        // index 2 is past the end, and ShowCurrentStep makes it 1: "Step 2 of 2".
        if (CurrentStep()) _test->Steps.erase(_test->Steps.begin() + _stepIndex);
        ShowCurrentStep();
    }
    void ToggleRequired() {
        if (auto* step = CurrentStep()) step->IsRequired = !step->IsRequired;
        ShowCurrentStep();
    }
    // Until this runs, the edits exist only in _test; _close hides the panel without writing them.
    void Save() {
        if (!WriteFile(_file, ToJson(*_test, /*indented=*/true))) {
            Log::Error("The test can't be written", {{"file", _file.string()}});
        }
        _panel->SetActive(false);
    }

    Weak<Node> _panel;
    Weak<InputField> _timeout;
    Ref<Test> _test;
    std::filesystem::path _file;
    int _stepIndex = 0;
    Observable<Text> _step;
    Observable<bool> _isRequired;
    Observable<Action<>> _toggleRequired{{this, &StepsPanel::ToggleRequired}};
    Observable<Action<>> _delete{{this, &StepsPanel::Delete}};
    Observable<Action<>> _save{{this, &StepsPanel::Save}};
    Observable<Action<>> _previous{[this] { MoveBy(-1); }};
    Observable<Action<>> _next{[this] { MoveBy(1); }};
    Observable<Action<>> _close{[this] { _panel->SetActive(false); }};
    Connection _editRequests, _timeoutChanges;
};

// Shows the result of a test.
class TestFeedback final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TestFeedback, _label); }

private:
    // Used by both ShowLabel and Blink, so that the message and the blinking last equally long.
    static constexpr double ShownSeconds = 10;

    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _message, _color); }
    void OnCreated() override {
        _label->SetActive(false);
        _finishedTests = TestFinished().Connect([this](const Test& test, const Outcome& outcome) {
            const bool hasFailed = !outcome.failure.empty();
            _message.Set(hasFailed ? Concat("Test \"", test.Name, "\" failed:\n", outcome.failure)
                                   : Concat("Test \"", test.Name, "\" completed successfully."));
            _color.Set(hasFailed ? Color{1, 0.42f, 0.37f, 1} : Color{1, 1, 1, 1});
            // Ends the routines of an earlier result. Otherwise, if a test finished 8 seconds
            // after another, the older ShowLabel would hide the new message after 2 seconds.
            StopAll();
            Start(ShowLabel());
            if (Node* failedNode = hasFailed ? FindNode(outcome.failedNode) : nullptr) {
                Start(Blink(failedNode));
            }
        });
    }
    Routine ShowLabel() {
        _label->SetActive(true);
        co_await RealSeconds(ShownSeconds);
        _label->SetActive(false);
    }
    // Turns the node yellow and back, once every two seconds.
    static Routine Blink(Weak<Node> failedNode) {
        // Each frame mixes yellow into these first colors, not into those of the frame before, or
        // the tint would build up.
        std::vector<std::pair<Weak<Graphic>, Color>> colors;
        for (auto* graphic : failedNode->GetInChildren<Graphic>()) {
            colors.emplace_back(graphic, *graphic->color);
        }
        const double startTime = Frame::RealNow();
        for (double t = 0; t < ShownSeconds; t = Frame::RealNow() - startTime) {
            // Rises from 0 to 1 in one second and falls back in the next: 0.5 at t = 0.5, 1 at t =
            // 1, 0.5 at t = 1.5.
            const float yellowness = float(1 - std::abs(std::fmod(t, 2.0) - 1));
            for (auto& [graphic, color] : colors) {
                // The graphic may be destroyed while the routine waits for the next frame.
                if (graphic) {
                    graphic->color = Color{std::lerp(color.r, 1.f, yellowness),
                        std::lerp(color.g, 1.f, yellowness), std::lerp(color.b, 0.f, yellowness), color.a};
                }
            }
            co_await NextFrame();
        }
        for (auto& [graphic, color] : colors) {
            if (graphic) graphic->color = color;
        }
    }

    Weak<Node> _label;
    Observable<Text> _message;
    Observable<Color> _color;
    Connection _finishedTests;
};

}

// Only raises the event; StepsPanel loads the test and logs an error if there is none.
void EditTest(const Text& name) {
    DomainEvents::Raise(EditTestEvent{name});
}

void RegisterOverlay() {
    REGISTER_PARTS(StepsPanel, TestFeedback, TimeCode);
}

}
