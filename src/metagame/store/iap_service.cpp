/*
 * Connects to the store, caches its prices and turns its signals into the response to a purchase.
 * Purchase remembers the product and the callback, and success, failure and deferral all end in
 * FinishPurchase, which calls back. A payment for another product raises OnUnclaimedPayment
 * instead. Nothing here confirms a payment by itself: that happens when a caller uses
 * FinalizePurchase. The functions at the end read the receipts, whose layout depends on the store.
 */
#include "metagame/store/iap_service.h"

#include "base/culture.h"
#include "base/json.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/telemetry_events.h"
#include "framework/shell/brand_controller.h"
#include "metagame/api/records/purchases.h"
#include "metagame/api/records/settings.h"
#include "sdk/config/api/config_settings_service.h"

namespace Harbix {

using enum IAPResponseStatus;
using Reason = PurchaseFailureReason;

// ---- Prices ----

static IAPServiceState StateFor(IPlatformStore::Access access) {
    using enum IPlatformStore::Access;
    if (access == Open) return IAPServiceState::AVAILABLE;
    return access == Forbidden ? IAPServiceState::BLOCKED : IAPServiceState::UNAVAILABLE;
}

void IAPService::Connect(const std::vector<Text>& initialSkus) {
    static constexpr const char* Process = "IAPService.InitEnginePurchasing";
    // After UNAVAILABLE or BLOCKED, the connection can be tried again.
    if (_state == IAPServiceState::AVAILABLE || _state == IAPServiceState::REQUESTING) return;
    _state = IAPServiceState::REQUESTING;
    // Done before connecting, so that payments which the store reports while it connects have a
    // handler.
    SubscribeToStore();
    StartTelemetryProcessEvent::Raise(Process, "service");
    _store->Connect([self = Weak(this), initialSkus](IPlatformStore::Access access) {
        using enum IPlatformStore::Access;
        // Comes before the check of self, so that the process is ended in telemetry even if this
        // service is gone.
        EndTelemetryProcessEvent::Raise(Process);
        if (!self) return;
        // Must be set before the products are requested, because GetProductListBySkus fetches
        // nothing unless the state is AVAILABLE.
        self->_state = StateFor(access);
        self->_errorAtInitialize |= access != Open;
        if (access == Open) {
            self->GetProductListBySkus(initialSkus, nullptr);
        } else {
            self->Log().Warn(
                access == Forbidden ? "Purchasing Unavailable on this device" : "IAP Initialization failed");
        }
    });
}

void IAPService::SubscribeToStore() {
    // Connect can run again after a failure. Without this, each payment would then be handled
    // twice.
    _connections.Clear();
    _connections += _store->OnPaid.Connect([this](const auto& payment) { OnPaid(payment); });
    _connections += _store->OnFailed.Connect([this](Reason reason) { OnFailed(reason); });
    _connections += _store->OnDeferred.Connect([this] { FinishPurchase({PURCHASE_DEFERRED}); });
    // Calls FetchProducts directly, because GetProductListBySkus would skip the products that are
    // already known.
    _connections += DomainEvents::RegisterDomainEventHandler<MenuLanguageChangedEvent>([this](auto&) {
        // The store formats its prices for the player's language.
        if (!_products.Empty()) FetchProducts(_products.Keys(), nullptr);
    });
    _connections += GameConsole::AddCallback(
        "store-restore",
        [this] {
            RestoreTransaction([](bool restored) {
                Log::Info("IAPService.ConsoleRestore :: response ", {{"response", restored}});
            });
        },
        "Restores IAP purchases");
}

void IAPService::GetProductListBySkus(const std::vector<Text>& skus, Answer<> onFetched) {
    std::vector<Text> missingSkus;
    std::ranges::copy_if(
        skus, std::back_inserter(missingSkus), [&](auto& sku) { return !_products.Contains(sku); });
    // The caller gets its answer even without a store, so it has to ask Product whether a sku was
    // found.
    if (missingSkus.empty() || !IsAvailable()) {
        onFetched();
    } else {
        FetchProducts(missingSkus, std::move(onFetched));
    }
}

void IAPService::FetchProducts(const std::vector<Text>& skus, Answer<> onFetched) {
    _store->FetchProducts(
        skus, [self = Weak(this), known = std::move(onFetched)](const std::vector<IAPItemModel>& products) {
            if (!self) return known();
            for (auto& product : products) {
                // A product without a price isn't cached. If it wasn't known before, Purchase
                // refuses it, and the next GetProductListBySkus asks the store for it again.
                if (product.price.Empty()) {
                    Log::Info("Null localized price string for product", {{"product", product.sku}});
                } else {
                    self->_products[product.sku] = product;
                    self->_lastPricedProduct = product;
                }
            }
            if (auto brand = CommonServiceFactory::GetServiceIfExists<BrandController>()) {
                brand->RecheckBrand();
            }
            known();
        });
}

// Guesses this from the last price that the store has sent. A comma points to another country's store, unless
// the player's own language uses it in all numbers.
bool IAPService::IsDollarCurrency() const {
    // "$0.99" counts as dollars, but "US$0.99" doesn't. "$0,99" counts only if the current culture
    // has a decimal comma. Before the first price has arrived, the answer is false.
    auto priceContains = [&](std::string_view part) {
        return _lastPricedProduct.price.View().find(part) != std::string::npos;
    };
    return priceContains("$") && !priceContains("US") &&
        (!priceContains(",") || Culture::Current().decimalSeparator == ",");
}

// ---- Payments ----

void IAPService::Purchase(const Text& sku, const Text& name, Answer<IAPResponse> callback) {
    auto* product = Product(sku);
    if (!product) return callback({PRODUCT_SKU_FAIL, EnumName(Reason::ProductUnavailable)});
    // Both fields have to be set before the search below, because OnPaid compares a payment with
    // them to find out whether it belongs to this purchase.
    _requestedSku = sku;
    _purchaseCallback = std::move(callback);
    // A payment for this product may be left over from a purchase that was interrupted.
    for (auto& payment : UnconfirmedPayments()) {
        if (payment.ProductId == sku) return OnPaid(payment);
    }
    _store->StartPurchase(*product, name);
}

void IAPService::OnPaid(const StorePayment& payment) {
    LogInfo().WithDimension("product_id", payment.ProductId).Message("ProcessPurchase");
    if (_purchaseCallback && payment.ProductId == _requestedSku) {
        FinishPurchase({PURCHASE_SUCCESS, nullptr, payment});
    } else {
        // The signal doesn't carry the payment. Listeners can look for it in UnconfirmedPayments.
        OnUnclaimedPayment.Raise();
    }
}

void IAPService::OnFailed(Reason reason) {
    if (reason != Reason::Unknown) return FailPurchase(reason);
    // Some stores report a failure without a reason, and then the payment after all. So wait for a moment.
    const float seconds = Settings::PurchaseUnknownErrorDelaySeconds();
    _failureTimeout = TickerTimeout(seconds, [this] { FailPurchase(Reason::Unknown); });
}

static IAPResponseStatus StatusOf(Reason reason) {
    switch (reason) {
        case Reason::UserCancelled: return PURCHASE_CANCEL;
        case Reason::PaymentDeclined: return PURCHASE_FAIL_PAYMENT_DECLINED;
        case Reason::ExistingPurchasePending: return PURCHASE_DEFERRED;
        // Includes Unknown. The exact reason is still in the message of the response.
        default: return PURCHASE_FAIL_ERROR;
    }
}

void IAPService::FailPurchase(Reason reason) {
    Log()
        .WithDimension("product_id", _requestedSku)
        .WithDimension("failure_reason", reason)
        .Warn("Purchase failed");
    // From now on IsAvailable is false, so no missing products are fetched and UnconfirmedPayments
    // is empty until Connect succeeds again.
    if (reason == Reason::PurchasingUnavailable) _state = IAPServiceState::BLOCKED;
    FinishPurchase({StatusOf(reason), EnumName(reason)});
}

void IAPService::FinishPurchase(const IAPResponse& response) {
    // Ends the wait that OnFailed may have started. Otherwise a payment that arrives in time would
    // still be followed by a failure.
    _failureTimeout.Dispose();
    _purchaseCallback(response);
}

// ---- Receipts ----

static Value ParseOrWarn(const Text& json) try {
    // An empty text is no error and gives an empty value without a warning. Unreadable text gives
    // the same value after the warning, so callers go on and find no fields in it.
    return json.Empty() ? Value() : ParseJson(json);
} catch (const FormatError&) {
    // The error isn't logged, because its message would quote the receipt.
    Log::Warn("PAYMENT - A receipt could not be read");
    return {};
}

// Empty for maps and lists.
static Text TextOf(const Value& value) {
    return value.Is<Value::Map>() || value.Is<Value::List>() ? nullptr : value.ToText();
}

void UnpackReceipt(const StorePayment& payment, HarbixPurchaseRequest& request) {
    const Value receipt = ParseOrWarn(payment.Receipt);
    const Text store = TextOf(receipt["Store"]);
    const Text payload = TextOf(receipt["Payload"]);
    request.TransactionId = payment.TransactionId;
    if (store == "GooglePlay") {
        // Google's payload is JSON inside a text. Its "json" field is passed on as text, not
        // parsed and written again, because the signature is valid only for exactly these
        // characters.
        const Value proof = ParseOrWarn(payload);
        request.StoreReceiptData = TextOf(proof["json"]);
        request.StoreReceiptSignature = TextOf(proof["signature"]);
    } else if (store == "AppleAppStore") {
        // The payload isn't parsed here, only wrapped as the value of a single key.
        request.StoreReceiptData = ToJson(Value(Value::Map{{"Base64ReceiptData", payload}}));
    } else if (store == "FacebookStore") {
        // Only the payment's id is sent, or an empty text if it is missing.
        request.StoreReceiptData = TextOf(ParseOrWarn(payload)["response"]["payment_id"]).Or("");
    } else {
        // Reached for the development store, and also if the receipt couldn't be parsed, as the
        // store's name is empty then. Without a payload, the whole receipt is sent.
        request.StoreReceiptData = payload.Or(payment.Receipt);
        request.IsDebug = true;
    }
}

Text PaymentId(const StorePayment& payment) {
    const Value receipt = ParseOrWarn(payment.Receipt);
    // Other stores, and receipts that can't be read, use the transaction id.
    if (TextOf(receipt["Store"]) != "GooglePlay") return payment.TransactionId.Or("");
    // The order id lies three layers deep: the receipt holds Payload as text, which holds "json"
    // as text, which holds "orderId". If a layer is missing or broken, the lookups after it find
    // nothing, and the result is an empty text.
    const Value payload = ParseOrWarn(TextOf(receipt["Payload"]));
    const Value purchase = ParseOrWarn(TextOf(payload["json"]));
    const Text order = TextOf(purchase["orderId"]);
    if (order.Null()) {
        Log::Warn("PAYMENT - The Google receipt json does not include the info for field orderId");
    }
    return order.Or("");
}

}
