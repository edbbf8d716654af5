// The list of everything that players can own, from the server. It is registered only if
// KindrelServicesConfiguration::UseSuperFresh is set. The inventory then knows the caps and recharges of
// commodities.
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
        auto listedCommodity = manifest ? manifest->AllCommodities.Get(key) : nullptr;
        if (!listedCommodity) return nullptr;
        auto commodity = Make<CommodityDto>();
        CopyFields(*listedCommodity, *commodity);
        return commodity;
    }
    Text AutoConfigGitHash() const override { return _manifest.AutoConfigGitHash(); }

    // Returns the commodities in the server's order, or none before the manifest has been loaded.
    template <std::predicate<const ::Lexaro::CommodityDto&> Predicate>
    std::vector<Ref<::Lexaro::CommodityDto>> GetCommodities(const Predicate& isWanted) const {
        std::vector<Ref<::Lexaro::CommodityDto>> commodities;
        auto& manifest = _manifest.Value();
        if (!manifest) return commodities;
        for (auto& [key, commodity] : manifest->AllCommodities) {
            if (isWanted(*commodity)) commodities.push_back(commodity);
        }
        return commodities;
    }
    void UpdateCommodities() { _manifest.UpdateNow(); }
    Signal<const Manifest&>& Updated() { return _manifest.Updated; }

private:
    static TypedRequest<Manifest> MakeManifestRequest(const Text& version) {
        auto request = Api::GetCommodities();
        if (!version.Empty()) request.AddParameter("version", version);
        return request;
    }

    mutable SuperFreshValue<Manifest> _manifest{"CommodityManifest", MakeManifestRequest};
};

}
