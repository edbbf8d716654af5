// The way into a level, in the lobby and after a lost one: a button, or for who has no hearts, new ones for gems or a video.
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

    // `onPlay` also follows a purchase. It takes the place of the last screen's.
    void Init(Action<> onPlay, bool hasPendingGame);
    void Play() const { _onPlay(); }
    void PurchaseGemBypass() { Buy(_gemProduct); }
    void PurchaseRewardedBypass() { Buy(_rewardedProduct); }
    void UpdateModel();
    void ForgetProducts() { _gemProduct = _rewardedProduct = nullptr; }  // their limits are a player's

private:
    void TakeProducts(const ILexaroPurchaseService::Products& products);
    void Buy(const Ref<PurchaseItemModel>& product);

    Action<> _onPlay;
    Ref<PurchaseItemModel> _gemProduct, _rewardedProduct;
};

}
