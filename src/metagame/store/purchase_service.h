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
    RoutineHandle _purchase, _recovery;  // never both at work
    Ref<PurchaseTransaction> _awaited;   // begins after the recovery
    Connections _connections;
};

class LexaroPurchaseService final : public BaseService,
                                    OfPlayer<PurchaseOfPlayer>,
                                    public ILexaroPurchaseService {
public:
    void GetProducts(const Text& storefront, Answer<Products> callback) override;
    bool CanAfford(const PurchaseItemModel& item) override { return !Shortfall(item); }
    bool CanAffordOrUpsell(const PurchaseItemModel& item, const Text& from, const Text& trigger) override;
    void DisplayUpsell(const Text& commodityKey, int missing, const Text& from, const Text& trigger) override;
    void Buy(Ref<LexaroPurchaseModel> purchase) override;

private:
    void Init() override;
    void ConnectToPlatform();
    void CheckRecovery();
    void OnRecovered(const Ref<PurchaseTransaction>& transaction);

    std::optional<PurchaseCommodityModel> Shortfall(const PurchaseItemModel& item) const;  // the first
    Routine Run(Ref<LexaroPurchaseModel> purchase);
    Routine WatchVideos(Ref<LexaroPurchaseModel> purchase, Answer<bool> all);
    Routine DoBuy(Ref<PurchaseTransaction> transaction, bool* isLeft);  // before it has ended
    Routine BuyAfterRecovery(Ref<PurchaseTransaction> transaction);
    void Count(const PurchaseItemModel& item);
    void Conclude(const LexaroPurchaseModel& purchase, const Ref<PurchaseTransaction>& transaction);
    void UpdateInventory(const PurchaseTransaction& transaction);

    Service<ILexaroProfileService> _profile;
    Service<LexaroPurchaseMessaging> _messaging;
    Service<StoreListingService> _listings;
    Service<TransactionService> _transactions;
};

}
