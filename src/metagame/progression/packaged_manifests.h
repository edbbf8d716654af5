// The lists that every start needs before anybody can sign in. The program has them with it, as the server had them when it was
// built: a first start begins with these, and each service asks for news in the background.
#pragma once
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

// Where the services keep theirs.
inline CacheKey CommoditiesKey() {
    return {"CommodityService", 6};
}
inline CacheKey LevelsManifestKey() {
    return {"LevelsManifestCache", 3};
}
inline CacheKey RootManifestKey() {
    return {"RootMetagameManifest", 2};
}

void UnpackManifests();  // in place of those that are missing

}
