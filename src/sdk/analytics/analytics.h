// Sends events about what happens in the program to the collector. If the player refuses this, nothing is
// recorded, stored or sent, and events that haven't been sent yet are deleted.
//
// The game reports through AnalyticsEventApi (below). Packages of the SDK use Analytics itself.
#pragma once
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/collector_client.h"
#include "sdk/analytics/event_recorder.h"
#include "sdk/core/consent.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class Analytics : public IServiceBehaviour, public Tracked {
public:
    static void Init();  // starts the package, and creates the only instance

    Analytics();
    void Track(EventType type, const Text& name, Value::Map parameters,
        EventPriority priority = EventPriority::High);
    Signal<const Text&, const Value::Map&> OnEvent;  // raised before an event of the game is recorded

    int Priority() const override { return 20000; }
    void Start() override;
    void Update() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

private:
    void ConnectToCollector();
    void SendBatches();
    void SendPendingEvents();  // sends everything that has been recorded
    void OnSharingChanged(bool granted);
    void ReportStuckFlush();
    void ReportInstallation();
    void MarkInstallation();

    Ref<BatchStore> _store;
    EventRecorder _recorder;
    CollectorClient _client;
    double _lastFlush = 0;  // as Frame::RealNow()
    bool _isInstallationNew = false;  // whether the installation is still to be reported
    // Whether the installation has been reported, but the preferences don't say so yet. If the program
    // crashes before that, the next start reports the installation again.
    bool _isInstallationUnmarked = false;
    Connections _connections;
};

class AnalyticsEventApi : public Harbix::IAnalyticsEventApi {
public:
    void TrackCustomEvent(const Text& name, const Value::Map& parameters, EventPriority priority) override;
    void TrackUI(const Harbix::UIAnalyticsModel& event) override;
    void TrackPayment(const Value::Map& payment) override;
    void TrackLevelUp(const Text& level) override;
    void TrackAppOpen(const Text& deepLinkId) override;
    void TrackFirstTimeExperienceFlow(const Value::Map& step) override;
    void TrackDeviceProperty(const Text& name, const Value& value) override;

private:
    int _uiIndex = 0;
    bool _isWarmStart = false;
};

}
