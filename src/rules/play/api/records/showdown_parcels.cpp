/*
 * Registers the field tables of the showdown state.
 */
#include "rules/play/api/records/showdown_parcels.h"

#include "modes/api/records/showdown.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

RECORD(ShowdownBoostsDataParcel, BoostCosts = 102, BoostCooldowns = 103);
RECORD(ShowdownDataParcelRound, RoundIndex = 1, Level = 2);
// Actions and Players aren't declared in ShowdownDataParcel itself but inherited. They are
// numbered here among its own fields, so their numbers must not be given to new ones.
RECORD(ShowdownDataParcel, TileBag = 201, Round = 202, SpecialTiles = 203, Actions = 204, Players = 205, EventId = 206,
    RoomId = 207, RiggedRack = 208);
RECORD(ShowdownPlayerStateDataParcel);

}
