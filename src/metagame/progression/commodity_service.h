// Implements IHarbixCommodityService. The catalogue comes from the server, and this device keeps a copy.
#pragma once
#include "framework/mvvm/service_cache.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/records/commodities.h"
#include "rules/play/api/player_services.h"

namespace Lexaro {

// Declares the service that keeps one shared model for each commodity key. MakeCacheProxy
// describes the request for the catalogue, OnLoad fills `_commodities` from a response, and the
// other calls read that map, so they find nothing before the first load.
class CommodityThemeRepository;

class CommodityService : public CachedDataService<CommodityManifestResponse<CommodityDto>>,
                         public IHarbixCommodityService,
                         public ICommonCommodityService {
public:
    void LoadManifest(Answer<bool> callback) override;
    void RefreshFromServer() override { ServiceCache().Refresh(nullptr, NetworkRequestPriority::Low); }

    // Hands out the catalogue's own model and not a copy, so a change to it is seen by all who
    // hold it.
    Ref<HarbixCommodityModel> GetCommodity(const Text& key, bool allowMissing = false) override;
    void Hydrate(HarbixCommodityModel& model) override;
    std::optional<int> TicketCap() override;
    bool CommodityKeyIsOfCategory(const Text& key, std::string_view category) override;

private:
    using Manifest = CommodityManifestResponse<CommodityDto>;
    Ref<IDiskCacheProxy> MakeCacheProxy() override;
    void OnLoad(
        const HarbixResponse<Ref<Manifest>>& response, Harbix::ServiceCache<Manifest>::Store store) override;

    std::map<Text, Ref<HarbixCommodityModel>> _commodities;  // also those that the server has dropped
    // Null until OnLoad has received a catalogue with entries.
    Ref<CommodityThemeRepository> _themes;
};

}
