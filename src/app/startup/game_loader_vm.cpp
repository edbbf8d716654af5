/*
 * Turns the state of the start into what the loading screen shows. Events about the state, the
 * connection and maintenance, and the two flags of the loader, all lead to ShowState, which works
 * out the fields from the current state and not from the single event. The flag for the auth gate
 * also loads or removes the gate's node. When the start is complete, ShowState starts FadeAway,
 * which ends the subscriptions and finally destroys the screen.
 */
#include "app/startup/game_loader_vm.h"

#include "app/startup/api/version_extension.h"
#include "app/startup/api/web_pages.h"
#include "app/startup/register.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/priority_events.h"
#include "framework/mvvm/telemetry_events.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/brand_controller.h"
#include "metagame/api/profile_service.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"

namespace Lexaro {

using enum StartupState;

namespace {

// The first frames of the lobby take longer, and the fade would not be smooth. So it waits until frames are
// as short as this.
constexpr float MaxSmoothFrameSeconds = 1 / 29.f;

// What the loading screen shows from this state on, until the next stage begins.
struct Stage {
    StartupState state;
    float progress;
    LocalizableString text;
};
const Stage Stages[] = {
    {UNKNOWN, 0, "STARTUP_SHUFFLING"_text},
    {INIT_KD_ENTER, 0.05f, "STARTUP_CONNECTING"_text},
    {INIT_ANONYMOUS_SERVICES_EXIT, 0.16f, "STARTUP_CONNECTING"_text},
    {INIT_SESSION_EXIT, 0.3f, "STARTUP_SETTINGS"_text},
    {LOAD_CONFIGS_EXIT, 0.43f, "STARTUP_SIGN_IN"_text},
    {AUTH_EXIT, 0.57f, "STARTUP_BOARD"_text},
    {INIT_PROFILE, 0.7f, "STARTUP_PROFILE"_text},
    {NAVIGATION, 0.84f, "STARTUP_LOBBY"_text},
    {COMPLETE, 1, "STARTUP_WELCOME"_text},
};
// Looks for exactly this state. For a state that isn't in the table the result is null, and
// ShowState then keeps the progress and text of the last stage.
const Stage* StageOf(StartupState state) {
    auto* stage = std::ranges::find(Stages, state, &Stage::state);
    return stage == std::end(Stages) ? nullptr : stage;
}

}

void GameLoaderService::DoAuthGate() {
    StartTelemetryProcessEvent::Raise("AuthGate", "service");
    ShowAuthGate.Set(true);
}

void GameLoaderService::CompleteAuthGate() {
    // Without this check, a call while no gate is shown would end a telemetry process that isn't
    // running.
    if (!ShowAuthGate) return;
    ShowAuthGate.Set(false);
    EndTelemetryProcessEvent::Raise("AuthGate");
}

void GameLoaderService::Reset() {
    ShowTOS.Set(false);
    ShowAuthGate.Set(false);
}

void GameLoaderVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _buttonUpdate, _forcedUpdate, _isAsking, _buttonRetry, _isLoading, _didError,
        _loadPercentage, _loadPercentageLabel, _message, _playerName, _version, _gameBrand, _tileClick);
}

void GameLoaderVM::OnCreated() {
    _buttonRetry.Set([this] { _startup->Retry(); });
    _buttonUpdate.Set([] { System::OpenUrl(WebPages::ApplicationUpdate()); });
    _version.Set(VersionExtension::DisplayVersionFull());
    _connections +=
        DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto&) { ShowState(); });
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
        _isOnline = e.IsOnline;
        ShowState();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<SlowNetworkStatusChangedEvent>([this](auto& e) {
        _isSlow = e.IsNetworkSlow;
        ShowState();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<MaintenanceModeEvent>([this](auto& e) {
        _maintenance = e;
        ShowState();
    });
    // Stopping the event keeps the back button from handlers that come later, as long as this
    // screen is subscribed.
    _connections += PriorityEvents<BackButtonEvent>::Register([](auto& e) {
        e.stopPropagation = true;
        Service<ITriggerService>()->FtueQuitToggle();
    });
    _connections += _loader->ShowTOS.AddListener([this](bool) { ShowState(); });
    _connections += _loader->ShowAuthGate.AddListener([this](bool shown) { ShowAuthGate(shown); });
}

// Runs when the loader's flag changes. An earlier load and an earlier gate are dropped first, so
// that two gates never lie over each other.
void GameLoaderVM::ShowAuthGate(bool shown) {
    ShowState();
    _authGateLoading = {};
    if (_authGate) _authGate->Destroy();
    if (!shown) return;
    _authGateLoading = Service<IAssetService>()->CreateGameObjectAsync(
        {"Ftue_AuthGate", "globals/immediate/all.ab"},
        [this](Node* gate) {
            _authGate = gate;
            // Without a node there is nothing the player could answer. Completing the gate sets
            // the flag back to false, which calls this method again through the listener and ends
            // the asking state.
            if (!gate) _loader->CompleteAuthGate();
        },
        node);
}

void GameLoaderVM::ShowState() {
    auto state = _startup->State();
    _gameBrand.Set(Service<BrandController>()->GetBrand());
    if (auto* stage = StageOf(state)) {
        _loadPercentage.Set(stage->progress);
        _loadPercentageLabel.Set(FormatPercentage(int(std::lround(stage->progress * 100))));
        _stageText = stage->text;
    }
    // Until there is a user, the name and the plain version stay as they are.
    if (auto user = Service<UserService>()->User) {
        // The player may have chosen a name a moment ago, which `user` doesn't have yet.
        const Text chosen = Service<ILexaroProfileService>()->Self()->DisplayName();
        _playerName.Set(chosen.OrIfEmpty(user->DisplayName).OrIfEmpty(user->Name));
        if (user->Id) {
            _version.Set(Concat(VersionExtension::DisplayVersionFull(), "               ID: ", user->Id));
        }
    }
    // Compares by the order of the StartupState values. Nothing here sets the field back to false,
    // so the letters go on reacting if the state falls back later.
    if (state >= LOAD_CONFIGS_EXIT) _tileClick.Set(true);
    _didError.Set(state == ERROR);
    _forcedUpdate.Set(state == FORCE_UPDATE);
    // Has to be set before _isLoading, which reads it in the next line.
    _isAsking.Set(_loader->ShowTOS || _loader->ShowAuthGate);
    _isLoading.Set(state != ERROR && state != FORCE_UPDATE && state != COMPLETE && !_isAsking);
    // An empty text, such as an empty ProblemText, leaves the last message on the screen.
    if (auto message = Message(); !message.Empty()) _message.Set(message);
    if (state == COMPLETE && IsActiveAndEnabled()) Start(FadeAway());
}

Routine GameLoaderVM::FadeAway() {
    // In state COMPLETE, any further event would make ShowState start a second fade.
    _connections.Clear();
    const auto toastHold = Service<IToastService>()->Hold();  // toasts would lie over this screen
    constexpr double maxWaitSeconds = 1;
    constexpr float fadeSeconds = 0.25f;
    // Some cards of the home page need answers of the server, and the others move when these cards appear.
    const auto isReady = [network = Service<NetworkService>()] {
        // The limit of 1/29 second is about 34.5 ms, so a steady 30 frames per second, with 33.3
        // ms each, is smooth enough.
        return network->IsIdle() && Time::SmoothDelta() <= MaxSmoothFrameSeconds;
    };
    // If the network stays busy or the frames stay long, the fade begins after a second anyway.
    co_await Until(isReady, maxWaitSeconds);
    auto& group = node->GetOrAdd<CanvasGroup>();
    // Taps reach the lobby while this screen is still fading.
    group.blocksRaycasts = false;
    while (group.alpha > 0) {
        // A frame of 0.05 s takes 0.2 off, so a full alpha of 1 is gone after five such frames.
        // The lower bound of 0 ends the loop.
        group.alpha = std::max(group.alpha - Frame::Delta() / fadeSeconds, 0.f);
        // A popup may have opened over this screen, and have a picture of it as its background.
        Service<IPopupsService>()->RenewBackground();
        co_await NextFrame();
    }
    node->Destroy();
}

// The order of the checks is the priority of the messages. An ERROR while offline, for example,
// shows STARTUP_OFFLINE and not the problem text, and a slow network is mentioned only if nothing
// worse is known.
LocalizableString GameLoaderVM::Message() const {
    auto state = _startup->State();
    // Comes before maintenance and connection trouble, which no longer matter to a finished start.
    // The table has an entry for COMPLETE, so the pointer isn't null.
    if (state == COMPLETE) return StageOf(COMPLETE)->text;
    if (state == FORCE_UPDATE) return "STARTUP_TOO_OLD"_text;
    if (_maintenance.OnMaintenance) {
        if (!_maintenance.ErrorMessage.Empty()) return {{}, _maintenance.ErrorMessage};
        return "STARTUP_MAINTENANCE"_text;
    }
    if (!_isOnline) return "STARTUP_OFFLINE"_text;
    if (state == ERROR) return _startup->ProblemText();
    if (_isSlow) return "STARTUP_SLOW"_text;
    return _stageText;
}

void RegisterStartup() {
    REGISTER_PARTS(GameLoaderVM);
}

}
