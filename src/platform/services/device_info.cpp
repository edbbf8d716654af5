/*
 * Collects what the system reports about the device, turns it into query parameters for the
 * server, and checks whether a target from the server matches. The constructor reads the system
 * values once, while screen, network and push setting are asked for again at each call. Two query
 * strings from the same object can therefore differ although no field was set in between.
 */
#include "platform/services/device_info.h"

#include "base/encoding.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "engine/display.h"
#include "platform/foundation/api/records/session.h"
#include "sdk/core/native_info.h"

namespace Kindrel {

using Corvane::NativeInfo;

DeviceInfo::DeviceInfo()
    : Version(NativeInfo::GetAppVersion()),
      Bundle(NativeInfo::GetPackageName()),
      OS(NativeInfo::GetOSVersionShort()),
      Device(NativeInfo::GetDeviceModel()),
      Locale(NativeInfo::GetLocale()),
      AndroidId(NativeInfo::GetAndroidID()),
      AdId(NativeInfo::GetAdId()),
      QuellonToken(NativeInfo::GetDeviceID()),
      UtcOffsetInMinutes(NativeInfo::GetTimeZoneOffset()) {}

// Each limit belongs to the larger class: a width of 899 is a Smartphone, 900 a Phablet and 1024 a
// Tablet.
FormFactor DeviceInfo::FormFactor() const {
    const float width = Engine::Screen::Size().x;
    if (width < 900) return FormFactor::Smartphone;
    if (width < 1024) return FormFactor::Phablet;
    return FormFactor::Tablet;
}

FidelityType DeviceInfo::Fidelity() const {
    return Engine::Screen::Dpi() < 250 ? FidelityType::Low : FidelityType::High;
}

static const char* NetworkName() {
    switch (Engine::Device::Network()) {
        case Engine::Reachability::LocalNetwork: return "Wifi";
        case Engine::Reachability::Carrier: return "WWAN";
        default: return "Offline";
    }
}

std::string DeviceInfo::ToQueryString() const {
    std::string branchQuery;
    // The three parameters build on each other: without a branch none is sent, and the hash needs
    // a refresh time as well.
    if (!AutoConfigBranch.Empty()) {
        branchQuery = "&c_ac_branch=" + UrlEscape(AutoConfigBranch);
        if (AutoConfigRefreshTime) branchQuery += Concat("&c_ac_refresh_time=", *AutoConfigRefreshTime);
        if (AutoConfigRefreshTime && !AutoConfigHash.Empty()) {
            branchQuery += "&c_ac_hash=" + UrlEscape(AutoConfigHash);
        }
    }
    // Free text is escaped, since a "&" in it would otherwise begin a new parameter. Enum names
    // and numbers go in as they are.
    return Concat("c_platform=", ToLower(EnumName(Platform)), "&c_version=", UrlEscape(Version),
        "&c_bundle=", UrlEscape(Bundle), "&c_os=", UrlEscape(OS), "&c_device=", UrlEscape(Device),
        "&c_locale=", UrlEscape(Locale), "&c_push_enabled=", NativeInfo::GetPushNotificationsEnabled(),
        "&c_quellon_token=", UrlEscape(QuellonToken), "&Game=", Game, "&c_utc_offset=", UtcOffsetInMinutes,
        "&c_app_data_id=", UrlEscape(AppDataId), "&c_form_factor=", EnumName(FormFactor()),
        "&c_fidelity=", EnumName(Fidelity()), "&c_network=", NetworkName(), "&c_build=", int(BuildType),
        "&c_store=", int(PlatformStore), "&c_google_ad_id=", UrlEscape(AdId),
        "&c_android_id=", UrlEscape(AndroidId), branchQuery);
}

bool AppliesToThisDevice(const std::vector<Ref<TargetDto>>& targets, const DeviceInfo& device) {
    const auto version = device.ClientVersion();
    // A single target must meet all four conditions by itself. Two targets that each meet half of
    // them don't count.
    return targets.empty() || std::ranges::any_of(targets, [&](auto& target) {
        // A missing limit leaves that side open. With the limits 5.2.7 and 5.3.0, version 5.2.7
        // matches and 5.3.0 doesn't.
        const bool matchesVersion =
            (!target->MinimumClientVersion || *target->MinimumClientVersion <= version) &&
            (!target->MaximumClientVersion || *target->MaximumClientVersion > version);
        const bool matchesBundle =
            target->Bundle.Empty() || target->Bundle == "Unknown" || target->Bundle == device.Bundle;
        const bool matchesPlatform = target->Platform == Platform::Unknown ||
            target->Platform == Platform::All || target->Platform == device.Platform;
        const bool matchesStore =
            target->Store == PlatformStore::Unknown || target->Store == device.PlatformStore;
        return matchesVersion && matchesBundle && matchesPlatform && matchesStore;
    });
}

}
