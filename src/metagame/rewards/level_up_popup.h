// The player has reached a level: it is celebrated, its rewards fly up to his counters, its boxes are opened, and he hears
// of what it has unlocked.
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
        Answer<LevelUpResult> Callback;  // once the popup has gone

        Config(LeveledUpEvent model, Answer<LevelUpResult> callback)
            : PopupConfig("LevelUpPopupContent", "popups/levelup.ab"),
              Model(std::move(model)),
              Callback(std::move(callback)) {}
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Cancel() override { OnContinue(); }  // there is no way past the rewards
    void Settle() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void Listen();

    // ---- More, for a video ----
    void CheckRewardedVideoAvailability();
    void OnWatchAd();
    void OnRewardsBoosted(const std::vector<Ref<GrantedRewardDto>>& rewards);
    void GoOnWithoutVideo(const LocalizableString& reason);

    // ---- Collecting. Other popups cover it on the way; it goes on when they have answered and it is seen again. ----
    enum class Step { OFFER, BOXES, FEATURES, END };
    void OnContinue();
    void OnSkip();  // all of it at once: what is not opened waits for him
    Routine FlyUpRewards();
    void Proceed();
    void Resume() { _isWaiting = false, Proceed(); }
    void CheckFeatures();

    float _flyDelay = 0.4f, _closeDelay = 0.6f;  // between two rewards, and after the last has arrived
    Observable<int> _level;
    Observable<Text> _opened, _waitingChests;
    Observable<bool> _hasTens, _hasHundreds;  // how many reels the level's counter needs
    ObservableList<Ref<HarbixRewardModel>> _rewards, _boostedRewards;
    Observable<bool> _isAlone, _hasBoxes, _isBusy, _isOnline{true};
    Observable<bool> _canBoostRewardsWithAd, _isRewardedVideoLoaded, _canClaimBoostedRewards;
    Observable<Action<>> _continue{{this, &LevelUpPopupContent::OnContinue}},
        _watchAd{{this, &LevelUpPopupContent::OnWatchAd}}, _skip{{this, &LevelUpPopupContent::OnSkip}};
    Observable<int> _coinsForVideo;  // more than without
    ObservableEvent _tooltipTrigger;  // no video can be had now

    Step _step = Step::OFFER;
    bool _isWaiting = false;  // for the video, the server or another popup
    TickerTimeout _patience;  // with the server, which is to say what the video brings
    bool _blockedByDynamicContent = false;
    std::vector<Ref<HarbixRewardModel>> _boxes;  // still to be opened
    Connections _whileOpen;
};

}
