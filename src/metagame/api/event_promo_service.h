// Promotions of events, which live operations place at certain triggers of the game.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

struct PurchaseItemModel;

// One promotion. Its texts have been translated into the player's language.
struct DynamicEventPromoModel : ModelBase {
    int FeatureId = 0, Priority = 0;
    std::vector<Text> GameTriggers;
    Text HeaderCopy, BodyCopy, CTAButtonLabel, CTACollapsedExpando;
    Text TileSourceTitle, TileSourceCopy;  // used where the promotion is shown as a way to win a tile
    Text DeepLinkPath, DeepLinkParams;
    // Whether a tap in that place follows the link at once, without opening the popup.
    bool UseCTAForAlertSpot = false, UseCTAForLobbyCarousel = false;
    Text CommodityKey, StorefrontContext;  // either may be empty
    // When the event starts or, once it has started, when it ends.
    DateTime CountdownDateTime;
    bool IsFutureEvent = false;
    bool GemHeaderSaleEnabled = false, GemHeaderSaleTimerEnabled = false;
    Text GemHeaderSaleCopy;
    int FooterIndexValue = 0;  // index of the lobby's tab that the banner points to

    // Art from the promotion's archive, if it has one.
    Ref<AssetConfig> BannerBackground, LogoSprite;
    // Set by Load. The archive doesn't need to have all of these.
    bool IsLoaded = false;
    Ref<AssetConfig> Background, BackgroundMaterial, ContentSprite;
    // Templates: an animated logo, content below the text, and a special alert for the lobby.
    Ref<AssetConfig> Logo, ContentPrefab, AlertSpotPrefab;
    Engine::Color LobbyBackgroundColor, DropShadowColor, CollapsedChinColor;
    std::vector<Ref<PurchaseItemModel>> StoreListings;

    bool HasCountdown() const {
        return CountdownDateTime != DateTime::Min() && CountdownDateTime != DateTime::Max();
    }
    // Answers false if the archive can't be loaded, or if the promotion's storefront has nothing for sale.
    virtual void Load(Answer<bool> loaded) { loaded(IsLoaded); }
    virtual void OpenPopup() {}
    // The views call these two when they show the promotion, and when the player closes it.
    virtual void OnImpression() {}
    virtual void OnViewClosed() {}
    virtual void CTAButtonClick() {}  // follows the link
};

class IDynamicEventPromoService : public virtual IBaseService {
public:
    // These two return only active promotions, with the highest priority first.
    virtual std::vector<Ref<DynamicEventPromoModel>> GetAll() const = 0;
    virtual std::vector<Ref<DynamicEventPromoModel>> GetEventPromos(std::string_view gameTrigger) const = 0;
    virtual Ref<DynamicEventPromoModel> GetPromoModelById(int featureId) const = 0;  // active or not
    Signal<> OnUpdate;
};

}
