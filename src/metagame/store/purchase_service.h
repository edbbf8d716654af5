// Carries out purchases. It asks the player, shows the videos that pay for an item, waits for the server and
// updates the inventory. It also finishes purchases that were interrupted.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class ILexaroProfileService;
class LexaroPurchaseMessaging;
class StoreListingService;
class TransactionService;

struct PurchaseOfPlayer {
    Routines _routines;
    RoutineHandle _purchaseRoutine;
    RoutineHandle _recoveryRoutine;  // finishes interrupted purchases; a new purchase usually waits for it
    Ref<PurchaseTransaction> _awaitedPurchase;  // the purchase that waits for the recovery
};

class LexaroPurchaseService final : public BaseService,
                                    OfPlayer<PurchaseOfPlayer>,
                                    public ILexaroPurchaseService {
public:
    void GetProducts(const Text& storefront, Answer<Products> callback) override;
    bool CanAfford(const PurchaseItemModel& item) override { return !FindShortfall(item); }
    bool EnsureCanAfford(const PurchaseItemModel& item, const Text& fromPath, const Text& trigger) override;
    void DisplayUpsell(
        const Text& commodityKey, int missing, const Text& fromPath, const Text& trigger) override;
    void Buy(Ref<LexaroPurchaseModel> purchase) override;

private:
    void Init() override;
    void ConnectToPlatform();
    void CheckRecovery();  // does nothing while a purchase or a recovery is running
    void OnRecovered(const Ref<PurchaseTransaction>& transaction);

    // The first commodity of which the player has too little, and how much is missing.
    std::optional<PurchaseCommodityModel> FindShortfall(const PurchaseItemModel& item) const;
    Routine RunPurchase(Ref<LexaroPurchaseModel> purchase);
    Routine WatchVideos(Ref<LexaroPurchaseModel> purchase, Answer<bool> onFinished);
    // Sets `hasGivenUp` to true if the player has stopped waiting before the purchase has ended.
    Routine BuyWithLoadingScreen(Ref<PurchaseTransaction> transaction, bool* hasGivenUp);
    Routine BuyAfterRecovery(Ref<PurchaseTransaction> transaction);
    void CountPurchase(const PurchaseItemModel& item);
    void ConcludePurchase(const LexaroPurchaseModel& purchase, const Ref<PurchaseTransaction>& transaction);
    void UpdateInventory(const PurchaseTransaction& transaction);

    Service<ILexaroProfileService> _profile;
    Service<LexaroPurchaseMessaging> _messaging;
    Service<StoreListingService> _listings;
    Service<TransactionService> _transactions;
};

}
