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
        auto known = manifest ? manifest->AllCommodities.Get(key) : nullptr;
        if (!known) return nullptr;
        auto commodity = Make<CommodityDto>();
        CopyFields(*known, *commodity);
        return commodity;
    }
    Text AutoConfigGitHash() const override { return _manifest.AutoConfigGitHash(); }

    // Returns the commodities in the server's order, or none before the manifest has been loaded.
    template <std::predicate<const ::Lexaro::CommodityDto&> Wanted>
    std::vector<Ref<::Lexaro::CommodityDto>> GetCommodities(const Wanted& wanted) const {
        std::vector<Ref<::Lexaro::CommodityDto>> found;
        auto& manifest = _manifest.Value();
        if (!manifest) return found;
        for (auto& [key, commodity] : manifest->AllCommodities) {
            if (wanted(*commodity)) found.push_back(commodity);
        }
        return found;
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
