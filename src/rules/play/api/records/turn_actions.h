// Actions that complete a turn.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

struct PlayedWord;
struct TransferTile;
struct WordSubmissionResult;

// The base class of all actions that complete a player's turn.
struct CompleteTurnActionBase : ActionBase {
    bool ForcedAction = false;      // the client has taken the turn by itself
    std::optional<int> TurnNumber;  // counts the player's own turns from 0

    TurnActionType TurnType() const;

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct BoardResetAction : CompleteTurnActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PassTurnAction : CompleteTurnActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapTilesAction : CompleteTurnActionBase {
    std::vector<Ref<TransferTile>> Tiles;
    // These two are neither stored nor sent.
    Text TilesPlayed;    // the letters given back
    Text TilesReceived;  // the letters drawn

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSubmitAction : CompleteTurnActionBase {
    std::vector<int> SelectedIndices;  // the indexes of the selected tiles
    Ref<WordSubmissionResult> PlayedWord;

    int Score() const override;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AutoPassAction : PassTurnAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayTilesAction : CompleteTurnActionBase {
    std::vector<Ref<TransferTile>> Tiles;
    std::vector<Ref<PlayedWord>> WordsPlayed;
    // These two are neither stored nor sent. Their letters are sorted.
    Text TilesPlayed;                 // the letters played
    std::vector<Text> TilesReceived;  // the letters drawn after the turn

    int Score() const override;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
