// View models for the player's counters. The template ui/common/CurrencyHeader only shows them. In
// ui/common/CurrencyBar the player can also tap them to reach the store or the profile.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/reward_service.h"

namespace Lexaro {

struct DynamicEventPromoModel;

// Binds itself to the header model of IRewardService.
class RewardHeaderElementVM : public ViewModel<RewardHeaderModel> {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnModelUpdate() override;

private:
    Observable<int> _level, _xp, _coins, _gems, _tickets, _lexaroMasters;
    Observable<float> _xpPercent;
    Observable<Text> _xpLabel, _ticketLabel;
    Observable<Ref<AssetConfig>> _medal;  // the currency of the masters' event
    ObservableEvent _onUpdateGems, _onUpdateTickets;
    bool _hasShownModel = false;
};

struct RewardGemSaleModel : ModelBase {
    bool GemHeaderSaleEnabled = false, GemHeaderSaleTimerEnabled = false;
    Text GemHeaderSaleCopy;
    DateTime GemHeaderSaleTimer = DateTime::Max();

    void Hydrate(const Ref<DynamicEventPromoModel>& promo);  // null if there is no sale
};

class RewardGemSaleVM final : public ViewModel<RewardGemSaleModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void NavigateToStoreSection();

    Observable<bool> _isEnable, _isGemSaleTimer;
    Observable<Text> _saleText;
    Observable<DateTime> _saleTimer;
    Observable<Action<>> _navigateToStoreSection{{this, &RewardGemSaleVM::NavigateToStoreSection}};
    Observable<Action<>> _onFinishTimer{{this, &RewardGemSaleVM::OnModelUpdate}};
};

// If its node has a canvas, this is the bar that comes down over popups. It then moves to the sorting layer
// of the model, and fades when the model asks for it.
class RewardHeaderVM final : public RewardHeaderElementVM {
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;
    void UpdateVisibility() { _isShown.Set(Model()->IsVisible && Model()->IsEnabled && !_isFaded); }
    void CheckGemSale();

    void NavigateCoins() { OpenStoreOrOffer("Coins", "CoinStore"); }
    void NavigateGems();
    void NavigateTickets() { OpenStoreOrOffer("Tickets", "TicketStore"); }
    void NavigateXP();
    // Opens this section of the store and returns true. If a popup is open, the player gets an offer instead.
    bool OpenStoreOrOffer(const char* commodityKey, const char* storeSection);

    Observable<bool> _isShown, _isEnabled, _isAlternativeMode, _isRedeemingReward, _canClick, _canClickXP;
    Observable<Action<>> _navigateCoins{{this, &RewardHeaderVM::NavigateCoins}};
    Observable<Action<>> _navigateGems{{this, &RewardHeaderVM::NavigateGems}};
    Observable<Action<>> _navigateTickets{{this, &RewardHeaderVM::NavigateTickets}};
    Observable<Action<>> _navigateXP{{this, &RewardHeaderVM::NavigateXP}};
    const Ref<RewardGemSaleModel> _gemSale = Make<RewardGemSaleModel>();
    bool _isFaded = false;
    Connection _promoConnection;
};

}
