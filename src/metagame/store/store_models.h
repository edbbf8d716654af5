// Offers and storefronts, made ready to be shown.
#pragma once
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/view_interfaces.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

enum class ProductState : int32_t {
    READY = 1,
    PURCHASING = 2,
    ON_COOLDOWN = 3,
    ERROR = 4,
    LIMIT_REACHED = 5,
    HIDDEN = 6
};
ENUM_NAMES(ProductState, READY, PURCHASING, ON_COOLDOWN, ERROR, LIMIT_REACHED, HIDDEN)

// It follows the clock: cooldowns end, limits are lifted, offers expire.
class StoreItemModel : public ModelBase, public Tracked {
public:
    explicit StoreItemModel(Ref<PurchaseItemModel> item);

    const Ref<PurchaseItemModel> PurchaseModel;
    // those that the catalogue knows
    std::vector<Ref<HarbixRewardModel>> RewardCommodities, GiftRewardCommodities;
    Ref<AssetConfig> Picture, CostAssetConfig;
    Text Badge;  // the key of a text, or the text

    ProductState State() const { return _state; }
    std::optional<DateTime> AvailableAgain() const;  // while its limit is reached, or its video cools down
    bool IsInHiddenState() const {
        return _state != ProductState::READY && _state != ProductState::PURCHASING &&
            _state != ProductState::LIMIT_REACHED;
    }
    void Purchase(Action<Ref<PurchaseTransaction>> callback = nullptr);
    void ReportVideoShown() const;  // nothing, if it costs something else

private:
    const char* Fault() const;
    ProductState StateNow() const;
    void SetState(ProductState state);

    ProductState _state = ProductState::READY;
    Connection _ticks;
};

// Found by an item's view among the components above it.
class IStoreItemBuyer {
public:
    virtual ~IStoreItemBuyer() = default;
    virtual void Purchase(const Ref<StoreItemModel>& item) = 0;
};

struct StoreSectionModel : ModelBase, IViewTemplateModel {
    enum class ViewTemplate : int32_t { SPECIAL_OFFERS = 1, BUNDLES = 2, COMMODITIES = 3, CARD_PACK = 4 };

    StoreSectionModel(Text storefront, const ILexaroPurchaseService::Products& listings,
        const OrderedMap<Text, Text>& details);

    const Text StorefrontContext;
    Text Name;                        // the key of its title
    Text TimeLimitedText;             // in place of "Ends in {0}"
    AssetConfig Theme;                // a StoreThemeAssetRepository, if it has one of its own
    std::optional<DateTime> EndTime;
    std::vector<Ref<StoreItemModel>> Items;
    Engine::Color TopGradientColor, BotGradientColor;  // of its theme, once that is loaded

    bool IsExpired() const;
    int ViewTemplateValue() const override;
};

}
