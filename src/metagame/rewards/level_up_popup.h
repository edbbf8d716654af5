// The player has reached a level: it is celebrated, and its rewards fly up to his counters.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/level_up_service.h"

namespace Lexaro {

class LevelUpPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        int Level;
        std::vector<Ref<HarbixRewardModel>> Rewards;
        Answer<LevelUpResult> Callback;  // once the popup has gone

        Config(int level, std::vector<Ref<HarbixRewardModel>> rewards, Answer<LevelUpResult> callback)
            : PopupConfig("LevelUpPopupContent", "popups/levelup.ab"), Level(level), Rewards(std::move(rewards)), Callback(std::move(callback)) {}
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Cancel() override { OnContinue(); }  // there is no way past the rewards
    void OnOutroAfterAcceptComplete() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDestroyed() override;
    void OnContinue();
    Routine FlyUpRewards();

    float _flyDelay = 0.4f, _closeDelay = 0.6f;  // between two rewards, and after the last has arrived
    Observable<int> _level;
    ObservableList<Ref<HarbixRewardModel>> _rewards;
    Observable<bool> _isAlone, _isBusy;
    Observable<Action<>> _continue{{this, &LevelUpPopupContent::OnContinue}};
    Connection _headerLock;
};

}
