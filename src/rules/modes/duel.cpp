/*
 * Steers a duel by answering one action with the next. When all players have paid, a
 * ResolveAntesAction follows, which starts the first timer, and later turns restart the timer for
 * the opponent. The stage of the duel isn't kept in a field but read from the actions stored in
 * _rules, so Init() must have run before.
 */
#include "rules/modes/duel.h"

#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

template <class A>
static bool HasAction(const GameRulesDataParcel& rules) {
    return std::ranges::any_of(rules.Actions, [](auto& action) { return action.template Is<A>(); });
}

template <std::derived_from<ActionBase> A>
static Ref<ActionBase> MakeFollowUp(const ActionBase& action, int userId) {
    auto followUp = Make<A>();
    followUp->UserId = userId;
    // TimeLimitGameModule counts the deadline from this date, so it has to be the date of the
    // action that caused the follow-up.
    followUp->TurnDate = action.TurnDate;
    return followUp;
}

bool DuelGameModule::BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags) {
    if (!action.Is<AnteUpAction>() && !action.Is<ResolveAntesAction>()) return true;
    return !HasAction<GameOverAction>(*_rules) && std::ranges::all_of(_rules->Players, [](auto& player) {
        return Constants::UserConstants::IsRealUser(player->UserId);
    });
}

Ref<ActionBase> DuelGameModule::ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    if (HasFlag(flags, GameModuleProcessFlags::Simulate)) return nullptr;
    if (action.Is<StartGameAction>()) {
        // The first start isn't stored yet when this function sees it: only a later one leads to an ante.
        return HasAction<StartGameAction>(*_rules) ? MakeFollowUp<AnteUpAction>(*action, action->UserId)
                                                   : nullptr;
    }
    if (action.Is<ResolveAntesAction>()) {
        return MakeFollowUp<ResetTimerAction>(*action, _rules->Players.at(0)->UserId);
    }
    if (action.Is<AnteUpAction>()) {
        // A set, so that a player who pays twice counts once: after two antes by 11, the duel
        // still waits for 22. The current action is added separately, so the count doesn't depend
        // on whether it is stored yet.
        std::set<int> payers{action->UserId};
        for (auto& earlier : _rules->Actions) {
            if (earlier.Is<AnteUpAction>()) payers.insert(earlier->UserId);
        }
        return payers.size() == _rules->Players.size() ? MakeFollowUp<ResolveAntesAction>(*action, 0)
                                                       : nullptr;
    }
    if (!action.Is<CompleteTurnActionBase>()) return nullptr;
    // A turn can come before the antes are resolved. It then resolves them, and the
    // ResolveAntesAction starts the timer for the first player.
    if (!HasAction<ResolveAntesAction>(*_rules)) return MakeFollowUp<ResolveAntesAction>(*action, 0);
    auto opponent =
        std::ranges::find_if(_rules->Players, [&](auto& player) { return player->UserId != action->UserId; });
    return opponent == _rules->Players.end() ? nullptr
                                             : MakeFollowUp<ResetTimerAction>(*action, (*opponent)->UserId);
}

}
