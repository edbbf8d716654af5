// This installation, as every request describes it to the server.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/enums/content.h"
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {

struct TargetDto;

// Registered by itself. What is not known yet is asked of the machine; the start-up sets the rest.
class DeviceInfo {
public:
    DeviceInfo();

    // To the server this is a client for Android.
    ::Kindrel::Platform Platform = ::Kindrel::Platform::Android;
    ::Kindrel::PlatformStore PlatformStore = ::Kindrel::PlatformStore::GoogleCheckout;
    // whose content is asked for, if not that one's
    std::optional<::Kindrel::PlatformStore> PlatformStoreOverrideForDownloadableContent;
    ::Kindrel::BuildType BuildType = ::Kindrel::BuildType::Production;
    int Game = 19;
    Text Version, Bundle, OS, Device, Locale, AndroidId, AdId;
    Text AppDataId;     // of this installation: by it the server finds a player who never signed in
    Text QuellonToken;  // the analytics' name for it
    // of the server's configuration, when another than the usual is tried
    Text AutoConfigBranch, AutoConfigHash;
    std::optional<int64_t> AutoConfigRefreshTime;
    int UtcOffsetInMinutes;

    ::Kindrel::ClientVersion ClientVersion() const { return ::Kindrel::ClientVersion(Version); }
    ::Kindrel::FormFactor FormFactor() const;  // by the width of the screen
    FidelityType Fidelity() const;             // by its density

    std::string ToQueryString() const;
};

// Whether something that is meant for some devices only is meant for this one. The maximum version is the first that is too new.
bool AppliesToThisDevice(const std::vector<Ref<TargetDto>>& targets, const DeviceInfo& device);

}
