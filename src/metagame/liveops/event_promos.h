#pragma once
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/event_promo_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class DynamicEventPromoService final : public IDynamicEventPromoService {
public:
    using Promos = std::vector<Ref<DynamicEventPromoModel>>;
    DynamicEventPromoService();

    Promos GetAll() const override;  // those that are active now
    Promos GetEventPromos(std::string_view gameTrigger) const override;  // the highest priority first
    Ref<DynamicEventPromoModel> GetPromoModelById(int featureId) const override;

private:
    Promos Active(Callee<bool(const DynamicContentRule&)> fits) const;

    Service<IDynamicConfigService> _configs;
    Connections _connections;
};

}
