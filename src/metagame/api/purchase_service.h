// Lists what the store has for sale. Everything that the player buys is bought through this service:
//
//   auto purchase = Make<LexaroPurchaseModel>(item);
//   purchase->AddCallback([](const Ref<PurchaseTransaction>& transaction) {
//       if (transaction->IsSuccesfulPurchase()) …
//   });
//   _store->Buy(purchase);
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "metagame/api/purchase_item.h"

namespace Kindrel {
struct PurchaseResponse;
}

namespace Lexaro {

// A purchase that is under way or has ended.
struct PurchaseTransaction : Object {
    Text TransactionId;
    Ref<PurchaseItemModel> ItemModel;
    ::Harbix::TransactionState TransactionState{};
    ::Harbix::PurchaseState PurchaseState{};            // the state of the payment
    ::Harbix::RedemptionState RedemptionState{};        // the state of the delivery
    Ref<::Kindrel::PurchaseResponse> PurchaseResponse;  // what the server has granted
    Text Message;                                       // from the platform's store

    // Makes the transaction of a purchase that was refused before it began.
    static Ref<PurchaseTransaction> MakeRefused(Ref<PurchaseItemModel> item, ::Harbix::PurchaseState state);
    void UpdateStates(::Harbix::TransactionState transaction, ::Harbix::PurchaseState purchase,
        ::Harbix::RedemptionState redemption = {}) {
        TransactionState = transaction;
        PurchaseState = purchase;
        RedemptionState = redemption;
    }

    bool IsSuccesfulPurchase() const;
    bool IsCancelled() const { return PurchaseState == PurchaseState::CANCELED; }
    // The payment still has to be approved.
    bool IsDeferred() const { return TransactionState == TransactionState::PENDING_REDEMPTION; }
    std::vector<Text> GetPrizeBoxHashes(const Text& commodityKey) const;
};

inline constexpr const char* NO_TRIGGER_SPECIFIED = "NO_TRIGGER_SPECIFIED";

// What the player wants to buy, and how the service should go about it.
struct LexaroPurchaseModel {
    const Ref<PurchaseItemModel> Model;
    Text FromPath;  // where in the game the player buys it
    // What the player needs it for. If the player lacks gems, this decides which offers are shown.
    Text Trigger;
    bool HasToShowConfirmation = true;
    bool SupressInventoryAutoUpdate = false;
    Action<> Retry;  // offered to the player if the purchase fails
    OrderedMap<Text, Text> VideoDetails;  // reported with the videos that pay for it

    explicit LexaroPurchaseModel(
        Ref<PurchaseItemModel> item, Text fromPath = nullptr, Text trigger = NO_TRIGGER_SPECIFIED)
        : Model(std::move(item)), FromPath(fromPath.Or(Model->GetFromPath())), Trigger(std::move(trigger)) {}

    void AddCallback(Action<Ref<PurchaseTransaction>> callback) { _callbacks.push_back(std::move(callback)); }
    void LaunchTransaction(const Ref<PurchaseTransaction>& transaction) const;  // calls all callbacks

private:
    std::vector<Action<Ref<PurchaseTransaction>>> _callbacks;
};

// Raised when the popup that shows what the player has bought is gone.
struct ConfirmationCloseEvent {};

class ILexaroPurchaseService : public virtual IBaseService {
public:
    using Products = std::vector<Ref<PurchaseItemModel>>;

    // Answers with an empty list if the offers can't be loaded.
    virtual void GetProducts(const Text& storefront, Answer<Products> callback) = 0;
    void GetSingleProduct(const Text& storefront, Text listingId, Answer<Ref<PurchaseItemModel>> callback);

    virtual bool CanAfford(const PurchaseItemModel& item) = 0;
    // Returns whether the player can pay. If not, offers what is missing, or tells the player about it.
    virtual bool EnsureCanAfford(
        const PurchaseItemModel& item, const Text& from, const Text& trigger = NO_TRIGGER_SPECIFIED) = 0;
    virtual void DisplayUpsell(const Text& commodityKey, int missing, const Text& from,
        const Text& trigger = NO_TRIGGER_SPECIFIED) = 0;

    // Only one purchase can run at a time. The callbacks of `purchase` are called once, when it has ended.
    // They needn't tell the player about the result, because this service does.
    virtual void Buy(Ref<LexaroPurchaseModel> purchase) = 0;
};

}
