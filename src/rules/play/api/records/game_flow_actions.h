// Actions that start, time, extend and end games.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

struct ExtendGameAction : ActionBase {
    Text CommodityKey;
    Text PurchasedListing;
    Text PurchasedStorefrontContext;
    // These two follow from the purchase. They are neither stored nor sent.
    int TurnsAdded = 0;
    int TimeAdded = 0;  // milliseconds

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameOverWaitingAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerJoinGameAction : ActionBase {
    Text GameId = "";

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ResetTimerAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// UserId is the player who has the first turn.
struct StartGameAction : ActionBase {
    std::vector<int> Players;  // user ids, in the order of their seats
    Text GameId = "";

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StartTimerAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AcceptGameAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CheckOverTimeAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OverTimeLimitAction : ActionBase {
    int PenaltyScore = 0;

    int Score() const override { return PenaltyScore; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ExtraOverTimeLimitAction : OverTimeLimitAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OverTimeScoreCalculationAction : OverTimeLimitAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerReadyAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreCalculationAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The player sees the game in a list. This action stays on the device.
struct GameListedAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
