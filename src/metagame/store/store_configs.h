// The configurations and themes of the store: which sections it has, and what they look like.
#pragma once
#include "engine/asset.h"
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

struct StoreLobbyConfig : DynamicConfigModel {
    Text sections;  // JSON: [{"SectionId": "GemStore"}, …]

    // The storefronts that the lobby shows, from top to bottom. If no rule is active, they come from the
    // setting "store-lobby-sections".
    static std::vector<Text> Sections();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreInitialSkusConfig : DynamicConfigModel {
    Text SkuList;  // JSON: ["gems_100_00099", …]

    // The products whose prices are loaded at the start. Never empty.
    static std::vector<Text> Skus();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The theme of an offer.
struct StoreSKUAssetRepository : Asset {
    AssetConfig backgroundGradient;  // behind the offer's picture

    static void Describe(PartFields& f);
};

// The theme of a section.
struct StoreThemeAssetRepository : Asset {
    AssetConfig headerBackgroundGradient, backBackgroundImg;
    // The colours behind the store while this section is the first or the last one in view.
    Engine::Color topGradientColor, botGradientColor;

    static void Describe(PartFields& f);
};

// The pictures of chests and card rarities in the PrePurchasePopup.
struct PrePurchaseThemeAssetRepository : Asset {
    struct ChestConfig {
        Text Id;  // fits all chests whose style contains it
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

    // Both return null if nothing fits.
    const ChestConfig* GetChestConfig(const Text& styleId) const;
    const CardConfig* GetCardConfig(const Text& rarity) const;
    static void Describe(PartFields& f);
};

}
