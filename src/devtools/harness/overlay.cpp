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

struct EditTestEvent {
    Text Name;
};

// Shows a test's steps one at a time, and changes them.
class StepsPanel final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, StepsPanel, _panel, _timeout); }

private:
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _step, _isRequired, _hasPrevious, _hasNext, _toggleRequired, _previous, _next, _delete,
            _save, _close);
    }
    void OnCreated() override {
        _panel->SetActive(false);
        _asked = DomainEvents::RegisterDomainEventHandler<EditTestEvent>(
            [this](auto& event) { Open(event.Name); });
        _typed = _timeout->changed.Connect([this](const Text& text) {
            if (const auto seconds = ParseNumber<float>(text); seconds && Current()) {
                Current()->Timeout = *seconds;
            }
        });
    }
    void Open(const Text& name) {
        const auto file = FileOf(name);
        const auto test = Load(name);
        if (!test) return Log::Error("There is no such test", {{"file", file.string()}});
        _test = test;
        _file = file;
        _at = 0;
        _panel->SetActive(true);
        Show();
    }
    Step* Current() const {
        return _test && size_t(_at) < _test->Steps.size() ? _test->Steps[size_t(_at)].Get() : nullptr;
    }
    void Show() {
        const int count = int(_test->Steps.size());
        _at = std::clamp(_at, 0, std::max(count - 1, 0));
        const Step* step = Current();
        _step.Set(
            step ? Concat("Step ", _at + 1, " of ", count, ": ", step->Describe()) : "No steps are left");
        _isRequired.Set(step && step->IsRequired);
        _hasPrevious.Set(_at > 0);
        _hasNext.Set(_at < count - 1);
        _timeout->text = step ? Text(Concat(step->Timeout)) : Text("");
    }
    void Move(int steps) {
        _at += steps;
        Show();
    }
    void Delete() {
        if (Current()) _test->Steps.erase(_test->Steps.begin() + _at);
        Show();
    }
    void ToggleRequired() {
        if (auto* step = Current()) step->IsRequired = !step->IsRequired;
        Show();
    }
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
    int _at = 0;
    Observable<Text> _step;
    Observable<bool> _isRequired, _hasPrevious, _hasNext;
    Observable<Action<>> _toggleRequired{{this, &StepsPanel::ToggleRequired}};
    Observable<Action<>> _delete{{this, &StepsPanel::Delete}};
    Observable<Action<>> _save{{this, &StepsPanel::Save}};
    Observable<Action<>> _previous{[this] { Move(-1); }};
    Observable<Action<>> _next{[this] { Move(1); }};
    Observable<Action<>> _close{[this] { _panel->SetActive(false); }};
    Connection _asked, _typed;
};

// Shows the result of a test.
class TestFeedback final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TestFeedback, _label); }

private:
    static constexpr double ShownSeconds = 10;

    void Fields(ObservableBinder& binder) override { FIELDS(binder, _message, _color); }
    void OnCreated() override {
        _label->SetActive(false);
        _finished = TestFinished().Connect([this](const Test& test, const Outcome& outcome) {
            const bool hasFailed = !outcome.failure.empty();
            _message.Set(hasFailed ? Concat("Test \"", test.Name, "\" failed:\n", outcome.failure)
                                   : Concat("Test \"", test.Name, "\" completed successfully."));
            _color.Set(hasFailed ? Color{1, 0.42f, 0.37f, 1} : Color{1, 1, 1, 1});
            StopAll();
            Start(Fade());
            if (Node* place = hasFailed ? FindNode(outcome.place) : nullptr) Start(Blink(place));
        });
    }
    Routine Fade() {
        _label->SetActive(true);
        co_await RealSeconds(ShownSeconds);
        _label->SetActive(false);
    }
    // Turns the node yellow and back, once every two seconds.
    static Routine Blink(Weak<Node> place) {
        std::vector<std::pair<Weak<Graphic>, Color>> colors;
        for (auto* graphic : place->GetInChildren<Graphic>()) colors.emplace_back(graphic, *graphic->color);
        const double began = Frame::RealNow();
        for (double t = 0; t < ShownSeconds; t = Frame::RealNow() - began) {
            const float part = float(1 - std::abs(std::fmod(t, 2.0) - 1));
            for (auto& [graphic, color] : colors) {
                if (graphic) {
                    graphic->color = Color{std::lerp(color.r, 1.f, part), std::lerp(color.g, 1.f, part),
                        std::lerp(color.b, 0.f, part), color.a};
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
    Connection _finished;
};

}

void EditTest(const Text& name) {
    DomainEvents::Raise(EditTestEvent{name});
}

void RegisterOverlay() {
    REGISTER_PARTS(StepsPanel, TestFeedback, TimeCode);
}

}
