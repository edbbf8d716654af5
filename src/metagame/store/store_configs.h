// What live operations and artists decide about the store.
#pragma once
#include "engine/asset.h"
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

struct StoreLobbyConfig : DynamicConfigModel {
    Text sections;  // JSON: [{"SectionId": "GemStore"}, …]

    // storefronts, from the top; where no rule says which, the setting "store-lobby-sections"
    static std::vector<Text> Sections();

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
    // of the room behind the store, while the section is at its top or its end
    Engine::Color topGradientColor, botGradientColor;

    static void Describe(PartFields& f);
};

// How chests and the rarities of their cards look where a purchase is confirmed.
struct PrePurchaseThemeAssetRepository : Asset {
    struct ChestConfig {
        Text Id;  // a part of the chests' styles
        AssetConfig Prefab;
        static void Describe(PartFields& f);
    };
    struct CardConfig {
        Text Id;  // a rarity
        AssetConfig Icon;
        static void Describe(PartFields& f);
    };
    std::vector<ChestConfig> Chests;
    std::vector<CardConfig> Cards;

    const ChestConfig* GetChestConfig(const Text& styleId) const;  // the first that fits, or null
    const CardConfig* GetCardConfig(const Text& rarity) const;
    static void Describe(PartFields& f);
};

}
