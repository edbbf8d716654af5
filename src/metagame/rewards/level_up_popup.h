// The popup for a new level. The rewards fly up to the header's counters, prize boxes are opened, and the
// player learns which features have been unlocked.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class LevelUpPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        LeveledUpEvent Model;
        Answer<LevelUpResult> Callback;  // called when the popup has gone

        Config(LeveledUpEvent model, Answer<LevelUpResult> callback)
            : PopupConfig("LevelUpPopupContent", "popups/levelup.ab"),
              Model(std::move(model)),
              Callback(std::move(callback)) {}
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Cancel() override { OnContinue(); }  // closing the popup collects the rewards, too
    void Settle() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void SubscribeToEvents();

    // ---- Higher rewards for watching a video ----
    void CheckRewardedVideoAvailability();
    void OnWatchAd();
    // Requests the rewards for a video that was watched. The player gets them even if the popup has gone.
    static void RequestBoostedRewards(Weak<LevelUpPopupContent> popup, int achievementId);
    void OnRewardsBoosted(const std::vector<Ref<GrantedRewardDto>>& rewards);
    void ContinueWithoutVideo(const LocalizableString& reason);

    // ---- Collecting the rewards ----
    // Other popups may cover this one meanwhile. It goes on when they have answered and it is visible again.
    enum class Step { OFFER, BOXES, FEATURES, END };
    void OnContinue();
    void OnSkip();  // without fly-ups; boxes that weren't opened go to the inbox
    Routine FlyUpRewards();
    void Proceed();  // does the next step, unless the popup waits, is covered or is closing
    void Resume() {
        _isWaiting = false;
        Proceed();
    }
    void OpenNextBox();
    void CheckFeatures();

    Weak<Node> _confetti;
    float _flyDelay = 0.4f;  // seconds between two rewards
    float _closeDelay = 0.6f;  // seconds after the last reward has arrived
    Observable<int> _level;
    Observable<Text> _opened, _waitingChests;
    Observable<bool> _hasTens, _hasHundreds;  // the level's counter has one reel for each digit
    ObservableList<Ref<HarbixRewardModel>> _rewards, _boostedRewards;
    Observable<bool> _isAlone, _hasBoxes, _isBusy, _isOnline{true};
    Observable<bool> _isOver;  // the chests have covered this popup, and what it says must not appear again
    Observable<bool> _canBoostRewardsWithAd, _isRewardedVideoLoaded, _canClaimBoostedRewards;
    Observable<Action<>> _continue{{this, &LevelUpPopupContent::OnContinue}};
    Observable<Action<>> _watchAd{{this, &LevelUpPopupContent::OnWatchAd}};
    Observable<Action<>> _skip{{this, &LevelUpPopupContent::OnSkip}};
    Observable<int> _coinsForVideo;  // how many more coins the player gets for watching the video
    ObservableEvent _tooltipTrigger;  // opens a tooltip if no video is available now

    Step _step = Step::OFFER;
    bool _isWaiting = false;  // for the video, the server or another popup
    TickerTimeout _boostTimeout;  // limits the wait for the server after the video
    bool _blockedByDynamicContent = false;
    std::vector<Ref<HarbixRewardModel>> _unopenedBoxes;  // prize boxes that are still to be opened
    Connections _connections;
};

}
