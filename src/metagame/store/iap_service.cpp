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
        self->_state = access == Open ? IAPServiceState::AVAILABLE
            : access == Forbidden     ? IAPServiceState::BLOCKED
                                      : IAPServiceState::UNAVAILABLE;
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
        if (!_products.Empty()) Fetch(_products.Keys(), nullptr);  // the store writes prices in it, too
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
    wanted.empty() || !IsAvailable() ? known() : Fetch(wanted, std::move(known));
}

void IAPService::Fetch(const std::vector<Text>& skus, Answer<> known) {
    _store->FetchProducts(
        skus, [self = Weak(this), known = std::move(known)](const std::vector<IAPItemModel>& products) {
            if (!self) return known();
            for (auto& product : products) {
                if (product.price.Empty()) {
                    Log::Info("Null localized price string for product", {{"product", product.sku}});
                } else {
                    self->_lastPriced = self->_products[product.sku] = product;
                }
            }
            if (auto brand = CommonServiceFactory::GetServiceIfExists<BrandController>()) {
                brand->RecheckBrand();
            }
            known();
        });
}

// A comma stands in the prices of other countries' stores, and where the player's own language has it in any number.
bool IAPService::IsDollarCurrency() const {
    auto has = [&](std::string_view part) {
        return _lastPriced.price.View().find(part) != std::string::npos;
    };
    return has("$") && !has("US") && (!has(",") || Culture::Current().decimal == ",");
}

// ---- A payment ----

void IAPService::Purchase(const Text& sku, const Text& name, Answer<IAPResponse> callback) {
    auto* product = Product(sku);
    if (!product) return callback({PRODUCT_SKU_FAIL, EnumName(Reason::ProductUnavailable)});
    _buying = sku;
    _buyer = std::move(callback);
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
    const float seconds = Settings::PurchaseUnknownErrorDelaySeconds();
    _doubt = TickerTimeout(seconds, [this] { Fail(Reason::Unknown); });
}

void IAPService::Fail(Reason reason) {
    Log()
        .WithDimension("product_id", _buying)
        .WithDimension("failure_reason", reason)
        .Warn("Purchase failed");
    if (reason == Reason::PurchasingUnavailable) _state = IAPServiceState::BLOCKED;
    const auto status = reason == Reason::UserCancelled ? PURCHASE_CANCEL
        : reason == Reason::PaymentDeclined             ? PURCHASE_FAIL_PAYMENT_DECLINED
        : reason == Reason::ExistingPurchasePending     ? PURCHASE_DEFERRED
                                                        : PURCHASE_FAIL_ERROR;
    Deliver({status, EnumName(reason)});
}

void IAPService::Deliver(const IAPResponse& response) {
    _doubt.Dispose();
    _buyer(response);
}

// ---- Receipts ----

static Value Parsed(const Text& json) try {
    return json.Empty() ? Value() : ParseJson(json);
} catch (const FormatError&) {  // its message would quote the receipt
    Log::Warn("PAYMENT - A receipt could not be read");
    return {};
}

static Text TextOf(const Value& value) {
    return value.Is<Value::Map>() || value.Is<Value::List>() ? nullptr : value.ToText();
}

void UnpackReceipt(const StorePayment& payment, HarbixPurchaseRequest& request) {
    const Value receipt = Parsed(payment.Receipt);
    const Text store = TextOf(receipt["Store"]), payload = TextOf(receipt["Payload"]);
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
    const Text order = TextOf(Parsed(TextOf(Parsed(TextOf(receipt["Payload"]))["json"]))["orderId"]);
    if (order.Null()) {
        Log::Warn("PAYMENT - The Google receipt json does not include the info for field orderId");
    }
    return order.Or("");
}

}
