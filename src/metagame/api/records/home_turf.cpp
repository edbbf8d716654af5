/*
 * Gives the charm and home turf records their field numbers and joins a list of required keys into
 * one text.
 */
#include "metagame/api/records/home_turf.h"

#include "base/strings.h"
#include "metagame/api/enums/charms.h"

namespace Lexaro {

// SkipAbsent is a flag combined with the field number by a bitwise or, so the number must not use
// the flag's bits.
RECORD(CharmFilterDto, FilterType = 1, FilterValues = 2 | SkipAbsent);
RECORD(CharmDto, Id = 1, Name = 2, Description = 3, CharmEffect = 4, EffectAmount = 5, Filters = 6 | SkipAbsent);
RECORD(CharmsManifestResponse, Charms = 1, Version = 2);

Text HomeTurfCommodityMetadata::RequiredCommodityKeysString() const { return Join(RequiredCommodityKeys, ","); }

// The record's own numbers start at 101, as its fields come on top of those of
// LexaroCommodityMetadata.
RECORD(HomeTurfCommodityMetadata, Description = 101, CharmId = 102, BaseCharge = 103, Rows = 104, Cols = 105,
    MinPlayerLevel = 106, MinTurfLevel = 107, RequiredCommodityKeys = 108, ConsumeType = 109, RechargeType = 110,
    CategoryItemEquipCap = 111);
RECORD(HomeTurfConsumeRequest, ConsumeItems = 1);
RECORD(HomeTurfEquipRequest, EquipCommodityKeys = 1, UnequipCommodityKeys = 2);

}
