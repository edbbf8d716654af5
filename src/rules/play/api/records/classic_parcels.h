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

struct RiggedRackConfig : Record {
    int Turns = 0;
    int Vowels = 0;
    int Consonants = 0;
    int MaxRepeatLetters = 0;
    std::vector<Text> ExplicitRig;
    OrderedMap<int, std::vector<Text>> ExplicitPlayerRigs;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClassicLexaroDataParcel : GameRulesDataParcel {
    Ref<::Lexaro::BoardLayout> BoardLayout;
    Ref<::Lexaro::BoardState> BoardState;
    Ref<TileBagState> TileBag;
    std::vector<Ref<ActionBase>> Actions;
    std::vector<Ref<BasePlayerStateDataParcel>> Players;
    double PointsToXpMultiplier = 0;
    Ref<RiggedRackConfig> RiggedRack;
    int CloseGameScoreDeltaThreshold = 0;
    Text BotDifficultyKey;
    bool DelegateRackRefill = false;
    bool DoNotValidateWords = false;
    bool IncludeInSummaryInternal = false;
    std::optional<::Lexaro::BotDifficultyKey> BotDifficultyKeyEnum;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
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

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroPlayerStateDataParcel : BasePlayerStateDataParcel {
    std::vector<Text> Rack;
    int RackTilesOffset = 0;
    Ref<::Lexaro::TurnRewardsModel> TurnRewardsModel;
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
