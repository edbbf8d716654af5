// The chest drops in, rattles and bursts open. Its rewards come out one by one and stay side by side, while their like flies
// to the counters. At the end they stand there until the player has read them, and there may be more for a video.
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
        Answer<bool> Seen;  // when the popup has gone; false when it was taken away

        Config(Ref<PrizeBoxModel> model, Answer<bool> seen);
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override;  // the back key goes on to the end
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDestroyed() override;

    Routine Sequence();
    Routine OpenChest();
    void LayOut();
    Node* CardOf(const HarbixRewardModel& reward) const;  // or null
    Routine BringOut(PrizeBoxRewardModel reward);
    Routine Present(PrizeBoxRewardModel reward);
    static void FlyUp(const HarbixRewardModel& reward, Node& from);
    Routine Pause(float seconds);  // so does it here
    Routine Play(Weak<ClipPlayer> player, Text clip);  // a tap brings it to its end
    Routine OfferVideo();
    Routine FillMeter(PrizeBoxRewardModel reward);
    void ShowProgress(const PrizeBoxRewardModel& reward, int quantity);
    void ShowQuantity(int quantity, int most);
    void Conclude();
    bool HasMore() const { return _rewardIndex < _model->Rewards.size(); }
    void OnContinue() { _tapped = true; }
    void SkipButton();
    void Track(int flowOrder, Text screen, Text interaction, Text object, Text content = nullptr) const;

    Weak<ClipPlayer> _chest, _holder;
    Weak<Particles> _sparks;
    Weak<Node> _prizes, _meter;

    Observable<Text> _title, _rewardName;
    Observable<PrizeBoxTiers> _chestTier;
    Observable<Ref<AssetConfig>> _chestBody, _chestLid, _chestOpenLid;
    Observable<Ref<Object>> _rewardModel;
    Observable<PrizeBoxItemTiers> _rewardTier;
    Observable<int> _counterLabel;  // still in the chest
    Observable<Text> _capacityLabel, _parentName;
    Observable<float> _quantityPercent;
    Observable<bool> _hasMax, _hasSiblings, _isCelebration, _atCapacity, _isFull;
    Observable<bool> _leagueBanner, _rewardBonus, _isAdsPerk, _isLeaguePerk;
    Observable<Text> _leagueName;
    Observable<int> _leaguesPercent;
    Observable<Ref<AssetConfig>> _leaguesIcon;
    ObservableList<Ref<HarbixRewardModel>> _siblings{true};
    Observable<Ref<Object>> _advert;
    Observable<bool> _offersVideo, _takesClicks;  // not while clicks are still meant for the last prize
    ObservableList<Ref<HarbixRewardModel>> _rewards{true, true}, _moreRewards{true, true},  // two rows
        // or a list that scrolls
        _allRewards{true, true};
    Observable<bool> _summaryState, _isSkipButtonEnabled;
    Observable<bool> _standsOverChest;  // the rewards do, until the chest has gone
    Observable<bool> _isPresenting;  // one of them in front of the others
    Observable<Action<>> _continue{{this, &PrizeBoxPopup::OnContinue}},
        _onSkipClick{{this, &PrizeBoxPopup::SkipButton}};

    Ref<PrizeBoxModel> _model;
    size_t _rewardIndex = 0;  // of the one that has yet to fly
    bool _isOpen = false, _tapped = false;
    double _began = 0;
    RoutineHandle _sequence;
};

}
