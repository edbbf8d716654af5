// What the player is asked before a purchase, told after it, and offered when he can't pay.
#pragma once
#include "metagame/store/upsell.h"

namespace Harbix {
class IPopupsService;
}

namespace Lexaro {

class LexaroPurchaseMessaging final : public BaseService {
public:
    // For the purchases with this trigger; without one, for all others.
    void RegisterOutOfCommodityPopup(const Text& trigger, const CurrencyUpsellBasePopupConfig& config);
    void DisplayIACCannotAfford(const Text& commodityKey, int missing, const Text& from, const Text& trigger);

    bool ShouldShowPrePurchaseConfirmation(const PurchaseItemModel& item) const;
    void AskBeforePurchase(const Ref<PurchaseItemModel>& item, Answer<bool> agreed);  // only when it is dear
    void DisplayConfirmation(const Ref<PurchaseTransaction>& transaction);
    // of one that has not succeeded
    void DisplayError(const PurchaseTransaction& transaction, const Action<>& retry);

private:
    void Init() override;

    OrderedMap<Text, OrderedMap<Text, CurrencyUpsellBasePopupConfig>> _upsells;  // by commodity and trigger
    PurchaseTransaction _failed;  // the last, for its popup
    Service<IPopupsService> _popups;
};

}
