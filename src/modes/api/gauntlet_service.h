// Levels of several boards, on each of which the player lays one word.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct GameDetailDto;

// The board is done with. Whoever shows the way to the next tells when that starts, resets the board, and tells when it is over.
struct GauntletTurnEvent : SingletonEvent<GauntletTurnEvent> {
    Ref<GameDetailDto> Game;
};
struct GauntletTransitionStartEvent : SingletonEvent<GauntletTransitionStartEvent> {};
struct GauntletTransitionFinishedEvent : SingletonEvent<GauntletTransitionFinishedEvent> {};
struct GauntletRoundOverTransitionFinishedEvent : SingletonEvent<GauntletRoundOverTransitionFinishedEvent> {};  // of a level that was won
struct GauntletGameFinalizedEvent : SingletonEvent<GauntletGameFinalizedEvent> {
    GameOverReason Reason{};
};

struct GauntletLevel {
    int LevelNumber = 0;
    bool IsHard = false;
};

class IGauntletService : public virtual IBaseService {
public:
    virtual bool HasActiveEvent() const { return false; }
    virtual std::optional<GauntletLevel> CurrentLevel() const { return std::nullopt; }
    // How often a game can be extended, by the number of its boards less one.
    virtual std::vector<int> AvailablePurchases() const { return {}; }
    virtual void WonGame() {}
    virtual void OpenMatchSummary(GameOverReason, int /*currentScore*/, int /*targetScore*/, Answer<bool> /*opened*/) {}
};

}
