/*
 * Gathers facts about the installation, the program and the device into maps of named values. They
 * come from NativeInfo, the engine's screen, the system's page counts and /proc/cpuinfo. The three
 * map functions are independent of each other and collect their values anew on each call, but
 * share the helpers for processor and memory, so these values are obtained in the same way in each
 * map.
 */
#include "sdk/analytics/device_report.h"

#include <unistd.h>

#include "base/encoding.h"
#include "base/numbers.h"
#include "engine/display.h"
#include "sdk/core/common_config.h"
#include "sdk/core/device_properties_storage.h"
#include "sdk/core/native_info.h"
#include "sdk/core/package_registry.h"
#include "sdk/core/service_factory.h"

namespace Corvane {

namespace {

// The standard library returns 0 if the number can't be determined, and 0 is then reported.
int ProcessorCount() {
    return int(std::thread::hardware_concurrency());
}

// Returns a value of the first processor from /proc/cpuinfo, or "" if there is none of this name.
std::string ProcessorFact(std::string_view name) {
    // For the line "cpu MHz : 2400.000", the result is "2400.000". The name is compared only with
    // the start of the line, so a name that begins several lines gives the first one that has a
    // value.
    std::ifstream file("/proc/cpuinfo");
    for (std::string line; std::getline(file, line);) {
        size_t colon = line.find(": ");
        if (line.starts_with(name) && colon != line.npos) return line.substr(colon + 2);
    }
    return "";
}
int ProcessorMegahertz() {
    // A missing or unreadable frequency becomes 0 instead of an error.
    return RoundToInt(ParseNumber<double>(ProcessorFact("cpu MHz")).value_or(0));
}

constexpr const char* RendererName = "software";  // the game is drawn without a graphics card

}

int MemoryMegabytes() {
    // The product is formed before the shift, and in 64 bits, because the bytes would overflow an
    // int. The shift by 20 divides by 1048576: 4194304 pages of 4096 bytes give 16384 megabytes.
    return int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
}

// The device id and the platform are each entered under two keys. A change to one of them has to
// consider both.
Value::Map RegistrationProperties() {
    return {
        {"sys.client_generated_id", NativeInfo::GetDeviceID()},
        {"sys.ctx_install", NativeInfo::GetDeviceID()},
        {"sys.android_id", NativeInfo::GetAndroidID()},
        {"sys.mac_address", NativeInfo::GetMacAddress()},
        {"sys.platform", NativeInfo::GetPlatform()},
        {"sys.store", EnumName(NativeInfo::GetQuellonStore())},
        {"sys.build_target", NativeInfo::GetPlatform()},
        {"sys.distribution_channel", NativeInfo::GetStore()},
    };
}

// The manufacturer is escaped for URLs, unlike the model. A build number that isn't a number is
// reported as 0.
Value::Map StandardProperties() {
    Value::Map properties{
        {"sys.sdk_version", CoreVersion},
        {"sys.bundle", NativeInfo::GetPackageName()},
        {"sys.app_version", NativeInfo::GetAppVersion()},
        {"sys.os", NativeInfo::GetOSName()},
        {"sys.os_version", NativeInfo::GetOSVersion()},
        {"sys.tz_offset", NativeInfo::GetTimeZoneOffset()},
        {"sys.model", NativeInfo::GetDeviceModel()},
        {"sys.product_model_code", NativeInfo::GetDeviceProductModelCode()},
        {"sys.manufacturer", UrlEscape(NativeInfo::GetDeviceManufacturer())},
        {"sys.locale", NativeInfo::GetLocale()},
        {"sys.build", EnumName(CommonConfig::GetConfig().BuildType)},
        {"sys.carrier", NativeInfo::GetDeviceCarrier()},
        {"sys.push_enabled", NativeInfo::GetPushNotificationsEnabled()},
        {"sys.processor_count", ProcessorCount()},
        {"sys.is_rooted", int(NativeInfo::IsRooted())},
        {"sys.gpu_name", RendererName},
        {"sys.processor_frequency_mhz", ProcessorMegahertz()},
        {"sys.android_version_code", ParseNumber<int>(NativeInfo::GetAppBuildNumber()).value_or(0)},
        {"sys.system_memory", MemoryMegabytes()},
        {"sys.graphics_memory", 0},
    };
    // The storage is read on each call, so a property that a package adds later appears in the
    // next result.
    for (auto& [key, value] : SdkService<DevicePropertiesStorage>()->GetAll()) properties.Set(key, value);
    return properties;
}

Value::Map DeviceProperties() {
    // Size and mode are those at the time of the call, so two reports of one run can differ.
    auto screen = Engine::Screen::Size();
    // Queried once for two entries, so that the flag and the mode's name can't contradict each
    // other.
    const bool isFullScreen = Engine::Display::IsFullScreen();
    return {
        {"gpu_name", RendererName},
        {"cpu_name", ProcessorFact("model name")},
        {"device_unique_id", NativeInfo::GetDeviceID()},
        {"system_memory", MemoryMegabytes()},
        {"gpu_memory", 0},
        {"model", NativeInfo::GetDeviceModel()},
        {"device_type", "Desktop"},
        {"processor_count", ProcessorCount()},
        {"processor_frequency_mhz", ProcessorMegahertz()},
        {"graphics_device_vendor", RendererName},
        {"graphics_device_vendor_id", 0},
        {"graphics_device_id", 0},
        {"graphics_device_type", RendererName},
        {"graphics_shader_level", 0},
        {"supports_compute_shaders", false},
        {"screen_width", int(screen.x)},
        {"screen_height", int(screen.y)},
        {"screen_dpi", Engine::Screen::Dpi()},
        {"screen_fullscreen", isFullScreen},
        {"screen_fullscreen_mode", isFullScreen ? "FullScreen" : "Windowed"},
    };
}

}
