/*
 * Derives a health status from the device's connection and the last outcome of reaching the
 * server, and applies the server's network settings. Request signals and connectivity events feed
 * RecordOutcome, which notes the time of a change. UpdateNetworkQuality also runs on each update,
 * because the settling time ends without an event, and it reports only a status that differs from
 * the former one. NetworkConfigManager saves the settings first and then copies the saved values
 * into NetworkService.
 */
#include "platform/network/network_health_service.h"

#include "engine/device.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/popups_service.h"

namespace Harbix {

struct SlowNetworkDetectedEvent : AnalyticsEvent {
    Text GetAnalyticsEventName() const override { return "slow_network_detected"; }
};

// The time after a change in which the network doesn't count as healthy yet.
static const TimeSpan SettleTime = TimeSpan::FromSeconds(5);

bool NetworkHealthService::IsReachable() const {
    return Device::Network() != Reachability::None;
}

void NetworkHealthService::Init() {
    Service<HarbixNetworkRequestFactory> requests;
    _connections += requests->OnRequestSuccess.Connect([this] { RecordOutcome(true); });
    _connections += requests->OnRequestFailure.Connect([this](auto) {
        // If there is a connection, the failure is an answer of the server.
        if (!_network->HasNetworkConnectivity()) RecordOutcome(false);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>(
        [this](auto& e) { RecordOutcome(e.IsOnline); });
    _connections += DomainEvents::RegisterDomainEventHandler<SlowNetworkStatusChangedEvent>([this](auto& e) {
        LogInfo().WithDimension("is_network_slow", e.IsNetworkSlow).Message("SlowNetworkStatusChangedEvent");
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { NetworkConfigManager::Update(*_network.Get()); });
    _connections += Main::OnUpdate().Connect([this] { UpdateNetworkQuality(); });
    UpdateNetworkQuality();
    OnInitCallback();
}

void NetworkHealthService::Simulate(std::optional<NetworkHealthStatus> status) {
    // Ending the simulation passes no value, which differs from DISCONNECTED, so the device gets a
    // local network then too.
    Device::SetNetwork(
        status == NetworkHealthStatus::DISCONNECTED ? Reachability::None : Reachability::LocalNetwork);
    _simulatedStatus = status;
    UpdateNetworkQuality();
}

void NetworkHealthService::RecordOutcome(bool success) {
    const bool wasSuccess = std::exchange(_hasReachedServer, success);
    // SetOnline raises its event twice, and each successful request reports again. If repeats set
    // _lastChange, the settling time would keep starting over.
    if (wasSuccess == success) return;
    _lastChange = Clock::Instance()->ServerTime();
    UpdateNetworkQuality();
}

void NetworkHealthService::UpdateNetworkQuality() {
    // While the last outcome is a failure, no waiting helps. After a reconnection at 12:00:00 the
    // result is false up to 12:00:05 and true at the next update after it. Before the first change
    // _lastChange is empty, so the service starts as healthy.
    bool isHealthy = _hasReachedServer && (!_lastChange || !IsFresh(*_lastChange, SettleTime));
    using enum NetworkHealthStatus;
    auto status = isHealthy ? CONNECTED_HEALTHY : CONNECTED_UNHEALTHY;
    // A simulated status comes before the device's own state, and a missing network comes before
    // the server's last outcome.
    if (_simulatedStatus) {
        status = *_simulatedStatus;
    } else if (!IsReachable()) {
        status = DISCONNECTED;
    }
    _model->SetIsReachable(IsReachable());
    // Stored before the event is raised, so handlers that ask for Status() get the new value, and
    // the next update doesn't report it again.
    const auto formerStatus = std::exchange(_status, status);
    if (formerStatus == status) return;
    LogInfo().WithDimension("network_health", status).Message("NetworkQualityChanged");
    if (status == CONNECTED_UNHEALTHY) Service<IDataEventService>()->Publish(SlowNetworkDetectedEvent());
    NetworkHealthEvent::Raise(status);
}

// A network on the device isn't enough: after losing the server, the client stays offline until a
// ping has been answered.
bool NetworkHealthHelper::IsServerReachable() {
    Service<NetworkService> network;
    return network->HasNetworkConnectivity() && network->IsOnline();
}

void NetworkHealthHelper::ShowNetworkTimeoutPopup() {
    Service<IPopupsService>()->OpenPopup(Make<Lexaro::NetworkTimeoutPopupContent::Config>());
}

// ---- Settings ----

static constexpr const char* TimeoutKey = "network-timeout-seconds";
static constexpr const char* UnavailableKey = "network-error-503-treat-as-offline";
static constexpr const char* BatchingKey = "network-request-batching-allowed";
static constexpr float DefaultTimeout = 10, MinTimeout = 5;  // seconds
static const Setting<float> TimeoutSetting{TimeoutKey, DefaultTimeout};
static const Setting<bool> Treat503AsOfflineSetting{UnavailableKey, true};
static const Setting<bool> AllowBatchingSetting{BatchingKey, true};

double NetworkConfigManager::SavedTimeoutSeconds() {
    return PlayerPrefsProxy::GetFloat(TimeoutKey, DefaultTimeout);
}
bool NetworkConfigManager::IsError503TreatAsOffline() {
    return PlayerPrefsProxy::GetBool(UnavailableKey, true);
}
bool NetworkConfigManager::IsNetworkRequestBatchingAllowed() {
    return PlayerPrefsProxy::GetBool(BatchingKey, true);
}

void NetworkConfigManager::Update(NetworkService& network) {
    PlayerPrefsProxy::PutBool(UnavailableKey, Treat503AsOfflineSetting());
    PlayerPrefsProxy::PutBool(BatchingKey, AllowBatchingSetting());
    float seconds = TimeoutSetting();
    // A timeout of 3 is logged and saved as 5, so the next start reads the raised value too.
    if (seconds < MinTimeout) {
        Log::Error("Received network timeout too low from ConfigSettingService",
            {{"timeout_received", seconds}, {"timeout_minimum", MinTimeout}});
        seconds = MinTimeout;
    }
    PlayerPrefsProxy::PutFloat(TimeoutKey, seconds);

    network.NetworkTimeoutSeconds = SavedTimeoutSeconds();
    network.Treat503AsOffline = IsError503TreatAsOffline();
    network.AllowNetworkRequestBatching = IsNetworkRequestBatchingAllowed();
}

}
