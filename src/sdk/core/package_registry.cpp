#include "sdk/core/package_registry.h"

#include "sdk/core/logger.h"

namespace Corvane {

static std::vector<VodivivOruPackage>& Packages() {
    static std::vector<VodivivOruPackage> packages;
    return packages;
}

void PackageRegistry::RegisterPackage(const VodivivOruPackage& package) {
    auto& packages = Packages();
    auto place = std::ranges::lower_bound(packages, package.Priority, {}, &VodivivOruPackage::Priority);
    for (auto other = place; other != packages.end() && other->Priority == package.Priority; ++other) {
        if (std::string_view(other->ShortName) == package.ShortName) return;
    }
    packages.insert(place, package);
}

void PackageRegistry::RegisterSilentPackages() {
    // Priority, short name and version.
    for (auto& package : std::initializer_list<VodivivOruPackage>{
             {2, "errorreporter", "1.0.1"},
             {10, "ruleengine", "2.2.1"},
             {70, "notification", "2.2.2"},
             {80, "attribution", "2.2.1"},
             {85, "swizzler", "1.0.2"},
             {90, "frequencycapping", "1.2.0"},
             {110, "facebook", "16.0.2-1.0.0"},
             {110, "attributionadjust", "4.32.1-2.2.0"},
             {120, "firebaseanalytics", "9.0.0-3.0.2"},
             {140, "datadog", "0.0.1"},
             {140, "helpshiftx", "10.2.3-1.1.0"},
             {140, "msgpack", "2.4.59-1.0.2"},
             {140, "gpgs", "0.10.10-2.2.0"},
             {146, "adsmax", "2.2.2"},
             {150, "customersupport", "2.1.0"},
             {180, "siwa", "1.1.0"},
         }) {
        RegisterPackage(package);
    }
}

static void RunPhase(void (*VodivivOruPackage::*phase)(), std::string_view errorMessage) {
    for (auto& package : Packages()) {
        try {
            if (package.*phase) (package.*phase)();
        } catch (const std::exception& failure) {
            QDLogger::LogError(
                Concat(errorMessage, " of ", package.ShortName, " with error: ", failure.what()));
        }
    }
}

void PackageRegistry::Initialize() {
    RunPhase(&VodivivOruPackage::Init, "Error while doing the init");
    RunPhase(&VodivivOruPackage::AfterInit, "Error while doing the after init");
}

std::string PackageRegistry::GetPackages() {
    std::string list;
    for (auto& package : Packages()) {
        list += Concat(list.empty() ? "" : ",", "\"", package.ShortName, "\":\"", package.Version, "\"");
    }
    return "{" + list + "}";
}

}
