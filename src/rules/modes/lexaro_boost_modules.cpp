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
    GetParcelOrFail<BoostsDataParcel>(parcels);
    _words.emplace(game, Boosts, parameters.DictionaryManager, parameters.Random);
    _racks.emplace(game, Boosts, parameters.DictionaryManager, parameters.Random);
}

bool LexaroBoostModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    if (IsPreGameSwap(action) && HasActed(*Rules.As<ClassicLexaroDataParcel>(), action->UserId)) return false;
    auto use = action.As<BoostUsageAction>();
    return !use || use->BoostListing.Empty() ||
        HasPaidUseLeft(*Rules, *Boosts, use->UserId, use->BoostType());
}

bool HasPaidUseLeft(
    const GameRulesDataParcel& game, const BoostsDataParcel& boosts, int userId, BoostType type) {
    auto* limits = boosts.MaxUsesPerTurnPerUser.Find(userId);
    auto* most = limits ? limits->Find(type) : nullptr;
    if (!most) return true;
    int used = 0;
    for (auto action = game.Actions.rbegin();
        action != game.Actions.rend() && !action->Is<CompleteTurnActionBase>(); ++action) {
        auto use = action->As<BoostUsageAction>();
        used += use && !use->BoostListing.Empty() && use->BoostType() == type && !IsPreGameSwap(*action);
    }
    return used < *most;
}

Ref<ActionBase> LexaroBoostModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    BaseBoostModule::ProcessAction(action, flags);
    if (action.Is<StartGameAction>()) {
        ResolvePreGameBoosts();
        if (Boosts->AllowPreGameBoost) _racks->PutAside(action->UserId);
    } else if (auto use = action.As<BoostUsageAction>()) {
        Use(*use, flags, [&] { return Apply(action); });
    } else if (auto select = action.As<VadiRiveerSelectAction>()) {
        _words->Handle(*select);
    } else if (action.Is<CompleteTurnActionBase>() && !Has(flags, Flags::Simulate)) {
        Boosts->BoostsThisTurn.Clear();
    }
    // A player who begins to play keeps the first rack.
    const bool isBeforePlay = IsAny<StartGameAction, StartTimerAction, EnterLexaroDuelAction, AnteUpAction,
        ResolveAntesAction, GameListedAction>(action);
    if (!isBeforePlay && !Has(flags, Flags::Simulate)) _racks->GiveBack(action->UserId);
    return nullptr;
}

bool LexaroBoostModule::Apply(const Ref<ActionBase>& boost) {
    if (auto swap = boost.As<SwapTilesBaseBoostAction>()) return _racks->Exchange(*swap);
    if (auto blank = boost.As<BlankTileBoostAction>()) _racks->MakeBlank(*blank, Boosts->MaxRackBlankTiles);
    if (auto hint = boost.As<WordHintAction>()) _words->Handle(*hint);
    if (auto quick = boost.As<QuickWordAction>()) _words->Handle(*quick);
    if (auto radar = boost.As<WordRadarAction>()) _words->Handle(*radar);
    if (auto finder = boost.As<VadiRiveerRadarAction>()) _words->Handle(*finder);
    return true;  // other boosts take effect elsewhere
}

// ---- LexaroBoostsV2Module ----

void LexaroBoostsV2Module::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _boosts = GetParcelOrFail<LexaroBoostsV2DataParcel>(parcels);
    _racks.emplace(_game, nullptr, parameters.DictionaryManager, parameters.Random);
}

bool LexaroBoostsV2Module::BeforeAction(const Ref<ActionBase>& action, Flags) {
    return !IsPreGameSwap(action) || !HasActed(*_game, action->UserId);
}

Ref<ActionBase> LexaroBoostsV2Module::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (auto use = action.As<BoostUsageAction>()) {
        CheckUses(*_boosts, *use);
        if (auto swap = action.As<SwapTilesV2BoostAction>()) {
            const bool isSwapped = _racks->Exchange(*swap);
            if (!isSwapped) return nullptr;
        }
        if (auto blank = action.As<BlankTileBoostAction>()) {
            _racks->MakeBlank(*blank, _boosts->MaxRackBlankTiles);
        }
        _boosts->DecrementUsagesLeft(use->UserId, use->BoostType());
        _boosts->IncrementCurrentTurnBoostUsage(use->BoostType());
    } else if (action.Is<CompleteTurnActionBase>() && !Has(flags, Flags::Simulate)) {
        // The types stay in the map: a boost that the map doesn't list can't be used.
        for (auto& [type, used] : _boosts->BoostsUsedCurrentTurn) used = 0;
    }
    return nullptr;
}

}
