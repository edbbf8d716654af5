// Parts by which any screen can sell something.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "framework/mvvm/observer.h"
#include "metagame/api/purchase_service.h"

namespace Lexaro {

// Buys the listing that another view model shows.
class SimplePurchaseButtonVM : public ObservableBehaviour {
public:
    enum class State : int32_t { READY = 0, REQUESTING = 1 };

    static void Describe(PartFields& f);
    void BindModel(const Ref<PurchaseItemModel>& item);

protected:
    void Fields(ObservableBinder& binder) override;
    virtual void Buy();
    virtual void Prepare(LexaroPurchaseModel&) {}
    virtual void OnBuyFinished(Ref<PurchaseTransaction> transaction);

    Ref<PurchaseItemModel> _item;
    Observable<Text> _costAmount;

private:
    void OnStarted() override;
    void Press() { Buy(); }

    ObserverOf<ObservableValue> _purchaseItemModel;
    ActionObserver _purchaseTrigger;  // an action that runs before
    ObserverOf<Action<Ref<PurchaseTransaction>>> _purchaseCallback;
    ObserverOf<Text> _triggerLocation;
    bool _showConfirmation = true;
    Observable<PurchaseType> _purchaseType;
    Observable<Ref<AssetConfig>> _costIcon;
    Observable<State> _buttonState;
    Observable<Action<>> _purchaseAction{{this, &SimplePurchaseButtonVM::Press}};
};

enum class PurchaseLimitType : int32_t {
    REPEATABLE_PURCHASE = 0,
    ONE_TIME_PURCHASE = 1,
    LIMITED_QTY_PURCHASE = 2
};
ENUM_NAMES(PurchaseLimitType, REPEATABLE_PURCHASE, ONE_TIME_PURCHASE, LIMITED_QTY_PURCHASE)

// The same for a listing that the screen's file names. It comes from the StoreFrontVM above.
class PurchaseProductVM final : public SimplePurchaseButtonVM {
public:
    static void Describe(PartFields& f);
    void Bind(const Ref<PurchaseItemModel>& item);
    void ShowUnavailable();

    Text productListingName;

private:
    void Fields(ObservableBinder& binder) override;
    void Buy() override;
    void Prepare(LexaroPurchaseModel& purchase) override;
    void OnBuyFinished(Ref<PurchaseTransaction> transaction) override;

    int _retriesLeft = 0;  // that the player is offered after a failure
    PurchaseLimitType purchaseType{};
    int purchaseLimit = 0;
    bool useCustomConfirmation = false;  // the popup that is named here, in place of the usual one
    Text confirmationAssetBundle, confirmationAssetName;
    bool _expired = false;
    Observable<Text> _amountGranted;
    Observable<Ref<AssetConfig>> _creditIcon;
};

class StoreFrontVM final : public Component {
public:
    static void Describe(PartFields& f);

private:
    void OnStarted() override;

    Text storeFrontMappingKey;
};

}
