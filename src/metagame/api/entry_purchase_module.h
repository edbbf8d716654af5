// Pays the entry to an event with the first of these that the player has: a free entry, the main currency, an advert, the
// fallback currency. Only this device's counters follow; the event's own request spends it on the server.
#pragma once
#include "metagame/api/local_inventory_event.h"

namespace Lexaro {

struct EntryPurchaseModel {
    bool HasFreeEntry = false;
    PurchaseCommodityModel MainCost{}, FallbackCost{};
    // who is short of it is offered more, and nothing else is tried
    bool ShouldShowMainUpsell = false, ShouldShowFallbackUpsell = false;
    Text UpsellNavigationFromString{};
};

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
    virtual bool TryToPayWithAd() { return false; }  // true: it has begun
};

class EntryPurchaseModule {
public:
    explicit EntryPurchaseModule(IEntryPurchaseDelegate& event) : _event(event) {}

    void TryToPay();
    bool CheckCanPayMainCurrency() const { return CheckCanPay(&EntryPurchaseModel::MainCost); }
    bool CheckCanPayFallbackCurrency() const { return CheckCanPay(&EntryPurchaseModel::FallbackCost); }

private:
    using Told = void (IEntryPurchaseDelegate::*)();
    bool CheckCanPay(PurchaseCommodityModel EntryPurchaseModel::* cost) const;
    bool TryToPay(const PurchaseCommodityModel& cost, bool showUpsell, const Text& from, Told onCostPaid,
        Told onUpsellShown);

    IEntryPurchaseDelegate& _event;
};

}
