#include "platform/foundation/api/records/inventory.h"

#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/enums/inventory.h"
#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

const RecordType CommodityCredit::record = RecordType::Of<CommodityCredit>("CommodityCredit", nullptr, {
    {1, "ItemType", &CommodityCredit::ItemType},
    {3, "Quantity", &CommodityCredit::Quantity},
    {4, "CommodityId", &CommodityCredit::CommodityId},
    {5, "MappedValue", &CommodityCredit::MappedValue},
    {6, "MappedType", &CommodityCredit::MappedType},
    {7, "CommodityKey", &CommodityCredit::CommodityKey},
    {8, "CategoryKey", &CommodityCredit::CategoryKey},
    {9, "CommodityCategoryId", &CommodityCredit::CommodityCategoryId},
    {10, "CommodityCategoryName", &CommodityCredit::CommodityCategoryName},
    {11, "Name", &CommodityCredit::Name},
    {12, "PluralName", &CommodityCredit::PluralName},
    {14, "IsConsumable", &CommodityCredit::IsConsumable},
});

const RecordType LedgerEntryTypeDto::record = RecordType::Of<LedgerEntryTypeDto>("LedgerEntryTypeDto", nullptr, {
    {1, "InternalValue", &LedgerEntryTypeDto::InternalValue},
    {2, "QuellonTransactionType", &LedgerEntryTypeDto::QuellonTransactionType},
    {3, "LegacyValue", &LedgerEntryTypeDto::LegacyValue},
    {4, "QuellonTransactionSubType", &LedgerEntryTypeDto::QuellonTransactionSubType},
});

const RecordType ReferenceType::record = RecordType::Of<ReferenceType>("ReferenceType", nullptr, {
    {1, "InternalValue", &ReferenceType::InternalValue},
    {2, "QuellonReferenceType", &ReferenceType::QuellonReferenceType},
    {3, "LegacyValue", &ReferenceType::LegacyValue},
});

const RecordType CommodityCreditRequest::record = RecordType::Of<CommodityCreditRequest>("CommodityCreditRequest", nullptr, {
    {1, "UserId", &CommodityCreditRequest::UserId},
    {2, "CommodityKey", &CommodityCreditRequest::CommodityKey},
    {3, "Quantity", &CommodityCreditRequest::Quantity},
    {4, "LedgerEntryType", &CommodityCreditRequest::LedgerEntryType},
    {5, "Memo", &CommodityCreditRequest::Memo},
    {6, "ReferenceType", &CommodityCreditRequest::ReferenceType},
    {7, "ReferenceId", &CommodityCreditRequest::ReferenceId},
    {8, "ReferenceAction", &CommodityCreditRequest::ReferenceAction},
    {9, "ItemType", &CommodityCreditRequest::ItemType},
    {11, "TransactionId", &CommodityCreditRequest::TransactionId},
    {12, "Tags", &CommodityCreditRequest::Tags},
});

const RecordType GameTransactionAnalyticsData::record = RecordType::Of<GameTransactionAnalyticsData>("GameTransactionAnalyticsData", nullptr, {
    {1, "ReferenceSubType", &GameTransactionAnalyticsData::ReferenceSubType},
    {2, "ReferenceSubType2", &GameTransactionAnalyticsData::ReferenceSubType2},
    {3, "ReferenceSubType3", &GameTransactionAnalyticsData::ReferenceSubType3},
    {4, "ReferencePlayId", &GameTransactionAnalyticsData::ReferencePlayId},
    {5, "ReferenceGlobalId", &GameTransactionAnalyticsData::ReferenceGlobalId},
    {6, "ItemInstanceId", &GameTransactionAnalyticsData::ItemInstanceId},
    {7, "PromoId", &GameTransactionAnalyticsData::PromoId},
});

const RecordType LineItemAdjustmentDto::record = RecordType::Of<LineItemAdjustmentDto>("LineItemAdjustmentDto", nullptr, {
    {1, "CommodityKey", &LineItemAdjustmentDto::CommodityKey},
    {2, "Quantity", Scrambled<&LineItemAdjustmentDto::Quantity>()},
    {3, "Tags", &LineItemAdjustmentDto::Tags},
    {4, "Metadata", &LineItemAdjustmentDto::Metadata},
});

const RecordType GrantedLineItemAdjustmentDto::record = RecordType::Of<GrantedLineItemAdjustmentDto>("GrantedLineItemAdjustmentDto", &LineItemAdjustmentDto::record, {
    {101, "CommodityInstanceIds", &GrantedLineItemAdjustmentDto::CommodityInstanceIds},
});

const RecordType RewardModel::record = RecordType::Of<RewardModel>("RewardModel", nullptr, {
    {1, "CommodityKey", &RewardModel::CommodityKey},
    {2, "CategoryKey", &RewardModel::CategoryKey},
    {3, "Quantity", &RewardModel::Quantity},
    {5, "ItemType", &RewardModel::ItemType},
    {6, "Metadata", &RewardModel::Metadata},
});

const RecordType GrantedRewardDto::record = RecordType::Of<GrantedRewardDto>("GrantedRewardDto", &RewardModel::record, {
    {101, "CommodityInstanceIds", &GrantedRewardDto::CommodityInstanceIds},
});

const RecordType PartialAdjustmentDto::record = RecordType::Of<PartialAdjustmentDto>("PartialAdjustmentDto", nullptr, {
    {1, "CommodityKey", &PartialAdjustmentDto::CommodityKey},
    {2, "OriginalQuantity", Scrambled<&PartialAdjustmentDto::OriginalQuantity>()},
    {3, "ActualQuantity", Scrambled<&PartialAdjustmentDto::ActualQuantity>()},
});

const RecordType InventoryAdjustmentDto::record = RecordType::Of<InventoryAdjustmentDto>("InventoryAdjustmentDto", nullptr, {
    {1, "Adjustments", &InventoryAdjustmentDto::Adjustments},
    {2, "CommodityInstanceIds", &InventoryAdjustmentDto::CommodityInstanceIds},
    {3, "PartialAdjustments", &InventoryAdjustmentDto::PartialAdjustments},
});

const RecordType InventoryExtraData::record = RecordType::Of<InventoryExtraData>("InventoryExtraData", nullptr, {
    {1, "Data", &InventoryExtraData::Data},
});

const RecordType UserInventoryLineItemDto::record = RecordType::Of<UserInventoryLineItemDto>("UserInventoryLineItemDto", nullptr, {
    {1, "Count", Scrambled<&UserInventoryLineItemDto::Count>()},
    {2, "Modified", &UserInventoryLineItemDto::Modified},
    {3, "RechargeDate", &UserInventoryLineItemDto::RechargeDate},
    {4, "Created", &UserInventoryLineItemDto::Created},
});

const RecordType InventoryResponse::record = RecordType::Of<InventoryResponse>("InventoryResponse", nullptr, {
    {1, "OwnedItems", &InventoryResponse::OwnedItems},
    {2, "Version", &InventoryResponse::Version},
});

const RecordType InventoryTransactionResponse::record = RecordType::Of<InventoryTransactionResponse>("InventoryTransactionResponse", nullptr, {
    {1, "Inventory", &InventoryTransactionResponse::Inventory},
    {2, "Adjustments", &InventoryTransactionResponse::Adjustments},
    {3, "ExtraData", &InventoryTransactionResponse::ExtraData},
});

const RecordType LedgerEntryType::record = RecordType::Of<LedgerEntryType>("LedgerEntryType", nullptr, {
    {1, "InternalValue", &LedgerEntryType::InternalValue},
    {2, "QuellonTransactionType", &LedgerEntryType::QuellonTransactionType},
    {3, "LegacyValue", &LedgerEntryType::LegacyValue},
    {4, "QuellonTransactionSubType", &LedgerEntryType::QuellonTransactionSubType},
});

}
