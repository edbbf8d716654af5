// Puts together the list of everything that players can own, and sends it to clients.
#include "base/encoding.h"
#include "base/hash.h"
#include "metagame/api/records/economy_routes.h"
#include "server/core/call.h"
#include "server/core/packing.h"
#include "server/economy/charms.h"
#include "server/economy/collections.h"
#include "server/economy/commodities.h"
#include "server/economy/metagame.h"
#include "server/economy/prize_boxes.h"

namespace Lexaro::Server {

Ref<CommodityManifestResponse<CommodityDto>> AllCommodities() {
    // The steps below change the manifest, so they work on a copy and leave the shared content as
    // it was loaded.
    auto manifest = commodities.Copy();
    for (auto& [key, commodity] : manifest->AllCommodities) DiscloseOdds(*commodity);
    for (auto& additions : {CosmeticCommodities(), CharmCommodities()}) {
        for (auto& commodity : additions) manifest->AllCommodities.Set(commodity->Key, commodity);
    }
    AddCollectionCommodities(manifest->AllCommodities);
    // Must come last, so that the hash covers the odds, charms and cards added above. A change to
    // any of them then gives a new version, and clients fetch the list again.
    manifest->Version = HexLower(Md5(Pack(*manifest)));
    return manifest;
}

static Ref<Response> GetCommodities(Call& call) {
    // The whole list is built even for a client that is up to date, because the version is known
    // only from the finished content.
    auto manifest = AllCommodities();
    // The client has this version already.
    if (call.query.Get("version", "") == manifest->Version) manifest->AllCommodities.Clear();
    return Response::Success<CommodityManifestResponse<CommodityDto>>(manifest);
}

Routes CommodityRoutes() {
    return {{Api::GetCommodities, GetCommodities, /*isForEverybody=*/true}};
}

}
