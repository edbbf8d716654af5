// Actions in games with a coach.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/boost_actions.h"

namespace Lexaro {

struct EducationMoveDto;
struct PlayedWord;
struct TransferTile;

// Not a boost: it derives from ActionBase directly and so has neither a listing nor a store
// context.
struct AssessMoveAction : ActionBase {
    std::vector<Ref<TransferTile>> Tiles;
    AssessMoveKind MoveKind{};
    std::vector<Ref<PlayedWord>> WordsPlayed;
    bool WasPraised = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries a single resulting move, where QuickWordAction has a list of tiles. A Ref can be null,
// so check it before use.
struct EducationQuickWordBoostAction : BoostUsageAction {
    Ref<EducationMoveDto> ResultMove;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds no data but still needs the override below, since BoostUsageAction leaves recordType() pure
// and the class would otherwise be abstract.
struct EducationUndoBoostAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationWordSpyBoostAction : BoostUsageAction {
    Ref<EducationMoveDto> ResultMove;
    std::vector<int> ResultHighlightBoardIndexes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
