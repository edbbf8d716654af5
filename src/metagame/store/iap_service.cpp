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
    if (_state == IAPServiceState::AVAILABLE || _state == IAPServiceState::REQUESTING) return;
    _state = IAPServiceState::REQUESTING;
    Listen();
    StartTelemetryProcessEvent::Raise(Process, "service");
    _store->Connect([self = Weak(this), initialSkus](IPlatformStore::Access access) {
        using enum IPlatformStore::Access;
        EndTelemetryProcessEvent::Raise(Process);
        if (!self) return;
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

void IAPService::Listen() {
    _connections.Clear();
    _connections += _store->OnPaid.Connect([this](const auto& payment) { OnPaid(payment); });
    _connections += _store->OnFailed.Connect([this](Reason reason) { OnFailed(reason); });
    _connections += _store->OnDeferred.Connect([this] { Deliver({PURCHASE_DEFERRED}); });
    _connections += DomainEvents::RegisterDomainEventHandler<MenuLanguageChangedEvent>([this](auto&) {
        // The store formats its prices for the player's language.
        if (!_products.Empty()) Fetch(_products.Keys(), nullptr);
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

void IAPService::GetProductListBySkus(const std::vector<Text>& skus, Answer<> known) {
    std::vector<Text> wanted;
    std::ranges::copy_if(
        skus, std::back_inserter(wanted), [&](auto& sku) { return !_products.Contains(sku); });
    if (wanted.empty() || !IsAvailable()) {
        known();
    } else {
        Fetch(wanted, std::move(known));
    }
}

void IAPService::Fetch(const std::vector<Text>& skus, Answer<> known) {
    _store->FetchProducts(
        skus, [self = Weak(this), known = std::move(known)](const std::vector<IAPItemModel>& products) {
            if (!self) return known();
            for (auto& product : products) {
                if (product.price.Empty()) {
                    Log::Info("Null localized price string for product", {{"product", product.sku}});
                } else {
                    self->_products[product.sku] = product;
                    self->_lastPriced = product;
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
    auto has = [&](std::string_view part) {
        return _lastPriced.price.View().find(part) != std::string::npos;
    };
    return has("$") && !has("US") && (!has(",") || Culture::Current().decimal == ",");
}

// ---- Payments ----

void IAPService::Purchase(const Text& sku, const Text& name, Answer<IAPResponse> callback) {
    auto* product = Product(sku);
    if (!product) return callback({PRODUCT_SKU_FAIL, EnumName(Reason::ProductUnavailable)});
    _buying = sku;
    _buyer = std::move(callback);
    // A payment for this product may be left over from a purchase that was interrupted.
    for (auto& payment : Unconfirmed()) {
        if (payment.ProductId == sku) return OnPaid(payment);
    }
    _store->StartPurchase(*product, name);
}

void IAPService::OnPaid(const StorePayment& payment) {
    LogInfo().WithDimension("product_id", payment.ProductId).Message("ProcessPurchase");
    if (_buyer && payment.ProductId == _buying) {
        Deliver({PURCHASE_SUCCESS, nullptr, payment});
    } else {
        OnUnclaimedPayment.Raise();
    }
}

void IAPService::OnFailed(Reason reason) {
    if (reason != Reason::Unknown) return Fail(reason);
    // Some stores report a failure without a reason, and then the payment after all. So wait for a moment.
    const float seconds = Settings::PurchaseUnknownErrorDelaySeconds();
    _doubt = TickerTimeout(seconds, [this] { Fail(Reason::Unknown); });
}

static IAPResponseStatus StatusOf(Reason reason) {
    switch (reason) {
        case Reason::UserCancelled: return PURCHASE_CANCEL;
        case Reason::PaymentDeclined: return PURCHASE_FAIL_PAYMENT_DECLINED;
        case Reason::ExistingPurchasePending: return PURCHASE_DEFERRED;
        default: return PURCHASE_FAIL_ERROR;
    }
}

void IAPService::Fail(Reason reason) {
    Log()
        .WithDimension("product_id", _buying)
        .WithDimension("failure_reason", reason)
        .Warn("Purchase failed");
    if (reason == Reason::PurchasingUnavailable) _state = IAPServiceState::BLOCKED;
    Deliver({StatusOf(reason), EnumName(reason)});
}

void IAPService::Deliver(const IAPResponse& response) {
    _doubt.Dispose();
    _buyer(response);
}

// ---- Receipts ----

static Value Parsed(const Text& json) try {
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
    const Value receipt = Parsed(payment.Receipt);
    const Text store = TextOf(receipt["Store"]);
    const Text payload = TextOf(receipt["Payload"]);
    request.TransactionId = payment.TransactionId;
    if (store == "GooglePlay") {
        const Value proof = Parsed(payload);
        request.StoreReceiptData = TextOf(proof["json"]);
        request.StoreReceiptSignature = TextOf(proof["signature"]);
    } else if (store == "AppleAppStore") {
        request.StoreReceiptData = ToJson(Value(Value::Map{{"Base64ReceiptData", payload}}));
    } else if (store == "FacebookStore") {
        request.StoreReceiptData = TextOf(Parsed(payload)["response"]["payment_id"]).Or("");
    } else {
        request.StoreReceiptData = payload.Or(payment.Receipt);
        request.IsDebug = true;
    }
}

Text PaymentId(const StorePayment& payment) {
    const Value receipt = Parsed(payment.Receipt);
    if (TextOf(receipt["Store"]) != "GooglePlay") return payment.TransactionId.Or("");
    const Value payload = Parsed(TextOf(receipt["Payload"]));
    const Value purchase = Parsed(TextOf(payload["json"]));
    const Text order = TextOf(purchase["orderId"]);
    if (order.Null()) {
        Log::Warn("PAYMENT - The Google receipt json does not include the info for field orderId");
    }
    return order.Or("");
}

}
