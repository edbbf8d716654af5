#include "framework/shell/api/connection_popups.h"

#include "platform/foundation/clock.h"
#include "platform/network/api/network_events.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

static void CallOnce(Action<>& callback) {
    if (auto call = std::exchange(callback, nullptr)) call();
}

// ---- Waiting for the connection ----

void NetworkTimeoutPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _endTime, _onTimeout, _showButton, _timeoutType);
    PopupContent::Fields(binder);
}

void NetworkTimeoutPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    _endTime.Set(Clock::Instance()->ServerTime() + TimeSpan::FromSeconds(config.Duration));
    _showButton.Set(config.Duration == 0);
    _timeoutType.Set(config.TimeoutType);
    if (config.TimeoutType == TimeoutType::WAITING_FOR_OPPONENT) {
        titleLocalizationKey = "TIMEOUT_OPPONENT_TITLE";
        titleString = "One moment";
    }
}

void NetworkTimeoutPopupContent::OnTick() {
    if (!popupConfig || IsBeingClosed()) return;
    auto& config = ConfigAs<Config>();
    if (!config.CloseOnReconnect || !NetworkHealthHelper::IsServerReachable()) return;
    // When the time is up, TimeOut decides how the popup ends.
    if (*_endTime.Value() <= Clock::Instance()->ServerTime()) return;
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

// The caller waits for either OnReconnected or OnButton. So the popup can only be cancelled when it shows
// its button, and this has the same effect.
void NetworkTimeoutPopupContent::Cancel() {
    if (_showButton) Accept();
}

void NetworkTimeoutPopupContent::Settle() {
    CallOnce(ConfigAs<Config>().OnClose);
}

// ---- No connection ----

void NetworkDisconnectPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, RetryButton, _isTrying);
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

// The network layer tries to reach the server every second anyway. This only shows the player that it is
// trying, for two seconds at most.
Routine NetworkDisconnectPopupContent::Retry() {
    _isTrying.Set(true);
    if (!NetworkHealthHelper::IsServerReachable()) co_await Until(&NetworkHealthHelper::IsServerReachable, 2);
    _isTrying.Set(false);
    if (NetworkHealthHelper::IsServerReachable()) Accept();
}

}
