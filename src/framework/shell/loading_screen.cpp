#include "framework/shell/loading_screen.h"

#include "framework/assets/api/records/settings.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/teardown_events.h"
#include "platform/network/network_service.h"

namespace Harbix {

// ---- Service ----

LoadingScreenService::LoadingScreenService() {
    _teardown = DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        // The restart ends whatever the senders are waiting
        // for, so they would never call StopLoading.
        _senders.clear();
        Publish();
        _screenLoad = {};
        _screenIsComing = false;
        if (_screen) std::exchange(_screen, nullptr)->Destroy();
    });
}

void LoadingScreenService::StartLoading(
    const void* sender, Action<> cancelHandler, LoadingScreenType type, const Text& styleId) {
    _senders.push_back({sender, std::move(cancelHandler)});
    if (!IsActive()) {
        Model->StyleId = styleId;
        Model->LoadingScreenType = type;
    }
    Publish();
    if (!_screen && !_screenIsComing && Main::Instance()) MakeScreen();
}

void LoadingScreenService::MakeScreen() {
    _screenIsComing = true;
    _screenLoad = _assets->CreateGameObjectAsync(
        {"LoadingScreenVM", "globals/prefabs.ab"},
        [this](Node* made) {
            _screen = made;
            _screenIsComing = false;
        },
        Main::Instance()->node);
}

void LoadingScreenService::StopLoading(const void* sender) {
    std::erase_if(_senders, [&](auto& hold) { return hold.sender == sender; });
    Publish();
}

// The senders are removed before their handlers are called,
// because a handler may start loading something else.
void LoadingScreenService::CancelLoading() {
    auto cancelled = std::exchange(_senders, {});
    Publish();
    for (auto& hold : cancelled) {
        try {
            if (hold.cancelHandler) hold.cancelHandler();
        } catch (...) {
            MainThread::Report("Cancelling a wait");
        }
    }
}

bool LoadingScreenService::IsLoading(const void* sender) const {
    return std::ranges::find(_senders, sender, &Hold::sender) != _senders.end();
}

void LoadingScreenService::Publish() {
    if (_senders.empty()) Model->StyleId = {};
    Model->SetActive(!_senders.empty());
}

// ---- View ----

void LoadingScreenVM::Fields(ObservableBinder& binder) {
    FIELDS(binder, _visualState, _cancelAction, _prizeBoxStyleId, _message);
    ViewModel::Fields(binder);
}

void LoadingScreenVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _visualState.Set(VisualStates::DISABLED);
    StopAll();
    if (!Model()->IsActive()) return;
    _prizeBoxStyleId.Set(Model()->StyleId);
    Start(Wait(Model()->LoadingScreenType));
}

Routine LoadingScreenVM::Wait(LoadingScreenType type) {
    using enum LoadingScreenType;
    if (type == BLOCKING_BACKGROUND) {
        _visualState.Set(VisualStates::SHOW_BLACKOUT);
        co_await Seconds(Settings::LoadingScreenTransparentAutoCancelSeconds());
        co_return Cancel();
    }
    Service<NetworkService> network;
    bool forChest = type == CHEST || type == SERVER_CHEST;
    bool forServer = type == SERVER || type == SERVER_CHEST;
    double blackoutTime = forChest ? 4 : 1;
    double cancelTime = forChest ? 8 : 4;
    if (forServer) cancelTime = network->NetworkTimeoutSeconds;
    constexpr double autoCancelTime = 20;

    _visualState.Set(VisualStates::SHOW_ACTIVE);
    co_await Seconds(blackoutTime);
    _visualState.Set(VisualStates::SHOW_BLACKOUT);
    co_await Seconds(cancelTime);
    if (network->IsOnline()) {
        _message.Set("LOADING_TAKES_LONG"_text);
    } else {
        _message.Set("STARTUP_OFFLINE"_text);
    }
    _visualState.Set(VisualStates::SHOW_CANCEL);
    co_await Seconds(autoCancelTime);
    Cancel();
}

}
