// The parts of a game's state that belong to boosts. Where a map has integers as keys, these are user ids.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

// The Ref members below need no more than these declarations. Code that reads what a Ref points to
// must include the header that defines the type.
struct PremiumTypeWeightData;
struct SwapTilesV2UserContext;
struct TransferTile;
struct Wheel;
struct WordMove;

struct BoostsDataParcel : DataParcel {
    // By user id: how often each boost was used in the whole match, and in the player's current turn.
    OrderedMap<int, OrderedMap<BoostType, int>> BoostsUsed;
    OrderedMap<int, OrderedMap<BoostType, int>> BoostsThisTurn;
    // The outer key is the user id and the inner one the boost: if FreebiesLeft[7][type] is 2,
    // user 7 has two free uses of that boost left.
    OrderedMap<int, OrderedMap<BoostType, int>> FreebiesLeft;
    std::vector<BoostType> BoostsAvailable;
    int UpgradeSpawnPremiumCount = 0;
    std::vector<Ref<PremiumTypeWeightData>> UpgradePremiumWeights;
    int UniqueBoostsFromStart = 0;
    OrderedMap<BoostType, int> MaxUsesPerTurn;
    std::vector<Text> PreGameBoostListings;
    Text BoostStorefrontContext;
    float MinPercentOfAvgScoreQuickWord = 0;
    float MaxPercentOfAvgScoreQuickWord = 0;
    int AbsMinQuickWordScore = 0;
    OrderedMap<int, std::vector<Ref<TransferTile>>> PreGameSwapTiles;
    bool AllowPreGameBoost = false;
    std::vector<BoostType> FreeBoosts;
    int AbsMaxQuickWordScore = 0;
    int MaxRackBlankTiles = 0;
    // Don't take a missing limit for zero. Ask HasVideoAdLeft, which is also true for a boost
    // without a limit.
    OrderedMap<int, OrderedMap<BoostType, int>> VideoAdUsagesLeft;
    std::vector<BoostType> HintsAvailable;
    // The three PerUser maps hold the same kinds of values as BoostsAvailable, HintsAvailable and
    // MaxUsesPerTurn, but separately for each user id. They are fields of their own, so a change
    // to one form leaves the other as it was.
    OrderedMap<int, std::vector<BoostType>> BoostsAvailablePerUser;
    OrderedMap<int, std::vector<BoostType>> HintsAvailablePerUser;
    OrderedMap<int, OrderedMap<BoostType, int>> MaxUsesPerTurnPerUser;

    void IncrementBoostUsage(int userId, BoostType type);
    // This only asks. Taking the free use is a separate step, DecrementFreeBoostLeft.
    bool HasFreebieLeft(int userId, BoostType type) const;
    void IncrementFreeBoostLeft(int userId, BoostType type);
    void DecrementFreeBoostLeft(int userId, BoostType type, int by = 1);
    bool HasVideoAdLeft(int userId, BoostType type) const;  // true if there is no limit
    void DecrementVideoAdUsagesLeft(int userId, BoostType type);

    // Code that names the class uses `record`; code that holds a Ref<DataParcel> calls
    // recordType(). A parcel class has to declare both: DataParcel isn't abstract, so without the
    // override the class would still compile but report the record of DataParcel.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A sibling of BoostsDataParcel, not a subclass, so GetParcel for one of them doesn't return the
// other. Here the available boosts and hints and the limits per turn are kept by user id only.
struct LexaroBoostsV2DataParcel : DataParcel {
    OrderedMap<int, OrderedMap<BoostType, int16_t>> BoostsUsagesLeft;
    OrderedMap<int, std::vector<BoostType>> BoostsAvailable;
    OrderedMap<int, std::vector<BoostType>> HintsAvailable;
    // The key is the boost alone, so these counts are right only for the player whose turn it is.
    // The limits to compare them with, in MaxUsesPerTurn, are by user.
    OrderedMap<BoostType, int16_t> BoostsUsedCurrentTurn;
    OrderedMap<int, OrderedMap<BoostType, int16_t>> MaxUsesPerTurn;
    int MaxRackBlankTiles = 0;

    bool IsBoostAvailable(int userId, BoostType type) const;
    bool IsHintAvailable(int userId, BoostType type) const;
    bool HasUsesLeft(int userId, BoostType type) const;
    void DecrementUsagesLeft(int userId, BoostType type);
    // Always false for a boost that BoostsUsedCurrentTurn doesn't list.
    bool HasThisTurnUsesLeft(int userId, BoostType type) const;
    // Adds one use, for example from 1 to 2, without looking at the limit, so ask
    // HasThisTurnUsesLeft before the boost is used.
    void IncrementCurrentTurnBoostUsage(BoostType type) { ++BoostsUsedCurrentTurn[type]; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A row of the table from which ReadPowerMeter reads the level of a play.
struct WordPowerMeterData : Record {
    int Id = 0;
    int Count = 0;
    int Value = 0;
    float Percent = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordPowerMeterDataParcel : DataParcel {
    std::vector<Ref<WordPowerMeterData>> Data;
    int MaxPowerCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// QuickWordV2Action has no field for tiles or moves, so the moves are kept here in the game's
// state. SortedWordMoves is a plain vector: code that fills it must put the moves in order itself.
struct QuickWordV2DataParcel : DataParcel {
    std::vector<Ref<WordMove>> SortedWordMoves;
    std::vector<Ref<Wheel>> Wheels;
    int UsesCounter = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickWordV3DataParcel : DataParcel {
    std::vector<Ref<TransferTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapTilesV2DataParcel : DataParcel {
    OrderedMap<int, Ref<SwapTilesV2UserContext>> UserContexts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSpyDataParcel : DataParcel {
    std::vector<Ref<WordMove>> HighScoringWordMoves;
    std::vector<Ref<WordMove>> WordMoves;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Derives from Record and not from DataParcel, so it can't be an entry in a game's list of
// parcels, and GetParcel doesn't accept it as a type.
struct SwapTilesProactiveHintConfig : Record {
    int TriggersPerTurn = 0;
    float IntervalTime = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
