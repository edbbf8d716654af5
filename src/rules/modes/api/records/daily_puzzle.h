// Records of the daily puzzle: its game, the price of hints, and the calendar with its rewards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/validation_result.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/data_parcel.h"
#include "social/api/enums/celebrations.h"

namespace Kindrel {

// Has to be declared in its own namespace: the same line inside Lexaro would introduce a different
// type.
struct LineItemAdjustmentDto;

}

namespace Lexaro {

// Used as a base class further down, which needs the full definition, so the includes above must
// supply it. For the types that appear only inside a Ref, the declaration here is enough for this
// header.
struct BasePlayerStateDataParcel;
struct BoostsDataParcel;
class DailyPuzzleProgress;
struct PremiumTile;
struct PremiumTypeWeightData;
struct WordCelebrationsConfig;

struct DailyPuzzleCalendarReward : Record {
    std::vector<Ref<LineItemAdjustmentDto>> Commodities;
    int RequiredPieces = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleStartEndDates : Record {
    DateTime StartDate;
    DateTime EndDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleCalendarDto : Record {
    std::vector<Ref<DailyPuzzleCalendarReward>> Rewards;
    // Stored apart from EndDate, and nothing in the record derives one from the other. Code that
    // changes the end of a calendar has to set both.
    Text EndDateString;
    Text BackgroundAssetName;
    Text BackgroundAssetBundleName;
    DateTime EndDate;
    // Looks up a pair of start and end dates by number, so numbers may have gaps, unlike positions
    // in a vector.
    OrderedMap<int, Ref<DailyPuzzleStartEndDates>> PuzzleSchedule;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleTileCollection : Record {
    std::vector<Ref<PremiumTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordLengthWeightData : Record {
    // A single length with its weight, so a whole table is a vector of these records, as in
    // PremiumTileGeneratorConfiguration.
    int WordLength = 0;
    int Weight = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PremiumTileGeneratorConfiguration : Record {
    std::vector<Ref<PremiumTypeWeightData>> PremiumWeights;
    std::vector<Ref<WordLengthWeightData>> WordLengthWeights;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VariablePrice : Record {
    Text CommodityKey;
    int Price = 0;

    // Decided by the exact, case-sensitive key alone; Price isn't consulted.
    // VariableIncrementalPrice inherits this, so an entry in HintPrices can stand for a video ad
    // too.
    bool IsVideoAd() const { return CommodityKey == "VideoAd"; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds to the inherited CommodityKey and Price. It is listed as a subclass in
// VariablePrice::record, so a Ref to the base can hold it.
struct VariableIncrementalPrice : VariablePrice {
    int PriceIncrement = 0;
    // A new record starts at 0, which isn't the value for no limit. That has to be set explicitly,
    // for example to -1.
    int MaxUsages = 0;  // negative: no limit

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleBoostsDataParcel : DataParcel {
    std::vector<Ref<VariableIncrementalPrice>> HintPrices;
    Ref<BoostsDataParcel> BoostsData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleDataParcel : GameRulesDataParcel {
    Ref<DailyPuzzleTileCollection> TilesCollection;
    // Fractional milestones, kept beside the whole-number list in ScoreMilestones. The record
    // neither converts between the two nor checks that they have the same length.
    std::vector<float> NormalizedScoreMilestones;
    std::vector<Text> RequiredWords;
    int ExpWhenNoDPC = 0;
    float BaseScoreMinPercentageCompletion = 0;
    OrderedMap<PhraseType, std::vector<Text>> FeedbackPhrases;
    // The member bears the name of its type, which hides the type inside this struct. The leading
    // :: makes the type lookup start outside the struct; an unqualified name would change its
    // meaning halfway through the class, which is ill-formed.
    Ref<::Lexaro::WordCelebrationsConfig> WordCelebrationsConfig;
    std::vector<int> ScoreMilestones;
    // Qualified for the same reason as WordCelebrationsConfig.
    Ref<::Lexaro::PremiumTileGeneratorConfiguration> PremiumTileGeneratorConfiguration;
    int BonusWordsMeterScore = 0;
    Text DailyPuzzleKey;
    int RewardedDPCIndex = 0;
    DateTime PuzzleDate;
    Text CalendarKey;
    int CalendarPuzzleIndex = 0;

    // A shared_ptr takes its deleter when it is created, so the forward declaration of the class
    // is enough here. Copying the parcel copies the pointer, and both copies then work on the same
    // progress object.
    std::shared_ptr<DailyPuzzleProgress> Progress;  // created by DailyPuzzleGameModule; never sent or saved

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds no fields, but its own record and recordType() let it be told apart from the player states
// of other games.
struct DailyPuzzlePlayerStateDataParcel : BasePlayerStateDataParcel {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleClaimCalendarRewardRequest : Record {
    // A request whose index was never set can't be told from one for index 0.
    int Index = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CalendarResponse : Record {
    Ref<DailyPuzzleCalendarDto> Calendar;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CalendarUserProfile : Record {
    int MonthlyPieces = 0;
    // Holds indices, not rewards, so the order of the rewards in a calendar must stay stable once
    // a player has claimed one.
    std::vector<int> ClaimedCalendarRewardIndices;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleDto : Record {
    int Id = 0;
    Text Key;
    Text Name;
    // The braces set the enum to its zero value. Without them a new record would hold an
    // indeterminate locale.
    GameLocale Locale{};
    std::vector<Text> Tiles;
    std::vector<Text> RequiredWords;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleLanguageRequest : Record {
    // Starts at the zero value of the enum, so IsValid() has a defined value to judge even if
    // nobody set a language.
    GameLocale Language{};

    ValidationResult IsValid() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
