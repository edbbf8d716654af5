// The art of commodities. A file of the content lists it by the commodity's key or style. For all others, it
// depends on their category.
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

    std::vector<CommodityConfig> Commodities, Chests, Charms;  // searched in this order, ignoring case
    CommodityConfig MetaCardCard, Unknown, Chest;
    AssetConfig FramePrefab;
    static void Describe(PartFields& f);

    static Ref<CommodityThemeRepository> Load();  // null if the file is missing
    // Sets the model's art. The currency of a masters' event gets its own art when that has been loaded.
    void Hydrate(const Ref<HarbixCommodityModel>& model) const;

private:
    const CommodityConfig* Find(const Text& id) const;
    CommodityConfig GetConfig(const HarbixCommodityModel& model) const;
};

}
