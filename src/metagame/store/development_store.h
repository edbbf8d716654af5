// Stands in for the platform's store where there is none. It asks as that would, says that it takes no money, and writes
// receipts that the game server checks. A product costs what its id says: "gems_50_00099" is $0.99.
#pragma once
#include "metagame/store/platform_store.h"

namespace Harbix {

class DevelopmentStore final : public IPlatformStore, public Tracked {
public:
    DevelopmentStore();

    void Connect(Answer<Access> done) override { done(Access::Open); }
    void FetchProducts(const std::vector<Text>& ids, Answer<std::vector<IAPItemModel>> known) override;
    void StartPurchase(const IAPItemModel& product, const Text& name) override;
    std::vector<StorePayment> Unconfirmed() const override;
    void Confirm(const Text& transactionId) override;
    bool CanRestore() const override { return false; }  // all that it sells is used up
    void Restore(Answer<bool> done) override { done(false); }

private:
    void Pay(const Text& productId);

    bool _declines = false;
    Connection _command;
};

}
