// Promotions that live operations place at the game's triggers.
#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

struct PurchaseItemModel;

// Its texts are in the player's language.
struct DynamicEventPromoModel : ModelBase {
    int FeatureId = 0, Priority = 0;
    std::vector<Text> GameTriggers;
    Text HeaderCopy, BodyCopy, CTAButtonLabel, CTACollapsedExpando;
    Text TileSourceTitle, TileSourceCopy;  // where it is shown as the way to a tile
    Text DeepLinkPath, DeepLinkParams;
    // a tap there follows the link, without the popup
    bool UseCTAForAlertSpot = false, UseCTAForLobbyCarousel = false;
    Text CommodityKey, StorefrontContext;                             // either may be empty
    // its start, or once it has begun its end
    DateTime CountdownDateTime;
    bool IsFutureEvent = false;
    bool GemHeaderSaleEnabled = false, GemHeaderSaleTimerEnabled = false;
    Text GemHeaderSaleCopy;
    int FooterIndexValue = 0;  // of the tab that its banner points to

    // What its archive has, if there is one.
    Ref<AssetConfig> BannerBackground, LogoSprite;
    // Once it is loaded. An archive need not have any of these.
    bool IsLoaded = false;
    Ref<AssetConfig> Background, BackgroundMaterial, ContentSprite;
    // templates: one that moves, what is told below the text, its own call-out
    Ref<AssetConfig> Logo, ContentPrefab, AlertSpotPrefab;
    Engine::Color LobbyBackgroundColor, DropShadowColor, CollapsedChinColor;
    std::vector<Ref<PurchaseItemModel>> StoreListings;

    bool HasCountdown() const {
        return CountdownDateTime != DateTime::Min() && CountdownDateTime != DateTime::Max();
    }
    // false without its archive's repository, or with nothing on sale
    virtual void Load(Answer<bool> loaded) { loaded(IsLoaded); }
    virtual void OpenPopup() {}
    virtual void OnImpression() {}
    virtual void OnViewClosed() {}
    virtual void CTAButtonClick() {}  // follows it
};

class IDynamicEventPromoService : public virtual IBaseService {
public:
    virtual std::vector<Ref<DynamicEventPromoModel>> GetAll() const = 0;
    // active ones
    virtual std::vector<Ref<DynamicEventPromoModel>> GetEventPromos(std::string_view gameTrigger) const = 0;
    virtual Ref<DynamicEventPromoModel> GetPromoModelById(int featureId) const = 0;
    Signal<> OnUpdate;
};

}
