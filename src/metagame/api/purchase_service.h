// What the store has for sale, and the one door through which everything is bought.
//
//   auto purchase = Make<LexaroPurchaseModel>(item);
//   purchase->AddCallback([](const Ref<PurchaseTransaction>& transaction) { if (transaction->IsSuccesfulPurchase()) … });
//   _store->Buy(purchase);
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "metagame/api/purchase_item.h"

namespace Kindrel {
struct PurchaseResponse;
}

namespace Lexaro {

// One purchase, from the wish to its end.
struct PurchaseTransaction : Object {
    Text TransactionId;
    Ref<PurchaseItemModel> ItemModel;
    ::Harbix::TransactionState TransactionState{};
    ::Harbix::PurchaseState PurchaseState{};  // what became of the payment,
    ::Harbix::RedemptionState RedemptionState{};  // and of the goods
    Ref<::Kindrel::PurchaseResponse> PurchaseResponse;  // what the server has granted
    Text Message;  // the platform store's

    // before it began
    static Ref<PurchaseTransaction> Refused(Ref<PurchaseItemModel> item, ::Harbix::PurchaseState why);
    void UpdateStates(::Harbix::TransactionState transaction, ::Harbix::PurchaseState purchase,
        ::Harbix::RedemptionState redemption = {}) {
        TransactionState = transaction, PurchaseState = purchase, RedemptionState = redemption;
    }

    bool IsSuccesfulPurchase() const;
    bool IsCancelled() const { return PurchaseState == PurchaseState::CANCELED; }
    // somebody has yet to approve of the payment
    bool IsDeferred() const { return TransactionState == TransactionState::PENDING_REDEMPTION; }
    std::vector<Text> GetPrizeBoxHashes(const Text& commodityKey) const;
};

inline constexpr const char* NO_TRIGGER_SPECIFIED = "NO_TRIGGER_SPECIFIED";

// The wish to buy something, and how.
struct LexaroPurchaseModel {
    const Ref<PurchaseItemModel> Model;
    Text FromPath;  // where the player is,
    Text Trigger;  // and what for: it chooses the offer when he is short of gems
    bool HasToShowConfirmation = true;
    bool SupressInventoryAutoUpdate = false;
    Action<> Retry;  // offered to the player when it has failed
    OrderedMap<Text, Text> VideoDetails;  // reported with the video that pays it

    explicit LexaroPurchaseModel(
        Ref<PurchaseItemModel> item, Text fromPath = nullptr, Text trigger = NO_TRIGGER_SPECIFIED)
        : Model(std::move(item)), FromPath(fromPath.Or(Model->GetFromPath())), Trigger(std::move(trigger)) {}

    void AddCallback(Action<Ref<PurchaseTransaction>> callback) { _callbacks.push_back(std::move(callback)); }
    void LaunchTransaction(const Ref<PurchaseTransaction>& transaction) const;  // tells them all

private:
    std::vector<Action<Ref<PurchaseTransaction>>> _callbacks;
};

struct ConfirmationCloseEvent {};  // he has seen what he has bought

class ILexaroPurchaseService : public virtual IBaseService {
public:
    using Products = std::vector<Ref<PurchaseItemModel>>;

    // none when they can't be had
    virtual void GetProducts(const Text& storefront, Answer<Products> callback) = 0;
    void GetSingleProduct(const Text& storefront, Text listingId, Answer<Ref<PurchaseItemModel>> callback);

    virtual bool CanAfford(const PurchaseItemModel& item) = 0;
    // If he can't, the player is offered what he lacks, or told that he does.
    virtual bool CanAffordOrUpsell(
        const PurchaseItemModel& item, const Text& from, const Text& trigger = NO_TRIGGER_SPECIFIED) = 0;
    virtual void DisplayUpsell(const Text& commodityKey, int missing, const Text& from,
        const Text& trigger = NO_TRIGGER_SPECIFIED) = 0;

    // One at a time. Its callbacks hear once how it has ended; the player is told by the service.
    virtual void Buy(Ref<LexaroPurchaseModel> purchase) = 0;
};

}
