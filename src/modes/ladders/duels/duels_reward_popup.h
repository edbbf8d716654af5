// Prizes, shown one after another.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/shell/api/popup_config.h"

namespace Lexaro {

struct HarbixRewardModel;

struct DuelsRewardConfig : PopupConfig {
    std::vector<Ref<HarbixRewardModel>> Rewards;
    Action<> Callback;  // when all have been seen

    DuelsRewardConfig(std::vector<Ref<HarbixRewardModel>> rewards, Action<> callback)
        : PopupConfig("Duels_RewardPopup", "popups/duels.ab"),
          Rewards(std::move(rewards)),
          Callback(std::move(callback)) {}
};

void RegisterDuelsRewardPopup();

}
