// A popup that shows prizes one after another.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/shell/api/popup_config.h"

namespace Lexaro {

struct HarbixRewardModel;

struct DuelsRewardConfig : PopupConfig {
    std::vector<Ref<HarbixRewardModel>> Rewards;
    Action<> Callback;  // called once, when the popup has been closed or removed

    DuelsRewardConfig(std::vector<Ref<HarbixRewardModel>> rewards, Action<> callback)
        : PopupConfig("Duels_RewardPopup", "popups/duels.ab"),
          Rewards(std::move(rewards)),
          Callback(std::move(callback)) {}
};

void RegisterDuelsRewardPopup();

}
