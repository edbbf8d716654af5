#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "match/summary/api/match_summary_enums.h"

namespace Lexaro {

struct TournamentModel : ModelBase {
    Text Id;
};

class ITournamentService : public virtual IBaseService {
public:
    virtual Ref<TournamentModel> GetOrCreateTournament(const Text& /*id*/) { return nullptr; }

    // ---- After one of its matches ----

    virtual void IsWonWith(const Text& /*id*/, const Text& /*gameId*/, Answer<bool>) {}  // the whole tournament, by the player
    // False: it leads nowhere.
    virtual bool NavigateAfterFinishingMatch(const Text& /*id*/, MatchSummaryWinStates, const Text& /*nextGameId*/) { return false; }
};

}
