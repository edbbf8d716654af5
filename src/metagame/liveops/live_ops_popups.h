// The popups that the server's rules describe: news with one or two buttons, and offers of the store. All of
// their types share one record, one config and one view class.
#pragma once
#include "engine/asset.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/live_ops_popups.h"
#include "metagame/store/store_models.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// The members of all types of these popups. Some types have other names for the same thing, such as
// CloseOffsetX and CloseButtonOffsetX. Upper and lower case don't matter.
struct DynamicLiveOpsPopupDTO : DynamicConfigModel {
    Text AssetId;  // its pictures, "BG" and "Logo", lie in dlc/events/<AssetId>.ab
    Text PopupAssetBundle, PopupAssetName;  // for a generic popup with a view of its own
    Text HeaderCopy, BodyCopy;
    Text CTAButtonLabel, CTADeeplinkPath, CTADeeplinkParams;
    Text CTA2ButtonLabel, CTA2DeeplinkPath, CTA2DeeplinkParams;
    Text TimerStartDate, TimerEndDate, TimerEndData;
    Text StorefrontContext;
    Text CommodityKey;
    bool HasCommodity = false;
    bool DisableCTA = false, DoubleButton = false, DisableCloseButton = false, HideLogo = false,
         HideTimer = false;
    bool ShowGems = false, ShowGemsHeader = false;
    bool DarkThemed = false, DarkThemedHeader = false, DarkThemedBody = false;  // these make the text light
    // These move parts from their places in the popup's file: upwards for Y, and to the right for X.
    float HeaderOffsetY = 0, LogoOffsetY = 0, BodyCopyOffsetY = 0, ButtonOffsetY = 0, CTAButtonsYOffset = 0,
          TimerOffsetY = 0;
    float CloseOffsetX = 0, CloseOffsetY = 0, CloseButtonOffsetX = 0, CloseButtonOffsetY = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

class LiveOpsPopupConfig final : public FeaturePopupConfig {
public:
    LiveOpsPopupConfig(DynamicComponentType kind, Ref<DynamicLiveOpsPopupDTO> dto);

    const DynamicComponentType Kind;
    const Ref<const DynamicLiveOpsPopupDTO> Dto;
    // Filled by LoadDependencies, whose request may outlive this config.
    const Ref<std::vector<Ref<PurchaseItemModel>>> Products = Make<std::vector<Ref<PurchaseItemModel>>>();

    int GetFeatureId() const override { return Dto->FeatureId; }
    // Answers false if the popup is an offer, but has nothing for sale.
    void LoadDependencies(Answer<bool> loaded) override;

    bool IsGeneric() const { return Kind == DynamicComponentType::LIVE_OPS_GENERIC_POPUP_CONFIG; }
    bool IsPurchase() const;
};

// Further pictures of a generic popup. They are in the popup's own archive.
struct DynamicLiveOpsPurchaseRepository : Asset {
    AssetConfig HeaderSprite, DecorationSprite;
    static void Describe(PartFields& f);
};

class LiveOpsPopupService final : public ILiveOpsPopupService {
public:
    Ref<FeaturePopupConfig> GetPopupConfigByTrigger(
        const Text& trigger, const std::set<int>& excludedIds = {}) override;
    Ref<FeaturePopupConfig> GetPopupConfigByFeatureId(int featureId) override;
    Ref<ModelBase> GetDynamicPopupModelByFeatureId(int featureId) override;

private:
    Ref<FeaturePopupConfig> FindFirst(Callee<bool(const DynamicLiveOpsPopupDTO&)> matches);
    Service<IDynamicConfigService> _configs;
};

class LiveOpsPopupContent : public PopupContent, public IStoreItemBuyer {
public:
    void ProcessConfig() override;
    void OnDestroyed() override;
    void Purchase(const Ref<StoreItemModel>& item) override;

protected:
    void Fields(ObservableBinder& binder) override;
    virtual void FollowLink(const Text& path, const Text& parameters);

private:
    static constexpr size_t PURCHASABLE_ITEMS_TO_SHOW = 2;

    void ShowTimer(const DynamicLiveOpsPopupDTO& dto);
    void ShowGems();
    void ShowProducts();
    void ArrangeParts(const DynamicLiveOpsPopupDTO& dto);
    void LoadArt(const Text& archive);
    // Loads an asset that the archive may lack. In that case, `done` isn't called.
    template <class A>
    void LoadIfExists(const AssetConfig& asset, Function<void(const Ref<A>&)> done);
    template <class Event>
    Event MakeEvent() const;

    Observable<LocalizableString> _bodyCopy, _ctaButtonLabel, _cta2ButtonLabel;
    Observable<Ref<AssetConfig>> _logo, _background, _commodity, _headerIconAsset, _decorationAsset;
    Observable<Ref<HarbixRewardModel>> _rewardModel;
    Observable<bool> _darkThemed, _showLexaroMasterCurrency, _hasBundles, _hasHeaderIcon, _hasDecoration;
    Observable<DateTime> _timerDate;
    Observable<bool> _hasBodyCopy, _hasArt, _showLogo, _hasCommodity, _hasTimer, _isFutureEvent, _showCTA1,
        _showCTA2, _showGems, _hasProducts;
    Observable<int> _gems;
    ObservableList<Ref<StoreItemModel>> _products{true}, _bundles{true};
    Connections _assetLoads;
    Connection _profileConnection;
    bool _hasFollowedLink = false;
    Observable<Action<>> _ctaButtonAction, _cta2ButtonAction;
};

// A popup that also shows the last tile of the running masters event.
class LexaroMastersPromotionPopupContent final : public LiveOpsPopupContent {
    void Fields(ObservableBinder& binder) override;
    void ProcessConfig() override;
    void FollowLink(const Text& path, const Text& parameters) override;

    Observable<Ref<AssetConfig>> _finalTile;
};

}
