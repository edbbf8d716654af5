/*
 * Decides which popup the player sees at each stage of a purchase. Init fills a table of offers by
 * commodity and trigger, which DisplayIACCannotAfford searches when the player can't pay. Before a
 * purchase, the price and the kind of goods decide whether the player is asked. Afterwards, a
 * success gets a confirmation that suits the goods and is marked as acknowledged, while a failure
 * is kept in `_failedPurchase` for the error popup.
 */
#include "metagame/store/purchase_messaging.h"

#include "app/popups/api/error_popups.h"
#include "app/popups/api/generic_prompt_popup.h"
#include "framework/shell/api/errors_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_texts.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/store/purchase_popups.h"
#include "metagame/store/transaction_service.h"
#include "rules/board/api/lexaro_errors.h"

namespace Lexaro {

// The offers for players who are short of gems. The trigger and the logo stand for the mode in which the
// player wanted to buy something.
static constexpr struct {
    // `logo` and `logoArchive` are set together or are both null. Init tests only `logo`.
    const char *trigger, *storefront, *liveOpsStorefront, *logo, *logoArchive;
} GemsUpsells[] = {
    {NO_TRIGGER_SPECIFIED, "UpsellGemStore", "UpsellLiveOpsGemStore", nullptr, nullptr},
    {"duels", "UpsellDuels", "UpsellLiveopsDuels", "duels", "lobby/events.ab"},
    {"gauntlet", "UpsellGauntlet", "UpsellLiveopsGauntlet", "gauntlet", "lobby/events.ab"},
    {"pvp", "UpsellPVP", "UpsellLiveopsPVP", nullptr, nullptr},
    {"arena", "UpsellArena", "UpsellLiveopsArena", nullptr, nullptr},
    {"rush", "UpsellArena", "UpsellLiveopsArena", "Logo", "gamemodes/arena/rush.ab"},
    {"raradid", "UpsellArena", "UpsellLiveopsArena", "Logo", "gamemodes/arena/raradid.ab"},
    {"daroredi", "UpsellArena", "UpsellLiveopsArena", "Logo", "gamemodes/arena/vadirive.ab"},
};

void LexaroPurchaseMessaging::Init() {
    for (auto& row : GemsUpsells) {
        CurrencyUpsellBasePopupConfig config("Gems", row.storefront, row.liveOpsStorefront, "UpsellGemStore");
        if (row.logo) config.Logo = {row.logo, row.logoArchive};
        RegisterOutOfCommodityPopup(row.trigger, config);
    }
    // Registered without a trigger of its own, so a player who lacks this currency gets the same
    // offer in each mode.
    CurrencyUpsellBasePopupConfig masters(
        "LexaroMastersCurrency", "UpsellLexaroMastersStore", "", "UpsellLexaroMastersStore");
    masters.assetName = "LexaroMastersUpsellPopupContent";
    RegisterOutOfCommodityPopup(NO_TRIGGER_SPECIFIED, masters);
    // The function runs when the error is shown, not here, so it reads the `_failedPurchase` of
    // that moment.
    Service<IErrorsService>()->RegisterMessage(LexaroErrors::Store::GeneralPurchaseError, [](auto&) {
        return Make<StoreErrorMessagePopupContent::StoreErrorConfig>(
            Service<LexaroPurchaseMessaging>()->_failedPurchase);
    });
}

// ---- When the player can't pay ----

void LexaroPurchaseMessaging::RegisterOutOfCommodityPopup(
    const Text& trigger, const CurrencyUpsellBasePopupConfig& config) {
    _upsells[config.CommodityKey].Set(trigger, config);
}

void LexaroPurchaseMessaging::DisplayIACCannotAfford(
    const Text& commodityKey, int missing, const Text& fromPath, const Text& trigger) {
    auto& upsells = _upsells[commodityKey];
    // For "Gems", the trigger "duels" finds its own row. For "LexaroMastersCurrency" it has none,
    // so the offer without a trigger is taken.
    auto* upsell = upsells.Contains(trigger) ? upsells.Find(trigger) : upsells.Find(NO_TRIGGER_SPECIFIED);
    if (upsell) {
        // Works on a copy, because `From` and `AmountNeeded` belong to this one attempt and the
        // registered offer is used again.
        auto config = Make<CurrencyUpsellBasePopupConfig>(*upsell);
        config->From = fromPath;
        config->AmountNeeded = missing;
        return _popups->OpenPopup(config);
    }
    DomainEvents::Raise(ErrorDomainEvent(
        LexaroErrors::Store::CannotAffordTransaction, nullptr, "IAC Purchase - " + commodityKey));
    auto config = Make<ErrorPopupContent::Config>();
    config->localizedTitle = "PURCHASE_CANNOT_AFFORD_TITLE"_text;
    config->localizedMessage = "PURCHASE_ERROR_CANNOT_AFFORD"_text;
    config->Args = InSentence(CommodityName(commodityKey, 2));
    _popups->OpenPopup(config);
}

// ---- Before a purchase ----

bool LexaroPurchaseMessaging::ShouldShowPrePurchaseConfirmation(const PurchaseItemModel& item) const {
    // Purchases with real money or videos don't get past this line, nor do items that turn the
    // question off themselves.
    if (!item.IsCurrencyPurchase() || !item.ShouldShowPrePurchaseConfirmation()) return false;
    const auto price = item.FirstDebit();
    int threshold = 0;
    if (price.CommodityKey == "Gems") {
        threshold = Settings::PrepurchaseThresholdGems();
    } else if (price.CommodityKey == "Coins") {
        threshold = Settings::PrepurchaseThresholdCoins();
    }
    // A threshold of 0 turns this check off, which is also the case for currencies other than gems
    // and coins. With a threshold of 100, a price of 100 asks and 99 doesn't.
    const bool isExpensive = threshold > 0 && price.Quantity >= threshold;
    // Boards are asked about at any price.
    return isExpensive || item.FirstCredit().CommodityCategoryKey == "Boards";
}

void LexaroPurchaseMessaging::RequestPurchaseConfirmation(
    const Ref<PurchaseItemModel>& item, Answer<bool> onDecided) {
    // A new price asks even if the item turns the question off. Without a question, `onDecided`
    // runs before this method returns.
    if (!item->IsPriceNew && !ShouldShowPrePurchaseConfirmation(*item)) return onDecided(true);
    _popups->OpenPopup(Make<PrePurchasePopup::Config>(item, std::move(onDecided)), /*forceNew=*/true);
}

// ---- After a purchase ----

static Ref<PopupConfig> NoAdsConfirmation(const PurchaseItemModel& item) {
    auto config = Make<GenericPromptPopup::Config>("NoAdsPurchaseConfirmationPopup", "lobby/store/popup.ab");
    config->DescriptionParams = item.DisplayName();
    config->Buttons = {{"STREAMLINE_WELCOME_BUTTON"_text, nullptr, GameButtonColor::Orange}};
    return config;
}

// Expects a purchase that has succeeded. The first matching case wins, so exactly one kind of
// popup is shown.
void LexaroPurchaseMessaging::DisplayConfirmation(const Ref<PurchaseTransaction>& transaction) {
    auto& item = *transaction->ItemModel;
    // A bundle gets the general popup, even if it contains a cosmetic item or a prize box.
    const bool isSingle = item.Credits.size() == 1;
    const auto cosmetic = isSingle
        ? Service<IVanityService>()->GetBaseVanityModelByKey(item.FirstCreditCommodityKey())
        : nullptr;
    if (cosmetic) {
        _popups->OpenPopup(VanityPopups::AcquiredItem(cosmetic, PrizeBoxPlace::PURCHASE), /*forceNew=*/true,
            /*opened=*/nullptr, /*ignorePause=*/true);
    } else if (isSingle && (item.IsAPrizeBox() || item.IsACardPack())) {
        // These are opened at once.
        Service<IPrizeBoxService>()->Show(PrizeBoxPlace::PURCHASE, PrizeBoxesOf(*transaction), nullptr);
    } else if (isSingle && item.FirstCredit().CommodityCategoryKey == "NoAds") {
        _popups->OpenPopup(NoAdsConfirmation(item), /*forceNew=*/true);
    } else {
        _popups->OpenPopup(Make<DefaultPurchaseConfirmation::Config>(transaction), /*forceNew=*/true);
    }
    // Only the redemption state changes here; the other two are passed on as they are.
    // LexaroPurchaseService::OnRecovered shows no confirmation for an acknowledged purchase, so
    // this keeps it from being confirmed again.
    Service<TransactionService>()->UpdateState(*transaction, transaction->TransactionState,
        transaction->PurchaseState, RedemptionState::ACKNOWLEDGED);
}

void LexaroPurchaseMessaging::DisplayError(const PurchaseTransaction& transaction, const Action<>& retry) {
    if (transaction.IsCancelled()) return;
    // A deferred payment may still be approved, so it gets a plain message and is not stored as
    // failed.
    if (transaction.IsDeferred()) {
        auto config = Make<MessagePopupContent::Config>();
        config->localizedMessage = "PURCHASE_DEFERRED"_text;
        return _popups->OpenPopup(config);
    }
    // Must be set before the event is raised, because the function registered in Init builds the
    // popup from it. It is a copy, so it doesn't depend on how long the caller keeps the
    // transaction.
    _failedPurchase = transaction;
    // `retry` is null for a recovered purchase, as no purchase model is left to start again.
    DomainEvents::Raise(ErrorDomainEvent(
        LexaroErrors::Store::GeneralPurchaseError, retry, "Purchase " + transaction.ItemModel->ListingId));
}

}
