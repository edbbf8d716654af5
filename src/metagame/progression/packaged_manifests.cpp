/*
 * Turns one packaged asset into up to three cache entries, each saved only if its list has entries
 * and its key isn't on disk yet. It has to run before the services read those keys to be of use to
 * them.
 */
#include "metagame/progression/packaged_manifests.h"

#include "app/startup/api/records/client_storage.h"
#include "app/startup/environment_config.h"
#include "engine/asset.h"
#include "framework/assets/api/localization_service.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/serializer.h"

namespace Lexaro {

void UnpackManifests() {
    Service<DiskBasedCache> cache;
    // Avoids loading and decoding the asset when there is nothing left to fill in.
    if (cache->Exists(CommoditiesKey()) && cache->Exists(LevelsManifestKey()) &&
        cache->Exists(RootManifestKey())) {
        return;
    }
    const std::string asset =
        Concat("globals/data/startup/", int(EnvironmentConfig::Current), "/StartupConfigs");
    const auto file = Assets::Load<TextAsset>(asset);
    if (!file) return;
    auto saveIfMissing = [&](const CacheKey& key, const auto& manifest) {
        // A list already on disk may be a newer one from the server.
        if (!cache->Exists(key)) cache->Set(key, manifest);
    };
    try {
        const auto packaged = Service<ISerializer>()->Deserialize<CachedStartupConfigs>(file->bytes);
        // An empty list isn't saved, since Exists would then report it as present.
        if (packaged->CommodityManifest && !packaged->CommodityManifest->AllCommodities.Empty()) {
            saveIfMissing(CommoditiesKey(), packaged->CommodityManifest);
        }
        if (packaged->AchievementsManafest && !packaged->AchievementsManafest->Achievements.empty()) {
            saveIfMissing(LevelsManifestKey(), packaged->AchievementsManafest);
        }
        // The names in the packaged list are English.
        const bool isEnglish = Service<ILocalizationService>()->Locale() == GameLocale::English_US;
        // In another language the key stays missing, and LoadRootManifest waits for the server's
        // list.
        if (isEnglish && packaged->Metagame && !packaged->Metagame->Objects.empty()) {
            saveIfMissing(RootManifestKey(), packaged->Metagame);
        }
    } catch (const std::exception& failure) {
        // The services will get the lists from the server instead.
        Log::Error(failure, {{"asset", asset}});
    }
}

}
