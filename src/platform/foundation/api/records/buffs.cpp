/*
 * Defines the field tables of the buff records. The header only forward-declares LedgerEntryType,
 * so inventory.h is included here.
 */
#include "platform/foundation/api/records/buffs.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(BuffDto, Id = 1, CommodityKey = 2, Category = 3, Type = 4, Name = 5, Description = 6, Duration = 7, IconName = 8,
    MetaData = 9, PluralName = 10, Group = 11, Level = 12, Signature = 13);
RECORD(BuffsManifest, Buffs = 1, Version = 2);
// Numbers count per type: 5 is Name in BuffDto but LedgerEntryType here.
RECORD(UserBuffDto, Id = 1, CommodityKey = 2, Category = 3, Type = 4, LedgerEntryType = 5, Expiry = 6, PluralName = 7);

}
