// Shows the player what a prize box may contain, and how likely that is, before it is bought or opened.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/purchase_service.h"

namespace Lexaro {

// One row: something that the box may contain.
struct LootBoxDisclosureModel : ModelBase {
    static constexpr double CertainChance = 100;

    Text CommodityKey;
    int Min = 0, Max = 0;
    double Chance = CertainChance;  // percent; the row shows no chance if it is 0
    Text NameKey;  // replaces the commodity's name
    Text Rarity;  // set by RarityRowsFor()
    Ref<AssetConfig> Icon;  // replaces the commodity's icon

    LootBoxDisclosureModel(Text commodityKey, int min, int max, double chance = CertainChance)
        : CommodityKey(std::move(commodityKey)), Min(min), Max(max), Chance(chance) {}

    // The rows for a box. Any other reward gets a single row, for itself.
    static std::vector<Ref<LootBoxDisclosureModel>> Populate(const HarbixRewardModel& reward);
    // One row for each rarity of the cards in a box. Max is 0 if only the chance is known.
    static std::vector<Ref<LootBoxDisclosureModel>> RarityRowsFor(const HarbixRewardModel& box);

    // Tells how many cards are in a box. Returns "" unless the box discloses a range.
    static Text CardCountText(const HarbixRewardModel& box);

    Text AmountText() const;  // such as "5–20", "Up to 20" or "10"
};

// The view of one row.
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
        Text CustomMessage;  // shown at the top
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
    Observable<bool> _showCustomMessage, _showDuplicateInfo, _showJackpotInfo, _showTooltipInfo, _useBlueSkin;
    ObservableList<Ref<LootBoxDisclosureModel>> _rewards{true}, _chanceTypes{true};
};

// Shows what a chest that is for sale may contain, with a button that buys the chest.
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

// An info button that shows what the bound commodity may contain.
class LootBoxDisclosureBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void ShowDisclosure();

    void UpdateAvailability();

    ObserverOf<Text> _commodity;
    ObserverOf<int> _quantity;
    Observable<bool> _disclosureAvailable;  // false for gems, and while rewards are flying
    Observable<Text> _amount;
    bool _areRewardsFlying = false;
    Connection _flyUpConnection;
    Observable<Action<>> _showDisclosure{{this, &LootBoxDisclosureBinder::ShowDisclosure}};
};

}
