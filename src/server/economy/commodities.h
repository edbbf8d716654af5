// The list of everything that players can own.
#pragma once
#include "metagame/api/records/commodities.h"
#include "rules/play/api/player_services.h"
#include "server/core/content.h"

namespace Lexaro::Server {

inline const Content<CommodityManifestResponse<CommodityDto>> commodities{"commodities.json"};
// Includes the commodities that come from other files, such as charms and cards.
Ref<CommodityManifestResponse<CommodityDto>> AllCommodities();

// Answers the questions that the rules of a match ask about commodities.
struct CommodityCategories : ICommonCommodityService {
    bool CommodityKeyIsOfCategory(const Text& key, std::string_view category) override {
        const auto commodity = commodities->AllCommodities.Get(key);
        return commodity && commodity->CategoryKey == category;
    }
};

}
