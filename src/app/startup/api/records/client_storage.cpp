#include "app/startup/api/records/client_storage.h"

#include "app/startup/api/enums/client_storage.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/achievements.h"
#include "rules/play/api/records/action.h"

namespace Harbix {

const RecordType VersionStatusResponse::record = RecordType::Of<VersionStatusResponse>("VersionStatusResponse", nullptr, {
    {1, "Status", &VersionStatusResponse::Status},
    {2, "UpdateAvailable", &VersionStatusResponse::UpdateAvailable},
    {3, "DownloadUrl", &VersionStatusResponse::DownloadUrl},
    {4, "Message", &VersionStatusResponse::Message},
    {5, "AcceptButtonText", &VersionStatusResponse::AcceptButtonText},
    {6, "CancelButtonText", &VersionStatusResponse::CancelButtonText},
    {7, "LastRefresh", &VersionStatusResponse::LastRefresh},
    {8, "ClearLocalCacheDate", &VersionStatusResponse::ClearLocalCacheDate},
});

}

namespace Lexaro {

const RecordType CachedStartupConfigs::record = RecordType::Of<CachedStartupConfigs>("CachedStartupConfigs", nullptr, {
    {1, "CommodityManifest", &CachedStartupConfigs::CommodityManifest},
    {2, "AchievementsManafest", &CachedStartupConfigs::AchievementsManafest},
    {3, "Metagame", &CachedStartupConfigs::Metagame},
});

const RecordType UserMetagameInventory::record = RecordType::Of<UserMetagameInventory>("UserMetagameInventory", nullptr, {
    {1, "UserMetagameObjectDtos", &UserMetagameInventory::UserMetagameObjectDtos},
});

}
