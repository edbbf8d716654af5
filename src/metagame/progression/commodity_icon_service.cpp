#include "metagame/progression/commodity_icon_service.h"

#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

const RecordType DynamicIconConfigDTO::record = RecordType::Of<DynamicIconConfigDTO>("DynamicIconConfigDTO", nullptr, {
    {1, "CommodityKey", &DynamicIconConfigDTO::CommodityKey},
    {2, "IconAssetBundle", &DynamicIconConfigDTO::IconAssetBundle},
    {3, "PrefabAssetBundle", &DynamicIconConfigDTO::PrefabAssetBundle},
    {4, "XSmallMinAmount", &DynamicIconConfigDTO::XSmallMinAmount},
    {5, "SmallMinAmount", &DynamicIconConfigDTO::SmallMinAmount},
    {6, "MediumMinAmount", &DynamicIconConfigDTO::MediumMinAmount},
    {7, "LargeMinAmount", &DynamicIconConfigDTO::LargeMinAmount},
    {8, "XLargeMinAmount", &DynamicIconConfigDTO::XLargeMinAmount},
    {9, "IconSingleReward", &DynamicIconConfigDTO::IconSingleReward},
    {10, "IconXSmallReward", &DynamicIconConfigDTO::IconXSmallReward},
    {11, "IconSmallReward", &DynamicIconConfigDTO::IconSmallReward},
    {12, "IconMediumReward", &DynamicIconConfigDTO::IconMediumReward},
    {13, "IconLargeReward", &DynamicIconConfigDTO::IconLargeReward},
    {14, "IconXLargeReward", &DynamicIconConfigDTO::IconXLargeReward},
    {15, "IconCostGeneric", &DynamicIconConfigDTO::IconCostGeneric},
    {16, "PrefabSingleReward", &DynamicIconConfigDTO::PrefabSingleReward},
    {17, "PrefabXSmallReward", &DynamicIconConfigDTO::PrefabXSmallReward},
    {18, "PrefabSmallReward", &DynamicIconConfigDTO::PrefabSmallReward},
    {19, "PrefabMediumReward", &DynamicIconConfigDTO::PrefabMediumReward},
    {20, "PrefabLargeReward", &DynamicIconConfigDTO::PrefabLargeReward},
    {21, "PrefabXLargeReward", &DynamicIconConfigDTO::PrefabXLargeReward},
});

std::pair<Text, Text> DynamicIconConfigDTO::IconAndPrefab(int quantity) const {
    if (quantity < XSmallMinAmount) return {IconSingleReward, PrefabSingleReward};
    if (quantity < SmallMinAmount) return {IconXSmallReward, PrefabXSmallReward};
    if (quantity < MediumMinAmount) return {IconSmallReward, PrefabSmallReward};
    if (quantity < LargeMinAmount) return {IconMediumReward, PrefabMediumReward};
    if (quantity < XLargeMinAmount) return {IconLargeReward, PrefabLargeReward};
    return {IconXLargeReward, PrefabXLargeReward};
}

void CommodityIconService::Init() {
    _updates = Service<IDynamicConfigService>()->OnUpdate.Connect([this] { Update(); });
    Update();
}

void CommodityIconService::Update() {
    for (auto& config : Service<IDynamicConfigService>()->GetAll<DynamicIconConfigDTO>(DynamicComponentType::ICON_CONFIG, false)) {
        _configs.Set(config->CommodityKey, config);
    }
}

Ref<AssetConfig> CommodityIconService::GetCostSprite(const Text& key) const {
    if (key == "Free") return nullptr;
    auto config = _configs.Get(key);
    return config && !config->IconCostGeneric.Empty() ? Make<AssetConfig>(config->IconCostGeneric, config->IconAssetBundle)
                                                      : HarbixCostModel(key, 1).GetBestHeaderIcon(1);
}

Ref<AssetConfig> CommodityIconService::GetRewardSprite(const Text& key, int quantity) const {
    auto config = _configs.Get(key);
    return config ? Make<AssetConfig>(config->IconAndPrefab(quantity).first, config->IconAssetBundle) : HarbixRewardModel(key, quantity).GetIcon();
}

Ref<AssetConfig> CommodityIconService::GetRewardPrefab(const Text& key, int quantity) const {
    auto config = _configs.Get(key);
    return config ? Make<AssetConfig>(config->IconAndPrefab(quantity).second, config->PrefabAssetBundle) : nullptr;
}

}
