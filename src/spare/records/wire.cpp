/*
 * Supplies the field tables for a mixed set of records: account recovery and sign-in, images, loot
 * debugging, objectives, location and two events.
 */
#include "spare/records/wire.h"

#include "platform/foundation/api/records/achievements.h"
#include "wire/api/records/contacts.h"
#include "wire/api/records/content_manifest.h"
#include "wire/api/records/loot.h"
#include "wire/api/records/loot_tables.h"
#include "wire/api/records/objectives.h"
#include "wire/api/records/small_modules.h"

namespace Kindrel {

RECORD(RequestAccountRecoveryByEmail, Email = 1);
RECORD(SignInWithFirebaseUpdateRequest, FirebaseToken = 1);
RECORD(ImageAssetDto, AssetType = 1, Key = 2, Url = 3);
RECORD(ImageAssetResponse, AssetType = 1, Version = 2, ImageAssets = 3);
RECORD(DebugConsumeLootRequest, Generator = 1, Loot = 2);
RECORD(DebugGenerateLootRequest, Generator = 1);
// Generator is field 1 in all three loot debug records, but its type differs: LootItemWrapper in
// the two requests and LootGeneratorDto in this response.
RECORD(DebugLootGeneratorResponse, Generator = 1);
RECORD(ObjectivesDto, SerializedObjectives = 1);
RECORD(IncentivizedVideoEvent, IncentivizedVideoCategoryKey = 1, NewViewsCount = 2);
RECORD(GeoInfoResponse, AreaCode = 1, City = 2, CountryCode = 3, CountryName = 4, Region = 5, RegionName = 6);
RECORD(AchievementReadyEvent, Achievement = 1);

}
