#include "rules/play/api/records/classic_parcels.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

const RecordType AdventuresRackTypeConfig::record = RecordType::Of<AdventuresRackTypeConfig>("AdventuresRackTypeConfig", nullptr, {
    {1, "Label", &AdventuresRackTypeConfig::Label},
    {2, "PossibleWords", &AdventuresRackTypeConfig::PossibleWords},
    {3, "WordsAvgScore", &AdventuresRackTypeConfig::WordsAvgScore},
    {4, "WordsAvgLength", &AdventuresRackTypeConfig::WordsAvgLength},
});

const RecordType QuarantineTurnLetter::record = RecordType::Of<QuarantineTurnLetter>("QuarantineTurnLetter", nullptr, {
    {1, "Letter", &QuarantineTurnLetter::Letter},
    {2, "Turn", &QuarantineTurnLetter::Turn},
});

const RecordType AdventuresRackModifiers::record = RecordType::Of<AdventuresRackModifiers>("AdventuresRackModifiers", nullptr, {
    {1, "MaxRackRetries", &AdventuresRackModifiers::MaxRackRetries},
    {2, "RackType", &AdventuresRackModifiers::RackType},
});

const RecordType AdventureDataParcel::record = RecordType::Of<AdventureDataParcel>("AdventureDataParcel", &DataParcel::record, {
    {101, "TreeClimbKey", &AdventureDataParcel::TreeClimbKey},
    {102, "PurchasedExtensions", &AdventureDataParcel::PurchasedExtensions},
    {103, "Run", &AdventureDataParcel::Run},
    {104, "Level", &AdventureDataParcel::Level},
    {105, "QuarantinedLetters", &AdventureDataParcel::QuarantinedLetters},
    {106, "AdventuresRackModifiers", &AdventureDataParcel::AdventuresRackModifiers},
    {107, "QuarantineTurns", &AdventureDataParcel::QuarantineTurns},
    {108, "LevelId", &AdventureDataParcel::LevelId},
    {110, "StageNumber", &AdventureDataParcel::StageNumber},
    {111, "RetryNumber", &AdventureDataParcel::RetryNumber},
});

const RecordType RiggedRackConfig::record = RecordType::Of<RiggedRackConfig>("RiggedRackConfig", nullptr, {
    {1, "Turns", &RiggedRackConfig::Turns},
    {2, "Vowels", &RiggedRackConfig::Vowels},
    {3, "Consonants", &RiggedRackConfig::Consonants},
    {4, "MaxRepeatLetters", &RiggedRackConfig::MaxRepeatLetters},
    {5, "ExplicitRig", &RiggedRackConfig::ExplicitRig, SkipAbsent},
    {6, "ExplicitPlayerRigs", &RiggedRackConfig::ExplicitPlayerRigs, SkipAbsent},
});

const RecordType ClassicLexaroDataParcel::record = RecordType::Of<ClassicLexaroDataParcel>("ClassicLexaroDataParcel", &GameRulesDataParcel::record, {
    {201, "BoardLayout", &ClassicLexaroDataParcel::BoardLayout},
    {202, "BoardState", &ClassicLexaroDataParcel::BoardState},
    {203, "TileBag", &ClassicLexaroDataParcel::TileBag},
    {204, "Actions", &ClassicLexaroDataParcel::Actions},
    {205, "Players", &ClassicLexaroDataParcel::Players},
    {206, "PointsToXpMultiplier", &ClassicLexaroDataParcel::PointsToXpMultiplier},
    {207, "RiggedRack", &ClassicLexaroDataParcel::RiggedRack},
    {208, "CloseGameScoreDeltaThreshold", &ClassicLexaroDataParcel::CloseGameScoreDeltaThreshold},
    {209, "BotDifficultyKey", &ClassicLexaroDataParcel::BotDifficultyKey},
    {210, "DelegateRackRefill", &ClassicLexaroDataParcel::DelegateRackRefill},
    {212, "DoNotValidateWords", &ClassicLexaroDataParcel::DoNotValidateWords},
    {213, "IncludeInSummaryInternal", &ClassicLexaroDataParcel::IncludeInSummaryInternal},
    {214, "BotDifficultyKeyEnum", &ClassicLexaroDataParcel::BotDifficultyKeyEnum},
});

const RecordType LexaroDuelDataParcel::record = RecordType::Of<LexaroDuelDataParcel>("LexaroDuelDataParcel", &DataParcel::record, {
    {101, "TreeClimbKey", &LexaroDuelDataParcel::TreeClimbKey},
});

const RecordType LexaroExpressDataParcel::record = RecordType::Of<LexaroExpressDataParcel>("LexaroExpressDataParcel", &DataParcel::record, {
    {101, "ExpressKey", &LexaroExpressDataParcel::ExpressKey},
});

const RecordType TurnRewardsModel::record = RecordType::Of<TurnRewardsModel>("TurnRewardsModel", nullptr, {
    {1, "TurnRewards", &TurnRewardsModel::TurnRewards},
    {2, "RewardsProcessed", &TurnRewardsModel::RewardsProcessed},
});

const RecordType LexaroPlayerStateDataParcel::record = RecordType::Of<LexaroPlayerStateDataParcel>("LexaroPlayerStateDataParcel", &BasePlayerStateDataParcel::record, {
    {201, "Rack", &LexaroPlayerStateDataParcel::Rack},
    {202, "RackTilesOffset", &LexaroPlayerStateDataParcel::RackTilesOffset},
    {203, "TurnRewardsModel", &LexaroPlayerStateDataParcel::TurnRewardsModel},
    {204, "ReengagementAttempted", &LexaroPlayerStateDataParcel::ReengagementAttempted},
    {205, "SpecialBlankTiles", &LexaroPlayerStateDataParcel::SpecialBlankTiles},
    {206, "Status", &LexaroPlayerStateDataParcel::Status},
});

const RecordType PlayAFriendRewardsDataParcel::record = RecordType::Of<PlayAFriendRewardsDataParcel>("PlayAFriendRewardsDataParcel", &DataParcel::record, {
    {101, "TurnRewards", &PlayAFriendRewardsDataParcel::TurnRewards},
    {102, "GameCreationRewards", &PlayAFriendRewardsDataParcel::GameCreationRewards},
});

const RecordType TurnChallengeDataParcel::record = RecordType::Of<TurnChallengeDataParcel>("TurnChallengeDataParcel", &DataParcel::record, {
    {101, "TurnChallengeType", &TurnChallengeDataParcel::TurnChallengeType},
    {102, "TurnChallengeGameOverWaitingTimeSeconds", &TurnChallengeDataParcel::TurnChallengeGameOverWaitingTimeSeconds},
});

}
