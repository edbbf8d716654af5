/*
 * Numbers the fields of tiles and words for sending and saving; the refill bag lists only its
 * locale.
 */
#include "rules/board/api/records/board.h"

#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

RECORD(AutoRefillBag, bagLocale = 1);
RECORD(TransferTile, Flags = 1, BoardIndex = 2, ScoreOverride = 3);
RECORD(WordMove, Word = 1, BoardIndexes = 2, Score = 3);
RECORD(PlayedWord, Word = 1, Tiles = 2 | SkipAbsent, SquareFlags = 3, Score = 4, IsBingoWord = 5);

}
