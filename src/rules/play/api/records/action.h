#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/action.h"

namespace Lexaro {

// A further effect of an action. Two are the same only when they are one object.
struct SubActionBase : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Whatever happens in a game: a turn, a boost, a timer, the end. Client and server apply the same ones in the same order.
struct ActionBase : Record {
    int UserId = 0;
    DateTime TurnDate;  // the first day of all: not set yet
    Text Id;  // given when the action is applied, at the latest
    int64_t OrdId = 0;
    OrderedSet<Ref<SubActionBase>> SubActions;

    // These two stay with the object.
    bool StopPropagation = false;  // set by a module: those after it do not get the action
    bool GeneratedGameOver = false;  // a module has ended the game because of this action

    virtual int Score() const { return 0; }  // points for the player on turn
    ::Lexaro::ActionType ActionType() const;
    virtual std::string GetActionType() const;  // its name in analytics
    std::string ToString() const;  // in logs
    // of the first client that knows it: major × 10000 + minor × 100 + revision
    int MinClientVersionNumber() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClearGoldenTileSubAction : SubActionBase {
    std::vector<int> GoldenTileSourceBoardIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClearSpecialBlankTileSubAction : SubActionBase {
    int BlankTilesPlayed = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
