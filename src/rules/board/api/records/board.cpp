#include "rules/board/api/records/board.h"

#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

const RecordType AutoRefillBag::record = RecordType::Of<AutoRefillBag>("AutoRefillBag", nullptr, {
    {1, "bagLocale", &AutoRefillBag::bagLocale},
});

const RecordType TransferTile::record = RecordType::Of<TransferTile>("TransferTile", nullptr, {
    {1, "Flags", &TransferTile::Flags},
    {2, "BoardIndex", &TransferTile::BoardIndex},
    {3, "ScoreOverride", &TransferTile::ScoreOverride},
});

const RecordType WordMove::record = RecordType::Of<WordMove>("WordMove", nullptr, {
    {1, "Word", &WordMove::Word},
    {2, "BoardIndexes", &WordMove::BoardIndexes},
    {3, "Score", &WordMove::Score},
});

const RecordType PlayedWord::record = RecordType::Of<PlayedWord>("PlayedWord", nullptr, {
    {1, "Word", &PlayedWord::Word},
    {2, "Tiles", &PlayedWord::Tiles, SkipAbsent},
    {3, "SquareFlags", &PlayedWord::SquareFlags},
    {4, "Score", &PlayedWord::Score},
    {5, "IsBingoWord", &PlayedWord::IsBingoWord},
});

}
