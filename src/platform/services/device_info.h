// Describes this installation to the server. Every request contains this description.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/enums/content.h"
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {

struct TargetDto;

// The constructor reads what it can from the system. The rest is set while the client starts.
class DeviceInfo {
public:
    DeviceInfo();

    // The server treats this program as an Android client.
    ::Kindrel::Platform Platform = ::Kindrel::Platform::Android;
    ::Kindrel::PlatformStore PlatformStore = ::Kindrel::PlatformStore::GoogleCheckout;
    // If set, downloadable content is requested for this store instead of PlatformStore.
    std::optional<::Kindrel::PlatformStore> PlatformStoreOverrideForDownloadableContent;
    ::Kindrel::BuildType BuildType = ::Kindrel::BuildType::Production;
    int Game = 19;
    Text Version, Bundle, OS, Device, Locale, AndroidId, AdId;
    Text AppDataId;     // this installation's id, by which the server finds a player who never signed in
    Text QuellonToken;  // this installation's id in analytics
    // These select another version of the server's configuration, for tests.
    Text AutoConfigBranch, AutoConfigHash;
    std::optional<int64_t> AutoConfigRefreshTime;
    int UtcOffsetInMinutes;

    ::Kindrel::ClientVersion ClientVersion() const { return ::Kindrel::ClientVersion(Version); }
    ::Kindrel::FormFactor FormFactor() const;  // depends on the width of the screen
    FidelityType Fidelity() const;             // depends on the density of the screen

    std::string ToQueryString() const;
};

// Whether one of the targets matches this device. An empty list matches every device. A target's
// MaximumClientVersion is the first version that doesn't match.
bool AppliesToThisDevice(const std::vector<Ref<TargetDto>>& targets, const DeviceInfo& device);

}
