/*
 * Keeps a list of senders that are waiting for something, and shows one shared loading screen as
 * long as that list isn't empty. Each change to the list is followed by UpdateModel, which
 * switches the shared model on or off. The view model answers a model change by restarting its
 * staged routine. When that routine or the cancel button ends the wait, control returns to the
 * service, which empties the list and calls the handlers.
 */
#include "framework/shell/loading_screen.h"

#include "framework/assets/api/records/settings.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/teardown_events.h"
#include "platform/network/network_service.h"

namespace Harbix {

// ---- Service ----

LoadingScreenService::LoadingScreenService() {
    _teardownConnection = DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        // The restart ends whatever the senders are waiting
        // for, so they would never call StopLoading.
        _senders.clear();
        UpdateModel();
        _screenLoad = {};
        _isScreenLoading = false;
        if (_screen) std::exchange(_screen, nullptr)->Destroy();
    });
}

void LoadingScreenService::StartLoading(
    const void* sender, Action<> cancelHandler, LoadingScreenType type, const Text& styleId) {
    // A sender that starts twice has two entries. StopLoading removes them together, so starts and
    // stops aren't counted against each other.
    _senders.push_back({sender, std::move(cancelHandler)});
    // The first sender chooses the look, and later ones join the wait without changing it. This
    // has to happen before UpdateModel switches the model on.
    if (!IsActive()) {
        Model->StyleId = styleId;
        Model->LoadingScreenType = type;
    }
    UpdateModel();
    // Without a Main instance there is no node to hold the screen. The sender stays in the list,
    // and the next StartLoading tries again.
    if (!_screen && !_isScreenLoading && Main::Instance()) LoadScreen();
}

void LoadingScreenService::LoadScreen() {
    _isScreenLoading = true;
    _screenLoad = _assets->CreateGameObjectAsync(
        {"LoadingScreenVM", "globals/prefabs.ab"},
        [this](Node* loadedScreen) {
            _screen = loadedScreen;
            _isScreenLoading = false;
        },
        Main::Instance()->node);
}

void LoadingScreenService::StopLoading(const void* sender) {
    std::erase_if(_senders, [&](auto& hold) { return hold.sender == sender; });
    UpdateModel();
}

// The senders are removed before their handlers are called,
// because a handler may start loading something else.
void LoadingScreenService::CancelLoading() {
    auto cancelled = std::exchange(_senders, {});
    UpdateModel();
    for (auto& hold : cancelled) {
        // An exception in one handler is reported, and the other senders still get their call.
        try {
            if (hold.cancelHandler) hold.cancelHandler();
        } catch (...) {
            MainThread::Report("Cancelling a wait");
        }
    }
}

bool LoadingScreenService::IsLoading(const void* sender) const {
    return std::ranges::find(_senders, sender, &LoadingSender::sender) != _senders.end();
}

void LoadingScreenService::UpdateModel() {
    if (_senders.empty()) Model->StyleId = {};
    Model->SetActive(!_senders.empty());
}

// ---- View ----

void LoadingScreenVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _visualState, _cancelAction, _prizeBoxStyleId, _message);
    ViewModel::Fields(binder);
}

void LoadingScreenVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    // Any change of the model starts the stages over, so the waits below count from the latest
    // change.
    _visualState.Set(VisualStates::DISABLED);
    StopAll();
    if (!Model()->IsActive()) return;
    _prizeBoxStyleId.Set(Model()->StyleId);
    Start(ShowStages(Model()->LoadingScreenType));
}

Routine LoadingScreenVM::ShowStages(LoadingScreenType type) {
    using enum LoadingScreenType;
    if (type == BLOCKING_BACKGROUND) {
        _visualState.Set(VisualStates::SHOW_BLACKOUT);
        co_await Seconds(Settings::LoadingScreenTransparentAutoCancelSeconds());
        co_return Cancel();
    }
    Service<NetworkService> network;
    bool isForChest = type == CHEST || type == SERVER_CHEST;
    bool isForServer = type == SERVER || type == SERVER_CHEST;
    double blackoutSeconds = isForChest ? 4 : 1;
    double cancelSeconds = isForChest ? 8 : 4;
    // A wait for the server uses the network timeout in place of the 4 or 8 seconds.
    if (isForServer) cancelSeconds = network->NetworkTimeoutSeconds;
    constexpr double autoCancelSeconds = 20;

    _visualState.Set(VisualStates::SHOW_ACTIVE);
    co_await Seconds(blackoutSeconds);
    _visualState.Set(VisualStates::SHOW_BLACKOUT);
    // The waits add up. For CHEST, the blackout comes after 4 seconds, the cancel button after 12
    // and the automatic cancel after 32.
    co_await Seconds(cancelSeconds);
    if (network->IsOnline()) {
        _message.Set("LOADING_TAKES_LONG"_text);
    } else {
        _message.Set("STARTUP_OFFLINE"_text);
    }
    _visualState.Set(VisualStates::SHOW_CANCEL);
    co_await Seconds(autoCancelSeconds);
    Cancel();
}

}
