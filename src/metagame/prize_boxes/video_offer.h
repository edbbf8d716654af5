// When a chest is empty, it may offer more for a video.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/view_model.h"
#include "metagame/prize_boxes/prize_box_model.h"

namespace Lexaro {

class PrizeBoxVideos {
public:
    static bool CanBeOffered();  // and the next one begins to load
    // one that takes too long to load is earned all the same, a few times a session
    Routine Play(Text place, bool* isEarned);

private:
    bool MakeUpForTimeOut();

    int _timeOuts = 0;
};

class PrizeBoxAdvertVM final : public ViewModel<PrizeBoxAdvertismentModel> {
public:
    static void Reject(PrizeBoxAdvertismentModel& offer);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    void OnAdvertAccept();

    Observable<Ref<AssetConfig>> _icon;
    Observable<Text> _commodityKey;
    Observable<bool> _isRewardVideoLoading;
    Observable<Action<>> _onAdvertAccept{{this, &PrizeBoxAdvertVM::OnAdvertAccept}};
};

}
