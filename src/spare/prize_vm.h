// Shows a prize: an amount of a commodity. If it is a vanity item, the player can choose to equip it.
#pragma once
#include "engine/sprite.h"
#include "framework/mvvm/view_model.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

struct HarbixCommodityModel;

class PrizeVM final : public ViewModel<Prize> {
public:
    Ref<HarbixCommodityModel> Commodity;  // null if the commodity is unknown
    bool UseToggled() const { return EquipVanityItem; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<Ref<Sprite>> commodityImage;
    Observable<Text> commodityKey;
    Observable<int> amount;
    Observable<bool> IsVanityItem, EquipVanityItem;
    Observable<Action<>> OnSelect;
    Connection _load;
};

}
