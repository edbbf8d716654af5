// Event promotions: their service, and what their popup needs.
#pragma once
#include "metagame/api/dynamic_configs.h"
#include "engine/asset.h"
#include "framework/shell/api/popup_config.h"
#include "metagame/api/event_promo_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// The pictures and colours of one promotion, from the promotion's archive.
struct DynamicEventAssetRepository final : Asset {
    AssetConfig BackgroundSprite;
    AssetConfig BackgroundMaterial;  // a GradientAsset that colours the sprite
    Color HomeLobbyBackgroundColor{1, 1, 1, 1}, CarouselCardDropShadowColor, CollapsedCTAChinColor;
    static void Describe(PartFields& f);
};

struct DynamicEventPromoPopupConfig : PopupConfig {
    const Ref<DynamicEventPromoModel> model;
    explicit DynamicEventPromoPopupConfig(Ref<DynamicEventPromoModel> promo)
        : PopupConfig("Dynamic_Event_Promo_Popup", "globals/prefabs.ab"), model(std::move(promo)) {}
};

void RegisterEventPromoViews();

class DynamicEventPromoService final : public IDynamicEventPromoService {
public:
    using Promos = std::vector<Ref<DynamicEventPromoModel>>;
    DynamicEventPromoService();

    // These two return only active promotions, with the highest priority first.
    Promos GetAll() const override;
    Promos GetEventPromos(std::string_view gameTrigger) const override;
    Ref<DynamicEventPromoModel> GetPromoModelById(int featureId) const override;

private:
    Promos ActivePromos(Callee<bool(const DynamicContentRule&)> matches) const;

    Service<IDynamicConfigService> _configs;
    Connections _connections;
};

}
