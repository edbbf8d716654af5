/*
 * Supplies what the game modules share: ending a game once per action, recording actions, and
 * making the modules that a configuration names. The modules see the same parcels and action
 * objects, so they coordinate through a mark on the action and through the recorded list.
 */
#include "rules/play/game_module.h"

#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game_flow_actions.h"

namespace Lexaro {

void BaseGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    auto rules = GetParcel<GameRulesDataParcel>(parcels);
    TransactionData = {{"game_id", rules ? rules->GameId() : nullptr}, {"game_type", parameters.GameType},
        {"game_mode", parameters.GameMode}};
}

Ref<GameOverAction> BaseGameModule::EndGame(ActionBase& processingAction, GameOverReason reason,
    GameStatus status, int winningPlayer, DateTime dateTime, GameModuleProcessFlags flags) {
    if (processingAction.GeneratedGameOver) return nullptr;
    // Only a run without flags leaves the mark. A preview doesn't, so the same action object can
    // still end the game when it is applied afterwards.
    processingAction.GeneratedGameOver = flags == GameModuleProcessFlags::None;
    auto over = Make<GameOverAction>();
    over->UserId = winningPlayer;
    over->ResultingStatus = status;
    over->Reason = reason;
    over->TurnDate = dateTime;
    return over;
}

void BaseGameModule::StoreAction(
    GameRulesDataParcel& rules, const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    // GameId comes from a recorded StartGameAction, so a non-empty id shows that the game has
    // started already.
    bool isSecondStart = action.Is<StartGameAction>() && !rules.GameId().Empty();
    if (!HasFlag(flags, GameModuleProcessFlags::Simulate) && !isSecondStart &&
        !action.Is<GameListedAction>()) {
        rules.Actions.push_back(action);
    }
}

std::vector<std::unique_ptr<BaseGameModule>> GameModulesFactory::GetModules(
    const Ref<GameModuleConfig>& config) const {
    std::vector<std::unique_ptr<BaseGameModule>> modules;
    // A game without a configuration gets no modules rather than an error.
    if (!config) return modules;
    for (auto& name : config->Modules) {
        auto* makeModule = _modules.Find(name);
        if (!makeModule) throw CommonException(LexaroErrors::HarbixGame::UnsupportedGameModuleRequested);
        modules.push_back((*makeModule)());
    }
    return modules;
}

}
