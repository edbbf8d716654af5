// The buttons that lead into a level, in the lobby and after a lost level. Players without hearts can get new
// ones for gems or for watching a video.
#pragma once
#include "framework/mvvm/view_model.h"
#include "metagame/api/purchase_service.h"

namespace Lexaro {

struct AdventuresPlayModel : ModelBase {
    Text EntryCost = "0";  // in gems
    bool CanBuyHearts = false, IsRewardedVideoAvailable = false;
    bool HasPendingGame = false;
};

class AdventuresPlayController final : public IController, public Tracked {
public:
    const Ref<AdventuresPlayModel> PlayModel = Make<AdventuresPlayModel>();

    // Called by each screen that shows the buttons. `onPlay` is also called after a purchase.
    void Init(Action<> onPlay, bool hasPendingGame);
    void Play() { _onPlay(); }
    void PurchaseGemBypass() { Buy(_gemProduct); }
    void PurchaseRewardedBypass() { Buy(_rewardedProduct); }
    void UpdateModel();
    // Has to be called when the player changes, because the products contain the player's purchase limits.
    void ClearProducts() { _gemProduct = _rewardedProduct = nullptr; }

private:
    void SetProducts(const ILexaroPurchaseService::Products& products);
    void Buy(const Ref<PurchaseItemModel>& product);

    Action<> _onPlay;
    Ref<PurchaseItemModel> _gemProduct, _rewardedProduct;
};

}
