// The only one that talks to the platform's store: prices, and one payment at a time. It grants nothing.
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
    Text GetIsoCode() const override { return _lastPriced.isoCurrencyCode; }
    bool IsDollarCurrency() const override;

    void Connect(const std::vector<Text>& initialSkus);  // unless it is
    void GetProductListBySkus(const std::vector<Text>& skus, Answer<> known);  // as far as they can be had
    const IAPItemModel* Product(const Text& sku) const { return _products.Find(sku); }

    // what is paid for and not yet delivered is not paid again
    void Purchase(const Text& sku, const Text& name, Answer<IAPResponse> callback);
    std::vector<StorePayment> Unconfirmed() const {
        return IsAvailable() ? _store->Unconfirmed() : std::vector<StorePayment>();
    }
    void FinalizePurchase(const Text& transactionId) { _store->Confirm(transactionId); }
    bool CanRestore() const override { return !_errorAtInitialize && _store->CanRestore(); }
    void RestoreTransaction(Answer<bool> callback) override { _store->Restore(std::move(callback)); }

    Signal<> OnUnclaimedPayment;  // one has come for which nobody waits

private:
    void Listen();
    void Fetch(const std::vector<Text>& skus, Answer<> known);
    void OnPaid(const StorePayment& payment);
    void OnFailed(PurchaseFailureReason reason);
    void Fail(PurchaseFailureReason reason);
    void Deliver(const IAPResponse& response);

    IAPServiceState _state = IAPServiceState::UNAVAILABLE;
    bool _errorAtInitialize = false;
    OrderedMap<Text, IAPItemModel> _products;
    IAPItemModel _lastPriced;
    Text _buying;  // the product for which the buyer waits
    Answer<IAPResponse> _buyer;
    TickerTimeout _doubt;  // stores report a failure without a reason, and then the payment after all
    Connections _connections;
    Service<IPlatformStore> _store;
};

// Each store wraps its proof in a way of its own. A receipt that can't be read goes to the server as it is.
void UnpackReceipt(const StorePayment& payment, HarbixPurchaseRequest& request);
Text PaymentId(const StorePayment& payment);  // by which the store's own books know it

}
