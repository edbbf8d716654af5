// Games with the coach, a computer player who comments on the player's moves.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct GameDetailDto;
struct LexaroPlayerModel;

// Raised when the coach has become available, and when the coach's card in the lobby may have changed.
struct EducationFeatureStatusReadyEvent : SingletonEvent<EducationFeatureStatusReadyEvent> {};

// Raised when the player takes back a move that the coach has criticised.
struct EducationUndoEvent {};

class IEducationService : public virtual IBaseService {
public:
    virtual bool IsFeatureActive() const = 0;
    // Whether the tutorial of the coach's lobby still has to be shown.
    virtual bool IsFtuePending() const = 0;
    virtual Ref<LexaroPlayerModel> GetTeacherModel() const = 0;  // the coach, or null
    // Starts the tutorial that points out the coach in the end-of-turn tray.
    virtual void TryLaunchEottFTUE() = 0;
    virtual GameLocale GetCoachLanguage() const = 0;
    // Answers null if the game can't be created.
    virtual void CreateGame(Answer<Ref<GameDetailDto>> onGameCreate, const Text& gameCreationFunnel) = 0;
    // Opens the player's game with the coach, or a new one. If the tutorial of the coach's lobby is still
    // pending, it opens that lobby instead. `section` is for analytics.
    virtual void OpenGame(const Text& gameCreationFunnel, const Text& section, Answer<bool> entered) = 0;
    virtual Text GetRecommendedCoachingLevel() const = 0;

    // ---- The player's statistics ----

    virtual Ref<Object> CreateEducationStatsModel(const GameDetailDto&) = 0;
    virtual void RefreshStats() = 0;
    virtual void OpenStatsPopup(const Ref<Object>& stats) = 0;
};

}
