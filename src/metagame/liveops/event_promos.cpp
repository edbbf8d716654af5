/*
 * Turns the promotion components of the server's rules into models that views can show.
 * DynamicEventPromoService takes the parsed records from the config service, sorts and filters
 * them, and builds a new Promo for each, so two calls return separate objects with separate
 * loading states. A Promo has its texts and dates from the start; Load then fetches the asset
 * repository, looks for optional assets and finally gets the store listings, each step starting
 * the next from its callback. Closes, impressions and clicks leave the model as domain events.
 */
#include "metagame/liveops/event_promos.h"

#include "base/strings.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/store/store_models.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/domain_events.h"

namespace Lexaro {

namespace {

// The promotion as the rule's data spells it. The dates are texts with Unix seconds, which Promo
// reads with GetDateTime.
struct DynamicEventPromoConfigDTO : DynamicConfigModel {
    Text EventStartDate, EventEndDate;
    Text AssetRepositoryPath;  // the promotion's archive, but with "dynamic" instead of "dlc"
    Text HeaderCopy, BodyCopy;
    Text CTADeeplinkPath, CTADeeplinkParams;
    bool DisableTimeModule = false;
    bool GemHeaderSaleEnabled = false, GemHeaderSaleTimerEnabled = false;
    Text GemHeaderSaleCopy;
    int FooterIndexValue = 0;
    Text CTAButtonLabel, CTACollapsedExpando, TileSourceTitle, TileSourceCopy;
    Text StorefrontContext, CommodityKey;
    bool HasCommodity = false, UseCTALinkForAlertSpot = false, UseCTAForLobbyCarousel = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(DynamicEventPromoConfigDTO, EventStartDate = 1, EventEndDate = 2, AssetRepositoryPath = 3,
    HeaderCopy = 4, BodyCopy = 5, CTADeeplinkPath = 6, CTADeeplinkParams = 7, DisableTimeModule = 8,
    GemHeaderSaleEnabled = 9, GemHeaderSaleTimerEnabled = 10, GemHeaderSaleCopy = 11, FooterIndexValue = 12,
    CTAButtonLabel = 13, CTACollapsedExpando = 14, TileSourceTitle = 15, TileSourceCopy = 16,
    StorefrontContext = 17, CommodityKey = 18, HasCommodity = 19, UseCTALinkForAlertSpot = 20,
    UseCTAForLobbyCarousel = 21);
// Ties the component type to the record above; the service passes it to GetAll to say what it
// wants.
const ComponentKind<DynamicEventPromoConfigDTO> promoKind{DynamicComponentType::EVENT_PROMO_CONFIG};

// Translates the text if it is a key.
Text LocalizeIfKey(const Text& text) {
    return text.Empty() ? text : LocalizableString{text, text}.Localize();
}

class Promo final : public DynamicEventPromoModel, public Referable {
public:
    explicit Promo(const DynamicEventPromoConfigDTO& dto)
        : _archive(Replace(dto.AssetRepositoryPath, "dynamic", "dlc")) {
        FeatureId = dto.FeatureId;
        Priority = dto.Rule->Priority();
        GameTriggers = dto.GameTrigger;
        CTAButtonLabel = LocalizeIfKey(dto.CTAButtonLabel);
        // Needs CTAButtonLabel from the line above: with the label "Play" and no collapsed text,
        // the collapsed text is "Play" too.
        CTACollapsedExpando = LocalizeIfKey(dto.CTACollapsedExpando).OrIfEmpty(CTAButtonLabel);
        TileSourceTitle = LocalizeIfKey(dto.TileSourceTitle);
        TileSourceCopy = LocalizeIfKey(dto.TileSourceCopy);
        UseCTAForAlertSpot = dto.UseCTALinkForAlertSpot;
        UseCTAForLobbyCarousel = dto.UseCTAForLobbyCarousel;
        StorefrontContext = dto.StorefrontContext;
        // An empty key tells the views that there is no commodity, so a key without the flag is
        // dropped.
        if (dto.HasCommodity) CommodityKey = dto.CommodityKey;
        HeaderCopy = LocalizeIfKey(dto.HeaderCopy);
        BodyCopy = LocalizeIfKey(dto.BodyCopy);
        DeepLinkPath = dto.CTADeeplinkPath;
        DeepLinkParams = dto.CTADeeplinkParams;
        GemHeaderSaleEnabled = dto.GemHeaderSaleEnabled;
        GemHeaderSaleTimerEnabled = dto.GemHeaderSaleTimerEnabled;
        GemHeaderSaleCopy = LocalizeIfKey(dto.GemHeaderSaleCopy);
        FooterIndexValue = dto.FooterIndexValue;
        if (!_archive.Empty()) {
            BannerBackground = Make<AssetConfig>("BannerBackground", _archive);
            LogoSprite = Make<AssetConfig>("Logo_Static", _archive);
        }
        // Has to stay behind the other assignments, because it skips the rest of the constructor.
        // IsFutureEvent and CountdownDateTime then keep their defaults.
        if (dto.DisableTimeModule) return;
        // Without a start, the event counts as begun. For a start of 2000 and an end of 5000, the
        // countdown runs to 2000 if the server time is 1500, and to 5000 if it is 3000. The choice
        // is made once, so a Promo built before the start keeps counting to the start.
        const DateTime start = dto.GetDateTime(dto.EventStartDate, DateTime::Min());
        IsFutureEvent = start > Clock::Instance()->ServerTime();
        CountdownDateTime = IsFutureEvent ? start : dto.GetDateTime(dto.EventEndDate, DateTime::Max());
    }

    void Load(Answer<bool> loaded) override {
        // Answers at once: true if loading was done before, false if there is no archive.
        if (IsLoaded || _archive.Empty()) return loaded(IsLoaded);
        _loads += Service<IAssetService>()->LoadAsset<DynamicEventAssetRepository>(
            {"DynamicEventAssetRepository", _archive},
            [this, loaded = std::move(loaded)](auto& repository) mutable {
                if (!repository) return FinishLoading(false, std::move(loaded));
                if (repository->BackgroundSprite.IsValid()) {
                    Background = Make<AssetConfig>(repository->BackgroundSprite);
                }
                if (repository->BackgroundMaterial.IsValid()) {
                    BackgroundMaterial = Make<AssetConfig>(repository->BackgroundMaterial);
                }
                LobbyBackgroundColor = repository->HomeLobbyBackgroundColor;
                DropShadowColor = repository->CarouselCardDropShadowColor;
                CollapsedChinColor = repository->CollapsedCTAChinColor;
                FindOptionalAssets(0, std::move(loaded));
            });
    }
    void OpenPopup() override {
        // The popup shares this model, so what is already loaded needn't be loaded again.
        Service<IPopupsService>()->OpenPopup(Make<DynamicEventPromoPopupConfig>(RefTo(this)));
    }
    void OnViewClosed() override { DomainEvents::Raise(MakeEvent<DynamicCloseEvent>()); }
    void OnImpression() override { DomainEvents::Raise(MakeEvent<DynamicImpressionEvent>()); }
    void CTAButtonClick() override {
        auto conversion = MakeEvent<DynamicConversionMetadataEvent>();
        conversion.TemplateId = "EventPromoConfig";
        conversion.DeepLink = DeepLinkPath;
        conversion.DeeplinkParams = DeepLinkParams;
        auto link = MakeEvent<DynamicLinkEvent>();
        link.ComponentId = 0;
        link.Path = DeepLinkPath;
        link.DeeplinkParams = DeepLinkParams;
        // The conversion goes out before the link, whose handlers may already leave the current
        // screen.
        DomainEvents::Raise(conversion);
        DomainEvents::Raise(link);
    }

private:
    template <class Event>
    Event MakeEvent() const {
        Event event;
        event.FeatureId = event.ComponentId = FeatureId;
        event.GameTrigger = Join(GameTriggers, " ,");
        event.ComponentName = _archive;
        return event;
    }

    // Checks one after the other which of the optional assets are in the archive.
    void FindOptionalAssets(size_t index, Answer<bool> loaded) {
        // Pairs each asset name with the member that receives it. A missing asset isn't a failure:
        // if "Content" isn't there, ContentPrefab stays null and the search goes on with
        // "Content_Static". After index 3, the storefront follows.
        static constexpr struct {
            const char* name;
            Ref<AssetConfig> DynamicEventPromoModel::* member;
        } OptionalAssets[] = {{"Logo", &Promo::Logo}, {"Content", &Promo::ContentPrefab},
            {"Content_Static", &Promo::ContentSprite}, {"AlertSpot", &Promo::AlertSpotPrefab}};
        if (index == std::size(OptionalAssets)) return LoadStorefront(std::move(loaded));
        const AssetConfig asset(OptionalAssets[index].name, _archive);
        _loads += Service<IAssetService>()->CheckIfAssetExistsInBundle(
            asset, [this, index, asset, loaded = std::move(loaded)](bool exists) mutable {
                if (exists) this->*OptionalAssets[index].member = Make<AssetConfig>(asset);
                FindOptionalAssets(index + 1, std::move(loaded));
            });
    }
    void LoadStorefront(Answer<bool> loaded) {
        if (StorefrontContext.Empty()) return FinishLoading(true, std::move(loaded));
        // No connection goes into _loads here; the callback's own reference keeps the promotion
        // alive until the products arrive.
        Service<ILexaroPurchaseService>()->GetProducts(
            StorefrontContext, [self = RefTo(this), loaded = std::move(loaded)](auto products) mutable {
                // Products in a state other than READY are left out. If none remain, loading
                // counts as failed, even though the assets are there.
                std::erase_if(products,
                    [](auto& product) { return StoreItemModel(product).State() != ProductState::READY; });
                self->StoreListings = products;
                self->FinishLoading(!products.empty(), std::move(loaded));
            });
    }
    void FinishLoading(bool success, Answer<bool> loaded) {
        // IsLoaded is set first, because views read it when the change is raised. The caller gets
        // its answer last.
        IsLoaded = success;
        RaiseChange();
        loaded(success);
    }

    const Text _archive;
    Connections _loads;
};

}

DynamicEventPromoService::DynamicEventPromoService() {
    _connections += _configs->OnUpdate.Connect([this] { OnUpdate.Raise(); });
    // Promo translates its texts when it is built, so after new localizations the promotions have
    // to be fetched again.
    _connections += DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>(
        [this](auto&) { OnUpdate.Raise(); });
}

DynamicEventPromoService::Promos DynamicEventPromoService::ActivePromos(
    Callee<bool(const DynamicContentRule&)> matches) const {
    // Asks for inactive ones too, and checks IsActive itself after the match. The sort is stable:
    // priorities 5, 9, 5 give 9 and then the two fives in their former order.
    auto configs = _configs->GetAll(promoKind, false);
    std::ranges::stable_sort(configs, std::greater(), [](auto& config) { return config->Rule->Priority(); });
    Promos promos;
    for (auto& config : configs) {
        if (matches(*config->Rule) && config->IsActive()) promos.push_back(Make<Promo>(*config));
    }
    return promos;
}

DynamicEventPromoService::Promos DynamicEventPromoService::GetAll() const {
    return ActivePromos([](auto&) { return true; });
}

DynamicEventPromoService::Promos DynamicEventPromoService::GetEventPromos(
    std::string_view gameTrigger) const {
    return ActivePromos([&](auto& rule) { return rule.AppliesAt(gameTrigger); });
}

// Also finds promotions that aren't active any more. The lobby looks up a promotion when its impression is
// reported, and a rule can end with its last impression.
Ref<DynamicEventPromoModel> DynamicEventPromoService::GetPromoModelById(int featureId) const {
    for (auto& config : _configs->GetAll(promoKind, false)) {
        // The first match wins. The new Promo has nothing loaded yet.
        if (config->FeatureId == featureId) return Make<Promo>(*config);
    }
    return nullptr;
}

}
