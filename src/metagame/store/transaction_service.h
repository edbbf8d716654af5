// Takes a purchase through the platform's store and the server, so that wherever it is cut off, it is credited once:
//
//   - the request is on the disk before anything is paid, and stays until the server has said yes or no;
//   - the platform's store keeps a payment until then, too;
//   - the server delivers once for each receipt or id, however often it is asked.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {
class NetworkRequest;
}

namespace Harbix {
class IAPService;
struct HarbixPurchaseRequest;
struct IAPResponse;
struct StorePayment;
}

namespace Lexaro {

class TransactionService final : public BaseService {
public:
    Routine Buy(Ref<PurchaseTransaction> transaction);  // its ItemModel; its states then say how it went
    static bool IsOpen(const Text& listingName);  // the server has yet to answer for an earlier one
    bool IsPaying() const { return _isPaying; }  // the platform's store has the player's attention
    // nobody waits any more: what was paid with money still arrives, all else is cancelled
    void Leave(PurchaseTransaction& transaction);
    // the server is told
    void UpdateState(PurchaseTransaction& transaction, TransactionState, PurchaseState, RedemptionState = {});

    // Sends again what is still open.
    Routine Recover();
    Signal<Ref<PurchaseTransaction>> OnRecovered;  // or refused, in the end

private:
    using Request = Ref<HarbixPurchaseRequest>;

    Text GenerateTransactionId(const PurchaseItemModel& item);
    Routine Open(Ref<PurchaseTransaction> transaction);
    Routine Pay(Ref<PurchaseTransaction> transaction);
    Routine RedeemPayment(Ref<PurchaseTransaction> transaction, Request request);
    Routine RedeemCurrency(Ref<PurchaseTransaction> transaction, Request request);
    void Adopt(const StorePayment& payment);
    void TrackPurchaseEvent(const PurchaseTransaction& transaction, const IAPResponse& response);

    int64_t _lastSecond = 0;
    bool _isPaying = false;
    Ref<NetworkRequest> _asked;  // for what is paid with currency
    Service<IAPService> _iap;
};

}
