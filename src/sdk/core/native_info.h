// What the SDK's packages report about the device and this program. Whoever puts a fact into an address escapes it there
// (UrlEscape). To the services that listen this is a client for Android.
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
    static Text GetDeviceModel(bool asName = false);  // asName: in lower case, without blanks and commas
    static Text GetDeviceProductModelCode() { return GetDeviceModel(); }
    static Text GetDeviceManufacturer();
    static Text GetDeviceBrand();
    static Text GetOSName() { return "android"; }
    static Text GetOSVersion();
    static Text GetOSVersionShort();  // its digits alone: "12"
    static float GetBatteryLevel();
    static Text GetNetworkType();  // "wifi", "none"

    // The person's settings.
    static Text GetLocale();  // "en_US"
    static Text GetSystemLanguage();
    static int GetTimeZoneOffset();  // minutes ahead of UTC
    static bool GetPushNotificationsEnabled();
    static void SetPushNotificationsEnabled(bool enabled);

    // One identifier, made for this profile, stands for all that a phone has; there is none for adverts.
    static Text GetDeviceID();
    static Text GetAndroidID() { return GetDeviceID(); }
    static Text GetIdForVendor() { return GetDeviceID(); }
    static Text GetAdId() { return ""; }
    static bool IsAdTrackingEnabled() { return false; }
    static IDFAPermissionStatus IDFAStatus() { return IDFAPermissionStatus::Invalid; }

    // What a desktop does not have or tell.
    static Text GetDeviceCarrier() { return "unknown"; }
    static Text GetMacAddress() { return "UNAVAILABLE"; }
    static bool IsRooted() { return false; }
    static bool IsEmulator() { return false; }
};

}
