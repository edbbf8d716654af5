// Small records. Most of them are parts of a game's state.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/api/enums/board.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct SwapTilesProactiveHintConfig;
struct TransferTile;

struct BoardRandomPremiumSquare : Record {
    BoardSquareMultiplier Type{};
    bool IsSpinning = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GoldenTile : Record {
    int SourceBoardIndex = 0;
    Text Letter;
    int Score = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OverTimeLimitCurrentState : Record {
    int TimeLimitSecondsLeft = 0;
    int PenaltyScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerGeneratedPremiumSquares : Record {
    OrderedMap<int, std::vector<int>> SourceSquareGenerated;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// What the tiles are worth that a move leaves on the rack. Such a group of tiles is called a leave.
struct CalculatedRackLeaves : Record {
    std::vector<Text> Rack;
    std::vector<uint16_t> Data;

    // Sets the rack and the values of its leaves, from -255 to 255. If a leave is listed twice, its first
    // value counts. Throws InvalidArgument for a value out of range, and for a leave with tiles that the rack
    // doesn't have.
    void AddLeaves(std::vector<Text> rack, const std::vector<std::pair<std::vector<Text>, int>>& leaves);
    int GetLeaveValue(std::span<const Text> leave) const;  // throws InvalidArgument for an unknown leave
    // All leaves of a rack, the largest first. If the rack has equal letters, some leaves are repeated.
    static std::vector<std::vector<Text>> GetAllPossibleLeaves(std::span<const Text> rack);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapTilesV2UserContext : Record {
    Ref<SwapTilesProactiveHintConfig> ProactiveHintConfig;
    Text Message;
    std::vector<Ref<TransferTile>> RecommendedTiles;
    std::vector<Ref<TransferTile>> PreviousTiles;
    Text ContextType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Wheel : Record {
    OrderedMap<float, float> Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPuzzleDPCRewardedEvent : Record {
    Text RewardInboxId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AnagramFinderRequest : Record {
    GameLocale Locale{};
    Text Input;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
