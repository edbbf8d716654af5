/*
 * Passes events from the game and the SDK to a recorder, which shares one store of batches with
 * the client that sends them to the collector. Update() flushes the recorder at intervals, and
 * pausing, quitting and a few urgent events flush it as well; SendPendingEvents() sends once its
 * flush is done. The store is open only while the player grants data sharing, and both connecting
 * and sending stop at a closed store. Start() reports the run and makes the first attempt to
 * connect. The functions of AnalyticsEventApi at the end drop their event while there is no
 * Analytics.
 */
#include "sdk/analytics/analytics.h"

#include "engine/device.h"
#include "engine/preferences.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/analytics/analytics_settings.h"
#include "sdk/analytics/device_report.h"
#include "sdk/analytics/performance.h"
#include "sdk/core/common_config.h"
#include "sdk/core/feature_flag.h"
#include "sdk/core/native_info.h"
#include "sdk/core/package_registry.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "sdk/core/shared_fact.h"
#include "sdk/predicates/event_predicates.h"

namespace Corvane {

using Sdk = CorvaneServiceFactory;

// Adds how the player came to the game, if the program was started with this argument.
static void AddLandingId(Value::Map& event) {
    if (Text landing = Engine::System::Argument("tracking_payload"); !landing.Empty()) {
        event.Add("user_landing_id", landing);
    }
}

void Analytics::Init() {
    ServiceBehaviourRegister::Add(Sdk::GetService<Analytics>());
    ServiceBehaviourRegister::Add(Make<PerformanceReports>());
    // The service is fetched only so that it exists; the result isn't needed here.
    if (CommonConfig::GetConfig().EventPipelineEnabled) Sdk::GetService<EventPredicates>();
}

// The recorder and the client both take the store in their initialisers, so _store must stay
// declared before them in the class: members are initialised in the order of their declaration.
Analytics::Analytics()
    : _store(Make<BatchStore>(GetMountPointForLocalPersistentStorage("zintera-analytics"),
          size_t(AnalyticsSettings::MaxStoredBatches.Get()))),
      _recorder(_store, Sdk::GetService<BackgroundWork>(), NativeInfo::GetDeviceID(),
          int(CommonConfig::GetConfig().BuildType),
          [self = Weak(this)] {
              // The recorder holds only a weak reference, so a call that comes after the end of
              // this object does nothing.
              if (self) self->SendBatches();
          }),
      _client(_store, RegistrationProperties()) {
    SdkService<PlayerConsents> consents;
    // The signal below reports only later changes, so the consent that is already known has to be
    // applied here.
    _store->SetOpen(consents->IsGranted(ConsentKind::DataSharing));
    _connections += consents->OnStatusChanged.Connect([this](ConsentKind kind, bool granted) {
        if (kind == ConsentKind::DataSharing) OnSharingChanged(granted);
    });
    _connections += consents->OnChosen.Connect([this](ConsentKind kind, bool granted) {
        Track(EventType::Game, "core.player_consent",
            {{"consent", PlayerConsents::NameOf(kind)}, {"status", granted ? "granted" : "revoked"}});
        // An answer about data sharing doesn't wait for the timer in Update(). SendBatches() looks
        // at the store after the flush, so nothing is sent if it is closed by then.
        if (kind == ConsentKind::DataSharing) SendPendingEvents();
    });
    SdkService<UserIdProvider> user;
    _recorder.SetTenant(user->Get());
    _connections += user->Changed.Connect([this](const Text& userId) {
        // Comes first, so that the events tracked below are recorded for the new player and not
        // for the previous one.
        _recorder.SetTenant(userId);
        ReportInstallation();
        Track(EventType::DeviceProperty, "sys.user_id", {{"sys.user_id", userId}});
    });
}

void Analytics::Track(EventType type, const Text& name, Value::Map parameters, EventPriority priority) {
    // Must stay before the call of the recorder, which moves the parameters away. Events of other
    // types, such as device properties, don't reach the listeners.
    if (type == EventType::Game) OnEvent.RaiseGuarded("Analytics", name, parameters);
    _recorder.AddEvent(type, name, priority, std::move(parameters));
}

static constexpr const char* InstallTrackedKey = "Corvane.Analytics.InstallTracked";

// Reports the start, and connects to the collector. Until the collector knows this run, the token of an
// earlier run is used.
void Analytics::Start() {
    auto& preferences = Engine::Preferences::Shared();
    // A value of 0 means that MarkInstallation() has never stored its 1 on this device.
    _isInstallationNew = preferences.GetInt(InstallTrackedKey) == 0;
    // A player may have signed in before Start(). At that time _isInstallationNew was still false,
    // so the handler of the sign-in reported nothing, and this call makes up for it.
    ReportInstallation();
    if (FeatureFlag::ShouldEnableFeature(
            preferences, "Analytics.Watchdog", AnalyticsSettings::WatchdogPercent.Get())) {
        _recorder.SetStuckHandler([this] { ReportStuckFlush(); });
    }
    Track(EventType::DeviceProperty, "sys.standard_properties", StandardProperties());
    Track(EventType::Game, "sys.device_properties", DeviceProperties());
    Track(EventType::Game, "sys.sdk_packages",
        {{"engine", "engine"}, {"engine_version", NativeInfo::GetAppVersion()},
            {"bundle_id", NativeInfo::GetPackageName()},
            {"sdk_packages_versions", PackageRegistry::GetPackages()}});

    // Both signals are connected before the first attempt below, so if the host or the network
    // changes later, another attempt follows.
    _connections += SdkService<ServiceHost>()->Changed.Connect([this] { ConnectToCollector(); });
    _connections +=
        Engine::Device::NetworkChanged().Connect([this](Engine::Reachability) { ConnectToCollector(); });
    ConnectToCollector();
}

// Does nothing until a player has signed in, because the event names the player. Each sign-in calls this
// again.
void Analytics::ReportInstallation() {
    const Text user = SdkService<UserIdProvider>()->Get();
    if (!_isInstallationNew || user.Empty()) return;
    // Cleared before anything is tracked, so that another sign-in during this run doesn't report
    // the installation twice.
    _isInstallationNew = false;
    Value::Map install{{"app_version", NativeInfo::GetAppVersion()}, {"user_id", user}};
    AddLandingId(install);
    Track(EventType::Game, "sys.install", std::move(install));
    _isInstallationUnmarked = true;
    // The mark waits for the flush. If it were saved earlier, a crash in between could lose the
    // event for good, whereas this order risks only a second report.
    _recorder.Flush([self = Weak(this)] {
        if (self) self->MarkInstallation();
    });
}

void Analytics::MarkInstallation() {
    _isInstallationUnmarked = false;
    Engine::Preferences::Shared().Set(InstallTrackedKey, 1);
    Engine::Preferences::SaveShared();
}

void Analytics::ConnectToCollector() {
    if (!_store->IsOpen()) return;
    // Tracked before the host is checked, so that a change of the network is recorded even while
    // the collector can't be reached.
    Track(EventType::DeviceProperty, "sys.network_state",
        {{"sys.network_state", NativeInfo::GetNetworkType()}});
    if (!SdkService<ServiceHost>()->IsReachable()) return;
    _client.Register();
    SendBatches();
}

void Analytics::SendBatches() {
    if (_store->IsOpen()) _client.Send();
}

void Analytics::SendPendingEvents() {
    _recorder.Flush([self = Weak(this)] {
        if (self) self->SendBatches();
    });
}

void Analytics::Update() {
    // The minimum of 1 second keeps a configured 0 from causing a flush in every frame. With the
    // default of 120, a flush at 300 s is followed by one in the first frame at or after 420 s.
    if (Frame::RealNow() - _lastFlush < std::max(1, AnalyticsSettings::FlushTime.Get())) return;
    _lastFlush = Frame::RealNow();
    SendPendingEvents();
}

void Analytics::OnApplicationPause(bool paused) {
    if (paused) {
        // In the background the program may be ended without further notice, so recorded events
        // are flushed now. Coming back sends what the store holds.
        _recorder.Flush();
    } else {
        SendBatches();
    }
}

void Analytics::OnApplicationQuit() {
    _recorder.Flush();
    // The program may end before the flush in ReportInstallation() has called MarkInstallation().
    if (_isInstallationUnmarked) MarkInstallation();
}

// If the player refuses, not even the refusal is reported here. Only PlayerConsents sends it to the server.
void Analytics::OnSharingChanged(bool granted) {
    // If the player has changed, PlayerConsents learns of it before this object does.
    _recorder.SetTenant(SdkService<UserIdProvider>()->Get());
    if (!granted) _recorder.Flush();  // the store drops these events when it is closed
    // The order matters both ways: a refusal flushes before the store closes, and a consent opens
    // the store before ConnectToCollector(), which returns at once if it is closed.
    _store->SetOpen(granted);
    if (granted) return ConnectToCollector();
    _client.Stop();
}

// Goes to the error reporter, because an analytics event would have to wait for the very flush
// that is stuck.
void Analytics::ReportStuckFlush() {
    const auto progress = _recorder.GetState();
    Kindrel::Service<IErrorReporterApi>()->ReportException(
        InvalidOperation("[ZINTERA-ANALYTICS] Flush seems to be stuck."),
        Concat("[ZINTERA-ANALYTICS] Flush ", progress.FlushCount),
        {{"sessionId", progress.Session}, {"numFlushExecuted", progress.FlushCount},
            {"batchesPending", int(_store->Count())}, {"numBatchesSend", _client.SentBatchCount()},
            {"pendingEvents", progress.PendingEventCount}});
}

// ---- What the game reports ----

static void TrackGame(const char* name, Value::Map parameters) {
    // A report that comes before Init() or after the shutdown must not create the service, so this
    // only looks for an existing one.
    if (auto analytics = Sdk::GetServiceIfExists<Analytics>()) {
        analytics->Track(EventType::Game, name, std::move(parameters));
    }
}

// Leaves the key out of the event altogether, instead of sending it with a null.
static void AddIfNotNull(Value::Map& map, const Text& key, const Value& value) {
    if (!value.None()) map.Add(key, value);
}

void AnalyticsEventApi::TrackCustomEvent(
    const Text& name, const Value::Map& parameters, EventPriority priority) {
    if (auto analytics = Sdk::GetServiceIfExists<Analytics>()) {
        analytics->Track(EventType::Game, name, parameters, priority);
    }
}

void AnalyticsEventApi::TrackUI(const Harbix::UIAnalyticsModel& event) {
    Value::Map ui{{"screen_id", event.ScreenId}, {"screen_name", event.ScreenName},
        {"screen_type", event.ScreenType}, {"screen_category", event.ScreenCategory},
        {"screen_subcategory", event.ScreenSubcategory}};
    AddIfNotNull(ui, "previous_screen_id", event.PreviousScreenId);
    AddIfNotNull(ui, "previous_screen_name", event.PreviousScreenName);
    AddIfNotNull(ui, "previous_screen_category", event.PreviousScreenCategory);
    // The first event gets 1. The number rises even if TrackGame() then finds no Analytics, so the
    // collector may see gaps.
    ui.Add("index", ++_uiIndex);
    ui.Add("interaction_type", event.InteractionType);
    ui.Add("interaction_object", event.InteractionObject);
    AddIfNotNull(ui, "interaction_object_category", event.InteractionObjectCategory);
    AddIfNotNull(ui, "screen_content", event.ScreenContent);
    AddIfNotNull(ui, "flow_name", event.FlowName);
    AddIfNotNull(ui, "flow_order", event.FlowOrder);
    AddIfNotNull(ui, "screen_section", event.ScreenSection);
    // TryAdd() keeps what is already there, so a parameter called "index" can't replace the number
    // above. One named after a field that was left out, such as "flow_name", does get in.
    for (auto& [key, value] : event.Parameters) ui.TryAdd(key, value);
    TrackGame("sys.ui", std::move(ui));
}

void AnalyticsEventApi::TrackPayment(const Value::Map& payment) {
    TrackGame("sys.payment", payment);
}
void AnalyticsEventApi::TrackLevelUp(const Text& level) {
    TrackGame("sys.level_up", {{"level", level}});
}
void AnalyticsEventApi::TrackFirstTimeExperienceFlow(const Value::Map& step) {
    TrackGame("sys.fte_flow", step);
}

void AnalyticsEventApi::TrackAppOpen(const Text& deepLinkId) {
    // The exchange returns the old value, so the first call reports false and later ones report
    // true.
    Value::Map open{{"is_warm_start", std::exchange(_isWarmStart, true)}};
    AddIfNotNull(open, "deeplink_id", deepLinkId);
    open.Add("app_version", NativeInfo::GetAppVersion());
    open.Add("user_id", SdkService<UserIdProvider>()->Get());
    AddLandingId(open);
    TrackGame("sys.app_open", std::move(open));
}

void AnalyticsEventApi::TrackDeviceProperty(const Text& name, const Value& value) {
    if (auto analytics = Sdk::GetServiceIfExists<Analytics>()) {
        // The name serves twice: a property "volume" with the value 3 becomes the event "volume"
        // with the parameters {"volume": 3}.
        analytics->Track(EventType::DeviceProperty, name, {{name, value}});
    }
}

}
