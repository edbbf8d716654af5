// Implements ICommodityIconService. The server's rules can replace a commodity's own art.
#pragma once
#include "metagame/api/commodity_service.h"
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

// The art for amounts of one commodity. Each size is used from its minimum amount on.
struct DynamicIconConfigDTO : DynamicConfigModel {
    Text CommodityKey, IconAssetBundle, PrefabAssetBundle, IconCostGeneric;
    int XSmallMinAmount = 0, SmallMinAmount = 0, MediumMinAmount = 0, LargeMinAmount = 0, XLargeMinAmount = 0;
    Text IconSingleReward, IconXSmallReward, IconSmallReward, IconMediumReward, IconLargeReward,
        IconXLargeReward;
    Text PrefabSingleReward, PrefabXSmallReward, PrefabSmallReward, PrefabMediumReward, PrefabLargeReward,
        PrefabXLargeReward;

    struct AssetNames {
        Text Icon, Prefab;
    };
    AssetNames IconAndPrefab(int quantity) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

class CommodityIconService final : public BaseService, public ICommodityIconService {
public:
    Ref<AssetConfig> GetCostSprite(const Text& key) const override;
    Ref<AssetConfig> GetRewardSprite(const Text& key, int quantity) const override;
    Ref<AssetConfig> GetRewardPrefab(const Text& key, int quantity) const override;

private:
    void Init() override;
    void Update();

    OrderedMap<Text, Ref<DynamicIconConfigDTO>> _configs;  // by the commodity's key
};

}
