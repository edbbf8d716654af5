/*
 * Registers the field tables of the actions that complete a turn and the tree of their types.
 * CompleteTurnActionBase lists its direct subtypes, and AutoPassAction hangs below PassTurnAction.
 */
#include "rules/play/api/records/turn_actions.h"

#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/puzzle_tiles.h"

namespace Lexaro {

const RecordType CompleteTurnActionBase::record = RecordType::Of<CompleteTurnActionBase>("CompleteTurnActionBase", {
    RECORD_FIELDS(CompleteTurnActionBase, ForcedAction = 101, TurnNumber = 102)
}, {
    {200, &SwapTilesAction::record},
    {201, &PlayTilesAction::record},
    {202, &PassTurnAction::record},
    {203, &WordSubmitAction::record},
    {204, &BoardResetAction::record},
});

RECORD(BoardResetAction);

const RecordType PassTurnAction::record = RecordType::Of<PassTurnAction>("PassTurnAction", {}, {
    {10, &AutoPassAction::record},
});

RECORD(SwapTilesAction, Tiles = 201);
RECORD(WordSubmitAction, SelectedIndices = 201, PlayedWord = 202);
RECORD(AutoPassAction);
// The 201 here numbers a field of PlayTilesAction, while the 201 in the list above numbers this
// type within its base. They belong to different tables.
RECORD(PlayTilesAction, Tiles = 201, WordsPlayed = 202);

}
