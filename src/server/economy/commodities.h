// Whatever players may own.
#pragma once
#include "metagame/api/records/commodities.h"
#include "rules/play/api/player_services.h"
#include "server/core/content.h"

namespace Lexaro::Server {

inline const Content<CommodityManifestResponse<CommodityDto>> commodities{"commodities.json"};
Ref<CommodityManifestResponse<CommodityDto>> AllCommodities();  // also what other files bring

// For the rules of a match.
struct CommodityCategories : ICommonCommodityService {
    bool CommodityKeyIsOfCategory(const Text& key, std::string_view category) override {
        const auto commodity = commodities->AllCommodities.Get(key);
        return commodity && commodity->CategoryKey == category;
    }
};

}
