/*
 * Checks the rules of the duel, gauntlet and express modes, and adds each fault under the name of
 * its setting instead of stopping at the first.
 */
#include "server/modes/mode_settings.h"

#include "modes/api/records/tree_climb.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/ladder_parcels.h"

namespace Lexaro::Server {

static void FindDuelRuleFaults(ContentFaults& faults) {
    static constexpr int ShortestTurn = 1000;  // milliseconds
    const auto rules = Settings::DuelRules();
    // A turn of 1000 passes. A value of 30, meant as seconds, is reported.
    if (rules->TurnDuration < ShortestTurn) {
        faults.Add("duel-module-config.TurnDuration",
            "this time is in milliseconds, so a turn is over at once. 30 seconds are 30000");
    }
    if (rules->TurnCount < 2) {
        faults.Add("duel-module-config.TurnCount", "each of the two players needs a turn");
    }
}

static void FindGauntletRuleFaults(ContentFaults& faults) {
    const auto rules = Settings::GauntletRules();
    for (auto& entry : rules->ScorePercentilePerBoardDifficulty) {
        // Both ends are valid. Because the test asks for what is valid, a value that isn't a
        // number is reported too.
        if (entry->Percentile >= 0 && entry->Percentile <= 1) continue;
        faults.Add("gauntlet-module-config.ScorePercentilePerBoardDifficulty",
            Concat(
                "the Percentile of ", EnumName(entry->Difficulty), " must be between 0 and 1, such as 0.3"));
    }
}

void FindModeSettingFaults(ContentFaults& faults) {
    FindDuelRuleFaults(faults);
    FindGauntletRuleFaults(faults);
    const int expressTurns = Settings::ExpressRules()->TurnLimit;
    // 0 and 1 fail the first test, 13 fails the second, and 12 passes both.
    if (expressTurns < 2 || expressTurns % 2 != 0) {
        faults.Add(
            "express-module-config.TurnLimit", "both players together need an even number, such as 12");
    }
}

}
