// The state of showdown games.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

struct ActionBase;
struct BasePlayerStateDataParcel;
struct RiggedRackConfig;
struct ShowdownLevelDto;
struct ShowdownSpecialTile;
struct TileBagState;
struct VariableIncrementalPrice;

// Costs and cooldowns are separate maps by boost type, so a boost may have an entry in one and
// none in the other. The cost is a list of prices, not a single one.
struct ShowdownBoostsDataParcel : DataParcel {
    OrderedMap<BoostType, std::vector<Ref<VariableIncrementalPrice>>> BoostCosts;
    OrderedMap<BoostType, int> BoostCooldowns;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownDataParcelRound : Record {
    // Counts from 0. MakeLedgerEntry adds 1, so the first round appears as 1 in the ledger.
    int RoundIndex = 0;
    Ref<ShowdownLevelDto> Level;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// MakeLedgerEntry uses EventId as the reference of a paid boost and puts RoomId into the memo. It
// reads Round without a test, so Round has to be set before a player pays for a boost.
struct ShowdownDataParcel : GameRulesDataParcel {
    Ref<TileBagState> TileBag;
    Ref<ShowdownDataParcelRound> Round;
    std::vector<Ref<ShowdownSpecialTile>> SpecialTiles;
    int EventId = 0;
    Text RoomId;
    Ref<RiggedRackConfig> RiggedRack;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownPlayerStateDataParcel : BasePlayerStateDataParcel {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
