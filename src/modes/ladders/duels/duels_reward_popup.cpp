#include "modes/ladders/duels/duels_reward_popup.h"

#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

namespace {

class DuelsRewardPopup final : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _counterLock = Service<IRewardService>()->HoldCounters();
        ShowNextPrize();
    }
    void OnIntroComplete() override {
        if (ConfigAs<DuelsRewardConfig>().Rewards.empty()) Accept();
    }
    void Accept() override {
        if (!ShowNextPrize()) PopupContent::Accept();
    }
    void Cancel() override { Accept(); }
    void Settle() override {
        _counterLock = {};
        ConfigAs<DuelsRewardConfig>().Callback();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _reward);
        PopupContent::Fields(binder);
    }

    // Returns false if all prizes have been shown.
    bool ShowNextPrize() {
        auto& rewards = ConfigAs<DuelsRewardConfig>().Rewards;
        if (_shownCount == rewards.size()) return false;
        _reward.Clear();
        _reward.Add(rewards[_shownCount++]);
        return true;
    }

    // The prize on the screen: a list with one element, so that each prize gets a new view with an intro.
    ObservableList<Ref<HarbixRewardModel>> _reward;
    size_t _shownCount = 0;
    Connection _counterLock;
};

}

void RegisterDuelsRewardPopup() {
    REGISTER_PARTS(DuelsRewardPopup);
}

}
