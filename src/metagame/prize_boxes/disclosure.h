// What a box may hold, told before it is bought or opened.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/purchase_service.h"

namespace Lexaro {

struct LootBoxDisclosureModel : ModelBase {
    Text CommodityKey;
    int Min = 0, Max = 0;
    double Chance = 100;  // In per cent. At 0 the row shows no chance.
    Text NameKey;         // in place of the commodity's name
    Text Rarity;          // of a box's cards
    Ref<AssetConfig> Icon;  // in place of the commodity's

    LootBoxDisclosureModel(Text commodityKey, int min, int max, double chance)
        : CommodityKey(std::move(commodityKey)), Min(min), Max(max), Chance(chance) {}
    // what is no box holds itself
    static std::vector<Ref<LootBoxDisclosureModel>> Populate(const HarbixRewardModel& reward);
    // of its cards; these may have no amount
    static std::vector<Ref<LootBoxDisclosureModel>> Rarities(const HarbixRewardModel& box);
    // "5–20", "Up to 20", "10"
    Text AmountText() const;
};

class LootBoxDisclosureRewardItem final : public ViewModel<LootBoxDisclosureModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<Ref<AssetConfig>> _icon;
    Observable<Text> _amount, _name, _chance;
    Observable<bool> _isChanceRow, _isShard;
};

class LootBoxDisclosurePopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<HarbixRewardModel> Commodity;
        Text CustomMessage;  // above the rest
        bool UseBlueSkin = false;

        explicit Config(Ref<HarbixRewardModel> commodity)
            : PopupConfig("LootBoxDisclosurePopupContent", "popups/lootboxdisclosure.ab"),
              Commodity(std::move(commodity)) {}
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<Ref<AssetConfig>> _rewardIcon;
    Observable<LocalizableString> _containsMessage;
    Observable<Text> _customMessage;
    Observable<bool> _showCustomMessage, _showDuplicateInfo, _showTooltipInfo, _useBlueSkin;
    ObservableList<Ref<LootBoxDisclosureModel>> _rewards{true}, _chanceTypes{true};
};

// The same for a chest that is for sale, with the button that buys it.
class LootChestDisclosurePopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Text ChestCommodityKey;
        Ref<::Lexaro::PurchaseItemModel> PurchaseItemModel;

        Config() : PopupConfig("LootChestDisclosurePopupContent", "popups/lootchest.ab") {}
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnPurchase(Ref<PurchaseTransaction> transaction);

    Observable<Ref<AssetConfig>> _lootChestSprite;
    ObservableList<Ref<LootBoxDisclosureModel>> _lootChestRewards{true};
    Observable<bool> _isPurchasable;
    Observable<Ref<PurchaseItemModel>> _purchaseItemModel;
    Observable<Action<Ref<PurchaseTransaction>>> _onPurchase{
        {this, &LootChestDisclosurePopupContent::OnPurchase}};
};

// An info button for the commodity whose key it is bound to; available when that is a box or a pack.
class LootBoxDisclosureBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void ShowDisclosure();

    void Evaluate();

    ObserverOf<Text> _commodity;
    ObserverOf<int> _quantity;
    Observable<bool> _disclosureAvailable;  // not of gems, nor while rewards fly
    Observable<Text> _amount;
    bool _shouldDisableDisclosure = false;
    Connection _flights;
    Observable<Action<>> _showDisclosure{{this, &LootBoxDisclosureBinder::ShowDisclosure}};
};

}
