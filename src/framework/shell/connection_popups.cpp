#include "framework/shell/api/connection_popups.h"

#include "platform/foundation/clock.h"
#include "platform/network/api/network_events.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_service.h"

namespace Lexaro {

static void CallOnce(Action<>& callback) {
    if (auto call = std::exchange(callback, nullptr)) call();
}

// The device's network is not enough: the server may be gone all the same.
static bool IsConnected() {
    Service<NetworkService> network;
    return network->HasNetworkConnectivity() && network->IsOnline();
}

// ---- Waiting for the connection ----

void NetworkTimeoutPopupContent::Fields(ObservableBinder& binder) {
    FIELDS(binder, _endTime, _onTimeout, _showButton, _timeoutType);
    PopupContent::Fields(binder);
}

void NetworkTimeoutPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    _endTime.Set(Clock::Instance()->ServerTime() + TimeSpan::FromSeconds(config.Duration));
    _showButton.Set(config.Duration == 0);
    _timeoutType.Set(config.TimeoutType);
    if (config.TimeoutType == TimeoutType::WAITING_FOR_OPPONENT) {
        titleLocalizationKey = "TIMEOUT_OPPONENT_TITLE", titleString = "One moment";
    }
}

void NetworkTimeoutPopupContent::OnTick() {
    if (!popupConfig || IsBeingClosed()) return;
    auto& config = ConfigAs<Config>();
    if (!config.CloseOnReconnect || !IsConnected() || *_endTime.Value() <= Clock::Instance()->ServerTime()) {
        return;
    }
    PopupContent::Cancel();
    CallOnce(config.OnReconnected);
}

void NetworkTimeoutPopupContent::TimeOut() {
    if (ConfigAs<Config>().CloseOnTimeout) {
        Accept();
    } else {
        _showButton.Set(true);
    }
}

void NetworkTimeoutPopupContent::Accept() {
    if (IsBeingClosed()) return;
    PopupContent::Accept();
    CallOnce(ConfigAs<Config>().OnButton);
}

// Whoever waits for one of its two ends gets one.
void NetworkTimeoutPopupContent::Cancel() {
    if (_showButton) Accept();
}

void NetworkTimeoutPopupContent::Settle() {
    CallOnce(ConfigAs<Config>().OnClose);
}

// ---- Without one ----

void NetworkDisconnectPopupContent::Fields(ObservableBinder& binder) {
    FIELDS(binder, RetryButton, _isTrying);
    ErrorMessagePopupContent::Fields(binder);
}

void NetworkDisconnectPopupContent::ProcessConfig() {
    ErrorMessagePopupContent::ProcessConfig();
    isCancelButtonVisible = true;
    RetryButton.Set([this] {
        if (!_isTrying) Start(Retry());
    });
    _connectivity = DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
        if (e.IsOnline) Accept();
    });
}

// The network layer asks for the server every second by itself: the player sees one of its attempts.
Routine NetworkDisconnectPopupContent::Retry() {
    _isTrying.Set(true);
    if (!IsConnected()) co_await Until(&IsConnected, 2);
    _isTrying.Set(false);
    if (IsConnected()) Accept();
}

}
