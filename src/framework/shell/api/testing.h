// For tests: services of the shell that do nothing.
#pragma once
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/trigger_service.h"

namespace Harbix {

struct QuietDisplay : IDisplayService {
    float Width() const override { return 732; }
    float Height() const override { return 1300; }
    // Inside this struct the plain name SafeArea means the method, so the return type needs its
    // namespace.
    Harbix::SafeArea SafeArea() const override { return {}; }
    // Calls the two virtual getters, so a test that overrides Width or Height in a derived struct
    // gets a matching ratio. Here it is 732 / 1300, about 0.56. IsPortraitTall and Inches are
    // constants and don't follow such an override.
    float AspectRatio() const override { return Width() / Height(); }
    bool IsPortraitTall() const override { return false; }
    Vec2 Inches() const override { return {2.7f, 4.8f}; }
    Vec2 GetTouchPosition() const override { return {}; }
    void EnableHighFPS(float /*timeInSeconds*/) override {}
};

// Only Init answers its callback, and it does so before it returns. The other methods that take a
// Callback drop it, so code under test that waits for the end of a navigation doesn't go on by
// itself.
struct QuietNavigation : INavigationService {
    void Init(Callback ready) override { ready(true); }
    // Builds a new model on each call, so two results are different objects and changes to one
    // don't show in the next. Previous gives null instead.
    Ref<NavigationModel> Current() const override { return Make<NavigationModel>(NavigationViews::AUTH, ""); }
    Ref<NavigationModel> Previous() const override { return nullptr; }
    NavigationRoute CurrentScene() const override { return NavigationRoute::NONE; }
    NavigationRoute PreviousScene() const override { return NavigationRoute::NONE; }
    bool IsBusy() const override { return false; }
    void NavigateToGame(const Ref<Lexaro::GameDetailDto>&, bool /*isRejoined*/, Callback) override {}
    void BackNavigate(Text /*id*/, Callback) override {}
    void SaveBackNavigationView(NavigationViews) override {}
    bool NavigateDeepLink(Lexaro::DeepLinkRoute&, bool /*execute*/) override { return false; }
    bool CanNavigateToDeepLink(Lexaro::DeepLinkRoute&) override { return false; }
    bool DeepLinkHasScene(Lexaro::DeepLinkRoute&) override { return false; }
    void Preload(NavigationViews, Callback) override {}
    void SubscribeToLexaroSceneLoaded(Callback) override {}
    void Request(Ref<NavigationModel>, Callback) override {}
};

struct QuietPopups : IPopupsService {
    int PopupCount() const override { return 0; }
    bool IsLoadingAnyPopup() const override { return false; }
    // The inherited CurrentPopupName and PreviousPopupName arrive here with 0 - 1 = -1 and 0 - 2 =
    // -2, so the index must not be used to look anything up.
    Text GetOpenPopupNameByIndex(int) const override { return ""; }
    void FadeOutTopmostPopup() override {}
    void CloseTopmostPopupNoBlackout() override {}
    void DestroyPopup(Popup*) override {}
    void DestroyPopupImmediately(Popup*) override {}
    void DestroyAllPopups(Popup* /*except*/) override {}
    void DestroyAllPopups(const std::vector<Text>& /*popupNamesToAvoid*/) override {}
    void DestroyAllPopupsButLast() override {}
    void DestroyPagesOfPlace() override {}
    void OnTearDown() override {}
    void BlackOutFadeOutOnLastPopup(Popup& /*dismissing*/) override {}
    void ForceBlackOutFadeOutImmediately() override {}
    void RenewBackground() override {}
    void Pause() override {}
    void Unpause() override {}
    void OverrideLayerSettings(SortingLayer, int /*orderInLayer*/) override {}
    void RestoreLayerSettings() override {}
    void Open(Ref<PopupConfig>, bool /*forceNew*/, Answer<PopupContent*>, bool /*ignorePause*/) override {}
};

// Keeps no record of requests: TryTeardownAfterPause gives false even after a QueueTeardown and a
// long pause, and no teardown event is raised.
struct QuietTeardown : ITeardownService {
    void QueueTeardown(const Text& /*reason*/, bool /*clearDiskCache*/, bool /*logout*/) override {}
    void Teardown(const Text& /*reason*/, bool /*clearDiskCache*/, bool /*logout*/) override {}
    bool TryTeardownAfterPause(TimeSpan /*pauseDuration*/, bool /*isPausedByAd*/) override { return false; }
};

struct QuietTriggers : ITriggerService {
    ServiceState State() const override { return {}; }
    // Gives the same answer twice, through the callback and as the result, and calls back before
    // it returns. The CheckTrigger overloads for a name and for a tutorial forward to this method,
    // so they end with false, too.
    bool CheckTriggers(const std::vector<Text>& /*triggers*/, Answer<bool> callback, bool /*allowDynamic*/,
        bool /*ignoreRules*/) override {
        callback(false);
        return false;
    }
    std::vector<Text> CurrentTriggers() const override { return {}; }
    bool HasContentFor(const Text& /*trigger*/) const override { return false; }
    bool DynamicLinkToID(int /*featureId*/) override { return false; }
    void PollForUpdates() override {}
    bool HintsReady() const override { return false; }
    bool HintRunning() const override { return false; }
    void HintQueueToggle(const Text& /*trigger*/, bool /*remove*/) override {}
    bool HintDisplay(HintRequest&&) override { return false; }
    void HintClose(bool /*force*/, bool /*raiseEvent*/) override {}
    bool FtueRunning() const override { return false; }
    bool FtueGameRunning() const override { return false; }
    bool FtueCheckSequenceRunning(FtueSequences) const override { return false; }
    bool IsFtueBlockingNavigation() const override { return false; }
    // The one query here that says true: no tutorial runs, and false would tell callers that a
    // step keeps the player from going back.
    bool FtueBackEnabled() const override { return true; }
    void FtueNextStep() override {}
    void FtueCompleteSequence(FtueSequences) override {}
    void FtueTryCompleteStep(
        FtueSequences, const Text& /*triggerSuffix*/, const Text& /*step*/, int /*ftueId*/) override {}
    void FtueStopCurrentSequence() override {}
    void FtueQuitToggle() override {}
};

}
