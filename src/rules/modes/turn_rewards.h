// What turns earn besides points, filed with the player by the turn's id; and the boards that players show each other.
#pragma once
#include "metagame/api/records/metagame_state.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

// Stars for points, and more of them in a higher league.
class TurnXpRewardsModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

protected:
    using Lines = std::vector<Ref<LineItemAdjustmentDto>>;
    Lines StarsFor(const Ref<ActionBase>& action) const;
    void File(const ActionBase& action, const Lines& lines) const;

    Ref<ClassicLexaroDataParcel> Game;
};

// The same, and rewards for games with a friend.
class TurnRewardsModule : public TurnXpRewardsModule {
public:
    static constexpr int PLAY_A_FRIEND_REWARD_TURN = 3;

    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<PlayAFriendRewardsDataParcel> _friendRewards;  // null in other games
};

// Experience for the board that the player has equipped: a point for each point.
class TurnBoardXpRewardsModule : public TurnXpRewardsModule {
public:
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
};

class MetagameGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters&) override {
        _boards = GetParcel<MetagameDataParcel>(parcels);
    }
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<MetagameDataParcel> _boards;  // null in a game without them
};

}
