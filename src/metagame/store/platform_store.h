// The store of the device's maker, where things cost money. It keeps each payment until the game confirms that the goods
// were delivered, also across restarts.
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
    Text price;  // as the store writes it
    Decimal localizedPrice;
    Text isoCurrencyCode;
};

struct StorePayment {
    Text ProductId, TransactionId;
    Text Receipt;  // never for a log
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
    enum class Access : uint8_t { Failed, Open, Forbidden };

    virtual ~IPlatformStore() = default;
    virtual void Connect(Answer<Access> done) = 0;
    virtual void FetchProducts(const std::vector<Text>& ids, Answer<std::vector<IAPItemModel>> known) = 0;
    // one of the signals follows
    virtual void StartPurchase(const IAPItemModel& product, const Text& name) = 0;
    virtual std::vector<StorePayment> Unconfirmed() const = 0;
    virtual void Confirm(const Text& transactionId) = 0;
    virtual bool CanRestore() const { return true; }  // sells what can come back
    virtual void Restore(Answer<bool> done) = 0;

    Signal<StorePayment> OnPaid;  // also when nobody waits for it any more
    Signal<PurchaseFailureReason> OnFailed;
    Signal<> OnDeferred;  // somebody else has to approve, perhaps in days
};

}
