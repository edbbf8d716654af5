// Pays the entry to an event. It tries a free entry, the main currency, an advert and the fallback currency,
// in this order. It only updates the counts on this device. The server takes the payment when it receives the
// event's own request.
#pragma once
#include "metagame/api/local_inventory_event.h"

namespace Lexaro {

struct EntryPurchaseModel {
    bool HasFreeEntry = false;
    PurchaseCommodityModel MainCost{}, FallbackCost{};
    // If the player can't pay, the currency is offered for sale, and no other way to pay is tried.
    bool ShouldShowMainUpsell = false, ShouldShowFallbackUpsell = false;
    Text UpsellNavigationFromString{};
};

// An event whose entry the player pays. TryToPay ends with DoPaidAction when the entry is paid, with the call
// about an upsell that was shown, or with OnNoActionTaken. Once TryToPayWithAd has returned true, the event
// itself decides what follows the advert.
class IEntryPurchaseDelegate {
public:
    virtual ~IEntryPurchaseDelegate() = default;
    virtual std::optional<EntryPurchaseModel> GetEntryPurchaseModel() = 0;
    virtual void ConsumeFreeEntry() = 0;
    virtual void OnMainCostPaid() {}
    virtual void OnMainUpsellShown() {}
    virtual void OnFallbackCostPaid() {}
    virtual void OnFallbackUpsellShown() {}
    virtual void DoPaidAction() = 0;
    virtual void OnNoActionTaken() {}
    virtual bool TryToPayWithAd() { return false; }  // returns whether the attempt has begun
};

class EntryPurchaseModule {
public:
    explicit EntryPurchaseModule(IEntryPurchaseDelegate& event) : _event(event) {}

    void TryToPay();
    bool CheckCanPayMainCurrency() const { return CheckCanPay(&EntryPurchaseModel::MainCost); }
    bool CheckCanPayFallbackCurrency() const { return CheckCanPay(&EntryPurchaseModel::FallbackCost); }

private:
    using EventHook = void (IEntryPurchaseDelegate::*)();
    bool CheckCanPay(PurchaseCommodityModel EntryPurchaseModel::* cost) const;
    bool TryToPay(const PurchaseCommodityModel& cost, bool showUpsell, const Text& from, EventHook onCostPaid,
        EventHook onUpsellShown);

    IEntryPurchaseDelegate& _event;
};

}
