#include "sdk/core/native_info.h"

#include "base/date_time.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Corvane {

using Engine::Device;

Text NativeInfo::GetAppVersion() {
    return Device::AppVersion;
}
Text NativeInfo::GetPackageName() {
    return Device::AppIdentifier;
}

Text NativeInfo::GetDeviceModel(bool asName) {
    static const Text model = Device::Model();
    return asName ? Text(Replace(Replace(ToLower(model), " ", "_"), ",", "_")) : model;
}

Text NativeInfo::GetDeviceManufacturer() {
    static const Text vendor = [] {
        std::ifstream file("/sys/devices/virtual/dmi/id/sys_vendor");
        std::string line;
        std::getline(file, line);
        return Text(line).OrIfEmpty("unknown");
    }();
    return vendor;
}
Text NativeInfo::GetDeviceBrand() {
    return ToLower(GetDeviceManufacturer());
}

Text NativeInfo::GetOSVersion() {
    return Replace(ToLower(Device::OperatingSystem()), " ", "");
}
Text NativeInfo::GetOSVersionShort() {
    auto system = Device::OperatingSystem();
    auto view = system.View();
    size_t start = view.find_first_of("0123456789");
    if (start == view.npos) return system;
    return view.substr(start, std::min(view.find_first_not_of("0123456789.", start), view.size()) - start);
}

float NativeInfo::GetBatteryLevel() {
    return Device::Battery();
}
Text NativeInfo::GetNetworkType() {
    return Device::Network() == Engine::Reachability::None ? "none" : "wifi";
}

Text NativeInfo::GetLocale() {
    auto region = Device::Region();
    return region.Empty() ? Device::Language() : Device::Language() + "_" + region;
}
Text NativeInfo::GetSystemLanguage() {
    return Device::Language();
}
int NativeInfo::GetTimeZoneOffset() {
    auto now = DateTime::UtcNow();
    return int((now.ToLocalTime() - now).TotalMinutes());
}

Text NativeInfo::GetDeviceID() {
    return Device::UniqueId();
}

static constexpr const char* PushEnabled = "PushEnabled";
bool NativeInfo::GetPushNotificationsEnabled() {
    return Harbix::PlayerPrefsProxy::GetBool(PushEnabled, true);
}
void NativeInfo::SetPushNotificationsEnabled(bool enabled) {
    Harbix::PlayerPrefsProxy::PutBool(PushEnabled, enabled);
}

}
