/*
 * Loads the store item of the free pack and answers from it whether the player can still get the
 * pack. The item stays null until Load has finished, and HasFreePack covers that case for the
 * functions that build on it.
 */
#include "metagame/collections/collections_ftue.h"

#include "base/awaited.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/store_front_contexts.h"

namespace Lexaro {

bool TryStartCollectionsTutorial(FtueSequences sequence) {
    return Service<ITriggerService>()->CheckTrigger(sequence, /*callback=*/nullptr, /*allowDynamic=*/false);
}

Wait TutorialEnd() {
    // Ends at once if no tutorial is running.
    return Until([] { return !Service<ITriggerService>()->FtueRunning(); });
}

Routine CollectionsFtueController::Load() {
    const Text listing = Settings::CollectionsFreePackStoreListingId();
    // Without a listing the item stays null, so HasFreePack returns false.
    if (listing.Empty()) co_return;
    const Awaited<Ref<PurchaseItemModel>> item;
    Service<ILexaroPurchaseService>()->GetSingleProduct(
        StoreFrontContexts::CollectionsFtuePack, listing, item.Callback());
    _freePackItemModel = co_await item;
}

bool CollectionsFtueController::HasFreePack() const {
    return _freePackItemModel && !_freePackItemModel->IsPurchaseLimitReached();
}

bool CollectionsFtueController::CanPurchaseFTUEPack() const {
    return HasFreePack() && !Service<ITriggerService>()->FtueRunning();
}

void CollectionsFtueController::MarkFreePackUsed() {
    // Raises the count in the loaded item, without a purchase. The check also keeps a null item
    // from being used.
    if (HasFreePack()) _freePackItemModel->ItemLimit->IncreasePurchaseCount();
}

void CollectionsFtueController::BuyFtuePack(Action<Ref<PurchaseTransaction>> callback) {
    auto purchase = Make<LexaroPurchaseModel>(_freePackItemModel);
    purchase->HasToShowConfirmation = false;
    purchase->AddCallback(std::move(callback));
    Service<ILexaroPurchaseService>()->Buy(purchase);
}

}
