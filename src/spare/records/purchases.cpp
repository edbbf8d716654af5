/*
 * Connects the structs of purchases.h to their field numbers, covering sales, product lists, new
 * purchases and the restoring of old ones. The Refs to commodity, inventory and listing records
 * get their full types from the headers included here.
 */
#include "spare/records/purchases.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/store.h"
#include "spare/records/commodities.h"

namespace Kindrel {

RECORD(TimeLimitedSaleModel, StartTime = 1, DurationSeconds = 2, SaleMessage = 3);
RECORD(RedemptionTokenRequest, RedemptionTokenCommodityKey = 1);
RECORD(BasePurchaseCreateRequest, IsDebug = 1, UserId = 2, Store = 3, StoreUserId = 4, StoreReceiptData = 5,
    StoreReceiptSignature = 6, AutoRedeem = 7);
RECORD(IAPGetResponse, Prices = 1);
RECORD(ProductIdsResponseDto, ProductIds = 1, Version = 2);
RECORD(ProductInfo, Id = 1, Sku = 2, Title = 3, SubTitle = 4, Price = 5, Quantity = 6, BannerType = 7,
    BannerText = 8, IsOnSale = 9);
RECORD(RestoreRequest, StoreReceiptData = 1, StoreReceiptSignature = 2);
RECORD(RestoreResponse, TransactionResponses = 1, RestoredStoreListings = 2);
RECORD(StorefrontVariablesRequest, StorefrontVariableValues = 1);
// The three sale fields sit one number higher than in TimeLimitedSaleModel, because VariantId
// takes 1.
RECORD(UserSaleAssignment, VariantId = 1, StartTime = 2, DurationSeconds = 3, SaleMessage = 4);
// Goes from 2 to 4; the number 3 is left out.
RECORD(V3PurchaseCreateResponse, Gifts = 1, Inventory = 2, Purchases = 4, PurchasedItems = 5);

}
