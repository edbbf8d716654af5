// The popup in which a prize box opens. The chest drops in, rattles and bursts open, and its rewards come out
// one by one, while copies of them fly to the player's counters. At the end a summary stays until the player
// closes it. It may offer more rewards for watching a video.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/prize_boxes/prize_box_model.h"

namespace Engine {
class ClipPlayer;
class Particles;
}

namespace Lexaro {

class PrizeBoxPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<PrizeBoxModel> Model;
        Answer<bool> OnClosed;  // true when the player closed the popup, false when it was removed

        Config(Ref<PrizeBoxModel> model, Answer<bool> onClosed);
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override;  // skips to the summary, or closes the summary
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDestroyed() override;

    Routine RunSequence();
    Routine OpenChest();
    void LayOutCards();
    void UpdateAmounts();
    Node* CardOf(const HarbixRewardModel& reward) const;  // may be null
    Routine BringOutReward(PrizeBoxRewardModel reward);
    Routine BringOutRest();
    // Shows a special reward by itself, in front of the others.
    Routine PresentReward(PrizeBoxRewardModel reward);
    static void FlyUp(const HarbixRewardModel& reward, Vec3 from, float delay = 0);
    // The player can end both of these early with a tap.
    Routine WaitForTap(float seconds);
    Routine PlayClip(Weak<ClipPlayer> player, Text clip);
    Routine OfferVideo();
    Routine FillMeter(PrizeBoxRewardModel reward);
    void ShowProgress(const PrizeBoxRewardModel& reward, int quantity);
    void ShowQuantity(int quantity, int capacity);
    void ShowSummary();
    bool HasMoreRewards() const { return _rewardIndex < _model->Rewards.size(); }
    void OnContinue() { _hasTapped = true; }
    void SkipButton();
    void Track(int flowOrder, Text screen, Text interaction, Text object, Text content = nullptr);

    Weak<ClipPlayer> _chest, _holder;
    Weak<Particles> _sparks;
    Weak<Node> _prizes, _meter;

    Observable<Text> _title, _rewardName;
    Observable<PrizeBoxTiers> _chestTier;
    Observable<Ref<AssetConfig>> _chestBody, _chestLid, _chestOpenLid;
    Observable<Ref<Object>> _rewardModel;
    Observable<PrizeBoxItemTiers> _rewardTier;
    Observable<int> _counterLabel;  // the number of rewards still in the chest
    Observable<Text> _capacityLabel, _parentName;
    Observable<float> _quantityPercent;
    Observable<bool> _hasMax, _hasSiblings, _isCelebration, _atCapacity, _isFull;
    Observable<bool> _leagueBanner, _rewardBonus, _isAdsPerk, _isLeaguePerk;
    Observable<Text> _leagueName;
    Observable<int> _leaguesPercent;
    Observable<Ref<AssetConfig>> _leaguesIcon;
    ObservableList<Ref<HarbixRewardModel>> _siblings{true};
    Observable<Ref<Object>> _advert;
    Observable<bool> _offersVideo;
    // Whether the buttons of the summary react. At first they don't, because the player may still be tapping
    // for the next reward.
    Observable<bool> _takesClicks;
    // The rewards lie in the two rows _rewards and _moreRewards, or all in one list that scrolls.
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true, /*disableEquals=*/true};
    ObservableList<Ref<HarbixRewardModel>> _moreRewards{/*disableSorting=*/true, /*disableEquals=*/true};
    ObservableList<Ref<HarbixRewardModel>> _allRewards{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<bool> _summaryState, _isSkipButtonEnabled;
    Observable<bool> _standsOverChest;  // the rewards lie higher while the chest is below them
    Observable<bool> _isPresenting;  // PresentReward() is showing a reward
    Observable<Action<>> _continue{{this, &PrizeBoxPopup::OnContinue}};
    Observable<Action<>> _onSkipClick{{this, &PrizeBoxPopup::SkipButton}};

    Ref<PrizeBoxModel> _model;
    size_t _rewardIndex = 0;  // the next reward to come out
    bool _isChestOpen = false, _hasTapped = false;
    double _openedAt = 0;  // when the popup opened, in seconds
    RoutineHandle _sequence;
};

}
