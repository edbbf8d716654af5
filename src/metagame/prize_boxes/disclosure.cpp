#include "metagame/prize_boxes/disclosure.h"

#include "base/culture.h"
#include "engine/parts.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/purchase_item.h"
#include "platform/foundation/api/records/prize_boxes.h"

namespace Lexaro {

// ---- Rows ----

std::vector<Ref<LootBoxDisclosureModel>> LootBoxDisclosureModel::Populate(const HarbixRewardModel& reward) {
    if (!reward.IsChest()) return {Make<LootBoxDisclosureModel>(reward.CommodityKey, reward.Quantity, reward.Quantity, 100)};
    std::vector<Ref<LootBoxDisclosureModel>> rows;
    for (auto& loot : reward.GetAllPrizeBoxReward()) {
        const double chance = loot->Chance().ToDouble();
        const bool isAsBefore = !rows.empty() && HarbixRewardModel(loot->CommodityKey, 1).Category() == HarbixCategoryEnum::META_CARD &&
                                CommodityName(loot->CommodityKey, 1) == CommodityName(rows.back()->CommodityKey, 1);
        if (isAsBefore) rows.back()->Chance += chance;  // the cards of one tile
        else if (loot->Max > 0 && chance > 0) rows.push_back(Make<LootBoxDisclosureModel>(loot->CommodityKey, loot->Min, loot->Max, chance));
    }
    return rows;
}

Text LootBoxDisclosureModel::AmountText() const {
    const Text most = Format("{0:N0}", Max);
    if (Min == 0) return Format(LocalizableString{"GENERIC_UP_TO", "Up to {0}"}.Localize(), most);
    return Min == Max ? most : Text(Format("{0:N0}–{1}", Min, most));
}

void LootBoxDisclosureRewardItem::Fields(ObservableBinder& binder) {
    binder.Field("_icon", _icon);
    binder.Field("_amount", _amount);
    binder.Field("_name", _name);
    binder.Field("_chance", _chance);
    ViewModel::Fields(binder);
}

void LootBoxDisclosureRewardItem::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& row = *Model();
    _icon.Set(HarbixRewardModel(row.CommodityKey, row.Max).GetHeaderIcon());
    _amount.Set(row.AmountText());
    _name.Set(CommodityName(row.CommodityKey, row.Max));
    _chance.Set(row.Chance >= 100 ? LocalizableString{"LOOT_BOX_DISCLOSURE_ALWAYS", "Always"}.Localize()
                                  : Text(Format(LocalizableString{"GENERIC_PERCENT", "{0}%"}.Localize(), Format("{0:0.##}", row.Chance))));
}

// ---- The popup ----

void LootBoxDisclosurePopupContent::Fields(ObservableBinder& binder) {
    binder.Field("_rewardIcon", _rewardIcon);
    binder.Field("_containsMessage", _containsMessage);
    binder.Field("_rewards", _rewards);
    PopupContent::Fields(binder);
}

void LootBoxDisclosurePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& commodity = *ConfigAs<Config>().Commodity;
    titleString = CommodityName(commodity.CommodityKey, commodity.IsChest() ? 1 : commodity.Quantity);
    _rewardIcon.Set(commodity.GetIcon());
    _containsMessage.Set(commodity.IsChest() ? LocalizableString{"LOOT_BOX_DISCLOSURE_CONTAINS", "This chest contains:"}
                                             : LocalizableString{"LOOT_BOX_DISCLOSURE_REWARD_CONTAINS", "This reward contains:"});
    _rewards.AddRange(LootBoxDisclosureModel::Populate(commodity));
}

// ---- Its button ----

void LootBoxDisclosureBinder::Describe(PartFields& f) { f.Field("_commodity", &LootBoxDisclosureBinder::_commodity); }

void LootBoxDisclosureBinder::Fields(ObservableBinder& binder) {
    binder.Field("_disclosureAvailable", _disclosureAvailable);
    binder.Field("_showDisclosure", _showDisclosure);
}

void LootBoxDisclosureBinder::OnStarted() {
    _commodity.Bind<Text>([this](const Text& key) { _disclosureAvailable.Set(!key.Empty() && HarbixRewardModel(key, 1).IsChest()); });
}

void LootBoxDisclosureBinder::ShowDisclosure() {
    if (_disclosureAvailable) Service<IPrizeBoxService>()->ShowDisclosure(Make<HarbixRewardModel>(_commodity.GetValue<Text>(), 1));
}

}
