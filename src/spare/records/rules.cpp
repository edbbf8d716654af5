/*
 * Describes the rules records, one RECORD line for each struct of the header. Structs without
 * members get a line as well, since their recordType() refers to a record too. Each line stands in
 * the namespace of its struct, which matters because two structs share the name
 * PowerUpsConfiguration.
 */
#include "spare/records/rules.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/api/records/word_find_and_tumbler.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

RECORD(AutoRefillTilebagStateWrapper);
RECORD(ITileBag, Locale = 1);
RECORD(BagLayout, CharacterCounts = 1);
// Lower case, because the members of DictionaryEntry are spelled that way and the names have to
// match.
RECORD(DictionaryEntry, id = 1, word = 2);
RECORD(DailyPuzzleResponse, Puzzles = 1);
// SkipAbsent is joined to the number 2, so it belongs to UpgradePremiumWeights and not to the
// count before it.
RECORD(PowerUpsConfiguration, UpgradeSpawnPremiumCount = 1, UpgradePremiumWeights = 2 | SkipAbsent);
RECORD(EntryFee, CommodityKey = 1, CommodityQuantity = 2);
RECORD(FtueGameResponse, Game = 1, ScriptedRandomSequence = 2);
RECORD(ValidWordsResponse, ValidWords = 1 | SkipAbsent);
RECORD(LexaroDotComPlayerInvitationAvailabilityModel, UserId = 1, IsAvailableToInvite = 2, WebUsername = 3);
RECORD(BoardLayoutCreateRequest, Name = 1, Width = 2, Height = 3, GameType = 4, GameMode = 5, FlagBytes = 6);
RECORD(LexaroGameSummary, HighestScoring = 1, HighestScoringUserId = 2, Longest = 3, LongestUserId = 4,
    LowestScoring = 5, LowestScoringUserId = 6);
RECORD(TileBagCreateRequest, Name = 1, Locale = 2, LettersConfig = 3, GameType = 4, GameMode = 5);
RECORD(UseBoostRequest, GameId = 1, BoostType = 2, Tiles = 3, ListingName = 4, IsFree = 5);
RECORD(PagingResponse, FilteredItemsCount = 1, Items = 2 | SkipAbsent);

}

namespace Lexaro::Veruvov {

// Has to stay in Veruvov. One namespace further out, the name would mean the other struct, which
// already has its line above.
RECORD(PowerUpsConfiguration, UpgradeSpawnPremiumCount = 1);

}
