// Games against the coach.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct GameDetailDto;
struct LexaroPlayerModel;

// it is known whether it is active
struct EducationFeatureStatusReadyEvent : SingletonEvent<EducationFeatureStatusReadyEvent> {};

struct EducationUndoEvent {};  // the player has taken back a move that the coach objected to

class IEducationService : public virtual IBaseService {
public:
    virtual bool IsFeatureActive() const = 0;
    // the player has yet to be shown the coach's lobby
    virtual bool IsFtuePending() const = 0;
    virtual Ref<LexaroPlayerModel> GetTeacherModel() const = 0;  // the coach; null while there is none
    virtual void TryLaunchEottFTUE() = 0;  // explains the tray that opens after a turn
    virtual GameLocale GetCoachLanguage() const = 0;
    // or null
    virtual void CreateGame(Answer<Ref<GameDetailDto>> onGameCreate, const Text& gameCreationFunnel) = 0;
    // The one that runs, or a new one; the lobby, while that has not been explained. The section is for analytics.
    virtual void OpenGame(const Text& gameCreationFunnel, const Text& section, Answer<bool> entered) = 0;
    virtual Text GetRecommendedCoachingLevel() const = 0;

    // ---- How the player did in one ----

    virtual Ref<Object> CreateEducationStatsModel(const GameDetailDto&) = 0;
    virtual void RefreshStats() = 0;
    virtual void OpenStatsPopup(const Ref<Object>& stats) = 0;
};

}
