// Components with which any screen can sell something.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "framework/mvvm/observer.h"
#include "metagame/api/purchase_service.h"

namespace Lexaro {

// A button that buys the item of another view model.
class SimplePurchaseButtonVM : public ObservableBehaviour {
public:
    enum class State : int32_t { READY = 0, REQUESTING = 1 };

    static void Describe(PartFields& f);
    void BindModel(const Ref<PurchaseItemModel>& item);

protected:
    void Fields(ObservableBinder& binder) override;
    virtual void Buy();
    // Lets derived classes change the options of a purchase before it begins.
    virtual void PreparePurchase(LexaroPurchaseModel&) {}
    virtual void OnBuyFinished(Ref<PurchaseTransaction> transaction);

    Ref<PurchaseItemModel> _item;
    Observable<Text> _costAmount;

private:
    void OnStarted() override;
    void OnPressed() { Buy(); }

    ObserverOf<ObservableValue> _purchaseItemModel;
    ActionObserver _purchaseTrigger;  // called before the purchase
    ObserverOf<Action<Ref<PurchaseTransaction>>> _purchaseCallback;
    ObserverOf<Text> _triggerLocation;
    bool _showConfirmation = true;
    Observable<PurchaseType> _purchaseType;
    Observable<Ref<AssetConfig>> _costIcon;
    Observable<State> _buttonState;
    Observable<Action<>> _purchaseAction{{this, &SimplePurchaseButtonVM::OnPressed}};
};

enum class PurchaseLimitType : int32_t {
    REPEATABLE_PURCHASE = 0,
    ONE_TIME_PURCHASE = 1,
    LIMITED_QTY_PURCHASE = 2
};
ENUM_NAMES(PurchaseLimitType, REPEATABLE_PURCHASE, ONE_TIME_PURCHASE, LIMITED_QTY_PURCHASE)

// Sells the listing that the screen file names. A StoreFrontVM on a node above provides the item.
class PurchaseProductVM final : public SimplePurchaseButtonVM {
public:
    static void Describe(PartFields& f);
    void Bind(const Ref<PurchaseItemModel>& item);
    void ShowUnavailable();

    Text productListingName;

private:
    void Fields(ObservableBinder& binder) override;
    void Buy() override;
    void PreparePurchase(LexaroPurchaseModel& purchase) override;
    void OnBuyFinished(Ref<PurchaseTransaction> transaction) override;

    int _retriesLeft = 0;  // how often the player may try again after a failure
    PurchaseLimitType purchaseType{};
    int purchaseLimit = 0;
    // Whether the popup that the next two fields name replaces the usual confirmation.
    bool useCustomConfirmation = false;
    Text confirmationAssetBundle, confirmationAssetName;
    bool _isSoldOut = false;
    Observable<Text> _amountGranted;
    Observable<Ref<AssetConfig>> _creditIcon;
};

// Loads a storefront, and gives its items to the PurchaseProductVMs on the nodes below.
class StoreFrontVM final : public Component {
public:
    static void Describe(PartFields& f);

private:
    void OnStarted() override;

    Text storeFrontMappingKey;
};

}
