/*
 * Applies boosts to classic games, in two modules that keep their limits differently. In both,
 * BeforeAction can refuse an action and ProcessAction carries it out with a helper for racks; the
 * first module also has one for words. The first counts paid uses afresh from the list of actions,
 * while the second keeps the uses left in its own parcel. Init must run first, because it creates
 * the helpers. When a real turn is completed, both reset their counts for the turn.
 */
#include "rules/modes/lexaro_boost_modules.h"

#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

static bool IsPreGameSwap(const Ref<ActionBase>& action) {
    auto swap = action.As<SwapTilesBaseBoostAction>();
    return swap && swap->IsPreGame;
}

// Boosts count as well as turns, so a stored boost of this player rules out a later swap before
// the game. Actions of other players don't matter.
static bool HasActed(const ClassicLexaroDataParcel& game, int userId) {
    return std::ranges::any_of(game.Actions, [&](auto& action) {
        return action->UserId == userId &&
            (action.template Is<CompleteTurnActionBase>() || action.template Is<BoostUsageAction>());
    });
}

// ---- LexaroBoostModule ----

void LexaroBoostModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseBoostModule::Init(parcels, parameters);
    auto game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    // The result isn't needed. The call makes Init fail at once if the game has no boosts parcel,
    // which the helpers and the limits depend on.
    GetParcelOrFail<BoostsDataParcel>(parcels);
    _wordBoosts.emplace(game, Boosts, parameters.DictionaryManager, parameters.Random);
    _rackBoosts.emplace(game, Boosts, parameters.DictionaryManager, parameters.Random);
}

bool LexaroBoostModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    if (IsPreGameSwap(action) && HasActed(*Rules.As<ClassicLexaroDataParcel>(), action->UserId)) return false;
    auto use = action.As<BoostUsageAction>();
    // Boosts without a listing aren't paid for, and the limit per turn doesn't apply to them.
    return !use || use->BoostListing.Empty() ||
        HasPaidUseLeft(*Rules, *Boosts, use->UserId, use->BoostType());
}

// Walks back from the newest action to the last completed turn. With a limit of 1, one paid swap
// since then blocks the next; if the gauntlet raises the limit to 2, one more is allowed. A swap
// before the game isn't counted.
bool HasPaidUseLeft(
    const GameRulesDataParcel& game, const BoostsDataParcel& boosts, int userId, BoostType type) {
    auto* limits = boosts.MaxUsesPerTurnPerUser.Find(userId);
    auto* maxUses = limits ? limits->Find(type) : nullptr;
    // No entry means no limit, which differs from an entry of 0.
    if (!maxUses) return true;
    int paidUses = 0;
    for (auto action = game.Actions.rbegin();
        action != game.Actions.rend() && !action->Is<CompleteTurnActionBase>(); ++action) {
        auto use = action->As<BoostUsageAction>();
        paidUses += use && !use->BoostListing.Empty() && use->BoostType() == type && !IsPreGameSwap(*action);
    }
    return paidUses < *maxUses;
}

Ref<ActionBase> LexaroBoostModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    BaseBoostModule::ProcessAction(action, flags);
    if (action.Is<StartGameAction>()) {
        ResolvePreGameBoosts();
        if (Boosts->AllowPreGameBoost) _rackBoosts->DrawSecondRacks(action->UserId);
    } else if (auto use = action.As<BoostUsageAction>()) {
        UseBoost(*use, flags, [&] { return ApplyBoost(action); });
    } else if (auto select = action.As<VadiRiveerSelectAction>()) {
        _wordBoosts->Handle(*select);
    } else if (action.Is<CompleteTurnActionBase>() && !HasFlag(flags, Flags::Simulate)) {
        Boosts->BoostsThisTurn.Clear();
    }
    // A player who begins to play keeps the first rack.
    const bool isBeforePlay = IsAny<StartGameAction, StartTimerAction, EnterLexaroDuelAction, AnteUpAction,
        ResolveAntesAction, GameListedAction>(action);
    // A simulated action must not cost the player the second rack, since nothing has been played
    // yet.
    if (!isBeforePlay && !HasFlag(flags, Flags::Simulate)) _rackBoosts->ReturnSecondRack(action->UserId);
    return nullptr;
}

// Only a swap can report failure. The other boosts fall through to the end and count as applied.
bool LexaroBoostModule::ApplyBoost(const Ref<ActionBase>& boost) {
    if (auto swap = boost.As<SwapTilesBaseBoostAction>()) return _rackBoosts->SwapTiles(*swap);
    if (auto blank = boost.As<BlankTileBoostAction>()) {
        _rackBoosts->MakeBlank(*blank, Boosts->MaxRackBlankTiles);
    }
    if (auto hint = boost.As<WordHintAction>()) _wordBoosts->Handle(*hint);
    if (auto quick = boost.As<QuickWordAction>()) _wordBoosts->Handle(*quick);
    if (auto radar = boost.As<WordRadarAction>()) _wordBoosts->Handle(*radar);
    if (auto finder = boost.As<VadiRiveerRadarAction>()) _wordBoosts->Handle(*finder);
    return true;  // other boosts take effect elsewhere
}

// ---- LexaroBoostsV2Module ----

void LexaroBoostsV2Module::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _boosts = GetParcelOrFail<LexaroBoostsV2DataParcel>(parcels);
    // There is no BoostsDataParcel here, so the helper gets null and limits such as
    // MaxRackBlankTiles are passed with the call.
    _rackBoosts.emplace(_game, nullptr, parameters.DictionaryManager, parameters.Random);
}

// Checks only swaps before the game. The uses left are checked by ProcessAction.
bool LexaroBoostsV2Module::BeforeAction(const Ref<ActionBase>& action, Flags) {
    return !IsPreGameSwap(action) || !HasActed(*_game, action->UserId);
}

Ref<ActionBase> LexaroBoostsV2Module::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (auto use = action.As<BoostUsageAction>()) {
        // Comes before the rack is touched, so a boost without uses left changes nothing.
        CheckUsesLeft(*_boosts, *use);
        if (auto swap = action.As<SwapTilesV2BoostAction>()) {
            const bool isSwapped = _rackBoosts->SwapTiles(*swap);
            // Leaves before the counters below, so a failed swap doesn't cost a use.
            if (!isSwapped) return nullptr;
        }
        if (auto blank = action.As<BlankTileBoostAction>()) {
            _rackBoosts->MakeBlank(*blank, _boosts->MaxRackBlankTiles);
        }
        _boosts->DecrementUsagesLeft(use->UserId, use->BoostType());
        _boosts->IncrementCurrentTurnBoostUsage(use->BoostType());
    } else if (action.Is<CompleteTurnActionBase>() && !HasFlag(flags, Flags::Simulate)) {
        // The types stay in the map: a boost that the map doesn't list can't be used.
        for (auto& [type, useCount] : _boosts->BoostsUsedCurrentTurn) useCount = 0;
    }
    return nullptr;
}

}
