// The record of the match on the board, and the rules that play in it. Others hold the same record and see every change.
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

    TilePlacement Preview(const Ref<PlayTilesAction>& play);  // nothing changes
    // false: refused; the record may have to be read anew
    bool Apply(const Ref<ActionBase>& action);
    Ref<GameOverAction> Forfeit(int userId);
    // what the server does not have yet
    Ref<ProcessEventsRequest> TakeRequest() { return _manager.GetProcessRequest(); }
    bool HasUnsent() const { return _manager.HasPending(); }

    std::vector<Text> RackOf(int userId) const;

private:
    HxGameProgressManager _manager;
};

}
