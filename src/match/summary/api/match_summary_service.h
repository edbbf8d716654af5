// The end of the match that the turn service holds: its summary, and the ways to go on from there.
#pragma once
#include "framework/mvvm/base_service.h"
#include "match/summary/api/match_summary_enums.h"

namespace Lexaro {

struct GameDetailDto;
class MatchSummaryModel;

class IMatchSummaryService : public virtual IBaseService {
public:
    virtual bool ShowMatchSummary() const = 0;  // false for a game that the player gave up at once
    virtual MatchSummaryWinStates GetMatchSummaryWinStates() const = 0;
    // Builds a new summary. The methods below refer to its match.
    virtual Ref<MatchSummaryModel> GetMatchSummary() = 0;

    // Calls `onSuccess` before the new game opens. After a game against a practice bot, a popup opens
    // instead, where the player chooses how strong the next one is.
    virtual void Rematch(Function<void(const Ref<GameDetailDto>&)> onSuccess) = 0;
    virtual void EducationRematch(const Text& context) = 0;
    virtual void Cancel() = 0;  // leaves for the lobby, or goes on with the tournament
    // The player has left the match in any way, for example through a link or an invitation.
    virtual void OnMatchLeft() = 0;
};

}
