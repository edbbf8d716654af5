#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/adventures.h"
#include "modes/api/enums/tree_climb.h"

namespace Lexaro {

struct AdventureCompletionRewardDto : Record {
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresBoardConfig : Record {
    int BoardSizeX = 0;
    int BoardSizeY = 0;
    bool IsScrollable = false;
    int VisibleSizeX = 0;
    int VisibleSizeY = 0;
    int VisiblePosX = 0;
    int VisiblePosY = 0;
    Text RackType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresWinningConditions : Record {
    int MovementsCount = 0;
    int ScoreGoal = 0;
    bool FinishLine = false;
    bool CompleteAllConditions = false;
    bool RunDifficultyUnmodifiable = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresWingsConfig : Record {
    int Id = 0;
    int TileId = 0;
    int Value = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresTileSettings : Record {
    int BonusAmount = 0;
    Ref<AdventuresWingsConfig> WingsConfig;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresWall : Record {
    bool Left = false;
    bool Right = false;
    bool Top = false;
    bool Bottom = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresTile : Record {
    int Id = 0;
    AdventuresTileType Type{};
    AdventuresTileType SecondaryType{};
    int Value = 0;
    Ref<AdventuresWall> Walls;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresBoard : Record {
    std::vector<Ref<AdventuresTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureLevelDto : Record {
    Text Url;
    Text Name;
    DateTime Date;
    Text Language;
    Ref<AdventuresBoardConfig> BoardConfig;
    Ref<AdventuresWinningConditions> WinningConditions;
    Ref<AdventuresTileSettings> TileSettings;
    Ref<AdventuresBoard> Board;
    int Number = 0;
    Text Id;
    AdventuresDifficulty Difficulty{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureLevelRewardDto : Record {
    int LevelNumber = 0;
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureVariantDto : Record {
    std::vector<Ref<AdventureLevelRewardDto>> LevelRewards;
    std::vector<Ref<AdventureCompletionRewardDto>> CompletionReward;
    int Iteration = 0;
    bool IsRepeteable = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureDto : Record {
    Text Key;
    Text Name;
    bool IsActive = false;
    DateTime StartDate;
    DateTime EndDate;
    std::vector<Ref<AdventureLevelDto>> Levels;
    std::vector<Ref<AdventureVariantDto>> Variants;
    std::vector<Text> Tags;
    Text MinAppVersionRequired;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresLivesResetRequest : Record {
    Text TreeKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
