// The popups before and after a purchase.
#pragma once
#include "app/popups/api/error_popups.h"
#include "framework/mvvm/observable_list.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/purchase_service.h"

namespace Lexaro {

class StoreItemModel;
struct LootBoxDisclosureModel;
struct PrePurchaseThemeAssetRepository;

// The prize boxes and card packs that the purchase has granted: one model for each of them.
std::vector<Ref<HarbixRewardModel>> PrizeBoxesOf(const PurchaseTransaction& transaction);

// Asks the player to confirm a purchase.
class PrePurchasePopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<PurchaseItemModel> Item;
        Answer<bool> OnDecided;

        Config(Ref<PurchaseItemModel> item, Answer<bool> onDecided)
            : PopupConfig("PrePurchasePopupContent", "lobby/store/popup.ab"),
              Item(std::move(item)),
              OnDecided(std::move(onDecided)) {}
    };

    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override { ConfigAs<Config>().OnDecided(true); }
    void Settle() override;

private:
    void Fields(ObservableBinder& binder) override;
    void ShowChest(const HarbixRewardModel& chest, const Ref<PrePurchaseThemeAssetRepository>& theme);

    Observable<Ref<Object>> _item;  // a StoreItemModel
    ObservableList<Ref<LootBoxDisclosureModel>> _contents;  // what a chest may contain, or a bundle contains
    Observable<Text> _cardCount;  // of a chest
    Observable<bool> _hasCardCount;
    Observable<Ref<AssetConfig>> _chestPrefab;
    Observable<bool> _hasChestPrefab;
    // The item is a frame for the player's picture. The popup shows it around the picture of `_self`.
    Observable<bool> _isFrame;
    Observable<int> _self;  // user id
    Connection _themeConnection;
};

// Shows what the player has bought. When the player accepts, the goods fly up to the header's counters. Then
// the bought prize boxes are opened.
class DefaultPurchaseConfirmation final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<PurchaseTransaction> transaction;

        explicit Config(Ref<PurchaseTransaction> purchase)
            : PopupConfig(
                  purchase->ItemModel->IsABundle() ? "BundlePurchaseConfirmation" : "PurchaseConfirmation",
                  "lobby/store/popup.ab"),
              transaction(std::move(purchase)) {}
    };

    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override { Accept(); }
    void Settle() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDestroyed() override;
    Routine StartRewardFlyUpSequenceCo();

    Observable<Ref<AssetConfig>> _image;
    Observable<LocalizableString> _message;
    Observable<Text> _messageArgs;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true};
    Observable<bool> _animationFlowBegin;
    Connection _headerLock;  // keeps the header's counters at their old values
    std::vector<Ref<HarbixRewardModel>> _unopenedBoxes;
};

// Tells why a purchase has failed, or that it is still pending.
class StoreErrorMessagePopupContent final : public TextErrorMessagePopupContent {
public:
    struct StoreErrorConfig : Config {
        ::Harbix::PurchaseState PurchaseState;
        bool IsPending;

        explicit StoreErrorConfig(const PurchaseTransaction& failed);
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<LocalizableString> _reason;
};

}
