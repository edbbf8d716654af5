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
    REGISTER_PARTS(EottNextGameButton);
    RegisterMatchHistory();
    REGISTER_PARTS(MatchSummaryVM, MatchSummaryAnimator, MatchSummaryPlayerVM, MatchSummaryGameStatsVM, LexaroLetterVM);
}

}
