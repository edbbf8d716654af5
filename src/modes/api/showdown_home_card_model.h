// What the cards of the showdown show.
#pragma once
#include "framework/shell/logo_model.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

struct ShowdownHomeCardModel : ModelBase {
    bool IsLive = false;
    Ref<TimerModel> Timer;
    Text BottomLabel;
    Ref<LogoModel> Logo;
    std::vector<Ref<HarbixRewardModel>> Rewards;

    // The card shows only rewards of these categories.
    static bool IsWithinCategory(HarbixCategoryEnum category) {
        using enum HarbixCategoryEnum;
        return category == CURRENCY_PROGRESSIONS || category == CHESTS || category == CURRENCY_GEMS;
    }
};

}
