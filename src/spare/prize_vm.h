// So many of one commodity, to be won.
#pragma once
#include "engine/sprite.h"
#include "framework/mvvm/view_model.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

struct HarbixCommodityModel;

class PrizeVM final : public ViewModel<Prize> {
public:
    Ref<HarbixCommodityModel> Commodity;  // null for one that is not known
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
