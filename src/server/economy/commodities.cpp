// The list of all that a player can own.
#include "metagame/api/records/economy_routes.h"
#include "server/core/call.h"
#include "server/economy/charms.h"
#include "server/economy/collections.h"
#include "server/economy/commodities.h"
#include "server/economy/metagame.h"
#include "server/economy/prize_boxes.h"

namespace Lexaro::Server {

static Ref<Response> Commodities(Call&) {
    auto manifest = commodities.Copy();
    for (auto& [key, commodity] : manifest->AllCommodities) DiscloseOdds(*commodity);
    for (auto& more : {CosmeticCommodities(), CharmCommodities()}) {
        for (auto& commodity : more) manifest->AllCommodities.Set(commodity->Key, commodity);
    }
    AddCollectionCommodities(manifest->AllCommodities);
    return Response::Success<CommodityManifestResponse<CommodityDto>>(manifest);
}

Routes CommodityRoutes() { return {{Api::GetCommodities, Commodities, true}}; }

}
