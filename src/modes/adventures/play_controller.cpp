/*
 * Fills the play model from two store products and runs the purchases that end in a new level.
 * Init stores the callback and requests the products, SetProducts sorts them by listing, and
 * UpdateModel turns them into what the buttons show. A successful purchase goes through Play to
 * the same callback as a plain click.
 */
#include "modes/adventures/play_controller.h"

#include "modes/adventures/hearts.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

void AdventuresPlayController::Init(Action<> onPlay, bool hasPendingGame) {
    _onPlay = std::move(onPlay);
    PlayModel->HasPendingGame = hasPendingGame;
    UpdateModel();
    // One product is enough to skip the request. They stay until ClearProducts.
    if (_gemProduct || _rewardedProduct) return;
    Service<ILexaroPurchaseService>()->GetProducts(
        StoreFrontContexts::CooldownBypassAdventures, [self = Weak(this)](const auto& products) {
            if (self) self->SetProducts(products);
        });
}

void AdventuresPlayController::SetProducts(const ILexaroPurchaseService::Products& products) {
    auto givesHearts = [](auto& product) {
        return product->QuantityCredited(AdventuresHeartsController::COMMODITY) > 0;
    };
    // Also true for an empty list, so nothing is stored then and the next Init asks again.
    if (std::ranges::none_of(products, givesHearts)) {
        return Log::Warn("No heart item found for adventures bypass!");
    }
    for (auto& product : products) {
        if (product->ListingId == "bypass") {
            _rewardedProduct = product;
        } else if (product->ListingId == "gemsBypass") {
            _gemProduct = product;
        } else {
            Log::Error("Undefined adventures bypass store listing", {{"listing_id", product->ListingId}});
        }
    }
    UpdateModel();
}

// Can run before the products arrive: the cost is then "0" and both offers are off.
void AdventuresPlayController::UpdateModel() {
    PlayModel->CanBuyHearts = bool(_gemProduct);
    PlayModel->EntryCost = Concat(_gemProduct ? _gemProduct->FirstDebitQuantity() : 0);
    PlayModel->IsRewardedVideoAvailable = _rewardedProduct && !_rewardedProduct->IsPurchaseLimitReached() &&
        Service<IAdsService>()->IsRewardedVideoEligible(AdsPlacement::ADVENTURES_COOLDOWN_REWARDED);
    PlayModel->RaiseChange();
}

void AdventuresPlayController::Buy(const Ref<PurchaseItemModel>& product) {
    // Null until the products have arrived, so an early click does nothing.
    if (!product) return;
    auto purchase = Make<LexaroPurchaseModel>(product);
    purchase->HasToShowConfirmation = false;
    purchase->AddCallback([self = Weak(this)](const Ref<PurchaseTransaction>& transaction) {
        // After a failed purchase the screen stays as it is, and the player can try again.
        if (!self || !transaction->IsSuccesfulPurchase()) return;
        self->UpdateModel();
        self->Play();
    });
    Service<ILexaroPurchaseService>()->Buy(purchase);
}

}
