// Applies the rules of one running game. Client and server process the same actions and reach the same state.
//
//   HxGameProgressManager manager(game);
//   manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
//   if (manager.ProcessAction(action)) Post(manager.GetProcessRequest());
#pragma once
#include "rules/board/api/common_exception.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/game_module.h"

namespace Lexaro {

class HxGameProgressManager {
public:
    explicit HxGameProgressManager(Ref<GameDetailDto> game) : CurrentGame(std::move(game)) {}

    // Called once, before anything else. Throws CommonException if the game names an unregistered module.
    void Init(Ref<DictionaryManager> dictionary);
    // `random` replaces the generator that the game's header describes.
    void Init(Ref<DictionaryManager> dictionary, Ref<IRandom> random);

    // Applies an action, and then the actions that follow from it. Returns whether the last of them was
    // accepted. Passes on the exceptions of modules.
    bool ProcessAction(
        const Ref<ActionBase>& action, GameModuleProcessFlags flags = GameModuleProcessFlags::None);
    // Returns a request for the server with the actions that were applied since the last call.
    Ref<ProcessEventsRequest> GetProcessRequest();
    bool HasPending() const { return !_unsentActions.empty(); }

    // These functions end a game. Each has applied its action when it returns it.
    Ref<GameOverAction> Forfeit(int userId);
    Ref<GameOverAction> ForfeitOutOfTurn(int userId);  // while another player is on turn
    Ref<GameOverAction> RejectGame();  // the current player declines the game
    Ref<GameOverAction> TimedModeSyncFailed();

    template <std::derived_from<BaseGameModule> M>
    M& Module() const {
        for (auto& module : _modules) {
            if (auto* found = dynamic_cast<M*>(module.get())) return *found;
        }
        throw InvalidDataSupplied("The game is not of this module's kind");
    }

    const Ref<GameDetailDto> CurrentGame;

private:
    bool ApplyAction(
        const Ref<ActionBase>& action, GameModuleProcessFlags flags, std::vector<Ref<ActionBase>>& queue);
    void RecordAction(const Ref<ActionBase>& action, int submitterId);
    void PassTurn();
    void RecordGameOver(const GameOverAction& over);
    Ref<PlayerStateBase> OpponentOf(int userId) const;  // the first other player by seat, or null
    Ref<GameOverAction> ApplyGameOver(Ref<GameOverAction> over, int winnerId);

    std::vector<std::unique_ptr<BaseGameModule>> _modules;
    std::vector<Ref<ActionBase>> _unsentActions;
};

// Returns the winner of a game that ended with equal scores, or nothing if the game stays tied. Only
// tournaments break ties: the highest score of a single action decides, and then the earlier date.
std::optional<int> BreakTie(StartContext context, std::span<const Ref<ActionBase>> actions);

}
