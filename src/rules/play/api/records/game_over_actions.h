#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

struct GameOverAction : ActionBase {
    GameStatus ResultingStatus{};
    GameOverReason Reason{};
    int BonusScore = 0;
    bool IsAutoForfeit = false;
    bool CloseGame = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChallengeLastWordAction : GameOverAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DisconnectAction : GameOverAction {
    int DisconnectedUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OpponentDisconnectAction : GameOverAction {
    int DisconnectedUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ResignAction : GameOverAction {
    bool TimedModeSyncFailed = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OutOfTurnResignAction : ResignAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ReachWinningConditionAction : GameOverAction {
    WinningCondition Condition{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RejectGameAction : GameOverAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TechnicalIssueGameOverAction : GameOverAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownGameOverAction : GameOverAction {
    int WordHighScore = 0;
    int RoundScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
