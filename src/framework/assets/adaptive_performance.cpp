/*
 * Counts the ticks of the clock's SecondTicker and on every tenth one compares the kernel's
 * MemAvailable figure with the minimum. Below it, TriggerMemoryWarning publishes LowMemoryEvent
 * and, if the settings allow, unloads assets. Other code can call that method directly, and the
 * same interval applies.
 */
#include "framework/assets/adaptive_performance.h"

#include <malloc.h>

#include <fstream>

#include "engine/asset.h"
#include "framework/assets/api/records/settings.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Harbix {

static constexpr int SecondsBetweenChecks = 10;
static constexpr int MinMegabytes = 200;  // less than a match needs

// Returns how much memory programs can still get without the machine having to swap.
static int AvailableMegabytes() {
    std::ifstream facts("/proc/meminfo");
    for (std::string name, unit; facts >> name;) {
        int64_t kilobytes = 0;
        facts >> kilobytes;
        // Shifting by 10 divides by 1024 and rounds down: 204800 kB gives 200, which raises no
        // warning, while 204799 kB gives 199 and does.
        if (name == "MemAvailable:") return int(kilobytes >> 10);
        std::getline(facts, unit);
    }
    // Without the file or the entry, memory counts as plentiful, so no warning comes.
    return std::numeric_limits<int>::max();
}

void AdaptivePerformanceService::Init() {
    _connections += Clock::Instance()->SecondTicker.Connect([this] {
        ++_seconds;
        if (_seconds % SecondsBetweenChecks == 0 && AvailableMegabytes() < MinMegabytes) {
            TriggerMemoryWarning();
        }
    });
    OnInitCallback();
}

void AdaptivePerformanceService::TriggerMemoryWarning() {
    const auto now = Clock::Instance()->DeviceTime();
    if (_lastWarning &&
        now - *_lastWarning <= TimeSpan::FromSeconds(Settings::TimeBetweenMemoryWarningsConfig())) {
        return;
    }
    _lastWarning = now;
    LogInfo().Message("Low memory warning received!");
    Service<IDataEventService>()->Publish(LowMemoryEvent());
    if (Settings::DisableResourcesUnloadUnusedAssetsForLowMemoryEvent()) return;
    Assets::UnloadUnused();
    // Must follow the unloading, because it hands freed heap pages back to the system.
    malloc_trim(0);
}

}
