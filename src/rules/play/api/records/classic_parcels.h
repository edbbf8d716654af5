// The state of classic games and of the modes that are based on them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/data_parcel.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

}

namespace Lexaro {

struct ActionBase;
struct BasePlayerStateDataParcel;
struct BoardLayout;
struct BoardState;
struct TileBagState;

struct AdventuresRackTypeConfig : Record {
    Text Label;
    int PossibleWords = 0;
    int WordsAvgScore = 0;
    int WordsAvgLength = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuarantineTurnLetter : Record {
    Text Letter;
    int Turn = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresRackModifiers : Record {
    int MaxRackRetries = 0;
    Ref<AdventuresRackTypeConfig> RackType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventureDataParcel : DataParcel {
    Text TreeClimbKey;
    int PurchasedExtensions = 0;
    int Run = 0;
    int Level = 0;
    OrderedMap<uint16_t, Ref<QuarantineTurnLetter>> QuarantinedLetters;
    Ref<::Lexaro::AdventuresRackModifiers> AdventuresRackModifiers;
    int QuarantineTurns = 0;
    Text LevelId;
    int StageNumber = 0;
    int RetryNumber = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Controls which letters players draw at the beginning of a game.
struct RiggedRackConfig : Record {
    int Turns = 0;             // applies while fewer turns than this have been completed
    int Vowels = 0;            // on each rack after a refill
    int Consonants = 0;        // on each rack after a refill
    int MaxRepeatLetters = 0;  // how often a letter may be on a rack; 0 means any number
    // The letters to deal, whichever player draws them.
    std::vector<Text> ExplicitRig;
    // The letters to deal to each player, by seat. Used instead of ExplicitRig if it isn't empty.
    OrderedMap<int, std::vector<Text>> ExplicitPlayerRigs;

    std::vector<Text> CombinedExplicitRig() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClassicLexaroDataParcel : GameRulesDataParcel {
    Ref<::Lexaro::BoardLayout> BoardLayout;
    Ref<::Lexaro::BoardState> BoardState;
    Ref<TileBagState> TileBag;
    double PointsToXpMultiplier = 0;
    Ref<RiggedRackConfig> RiggedRack;
    int CloseGameScoreDeltaThreshold = 0;
    Text BotDifficultyKey;
    bool DelegateRackRefill = false;
    bool DoNotValidateWords = false;
    bool IncludeInSummaryInternal = false;
    std::optional<::Lexaro::BotDifficultyKey> BotDifficultyKeyEnum;

    bool IsMultiplayer() const { return Players.size() > 2; }
    // These skip players who have left the game. If all others have left, they return `userId`.
    int GetNextPlayingUserId(int userId) const { return NextPlayingNeighbour(userId, 1); }
    int GetPreviousPlayingUserId(int userId) const { return NextPlayingNeighbour(userId, -1); }
    Ref<DataParcel> Summarize() const;  // only the board, for lists of games

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    int NextPlayingNeighbour(int userId, int step) const;
};

struct LexaroDuelDataParcel : DataParcel {
    Text TreeClimbKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroExpressDataParcel : DataParcel {
    Text ExpressKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TurnRewardsModel : Record {
    OrderedMap<Text, std::vector<Ref<LineItemAdjustmentDto>>> TurnRewards;
    OrderedMap<Text, DateTime> RewardsProcessed;

    bool HasPendingRewards() const { return TurnRewards.Count() > RewardsProcessed.Count(); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroPlayerStateDataParcel : BasePlayerStateDataParcel {
    std::vector<Text> Rack;   // letters in the order in which they were drawn; " " is a blank
    int RackTilesOffset = 0;  // points won or lost by the tiles that were left on the racks at the end
    Ref<::Lexaro::TurnRewardsModel> TurnRewardsModel = Make<::Lexaro::TurnRewardsModel>();
    bool ReengagementAttempted = false;
    int SpecialBlankTiles = 0;
    LexaroPlayerStatus Status{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayAFriendRewardsDataParcel : DataParcel {
    std::vector<Ref<LineItemAdjustmentDto>> TurnRewards;
    std::vector<Ref<LineItemAdjustmentDto>> GameCreationRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TurnChallengeDataParcel : DataParcel {
    ::Lexaro::TurnChallengeType TurnChallengeType{};
    int TurnChallengeGameOverWaitingTimeSeconds = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
