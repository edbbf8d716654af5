// The interface to gauntlets. A gauntlet has many levels. Each level has several boards, and the player lays
// one word on each of them.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class GauntletModel;
struct GameDetailDto;

// Raised when the next board should appear. The view that animates the change of boards raises the two
// transition events, and resets the board in between.
struct GauntletTurnEvent : SingletonEvent<GauntletTurnEvent> {
    Ref<GameDetailDto> Game;
};
struct GauntletTransitionStartEvent : SingletonEvent<GauntletTransitionStartEvent> {};
struct GauntletTransitionFinishedEvent : SingletonEvent<GauntletTransitionFinishedEvent> {};
// The player has won a level, and has been given the bonus for the boards that weren't needed.
struct GauntletRoundOverTransitionFinishedEvent : SingletonEvent<GauntletRoundOverTransitionFinishedEvent> {};
// The player is being taken to the board.
struct GauntletGameStartingEvent : SingletonEvent<GauntletGameStartingEvent> {};
// The level has been won or lost.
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
    virtual Ref<GauntletModel> CurrentGauntlet() const = 0;  // may be null
    virtual void OpenLobby(bool fromCarousel) = 0;
    virtual void ResetNextEntryCooldown() = 0;

    // ---- Used by the board ----

    virtual std::optional<GauntletLevel> CurrentLevel() const = 0;
    // How often the player can extend a game. The first number is for games with one board, the second for
    // games with two boards, and so on.
    virtual std::vector<int> AvailablePurchases() const = 0;
    virtual void WonGame() = 0;
    virtual void OpenMatchSummary(GameOverReason, int currentScore, int targetScore, Answer<bool> opened) = 0;
};

}
