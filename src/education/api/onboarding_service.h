// The onboarding: a new player begins in a match and plays some guided turns before seeing the lobby. The
// server's settings say whether, and how many turns.
#pragma once
#include "education/api/onboarding_analytics.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class ILexaroOnboardingService : public virtual IBaseService {
public:
    // Called at the end of the start. Leads the player to the first game or to the lobby, and answers true
    // when the player is there.
    virtual void HandleStartupNavigation(Answer<bool> arrived, bool isSwitchingMode) = 0;

    virtual bool ShowAuthGate() const = 0;  // whether a start asks players how they want to sign in
    virtual bool IsFeatureEnabled() const = 0;
    virtual bool IsPlayingOnboardingTurns() const = 0;
    virtual int GuidedTurnCount() const = 0;  // their number
    virtual bool IsPlayingFirstTurn() const = 0;
    virtual void PlayTurn() = 0;  // called after each of the player's guided turns

    // ---- Help during the guided turns ----
    // Callbacks are called even if nothing is shown.
    virtual void TryShowPlayButton() = 0;
    virtual void TryShowBoostersFtue() = 0;
    virtual void TryShowConnectToFbPopup(Answer<> callback) = 0;
    virtual void TryShowPlayMultiFriendsPopup(Answer<> callback) = 0;
    virtual void TryShowFbPopupAfterOnboardingFinished(Answer<> callback) = 0;
    virtual void DisableNavigationOutsideBoard() = 0;
    virtual void EnableNavigationOutsideBoard() = 0;
    virtual bool UseNewWordingOnEottTutorial() const = 0;
    virtual bool ShowGemsTutorialOnFirstGemsReceived() const = 0;
    // Returns true if the player now has to start another game from the end-of-turn tray (EOTT). The tray
    // then counts as seen, so it is no longer forced once the player has gone to another view.
    virtual bool HasToForceEott() = 0;

    const Ref<IOnboardingAnalyticsController>& AnalyticsController() const { return _analyticsController; }

protected:
    Ref<IOnboardingAnalyticsController> _analyticsController = Make<IOnboardingAnalyticsController>();
};

}
