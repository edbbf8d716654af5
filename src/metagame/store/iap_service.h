// The only class that talks to the platform's store. It fetches prices and handles one payment at a time. It
// doesn't give the player what was paid for.
#pragma once
#include "metagame/store/platform_store.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/api/iap_service.h"

namespace Harbix {

struct HarbixPurchaseRequest;

enum class IAPServiceState : int32_t { REQUESTING = 0, AVAILABLE = 1, UNAVAILABLE = 2, BLOCKED = 3 };

enum class IAPResponseStatus : int32_t {
    PRODUCT_SKU_FAIL = 0,
    PURCHASE_SUCCESS = 3,
    PURCHASE_FAIL_ERROR = 5,
    PURCHASE_FAIL_PAYMENT_DECLINED = 6,
    PURCHASE_CANCEL = 7,
    PURCHASE_DEFERRED = 8,
};
ENUM_NAMES(IAPResponseStatus, PRODUCT_SKU_FAIL, PURCHASE_SUCCESS, PURCHASE_FAIL_ERROR,
    PURCHASE_FAIL_PAYMENT_DECLINED, PURCHASE_CANCEL, PURCHASE_DEFERRED)

struct IAPResponse {
    IAPResponseStatus Status = IAPResponseStatus::PURCHASE_FAIL_ERROR;
    Text Message{};
    StorePayment Payment{};
};

class IAPService final : public BaseService, public IIAPService, public Tracked {
public:
    IAPServiceState State() const { return _state; }
    bool IsAvailable() const { return _state == IAPServiceState::AVAILABLE; }
    bool ErrorAtInitialize() const override { return _errorAtInitialize; }
    Text GetIsoCode() const override { return _lastPricedProduct.isoCurrencyCode; }
    bool IsDollarCurrency() const override;

    void Connect(const std::vector<Text>& initialSkus);  // does nothing if the store is connected
    // Fetches the products that aren't known yet. Calls back even if some of them are unavailable.
    void GetProductListBySkus(const std::vector<Text>& skus, Answer<> onFetched);
    const IAPItemModel* Product(const Text& sku) const { return _products.Find(sku); }

    // If an earlier payment for this product is still unconfirmed, the player doesn't pay again.
    void Purchase(const Text& sku, const Text& name, Answer<IAPResponse> callback);
    std::vector<StorePayment> UnconfirmedPayments() const {
        return IsAvailable() ? _store->UnconfirmedPayments() : std::vector<StorePayment>();
    }
    void FinalizePurchase(const Text& transactionId) { _store->ConfirmPayment(transactionId); }
    bool CanRestore() const override { return !_errorAtInitialize && _store->CanRestore(); }
    void RestoreTransaction(Answer<bool> callback) override { _store->RestorePurchases(std::move(callback)); }

    Signal<> OnUnclaimedPayment;  // a payment has arrived that no Purchase is waiting for

private:
    void SubscribeToStore();
    void FetchProducts(const std::vector<Text>& skus, Answer<> onFetched);
    void OnPaid(const StorePayment& payment);
    void OnFailed(PurchaseFailureReason reason);
    void FailPurchase(PurchaseFailureReason reason);
    void FinishPurchase(const IAPResponse& response);

    IAPServiceState _state = IAPServiceState::UNAVAILABLE;
    bool _errorAtInitialize = false;
    OrderedMap<Text, IAPItemModel> _products;
    IAPItemModel _lastPricedProduct;
    Text _requestedSku;  // the product of the purchase that is running
    Answer<IAPResponse> _purchaseCallback;
    TickerTimeout _failureTimeout;  // waits for the payment after a failure without a reason
    Service<IPlatformStore> _store;
};

// Copies the store's proof of payment into the request. Each store has its own format. If a receipt can't be
// parsed, the server gets it as it is.
void UnpackReceipt(const StorePayment& payment, HarbixPurchaseRequest& request);
Text PaymentId(const StorePayment& payment);  // the id under which the store itself knows the payment

}
