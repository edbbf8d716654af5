// Implements ILexaroOnboardingService. The server's settings hold several variants of the onboarding, which
// are tested against each other.
#pragma once
#include "base/record.h"
#include "education/api/onboarding_service.h"
#include "framework/shell/api/navigation_service.h"
#include "match/board/api/board_manager.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"

namespace Lexaro {

// One variant of the onboarding.
struct LexaroOnboardingConfig : Record {
    bool ShowAuthGate = false;
    bool ShowStartGamesPopupAfterFirstTurn = false, ShowFbButtonOnStartGamesPopup = false,
         ShowFbPopupAfterFirstTurn = false;
    bool ShowGemsTutorialOnFirstDpc = false;
    int TutorialTurnsBeforeEnterLobby = 0;
    bool UseNewWordingOnEottTutorial = false, ShowFbPopupAfterOnboardingFinished = false;
    int FirstChallengerBotId = 0;  // below 1: the default opponent

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroOnboardingAbTestConfig : Record {
    std::vector<int> Weights;  // how many new players get each of the Configs, relative to the others
    std::vector<Ref<LexaroOnboardingConfig>> Configs;

    int ComputeAbTestCaseNumber(int userId) const;  // the index of this player's config

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

class LexaroOnboardingService : public BaseService, public ILexaroOnboardingService, public Tracked {
public:
    void HandleStartupNavigation(Answer<bool> arrived, bool isSwitchingMode) override;

    bool ShowAuthGate() const override { return !_ftueConfig || _ftueConfig->ShowAuthGate; }
    bool ShowGemsTutorialOnFirstGemsReceived() const override {
        return _ftueConfig && _ftueConfig->ShowGemsTutorialOnFirstDpc;
    }
    bool IsFeatureEnabled() const override { return _isFeatureEnabled; }
    bool IsPlayingOnboardingTurns() const override;
    int GuidedTurnCount() const override {
        return _ftueConfig ? _ftueConfig->TutorialTurnsBeforeEnterLobby : 0;
    }
    bool IsPlayingFirstTurn() const override { return _turnsPlayed == 0; }
    void PlayTurn() override { ++_turnsPlayed; }

    void TryShowPlayButton() override;
    void TryShowBoostersFtue() override;
    void TryShowPlayMultiFriendsPopup(Answer<> callback) override;
    // Players can't connect to Facebook on a desktop.
    void TryShowConnectToFbPopup(Answer<> callback) override { callback(); }
    void TryShowFbPopupAfterOnboardingFinished(Answer<> callback) override { callback(); }
    void DisableNavigationOutsideBoard() override;
    void EnableNavigationOutsideBoard() override;
    bool UseNewWordingOnEottTutorial() const override {
        return _ftueConfig && _ftueConfig->UseNewWordingOnEottTutorial;
    }
    bool HasToForceEott() override;

protected:
    void Init() override;

private:
    Ref<LexaroOnboardingConfig> ChooseVariant() const;
    // Once this is true, a preference keeps it, because the game in which GetPlayedTurns counts the turns may
    // be gone later.
    bool HasPlayedGuidedTurns() const;
    Text GuidedTurnsOverKey() const;
    int GetPlayedTurns() const;  // only turns with a word
    void NavigateToFirstGame(Answer<bool> arrived);
    void OpenFirstGame(const Ref<GameDetailDto>& game, Answer<bool> arrived);

    bool _isFeatureEnabled = false;
    Ref<LexaroOnboardingConfig> _ftueConfig;  // null: the player begins in the lobby
    int _turnsPlayed = 0;  // with passes
    bool _isNavigationEnabled = true;
    // The end-of-turn tray (EOTT), which HasToForceEott keeps open.
    bool _hasSeenEott = false;
    bool _isDoneWithEott = false;  // the player has gone to another view since
    Weak<IBoardManager> _boardManager;
    Service<IGameDataService> _games;
    Service<INavigationService> _navigation;
};

}
