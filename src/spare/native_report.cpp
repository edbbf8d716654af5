/*
 * Gathers what NativeInfo knows in two forms: a map that is filled once and then shared, and a
 * text of "name=value" lines that is built anew on each call and can go to the log. The caller
 * chooses the escaping for the map, while in the text it is fixed for each line.
 */
#include "spare/native_report.h"

#include "base/encoding.h"
#include "base/strings.h"
#include "sdk/core/logger.h"
#include "sdk/core/native_info.h"

namespace Corvane {

using Info = NativeInfo;

static Text TrueOrFalse(bool value) {
    return value ? "True" : "False";
}

// The map is a function-local static, so its lambda runs once even if several threads make the
// first call together. Callers get a reference to that one map, not a copy.
const OrderedMap<Text, Text>& NativeReport::GetInfoDictionary(bool escapeUrl) {
    static const auto facts = [&] {
        // Only the values passed through this depend on escapeUrl. Others, such as package_name
        // and tz_offset, are stored as they come.
        auto escape = [&](const Text& fact) { return escapeUrl ? Text(UrlEscape(fact.View())) : fact; };
        return OrderedMap<Text, Text>{
            {"app_version", Info::GetAppVersion()},
            {"device_brand", escape(Info::GetDeviceBrand())},
            {"device_model", escape(Info::GetDeviceModel(true))},
            {"device_manufacturer", escape(Info::GetDeviceManufacturer())},
            {"native_device_model", escape(Info::GetDeviceModel())},
            {"is_rooted", TrueOrFalse(Info::IsRooted())},
            {"language", escape(Info::GetSystemLanguage())},
            {"tz_offset", Concat(Info::GetTimeZoneOffset())},
            {"mac_address", Info::GetMacAddress()},
            {"os", escape(Info::GetOSName())},
            {"os_version", escape(Info::GetOSVersion())},
            {"package_name", Info::GetPackageName()},
            {"platform", Info::GetPlatform()},
            {"device_carrier", escape(Info::GetDeviceCarrier())},
            {"store", Info::GetStore()},
            {"ifv", escape(Info::GetIdForVendor())},
            {"device_id", escape(Info::GetDeviceID())},
        };
    }();
    return facts;
}

std::string NativeReport::GetNativeInfoString() {
    const std::pair<const char*, Text> lines[] = {
        {"App Version=", Info::GetAppVersion()},
        {"Device Model=", UrlEscape(Info::GetDeviceModel(true).View())},
        {"System Language=", Info::GetSystemLanguage()},
        {"OS Name=", Info::GetOSName()},
        {"OS Version=", UrlEscape(Info::GetOSVersion().View())},
        {"OS Version Shortened=", UrlEscape(Info::GetOSVersionShort().View())},
        {"Package Name=", Info::GetPackageName()},
        {"Platform=", Info::GetPlatform()},
        {"Store=", Info::GetStore()},
        {"Device UID=", UrlEscape(Info::GetAndroidID().View())},
        {"Push Notifications=", TrueOrFalse(Info::GetPushNotificationsEnabled())},
        {"TZ Offset=", Concat(Info::GetTimeZoneOffset())},
    };
    std::string text;
    // The text is empty only before the first line, so line breaks stand between the lines and
    // none follows the last.
    for (auto& [name, value] : lines) text += Concat(text.empty() ? "" : "\n", name, value);
    return text;
}

void NativeReport::LogNativeInfo() {
    QDLogger::Log(GetNativeInfoString());
}

}
