/*
 * Ties boosts to the course of a game: turns purchases into free uses, charges for boosts and
 * counts their uses on the current rack. Init must run first, because the other methods work on
 * the parcels and the cost logic that it sets up. ProcessAction and ResolvePreGameBoosts both add
 * to the same FreebiesLeft counts. UseBoost runs the effect that its caller passes in between the
 * price check and the payment.
 */
#include "rules/play/boost_module.h"

#include "platform/foundation/api/ledger.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/store_front_contexts.h"

namespace Lexaro {

bool ChangesRack(BoostType type) {
    using enum BoostType;
    return type == SwapTileBoost || type == SwapAllTilesBoost || type == SwapTilesV2Boost ||
        type == BlankTileBoost;
}

// Walks back from the latest action and stops at the first turn or rack change. For a boost X and
// the actions X, turn, X, X the result is 2. A boost that itself changes the rack gives 0, since
// the stop is checked before the count.
int CountUsesOnRack(const GameRulesDataParcel& game, BoostType type) {
    int uses = 0;
    for (auto& action : std::views::reverse(game.Actions)) {
        auto use = action.As<BoostUsageAction>();
        if (action->ActionType() == ActionType::COMPLETE_TURN || (use && ChangesRack(use->BoostType()))) {
            break;
        }
        if (use && use->BoostType() == type) ++uses;
    }
    return uses;
}

void BaseBoostModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    Rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
    Boosts = GetParcel<BoostsDataParcel>(parcels);
    _costs.emplace(parcels);
}

// When a player buys an extension of a game, the boosts that come with it are in the player's inventory.
// One of each kind is taken from there and becomes a free use in this game.
Ref<ActionBase> BaseBoostModule::ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    auto extension = action.As<ExtendGameAction>();
    if (!extension || extension->PurchasedListing.Empty() || extension->PurchasedStorefrontContext.Empty()) {
        return nullptr;
    }
    auto boughtItems = Service<ICommonStorefrontService>()->GetListingCredits(
        extension->PurchasedStorefrontContext, extension->PurchasedListing);
    Service<ICommonCommodityService> commodities;
    LedgerEntry entry{LexaroLedgerEntryTypes::BoostRandomUpsell, ReferenceType::StoreListingName,
        extension->PurchasedListing, TransactionData, nullptr};
    for (auto& line : boughtItems) {
        if (!commodities->CommodityKeyIsOfCategory(
                line->CommodityKey, CommodityKeys::CategoryKeys::BoostsCategory)) {
            continue;
        }
        // A replay leaves the inventory alone, so the boost isn't taken a second time, but the
        // free use below is still added to the game's data.
        if (!HasFlag(flags, GameModuleProcessFlags::Replay)) {
            Service<ICommonInventoryService>()->DebitCommodity(action->UserId, line->CommodityKey, 1, entry);
        }
        Boosts->IncrementFreeBoostLeft(
            action->UserId, BoostCommodityMapping::GetBoostTypeFromCommodityKey(line->CommodityKey));
    }
    return nullptr;
}

void BaseBoostModule::ResolvePreGameBoosts() {
    if (!Boosts) return;
    const Text context = StoreFrontContexts::PreGameBoosts(Boosts->BoostStorefrontContext);
    Service<ICommonStorefrontService> store;
    for (auto& listing : Boosts->PreGameBoostListings) {
        const int buyer = Rules->Players.at(0)->UserId;
        auto credits = store->GetListingCredits(context, listing);
        auto debits = store->GetListingDebits(context, listing);
        // A listing is skipped unless it both grants and costs something. Only its first credit
        // and first debit are used.
        if (credits.empty() || debits.empty()) continue;
        auto& freeUses = Boosts->FreebiesLeft[buyer];
        freeUses[BoostCommodityMapping::GetBoostTypeFromCommodityKey(credits[0]->CommodityKey)] +=
            credits[0]->Quantity;
        LedgerEntry entry{LexaroLedgerEntryTypes::BoostPrepurchase, nullptr, nullptr, {}, nullptr};
        Service<ICommonInventoryService>()->DebitCommodity(
            buyer, debits[0]->CommodityKey, debits[0]->Quantity, entry);
    }
}

void BaseBoostModule::UseBoost(
    const BoostUsageAction& use, GameModuleProcessFlags flags, Callee<bool()> apply) {
    // If the player can't pay, PreparePayment throws here, before `apply` has changed anything.
    const bool isFree = _costs->HasBypassCost(use, flags);
    auto price = isFree ? BoostCostLogic::Price() : _costs->PreparePayment(use);
    if (!apply()) return;
    if (!isFree) _costs->Pay(use, price, TransactionData);
    // Uses that cost nothing are counted too.
    Boosts->IncrementBoostUsage(use.UserId, use.BoostType());
}

}
