// The popups around a purchase: a question before it, a confirmation or an error after it, and an offer for
// players who can't pay.
#pragma once
#include "metagame/store/upsell.h"

namespace Harbix {
class IPopupsService;
}

namespace Lexaro {

class LexaroPurchaseMessaging final : public BaseService {
public:
    // Sets the offer for players who lack `config.CommodityKey` in a purchase with this trigger. The offer
    // for NO_TRIGGER_SPECIFIED is used with all triggers that have none of their own.
    void RegisterOutOfCommodityPopup(const Text& trigger, const CurrencyUpsellBasePopupConfig& config);
    // Shows that offer, or an error message if there is none.
    void DisplayIACCannotAfford(
        const Text& commodityKey, int missing, const Text& fromPath, const Text& trigger);

    bool ShouldShowPrePurchaseConfirmation(const PurchaseItemModel& item) const;
    // Asks the player if the purchase is expensive or has a new price. Otherwise answers with true at once.
    void RequestPurchaseConfirmation(const Ref<PurchaseItemModel>& item, Answer<bool> onDecided);
    void DisplayConfirmation(const Ref<PurchaseTransaction>& transaction);
    // Tells the player why a purchase hasn't succeeded. Shows nothing if the player has cancelled it.
    void DisplayError(const PurchaseTransaction& transaction, const Action<>& retry);

private:
    void Init() override;

    // By commodity, then by trigger.
    OrderedMap<Text, OrderedMap<Text, CurrencyUpsellBasePopupConfig>> _upsells;
    PurchaseTransaction _failedPurchase;  // the last purchase that has failed, for the error popup
    Service<IPopupsService> _popups;
};

}
