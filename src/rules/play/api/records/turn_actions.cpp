#include "rules/play/api/records/turn_actions.h"

#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/puzzle_tiles.h"

namespace Lexaro {

const RecordType CompleteTurnActionBase::record = RecordType::Of<CompleteTurnActionBase>("CompleteTurnActionBase", &ActionBase::record, {
    {101, "ForcedAction", &CompleteTurnActionBase::ForcedAction},
    {102, "TurnNumber", &CompleteTurnActionBase::TurnNumber},
}, {
    {200, &SwapTilesAction::record},
    {201, &PlayTilesAction::record},
    {202, &PassTurnAction::record},
    {203, &WordSubmitAction::record},
    {204, &BoardResetAction::record},
});

const RecordType BoardResetAction::record = RecordType::Of<BoardResetAction>("BoardResetAction", &CompleteTurnActionBase::record, {});

const RecordType PassTurnAction::record = RecordType::Of<PassTurnAction>("PassTurnAction", &CompleteTurnActionBase::record, {}, {
    {10, &AutoPassAction::record},
});

const RecordType SwapTilesAction::record = RecordType::Of<SwapTilesAction>("SwapTilesAction", &CompleteTurnActionBase::record, {
    {201, "Tiles", &SwapTilesAction::Tiles},
});

const RecordType WordSubmitAction::record = RecordType::Of<WordSubmitAction>("WordSubmitAction", &CompleteTurnActionBase::record, {
    {201, "SelectedIndices", &WordSubmitAction::SelectedIndices},
    {202, "PlayedWord", &WordSubmitAction::PlayedWord},
});

const RecordType AutoPassAction::record = RecordType::Of<AutoPassAction>("AutoPassAction", &PassTurnAction::record, {});

const RecordType PlayTilesAction::record = RecordType::Of<PlayTilesAction>("PlayTilesAction", &CompleteTurnActionBase::record, {
    {201, "Tiles", &PlayTilesAction::Tiles},
    {202, "WordsPlayed", &PlayTilesAction::WordsPlayed},
});

}
