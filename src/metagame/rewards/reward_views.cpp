/*
 * Turns rewards and prices into the observable values that screen templates show. Each
 * OnModelUpdate runs its base class's version before it sets its own values, so the common ones,
 * such as name and quantity, come from CommodityVM. For chests, more values are read from the
 * prize box metadata. A reward also listens to its model's FlyUpEvent, and then either hands the
 * flight to the screen or asks IRewardService to carry it out.
 */
#include "metagame/rewards/reward_views.h"

#include "base/json.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/localization_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/reward_popups.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// ---- A reward ----

void HarbixRewardVM::Describe(PartFields& f) {
    // The base class adds "_dataSource", from which a view outside a list gets its model.
    CommodityVM::Describe(f);
    PART_FIELDS(f, HarbixRewardVM, _useBlueSkin);
}

void HarbixRewardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _rewardType, _rewardAssetToDraw, _specialRewardType, _icon, _prefab, _asset,
        _compressedImageDto, _model, _isAlone, _amountName, _claimed, _isRoundExtension, _canShowInfo,
        _showInfoAction, _rewardChestType, _rewardGems, _rewardCards, _rewardTickets,
        _showLexaroMasterCurrency, _lexaroMasterCurrencyKey, _medal, _flyUp, _flyUpComplete);
    CommodityVM::Fields(binder);
}

// The quantity is checked first, so a chest with quantity 0 draws nothing rather than a chest
// image.
static RewardAssetToDraw AssetToDraw(const HarbixRewardModel& reward) {
    if (reward.Quantity == 0) return RewardAssetToDraw::NONE;
    if (reward.IsChest()) return RewardAssetToDraw::CHEST_IMAGE;
    return reward.Category() == HarbixCategoryEnum::LEXARO_MASTERS ? RewardAssetToDraw::PREFAB
                                                                   : RewardAssetToDraw::IMAGE;
}

// The player may win card packs before the albums are unlocked. Then the name also says at which level they
// will be.
static Text NameOf(const HarbixRewardModel& reward) {
    const Text name = CommodityName(reward.CommodityKey, reward.Quantity);
    Service<ILevelUpService> levels;
    // The check for card packs comes first, so the level service isn't asked about other rewards.
    if (!reward.IsCardPack() || !levels->CheckFeatureLocked(FeatureLocks::META)) return name;
    return Concat(name, '\n',
        Format("VANITY_UNLOCKS_AT"_text.Localize(), levels->GetLevelToUnlock(FeatureLocks::META)));
}

void HarbixRewardVM::OnModelUpdate() {
    auto& reward = *Model();
    // Card packs may lack an icon, so they are neither logged nor initialised again. Init() has to
    // run before the base class's update and the setters below, because they all read the model.
    if (!reward.IconConfig && !reward.IsCardPack()) {
        Log::Warn("Reward has missing data",
            {{"Model.IconConfig == null", true}, {"Model.PrefabConfig == null", !reward.PrefabConfig}});
        reward.Init();
    }
    CommodityVM::OnModelUpdate();
    _rewardType.Set(reward.Category());
    _rewardAssetToDraw.Set(AssetToDraw(reward));
    _specialRewardType.Set(reward.RewardSpecialRewardType);
    _icon.Set(reward.GetIcon());
    _prefab.Set(reward.PrefabConfig);
    _asset.Set(reward.Asset);
    _compressedImageDto.Set(reward.CompressedImageDto);
    _model.Set(Model());
    // Quantities 0 and 1 both count as alone; from 2 on, this is false.
    _isAlone.Set(reward.Quantity < 2);
    _amountName.Set(NameOf(reward));
    _claimed.Set(reward.Claimed);
    _isRoundExtension.Set(reward.IsRoundExtension());
    _canShowInfo.Set(reward.IsVanityItem() || reward.IsCardPack() || reward.IsChest());
    ShowChestContents();
    // The connection is replaced at each update, so that repeated updates don't leave several
    // listeners that would each answer the event.
    _flyUpConnection = reward.FlyUpEvent.AddListener([this] { FlyUp(); });
}

void HarbixRewardVM::OnModelUnBind() {
    CommodityVM::OnModelUnBind();
    // Without this, the old model could still start a flight from this view after it has been
    // unbound.
    _flyUpConnection = {};
}

// Uses two sources: the loot lines tell whether the chest holds the masters' currency, and the
// JSON text in the metadata holds the counts. A reward that isn't a chest gets an empty loot list,
// which hides the currency.
void HarbixRewardVM::ShowChestContents() {
    auto box = Model()->IsChest() ? Model()->Metadata.As<PrizeBoxMetadata>() : nullptr;
    auto loot = box ? box->Loot : std::vector<Ref<PrizeBoxLootDto>>();
    auto medalLoot = std::ranges::find_if(
        loot, [](auto& line) { return line->CommodityKey.View().starts_with("LexaroMastersCurrency"); });
    _showLexaroMasterCurrency.Set(medalLoot != loot.end() && Service<ILexaroMastersService>()->IsReady());
    // The sprite arrives through a callback, so the previous medal is cleared first and isn't
    // shown in the meantime.
    _medal.Set(nullptr);
    if (_showLexaroMasterCurrency) {
        _lexaroMasterCurrencyKey.Set((*medalLoot)->CommodityKey);
        // The view model may be gone when the art arrives, so the callback holds only a weak
        // reference and checks it.
        Service<ILexaroMastersService>()->LoadLexaroMastersDLCData(
            (*medalLoot)->CommodityKey, [self = Weak(this)](auto& art) {
                if (self) self->_medal.Set(art.CurrencySprite);
            });
    }
    if (!box || box->Metadata.Empty()) return;
    // A failure is logged and goes no further. Otherwise it would leave OnModelUpdate before the
    // listener for the fly-up is added.
    try {
        const Value contents = ParseJson(box->Metadata.View());
        // A missing key counts as 0: {"GemsCountMin": 20} gives 20 gems, 0 cards and 0 tickets.
        auto countOf = [&](const char* name) {
            return contents.As<Value::Map>().Contains(name) ? contents.As<Value::Map>().Get(name).To<int>()
                                                            : 0;
        };
        _rewardCards.Set(countOf("LootCountMax"));
        _rewardGems.Set(countOf("GemsCountMin"));
        _rewardTickets.Set(countOf("VouchersCountMax"));
        _rewardChestType.Set(TooltipChestType::ARENA);
    } catch (const std::exception& failure) {
        Log::Error("Exception deserializing PrizeBoxMetadata on reward type chest - OnModelUpdate",
            {{"exception", failure.what()}, {"reward_model_prizebox_id", Model()->PrizeBoxId},
                {"reward_model_commodity_key", Model()->CommodityKey},
                {"reward_model_metadata", box->Metadata}});
    }
}

void HarbixRewardVM::FlyUp() {
    auto& reward = *Model();
    // This check must come before the flag is cleared: a hidden view leaves the flight due, so
    // that another view of the same model can still start it.
    if (!node->ActiveInHierarchy()) return;
    // Clearing the flag as it is read lets only one view start the flight, even if several listen
    // to the same model.
    const bool isDue = std::exchange(reward.IsFlightDue, false);
    if (!isDue) return;
    const Action<> onComplete = std::exchange(reward.FlyUpComplete, nullptr);
    if (_flyUp.HasObservers()) {
        // Must be set before the event is raised, because the listener has to find the callback
        // that it calls at the end.
        _flyUpComplete.Set(onComplete);
        _flyUp.Raise();
        return;
    }
    Service<IRewardService>()->FlyUp({.CommodityKeys{reward.CommodityKey},
        .Counts{reward.Quantity},
        .Source = Place()->WorldPosition(),
        .Callback = onComplete,
        .Stationary = IHarbixCommodityService::IsStationary(reward.CommodityKey)});
}

void HarbixRewardVM::OnInfoButtonPressed() {
    // The blue skin applies only to chests. Other rewards go to the prize box service even if it
    // is switched on.
    if (_useBlueSkin && Model()->IsChest()) {
        Service<IPopupsService>()->OpenPopup(
            RewardPopups::Disclosure(Model(), /*customMessage=*/nullptr, /*useBlueSkin=*/true));
    } else {
        Service<IPrizeBoxService>()->ShowDisclosure(Model());
    }
}

// ---- A reward with its rarity ----

void HarbixRewardRarityVM::Describe(PartFields& f) {
    HarbixRewardVM::Describe(f);
    PART_FIELDS(f, HarbixRewardRarityVM, _commonColor, _rareColor, _epicColor, _ticketColor, _gemsColor,
        _xpColor, _defaultColor);
}

void HarbixRewardRarityVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _rarity, _rarityTextParams, _nameLabelColor);
    HarbixRewardVM::Fields(binder);
}

void HarbixRewardRarityVM::OnModelUpdate() {
    HarbixRewardVM::OnModelUpdate();
    // Only chests get past this switch; the other categories set their colour and return, without
    // touching the rarity.
    switch (Model()->Category()) {
        using enum HarbixCategoryEnum;
        case CHESTS: break;
        case CURRENCY_XP: return _nameLabelColor.Set(_xpColor);
        case CURRENCY_GEMS: return _nameLabelColor.Set(_gemsColor);
        case TICKETS:
        case TICKETS_FREE: return _nameLabelColor.Set(_ticketColor);
        default: return _nameLabelColor.Set(_defaultColor);
    }
    auto showRarity = [this](MetagameRarity rarity, Color color, const Text& name) {
        // Maps 0 to 1 onto 0 to 255, rounded: the colour (1, 0.5, 0) gives 255, 128 and 0, hence
        // "FF8000". A part above 1 could need a third digit and break the RRGGBB form.
        auto toByte = [](float part) { return int(std::lround(part * 255)); };
        _rarity.Set(rarity);
        _rarityTextParams.Set(
            {Format("{0:X2}{1:X2}{2:X2}", toByte(color.r), toByte(color.g), toByte(color.b)), name});
        _nameLabelColor.Set(color);
    };
    const std::string_view style = Model()->StyleId.View();
    if (style.starts_with("TIER_3")) {
        showRarity(MetagameRarity::EPIC, _epicColor, "RARITY_EPIC"_text.Localize());
    } else if (style.starts_with("TIER_2")) {
        showRarity(MetagameRarity::RARE, _rareColor, "RARITY_RARE"_text.Localize());
    } else {
        // A style without a known tier, or an empty one, shares the common colour but has the
        // rarity UNDEFINED. Neither case passes a rarity name.
        const bool isCommon = style.starts_with("TIER_1");
        showRarity(isCommon ? MetagameRarity::COMMON : MetagameRarity::UNDEFINED, _commonColor, nullptr);
    }
}

// ---- A price ----

void HarbixCostVM::Describe(PartFields& f) {
    CommodityVM::Describe(f);
    PART_FIELDS(f, HarbixCostVM, _clickHandler);
}

void HarbixCostVM::Fields(ObservableBinder& binder) {
    // A template's button runs "_onclick", which calls Click(): it raises "_onClickEvent" first
    // and then invokes the handler set in "_clickHandler".
    SCREEN_FIELDS(binder, _icon, _hero, _tmpSpriteAsset, _onclick, _onClickEvent);
    CommodityVM::Fields(binder);
}

void HarbixCostVM::OnModelUpdate() {
    CommodityVM::OnModelUpdate();
    // Unlike a reward, a price is published as it stands: a missing icon is neither logged nor
    // followed by Init().
    _icon.Set(Model()->IconConfig);
    _hero.Set(Model()->PrefabConfig);
    _tmpSpriteAsset.Set(Model()->RichTextSpriteSheetConfig);
}

}
