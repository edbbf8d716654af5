// A button outside the store that pays with a video. What it brings flies up from there, and it says when the next one comes.
#pragma once
#include "framework/mvvm/view_model.h"
#include "metagame/store/store_models.h"

namespace Lexaro {

struct AdForGemsModel : ModelBase {
    Ref<StoreItemModel> PurchaseItem;  // costs a video

    // For its owner; each may be missing.
    Action<> OnWillWatchAd, OnFlyUpFinished;
    Action<bool> OnAdWatched;  // and paid with it
    Action<Ref<PurchaseTransaction>> OnAdPurchased;

    void SetPurchaseItem(const Ref<PurchaseItemModel>& item);
};

class GetGemsWithAdVM final : public ViewModel<AdForGemsModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void Refresh();
    void Watch();
    void OnWatched(Ref<PurchaseTransaction> transaction);
    void FlyUp();
    void OnArrived();

    Observable<bool> _canWatch, _isInCooldown;
    Observable<std::optional<DateTime>> _endTime;
    Observable<Action<>> _watchAd{{this, &GetGemsWithAdVM::Watch}};
    bool _isWatching = false;
    Connection _countersHeld;  // until the gems have arrived
    Connections _changes;
};

}
