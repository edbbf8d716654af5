/*
 * Copies a prize into the fields that the screen shows, looks up its commodity and loads its
 * picture. A new prize resets the choice to equip, and OnSelect toggles it.
 */
#include "spare/prize_vm.h"

#include "framework/assets/api/asset_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void PrizeVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, commodityImage, commodityKey, amount, IsVanityItem, EquipVanityItem, OnSelect);
    ViewModel::Fields(binder);
}

void PrizeVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    Commodity = Service<IHarbixCommodityService>()->GetCommodity(Model()->CommodityKey);
    commodityKey.Set(Model()->CommodityKey);
    amount.Set(Model()->Quantity);
    IsVanityItem.Set(Commodity && Commodity->IsVanityItem());
    EquipVanityItem.Set(false);
    // For anything but a vanity item, this stays false.
    OnSelect.Set([this] { EquipVanityItem.Set(IsVanityItem && !EquipVanityItem); });

    // The old load and picture go first, so a prize without a valid asset shows no picture.
    _load = {};
    commodityImage.Set(nullptr);
    if (!Commodity || !Commodity->Asset || !Commodity->Asset->IsValid()) return;
    auto show = [this](const Ref<Sprite>& sprite) { commodityImage.Set(sprite); };
    _load = Service<IAssetService>()->LoadAsset<Sprite>(*Commodity->Asset, show, AssetContextName());
}

}
