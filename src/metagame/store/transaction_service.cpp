/*
 * Takes a purchase from its start to the server's answer and picks it up again after an
 * interruption. Buy() sends real money through AnnouncePurchase(), Pay() and RedeemPayment(), and
 * the other kinds through RedeemCurrency(). What joins these steps is a map of requests on disk:
 * an entry is written before the step that could be cut off and removed once the outcome is
 * settled. Recover() first ties unconfirmed payments to entries, then sends again those that can
 * be sent. AbandonPurchase() reads the same entry to decide whether a purchase can still be
 * cancelled.
 */
#include "metagame/store/transaction_service.h"

#include "base/awaited.h"
#include "base/guid.h"
#include "base/numbers.h"
#include "base/unicode.h"
#include "framework/mvvm/measured_step.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/purchases.h"
#include "metagame/api/records/settings.h"
#include "metagame/store/iap_service.h"
#include "metagame/store/store_listing_service.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/ledger_entry_types.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/disk_based_cache.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

using enum IAPResponseStatus;

namespace {

// Stands for the receipt and its signature in purchases that aren't paid with money.
constexpr const char* NoReceipt = "_";
// Replaces that signature when the player has cancelled the purchase. The server may have got it before.
constexpr const char* CancelledSignature = "cancelled";

// The requests that the server hasn't answered yet, by the client's transaction id. They are kept on disk. A
// request without a TransactionId still waits for its payment.
namespace OpenTransactions {

using Map = OrderedMap<Text, Ref<HarbixPurchaseRequest>>;

CacheKey Key() {
    return {CacheKey::AppNamespace, "transactions", 1};
}
// Returns the map by value, so a loop over the result may call Save() or Remove() without
// disturbing itself. A change to the returned map reaches the disk only through Save().
Map LoadAll() {
    return Service<DiskBasedCache>()->Get<Map>(Key());
}

// Reads the whole map, changes one entry and writes the map back. A null request removes the
// entry.
void Save(const Text& id, const Ref<HarbixPurchaseRequest>& request) {
    auto transactions = LoadAll();
    if (request) {
        transactions.Set(id, request);
    } else {
        transactions.Remove(id);
    }
    Service<DiskBasedCache>()->Set(Key(), transactions);
    // Flushed at once, so that the entry outlives a game that is stopped during the payment or
    // request that follows.
    Service<LocalStorage>()->FlushToDisk();
}

void Remove(const Text& id) {
    Save(id, nullptr);
}

// An open purchase of this listing with currency, unless the player has cancelled it. Null if there is none.
Ref<HarbixPurchaseRequest> FindForCurrency(const Text& listingName) {
    for (auto& [id, request] : LoadAll()) {
        // A request that still waits for a payment has no signature yet, and a paid one has that
        // of its receipt, so neither matches.
        if (request->StoreListingName == listingName && request->StoreReceiptSignature == NoReceipt) {
            return request;
        }
    }
    return nullptr;
}

}

// Copies the purchase state when it is built, so later changes to the transaction don't alter the
// event. The states must therefore be updated before the event is made.
struct ClientPurchaseEvent final : AnalyticsEvent {
    explicit ClientPurchaseEvent(const PurchaseTransaction& transaction)
        : _item(transaction.ItemModel), _state(transaction.PurchaseState) {
        IncrementValue = true;
    }
    Text GetAnalyticsEventName() const override {
        return ToLower(Concat("purchase_", EnumName(_item->PurchaseType), '_', EnumName(_state)));
    }
    Value::Map ToEventSpec() const override {
        return {{"purchase_type", _item->PurchaseType}, {"amount", _item->FirstDebitQuantity()},
            {"currency", Currency()}, {"listing", _item->ListingId}, {"sku", _item->Sku}};
    }
    // The indices are in lower case, while ToEventSpec() keeps the currency and the listing as
    // they are written.
    std::vector<Text> GetEventIndices() const override {
        return {GetAnalyticsEventName(), ToLower(EnumName(_item->PurchaseType)), ToLower(Currency()),
            ToLower(_item->ListingId)};
    }
    Value GetDefaultValue() const override { return Concat(_item->FirstDebitQuantity()); }
    bool TrackMarketing() const override { return true; }

private:
    Text Currency() const { return _item->FirstDebit().CommodityKey.Or("USP"); }
    Ref<PurchaseItemModel> _item;
    PurchaseState _state;
};

// Turns the callback of a network request into something a routine can await. The request is
// queued before the function returns, so a caller may also ignore the result, as UpdateState()
// does.
template <class R>
Awaited<Ref<ResponseOf<R>>> SendRequest(TypedRequest<R> request) {
    Awaited<Ref<ResponseOf<R>>> answer;
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(std::move(request), answer.Callback()));
    return answer;
}

// Fills in what all kinds of purchase share. The ids and the receipt are left to the caller: Buy()
// sets the TransactionId at once, while Pay() sets only the ClientTransactionId, which marks the
// request as waiting for its payment.
Ref<HarbixPurchaseRequest> MakeRequest(const PurchaseItemModel& item) {
    auto& data = item.InstrumentationData;
    auto request = Make<HarbixPurchaseRequest>();
    request->StoreListingName = item.Name;
    request->LedgerEntryType = data.LedgerEntryType ? ToDto(data.LedgerEntryType) : nullptr;
    request->ReferenceType = data.ReferenceType;
    request->ReferenceId = data.ReferenceId;
    // Recover() reads reference_subtype_key back as the storefront context when it builds the item
    // model again.
    request->TransactionData = {{"item_category", data.ItemCategory.Or(item.StorefrontContext)},
        {"reference_subtype_key", item.StorefrontContext}};
    // The item's own entries replace the defaults above if they have the same key. The price is
    // set after this loop, so they can't replace it.
    for (auto& [key, value] : data.TransactionData) request->TransactionData.Set(key, value);
    // The server refuses the purchase if it has another price.
    request->TransactionData.Set("price", Concat(item.FirstDebitQuantity()));
    return request;
}

}

// ---- Purchases ----

Text TransactionService::GenerateTransactionId(const PurchaseItemModel& item) {
    if (!item.IsRealMoneyPurchase()) return Guid::New().ToString();
    // Purchases within the same second need different ids, too.
    _lastSecond =
        std::max(_lastSecond + 1, int64_t(RoundEven(Clock::Instance()->ServerTime().UnixSeconds())));
    // For user "u7" and product "gems" at second 100 this gives "u7|100|gems". A second purchase
    // in that same second gets max(100 + 1, 100) = 101, and a clock that goes back doesn't repeat
    // a number either. The product must stay the last part, because AssignPayment() finds the
    // request by this ending.
    return Concat(Service<ILexaroProfileService>()->Self()->UserId, '|', _lastSecond, '|', item.Sku);
}

Routine TransactionService::Buy(Ref<PurchaseTransaction> transaction) {
    const auto item = transaction->ItemModel;
    // A Pay() that was stopped while it waited for the store never reached its own reset of this
    // flag.
    _isPaying = false;
    transaction->TransactionId = GenerateTransactionId(*item);
    if (item->IsRealMoneyPurchase()) {
        co_await AnnouncePurchase(transaction);
        // Without INITIALIZED the store's payment is never started, so the player isn't charged
        // for a purchase that the server hasn't opened.
        if (transaction->TransactionState == TransactionState::INITIALIZED) co_await Pay(transaction);
        co_return;
    }
    // If an earlier request for this listing is still open, it is sent again, so the player pays only once.
    if (auto openRequest =
            item->IsCurrencyPurchase() ? OpenTransactions::FindForCurrency(item->Name) : nullptr) {
        // The transaction takes over the old id, because RedeemCurrency() removes the saved entry
        // by the transaction's id.
        transaction->TransactionId = openRequest->TransactionId;
        co_await RedeemCurrency(transaction, openRequest);
        co_return;
    }
    auto request = MakeRequest(*item);
    // Set from the start, unlike in Pay(), because no payment has to arrive first. Recover() skips
    // requests without it.
    request->TransactionId = transaction->TransactionId;
    request->StoreReceiptData = request->StoreReceiptSignature = NoReceipt;
    // Saved first, because the player may have watched a video for this purchase already.
    OpenTransactions::Save(transaction->TransactionId, request);
    co_await AnnouncePurchase(transaction);
    // A purchase with currency always passes, as AnnouncePurchase() sets this state without asking
    // the server. For the other kinds it depends on the server's answer.
    if (transaction->TransactionState == TransactionState::INITIALIZED) {
        co_await RedeemCurrency(transaction, request);
    } else {
        OpenTransactions::Remove(transaction->TransactionId);
    }
}

// Counts every saved request of the listing, including cancelled ones and those that wait for a
// payment, which FindForCurrency() leaves out.
bool TransactionService::IsOpen(const Text& listingName) {
    const auto transactions = OpenTransactions::LoadAll();
    return std::ranges::any_of(
        transactions, [&](auto& entry) { return entry.second->StoreListingName == listingName; });
}

// Decides by the saved request. With a store receipt the player has paid, so the purchase is left
// to Recover(). Without a TransactionId, or without an entry, there is nothing to take back from
// the server. Otherwise the request may already have reached the server and has to be marked as
// cancelled.
void TransactionService::AbandonPurchase(PurchaseTransaction& transaction) {
    const auto request = OpenTransactions::LoadAll().Get(transaction.TransactionId);
    const bool mayBeSent = request && !request->TransactionId.Empty();
    if (mayBeSent && request->StoreReceiptData != NoReceipt) {
        transaction.UpdateStates(TransactionState::PENDING_RECOVERY, PurchaseState::CHARGED);
        // Pay() was stopped before it could report the payment.
        for (auto& payment : _iap->UnconfirmedPayments()) {
            if (payment.TransactionId != request->TransactionId) continue;
            TrackPurchaseEvent(transaction, {PURCHASE_SUCCESS, /*Message=*/nullptr, payment});
        }
        return;
    }
    transaction.UpdateStates(TransactionState::RESOLVED, PurchaseState::CANCELED);
    // An entry that waits for a payment stays on disk, so a payment that still arrives can be
    // matched by AssignPayment().
    if (!mayBeSent) return;
    // The entry is marked instead of removed, because only the server knows whether the purchase
    // went through; Recover() asks it. The mark also hides the entry from FindForCurrency(), so
    // buying the listing again starts a new request.
    request->StoreReceiptSignature = CancelledSignature;
    OpenTransactions::Save(transaction.TransactionId, request);
    if (_currencyRequest) _currencyRequest->Cancel();
}

// Announces a purchase to the server, so that the player doesn't pay money while there is no server.
// Purchases with currency don't need this.
Routine TransactionService::AnnouncePurchase(Ref<PurchaseTransaction> transaction) {
    const MeasuredStep step(Concat("TransactionService.InitTransaction_",
        transaction->ItemModel->IsRealMoneyPurchase() ? "IAP " : "IAC ", transaction->ItemModel->ListingId));
    if (transaction->ItemModel->IsCurrencyPurchase()) {
        transaction->TransactionState = TransactionState::INITIALIZED;
        co_return;
    }
    auto request = Make<PurchaseInitRequest>();
    request->ClientTransactionId = transaction->TransactionId;
    auto answer = co_await SendRequest(Api::OpenTransaction(request));
    // Without data the transaction keeps the states it had.
    if (auto state = answer->Data) {
        transaction->UpdateStates(state->TransactionState, state->PurchaseState, state->RedemptionState);
    }
}

// Pay() handles success and deferral before it calls this, so only failures get here. Those
// without a case of their own become FAILED_ERROR.
static PurchaseState StateAfterFailure(IAPResponseStatus status) {
    switch (status) {
        case PURCHASE_CANCEL: return PurchaseState::CANCELED;
        case PURCHASE_FAIL_PAYMENT_DECLINED: return PurchaseState::FAILED_CANNOT_AFFORD;
        case PRODUCT_SKU_FAIL: return PurchaseState::PURCHASE_FAILED_PRODUCT_UNAVAILABLE;
        default: return PurchaseState::FAILED_ERROR;
    }
}

Routine TransactionService::Pay(Ref<PurchaseTransaction> transaction) {
    using enum PurchaseState;
    const Text id = transaction->TransactionId;
    // Checked before the request is saved, so there is no entry to remove on this path.
    if (!_iap->IsAvailable()) {
        co_return UpdateState(
            *transaction, TransactionState::INITIALIZED, PURCHASE_FAILED_PLATFORM_UNAVAILABLE);
    }

    auto request = MakeRequest(*transaction->ItemModel);
    request->ClientTransactionId = id;
    // Saved before the store is asked for money. If the game ends during the payment, this entry
    // still tells which listing and price the payment was for.
    OpenTransactions::Save(id, request);
    Awaited<IAPResponse> payment;
    std::optional<MeasuredStep> step("IAPService.Purchase " + id);
    _iap->Purchase(transaction->ItemModel->Sku, transaction->ItemModel->DisplayName(), payment.Callback());
    _isPaying = true;
    const IAPResponse response = co_await payment;
    _isPaying = false;
    // Ends the measurement here, so that it covers the store's part but not the redemption.
    step.reset();
    transaction->Message = response.Message;

    // The entry stays without a TransactionId, so that Recover() can assign the payment when it
    // arrives later.
    if (response.Status == PURCHASE_DEFERRED) {
        co_return UpdateState(
            *transaction, TransactionState::PENDING_REDEMPTION, CHARGED, RedemptionState::PENDING);
    }
    if (response.Status == PURCHASE_SUCCESS) {
        // The payment may come from an earlier attempt, whose request isn't needed any more.
        for (auto& [otherId, other] : OpenTransactions::LoadAll()) {
            if (other->TransactionId == response.Payment.TransactionId) OpenTransactions::Remove(otherId);
        }
        UnpackReceipt(response.Payment, *request);
        // From here on the entry holds the receipt. Recover() can redeem it without the store's
        // dialog, and AbandonPurchase() treats the purchase as paid.
        OpenTransactions::Save(id, request);
        co_await RedeemPayment(transaction, request);
    } else {
        OpenTransactions::Remove(id);
        UpdateState(*transaction, TransactionState::RESOLVED, StateAfterFailure(response.Status));
    }
    // Comes after the redemption, so the report has the states that the server answered with.
    TrackPurchaseEvent(*transaction, response);
}

// Recover() passes a transaction that has only its id, so this must not rely on the ItemModel. The
// same goes for RedeemCurrency().
Routine TransactionService::RedeemPayment(Ref<PurchaseTransaction> transaction, Request request) {
    auto answer = co_await SendRequest(Api::BuyWithMoney(request));
    // The server may or may not have handled the receipt. The payment stays unconfirmed and the
    // entry stays saved, so Recover() sends it again.
    if (!answer->Data) {
        co_return transaction->UpdateStates(TransactionState::PENDING_RECOVERY, PurchaseState::CHARGED);
    }

    auto& state = *answer->Data->PurchaseState;
    transaction->UpdateStates(state.TransactionState, state.PurchaseState, state.RedemptionState);
    transaction->PurchaseResponse = answer->Data->PurchaseResponse;
    // Only a success or UNRECOVERABLE closes the purchase. In other states the payment and the
    // entry are kept for another attempt.
    if (!transaction->IsSuccesfulPurchase() && state.TransactionState != TransactionState::UNRECOVERABLE) {
        co_return;
    }
    // The payment is confirmed before the entry goes. In the reverse order, a stop in between
    // would leave an unconfirmed payment without its request, and AssignPayment() would have to
    // make one that lacks the listing.
    _iap->FinalizePurchase(request->TransactionId);
    OpenTransactions::Remove(transaction->TransactionId);
}

// Tells a final no from an unknown outcome. With these errors the server has decided, so the
// request can be dropped. Others, or a missing error, leave open whether the purchase went
// through.
static bool IsRefusal(const Ref<Error>& error) {
    using namespace Errors;
    for (auto* refusal : {&Economy::InsufficientFunds, &Economy::ExternalTransactionRequiredForThisPurchase,
             &Store::StoreListingNotFound, &Store::PurchaseLimitExceeded,
             &Store::DuplicatePurchaseTransaction}) {
        if (error && error->ErrorCode == refusal->ErrorCode) return true;
    }
    return false;
}

Routine TransactionService::RedeemCurrency(Ref<PurchaseTransaction> transaction, Request request) {
    const Awaited<Ref<ResponseOf<PurchaseResponse>>> awaitedAnswer;
    // Kept in a member so that AbandonPurchase() can cancel it while this routine waits.
    _currencyRequest = NetworkRequestFactory::CreateNetworkRequest(
        Api::BuyWithCurrency(request, request->TransactionId).At(NetworkRequestPriority::Alone),
        awaitedAnswer.Callback());
    Service<NetworkService>()->QueueNetworkRequest(_currencyRequest);
    const auto answer = co_await awaitedAnswer;
    if (!answer->Data && !IsRefusal(answer->Error)) {
        // UNDEFINED, because it isn't known whether the currency was taken. The entry stays for
        // Recover() or the next Buy() of this listing.
        co_return transaction->UpdateStates(TransactionState::PENDING_RECOVERY, PurchaseState::UNDEFINED);
    }

    transaction->PurchaseResponse = answer->Data;
    if (answer->Data) {
        transaction->UpdateStates(
            TransactionState::RESOLVED, PurchaseState::CHARGED, RedemptionState::REDEEMED);
    } else {
        // Each refusal ends as FAILED_ERROR, whichever error it was. Recover() recognises refusals
        // by this state.
        transaction->UpdateStates(TransactionState::RESOLVED, PurchaseState::FAILED_ERROR);
    }
    OpenTransactions::Remove(transaction->TransactionId);
}

// ---- Interrupted purchases ----

// Assigns a payment to the last purchase of its product that still waits for one. If there is none, the
// payment gets a new request, and the server goes by the receipt.
void TransactionService::AssignPayment(const StorePayment& payment) {
    auto matchingRequest = Make<HarbixPurchaseRequest>();
    matchingRequest->ClientTransactionId = Guid::New().ToString();
    for (auto& [id, request] : OpenTransactions::LoadAll()) {
        // The payment already has its request, from Pay() or an earlier Recover(). A second one
        // would redeem the same receipt twice.
        if (request->TransactionId == payment.TransactionId) return;
        // The separator is part of the comparison, so a payment for "gems" matches "u7|100|gems"
        // but not "u7|100|big_gems". The loop goes on after a match, so a later one replaces it.
        if (request->TransactionId.Empty() && id.View().ends_with(Concat('|', payment.ProductId))) {
            matchingRequest = request;
        }
    }
    UnpackReceipt(payment, *matchingRequest);
    // Pay() saved the request under the same id, so this replaces the waiting entry instead of
    // adding another.
    OpenTransactions::Save(matchingRequest->ClientTransactionId, matchingRequest);
}

// Payments are assigned first, so that the loop below can redeem them in the same run.
Routine TransactionService::Recover() {
    for (auto& payment : _iap->UnconfirmedPayments()) AssignPayment(payment);
    for (auto& [id, request] : OpenTransactions::LoadAll()) {
        if (request->TransactionId.Empty()) continue;
        if (request->StoreReceiptSignature == CancelledSignature) {
            auto cancel = Make<PurchaseStateUpdateRequest>();
            cancel->ClientTransactionId = id;
            const auto answer = co_await SendRequest(Api::CloseTransaction(cancel));
            // Without an answer the marked entry stays, and the next Recover() asks again.
            if (!answer->Data) continue;
            if (answer->Data->PurchaseState != PurchaseState::CHARGED) {
                OpenTransactions::Remove(id);
                continue;
            }
            // The server had completed the purchase before it was cancelled, so the player gets the goods.
        }
        auto transaction = Make<PurchaseTransaction>();
        transaction->TransactionId = id;
        // AbandonPurchase() changes only the signature, so a cancelled purchase that was charged
        // after all still has NoReceipt here and takes the currency path.
        if (request->StoreReceiptData == NoReceipt) {
            co_await RedeemCurrency(transaction, request);
        } else {
            co_await RedeemPayment(transaction, request);
        }

        const bool isRefused = transaction->PurchaseState == PurchaseState::FAILED_ERROR;
        // Purchases that are still undecided aren't announced.
        if (!isRefused && !transaction->IsSuccesfulPurchase()) continue;
        Service<StoreListingService> listings;
        // The listing in the response comes first, because a request that AssignPayment() made for
        // an unmatched payment has no listing name to search for.
        const auto listing = transaction->PurchaseResponse
            ? transaction->PurchaseResponse->PurchasedStoreListing
            : listings->FindListing(request->StoreListingName);
        if (!listing) continue;
        transaction->ItemModel = listings->GeneratePurchaseItemModel(
            request->TransactionData.Get("reference_subtype_key"), *listing, listing->Name);
        OnRecovered.Raise(transaction);
    }
}

// ---- Reports ----

void TransactionService::UpdateState(PurchaseTransaction& transaction, TransactionState transactionState,
    PurchaseState purchaseState, RedemptionState redemptionState) {
    transaction.UpdateStates(transactionState, purchaseState, redemptionState);
    auto request = Make<PurchaseStateUpdateRequest>();
    request->ClientTransactionId = transaction.TransactionId;
    // The answer isn't awaited, so the local state stands whether or not the server replies.
    SendRequest(Api::CloseTransaction(request));
    AnalyticsModule().Publish(ClientPurchaseEvent(transaction));
}

// The price in the smallest unit of its currency, such as cents.
static int GetLocalPaymentIntQuantity(const IAPItemModel& product) {
    const auto unitsPerCurrency = Settings::LocalPaymentConversion();
    // A price of 4.99 with a conversion of 100 gives 499, and a price of 500 with a conversion of
    // 1 stays 500. A currency whose setting isn't a number counts as 100.
    return (product.localizedPrice *
        ParseNumber<int>(unitsPerCurrency.Get(product.isoCurrencyCode)).value_or(100))
        .ToInt();
}

// Needs a transaction with an ItemModel. Success is judged by the transaction and not by the
// store's response, so a payment that the store accepted can still be reported as failed, with the
// transaction state as its error. If the store doesn't know the product, the local amount is 0 and
// its currency is empty.
void TransactionService::TrackPurchaseEvent(
    const PurchaseTransaction& transaction, const IAPResponse& response) {
    auto& item = *transaction.ItemModel;
    auto* product = _iap->Product(item.Sku);
    const bool success = transaction.IsSuccesfulPurchase();
    Service<IAnalyticsEventApi>()->TrackPayment({
        {"success", success},
        {"error", success ? Text("") : EnumName(transaction.TransactionState)},
        {"payment_type", "one_time"},
        {"amount_us", item.FirstDebitQuantity()},
        {"amount_local", product ? GetLocalPaymentIntQuantity(*product) : 0},
        {"local_currency_type", product ? product->isoCurrencyCode : ""},
        {"store_sku", item.Sku},
        {"game_sku", item.Name},
        {"payment_id", PaymentId(response.Payment)},
        {"iap_response_status", response.Status},
        {"purchase_type", item.PurchaseType},
        {"purchase_state", transaction.PurchaseState},
        {"transaction_state", transaction.TransactionState},
        {"redemption_state", transaction.RedemptionState},
        {"special", item.OnSale ? "sale" : ""},
        {"special_id", ""},
        {"number_of_retries", "0"},
        {"context", item.StorefrontContext},
    });
}

}
