// Replaces the platform's store on computers without one. It asks the player as a real store does, but takes
// no money, and writes receipts that the game server checks. The id of a product contains its price:
// "gems_50_00099" costs $0.99.
#pragma once
#include "metagame/store/platform_store.h"

namespace Harbix {

class DevelopmentStore final : public IPlatformStore, public Tracked {
public:
    DevelopmentStore();

    void Connect(Answer<Access> onConnected) override { onConnected(Access::Open); }
    void FetchProducts(const std::vector<Text>& ids, Answer<std::vector<IAPItemModel>> onFetched) override;
    void StartPurchase(const IAPItemModel& product, const Text& name) override;
    std::vector<StorePayment> UnconfirmedPayments() const override;
    void ConfirmPayment(const Text& transactionId) override;
    bool CanRestore() const override { return false; }  // all its products are used up by the player
    void RestorePurchases(Answer<bool> onRestored) override { onRestored(false); }

private:
    void Pay(const Text& productId);

    bool _declinesPayments = false;  // declines all payments, for tests
    Connection _declineCommand;
};

}
