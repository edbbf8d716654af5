// The views of event promotions: the values for a promotion's own templates, and the popup with its details.
#include "framework/mvvm/observer.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/expando.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/liveops/event_promos.h"
#include "metagame/store/store_models.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

// Names the fields that belong to the asset's description; a field added to the struct has to be
// added here too.
void DynamicEventAssetRepository::Describe(PartFields& f) {
    PART_FIELDS(f, DynamicEventAssetRepository, BackgroundSprite, BackgroundMaterial,
        HomeLobbyBackgroundColor, CarouselCardDropShadowColor, CollapsedCTAChinColor);
}

namespace {

// Offers a promotion's values to templates as observables. It copies them at each model update
// rather than once, because the background, the alert spot and the chin colour are set only when
// Promo::Load gets its answers.
class DynamicEventPromoVM final : public ViewModel<DynamicEventPromoModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _background, _logoSprite, _alertSpotPrefab, _hasAlertSpotPrefab,
            _collapsedChinColor, _headerCopy, _bodyCopy, _CTACollapsedExpando, _countdownDateTime,
            _isFutureEvent, _disableTimeModule);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& promo = *Model();
        _background.Set(promo.Background);
        _logoSprite.Set(promo.LogoSprite);
        _alertSpotPrefab.Set(promo.AlertSpotPrefab);
        // False before the archive has been searched, and for archives without an alert spot.
        _hasAlertSpotPrefab.Set(promo.AlertSpotPrefab != nullptr);
        _collapsedChinColor.Set(promo.CollapsedChinColor);
        _headerCopy.Set(promo.HeaderCopy);
        _bodyCopy.Set(promo.BodyCopy);
        _CTACollapsedExpando.Set(promo.CTACollapsedExpando);
        _countdownDateTime.Set(Make<TimerModel>(promo.CountdownDateTime));
        _isFutureEvent.Set(promo.IsFutureEvent);
        _disableTimeModule.Set(!promo.HasCountdown());
    }

    Observable<Ref<AssetConfig>> _background, _logoSprite, _alertSpotPrefab;
    Observable<Color> _collapsedChinColor;
    Observable<Text> _headerCopy, _bodyCopy, _CTACollapsedExpando;
    Observable<Ref<TimerModel>> _countdownDateTime;
    Observable<bool> _hasAlertSpotPrefab, _isFutureEvent, _disableTimeModule;
};

// Shows a promotion's details. Binding sets what Promo's constructor already knows, updates set
// what Load brings, and optional parts such as the timer or the button have a flag that says
// whether there is something to show.
class DynamicExpandoContentVM final : public ExpandoContent<DynamicEventPromoModel>, public IStoreItemBuyer {
public:
    // Set by the popup; OnClick then also fades the popup out.
    bool ShowBackground = false;

    void Purchase(const Ref<StoreItemModel>& item) override { item->Purchase(); }
    void OnDestroyed() override {
        // The close is reported before the base class cleans up, and only if the view has a model.
        if (Model()) Model()->OnViewClosed();
        ExpandoContent::OnDestroyed();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isLoading, _hasPurchaseModule, _hasPrefabContentModule, _hasBodyCopyModule,
            _hasButtonModule, _hasTimerModule, _hasCommodity, _storeListings, _logo, _logoSprite,
            _contentPrefab, _background, _material, _commodity, _headerCopy, _bodyCopy, _ctaButtonLabel,
            _endDate, _isFutureEvent, _ctaButtonAction, _showLexaroMastersCurrency);
        ExpandoContent::Fields(binder);
    }
    // Runs when a model is bound, so the click below isn't published again at each later update.
    // The values set here don't depend on loading: Promo fills them in its constructor.
    void OnModelBind() override {
        ExpandoContent::OnModelBind();
        auto& promo = *Model();
        _headerCopy.Set(promo.HeaderCopy);
        _bodyCopy.Set(promo.BodyCopy);
        _hasBodyCopyModule.Set(!promo.BodyCopy.Empty());
        _ctaButtonLabel.Set(promo.CTAButtonLabel);
        _hasButtonModule.Set(!promo.CTAButtonLabel.Empty());
        _endDate.Set(promo.CountdownDateTime);
        _hasTimerModule.Set(promo.HasCountdown());
        _isFutureEvent.Set(promo.IsFutureEvent);
        ShowCommodity(promo);

        ScreenInteractionEvent click;
        // With the triggers "home" and "store", this is "store"; without triggers it is empty.
        click.PreviousScreenName = promo.GameTriggers.empty() ? "" : promo.GameTriggers.back();
        click.EntityID = Concat(promo.FeatureId);
        click.ScreenName = promo.HeaderCopy;
        click.InteractionType = "CLICK";
        click.InteractionCategory = "liveops";
        Service<IDataEventService>()->Publish(click);
    }
    void OnModelUpdate() override {
        ExpandoContent::OnModelUpdate();
        _isLoading.Set(!Model()->IsLoaded);
        // Updates can come more than once for the same model, so the list is rebuilt instead of
        // extended.
        _storeListings.Clear();
        for (auto& product : Model()->StoreListings) _storeListings.Add(Make<StoreItemModel>(product));
        _hasPurchaseModule.Set(_storeListings.Any());
        // Load sets its pictures one by one before IsLoaded becomes true. Until then they stay out
        // of the view, so that it doesn't show half a promotion.
        if (!Model()->IsLoaded) return;
        _logo.Set(Model()->Logo);
        _logoSprite.Set(Model()->LogoSprite);
        _contentPrefab.Set(Model()->ContentPrefab);
        _hasPrefabContentModule.Set(Model()->ContentPrefab != nullptr);
        _background.Set(Model()->Background);
        _material.Set(Model()->BackgroundMaterial);
    }
    // There are three outcomes: an empty key hides the commodity silently, a known key shows its
    // icon, and an unknown key hides it and logs an error.
    void ShowCommodity(const DynamicEventPromoModel& promo) {
        auto commodity = promo.CommodityKey.Empty()
            ? nullptr
            : Service<IHarbixCommodityService>()->GetCommodity(promo.CommodityKey, true);
        _hasCommodity.Set(commodity != nullptr);
        if (commodity) {
            _commodity.Set(commodity->GetBestIcon(1));
            _showLexaroMastersCurrency.Set(
                Service<ILexaroMastersService>()->HasPrizeBoxLexaroMasterCurrencyReward(promo.CommodityKey));
        } else if (!promo.CommodityKey.Empty()) {
            Log::Error("Couldn't find commodity for Dynamic Expando",
                {{"feature_id", promo.FeatureId}, {"commodity", promo.CommodityKey}});
        }
    }
    void OnClick() {
        // This reference keeps the model alive through the click, whatever fading out the popup
        // does to the view.
        const auto promo = Model();
        // Without the popup's flag, the topmost popup could be one that has nothing to do with
        // this view.
        if (ShowBackground) Service<IPopupsService>()->FadeOutTopmostPopup();
        promo->CTAButtonClick();
    }

    Observable<bool> _isLoading, _hasPurchaseModule, _hasPrefabContentModule, _hasBodyCopyModule,
        _hasButtonModule, _hasTimerModule, _hasCommodity;
    Observable<bool> _isFutureEvent, _showLexaroMastersCurrency;
    ObservableList<Ref<StoreItemModel>> _storeListings{true};
    Observable<Ref<AssetConfig>> _logo, _logoSprite, _contentPrefab, _background, _material, _commodity;
    Observable<Text> _headerCopy, _bodyCopy, _ctaButtonLabel;
    Observable<DateTime> _endDate;
    Observable<Action<>> _ctaButtonAction{{this, &DynamicExpandoContentVM::OnClick}};
};

class DynamicEventPromoPopup final : public PopupContent {
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        const auto promo = ConfigAs<DynamicEventPromoPopupConfig>().model;
        titleString = promo->HeaderCopy;
        auto& content = *node->Get<DynamicExpandoContentVM>();
        content.ShowBackground = true;
        // The content is bound before loading starts, so it can show the texts and its loading
        // state first. Load needs no answer here, because FinishLoading raises a change on the
        // model that the content is bound to.
        content.InitializeStandalone(promo);
        promo->Load(nullptr);
    }
};

}

// The view classes are in an unnamed namespace, so other files can't name them and depend on this
// registration.
void RegisterEventPromoViews() {
    Assets::RegisterData<DynamicEventAssetRepository>("DynamicEventAssetRepository");
    REGISTER_PARTS(DynamicEventPromoVM, DynamicExpandoContentVM, DynamicEventPromoPopup);
}

}
