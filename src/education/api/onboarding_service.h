// A new player's first match, in which he stays for some turns before he sees the lobby. The server's settings say whether.
#pragma once
#include "education/api/onboarding_analytics.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class ILexaroOnboardingService : public virtual IBaseService {
public:
    // ---- At the end of a start: to the first game, or else to the lobby. True once the player is there. ----
    virtual void HandleStartupNavigation(Answer<bool> arrived, bool isSwitchingMode) = 0;

    virtual bool ShowAuthGate() const { return false; }  // before that
    virtual bool IsFeatureEnabled() const = 0;
    virtual bool IsPlayingOnboardingTurns() const = 0;
    virtual bool IsPlayingFirstTurn() const = 0;
    virtual void PlayTurn() = 0;

    // ---- What guides him through these turns. Callbacks come also when nothing is shown. ----
    virtual void TryShowPlayButton() {}
    virtual void TryShowBoostersFtue() {}
    virtual void TryShowConnectToFbPopup(Answer<> callback) { callback(); }
    virtual void TryShowPlayMultiFriendsPopup(Answer<> callback) { callback(); }
    virtual void TryShowFbPopupAfterOnboardingFinished(Answer<> callback) { callback(); }
    virtual void DisableNavigationOutsideBoard() {}
    virtual void EnableNavigationOutsideBoard() {}
    virtual bool UseNewWordingOnEottTutorial() const { return false; }
    virtual bool ShowGemsTutorialOnFirstGemsReceived() const { return false; }
    virtual bool HasToForceEott() { return false; }

    const Ref<IOnboardingAnalyticsController>& AnalyticsController() const { return _analyticsController; }

protected:
    Ref<IOnboardingAnalyticsController> _analyticsController = Make<IOnboardingAnalyticsController>();
};

}
