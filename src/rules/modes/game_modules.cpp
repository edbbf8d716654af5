/*
 * Fills a factory that ties the name of each rules module to its class. AllGameModules makes the
 * factory, adds one entry per class and hands it back, without touching the data of a game. A game
 * lists the strings of the modules it wants in its configuration, and the Init of a chosen module
 * then looks up the data parcels it works on.
 */
#include "rules/modes/game_modules.h"

#include "rules/modes/adventures.h"
#include "rules/modes/blitz_timer.h"
#include "rules/modes/classic_game_module.h"
#include "rules/modes/daily_puzzle.h"
#include "rules/modes/duel.h"
#include "rules/modes/education_game_module.h"
#include "rules/modes/game_limits.h"
#include "rules/modes/gauntlet.h"
#include "rules/modes/golden_tiles.h"
#include "rules/modes/lexaro_boost_modules.h"
#include "rules/modes/overtime.h"
#include "rules/modes/premium_squares.h"
#include "rules/modes/score_rewards.h"
#include "rules/modes/showdown.h"
#include "rules/modes/tumbler.h"
#include "rules/modes/turn_challenge.h"
#include "rules/modes/turn_rewards.h"
#include "rules/modes/winning_conditions.h"
#include "rules/modes/word_find.h"

namespace Lexaro {

Ref<GameModulesFactory> AllGameModules() {
    // Each call makes a factory of its own, so an entry added to one result doesn't appear in
    // another.
    auto modules = Make<GameModulesFactory>();
    // The string is the key that a configuration uses. The compiler doesn't compare it with the
    // class name, so renaming a class leaves the key as it is, while changing the key breaks the
    // games that list the old one.
    modules->RegisterModule<ClassicLexaroGameModule>("ClassicLexaroGameModule");
    modules->RegisterModule<DailyPointsModule>("DailyPointsModule");
    modules->RegisterModule<DuelGameModule>("DuelGameModule");
    modules->RegisterModule<EducationGameModule>("EducationGameModule");
    // The two boost modules need different parcels, BoostsDataParcel here and
    // LexaroBoostsV2DataParcel for the next one, so the name in a game must fit the data it
    // carries.
    modules->RegisterModule<LexaroBoostModule>("LexaroBoostModule");
    modules->RegisterModule<LexaroBoostsV2Module>("LexaroBoostsV2Module");
    modules->RegisterModule<ExpressGameModule>("ExpressGameModule");
    modules->RegisterModule<TurnRewardsModule>("TurnRewardsModule");
    modules->RegisterModule<TurnXpRewardsModule>("TurnXpRewardsModule");
    modules->RegisterModule<TurnBoardXpRewardsModule>("TurnBoardXpRewardsModule");
    modules->RegisterModule<MetagameGameModule>("MetagameGameModule");
    modules->RegisterModule<SitNGoModule>("SitNGoModule");
    modules->RegisterModule<TournamentModule>("TournamentModule");
    modules->RegisterModule<ThresholdRewardsModule>("ThresholdRewardsModule");
    modules->RegisterModule<TimeLimitGameModule>("TimeLimitGameModule");
    modules->RegisterModule<TurnLimitGameModule>("TurnLimitGameModule");
    modules->RegisterModule<GauntletModule>("GauntletModule");
    modules->RegisterModule<TargetScoreModule>("TargetScoreModule");
    // A mode can need more than one name: the showdown test lists this module and
    // ShowdownBoostModule together.
    modules->RegisterModule<ShowdownModule>("ShowdownModule");
    modules->RegisterModule<ShowdownBoostModule>("ShowdownBoostModule");
    modules->RegisterModule<AdventuresGameModule>("AdventuresGameModule");
    modules->RegisterModule<PremiumSquareGeneratorGameModule>("PremiumSquareGeneratorGameModule");
    modules->RegisterModule<GoldenTileGameModule>("GoldenTileGameModule");
    modules->RegisterModule<RandomPremiumSquareGameModule>("RandomPremiumSquareGameModule");
    modules->RegisterModule<WinningConditionsModule>("WinningConditionsModule");
    modules->RegisterModule<FinishLineModule>("FinishLineModule");
    modules->RegisterModule<BlitzTimerModule>("BlitzTimerModule");
    modules->RegisterModule<OverTimeGameModule>("OverTimeGameModule");
    modules->RegisterModule<TurnChallengeGameModule>("TurnChallengeGameModule");
    modules->RegisterModule<VadiRiveGameModule>("VadiRiveGameModule");
    modules->RegisterModule<VadiRiveBoostModule>("VadiRiveBoostModule");
    modules->RegisterModule<RaradidGameModule>("RaradidGameModule");
    modules->RegisterModule<RaradidBoostModule>("RaradidBoostModule");
    modules->RegisterModule<DailyPuzzleGameModule>("DailyPuzzleGameModule");
    modules->RegisterModule<DailyPuzzleBoostModule>("DailyPuzzleBoostModule");
    return modules;
}

}
