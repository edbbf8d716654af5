/*
 * Turns the shared header model into observables for the screens, and decides what a tap on a
 * counter does. An update of the model first runs through RewardHeaderElementVM, which copies the
 * numbers, and then through RewardHeaderVM, which adds visibility, sorting layer and the right to
 * tap. RewardHeaderVM also looks for a promotion with a sale of gems and writes it to _gemSale,
 * the one model that its banners are bound to. The navigation methods rely on _canClick and
 * _canClickXP from the last update.
 */
#include "metagame/rewards/reward_header.h"

#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "base/culture.h"
#include "engine/canvas.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/purchase_service.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

namespace Analytics = HomeLobbyAnalyticsCommands;

// ---- The counters ----

void RewardHeaderElementVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _level, _xp, _coins, _gems, _tickets, _lexaroMasters, _xpPercent, _xpLabel,
        _ticketLabel, _medal, _onUpdateGems, _onUpdateTickets);
    ViewModel::Fields(binder);
}

void RewardHeaderElementVM::OnCreated() {
    Bind(Service<IRewardService>()->RewardHeaderModel());
}

void RewardHeaderElementVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& header = *Model();
    const bool isFirst = !std::exchange(_hasShownModel, true);
    // These comparisons have to come before the setters below, which overwrite the old counts. The
    // first update raises both events even if the counts equal the observables' initial values.
    const bool hasNewGems = isFirst || _gems != header.Gems;
    const bool hasNewTickets = isFirst || _tickets != header.Tickets;
    _level.Set(header.Level);
    _xp.Set(header.Xp);
    _coins.Set(header.Coins);
    _gems.Set(header.Gems);
    _tickets.Set(header.Tickets);
    _lexaroMasters.Set(header.LexaroMasters);
    const auto medal = Service<ILexaroMastersService>()->CurrencyCommodity();
    // Without a currency the medal is cleared, so that the one of an earlier event doesn't stay.
    _medal.Set(medal ? medal->IconConfig : nullptr);
    _xpPercent.Set(header.XpPercent);
    _xpLabel.Set(header.XpLabel);
    // With a cap of 5, three tickets read 3/5. Without a cap the number is shown alone, with its
    // digits grouped.
    _ticketLabel.Set(header.TicketsMax ? Format("{0}/{1}", header.Tickets, *header.TicketsMax)
                                       : Format("{0:N0}", header.Tickets));
    if (hasNewGems) _onUpdateGems.Raise();
    if (hasNewTickets) _onUpdateTickets.Raise();
}

// ---- A sale of gems ----

void RewardGemSaleModel::Hydrate(const Ref<DynamicEventPromoModel>& promo) {
    // A null promotion puts the fields back to their defaults, which hides the banner.
    GemHeaderSaleEnabled = promo && promo->GemHeaderSaleEnabled;
    GemHeaderSaleTimerEnabled = promo && promo->GemHeaderSaleTimerEnabled;
    GemHeaderSaleCopy = promo ? promo->GemHeaderSaleCopy : nullptr;
    GemHeaderSaleTimer = promo ? promo->CountdownDateTime : DateTime::Max();
    RaiseChange();
}

void RewardGemSaleVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _isEnable, _isGemSaleTimer, _saleText, _saleTimer, _navigateToStoreSection, _onFinishTimer);
    ViewModel::Fields(binder);
}

void RewardGemSaleVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& sale = *Model();
    _isEnable.Set(sale.GemHeaderSaleEnabled);
    if (!sale.GemHeaderSaleEnabled) return;
    // This method also runs when the timer has finished. The end is then no longer in the future,
    // so the timer goes away while the banner stays.
    _isGemSaleTimer.Set(
        sale.GemHeaderSaleTimerEnabled && sale.GemHeaderSaleTimer > Clock::Instance()->ServerTime());
    _saleText.Set(sale.GemHeaderSaleCopy.OrIfEmpty("HEADER_GEM_SALE"_text.Localize()));
    if (_isGemSaleTimer) _saleTimer.Set(sale.GemHeaderSaleTimer);
}

void RewardGemSaleVM::NavigateToStoreSection() {
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, "GemStore");
}

// ---- The bar ----

void RewardHeaderVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isShown, _isEnabled, _isAlternativeMode, _isRedeemingReward, _canClick,
        _canClickXP, _navigateCoins, _navigateGems, _navigateTickets, _navigateXP);
    RewardHeaderElementVM::Fields(binder);
}

void RewardHeaderVM::OnStarted() {
    for (auto* banner : node->GetInChildren<RewardGemSaleVM>()) banner->Bind(_gemSale);
    _promoConnection = Service<IDynamicEventPromoService>()->OnUpdate.Connect([this] { CheckGemSale(); });
}

void RewardHeaderVM::OnModelUpdate() {
    RewardHeaderElementVM::OnModelUpdate();
    auto& header = *Model();
    _isEnabled.Set(header.IsEnabled);
    _isAlternativeMode.Set(header.IsAlternativeMode);
    _isRedeemingReward.Set(header.SortingLayer == "Rewards");
    CheckGemSale();

    auto* canvas = node->Get<Canvas>();
    // IsVisible only counts for a bar with a canvas. While a reward is redeemed, no counter can be
    // tapped.
    _canClick.Set(header.ClickEnabled && !_isRedeemingReward && (header.IsVisible || !canvas));
    _canClickXP.Set(_canClick && header.SortingLayer != "Popups");
    if (!canvas) return;
    // The model belongs to the service and can outlive this view, so the handlers hold the view
    // weakly.
    auto setFaded = [self = Weak(this)](bool isFaded) {
        if (!self) return;
        self->_isFaded = isFaded;
        self->UpdateVisibility();
    };
    header.OnFadeOut = [setFaded] { setFaded(true); };
    header.OnFadeIn = [setFaded] { setFaded(false); };
    UpdateVisibility();
    // A hidden bar keeps its layer. A name that isn't a SortingLayer puts the bar on Default.
    if (_isShown) {
        canvas->sortingLayer = ParseEnum<SortingLayer>(header.SortingLayer).value_or(SortingLayer::Default);
    }
}

void RewardHeaderVM::CheckGemSale() {
    auto promos = Service<IDynamicEventPromoService>()->GetAll();
    auto sale = std::ranges::find_if(
        promos, [](auto& promo) { return promo->GemHeaderSaleEnabled || promo->GemHeaderSaleTimerEnabled; });
    // Over popups or rewards the sale is withdrawn; it can come back with the next update on the
    // Default layer.
    const bool isOnSale = Model()->SortingLayer == "Default" && sale != promos.end();
    _gemSale->Hydrate(isOnSale ? *sale : nullptr);
}

bool RewardHeaderVM::OpenStoreOrOffer(const char* commodityKey, const char* storeSection) {
    if (!_canClick || !NetworkHealthHelper::IsInternetReachable()) return false;
    // The popup below the header has to stay, because it may show an offer or a score. So the player can't go
    // to the store, but gets an offer on top of the popup. There is no such offer for coins.
    if (Model()->SortingLayer == "Popups") {
        // The string_view makes this compare characters; two plain const char* would compare
        // addresses.
        if (commodityKey != std::string_view("Coins")) {
            Service<ILexaroPurchaseService>()->DisplayUpsell(commodityKey, 1, NavigationToUpsell::HEADER);
        }
        return false;
    }
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, storeSection);
    return true;
}

void RewardHeaderVM::NavigateGems() {
    // The tap is reported only if the player was sent to the store, not for an offer or a tap that
    // was refused.
    if (OpenStoreOrOffer("Gems", "GemStore")) {
        Analytics::OnButtonInteraction(Analytics::STORE_GEMS_BUTTON, Analytics::HEADER);
    }
}

void RewardHeaderVM::NavigateXP() {
    if (!_canClickXP) return;
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
    Analytics::OnButtonInteraction(Analytics::USER_PROFILE_LEVEL_BUTTON, Analytics::HEADER);
}

}
