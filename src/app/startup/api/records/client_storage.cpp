/*
 * Lists the fields of each record in client_storage.h with their numbers. The headers included
 * here supply the types that client_storage.h merely forward-declares, so that the lists can refer
 * to them whole.
 */
#include "app/startup/api/records/client_storage.h"

#include "app/startup/api/enums/client_storage.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/achievements.h"
#include "rules/play/api/records/action.h"

namespace Harbix {

RECORD(VersionStatusResponse, Status = 1, UpdateAvailable = 2, DownloadUrl = 3, Message = 4, AcceptButtonText = 5,
    CancelButtonText = 6, LastRefresh = 7, ClearLocalCacheDate = 8);

}

namespace Lexaro {

RECORD(CachedStartupConfigs, CommodityManifest = 1, AchievementsManafest = 2, Metagame = 3);
RECORD(UserMetagameInventory, UserMetagameObjectDtos = 1);

}
