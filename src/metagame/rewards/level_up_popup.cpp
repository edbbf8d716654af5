#include "metagame/rewards/level_up_popup.h"

#include "engine/parts.h"
#include "metagame/api/reward_service.h"
#include "metagame/api/trigger_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

using Services = CommonServiceFactory;

void LevelUpPopupContent::Describe(PartFields& f) {
    PopupContent::Describe(f);
    f.Field("_flyDelay", &LevelUpPopupContent::_flyDelay);
    f.Field("_closeDelay", &LevelUpPopupContent::_closeDelay);
}

void LevelUpPopupContent::Fields(ObservableBinder& binder) {
    binder.Field("_level", _level);
    binder.Field("_rewards", _rewards);
    binder.Field("_isAlone", _isAlone);
    binder.Field("_isBusy", _isBusy);
    binder.Field("_continue", _continue);
    PopupContent::Fields(binder);
}

void LevelUpPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    _level.Set(config.Level);

    // Several levels at once may each bring the same.
    OrderedMap<Text, int> sums;
    for (auto& reward : config.Rewards) sums[reward->CommodityKey] += reward->Quantity;
    for (auto& [key, quantity] : sums) _rewards.Add(Make<HarbixRewardModel>(key, quantity));
    _isAlone.Set(sums.Count() < 2);

    Services::GetService<IRewardService>()->SetLockState(true);
    _headerLock = Connection([] {
        if (auto rewards = Services::GetServiceIfExists<IRewardService>()) rewards->SetLockState(false);
    });
    Services::GetService<ITriggerService>()->CheckTrigger("LEVEL_UP");
}

void LevelUpPopupContent::OnContinue() {
    if (_isBusy) return;
    _isBusy.Set(true);
    Start(FlyUpRewards());
}

Routine LevelUpPopupContent::FlyUpRewards() {
    auto flying = Make<int>(0);
    for (auto reward : _rewards) {
        ++*flying;
        reward->FlyUp([flying] { --*flying; });
        co_await Seconds(_flyDelay);
    }
    co_await Until([flying] { return *flying == 0; }, 3);  // a fly-up that is cancelled tells nobody
    co_await Seconds(_closeDelay);
    Services::GetService<ITriggerService>()->CheckTrigger("LEVEL_UP_POST_REWARDS");
    Accept();
}

// Another popup has covered it while the rewards flew.
void LevelUpPopupContent::OnEnabled() {
    if (_isBusy) After(_closeDelay, [this] { Accept(); });
}

void LevelUpPopupContent::OnOutroAfterAcceptComplete() {
    PopupContent::OnOutroAfterAcceptComplete();
    ConfigAs<Config>().Callback(LevelUpResult::SUCCESS_EXIT);
}

void LevelUpPopupContent::OnDestroyed() {
    _headerLock = {};
    PopupContent::OnDestroyed();
}

}
