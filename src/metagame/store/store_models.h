// The models that the store's screens show: offers, and storefronts as sections.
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

// An offer. Its state is updated every second, because cooldowns, limits and offers end.
class StoreItemModel : public ModelBase, public Tracked {
public:
    explicit StoreItemModel(Ref<PurchaseItemModel> item);

    const Ref<PurchaseItemModel> PurchaseModel;
    // Without commodities that this client doesn't know.
    std::vector<Ref<HarbixRewardModel>> RewardCommodities, GiftRewardCommodities;
    Ref<AssetConfig> Picture, CostAssetConfig;
    Text Badge;  // a text key, or the text itself

    ProductState State() const { return _state; }
    // When the offer's limit or cooldown ends. Empty if there is none, or if the end is unknown.
    std::optional<DateTime> NextAvailableTime() const;
    bool IsInHiddenState() const {
        return _state != ProductState::READY && _state != ProductState::PURCHASING &&
            _state != ProductState::LIMIT_REACHED;
    }
    void Purchase(Action<Ref<PurchaseTransaction>> callback = nullptr);
    // Reports to analytics that the player sees the offer. Does nothing unless the offer costs a video.
    void ReportVideoShown();

private:
    const char* FindFault() const;  // what is wrong with the offer; null: nothing
    ProductState DetermineState() const;
    void SetState(ProductState state);

    ProductState _state = ProductState::READY;
    Connection _tickerConnection;
};

// Buys the offers that the player taps. An offer's view looks for this on the nodes above.
class IStoreItemBuyer {
public:
    virtual ~IStoreItemBuyer() = default;
    virtual void Purchase(const Ref<StoreItemModel>& item) = 0;
};

// A storefront as a section of the store.
struct StoreSectionModel : ModelBase, IViewTemplateModel {
    enum class ViewTemplate : int32_t { SPECIAL_OFFERS = 1, BUNDLES = 2, COMMODITIES = 3, CARD_PACK = 4 };

    StoreSectionModel(Text storefront, const ILexaroPurchaseService::Products& listings,
        const OrderedMap<Text, Text>& details);

    const Text StorefrontContext;
    Text Name;  // the text key of the title
    Text TimeLimitedText;  // the text key that replaces "Ends in {0}"
    AssetConfig Theme;  // a StoreThemeAssetRepository; invalid: the default theme
    std::optional<DateTime> EndTime;
    std::vector<Ref<StoreItemModel>> Items;
    Engine::Color TopGradientColor, BotGradientColor;  // set once the theme is loaded

    bool IsExpired() const;
    int ViewTemplateValue() const override;
};

}
