// The interface to the platform's store, which sells things for real money. The store keeps each payment,
// even after a restart, until the game confirms that the player has received the goods.
#pragma once
#include "base/answer.h"
#include "base/decimal.h"
#include "base/enum_names.h"
#include "base/object.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct IAPItemModel {
    Text sku;
    Text price;  // formatted by the store, such as "$0.99"
    Decimal localizedPrice;
    Text isoCurrencyCode;
};

struct StorePayment {
    Text ProductId, TransactionId;
    Text Receipt;  // must never be logged
};

enum class PurchaseFailureReason : int32_t {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    UserCancelled,
    PaymentDeclined,
    Unknown
};
ENUM_NAMES(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
    UserCancelled, PaymentDeclined, Unknown)

class IPlatformStore {
public:
    // Forbidden: the device doesn't allow purchases.
    enum class Access : uint8_t { Failed, Open, Forbidden };

    virtual ~IPlatformStore() = default;
    virtual void Connect(Answer<Access> onConnected) = 0;
    virtual void FetchProducts(const std::vector<Text>& ids, Answer<std::vector<IAPItemModel>> onFetched) = 0;
    // Lets the player pay. One of the signals below tells the result.
    virtual void StartPurchase(const IAPItemModel& product, const Text& name) = 0;
    // The payments that haven't been confirmed yet.
    virtual std::vector<StorePayment> UnconfirmedPayments() const = 0;
    virtual void ConfirmPayment(const Text& transactionId) = 0;
    // Whether the store sells anything that can be restored on another device.
    virtual bool CanRestore() const { return true; }
    virtual void RestorePurchases(Answer<bool> onRestored) = 0;

    Signal<StorePayment> OnPaid;  // also for payments that no purchase waits for any more
    Signal<PurchaseFailureReason> OnFailed;
    Signal<> OnDeferred;  // another person has to approve the payment, which may take days
};

}
