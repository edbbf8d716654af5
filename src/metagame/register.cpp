#include "metagame/register.h"

#include "engine/parts.h"
#include "metagame/avatar/player_avatar.h"
#include "metagame/progression/commodity_themes.h"
#include "metagame/rewards/level_up_popup.h"
#include "metagame/rewards/reward_views.h"

namespace Lexaro {

void RegisterMetagame() {
    Assets::RegisterData<CommodityThemeRepository>("CommodityThemeRepository");
    Parts::Register<HarbixRewardVM>("HarbixRewardVM");
    Parts::Register<LevelUpPopupContent>("LevelUpPopupContent");
    Parts::Register<PlayerAvatar>("PlayerAvatar");
    Parts::Register<PlayerAvatarLoader>("PlayerAvatarLoader");
    Parts::Register<RewardFlyUpTargetVM>("RewardFlyUpTargetVM");
    Parts::Register<RewardFlyupVM>("RewardFlyupVM");
    Parts::Register<RewardHeaderVM>("RewardHeaderVM");
}

}
