// What a box may hold, told before it is bought or opened.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

struct LootBoxDisclosureModel : ModelBase {
    Text CommodityKey;
    int Min = 0, Max = 0;
    double Chance = 100;  // per cent

    LootBoxDisclosureModel(Text commodityKey, int min, int max, double chance) : CommodityKey(std::move(commodityKey)), Min(min), Max(max), Chance(chance) {}
    static std::vector<Ref<LootBoxDisclosureModel>> Populate(const HarbixRewardModel& reward);  // what is no box holds itself
    Text AmountText() const;                                                                    // "5–20", "Up to 20", "10"
};

class LootBoxDisclosureRewardItem final : public ViewModel<LootBoxDisclosureModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<Ref<AssetConfig>> _icon;
    Observable<Text> _amount, _name, _chance;
};

class LootBoxDisclosurePopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<HarbixRewardModel> Commodity;

        explicit Config(Ref<HarbixRewardModel> commodity)
            : PopupConfig("LootBoxDisclosurePopupContent", "popups/lootboxdisclosure.ab"), Commodity(std::move(commodity)) {}
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<Ref<AssetConfig>> _rewardIcon;
    Observable<LocalizableString> _containsMessage;
    ObservableList<Ref<LootBoxDisclosureModel>> _rewards{true};
};

// An info button for the commodity whose key it is bound to; available when that is a box.
class LootBoxDisclosureBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void ShowDisclosure();

    Observer _commodity;
    Observable<bool> _disclosureAvailable;
    Observable<Action<>> _showDisclosure{{this, &LootBoxDisclosureBinder::ShowDisclosure}};
};

}
