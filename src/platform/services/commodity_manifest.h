// The platform's own knowledge of what there is to own. Registered with fresh values switched on; the inventory then keeps to
// caps and lets things recharge.
#pragma once
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/economy_routes.h"
#include "platform/services/api/commodity_service.h"
#include "platform/services/super_fresh.h"

namespace Kindrel {

class CommodityService final : public ICommodityService {
public:
    using Manifest = CommodityManifestResponse<::Lexaro::CommodityDto>;

    Ref<CommodityDto> GetCommodity(const Text& key) const override {
        auto& manifest = _manifest.Value();
        auto known = manifest ? manifest->AllCommodities.Get(key) : nullptr;
        if (!known) return nullptr;
        auto commodity = Make<CommodityDto>();
        CopyFields(*known, *commodity);
        return commodity;
    }
    void UpdateCommodities() { _manifest.UpdateNow(); }
    Signal<const Manifest&>& Updated() { return _manifest.Updated; }

private:
    mutable SuperFreshValue<Manifest> _manifest{"CommodityManifest", [](const Text& version) {
        auto request = Api::GetCommodities();
        if (!version.Empty()) request.AddParameter("version", version);
        return request;
    }};
};

}
