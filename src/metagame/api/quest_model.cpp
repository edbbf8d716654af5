/*
 * Loads the picture of a quest's tile reward, unless it is there already or on its way.
 */
#include "metagame/api/quest_model.h"

#include "metagame/api/vanity_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void QuestModel::LoadTile(const Text& assetContext, Action<> callback) {
    if (RewardCategory != HarbixCategoryEnum::VANITY_TILE || !HarbixRewardModel || RewardTile || BoardTileLoading) return;
    BoardTileLoading = true;
    Reward = {};
    Service<IVanityService>()->LoadTile(HarbixRewardModel->CommodityKey, assetContext, [self = Weak(this), callback](auto& sprite, auto&) {
        // The quest may be gone by now. Clearing the flag here makes a second answer harmless, and
        // lets a later call try again if no sprite came.
        if (!self || !std::exchange(self->BoardTileLoading, false)) return;
        self->RewardTile = sprite;
        if (auto icon = self->HarbixRewardModel->IconConfig; sprite && icon && self->Difficulty != Difficulties::FTUE) self->Reward = *icon;
        if (callback) callback();
    });
}

}
