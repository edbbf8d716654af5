#include "spare/records/wire.h"

#include "platform/foundation/api/records/achievements.h"
#include "wire/api/records/contacts.h"
#include "wire/api/records/content_manifest.h"
#include "wire/api/records/loot.h"
#include "wire/api/records/loot_tables.h"
#include "wire/api/records/objectives.h"
#include "wire/api/records/small_modules.h"

namespace Kindrel {

const RecordType RequestAccountRecoveryByEmail::record = RecordType::Of<RequestAccountRecoveryByEmail>("RequestAccountRecoveryByEmail", nullptr, {
    {1, "Email", &RequestAccountRecoveryByEmail::Email},
});

const RecordType SignInWithFirebaseUpdateRequest::record = RecordType::Of<SignInWithFirebaseUpdateRequest>("SignInWithFirebaseUpdateRequest", nullptr, {
    {1, "FirebaseToken", &SignInWithFirebaseUpdateRequest::FirebaseToken},
});

const RecordType ImageAssetDto::record = RecordType::Of<ImageAssetDto>("ImageAssetDto", nullptr, {
    {1, "AssetType", &ImageAssetDto::AssetType},
    {2, "Key", &ImageAssetDto::Key},
    {3, "Url", &ImageAssetDto::Url},
});

const RecordType ImageAssetResponse::record = RecordType::Of<ImageAssetResponse>("ImageAssetResponse", nullptr, {
    {1, "AssetType", &ImageAssetResponse::AssetType},
    {2, "Version", &ImageAssetResponse::Version},
    {3, "ImageAssets", &ImageAssetResponse::ImageAssets},
});

const RecordType DebugConsumeLootRequest::record = RecordType::Of<DebugConsumeLootRequest>("DebugConsumeLootRequest", nullptr, {
    {1, "Generator", &DebugConsumeLootRequest::Generator},
    {2, "Loot", &DebugConsumeLootRequest::Loot},
});

const RecordType DebugGenerateLootRequest::record = RecordType::Of<DebugGenerateLootRequest>("DebugGenerateLootRequest", nullptr, {
    {1, "Generator", &DebugGenerateLootRequest::Generator},
});

const RecordType DebugLootGeneratorResponse::record = RecordType::Of<DebugLootGeneratorResponse>("DebugLootGeneratorResponse", nullptr, {
    {1, "Generator", &DebugLootGeneratorResponse::Generator},
});

const RecordType ObjectivesDto::record = RecordType::Of<ObjectivesDto>("ObjectivesDto", nullptr, {
    {1, "SerializedObjectives", &ObjectivesDto::SerializedObjectives},
});

const RecordType IncentivizedVideoEvent::record = RecordType::Of<IncentivizedVideoEvent>("IncentivizedVideoEvent", nullptr, {
    {1, "IncentivizedVideoCategoryKey", &IncentivizedVideoEvent::IncentivizedVideoCategoryKey},
    {2, "NewViewsCount", &IncentivizedVideoEvent::NewViewsCount},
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
