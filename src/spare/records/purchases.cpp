#include "spare/records/purchases.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/store.h"
#include "spare/records/commodities.h"

namespace Kindrel {

const RecordType TimeLimitedSaleModel::record = RecordType::Of<TimeLimitedSaleModel>("TimeLimitedSaleModel", nullptr, {
    {1, "StartTime", &TimeLimitedSaleModel::StartTime},
    {2, "DurationSeconds", &TimeLimitedSaleModel::DurationSeconds},
    {3, "SaleMessage", &TimeLimitedSaleModel::SaleMessage},
});

const RecordType RedemptionTokenRequest::record = RecordType::Of<RedemptionTokenRequest>("RedemptionTokenRequest", nullptr, {
    {1, "RedemptionTokenCommodityKey", &RedemptionTokenRequest::RedemptionTokenCommodityKey},
});

const RecordType BasePurchaseCreateRequest::record = RecordType::Of<BasePurchaseCreateRequest>("BasePurchaseCreateRequest", nullptr, {
    {1, "IsDebug", &BasePurchaseCreateRequest::IsDebug},
    {2, "UserId", &BasePurchaseCreateRequest::UserId},
    {3, "Store", &BasePurchaseCreateRequest::Store},
    {4, "StoreUserId", &BasePurchaseCreateRequest::StoreUserId},
    {5, "StoreReceiptData", &BasePurchaseCreateRequest::StoreReceiptData},
    {6, "StoreReceiptSignature", &BasePurchaseCreateRequest::StoreReceiptSignature},
    {7, "AutoRedeem", &BasePurchaseCreateRequest::AutoRedeem},
});

const RecordType IAPGetResponse::record = RecordType::Of<IAPGetResponse>("IAPGetResponse", nullptr, {
    {1, "Prices", &IAPGetResponse::Prices},
});

const RecordType ProductIdsResponseDto::record = RecordType::Of<ProductIdsResponseDto>("ProductIdsResponseDto", nullptr, {
    {1, "ProductIds", &ProductIdsResponseDto::ProductIds},
    {2, "Version", &ProductIdsResponseDto::Version},
});

const RecordType ProductInfo::record = RecordType::Of<ProductInfo>("ProductInfo", nullptr, {
    {1, "Id", &ProductInfo::Id},
    {2, "Sku", &ProductInfo::Sku},
    {3, "Title", &ProductInfo::Title},
    {4, "SubTitle", &ProductInfo::SubTitle},
    {5, "Price", &ProductInfo::Price},
    {6, "Quantity", &ProductInfo::Quantity},
    {7, "BannerType", &ProductInfo::BannerType},
    {8, "BannerText", &ProductInfo::BannerText},
    {9, "IsOnSale", &ProductInfo::IsOnSale},
});

const RecordType RestoreRequest::record = RecordType::Of<RestoreRequest>("RestoreRequest", nullptr, {
    {1, "StoreReceiptData", &RestoreRequest::StoreReceiptData},
    {2, "StoreReceiptSignature", &RestoreRequest::StoreReceiptSignature},
});

const RecordType RestoreResponse::record = RecordType::Of<RestoreResponse>("RestoreResponse", nullptr, {
    {1, "TransactionResponses", &RestoreResponse::TransactionResponses},
    {2, "RestoredStoreListings", &RestoreResponse::RestoredStoreListings},
});

const RecordType StorefrontVariablesRequest::record = RecordType::Of<StorefrontVariablesRequest>("StorefrontVariablesRequest", nullptr, {
    {1, "StorefrontVariableValues", &StorefrontVariablesRequest::StorefrontVariableValues},
});

const RecordType UserSaleAssignment::record = RecordType::Of<UserSaleAssignment>("UserSaleAssignment", nullptr, {
    {1, "VariantId", &UserSaleAssignment::VariantId},
    {2, "StartTime", &UserSaleAssignment::StartTime},
    {3, "DurationSeconds", &UserSaleAssignment::DurationSeconds},
    {4, "SaleMessage", &UserSaleAssignment::SaleMessage},
});

const RecordType V3PurchaseCreateResponse::record = RecordType::Of<V3PurchaseCreateResponse>("V3PurchaseCreateResponse", nullptr, {
    {1, "Gifts", &V3PurchaseCreateResponse::Gifts},
    {2, "Inventory", &V3PurchaseCreateResponse::Inventory},
    {4, "Purchases", &V3PurchaseCreateResponse::Purchases},
    {5, "PurchasedItems", &V3PurchaseCreateResponse::PurchasedItems},
});

}
