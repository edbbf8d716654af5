/*
 * Sorts parcels into types, first by base class and then by the name of their record, and makes a
 * game's header from its rules.
 */
#include "spare/parcel_kinds.h"

namespace Lexaro {

DataParcelType ParcelTypeOf(const DataParcel& parcel) {
    using enum DataParcelType;
    // The table is built once. Several names can share a type, as the two boosts records do, so a
    // type can't be turned back into one class.
    static const std::map<std::string_view, DataParcelType> kinds = {{"TimeLimitDataParcel", TIME_LIMITS},
        {"TurnLimitDataParcel", TURN_LIMITS}, {"TournamentDataParcel", TOURNAMENT},
        {"SitNGoDataParcel", SIT_N_GO}, {"BoostsDataParcel", BOOSTS}, {"LexaroBoostsV2DataParcel", BOOSTS},
        {"MetagameDataParcel", META_GAME}, {"WordPowerMeterDataParcel", WORD_POWER_METER},
        {"GameHeaderDataParcel", GAME_HEADER}, {"ThresholdRewardsDataParcel", THRESHOLD_REWARDS},
        {"GauntletDataParcel", GAUNTLET}, {"TargetScoreDataParcel", TARGET_SCORE},
        {"AdventureDataParcel", ADVENTURE}, {"DisabledSquaresDataParcel", DISABLED_SQUARES},
        {"PremiumSquareGeneratorDataParcel", PREMIUM_SQUARE_GENERATOR}, {"GoldenTileDataParcel", GOLDEN_TILE},
        {"ShowdownBoostsDataParcel", SHOWDOWN_BOOSTS},
        {"RandomPremiumSquareDataParcel", RANDOM_PREMIUM_SQUARE}, {"FinishLineDataParcel", FINISH_LINE},
        {"WinningConditionsDataParcel", WINNING_CONDITIONS}, {"BlitzTimerDataParcel", BLITZ},
        {"OverTimeDataParcel", OVERTIME}, {"TurnChallengeDataParcel", TURN_CHALLENGE}, {"EloDataParcel", ELO},
        {"QuickWordV2DataParcel", BOOSTER}, {"QuickWordV3DataParcel", BOOSTER},
        {"SwapTilesV2DataParcel", BOOSTER}, {"WordSpyDataParcel", BOOSTER}};
    // The two base classes are tested before the table, so classes derived from them need no entry
    // of their own. Other parcels are found by their exact record name, and a new one yields
    // UNKNOWN until it is listed here.
    if (dynamic_cast<const GameRulesDataParcel*>(&parcel)) return GAME_RULES;
    if (dynamic_cast<const BasePlayerStateDataParcel*>(&parcel)) return PLAYER_STATE;
    const auto kind = kinds.find(parcel.recordType().Name());
    return kind == kinds.end() ? UNKNOWN : kind->second;
}

// Returns a new record and leaves the rules unchanged. Fields that only the header has must be set
// by the caller.
Ref<GameHeaderDataParcel> CreateFromGameRules(const GameRulesDataParcel& rules) {
    auto header = Make<GameHeaderDataParcel>();
    CopyFields(rules, *header);
    return header;
}

Text ToString(const GameHeaderDataParcel& header) {
    return Concat(EnumName(header.Locale), " - ", EnumName(header.StartContext));
}

}
