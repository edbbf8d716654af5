// Games against the coach.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct GameDetailDto;

struct EducationFeatureStatusReadyEvent : SingletonEvent<EducationFeatureStatusReadyEvent> {};  // it is known whether it is active

struct EducationUndoEvent {};  // the player has taken back a move that the coach objected to

class IEducationService : public virtual IBaseService {
public:
    virtual bool IsFeatureActive() const { return false; }
    virtual void TryLaunchEottFTUE() {}  // explains the tray that opens after a turn
    virtual GameLocale GetCoachLanguage() const { return GameLocale::English_US; }
    virtual void CreateGame(Answer<Ref<GameDetailDto>> /*onGameCreate*/, const Text& /*gameCreationFunnel*/) {}  // or null
    virtual void OpenGame(const Text& /*gameCreationFunnel*/, Answer<bool> /*entered*/) {}  // the one that runs, or a new one
    virtual Text GetRecommendedCoachingLevel() const { return ""; }

    // ---- How the player did in one ----

    virtual Ref<Object> CreateEducationStatsModel(const GameDetailDto&) { return nullptr; }
    virtual void RefreshStats() {}
    virtual void OpenStatsPopup(const Ref<Object>& /*stats*/) {}
};

}
