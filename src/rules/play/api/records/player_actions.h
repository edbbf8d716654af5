// Actions of players apart from turns and boosts, and the rewards that players get during a game.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/action.h"

namespace Kindrel {

// ThresholdRewardAction uses this type without naming its namespace, so it relies on an included
// header to make the name visible in Lexaro.
struct GrantedLineItemAdjustmentDto;

}

namespace Lexaro {

struct TransferTile;

struct ChallengeWordAction : ActionBase {
    // A constant of the class, not a field: the record of this action has no fields of its own.
    TurnActionType TurnType() const { return TurnActionType::ChallengeWord; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Score isn't overridden here, so the points in DailyPointsEarned don't show up in the action's
// score.
struct DailyPointsEarnedAction : ActionBase {
    int DailyPointsEarned = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RackReshuffleAction : ActionBase {
    std::vector<Text> TilesReceived;  // neither stored nor sent

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Keeps the score and the id of the turn that it takes back, so its own score can be told without
// looking that turn up.
struct RevertLastTurnAction : ActionBase {
    std::vector<Ref<TransferTile>> Tiles;
    int LastTurnScore = 0;
    Text LastTurnActionId;

    // The negative of the reverted score: after a turn of 24 points this is -24, and the two add
    // up to 0. LastTurnScore therefore has to be stored as the turn's own, positive score.
    int Score() const override { return -LastTurnScore; }
    TurnActionType TurnType() const { return TurnActionType::RevertLastTurn; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ThresholdRewardAction : ActionBase {
    int RewardLevel = 0;
    int ScoreBonus = 0;
    std::vector<Ref<GrantedLineItemAdjustmentDto>> Rewards;

    // Only the bonus counts as score. The Rewards of the same action don't change it.
    int Score() const override { return ScoreBonus; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TurnChallengeRewardAction : ActionBase {
    int RewardScore = 0;

    // Unlike DailyPointsEarnedAction, this action passes its points on as score.
    int Score() const override { return RewardScore; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzlePiecesEarnedAction : ActionBase {
    int PiecesEarned = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SkipBoostVariablePriceAction : ActionBase {
    std::vector<Text> CommoditiesToSkip;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has no data of its own, so what it adds to ActionBase is just its type.
struct AnteUpAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EnterLexaroDuelAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The common part of all ways to leave. The constructors of the derived types set LeaveType to
// match the class, so a new way to leave needs a constructor of that kind as well as an entry in
// the subtype list of its direct base.
struct PlayerLeaveAction : ActionBase {
    PlayerLeaveType LeaveType{};
    bool IsAutoForfeit = false;

    static const RecordType record;
    // Pure, so that an action for leaving can only be created as one of the concrete types. The
    // static record above still exists, because it carries the list of subtypes.
    const RecordType& recordType() const override = 0;
};

struct PlayerLeaveByRejectAction : PlayerLeaveAction {
    PlayerLeaveByRejectAction() { LeaveType = PlayerLeaveType::Reject; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerLeaveByResignAction : PlayerLeaveAction {
    PlayerLeaveByResignAction() { LeaveType = PlayerLeaveType::Resign; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerLeaveByResignOutOfTurnAction : PlayerLeaveByResignAction {
    // The constructor of the base class runs first and sets Resign. This assignment then replaces
    // it, so without it the action would pass for an ordinary resignation.
    PlayerLeaveByResignOutOfTurnAction() { LeaveType = PlayerLeaveType::ResignOutOfTurn; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ResolveAntesAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// SelectedTile is a single tile and WordTiles is a list. Nothing here checks that the one is part
// of the other.
struct VadiRiveerSelectAction : ActionBase {
    Ref<TransferTile> SelectedTile;
    std::vector<Ref<TransferTile>> WordTiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
