// Applies the rules to the record of the match on the board. The record is shared, so everybody who holds it
// sees each change.
#pragma once
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/tile_placement.h"

namespace Lexaro {

struct GameOverAction;
struct PlayTilesAction;

class BoardRules {
public:
    BoardRules(Ref<GameDetailDto> game, Ref<DictionaryManager> dictionary, Ref<IRandom> random = nullptr);

    const Ref<GameDetailDto> Game;
    const Ref<ClassicLexaroDataParcel> Classic;
    const Ref<DictionaryManager> Dictionary;

    TilePlacement Preview(const Ref<PlayTilesAction>& play);  // leaves the record as it is
    // Returns false if the rules refuse the action. They may have changed part of the record by then.
    bool Apply(const Ref<ActionBase>& action);
    Ref<GameOverAction> Forfeit(int userId);
    // The request for the server with all actions since the last call.
    Ref<ProcessEventsRequest> CreateRequest() { return _manager.GetProcessRequest(); }
    bool HasUnsentActions() const { return _manager.HasPending(); }

    std::vector<Text> RackOf(int userId) const;

private:
    HxGameProgressManager _manager;
};

}
