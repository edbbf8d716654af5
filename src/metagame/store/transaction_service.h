// Takes a purchase through the platform's store and the server. A purchase that is interrupted is neither
// lost nor delivered twice:
//
//   - the request is saved to disk before anything is paid, and stays there until the server has accepted or
//     refused it;
//   - the platform's store also keeps the payment until then;
//   - the server delivers only once for each receipt or id, however often it is asked.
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
    // Buys the transaction's ItemModel. Afterwards, the transaction's states say how it went.
    Routine Buy(Ref<PurchaseTransaction> transaction);
    static bool IsOpen(const Text& listingName);  // whether an earlier purchase still waits for the server
    bool IsPaying() const { return _isPaying; }  // whether the platform's store is asking the player to pay
    // Called when the player has stopped waiting for a purchase. If it was paid with money, it still arrives
    // later. All other purchases are cancelled.
    void AbandonPurchase(PurchaseTransaction& transaction);
    // Sets the states, and closes the transaction at the server.
    void UpdateState(PurchaseTransaction& transaction, TransactionState, PurchaseState, RedemptionState = {});

    // Sends all requests again that the server hasn't answered yet.
    Routine Recover();
    Signal<Ref<PurchaseTransaction>> OnRecovered;  // the server has delivered or refused such a purchase

private:
    using Request = Ref<HarbixPurchaseRequest>;

    Text GenerateTransactionId(const PurchaseItemModel& item);
    Routine AnnouncePurchase(Ref<PurchaseTransaction> transaction);
    Routine Pay(Ref<PurchaseTransaction> transaction);
    Routine RedeemPayment(Ref<PurchaseTransaction> transaction, Request request);
    Routine RedeemCurrency(Ref<PurchaseTransaction> transaction, Request request);
    void AssignPayment(const StorePayment& payment);
    void TrackPurchaseEvent(const PurchaseTransaction& transaction, const IAPResponse& response);

    int64_t _lastSecond = 0;  // the time in the last transaction id
    bool _isPaying = false;
    Ref<NetworkRequest> _currencyRequest;  // the request of the last purchase that wasn't paid with money
    Service<IAPService> _iap;
};

}
