/*
 * Registers the parts and services of the match summary, the next-game button and the match
 * history, and bundles them in SummaryFeature for the app's startup.
 */
#include "match/summary/register.h"

#include "engine/parts.h"
#include "match/summary/letter_vm.h"
#include "match/summary/match_history.h"
#include "match/summary/match_summary_animator.h"
#include "match/summary/match_summary_service.h"
#include "match/summary/match_summary_vm.h"
#include "match/summary/next_game_service.h"
#include "match/summary/summary_panels.h"
#include "metagame/api/records/settings.h"

namespace Lexaro {

static void RegisterSummary() {
    REGISTER_PARTS(EottNextGameButton);
    RegisterMatchHistory();
    REGISTER_PARTS(
        MatchSummaryVM, MatchSummaryAnimator, MatchSummaryPlayerVM, MatchSummaryGameStatsVM, LexaroLetterVM);
}

static void RegisterSummaryServices() {
    // Registered as a feature and not as a plain service, because it has a setting, a lock and a
    // minimum client version. Its name has to match the one that SummaryFeature initializes.
    RegisterFeatureService<IEottNextGameService, EottNextGameService>(FeatureName::EOTT_NEXT_GAME,
        {.IsOn = Settings::EottNextGameButtonFeatureEnabled,
            .Name = "eott-next-game-button",
            .MinClientVersion = "1.54.0",
            .Lock = FeatureLocks::EOTT_NEXT_GAME,
            .InStreamline = true});
    CommonServiceFactory::Register<IMatchSummaryService, MatchSummaryService>();
    RegisterMatchHistoryService();
}

// The two functions are only stored here and run when the startup code calls them. The next-game
// feature and the match history start in the late stage, and the match history route opens its
// popup.
const Feature SummaryFeature{
    .parts = RegisterSummary,
    .services = RegisterSummaryServices,
    .start = {{StartStage::LATE, Initialize<FeatureName::EOTT_NEXT_GAME>},
        {StartStage::LATE, Initialize<MatchHistoryService>}},
    .links = {{TopLevelRoute::MATCH_HISTORY, NavigationViews::POPUP_MATCH_HISTORY}},
};

}
