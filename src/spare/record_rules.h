// What records can say besides: nobody in this game asks them.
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

// 52 for 5.2.7
inline int VersionNumber(const ClientVersion& version) {
    return version.MajorVersion * 10 + version.MinorVersion;
}

Platform PlatformFrom(const Text& name);            // "ios"; Unknown for those without a name there
PlatformStore PlatformStoreFrom(const Text& name);  // also by its number
bool IsDesktop(Platform platform);
inline constexpr Platform DeprecatedPlatforms[] = {Platform::Blackberry, Platform::WindowsPhone,
    Platform::WindowsCE, Platform::SymbianOS, Platform::NokiaOS, Platform::WebOS, Platform::Meego,
    Platform::Bada, Platform::Other, Platform::Server};
inline constexpr Platform PrimaryPlatforms[] = {
    Platform::All, Platform::iOS, Platform::Android, Platform::Facebook, Platform::Web, Platform::Standalone};

// ---- Contents and prizes ----

// the same revision from the same place
bool IsSameContent(const ContentItem& one, const ContentItem& other);
Ref<SitAndGoReward> RewardOf(const CommodityCredit& prize);

// As they travel, each by itself: an unknown one stands for each that is damaged. The registered ISerializer reads them.
std::vector<Ref<Objective>> ObjectivesOf(const ObjectivesDto& quest);

// ---- What is wrong with a request, in one text ----

std::string WarningsAsString(const ValidationResult& result);  // a line each
// "Error: …", "Warning: …"
std::string AllMessagesAsString(const ValidationResult& result, std::string_view separator);

class ValidationResultException : public Exception {
public:
    explicit ValidationResultException(::Kindrel::ValidationResult result)
        : Exception(result.ErrorsAsString()), ValidationResult(std::move(result)) {}
    const ::Kindrel::ValidationResult ValidationResult;
};

}
