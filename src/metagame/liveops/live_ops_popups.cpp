#include "metagame/liveops/live_ops_popups.h"

#include "app/games/api/start_games_popup.h"
#include "app/popups/api/app_state_popups.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

using Dto = DynamicLiveOpsPopupDTO;
using Kind = DynamicComponentType;

const RecordType Dto::record = RecordType::Of<Dto>("DynamicLiveOpsPopupDTO", nullptr, {
    {1, "AssetId", &Dto::AssetId},
    {2, "PopupAssetBundle", &Dto::PopupAssetBundle},
    {3, "PopupAssetName", &Dto::PopupAssetName},
    {4, "HeaderCopy", &Dto::HeaderCopy},
    {5, "BodyCopy", &Dto::BodyCopy},
    {6, "CTAButtonLabel", &Dto::CTAButtonLabel},
    {7, "CTADeeplinkPath", &Dto::CTADeeplinkPath},
    {8, "CTADeeplinkParams", &Dto::CTADeeplinkParams},
    {9, "CTA2ButtonLabel", &Dto::CTA2ButtonLabel},
    {10, "CTA2DeeplinkPath", &Dto::CTA2DeeplinkPath},
    {11, "CTA2DeeplinkParams", &Dto::CTA2DeeplinkParams},
    {12, "TimerStartDate", &Dto::TimerStartDate},
    {13, "TimerEndDate", &Dto::TimerEndDate},
    {14, "TimerEndData", &Dto::TimerEndData},
    {15, "StorefrontContext", &Dto::StorefrontContext},
    {16, "CommodityKey", &Dto::CommodityKey},
    {17, "HasCommodity", &Dto::HasCommodity},
    {18, "DisableCTA", &Dto::DisableCTA},
    {19, "DoubleButton", &Dto::DoubleButton},
    {20, "DisableCloseButton", &Dto::DisableCloseButton},
    {21, "HideLogo", &Dto::HideLogo},
    {22, "HideTimer", &Dto::HideTimer},
    {23, "ShowGems", &Dto::ShowGems},
    {24, "ShowGemsHeader", &Dto::ShowGemsHeader},
});

namespace {

struct DynamicRateUsPopupDto : DynamicConfigModel {
    Text HeaderCopy, BodyCopy, DismissButtonCopy, AcceptButtonCopy;
    bool EnableCloseButton = false, EnableAcceptButtonStar = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

const RecordType DynamicRateUsPopupDto::record = RecordType::Of<DynamicRateUsPopupDto>("DynamicRateUsPopupDto", nullptr, {
    {1, "HeaderCopy", &DynamicRateUsPopupDto::HeaderCopy},
    {2, "BodyCopy", &DynamicRateUsPopupDto::BodyCopy},
    {3, "DismissButtonCopy", &DynamicRateUsPopupDto::DismissButtonCopy},
    {4, "AcceptButtonCopy", &DynamicRateUsPopupDto::AcceptButtonCopy},
    {5, "EnableCloseButton", &DynamicRateUsPopupDto::EnableCloseButton},
    {6, "EnableAcceptButtonStar", &DynamicRateUsPopupDto::EnableAcceptButtonStar},
});

struct DynamicStartGamesPopupDto : DynamicConfigModel {
    SuggestedPlayersType Recommendation{};
    int RecommendationSize = 0, Size = 0;
    bool CloseButtonActive = false, IconActive = false;
    Gradient BackgroundGradient{};
    ::Lexaro::Icon Icon{};
    Text Title, Subtitle;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

using StartGames = DynamicStartGamesPopupDto;
const RecordType StartGames::record = RecordType::Of<StartGames>("DynamicStartGamesPopupDto", nullptr, {
    {1, "Recommendation", &StartGames::Recommendation},
    {2, "RecommendationSize", &StartGames::RecommendationSize},
    {3, "Size", &StartGames::Size},
    {4, "CloseButtonActive", &StartGames::CloseButtonActive},
    {5, "IconActive", &StartGames::IconActive},
    {6, "BackgroundGradient", &StartGames::BackgroundGradient},
    {7, "Icon", &StartGames::Icon},
    {8, "Title", &StartGames::Title},
    {9, "Subtitle", &StartGames::Subtitle},
});

// In the order in which they are preferred.
constexpr struct View {
    Kind kind;
    const char *name, *archive;
} views[] = {
    {Kind::LIVE_OPS_POPUP_CONFIG, "DynamicLiveOpsSimplePopup", "globals/prefabs.ab"},
    {Kind::LIVE_OPS_POPUP_CONFIG_R13, "DynamicLiveOpsSimplePopupR13", "dlc/globals.ab"},
    {Kind::LIVE_OPS_PURCHASE_POPUP_CONFIG_R13, "DynamicLiveOpsPurchasePopup", "dlc/globals.ab"},
    {Kind::LIVE_OPS_BUNDLE_PURCHASE_POPUP_CONFIG_R13, "DynamicLiveOpsBundlePurchasePopup", "dlc/globals.ab"},
    {Kind::LIVE_OPS_GENERIC_POPUP_CONFIG, "DLCGenericUpsellPopup", "dlc/globals.ab"},
};

AssetConfig ViewOf(Kind kind, const Dto& dto) {
    if (AssetConfig own(dto.PopupAssetName, dto.PopupAssetBundle); own.IsValid()) return own;
    const View& view = *std::ranges::find(views, kind, &View::kind);
    return {view.name, view.archive};
}

Ref<HarbixCommodityModel> CommodityOf(const Dto& dto) {
    return dto.HasCommodity && !dto.CommodityKey.Empty() ? Service<IHarbixCommodityService>()->GetCommodity(dto.CommodityKey, true) : nullptr;
}

}

// ---- Which one ----

LiveOpsPopupConfig::LiveOpsPopupConfig(DynamicComponentType kind, Ref<DynamicLiveOpsPopupDTO> dto)
    : FeaturePopupConfig(ViewOf(kind, *dto).assetName, ViewOf(kind, *dto).assetBundleName), Kind(kind), Dto(std::move(dto)) {}

bool LiveOpsPopupConfig::IsPurchase() const {
    using enum DynamicComponentType;
    return Kind == LIVE_OPS_PURCHASE_POPUP_CONFIG_R13 || Kind == LIVE_OPS_BUNDLE_PURCHASE_POPUP_CONFIG_R13;
}

void LiveOpsPopupConfig::LoadDependencies(Answer<bool> loaded) {
    if (Dto->StorefrontContext.Empty()) return loaded(!IsPurchase());
    Service<ILexaroPurchaseService>()->GetProducts(Dto->StorefrontContext, [products = Products, isNeeded = IsPurchase(), loaded = std::move(loaded)](auto all) {
        std::erase_if(all, [](auto& product) { return StoreItemModel(product).State() != ProductState::READY; });
        *products = all;
        loaded(!all.empty() || !isNeeded);
    });
}

Ref<FeaturePopupConfig> LiveOpsPopupService::First(Callee<bool(const DynamicLiveOpsPopupDTO&)> fits) {
    for (auto& view : views) {
        for (auto& dto : _configs->GetAll<Dto>(view.kind, false)) {
            if (fits(*dto)) return Make<LiveOpsPopupConfig>(view.kind, dto);
        }
    }
    return nullptr;
}

Ref<FeaturePopupConfig> LiveOpsPopupService::GetPopupConfigByTrigger(const Text& trigger, const std::set<int>& butNot) {
    return First([&](const Dto& dto) { return !butNot.contains(dto.FeatureId) && dto.Rule->AppliesAt(trigger) && dto.IsActive() && (!dto.HasCommodity || CommodityOf(dto)); });
}

Ref<FeaturePopupConfig> LiveOpsPopupService::GetPopupConfigByFeatureId(int featureId) {
    return First([&](const Dto& dto) { return dto.FeatureId == featureId; });
}

Ref<ModelBase> LiveOpsPopupService::GetDynamicPopupModelByFeatureId(int featureId) {
    for (auto& dto : _configs->GetAll<DynamicStartGamesPopupDto>(Kind::START_GAMES_POPUP, false)) {
        if (dto->FeatureId != featureId) continue;
        auto model = Make<DynamicStartGamesPopupModel>();
        model->Recommendation = dto->Recommendation;
        model->RecommendationSize = dto->RecommendationSize;
        model->Size = dto->Size;
        model->Title = dto->Title;
        model->Subtitle = dto->Subtitle;
        model->CloseButtonActive = dto->CloseButtonActive;
        model->IconActive = dto->IconActive;
        model->BackgroundGradient = dto->BackgroundGradient;
        model->Icon = dto->Icon;
        return model;
    }
    for (auto& dto : _configs->GetAll<DynamicRateUsPopupDto>(Kind::RATE_US_POPUP, false)) {
        if (dto->FeatureId != featureId) continue;
        auto model = Make<RateUsPopupModel>();
        model->HeaderCopy = dto->HeaderCopy;
        model->BodyCopy = dto->BodyCopy;
        model->DismissButtonCopy = dto->DismissButtonCopy;
        model->AcceptButtonCopy = dto->AcceptButtonCopy;
        model->EnableCloseButton = dto->EnableCloseButton;
        model->EnableAcceptButtonStar = dto->EnableAcceptButtonStar;
        return model;
    }
    return nullptr;
}

// ---- On the screen ----

void LiveOpsPopupContent::Fields(ObservableBinder& binder) {
    FIELDS(binder, _bodyCopy, _ctaButtonLabel, _cta2ButtonLabel, _logo, _background, _commodity, _timerDate,
        _hasBodyCopy, _hasArt, _showLogo, _hasCommodity, _hasTimer, _isFutureEvent, _showCTA1, _showCTA2, _showGems,
        _hasProducts, _gems, _products, _ctaButtonAction, _cta2ButtonAction);
    PopupContent::Fields(binder);
}

void LiveOpsPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    const auto& config = ConfigAs<LiveOpsPopupConfig>();
    const Dto& dto = *config.Dto;
    titleLocalizationKey = titleString = dto.HeaderCopy;  // the server's texts may be keys
    _bodyCopy.Set({dto.BodyCopy, dto.BodyCopy});
    _hasBodyCopy.Set(!dto.BodyCopy.Empty());
    ShowTimer(dto);

    auto commodity = CommodityOf(dto);
    _hasCommodity.Set(commodity != nullptr);
    if (commodity) _commodity.Set(commodity->GetBestIcon(1));
    _hasArt.Set(!dto.AssetId.Empty());
    _showLogo.Set(_hasArt.Value() && !dto.HideLogo && !commodity);
    const Text art = ToLower(Concat("dlc/events/", dto.AssetId, ".ab"));
    if (_hasArt.Value()) _background.Set(Make<AssetConfig>("BG", art));
    if (_showLogo.Value()) _logo.Set(Make<AssetConfig>("Logo", art));

    _ctaButtonLabel.Set({dto.CTAButtonLabel, dto.CTAButtonLabel});
    _showCTA1.Set(!dto.DisableCTA && !dto.CTAButtonLabel.Empty());
    _cta2ButtonLabel.Set({dto.CTA2ButtonLabel, dto.CTA2ButtonLabel});
    _showCTA2.Set(!dto.DisableCTA && !dto.CTA2ButtonLabel.Empty() && (dto.DoubleButton || config.IsGeneric()));
    _ctaButtonAction.Set([this, &dto] { Follow(dto.CTADeeplinkPath, dto.CTADeeplinkParams); });
    _cta2ButtonAction.Set([this, &dto] { Follow(dto.CTA2DeeplinkPath, dto.CTA2DeeplinkParams); });
    isCancelButtonVisible = !dto.DisableCloseButton;

    _showGems.Set(dto.ShowGems || dto.ShowGemsHeader);
    _gems.Set(Service<ILexaroProfileService>()->Self()->Gems);
    for (auto& product : *config.Products) {
        if (config.IsGeneric() || size_t(_products.Count()) < PURCHASABLE_ITEMS_TO_SHOW) _products.Add(Make<StoreItemModel>(product));
    }
    _hasProducts.Set(_products.Any());

    ScreenInteractionEvent impression;
    impression.InteractionType = "IMPRESSION";
    impression.InteractionCategory = "liveops";
    impression.PreviousScreenName = impression.InteractionTrigger = Join(dto.GameTrigger, " ,");
    impression.EntityID = Concat(dto.FeatureId);
    impression.ScreenName = dto.AssetId;
    Service<IDataEventService>()->Publish(impression);
}

// To its beginning, then to its end.
void LiveOpsPopupContent::ShowTimer(const DynamicLiveOpsPopupDTO& dto) {
    const DateTime now = Clock::Instance()->ServerTime(), start = dto.GetDateTime(dto.TimerStartDate, DateTime::Min());
    const DateTime date = start > now ? start : dto.GetDateTime(dto.TimerEndDate.OrIfEmpty(dto.TimerEndData), DateTime::Min());
    _isFutureEvent.Set(start > now);
    _hasTimer.Set(!dto.HideTimer && date > now);
    _timerDate.Set(date);
}

template <class Event>
Event LiveOpsPopupContent::EventOf() const {
    const Dto& dto = *ConfigAs<LiveOpsPopupConfig>().Dto;
    Event event;
    event.FeatureId = event.ComponentId = dto.FeatureId;
    event.GameTrigger = Join(dto.GameTrigger, " ,");
    event.ComponentName = dto.AssetId;
    event.TemplateId = popupConfig->assetName;
    return event;
}

void LiveOpsPopupContent::Follow(const Text& path, const Text& parameters) {
    if (IsBeingClosed()) return;
    auto link = EventOf<DynamicLinkEvent>();
    link.Path = path;
    link.DeeplinkParams = parameters;
    DomainEvents::Raise(EventOf<DynamicConversionEvent>());
    Accept();
    if (!path.Empty()) DomainEvents::Raise(link);
}

void LiveOpsPopupContent::Purchase(const Ref<StoreItemModel>& item) {
    item->Purchase([self = Weak(this), conversion = EventOf<DynamicConversionEvent>()](Ref<PurchaseTransaction> transaction) {
        if (!transaction->IsSuccesfulPurchase()) return;
        DomainEvents::Raise(conversion);
        if (self) self->DestroyPopup();
    });
}

void LiveOpsPopupContent::OnDestroyed() {
    if (popupConfig) DomainEvents::Raise(EventOf<DynamicCloseEvent>());
    PopupContent::OnDestroyed();
}

// ---- For the masters ----

void LexaroMastersPromotionPopupContent::Fields(ObservableBinder& binder) {
    FIELDS(binder, _finalTile);
    LiveOpsPopupContent::Fields(binder);
}

void LexaroMastersPromotionPopupContent::ProcessConfig() {
    LiveOpsPopupContent::ProcessConfig();
    _finalTile.Set(Service<ILexaroMastersService>()->FinalTile());
    if (_finalTile.Value()) return;
    Log::Warn("Lexaro Masters Service is not ready");
    Cancel();
}

void LexaroMastersPromotionPopupContent::Follow(const Text& path, const Text& parameters) {
    Service<ILexaroMastersService>()->Report(MastersInteraction::PROMOTION);
    LiveOpsPopupContent::Follow(path, parameters);
}

}
