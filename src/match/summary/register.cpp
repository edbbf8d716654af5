#include "match/summary/register.h"

#include "engine/parts.h"
#include "match/summary/letter_vm.h"
#include "match/summary/match_history.h"
#include "match/summary/match_summary_animator.h"
#include "match/summary/match_summary_vm.h"
#include "match/summary/next_game_service.h"
#include "match/summary/summary_panels.h"

namespace Lexaro {

void RegisterSummary() {
    Parts::Register<EottNextGameButton>("EottNextGameButton");
    RegisterMatchHistory();
    Parts::Register<MatchSummaryVM>("MatchSummaryVM");
    Parts::Register<MatchSummaryAnimator>("MatchSummaryAnimator");
    Parts::Register<MatchSummaryPlayerVM>("MatchSummaryPlayerVM");
    Parts::Register<MatchSummaryGameStatsVM>("MatchSummaryGameStatsVM");
    Parts::Register<LexaroLetterVM>("LexaroLetterVM");
}

}
