// What live operations and artists decide about the store.
#pragma once
#include "engine/asset.h"
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

struct StoreLobbyConfig : DynamicConfigModel {
    Text sections;  // JSON: [{"SectionId": "GemStore"}, …]

    static std::vector<Text> Sections();  // storefronts, from the top; where no rule says which, the setting "store-lobby-sections"

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreInitialSkusConfig : DynamicConfigModel {
    Text SkuList;  // JSON

    static std::vector<Text> Skus();  // whose prices are asked for at the start; never none

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The theme of a listing.
struct StoreSKUAssetRepository : Asset {
    AssetConfig backgroundGradient;  // behind its picture

    static void Describe(PartFields& f);
};

// The theme of a section.
struct StoreThemeAssetRepository : Asset {
    AssetConfig headerBackgroundGradient, backBackgroundImg;
    Engine::Color topGradientColor, botGradientColor;  // of the room behind the store, while the section is at its top or its end

    static void Describe(PartFields& f);
};

}
