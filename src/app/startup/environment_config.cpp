/*
 * Applies the chosen environment to the preferences and the disk cache, and derives texts from it:
 * the version to display and the addresses of web pages. SetEnvironment has to run first, because
 * the page addresses are built from its ApiUrl.
 */
#include "app/startup/environment_config.h"

#include "app/startup/api/records/settings.h"
#include "app/startup/api/version_extension.h"
#include "app/startup/api/web_pages.h"
#include "app/startup/app_config.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/disk_based_cache.h"
#include "rules/board/character_mappings.h"
#include "sdk/core/native_info.h"

namespace Harbix {

// Separates the environments on this device: it is a prefix of the keys of preferences, and a part of the
// names of cached files.
static const char* CacheAffix(Environment environment) {
    // PREVIEW and CUSTOM_URL fall under "p". Both development servers use "d" and so share their
    // preferences and caches.
    switch (environment) {
        case Environment::PRODUCTION: return "";
        case Environment::QA: return "q";
        case Environment::STAGE: return "s";
        case Environment::LOCAL_DEV_SERVER:
        case Environment::RAZEVEV_DEV_SERVER: return "d";
        default: return "p";
    }
}

void EnvironmentConfig::SetEnvironment(Environment environment, const Text& apiUrl) {
    Current = environment;
    ApiUrl = apiUrl;
    // Whatever is read before this line is looked up under the former prefix.
    PlayerPrefsProxy::keyPrefix = CacheAffix(environment);
    Service<DiskBasedCache>()->CacheVersionSuffix = CacheAffix(environment);
}

Text VersionExtension::DisplayVersion() {
    // Version 1.80.0 with build 512 gives "1.80.0-512"; on STAGE the full form is
    // "1.80.0-512-STAGE".
    return Concat(Lexaro::AppConfig::Version, '-', Corvane::NativeInfo::GetAppBuildNumber());
}

Text VersionExtension::DisplayVersionFull() {
    return EnvironmentConfig::IsProduction()
        ? DisplayVersion()
        : Text(Concat(DisplayVersion(), '-', EnumName(EnvironmentConfig::Current)));
}

}

namespace Lexaro::WebPages {

static Text Page(const Setting<Text>& setting, const char* name) {
    // A setting from the server wins. If it is empty, the page comes from the game server, such as
    // "/pages/terms.html" after ApiUrl.
    return setting().OrIfEmpty(Concat(EnvironmentConfig::ApiUrl, "/pages/", name, ".html"));
}

Text TermsOfService() {
    return Page(Settings::TermsOfServiceUrl, "terms");
}
Text Privacy() {
    return Page(Settings::PrivacyPolicyUrl, "privacy");
}
Text AccountDeletion() {
    return Page(Settings::AccountDeletionFormUrl, "delete-account");
}
Text ApplicationUpdate() {
    return Page(Settings::ApplicationUpdateUrl, "update");
}

Text InLanguage(const Text& page) {
    // What follows '#' stays on the device and isn't part of the request, so each language loads
    // the same page.
    return Concat(page, '#', ToIsoString(Service<ILocalizationService>()->Locale()));
}

}
