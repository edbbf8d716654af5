// The lists that the client needs at every start before the player can sign in. The program contains a copy
// of each, as the server had it at build time, so that the first start doesn't have to wait for a download.
// The services then ask the server for newer ones in the background.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

// The keys under which the services save their lists on disk.
inline CacheKey CommoditiesKey() {
    return {"CommodityService", 6};
}
inline CacheKey LevelsManifestKey() {
    return {"LevelsManifestCache", 3};
}
inline CacheKey RootManifestKey() {
    return {"RootMetagameManifest", 2};
}

// Saves the program's copy of each list that isn't on disk yet.
void UnpackManifests();

}
