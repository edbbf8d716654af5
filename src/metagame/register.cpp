#include "metagame/register.h"

#include "engine/parts.h"
#include "metagame/api/reward_popups.h"
#include "metagame/api/trigger_service.h"
#include "metagame/avatar/lobby_header.h"
#include "metagame/avatar/player_avatar.h"
#include "metagame/liveops/event_promos.h"
#include "metagame/liveops/live_ops_popups.h"
#include "metagame/liveops/trigger_views.h"
#include "metagame/progression/commodity_themes.h"
#include "metagame/progression/feature_popups.h"
#include "metagame/rewards/fly_ups.h"
#include "metagame/rewards/level_up_popup.h"
#include "metagame/rewards/reward_header.h"
#include "metagame/rewards/reward_service.h"
#include "metagame/rewards/reward_views.h"
#include "metagame/score/score_views.h"

namespace Lexaro {

// The button of an overlay by which a new player begins: the introduction moves on, and the overlay goes.
class OnboardingPlayButtonHelper final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _accept); }
    void PlayPressed() {
        Service<ITriggerService>()->FtueNextStep();
        node->Parent()->Destroy();
    }
    Observable<Action<>> _accept{{this, &OnboardingPlayButtonHelper::PlayPressed}};
};

void RegisterMetagame() {
    Assets::RegisterData<CommodityThemeRepository>("CommodityThemeRepository");
    Assets::RegisterData<RewardRepository>("RewardRepository");
    REGISTER_PARTS(FeaturePopupContent, HarbixCostVM, HarbixRewardRarityVM, GameTriggerBinder, GameTriggerDebug,
        HarbixRewardVM, LevelUpPopupContent, LexaroArenaRewardRowVM, LobbyHeaderVM, LockedFeaturePopupContent,
        OnboardingPlayButtonHelper, LiveOpsPopupContent, LexaroMastersPromotionPopupContent, PlayerAvatar,
        PlayerAvatarLoader, RewardFlyUpBinder, RewardFlyUpTargetVM, RewardFlyupVM, RewardGemSaleVM,
        RewardHeaderElementVM, RewardHeaderVM);
    RegisterEventPromoViews();
    RegisterRewardPopups();
    RegisterScoreCards();
    RegisterScoreMeter();
    RegisterScorePopup();
}

}
