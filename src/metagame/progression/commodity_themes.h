// Which art a commodity has: what this file of the content lists for its key or style, or else what follows from its kind.
#pragma once
#include "engine/asset.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

class CommodityThemeRepository final : public Asset {
public:
    struct CommodityConfig {
        Text Id{};
        AssetConfig Icon{}, HeaderIcon{}, Prefab{}, TMP_SpriteAsset{};
        std::vector<HarbixCommodityIconModel> Icons{};
        Ref<::Lexaro::CompressedImageDto> CompressedImageDto{};

        static void Describe(PartFields& f);
    };

    std::vector<CommodityConfig> Commodities, Chests, Charms;  // searched in this order, whatever the case
    CommodityConfig MetaCardCard, Unknown, Chest;
    AssetConfig FramePrefab;
    static void Describe(PartFields& f);

    static Ref<CommodityThemeRepository> Load();  // null when it is missing
    void Hydrate(const Ref<HarbixCommodityModel>& model) const;  // an event's currency gets its own art later

private:
    const CommodityConfig* Find(const Text& id) const;
    CommodityConfig GetConfig(const HarbixCommodityModel& model) const;
};

}
