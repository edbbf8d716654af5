// Records with which a coach judges moves and keeps statistics.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/modes/api/enums/coaching_assessment.h"

namespace Lexaro {

struct EducationMoveAssessmentSettings;
struct EducationMoveWarningsSetting;
struct EducationStatAggregation;
struct TransferTile;

struct EducationAggregatedStat : Record {
    Text Key;
    int Value = 0;
    EducationAggregatedStatProgress Progress{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A move as the coach sees it.
struct EducationMoveDto : Record {
    int X = 0;
    int Y = 0;
    int Equity = 0;  // the score plus the value of the tiles left on the rack
    int Score = 0;
    bool IsVertical = false;
    Text Word;
    EducationMoveFeatures Features{};
    int TotalTileScore = 0;
    std::vector<Ref<TransferTile>> Tiles;
    AssessMoveKind MoveKind{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationSuggestedMove : Record {
    Text Key;
    Ref<EducationMoveDto> Move;
    int Relevancy = 0;
    Text Message;
    std::vector<int> HighlightBoardIndexes;
    std::vector<Ref<TransferTile>> HighlightRackTiles;
    int FeedbackOrder = 0;
    EducationTileHighlightType TileHighlightType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationMoveAssessmentWarning : Record {
    Text Key;
    Text Message;
    int Relevancy = 0;
    OrderedMap<Text, Text> Parameters;
    std::vector<int> HighlightBoardIndexes;
    std::vector<Ref<TransferTile>> HighlightRackTiles;
    int FeedbackOrder = 0;
    EducationTileHighlightType TileHighlightType{};

    // Whether the warning has this key and highlights exactly these squares, in any order.
    bool HasKeyAndBoardIndexes(const Text& key, std::span<const int> indexes) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationMoveAssessmentForAction : Record {
    Ref<EducationSuggestedMove> Assessment;
    bool IsPraise = false;
    std::vector<Ref<EducationMoveAssessmentWarning>> Warnings;
    Ref<EducationMoveDto> AssessedMove;

    // The assessment or a warning. Its spans refer to this record, which must live as long.
    struct Item {
        Text Key, Message;
        std::span<const int> HighlightBoardIndexes;
        std::span<const Ref<TransferTile>> HighlightRackTiles;
        int FeedbackOrder;
        EducationTileHighlightType TileHighlightType;
    };
    std::vector<Item> Feedback() const;  // the assessment and all warnings, in the order of display

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationMoveAssessor : Record {
    std::vector<Text> SuggestedMoveKeysEnabled;
    std::vector<Ref<EducationSuggestedMove>> SuggestedMoves;
    std::vector<Ref<EducationMoveAssessmentSettings>> SuggestedMoveSettings;
    int PlayerMoveEquityThreshold = 0;
    EducationPostAssessmentWarnings WarningsEnabled{};
    std::vector<Ref<EducationMoveWarningsSetting>> WarningsSettings;
    EducationLeaveAssessmentWarnings LeaveWarningsEnabled{};
    float EquityDeriveFromRackLeaveRatio = 0;
    std::vector<Text> AssessorsUsingFullDictionary;
    bool HighlightSuggestionsInBoard = false;
    bool HighlightTilesInRack = false;

    Ref<EducationSuggestedMove> BestSuggestedMove() const;  // or null
    // Whether the move is only suggested for a warning. The player's moves are not compared with such moves.
    bool IsMoveForWarning(const EducationSuggestedMove& move) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationStatsTracker : Record {
    int MovesCount = 0;
    int TotalMoveScore = 0;
    int BingoCount = 0;
    int HookCount = 0;
    int BestMoveScore = 0;
    int PraisedMoves = 0;
    int MistakeMoves = 0;
    int PraisedMoveStreak = 0;

    void Register(const EducationMoveDto& move, bool isPraise);
    std::vector<Ref<EducationAggregatedStat>> Aggregate() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationStatistics : Record {
    OrderedMap<Text, Text> LocalizedLabelsByKey;
    Ref<EducationStatsTracker> Current;
    std::vector<Ref<EducationStatAggregation>> Aggregations;
    std::vector<Text> VisibleStats;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
