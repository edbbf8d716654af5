/*
 * Shows the log over the game and passes typed commands to GameConsole. On each tick
 * ConsoleOverlay has ConsoleLog turn new entries into rows, and ShowRows draws those that fit in
 * the panel. Typed text runs through OnTyped, which renews the suggestions, and Send hands it to
 * ConsoleService::RunCommand, whose answers return as log entries. Start enables GameConsole
 * before it creates the canvases, because the overlay adds its commands while it is being created.
 */
#include "devtools/console/console.h"

#include "base/unicode.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/input_field.h"
#include "engine/label.h"
#include "engine/template.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/care/log_service.h"
#include "devtools/console/console_log.h"
#include "devtools/console/developer_commands.h"
#include "devtools/fps_counter.h"
#include "devtools/harness/overlay.h"

namespace Harbix {

namespace {

// Upper and lower case don't matter in the name. An unknown name leaves the player where they are
// and logs an error.
void Navigate(const Text& name) {
    if (auto view = ParseEnum<NavigationViews>(name, /*ignoreCase=*/true)) {
        Service<INavigationService>()->Navigate(*view);
    } else {
        Log::Error("NavigationView not found!", {{"navigation_view", name}});
    }
}

class ConsoleOverlay final : public ObservableBehaviour, public IDrag, public IWheel, public IPointerClick {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ConsoleOverlay, _panel, _rows, _commands, _input, _filter, _error);
    }

private:
    // The preference behind errors-show and errors-hide. A missing value counts as 1, so errors
    // appear until errors-hide stores 0.
    static constexpr const char* ErrorsKey = "CONSOLE_ERROR_MESSAGE";
    static constexpr float RowHeight = 24;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _close, _clear, _send, _sendLabel, _toggleLevel);
        // The indices are those of ConsoleLog::isLevelHidden, so the order must follow LogLevel.
        binder.Field("_hideLogs", _isLevelHidden[0]);
        binder.Field("_hideWarnings", _isLevelHidden[1]);
        binder.Field("_hideErrors", _isLevelHidden[2]);
    }

    void OnCreated() override {
        _logService->AddLogger(_log);
        // The callbacks hold `this`, so their connections belong to a member and end with the
        // overlay.
        _connections += _input->submitted.Connect([this](const Text&) { Send(); });
        _connections += _input->changed.Connect([this](const Text& typed) { OnTyped(typed); });
        _connections += _input->ended.Connect([this](const Text&, InputField::EndReason why) {
            if (why != InputField::EndReason::Cancelled) return;
            Input::ConsumeBackKey();  // or the game behind the console would go back, too
            SetOpen(false);
        });
        // The filter also applies to entries that already have rows, so all rows are made anew.
        _connections += _filter->changed.Connect([this](const Text& text) {
            _log->filter = text.Str();
            Redraw();
        });
        _connections += GameConsole::AddCallback(
            "console-truncate",
            [this](bool on) {
                _log->isTruncating = on;
                Redraw();
            },
            "[console-truncate] [true/false] disables truncation");
        _connections += GameConsole::AddCallback(
            "resolution", [] { Log::Info(Service<IDisplayService>()->ToString()); },
            "Displays screen resolution");
        _connections += GameConsole::AddCallback(
            "navigate", [](Text name) { Navigate(name); }, "Navigates to a specific NavigationView");
        _connections += GameConsole::AddCallback(
            "errors-show", [] { PlayerPrefsProxy::PutInt(ErrorsKey, 1); }, "Displays Game Errors!");
        _connections += GameConsole::AddCallback(
            "errors-hide", [] { PlayerPrefsProxy::PutInt(ErrorsKey, 0); }, "Turns Game Errors Display Off");
    }
    void OnDestroyed() override {
        _logService->RemoveLogger(_log);
        GameConsole::Disable();
    }

    // isOpen is read once, before any input. If a key opens the console, the keys after it in the
    // same tick are therefore not taken as history or completion keys.
    void OnTick() override {
        const bool isOpen = _panel->ActiveSelf();
        // This runs while the console is closed, too: errors must still appear on the screen, and
        // the rows are ready when it opens.
        const bool hasNewRows = _log->AddNewRows([this](auto& error) { ShowError(error); });
        if (hasNewRows && isOpen) ShowRows();
        if (Input::Touches().size() >= 3) SetOpen(true);
        for (auto& keystroke : Input::Keystrokes()) {
            if (keystroke.text == "`" || keystroke.text == "\\") SetOpen(!isOpen);
            if (!isOpen) continue;
            if (keystroke.key == Key::Up) SetInput(GameConsole::GetPreviousCommand());
            if (keystroke.key == Key::Down) SetInput(GameConsole::GetNextCommand());
            if (keystroke.key != Key::Tab) continue;
            // Tab takes the first match and adds a space for the argument: "gre" becomes "greet ".
            if (const auto names = MatchingCommands(); !names.empty()) SetInput(names.front() + " ");
        }
    }

    void SetOpen(bool isOpen) {
        // Without this check, three resting fingers would clear the input and raise the event on
        // every tick.
        if (isOpen == _panel->ActiveSelf()) return;
        _panel->SetActive(isOpen);
        _rowsBelowView = 0;
        if (isOpen) {
            SetInput("");
            ShowRows();
        }
        GameConsoleStateChanged::Raise(isOpen);
    }

    // ---- The log ----

    void ShowRows() {
        auto& rows = _log->Rows();
        // Only whole rows count: a height of 100 has room for 4 rows of 24.
        size_t shownCount = std::min(rows.size(), size_t(_rows->Rect()->Size().y / RowHeight));
        // Keeps the view inside the log. With 50 rows, 10 of them shown, at most 40 can be below
        // the view, so `end - shownCount` can't fall below zero.
        _rowsBelowView = std::clamp(_rowsBelowView, 0.f, float(rows.size() - shownCount));
        // The fraction is dropped only here, so that slow drags add up. With 50 rows, 10 shown and
        // 3.6 below the view, end is 47 and rows 37 to 46 are drawn.
        size_t end = rows.size() - size_t(_rowsBelowView);
        std::string text;
        for (size_t i = end - shownCount; i < end; ++i) {
            // noparse keeps tags inside a logged message from being taken as markup.
            text += Concat(i + shownCount == end ? "" : "\n", "<color=", rows[i].color, "><noparse>",
                rows[i].text, "</noparse></color>");
        }
        _rows->text = text;
    }
    void Redraw() {
        _log->RebuildRows();
        ShowRows();
    }
    void Scroll(float rows) {
        _rowsBelowView += rows;
        ShowRows();
    }
    void OnDrag(PointerEvent& event) override {
        // Turns pixels into canvas units and those into rows: a delta of -48 at one pixel per unit
        // moves the view 2 rows towards older entries.
        Scroll(-event.delta.y / node->Get<Canvas>()->PixelsPerUnit() / RowHeight);
    }
    void OnWheel(PointerEvent& event) override { Scroll(event.wheel.y * 3); }

    void ToggleLevel(int level) {
        // at() throws for a level out of range before the unchecked index below is used. The log's
        // flag decides which rows are made, and the observable passes the same state to the
        // screen.
        auto& observable = _isLevelHidden.at(size_t(level));
        bool& isHidden = _log->isLevelHidden[size_t(level)];
        isHidden = !isHidden;
        observable.Set(isHidden);
        Redraw();
    }

    void ShowError(const std::string& error) {
        constexpr size_t maxLength = 150;
        if (PlayerPrefsProxy::GetInt(ErrorsKey, 1) != 1) return;
        _error->text = error.substr(0, maxLength);
        // Ends the fade of an earlier error, which would otherwise go on lowering the alpha of the
        // new one.
        StopAll();
        Start(FadeError());
    }
    // Shows the error fully for 5 seconds, then takes a third of the alpha away per second, so it
    // is gone after about 8.
    Routine FadeError() {
        auto& group = _error->node->GetOrAdd<CanvasGroup>();
        group.alpha = 1;
        co_await Seconds(5);
        while (*group.alpha > 0) {
            group.alpha = *group.alpha - Time::Delta() / 3;
            co_await NextFrame();
        }
    }

    // ---- Commands ----

    void SetInput(const Text& text) {
        _input->text = text;
        _input->Focus();
        // Brings the button's label and the suggestions in line with text that came from history,
        // completion or a click.
        OnTyped(text);
    }
    // With an empty line the button says "More", since Send then toggles the list of commands.
    // Suggestions start at the third character.
    void OnTyped(const Text& typed) {
        _sendLabel.Set(typed.Empty() ? "More" : "Send");
        ListCommands(typed.Size() > 2);
    }
    // Finds the typed text anywhere in a name. Empty text matches every name, which gives Send its
    // full list. Once a space follows the name, nothing matches and the suggestions vanish.
    std::vector<Text> MatchingCommands() const {
        std::vector<Text> names;
        for (auto& [name, command] : GameConsole::Commands()) {
            if (name.View().find(_input->text->View()) != std::string::npos) names.push_back(name);
        }
        return names;
    }
    void ListCommands(bool isShown) {
        std::string text;
        for (auto& name : isShown ? MatchingCommands() : std::vector<Text>()) {
            // The link carries the command's name as its id, which OnPointerClick puts into the
            // input line.
            text += Concat("<link=\"", name, "\"><nobr>", name, "</nobr></link>     ");
        }
        _commands->text = text;
        _commands->node->Parent()->SetActive(!text.empty());
    }
    void OnPointerClick(PointerEvent& event) override {
        if (event.over != _commands->node) return;
        if (auto* link = _commands->LinkAt(event.position, *event.camera)) SetInput(link->id + " ");
    }

    // Runs the typed command. If there is none, the button shows or hides the list of all commands.
    void Send() {
        // Copied because SetInput clears the line before the command runs.
        Text typed = *_input->text;
        if (typed.Empty()) return ListCommands(!_commands->node->ActiveInHierarchy());
        SetInput("");
        _rowsBelowView = 0;
        ConsoleService::RunCommand(typed);
    }

    Weak<Node> _panel;
    Weak<Label> _rows, _commands, _error;
    Weak<InputField> _input, _filter;
    Observable<Action<>> _close{[this] { SetOpen(false); }};
    Observable<Action<>> _clear{[this] {
        _log->Clear();
        ShowRows();
    }};
    Observable<Action<>> _send{{this, &ConsoleOverlay::Send}};
    Observable<Action<int>> _toggleLevel{{this, &ConsoleOverlay::ToggleLevel}};
    Observable<Text> _sendLabel;
    std::array<Observable<bool>, 3> _isLevelHidden;

    const Ref<LogService> _logService = LogService::Instance();
    const Ref<ConsoleLog> _log = Make<ConsoleLog>();
    float _rowsBelowView = 0;  // how many of the newest rows are below the view
    Connections _connections;
    // Commands that show something in the game call this function, so that the console doesn't
    // cover it.
    Connections _developerCommands = Lexaro::DeveloperCommands([this] { SetOpen(false); });
};

}

bool ConsoleService::RunCommand(const Text& command) {
    // Commands write their answers as info entries, which the log may otherwise leave out.
    LogService::Instance()->EnableInfoForCommand();
    const bool isDone = GameConsole::Parse(command);
    Log::Info("Command parse result", {{"result", isDone}});
    return isDone;
}

void ConsoleService::Start() {
    GameConsole::Enable();
    for (auto* canvas : {"debug/ConsoleCanvas", "debug/HarnessCanvas"}) {
        Assets::Load<Template>(canvas)->Instantiate().SurviveSceneChanges();
    }
}

void RegisterConsole() {
    REGISTER_PARTS(ConsoleOverlay, FPSCounter);
    Lexaro::Harness::RegisterOverlay();
}

}
