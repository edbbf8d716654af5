// The end of the match that the turn service holds: what there is to tell of it, and the ways on from there.
#pragma once
#include "framework/mvvm/base_service.h"
#include "match/summary/api/match_summary_enums.h"

namespace Lexaro {

struct GameDetailDto;
class MatchSummaryModel;

class IMatchSummaryService : public virtual IBaseService {
public:
    virtual bool ShowMatchSummary() const = 0;  // not of a game that the player gave up at once
    virtual MatchSummaryWinStates GetMatchSummaryWinStates() const = 0;
    virtual Ref<MatchSummaryModel> GetMatchSummary() = 0;  // a new one: what follows is about that

    // The callback hears of the new game before it is entered. Against a practice bot, the player first chooses how strong.
    virtual void Rematch(Function<void(const Ref<GameDetailDto>&)> onSuccess) = 0;
    virtual void EducationRematch(const Text& context) = 0;
    virtual void Cancel() = 0;  // to the lobby
    virtual void OnLeft() = 0;  // whichever way: a link or an invitation leads away, too
};

}
