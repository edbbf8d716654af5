#include "spare/gems_for_ad.h"

#include "framework/shell/api/reward_service.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

void AdForGemsModel::SetPurchaseItem(const Ref<PurchaseItemModel>& item) {
    PurchaseItem = Make<StoreItemModel>(item);
    RaiseChange();
}

void GetGemsWithAdVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _canWatch, _isInCooldown, _endTime, _watchAd);
    ViewModel::Fields(binder);
}

void GetGemsWithAdVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _changes.Clear();
    _changes += Model()->PurchaseItem->OnChange([this] { Refresh(); });
    _changes +=
        DomainEvents::RegisterDomainEventHandler<RewardedVideoLoadedAdEvent>([this](auto&) { Refresh(); });
    Refresh();
}

void GetGemsWithAdVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _changes.Clear();
    _countersHeld = {};
    _isWatching = false;
}

void GetGemsWithAdVM::Refresh() {
    auto& offer = *Model()->PurchaseItem;
    _endTime.Set(offer.NextAvailableTime());
    _isInCooldown.Set(offer.State() == ProductState::LIMIT_REACHED);
    const bool canWatch =
        offer.State() == ProductState::READY && Service<IAdsService>()->IsRewardedVideoLoaded();
    if (canWatch && !_canWatch) offer.ReportVideoShown();
    _canWatch.Set(canWatch);
}

// Plays the video. The header's counters stay as they are until the gems have reached them.
void GetGemsWithAdVM::Watch() {
    if (!_canWatch) return;
    if (std::exchange(_isWatching, true)) return;
    if (auto& tell = Model()->OnWillWatchAd) tell();
    _countersHeld = Service<IRewardService>()->HoldCounters();
    auto purchase = Make<LexaroPurchaseModel>(Model()->PurchaseItem->PurchaseModel);
    purchase->HasToShowConfirmation = false;
    purchase->AddCallback({this, &GetGemsWithAdVM::OnWatched});
    Service<ILexaroPurchaseService>()->Buy(purchase);
}

void GetGemsWithAdVM::OnWatched(Ref<PurchaseTransaction> transaction) {
    if (!std::exchange(_isWatching, false)) return;  // the button has since been unbound from this offer
    const auto model = Model();
    const bool isPaid = transaction->IsSuccesfulPurchase();
    if (model->OnAdWatched) model->OnAdWatched(isPaid);
    if (isPaid) {
        FlyUp();
    } else {
        _countersHeld = {};
    }
    if (isPaid && model->OnAdPurchased) model->OnAdPurchased(transaction);
    Refresh();
}

// Flies up the rewards. Of the gems, only the square root of their number flies: there may be a hundred.
void GetGemsWithAdVM::FlyUp() {
    RewardConfig flight;
    flight.Source = Place()->WorldPosition();
    flight.Callback = {this, &GetGemsWithAdVM::OnArrived};
    for (auto& reward : Model()->PurchaseItem->RewardCommodities) {
        if (reward->IsChest()) continue;
        flight.CommodityKeys.push_back(reward->CommodityKey);
        flight.Counts.push_back(
            reward->CommodityKey == "Gems" ? int(std::sqrt(reward->Quantity)) : reward->Quantity);
    }
    if (flight.CommodityKeys.empty()) {
        OnArrived();
    } else {
        Service<IRewardService>()->FlyUp(flight);
    }
}

// Called for each kind of commodity that has arrived. Only the first call counts.
void GetGemsWithAdVM::OnArrived() {
    if (!_countersHeld) return;
    _countersHeld = {};
    if (auto& tell = Model()->OnFlyUpFinished) tell();
}

}
