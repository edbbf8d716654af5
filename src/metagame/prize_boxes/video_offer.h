// The offer to watch a video for more rewards. It may follow the contents of a chest.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/view_model.h"
#include "metagame/prize_boxes/prize_box_model.h"

namespace Lexaro {

class PrizeBoxVideos {
public:
    // Begins to load the next video. Returns false if the player can't be offered one now.
    static bool PrepareVideo();
    // Plays a video, and sets `isEarned` if the player has watched it. If no video could be loaded in
    // time, the player gets the reward nevertheless, but only a few times in a session.
    Routine Play(Text place, bool* isEarned);

private:
    bool GrantWithoutVideo();

    int _timeoutCount = 0;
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
