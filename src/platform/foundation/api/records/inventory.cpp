/*
 * Fills the static `record` tables that tell the record system the number and name of the members
 * of each inventory struct. The recordType() of a struct returns its table, so code that holds
 * only a Record can still find the fields. Structs with plain members use the RECORD macro, while
 * those with ScrambledInt members spell out their table, because these members go through a
 * Scrambled accessor. A new member in the header also needs an entry here, with a number that
 * neither the struct nor its base has.
 */
#include "platform/foundation/api/records/inventory.h"

#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/enums/inventory.h"
#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

// The numbers don't follow from the order of the members: 2 and 13 are left out. Insert a new
// member without renumbering the others.
RECORD(CommodityCredit, ItemType = 1, Quantity = 3, CommodityId = 4, MappedValue = 5, MappedType = 6, CommodityKey = 7,
    CategoryKey = 8, CommodityCategoryId = 9, CommodityCategoryName = 10, Name = 11, PluralName = 12, IsConsumable = 14);
RECORD(LedgerEntryTypeDto, InternalValue = 1, QuellonTransactionType = 2, LegacyValue = 3, QuellonTransactionSubType = 4);
RECORD(ReferenceType, InternalValue = 1, QuellonReferenceType = 2, LegacyValue = 3);
RECORD(CommodityCreditRequest, UserId = 1, CommodityKey = 2, Quantity = 3, LedgerEntryType = 4, Memo = 5, ReferenceType = 6,
    ReferenceId = 7, ReferenceAction = 8, ItemType = 9, TransactionId = 11, Tags = 12);
RECORD(GameTransactionAnalyticsData, ReferenceSubType = 1, ReferenceSubType2 = 2, ReferenceSubType3 = 3, ReferencePlayId = 4,
    ReferenceGlobalId = 5, ItemInstanceId = 6, PromoId = 7);

// Only Quantity is a ScrambledInt and needs the accessor; the other members are given by plain
// member pointers.
const RecordType LineItemAdjustmentDto::record = RecordType::Of<LineItemAdjustmentDto>("LineItemAdjustmentDto", {
    {1, "CommodityKey", &LineItemAdjustmentDto::CommodityKey},
    {2, "Quantity", Scrambled<&LineItemAdjustmentDto::Quantity>()},
    {3, "Tags", &LineItemAdjustmentDto::Tags},
    {4, "Metadata", &LineItemAdjustmentDto::Metadata},
});

// Numbers of a derived record start at 101, which keeps them apart from the 1 to 4 of
// LineItemAdjustmentDto.
RECORD(GrantedLineItemAdjustmentDto, CommodityInstanceIds = 101);
RECORD(RewardModel, CommodityKey = 1, CategoryKey = 2, Quantity = 3, ItemType = 5, Metadata = 6);
// Starts at 101 for the same reason: RewardModel has numbers up to 6.
RECORD(GrantedRewardDto, CommodityInstanceIds = 101);

const RecordType PartialAdjustmentDto::record = RecordType::Of<PartialAdjustmentDto>("PartialAdjustmentDto", {
    {1, "CommodityKey", &PartialAdjustmentDto::CommodityKey},
    {2, "OriginalQuantity", Scrambled<&PartialAdjustmentDto::OriginalQuantity>()},
    {3, "ActualQuantity", Scrambled<&PartialAdjustmentDto::ActualQuantity>()},
});

RECORD(InventoryAdjustmentDto, Adjustments = 1, CommodityInstanceIds = 2, PartialAdjustments = 3);
RECORD(InventoryExtraData, Data = 1);

const RecordType UserInventoryLineItemDto::record = RecordType::Of<UserInventoryLineItemDto>("UserInventoryLineItemDto", {
    {1, "Count", Scrambled<&UserInventoryLineItemDto::Count>()},
    {2, "Modified", &UserInventoryLineItemDto::Modified},
    {3, "RechargeDate", &UserInventoryLineItemDto::RechargeDate},
    {4, "Created", &UserInventoryLineItemDto::Created},
});

RECORD(InventoryResponse, OwnedItems = 1, Version = 2);
RECORD(InventoryTransactionResponse, Inventory = 1, Adjustments = 2, ExtraData = 3);
// Has the same numbers as LedgerEntryTypeDto, but its field 4 refers to a LedgerEntryType, so the
// two tables can't be shared.
RECORD(LedgerEntryType, InternalValue = 1, QuellonTransactionType = 2, LegacyValue = 3, QuellonTransactionSubType = 4);

}
