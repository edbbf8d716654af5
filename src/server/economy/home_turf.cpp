// Answers requests to furnish a home. No items for one are given or sold yet, so players
// have none to place or use up.
#include "metagame/api/records/home_turf_routes.h"
#include "rules/board/api/lexaro_errors.h"
#include "server/core/call.h"

namespace Lexaro::Server {

static Ref<Response> GetHomeTurfCharms(Call&) {
    return Response::Success<CharmsManifestResponse>(Make<CharmsManifestResponse>());
}

static Ref<Response> AnswerFor(bool needsItems) {
    if (needsItems) return Response::Failure(LexaroErrors::Commodities::NoCommodityInUserInventory);
    return Response::Success<std::vector<Text>>({});
}

static Ref<Response> Furnish(Call& call) {
    return AnswerFor(!call.Body<HomeTurfEquipRequest>()->EquipCommodityKeys.empty());
}
static Ref<Response> ConsumeItems(Call& call) {
    return AnswerFor(!call.Body<HomeTurfConsumeRequest>()->ConsumeItems.Empty());
}

Routes HomeTurfRoutes() {
    return {{Api::GetHomeTurfCharms, GetHomeTurfCharms}, {Api::EquipHomeTurf, Furnish},
        {Api::ConsumeHomeTurf, ConsumeItems}};
}

}
