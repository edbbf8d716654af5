// Promotions that live operations place at the game's triggers.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

struct DynamicEventPromoModel : ModelBase {
    int FeatureId = 0;
    Text HeaderCopy, BodyCopy;
    Ref<AssetConfig> BannerBackground, Logo;
    Text DeepLinkPath, DeepLinkParams;
    DateTime CountdownDateTime;
    bool GemHeaderSaleEnabled = false, GemHeaderSaleTimerEnabled = false;
    Text GemHeaderSaleCopy;
    int FooterIndexValue = 0;  // of the tab that its banner points to

    virtual void OnImpression() {}
    virtual void CTAButtonClick() {}  // follows it
};

class IDynamicEventPromoService : public virtual IBaseService {
public:
    virtual std::vector<Ref<DynamicEventPromoModel>> GetAll() const { return {}; }
    virtual std::vector<Ref<DynamicEventPromoModel>> GetEventPromos(std::string_view /*gameTrigger*/) const { return {}; }  // active ones
    virtual Ref<DynamicEventPromoModel> GetPromoModelById(int /*featureId*/) const { return nullptr; }
    Signal<> OnUpdate;
};

}
