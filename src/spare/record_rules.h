// Further rules for the platform's records, which this game doesn't need.
#pragma once
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/content.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "platform/foundation/validation_result.h"
#include "wire/api/records/objectives.h"
#include "spare/records/wire.h"

namespace Kindrel {

// ---- Programs and devices ----

// 52 for version 5.2.7
inline int VersionNumber(const ClientVersion& version) {
    return version.MajorVersion * 10 + version.MinorVersion;
}

// Expects a name such as "ios". Returns Unknown for some platforms, such as Linux.
Platform PlatformFrom(const Text& name);
PlatformStore PlatformStoreFrom(const Text& name);  // expects a name or a number
bool IsDesktop(Platform platform);
inline constexpr Platform DeprecatedPlatforms[] = {Platform::Blackberry, Platform::WindowsPhone,
    Platform::WindowsCE, Platform::SymbianOS, Platform::NokiaOS, Platform::WebOS, Platform::Meego,
    Platform::Bada, Platform::Other, Platform::Server};
inline constexpr Platform PrimaryPlatforms[] = {
    Platform::All, Platform::iOS, Platform::Android, Platform::Facebook, Platform::Web, Platform::Standalone};

// ---- Contents and prizes ----

// Whether both are the same revision of the same content.
bool IsSameContent(const ContentItem& one, const ContentItem& other);
Ref<SitAndGoReward> RewardOf(const CommodityCredit& prize);

// Reads the objectives with the registered ISerializer. An UnknownObjective takes the place of each one that
// can't be read.
std::vector<Ref<Objective>> ObjectivesOf(const ObjectivesDto& quest);

// ---- Validation results as text ----

std::string WarningsAsString(const ValidationResult& result);  // one line for each warning
// Each message begins with "Error: " or "Warning: ", and ends with `separator`.
std::string AllMessagesAsString(const ValidationResult& result, std::string_view separator);

class ValidationResultException : public Exception {
public:
    explicit ValidationResultException(::Kindrel::ValidationResult result)
        : Exception(result.ErrorsAsString()), ValidationResult(std::move(result)) {}
    const ::Kindrel::ValidationResult ValidationResult;
};

}
