/*
 * Lets a screen sell items through buttons. StoreFrontVM fetches the products of a storefront and
 * hands each PurchaseProductVM below it the one with its listing ID. A press leads through Buy and
 * PreparePurchase to ILexaroPurchaseService, and the result comes back to OnBuyFinished. The
 * button state spans this path, so a button has one purchase under way at a time.
 */
#include "metagame/store/purchase_views.h"

#include "base/culture.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/records/settings.h"
#include "metagame/store/store_models.h"

namespace Lexaro {

void SimplePurchaseButtonVM::Describe(PartFields& f) {
    PART_FIELDS(f, SimplePurchaseButtonVM, _purchaseItemModel, _purchaseTrigger, _purchaseCallback,
        _triggerLocation, _showConfirmation);
}

void SimplePurchaseButtonVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _purchaseType, _costAmount, _costIcon, _buttonState, _purchaseAction);
}

void SimplePurchaseButtonVM::OnStarted() {
    _purchaseItemModel.BindModel(
        [this](const Ref<Object>& model) { BindModel(model.As<PurchaseItemModel>()); });
}

void SimplePurchaseButtonVM::BindModel(const Ref<PurchaseItemModel>& item) {
    // Without an item, the previous one and its price stay in place.
    if (!item) return;
    _item = item;
    _purchaseType.Set(item->PurchaseType);
    _costAmount.Set(item->CostText());
    _costIcon.Set(StoreItemModel(item).CostAssetConfig);
}

void SimplePurchaseButtonVM::Buy() {
    // The state returns to READY only in OnBuyFinished. Until then further presses are dropped.
    if (!_item || _buttonState != State::READY) return;
    _purchaseTrigger.InvokeAction();
    _buttonState.Set(State::REQUESTING);
    auto purchase = Make<LexaroPurchaseModel>(
        _item, nullptr, _triggerLocation.GetValue<Text>().OrIfEmpty(NO_TRIGGER_SPECIFIED));
    purchase->HasToShowConfirmation = _showConfirmation;
    purchase->AddCallback({this, &SimplePurchaseButtonVM::OnBuyFinished});
    PreparePurchase(*purchase);
    Service<ILexaroPurchaseService>()->Buy(purchase);
}

void SimplePurchaseButtonVM::OnBuyFinished(Ref<PurchaseTransaction> transaction) {
    // The button is ready before the callback runs, so the callback may start another purchase.
    _buttonState.Set(State::READY);
    _purchaseCallback.InvokeAction(transaction);
}

// ---- Named listings ----

void PurchaseProductVM::Describe(PartFields& f) {
    SimplePurchaseButtonVM::Describe(f);
    PART_FIELDS(f, PurchaseProductVM, productListingName, purchaseType, purchaseLimit, useCustomConfirmation,
        confirmationAssetBundle, confirmationAssetName);
}

void PurchaseProductVM::Fields(ObservableBinder& binder) {
    binder.Field("localizedPrice", _costAmount);
    binder.Field("amountGranted", _amountGranted);
    binder.Field("creditIcon", _creditIcon);
    SimplePurchaseButtonVM::Fields(binder);
    // This looks up a field that the base class has just added, so it has to follow the call of
    // its Fields. The screen can use either name for the same action.
    binder.Field("purchaseAction", *binder.GetObservable("_purchaseAction"));
}

void PurchaseProductVM::Bind(const Ref<PurchaseItemModel>& item) {
    BindModel(item);
    // Only the first credit is shown, even if the item has several. N0 groups the digits, as in
    // 1,500 in English.
    _amountGranted.Set(Format("{0:N0}", item->FirstCredit().Quantity));
    _creditIcon.Set(StoreItemModel(item).Picture);
}

void PurchaseProductVM::ShowUnavailable() {
    _costAmount.Set("STORE_ITEM_UNAVAILABLE"_text.Localize());
    _amountGranted.Set("?");
}

// Each press refills the retries. A retry calls the base version of Buy instead, or the count
// would never run out.
void PurchaseProductVM::Buy() {
    _retriesLeft = Settings::IapMaxRetries();
    if (!_isSoldOut) SimplePurchaseButtonVM::Buy();
}

void PurchaseProductVM::PreparePurchase(LexaroPurchaseModel& purchase) {
    if (useCustomConfirmation) purchase.HasToShowConfirmation = false;
    // With a maximum of 2, the press and the first retry each get a Retry, while the second retry
    // finds 0 left and gets none. That makes three attempts per press.
    const bool canRetry = _retriesLeft > 0;
    --_retriesLeft;
    if (!canRetry) return;
    // The reference is weak because the purchase can outlast the screen. A retry after that does
    // nothing.
    purchase.Retry = [self = Weak(this)] {
        if (self) self->SimplePurchaseButtonVM::Buy();
    };
}

void PurchaseProductVM::OnBuyFinished(Ref<PurchaseTransaction> transaction) {
    using enum PurchaseLimitType;
    const bool isSuccessful = transaction->IsSuccesfulPurchase();
    if (isSuccessful) {
        // Only a success uses up the limit. With a limit of 2, the first leaves 1 and the button
        // goes on selling; the second leaves 0 and sells out.
        if (purchaseType == LIMITED_QTY_PURCHASE) --purchaseLimit;
        _isSoldOut =
            purchaseType == ONE_TIME_PURCHASE || (purchaseType == LIMITED_QTY_PURCHASE && purchaseLimit < 1);
    }
    if (_isSoldOut) _costAmount.Set("STORE_PURCHASED"_text.Localize());
    // PreparePurchase has switched off the usual confirmation in this case, so the popup is opened
    // here.
    if (isSuccessful && useCustomConfirmation) {
        Service<IPopupsService>()->OpenPopup(
            Make<PopupConfig>(confirmationAssetName, confirmationAssetBundle));
    }
    SimplePurchaseButtonVM::OnBuyFinished(std::move(transaction));
}

void StoreFrontVM::Describe(PartFields& f) {
    PART_FIELDS(f, StoreFrontVM, storeFrontMappingKey);
}

void StoreFrontVM::OnStarted() {
    Service<ILexaroPurchaseService>()->GetProducts(
        storeFrontMappingKey, [self = Weak(this)](const ILexaroPurchaseService::Products& products) {
            // The products may arrive after the screen has closed.
            if (!self) return;
            if (products.empty()) {
                Log::Error(
                    "StoreFront Popup Misconfigured. No matching products found for store front context!",
                    {{"sotre_front_mapping_key", self->storeFrontMappingKey}});
            }
            // Views without a matching product are marked as unavailable. If the list is empty,
            // that happens to every one of them.
            for (auto* view : self->node->GetInChildren<PurchaseProductVM>()) {
                auto found = std::ranges::find(
                    products, view->productListingName, [](auto& product) { return product->ListingId; });
                if (found != products.end()) {
                    view->Bind(*found);
                } else {
                    view->ShowUnavailable();
                }
            }
        });
}

}
