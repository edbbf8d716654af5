// Facts about the device and this program, which the SDK's packages report. They have to be escaped with
// UrlEscape to be part of an address. The services that receive them treat this program as one for Android.
#pragma once
#include "base/enum_names.h"

namespace Corvane {
using namespace Base;

enum class Store : int32_t { Apple = 0, Google = 1, Amazon = 2, Samsung = 3, Huawei = 4, Flexion = 5 };
ENUM_NAMES(Store, Apple, Google, Amazon, Samsung, Huawei, Flexion)

class NativeInfo {
public:
    enum class IDFAPermissionStatus : int32_t {
        NotDetermined = 0,
        Restricted = 1,
        Denied = 2,
        Authorized = 3,
        Invalid = 4
    };

    // The program.
    static Text GetAppVersion();
    static Text GetAppBuildNumber() { return "1"; }
    static Text GetPackageName();
    static Text GetPlatform() { return "android"; }
    static Text GetStore() { return "google"; }
    static ::Corvane::Store GetQuellonStore() { return ::Corvane::Store::Google; }

    // The device.
    static Text GetDeviceModel(bool asName = false);  // asName: in lower case, with _ for blanks and commas
    static Text GetDeviceProductModelCode() { return GetDeviceModel(); }
    static Text GetDeviceManufacturer();
    static Text GetDeviceBrand();
    static Text GetOSName() { return "android"; }
    static Text GetOSVersion();
    static Text GetOSVersionShort();  // only the number: "12"
    static float GetBatteryLevel();
    static Text GetNetworkType();  // "wifi", "none"

    // The player's settings.
    static Text GetLocale();  // "en_US"
    static Text GetSystemLanguage();
    static int GetTimeZoneOffset();  // minutes ahead of UTC
    static bool GetPushNotificationsEnabled();
    static void SetPushNotificationsEnabled(bool enabled);

    // A phone has several identifiers. Here one takes the place of all, which is created for each
    // profile. There is no identifier for adverts.
    static Text GetDeviceID();
    static Text GetAndroidID() { return GetDeviceID(); }
    static Text GetIdForVendor() { return GetDeviceID(); }
    static Text GetAdId() { return ""; }
    static bool IsAdTrackingEnabled() { return false; }
    static IDFAPermissionStatus IDFAStatus() { return IDFAPermissionStatus::Invalid; }

    // What a desktop doesn't have or doesn't tell.
    static Text GetDeviceCarrier() { return "unknown"; }
    static Text GetMacAddress() { return "UNAVAILABLE"; }
    static bool IsRooted() { return false; }
    static bool IsEmulator() { return false; }
};

}
