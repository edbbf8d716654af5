/*
 * Turns the server's data about a box into rows with amounts and chances, and shows them in two
 * popups and behind an info button. Populate() combines the totals in the metadata with the loot
 * list, whose odds OddsForPlayer first adapts to the cards that the player still needs.
 * RarityRowsFor() reads the rarities from the metadata alone. LootBoxDisclosureRewardItem then
 * writes each row as text. Metadata that can't be parsed counts as empty, so that rows are missing
 * but the popup still opens.
 */
#include "metagame/prize_boxes/disclosure.h"

#include "base/culture.h"
#include "base/json.h"
#include "base/numbers.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/reward_popups.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/api/records/prize_boxes.h"

namespace Lexaro {

// ---- Rows ----

using Rows = std::vector<Ref<LootBoxDisclosureModel>>;

// Reads an object that may also be sent as JSON text. Returns an empty one if there is none.
static Value::Map ReadObject(const Value& value) {
    // JSON that is valid but no object, such as a list or a number, also gives an empty map.
    // Callers can thus look up keys without checking the result first.
    try {
        const Value tree = value.Is<Text>() ? ParseJson(value.ToText().View()) : value;
        return tree.Is<Value::Map>() ? tree.As<Value::Map>() : Value::Map();
    } catch (const std::exception&) {
        return {};
    }
}

// The additional data about a box, which the server sends as JSON text.
static Value::Map MetadataOf(const HarbixRewardModel& box) {
    auto metadata = box.Metadata.As<PrizeBoxMetadata>();
    return metadata && !metadata->Metadata.Empty() ? ReadObject(metadata->Metadata) : Value::Map();
}

template <class N>
static std::optional<N> ReadNumber(const Value& value) {
    // Goes through text, so that 5 and "5" are read alike. An absent value gives nullopt, which
    // lets TotalRows() tell a missing total from a total of 0.
    return value.None() ? std::nullopt : ParseNumber<N>(value.ToText().View());
}

// The rows for the totals in a box's metadata, such as "GemsCountMin" and "GemsCountMax".
static Rows TotalRows(const Value::Map& metadata) {
    // Each prefix is completed with "Min" and "Max" to find the two numbers. Without a NameKey,
    // the row shows the name of its commodity.
    static constexpr struct {
        const char *Prefix, *CommodityKey, *NameKey = nullptr;
        bool IsRange = false;  // otherwise, the row only shows the maximum, as "Up to …"
    } totals[] = {
        {"GemsCount", "Gems", nullptr, /*IsRange=*/true},
        {"LootCount", "Cards", "LOOT_BOX_DISCLOSURE_CARDS"},
        {"VouchersCount", "Tickets"},
        {"ShowdownVouchersCount", "ShowdownTickets"},
        {"CardPacks", "CardPack.Bronze", "LOOT_BOX_DISCLOSURE_CARD_PACKS"},
    };
    Rows rows;
    for (auto& total : totals) {
        const auto min = ReadNumber<int>(metadata.Get(Concat(total.Prefix, "Min")));
        const auto max = ReadNumber<int>(metadata.Get(Concat(total.Prefix, "Max")));
        // Both ends must be present, even where the row only shows the maximum.
        if (!min || !max || *max <= 0) continue;
        // A minimum of 0 makes AmountText() write "Up to …". With 5 and 20 in the metadata, gems
        // read "5–20", but tickets read "Up to 20".
        const int shownMin = total.IsRange ? *min : 0;
        auto& row = rows.emplace_back(Make<LootBoxDisclosureModel>(total.CommodityKey, shownMin, *max));
        row->NameKey = total.NameKey;
    }
    return rows;
}

// The server sends the same odds to every player. But a box gives only those tile cards that the player still
// needs, and these share the odds of the others. When the player needs none, the box gives a substitute,
// which the server lists with a chance of 0.
class OddsForPlayer {
public:
    // Both sums must cover the whole list before Of() can scale a single entry.
    explicit OddsForPlayer(const std::vector<Ref<PrizeBoxLootDto>>& contents) {
        for (auto& loot : contents) {
            const auto card = CardOf(*loot);
            if (card) _chanceOfCards += loot->Chance().ToDouble();
            if (card && IsMissing(*card)) _chanceOfMissingCards += loot->Chance().ToDouble();
        }
    }
    // Scales the needed cards so that together they reach the chance of all cards. If three cards
    // have 30, 20 and 10 percent and the player needs only the last two, the factor is 60 / 30 =
    // 2. They get 40 and 20, and the first gets 0.
    double Of(const PrizeBoxLootDto& loot) const {
        const double chance = loot.Chance().ToDouble();
        if (const auto card = CardOf(loot)) {
            return IsMissing(*card) ? chance * _chanceOfCards / _chanceOfMissingCards : 0;
        }
        // If the cards have 60 percent in total and none is needed, an entry sent with 0 gets
        // these 60. In a box without cards the sum is 0, so such an entry stays at 0 and
        // Populate() leaves it out.
        const bool isSubstitute = chance <= 0 && _chanceOfMissingCards <= 0;
        return isSubstitute ? _chanceOfCards : chance;
    }

private:
    static Ref<TileIngredientModel> CardOf(const PrizeBoxLootDto& loot) {
        return Service<IVanityService>()->GetTileCardModel(loot.CommodityKey);
    }
    // With 3 of 4 parts, a card is still needed; with 4, it isn't. The inventory is read at each
    // call, so the constructor and Of() only agree while it stays the same. Don't keep an
    // OddsForPlayer for later.
    static bool IsMissing(const TileIngredientModel& card) {
        return Service<ILexaroProfileService>()->GetInventory(card.CommodityKey) < card.PartsTotalNeeded;
    }
    double _chanceOfCards = 0, _chanceOfMissingCards = 0;
};

// The order of the rows is the order on the screen: first the totals, then the loot as the server
// lists it, then charms that only the metadata names.
Rows LootBoxDisclosureModel::Populate(const HarbixRewardModel& reward) {
    if (!reward.IsChest()) {
        // Equal ends give a plain amount, and the default chance of 100 is shown as certain.
        return {Make<LootBoxDisclosureModel>(reward.CommodityKey, reward.Quantity, reward.Quantity)};
    }
    const auto metadata = MetadataOf(reward);
    Rows rows = TotalRows(metadata);
    // Where the metadata has totals, they cover everything but the masters' currency and the charms. Only
    // these get additional rows.
    const bool hasTotals = !rows.empty();
    // Only set by loot that passes the checks below. A charm that is left out for its chance
    // doesn't keep the metadata's charms from being listed.
    bool hasCharms = false;
    const OddsForPlayer odds(reward.GetAllPrizeBoxReward());
    for (auto& loot : reward.GetAllPrizeBoxReward()) {
        // Only made to classify the loot. The row itself is built from the DTO.
        const HarbixRewardModel line(loot->CommodityKey, loot->Max);
        const bool isMasters = line.RewardType() == PrizeBoxRewardType::LEXARO_MASTERS;
        // The masters' currency depends on its service alone, with or without totals.
        const bool isShown =
            isMasters ? Service<ILexaroMastersService>()->IsReady() : !hasTotals || line.IsCharm();
        const double chance = odds.Of(*loot);
        // After the scaling, a chance of 0 marks cards that the player no longer needs, and a
        // substitute that isn't due.
        if (!isShown || loot->Max <= 0 || chance <= 0) continue;
        // The cards of one tile follow each other and have the same name. They share a row.
        const bool isSameTile = !rows.empty() && line.Category() == HarbixCategoryEnum::META_CARD &&
            CommodityName(line.CommodityKey, 1) == CommodityName(rows.back()->CommodityKey, 1);
        if (isSameTile) {
            // Cards with 40 and 20 percent give one row with 60. The row keeps the key and the
            // amounts of the first card.
            rows.back()->Chance += chance;
        } else {
            rows.push_back(Make<LootBoxDisclosureModel>(loot->CommodityKey, loot->Min, loot->Max, chance));
        }
        hasCharms |= line.IsCharm();
    }
    // If the loot has no charms, the metadata may list some.
    if (hasCharms) return rows;
    // Maps the key of each charm to its amount, and may itself be JSON text within the metadata.
    // No chance is given here, so these rows keep the default of 100.
    for (auto& [key, value] : ReadObject(metadata.Get("LootCharms"))) {
        const int amount = ReadNumber<int>(value).value_or(0);
        if (amount > 0 && HarbixRewardModel(key, amount).IsCharm()) {
            rows.push_back(Make<LootBoxDisclosureModel>(key, amount, amount));
        }
    }
    return rows;
}

// Joins two objects by the name of the rarity: "LootRarities" has the chance under "Rare", and
// "LootMinMax" has the amounts under "RareMin" and "RareMax".
Rows LootBoxDisclosureModel::RarityRowsFor(const HarbixRewardModel& box) {
    const auto metadata = MetadataOf(box);
    const auto chances = ReadObject(metadata.Get("LootRarities"));
    const auto amounts = ReadObject(metadata.Get("LootMinMax"));
    Rows rows;
    for (auto [rarity, name] : {std::pair("Common", "LOOT_BOX_DISCLOSURE_COMMON"), {"Rare", "RARITY_RARE"},
             {"Epic", "RARITY_EPIC"}}) {
        const double chance = ReadNumber<double>(chances.Get(rarity)).value_or(0);
        const int min = ReadNumber<int>(amounts.Get(Concat(rarity, "Min"))).value_or(0);
        const int max = ReadNumber<int>(amounts.Get(Concat(rarity, "Max"))).value_or(0);
        // Either number is enough for a row. With only a chance, Max stays 0, which the view takes
        // as the sign of a row without an amount.
        if (chance <= 0 && max <= 0) continue;
        // If the amounts are known but no chance is given, the cards count as certain: "RareMin" 2
        // and "RareMax" 5 alone give "2–5" with a chance of 100. All rarities use the key "Cards",
        // and NameKey tells them apart.
        auto& row = *rows.emplace_back(Make<LootBoxDisclosureModel>(
            "Cards", min, max, chance > 0 ? chance : LootBoxDisclosureModel::CertainChance));
        row.NameKey = name;
        row.Rarity = rarity;
    }
    return rows;
}

Text LootBoxDisclosureModel::CardCountText(const HarbixRewardModel& box) {
    const auto metadata = MetadataOf(box);
    const auto min = ReadNumber<int>(metadata.Get("LootCountMin"));
    const auto max = ReadNumber<int>(metadata.Get("LootCountMax"));
    // 5 and 20 give a text. 10 and 10, or a missing end, give "".
    const bool isRange = min && max && *min < *max;
    return isRange ? Format("CHEST_PREPURCHASE_CARD_INFO"_text.Localize(), *min, *max) : Text("");
}

Text LootBoxDisclosureModel::AmountText() const {
    const Text maxText = Format("{0:N0}", Max);
    // Tested before the equality, so a row with 0 and 0 reads "Up to 0" and not "0".
    if (Min == 0) return Format("GENERIC_UP_TO"_text.Localize(), maxText);
    if (Min == Max) return maxText;
    return Format("LOOT_BOX_DISCLOSURE_RANGE"_text.Localize(), Format("{0:N0}", Min), maxText);
}

static Text ChanceText(double chance) {
    // Chances from 1 percent on are written with one decimal, so 99.95 and more would round to
    // 100. Sums that miss 100 by a rounding error are covered, too.
    constexpr double ShownAsCertain = 99.95;
    if (chance <= 0) return "";
    if (chance >= ShownAsCertain) return "LOOT_BOX_DISCLOSURE_ALWAYS"_text.Localize();
    // Small chances get a second decimal: 0.25 stays 0.25, while 12.34 becomes 12.3.
    return Format("GENERIC_PERCENT"_text.Localize(), Format(chance < 1 ? "{0:0.##}" : "{0:0.#}", chance));
}

void LootBoxDisclosureRewardItem::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _icon, _amount, _name, _chance, _isChanceRow, _isShard);
    ViewModel::Fields(binder);
}

void LootBoxDisclosureRewardItem::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& row = *Model();
    _icon.Set(row.Icon ? row.Icon : HarbixRewardModel(row.CommodityKey, row.Max).GetHeaderIcon());
    _amount.Set(row.AmountText());
    _isChanceRow.Set(row.Max == 0);
    // A row with its own NameKey stands for a group, such as all rare cards, and not for the card
    // of one tile.
    _isShard.Set(HarbixRewardModel(row.CommodityKey, row.Max).Category() == HarbixCategoryEnum::META_CARD &&
        row.NameKey.Empty());
    _name.Set(row.NameKey.Empty() ? CommodityName(row.CommodityKey, row.Max)
                                  : LocalizableString{row.NameKey, row.NameKey}.Localize());
    _chance.Set(ChanceText(row.Chance));
}

// ---- The popup ----

void LootBoxDisclosurePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _rewardIcon, _containsMessage, _rewards, _chanceTypes, _customMessage,
        _showCustomMessage, _showDuplicateInfo, _showJackpotInfo, _showTooltipInfo, _useBlueSkin);
    PopupContent::Fields(binder);
}

// The lists are added to without being cleared, so a second run on the same popup would double the
// rows.
void LootBoxDisclosurePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    auto& commodity = *config.Commodity;
    // A chest is named as a single one, whatever its quantity.
    titleString = CommodityName(commodity.CommodityKey, commodity.IsChest() ? 1 : commodity.Quantity);
    _rewardIcon.Set(commodity.GetIcon());
    _containsMessage.Set(commodity.IsChest() ? "LOOT_BOX_DISCLOSURE_CONTAINS"_text
                                             : "LOOT_BOX_DISCLOSURE_REWARD_CONTAINS"_text);
    _rewards.AddRange(LootBoxDisclosureModel::Populate(commodity));
    _chanceTypes.AddRange(LootBoxDisclosureModel::RarityRowsFor(commodity));
    // Has to follow the filling of _chanceTypes, because it asks whether there are rows.
    _showTooltipInfo.Set(_chanceTypes.Any());
    _customMessage.Set(config.CustomMessage);
    _showCustomMessage.Set(!config.CustomMessage.Empty());
    const Value noDuplicates = MetadataOf(commodity).Get("NoDuplicates");
    // A custom message replaces the note about duplicates. The test is for null, so a message that
    // is given but empty hides the note as well, while _showCustomMessage stays false.
    _showDuplicateInfo.Set(config.CustomMessage.Null() && !noDuplicates.None() &&
        EqualIgnoreCase(noDuplicates.ToText().View(), "true"));
    _showJackpotInfo.Set(commodity.IsChest());
    _useBlueSkin.Set(config.UseBlueSkin);
}

// Only prepares the config; showing it is up to the caller. `reward` must not be null, since
// ProcessConfig() dereferences it.
Ref<PopupConfig> RewardPopups::Disclosure(
    Ref<HarbixRewardModel> reward, Text customMessage, bool useBlueSkin) {
    auto config = Make<LootBoxDisclosurePopupContent::Config>(std::move(reward));
    config->CustomMessage = std::move(customMessage);
    config->UseBlueSkin = useBlueSkin;
    return config;
}

// ---- A chest for sale ----

void LootChestDisclosurePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _lootChestSprite, _lootChestRewards, _isPurchasable, _purchaseItemModel, _onPurchase);
    PopupContent::Fields(binder);
}

void LootChestDisclosurePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    const HarbixRewardModel chest(config.ChestCommodityKey, 1);
    titleString = CommodityName(chest.CommodityKey, 1);
    // With a listing, the purchase button takes the place of the accept button.
    isAcceptButtonVisible = !config.PurchaseItemModel;
    _lootChestSprite.Set(Service<ICommodityIconService>()->GetRewardSprite(chest.CommodityKey, 1));
    Rows rarities = LootBoxDisclosureModel::RarityRowsFor(chest);
    // Puts the least likely rarity first: 70, 25 and 5 percent become 5, 25 and 70. Rows with
    // equal chances, such as those without a given one, stay in the order common, rare, epic.
    std::ranges::stable_sort(rarities, {}, [](auto& row) { return row->Chance; });
    _lootChestRewards.AddRange(LootBoxDisclosureModel::Populate(chest));
    _lootChestRewards.AddRange(rarities);
    _purchaseItemModel.Set(config.PurchaseItemModel);
    _isPurchasable.Set(config.PurchaseItemModel != nullptr);
}

// Opens the chest right after it has been bought. Unless the purchase succeeded, nothing happens
// and the popup stays as it is.
void LootChestDisclosurePopupContent::OnPurchase(Ref<PurchaseTransaction> transaction) {
    if (!transaction->IsSuccesfulPurchase()) return;
    const Text key = ConfigAs<Config>().ChestCommodityKey;
    const auto ids = transaction->GetPrizeBoxHashes(key);
    // The hashes name the boxes that the purchase has brought. Without one there is nothing to
    // open.
    if (ids.empty()) {
        return Log::Warn(
            "The prizebox inventory doesn't have any chest commodity key", {{"ChestCommodityKey", key}});
    }
    Service<IPrizeBoxService>()->Show(
        PrizeBoxPlace::LOOT_CHEST_DISCLOSURE, HarbixRewardModel::Parse(key, 1, ids), nullptr);
}

// `listing` may be null. The popup then only informs, and can't sell the chest.
Ref<PopupConfig> RewardPopups::LootChestDisclosure(Text chestCommodityKey, Ref<PurchaseItemModel> listing) {
    auto config = Make<LootChestDisclosurePopupContent::Config>();
    config->ChestCommodityKey = std::move(chestCommodityKey);
    config->PurchaseItemModel = std::move(listing);
    return config;
}

// ---- The info button ----

void LootBoxDisclosureBinder::Describe(PartFields& f) {
    PART_FIELDS(f, LootBoxDisclosureBinder, _commodity, _quantity);
}

void LootBoxDisclosureBinder::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _disclosureAvailable, _amount, _showDisclosure);
}

void LootBoxDisclosureBinder::OnStarted() {
    _commodity.Bind<Text>([this](const Text&) { UpdateAvailability(); });
    // The amount is only shown from 2 on: 3 gives "x3", and 1 gives an empty text.
    _quantity.Bind<int>([this](int amount) { _amount.Set(amount > 1 ? Format("x{0:N0}", amount) : ""); });
    _flyUpConnection = DomainEvents::RegisterDomainEventHandler<RewardFlyUpEvent>([this](auto& e) {
        // Other stages of a fly-up leave the flag as it is.
        if (e.Option == RewardFlyUpEvent::START || e.Option == RewardFlyUpEvent::END) {
            _areRewardsFlying = e.Option == RewardFlyUpEvent::START;
            UpdateAvailability();
        }
    });
}

void LootBoxDisclosureBinder::UpdateAvailability() {
    // Read from the observer, because the fly-up handler calls this without a key.
    const Text key = _commodity.GetValue<Text>();
    _disclosureAvailable.Set(!key.Empty() && key != "Gems" && !_areRewardsFlying);
}

void LootBoxDisclosureBinder::ShowDisclosure() {
    // Checked again here, so that a tap has no effect while the rewards fly, whatever the button
    // looks like.
    if (_disclosureAvailable) {
        Service<IPrizeBoxService>()->ShowDisclosure(
            Make<HarbixRewardModel>(_commodity.GetValue<Text>(), std::max(_quantity.GetValue<int>(), 1)));
    }
}

}
