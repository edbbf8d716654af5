// Records of rules/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "base/value.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/layers.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// The header uses these five types only through Ref, so declarations are enough here.
struct BaseGameDto;
struct GameDetailDto;
struct PlayedWord;
struct PremiumTypeWeightData;
struct TransferTile;

// Has no fields, yet still needs a record, because recordType() returns a reference to an existing
// object.
struct AutoRefillTilebagStateWrapper : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ITileBag : Record {
    // The braces set the enum to 0. Without them a new object could hold an indeterminate value.
    GameLocale Locale{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BagLayout : Record {
    // Counts are int here, whereas TileBagCreateRequest::LettersConfig holds bytes, so counts
    // copied from here to there must not exceed 255.
    OrderedMap<Text, int> CharacterCounts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DictionaryEntry : Record {
    int id = 0;
    Text word;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleResponse : Record {
    std::vector<Ref<DailyPuzzleDto>> Puzzles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Not the same type as Veruvov::PowerUpsConfiguration at the end of the header, which has only the
// count. Code inside Veruvov that writes the plain name gets that one.
struct PowerUpsConfiguration : Record {
    int UpgradeSpawnPremiumCount = 0;
    std::vector<Ref<PremiumTypeWeightData>> UpgradePremiumWeights;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EntryFee : Record {
    Text CommodityKey;
    int CommodityQuantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FtueGameResponse : Record {
    Ref<GameDetailDto> Game;
    std::vector<double> ScriptedRandomSequence;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ValidWordsResponse : Record {
    std::vector<Text> ValidWords;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroDotComPlayerInvitationAvailabilityModel : Record {
    int UserId = 0;
    bool IsAvailableToInvite = false;
    Text WebUsername;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The enum types are written with ::Lexaro:: because the members have the same names. Within one
// struct, C++ doesn't let a bare name mean first the type and then the member.
struct BoardLayoutCreateRequest : Record {
    Text Name;
    int Width = 0;
    int Height = 0;
    ::Lexaro::GameType GameType{};
    ::Lexaro::GameMode GameMode{};
    std::vector<uint8_t> FlagBytes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Each word goes with the user id that shares the start of its name, so the two have to be set
// together.
struct LexaroGameSummary : Record {
    Ref<PlayedWord> HighestScoring;
    int HighestScoringUserId = 0;
    Ref<PlayedWord> Longest;
    int LongestUserId = 0;
    Ref<PlayedWord> LowestScoring;
    int LowestScoringUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TileBagCreateRequest : Record {
    Text Name;
    // Text, unlike the GameLocale enum in ITileBag, so the compiler can't check that it names a
    // known locale.
    Text Locale;
    // Each value is a single byte: 255 is the highest, and 256 would be stored as 0.
    OrderedMap<Text, uint8_t> LettersConfig;
    ::Lexaro::GameType GameType{};
    ::Lexaro::GameMode GameMode{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UseBoostRequest : Record {
    Text GameId;
    ::Lexaro::BoostType BoostType{};
    std::vector<Ref<TransferTile>> Tiles;
    Text ListingName;
    bool IsFree = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The count is stored apart from Items and can differ from Items.size(), so it is no bound for a
// loop over Items.
struct PagingResponse : Record {
    int FilteredItemsCount = 0;
    std::vector<Ref<BaseGameDto>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro::Veruvov {

// Doesn't derive from Lexaro::PowerUpsConfiguration, so one can't stand in for the other, although
// the count has the number 1 in both.
struct PowerUpsConfiguration : Record {
    int UpgradeSpawnPremiumCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
