// Actions that end a game.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

// The UserId is that of the winner, even if another player ends the game.
struct GameOverAction : ActionBase {
    // Derived actions with a fixed outcome set this and Reason in their constructors. In the
    // others both keep their zero values until the creator of the action fills them in.
    GameStatus ResultingStatus{};
    GameOverReason Reason{};
    int BonusScore = 0;
    bool IsAutoForfeit = false;
    bool CloseGame = false;  // the game was won by few points

    // The bonus is the whole score of an action that ends the game; with the default of 0 it adds
    // no points.
    int Score() const override { return BonusScore; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeLastWordAction : GameOverAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DisconnectAction : GameOverAction {
    // The members belong to the base, and a constructor's initialiser list can't name those, so
    // they are assigned in the body.
    DisconnectAction() {
        ResultingStatus = GameStatus::Disconnected;
        Reason = GameOverReason::USER_DISCONNECTED;
    }

    // The inherited UserId is the winner's, so the player who was disconnected needs a separate
    // field.
    int DisconnectedUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OpponentDisconnectAction : GameOverAction {
    // Sets the same status and reason as DisconnectAction. Tell the two apart by their type, not
    // by Reason.
    OpponentDisconnectAction() {
        ResultingStatus = GameStatus::Disconnected;
        Reason = GameOverReason::USER_DISCONNECTED;
    }

    int DisconnectedUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ResignAction : GameOverAction {
    ResignAction() {
        ResultingStatus = GameStatus::Resigned;
        Reason = GameOverReason::USER_RESIGNED;
    }

    bool TimedModeSyncFailed = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OutOfTurnResignAction : ResignAction {
    // The constructor of ResignAction runs first and sets USER_RESIGNED, which is then replaced
    // here. Without this body the action would look like an ordinary resignation.
    OutOfTurnResignAction() {
        ResultingStatus = GameStatus::Resigned;
        Reason = GameOverReason::USER_RESIGNED_OUT_OF_TURN;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has no constructor of its own, so Condition alone doesn't end the game in a definite state: the
// creator also sets ResultingStatus and Reason.
struct ReachWinningConditionAction : GameOverAction {
    WinningCondition Condition{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RejectGameAction : GameOverAction {
    RejectGameAction() {
        ResultingStatus = GameStatus::Rejected;
        Reason = GameOverReason::USER_REJECTED;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TechnicalIssueGameOverAction : GameOverAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Both scores are separate from BonusScore, so Score() doesn't include them.
struct ShowdownGameOverAction : GameOverAction {
    int WordHighScore = 0;
    int RoundScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
