/*
 * Pays for an entry in the first way that works: a free entry, the main cost, an ad, then the
 * fallback cost. TryToPay for a single cost returns true if it has paid or shown an upsell, and
 * that ends the search. The event behind _event supplies the prices and is told the outcome. If no
 * way works, it gets OnNoActionTaken.
 */
#include "metagame/api/entry_purchase_module.h"

#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// Zero or less if the player owns enough. A cost of 10 gives 6 if the player owns 4, and -15 if
// the player owns 25.
static int MissingAmount(const PurchaseCommodityModel& cost) {
    return cost.Quantity - Service<ILexaroProfileService>()->GetInventory(cost.CommodityKey);
}

// The pointer to a member selects which cost of the model to check. Only the inventory counts
// here, not a free entry or an ad.
bool EntryPurchaseModule::CheckCanPay(PurchaseCommodityModel EntryPurchaseModel::* cost) const {
    auto model = _event.GetEntryPurchaseModel();
    return model && MissingAmount(*model.*cost) <= 0;
}

void EntryPurchaseModule::TryToPay() {
    using Event = IEntryPurchaseDelegate;
    const auto model = _event.GetEntryPurchaseModel();
    if (!model) {
        Log::Error("EntryPurchaseModule trying to pay with a null purchase model");
        return _event.OnNoActionTaken();
    }
    if (model->HasFreeEntry) {
        _event.ConsumeFreeEntry();
        _event.DoPaidAction();
        return;
    }
    const Text& fromPath = model->UpsellNavigationFromString;
    const bool isMainCostHandled = TryToPay(model->MainCost, model->ShouldShowMainUpsell, fromPath,
        &Event::OnMainCostPaid, &Event::OnMainUpsellShown);
    // An upsell for the main cost also ends the search, so the ad and the fallback cost are
    // reached only if that upsell is turned off or there is no main cost.
    if (isMainCostHandled) return;
    if (_event.TryToPayWithAd()) return;
    const bool isFallbackHandled = TryToPay(model->FallbackCost, model->ShouldShowFallbackUpsell, fromPath,
        &Event::OnFallbackCostPaid, &Event::OnFallbackUpsellShown);
    if (isFallbackHandled) return;
    _event.OnNoActionTaken();
}

bool EntryPurchaseModule::TryToPay(const PurchaseCommodityModel& cost, bool showUpsell, const Text& fromPath,
    EventHook onCostPaid, EventHook onUpsellShown) {
    if (cost.CommodityKey.Empty()) return false;  // the event has no such price
    if (MissingAmount(cost) <= 0) {
        (_event.*onCostPaid)();
        _event.DoPaidAction();
        DomainEvents::Raise(LocalInventoryEvent{.Debits{cost}});
        return true;
    }
    // Tells the caller to go on to the next way of paying.
    if (!showUpsell) return false;
    Service<ILexaroPurchaseService>()->DisplayUpsell(cost.CommodityKey, MissingAmount(cost), fromPath);
    (_event.*onUpsellShown)();
    return true;
}

}
