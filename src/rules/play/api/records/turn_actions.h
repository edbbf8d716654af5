#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

struct PlayedWord;
struct TransferTile;
struct WordSubmissionResult;

// Ends the turn of the player who makes it.
struct CompleteTurnActionBase : ActionBase {
    bool ForcedAction = false;  // made for the player
    std::optional<int> TurnNumber;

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
    Text TilesPlayed;    // letters given away; these two do not travel
    Text TilesReceived;  // and drawn

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSubmitAction : CompleteTurnActionBase {
    std::vector<int> SelectedIndices;  // of the squares picked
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
    Text TilesPlayed;                 // letters laid, sorted; these two do not travel
    std::vector<Text> TilesReceived;  // letters drawn after it, sorted

    int Score() const override;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
