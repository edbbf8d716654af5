/*
 * Picks the art for a commodity's cost or reward, taking configured assets before those of the
 * cost and reward models. The configurations are collected by commodity key at the start and again
 * at each update, and the lookups read only that map. For rewards, the quantity also decides which
 * size of art is used.
 */
#include "metagame/progression/commodity_icon_service.h"

#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

RECORD(DynamicIconConfigDTO, CommodityKey = 1, IconAssetBundle = 2, PrefabAssetBundle = 3,
    XSmallMinAmount = 4, SmallMinAmount = 5, MediumMinAmount = 6, LargeMinAmount = 7, XLargeMinAmount = 8,
    IconSingleReward = 9, IconXSmallReward = 10, IconSmallReward = 11, IconMediumReward = 12,
    IconLargeReward = 13, IconXLargeReward = 14, IconCostGeneric = 15, PrefabSingleReward = 16,
    PrefabXSmallReward = 17, PrefabSmallReward = 18, PrefabMediumReward = 19, PrefabLargeReward = 20,
    PrefabXLargeReward = 21);
static const ComponentKind<DynamicIconConfigDTO> iconKind{DynamicComponentType::ICON_CONFIG};

// The first minimum above the quantity decides, so the minimums have to rise from XSmall to
// XLarge. With minimums of 10, 20, 50, 100 and 200, a quantity of 9 gets the single art, 10 the
// XSmall art and 200 the XLarge art. If all minimums stay at 0, a quantity of 1 already gets the
// XLarge art.
DynamicIconConfigDTO::AssetNames DynamicIconConfigDTO::IconAndPrefab(int quantity) const {
    if (quantity < XSmallMinAmount) return {IconSingleReward, PrefabSingleReward};
    if (quantity < SmallMinAmount) return {IconXSmallReward, PrefabXSmallReward};
    if (quantity < MediumMinAmount) return {IconSmallReward, PrefabSmallReward};
    if (quantity < LargeMinAmount) return {IconMediumReward, PrefabMediumReward};
    if (quantity < XLargeMinAmount) return {IconLargeReward, PrefabLargeReward};
    return {IconXLargeReward, PrefabXLargeReward};
}

void CommodityIconService::Init() {
    _connections += Service<IDynamicConfigService>()->OnUpdate.Connect([this] { Update(); });
    Update();
}

// Art that has been replaced stays replaced until the program ends, even if the configuration goes.
void CommodityIconService::Update() {
    for (auto& config : Service<IDynamicConfigService>()->GetAll(iconKind, /*onlyActive=*/false)) {
        _configs.Set(config->CommodityKey, config);
    }
}

Ref<AssetConfig> CommodityIconService::GetCostSprite(const Text& key) const {
    // This comes before the lookup, so a configuration can't give this key a sprite.
    if (key == "Free") return nullptr;
    auto config = _configs.Get(key);
    return config && !config->IconCostGeneric.Empty()
        ? Make<AssetConfig>(config->IconCostGeneric, config->IconAssetBundle)
        : HarbixCostModel(key, 1).GetBestHeaderIcon(1);
}

Ref<AssetConfig> CommodityIconService::GetRewardSprite(const Text& key, int quantity) const {
    auto config = _configs.Get(key);
    // An empty name covers both a missing configuration and one without an icon for this size. A
    // name that isn't empty proves that `config` isn't null, which the last branch relies on.
    const Text icon = config ? config->IconAndPrefab(quantity).Icon : Text();
    return icon.Empty() ? HarbixRewardModel(key, quantity).GetIcon()
                        : Make<AssetConfig>(icon, config->IconAssetBundle);
}

Ref<AssetConfig> CommodityIconService::GetRewardPrefab(const Text& key, int quantity) const {
    auto config = _configs.Get(key);
    // Unlike the sprites, a prefab has no model to fall back on, so callers must expect null.
    return config ? Make<AssetConfig>(config->IconAndPrefab(quantity).Prefab, config->PrefabAssetBundle)
                  : nullptr;
}

}
