// The rules of one running game. Client and server apply the same actions through it and reach the same state.
//
//   HxGameProgressManager manager(game);
//   manager.Init(DictionaryManager::ForLocale(game->Locale()));
//   if (manager.ProcessAction(action)) Post(manager.GetProcessRequest());
#pragma once
#include "rules/board/api/common_exception.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/game_module.h"

namespace Lexaro {

class HxGameProgressManager {
public:
    explicit HxGameProgressManager(Ref<GameDetailDto> game) : CurrentGame(std::move(game)) {}

    // Once, before anything else. Throws CommonException when the game names a module that is not registered.
    void Init(Ref<DictionaryManager> dictionary);
    void Init(Ref<DictionaryManager> dictionary, Ref<IRandom> random);  // with draws that somebody has chosen

    // Whether the last of what followed from the action went through; the action itself, if nothing did. What modules throw
    // reaches the caller.
    bool ProcessAction(
        const Ref<ActionBase>& action, GameModuleProcessFlags flags = GameModuleProcessFlags::None);
    // What has been applied since the last request.
    Ref<ProcessEventsRequest> GetProcessRequest();
    bool HasPending() const { return !_pending.empty(); }

    // Ways to end a game. The action has been applied when it comes back.
    Ref<GameOverAction> Forfeit(int userId);
    Ref<GameOverAction> ForfeitOutOfTurn(int userId);  // somebody who is not on turn
    Ref<GameOverAction> RejectGame();  // the player on turn declines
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
    bool Apply(
        const Ref<ActionBase>& action, GameModuleProcessFlags flags, std::vector<Ref<ActionBase>>& queue);
    void Record(const Ref<ActionBase>& action, int submitter);
    void PassTurn();
    void Close(const GameOverAction& over);
    Ref<PlayerStateBase> OtherThan(int userId) const;  // the first in order of seats, or null
    Ref<GameOverAction> End(Ref<GameOverAction> over, int userId);

    std::vector<std::unique_ptr<BaseGameModule>> _modules;
    std::vector<Ref<ActionBase>> _pending;
};

// Who wins a tied game; null when ties stand. The earliest of the best plays decides in tournaments.
std::optional<int> BreakTie(StartContext context, std::span<const Ref<ActionBase>> actions);

}
