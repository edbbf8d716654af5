// A button outside the store that gives the player gems for watching a video. The gems fly from the button to
// their counter. The button also shows when the next video will be available.
#pragma once
#include "framework/mvvm/view_model.h"
#include "metagame/store/store_models.h"

namespace Lexaro {

struct AdForGemsModel : ModelBase {
    Ref<StoreItemModel> PurchaseItem;  // must be an offer that costs a video

    // Callbacks for the owner of the model. Each may be empty.
    Action<> OnWillWatchAd, OnFlyUpFinished;
    Action<bool> OnAdWatched;  // true if the purchase succeeded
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
    Connection _countersHeld;  // keeps the header's counters unchanged until the gems have arrived
    Connections _changes;
};

}
