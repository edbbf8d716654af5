// The base records of everything that happens in a game.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/action.h"

namespace Lexaro {

// An additional effect of an action. Two sub-actions are equal only if they are the same object.
struct SubActionBase : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Something that happens in a game: a turn, a boost, a timer or the end. Client and server apply the same
// actions in the same order.
struct ActionBase : Record {
    int UserId = 0;
    DateTime TurnDate;  // DateTime::Min() until it is set
    Text Id;            // set when the action is applied, if it is still empty
    int64_t OrdId = 0;
    OrderedSet<Ref<SubActionBase>> SubActions;

    // These two are neither stored nor sent.
    bool StopPropagation = false;    // set by a module, so that the modules after it don't get the action
    bool GeneratedGameOver = false;  // a module has ended the game because of this action

    virtual int Score() const { return 0; }  // points for the player on turn
    ::Lexaro::ActionType ActionType() const;
    virtual std::string GetActionType() const;  // the name in analytics
    std::string ToString() const;               // for logs
    // The version of the first client that knows the action, as major × 10000 + minor × 100 + revision.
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
