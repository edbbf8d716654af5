#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

struct PlayedWord;
struct TransferTile;
struct WordSubmissionResult;

struct CompleteTurnActionBase : ActionBase {
    bool ForcedAction = false;
    std::optional<int> TurnNumber;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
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

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSubmitAction : CompleteTurnActionBase {
    std::vector<int> SelectedIndices;
    Ref<WordSubmissionResult> PlayedWord;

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

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
