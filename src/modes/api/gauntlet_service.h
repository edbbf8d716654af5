// Levels of several boards, on each of which the player lays one word.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class GauntletModel;
struct GameDetailDto;

// The board is done with. Whoever shows the way to the next tells when that starts, resets the board, and tells when it is over.
struct GauntletTurnEvent : SingletonEvent<GauntletTurnEvent> {
    Ref<GameDetailDto> Game;
};
struct GauntletTransitionStartEvent : SingletonEvent<GauntletTransitionStartEvent> {};
struct GauntletTransitionFinishedEvent : SingletonEvent<GauntletTransitionFinishedEvent> {};
// of a level that was won
struct GauntletRoundOverTransitionFinishedEvent : SingletonEvent<GauntletRoundOverTransitionFinishedEvent> {};
struct GauntletGameStartingEvent : SingletonEvent<GauntletGameStartingEvent> {};
struct GauntletGameFinalizedEvent : SingletonEvent<GauntletGameFinalizedEvent> {
    GameOverReason Reason{};
};

struct GauntletLevel {
    int LevelNumber = 0;
    bool IsHard = false;
};

class IGauntletService : public virtual IBaseService {
public:
    virtual bool HasActiveEvent() const = 0;
    virtual Ref<GauntletModel> CurrentGauntlet() const = 0;  // or null
    virtual void OpenLobby(bool fromCarousel) = 0;
    virtual void ResetNextEntryCooldown() = 0;

    // ---- For the board ----

    virtual std::optional<GauntletLevel> CurrentLevel() const = 0;
    // How often a game can be extended, by the number of its boards less one.
    virtual std::vector<int> AvailablePurchases() const = 0;
    virtual void WonGame() = 0;
    virtual void OpenMatchSummary(GameOverReason, int currentScore, int targetScore, Answer<bool> opened) = 0;
};

}
