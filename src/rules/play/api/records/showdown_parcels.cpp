#include "rules/play/api/records/showdown_parcels.h"

#include "modes/api/records/showdown.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

const RecordType ShowdownBoostsDataParcel::record = RecordType::Of<ShowdownBoostsDataParcel>("ShowdownBoostsDataParcel", &DataParcel::record, {
    {102, "BoostCosts", &ShowdownBoostsDataParcel::BoostCosts},
    {103, "BoostCooldowns", &ShowdownBoostsDataParcel::BoostCooldowns},
});

const RecordType ShowdownDataParcelRound::record = RecordType::Of<ShowdownDataParcelRound>("ShowdownDataParcelRound", nullptr, {
    {1, "RoundIndex", &ShowdownDataParcelRound::RoundIndex},
    {2, "Level", &ShowdownDataParcelRound::Level},
});

const RecordType ShowdownDataParcel::record = RecordType::Of<ShowdownDataParcel>("ShowdownDataParcel", &GameRulesDataParcel::record, {
    {201, "TileBag", &ShowdownDataParcel::TileBag},
    {202, "Round", &ShowdownDataParcel::Round},
    {203, "SpecialTiles", &ShowdownDataParcel::SpecialTiles},
    {204, "Actions", &ShowdownDataParcel::Actions},
    {205, "Players", &ShowdownDataParcel::Players},
    {206, "EventId", &ShowdownDataParcel::EventId},
    {207, "RoomId", &ShowdownDataParcel::RoomId},
    {208, "RiggedRack", &ShowdownDataParcel::RiggedRack},
});

const RecordType ShowdownPlayerStateDataParcel::record = RecordType::Of<ShowdownPlayerStateDataParcel>("ShowdownPlayerStateDataParcel", &BasePlayerStateDataParcel::record, {});

}
