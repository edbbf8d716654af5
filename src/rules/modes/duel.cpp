#include "rules/modes/duel.h"

#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

template <class A>
static bool Has(const GameRulesDataParcel& rules) {
    return std::ranges::any_of(rules.Actions, [](auto& action) { return action.template Is<A>(); });
}

template <std::derived_from<ActionBase> A>
static Ref<ActionBase> After(const ActionBase& action, int userId) {
    auto next = Make<A>();
    next->UserId = userId;
    next->TurnDate = action.TurnDate;
    return next;
}

bool DuelGameModule::BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags) {
    if (!action.Is<AnteUpAction>() && !action.Is<ResolveAntesAction>()) return true;
    return !Has<GameOverAction>(*_rules) && std::ranges::all_of(_rules->Players, [](auto& player) {
        return Constants::UserConstants::IsRealUser(player->UserId);
    });
}

Ref<ActionBase> DuelGameModule::ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    if (Has(flags, GameModuleProcessFlags::Simulate)) return nullptr;
    if (action.Is<StartGameAction>()) {
        // The first start isn't stored yet when this function sees it: only a later one leads to an ante.
        return Has<StartGameAction>(*_rules) ? After<AnteUpAction>(*action, action->UserId) : nullptr;
    }
    if (action.Is<ResolveAntesAction>()) {
        return After<ResetTimerAction>(*action, _rules->Players.at(0)->UserId);
    }
    if (action.Is<AnteUpAction>()) {
        std::set<int> paid{action->UserId};
        for (auto& earlier : _rules->Actions) {
            if (earlier.Is<AnteUpAction>()) paid.insert(earlier->UserId);
        }
        return paid.size() == _rules->Players.size() ? After<ResolveAntesAction>(*action, 0) : nullptr;
    }
    if (!action.Is<CompleteTurnActionBase>()) return nullptr;
    if (!Has<ResolveAntesAction>(*_rules)) return After<ResolveAntesAction>(*action, 0);
    auto next =
        std::ranges::find_if(_rules->Players, [&](auto& player) { return player->UserId != action->UserId; });
    return next == _rules->Players.end() ? nullptr : After<ResetTimerAction>(*action, (*next)->UserId);
}

}
