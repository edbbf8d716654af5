#include "metagame/register.h"

#include "engine/parts.h"
#include "metagame/avatar/player_avatar.h"
#include "metagame/liveops/trigger_views.h"
#include "metagame/progression/commodity_themes.h"
#include "metagame/rewards/fly_ups.h"
#include "metagame/rewards/level_up_popup.h"
#include "metagame/rewards/reward_header.h"
#include "metagame/rewards/reward_service.h"
#include "metagame/rewards/reward_views.h"

namespace Lexaro {

void RegisterMetagame() {
    Assets::RegisterData<CommodityThemeRepository>("CommodityThemeRepository");
    Assets::RegisterData<RewardRepository>("RewardRepository");
    Parts::Register<HarbixCostVM>("HarbixCostVM");
    Parts::Register<HarbixRewardRarityVM>("HarbixRewardRarityVM");
    Parts::Register<GameTriggerBinder>("GameTriggerBinder");
    Parts::Register<GameTriggerDebug>("GameTriggerDebug");
    Parts::Register<HarbixRewardVM>("HarbixRewardVM");
    Parts::Register<LevelUpPopupContent>("LevelUpPopupContent");
    Parts::Register<LexaroArenaRewardRowVM>("LexaroArenaRewardRowVM");
    Parts::Register<PlayerAvatar>("PlayerAvatar");
    Parts::Register<PlayerAvatarLoader>("PlayerAvatarLoader");
    Parts::Register<RewardFlyUpBinder>("RewardFlyUpBinder");
    Parts::Register<RewardFlyUpTargetVM>("RewardFlyUpTargetVM");
    Parts::Register<RewardFlyupVM>("RewardFlyupVM");
    Parts::Register<RewardGemSaleVM>("RewardGemSaleVM");
    Parts::Register<RewardHeaderElementVM>("RewardHeaderElementVM");
    Parts::Register<RewardHeaderVM>("RewardHeaderVM");
}

}
