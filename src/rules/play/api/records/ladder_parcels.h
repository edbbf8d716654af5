// The state and the settings of duels, gauntlets and adventures.
#pragma once
#include "platform/foundation/api/setting.h"
#include "base/record.h"
#include "modes/api/enums/tree_climb.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

// Declared here so that this header doesn't pull in the boards and modes. The structs below hold
// these types only through Ref.
struct BoardDifficultyPercentile;
struct BoardLayout;
struct BoardRandomPremiumSquare;
struct BoardState;
struct GoldenTile;
struct PlayerGeneratedPremiumSquares;
struct TileBagState;

struct DuelModuleConfig : Record {
    // With the defaults, ten turns of 30 seconds come to five minutes of turn time.
    int TurnDuration = 30000;  // milliseconds
    int TurnCount = 10;
    int PassOnExpireTurnLimit = 2;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GauntletModuleConfig : Record {
    std::vector<int> AvailablePurchases;
    std::vector<Ref<BoardDifficultyPercentile>> ScorePercentilePerBoardDifficulty;
    int RemainingBoardBonus = 0;

    // The setting GauntletRules takes this function where DuelRules takes Make. A record made
    // without it has two empty lists and a bonus of 0, as the initialisers above show.
    static Ref<GauntletModuleConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Like the other parcels here, this derives from DataParcel and can therefore be an entry in the
// Data of a GameDetailDto.
struct DisabledSquaresDataParcel : DataParcel {
    std::vector<int> BoardIndexes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FinishLineDataParcel : DataParcel {
    std::vector<int> FinishLines;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GauntletBoard : Record {
    // This member and the next have the names of their types, so the types need their namespace.
    Ref<::Lexaro::BoardLayout> BoardLayout;
    Ref<::Lexaro::BoardState> BoardState;
    std::vector<Text> Rack;
    Ref<TileBagState> TileBag;
    int BoardId = 0;
    GauntletDifficulty Difficulty{};
    int ExpectedScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GauntletDataParcel : DataParcel {
    Text TreeClimbKey;
    // Absent until a segment is set, so that no segment isn't mistaken for the first value of the
    // enum.
    std::optional<GauntletPlayerSegment> PlayerSegment;
    int CurrentLevel = 0;
    int BoardIndex = 0;
    int ExtensionsRemaining = 0;
    int TargetScore = 0;
    std::vector<Ref<GauntletBoard>> Boards;
    std::vector<Ref<GauntletBoard>> ExtraBoards;
    int ExtraBoardIndex = 0;
    int RemaininigBoardBonus = 0;
    int BoardsPlayed = 0;
    int CurrentBoardId = 0;
    int BoardDistributionConfigId = 0;
    int CurrentScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GoldenTileDataParcel : DataParcel {
    std::vector<int> BoardIndexes;
    // Each key has a list, so one player can have several golden tiles at a time. A player without
    // an entry has none.
    OrderedMap<int, std::vector<Ref<GoldenTile>>> GeneratedTilesPerPlayer;
    int GoldenTileScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PremiumSquareGeneratorDataParcel : DataParcel {
    std::vector<int> BoardIndexes;
    int BonusAmount = 0;
    // Two maps in a row: the key here leads to a PlayerGeneratedPremiumSquares, which in turn maps
    // a source square to a list of numbers. The value is a Ref, so check it for null before going
    // on to the second map.
    OrderedMap<int, Ref<PlayerGeneratedPremiumSquares>> PlayerGenerated;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RandomPremiumSquareDataParcel : DataParcel {
    // A map, so there can be only one premium square for each key.
    OrderedMap<int, Ref<BoardRandomPremiumSquare>> PremiumSquares;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TargetScoreDataParcel : DataParcel {
    int TargetScore = 0;
    GameStatus StatusOnExpire{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WinningConditionsDataParcel : DataParcel {
    WinningCondition TargetConditions{};
    // Kept apart from TargetConditions, so that progress can be recorded without changing the
    // goal. Both have the same type and can be compared directly.
    WinningCondition ReachedConditions{};
    bool AllConditions = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
// Being inline, this is one object for the whole program, where a plain const would give each
// source file its own. Make is passed as a function and not called here, so the setting is given a
// way to create the record instead of a finished one.
inline const Setting<Ref<DuelModuleConfig>> DuelRules{"duel-module-config", Make<DuelModuleConfig>};
inline const Setting<Ref<GauntletModuleConfig>> GauntletRules{
    "gauntlet-module-config", GauntletModuleConfig::Default};
}

}
