// A new player's first match, in which he stays for some turns before he sees the lobby. The server's settings say whether.
#pragma once
#include "education/api/onboarding_analytics.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class ILexaroOnboardingService : public virtual IBaseService {
public:
    // ---- At the end of a start: to the first game, or else to the lobby. True once the player is there. ----
    virtual void HandleStartupNavigation(Answer<bool> arrived, bool isSwitchingMode) = 0;

    virtual bool ShowAuthGate() const = 0;  // before that
    virtual bool IsFeatureEnabled() const = 0;
    virtual bool IsPlayingOnboardingTurns() const = 0;
    virtual int GuidedTurns() const = 0;  // so many they are
    virtual bool IsPlayingFirstTurn() const = 0;
    virtual void PlayTurn() = 0;

    // ---- What guides him through these turns. Callbacks come also when nothing is shown. ----
    virtual void TryShowPlayButton() = 0;
    virtual void TryShowBoostersFtue() = 0;
    virtual void TryShowConnectToFbPopup(Answer<> callback) = 0;
    virtual void TryShowPlayMultiFriendsPopup(Answer<> callback) = 0;
    virtual void TryShowFbPopupAfterOnboardingFinished(Answer<> callback) = 0;
    virtual void DisableNavigationOutsideBoard() = 0;
    virtual void EnableNavigationOutsideBoard() = 0;
    virtual bool UseNewWordingOnEottTutorial() const = 0;
    virtual bool ShowGemsTutorialOnFirstGemsReceived() const = 0;
    virtual bool HasToForceEott() = 0;

    const Ref<IOnboardingAnalyticsController>& AnalyticsController() const { return _analyticsController; }

protected:
    Ref<IOnboardingAnalyticsController> _analyticsController = Make<IOnboardingAnalyticsController>();
};

}
