// What players earn with their turns besides points, and the board designs that they show each other. Rewards
// are stored with the player, under the id of the turn.
#pragma once
#include "metagame/api/records/metagame_state.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

// Turns earn stars for their points, and more of them in a higher league.
class TurnXpRewardsModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

protected:
    using Rewards = std::vector<Ref<LineItemAdjustmentDto>>;
    Rewards StarsFor(const Ref<ActionBase>& action) const;
    void StoreRewards(const ActionBase& action, const Rewards& rewards);  // stores the rewards of a turn

    Ref<ClassicLexaroDataParcel> Game;
};

// Turns earn stars, and there are rewards for games with a friend.
class TurnRewardsModule : public TurnXpRewardsModule {
public:
    static constexpr int PLAY_A_FRIEND_REWARD_TURN = 3;  // the first player's word that earns a reward

    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    // Stores the rewards for a game with a friend: for its start, and for one of the first player's words.
    void StoreFriendRewards(const Ref<ActionBase>& action);

    Ref<PlayAFriendRewardsDataParcel> _friendRewards;  // null if the opponent is no friend
};

// Turns earn experience for the board design that the player has equipped: as much as they score.
class TurnBoardXpRewardsModule : public TurnXpRewardsModule {
public:
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
};

// Stores which board design each player has equipped, and whether the player looks at this design or at the
// opponent's.
class MetagameGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters&) override {
        _boards = GetParcel<MetagameDataParcel>(parcels);
    }
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<MetagameDataParcel> _boards;  // null in games without board designs
};

}
