#include "wire/api/records/small_modules.h"

#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/achievements.h"
#include "wire/api/enums/small_modules.h"

namespace Kindrel {

const RecordType UnauthorizedResponse::record = RecordType::Of<UnauthorizedResponse>("UnauthorizedResponse", nullptr, {
    {1, "Type", &UnauthorizedResponse::Type},
    {2, "ExpiresOn", &UnauthorizedResponse::ExpiresOn},
});

const RecordType IncentivizedVideoEvent::record = RecordType::Of<IncentivizedVideoEvent>("IncentivizedVideoEvent", nullptr, {
    {1, "IncentivizedVideoCategoryKey", &IncentivizedVideoEvent::IncentivizedVideoCategoryKey},
    {2, "NewViewsCount", &IncentivizedVideoEvent::NewViewsCount},
});

const RecordType PresenceDto::record = RecordType::Of<PresenceDto>("PresenceDto", nullptr, {
    {1, "LastActivity", &PresenceDto::LastActivity},
    {2, "Status", &PresenceDto::Status},
});

const RecordType GeoInfoResponse::record = RecordType::Of<GeoInfoResponse>("GeoInfoResponse", nullptr, {
    {1, "AreaCode", &GeoInfoResponse::AreaCode},
    {2, "City", &GeoInfoResponse::City},
    {3, "CountryCode", &GeoInfoResponse::CountryCode},
    {4, "CountryName", &GeoInfoResponse::CountryName},
    {5, "Region", &GeoInfoResponse::Region},
    {6, "RegionName", &GeoInfoResponse::RegionName},
});

const RecordType AchievementReadyEvent::record = RecordType::Of<AchievementReadyEvent>("AchievementReadyEvent", nullptr, {
    {1, "Achievement", &AchievementReadyEvent::Achievement},
});

}
