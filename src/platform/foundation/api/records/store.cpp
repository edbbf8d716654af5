/*
 * Assigns the serialization numbers of the store's records, from a single listing up to the whole
 * answer in StoreResponseDto. Numbers are unique only within a record, so Name can be 1 in several
 * of them.
 */
#include "platform/foundation/api/records/store.h"

#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prerequisites.h"

namespace Kindrel {

RECORD(PurchaseCountDto, Count = 1, ResetTime = 2);
RECORD(PurchaseCountsDto, UserStoreListingPurchaseCounts = 1, AllTimeExternalPurchaseCounts = 2,
    LimitedPurchaseCountsWithResetTime = 3);
// The order of the numbers is free, but each must stay with its field, as both sides of a
// connection have to agree on them.
RECORD(PurchaseRequest, StoreListingName = 1, StoreReceiptData = 2, StoreReceiptSignature = 3, IsDebug = 4, TransactionId = 5,
    AnalyticsData = 6, ExtraParameters = 7);
RECORD(StoreListingSkuTriggerDto, Prerequisites = 1, HasExpiration = 2);
// New fields take the next free number, which is 16 here, wherever they are declared in the
// struct.
RECORD(StoreListingSkuDto, Name = 1, IapSku = 2, Debit = 3, Credit = 4, PurchaseLimitPerCustomer = 5, OriginalListing = 6,
    FallbackListing = 7, DisplayDetails = 8, SecondaryListing = 9, ExtraCredit = 10, Signature = 11, PurchaseLimitReset = 12,
    IsOriginalReplacement = 13, PurchaseLimitResetFixed = 14, Trigger = 15);
RECORD(PurchaseResponse, TransactionResponse = 1, PurchasedStoreListing = 2);
RECORD(StoreFrontStoreListingDto, Name = 1, StoreListing = 2);
RECORD(StoreFrontDto, Name = 1, Listings = 2, DisplayDetails = 3);
RECORD(StoreFrontMappingDto, StoreFront = 1, StartDate = 2, EndDate = 3);
RECORD(StoreDto, StoreFronts = 1, Version = 2);
RECORD(StoreListingStateDto, Expiration = 1, AllTimeExternalPurchaseCount = 2, LimitedPurchaseCount = 3);
// Store, PurchaseCounts and ListingState are separate fields, so each can be present without the
// others.
RECORD(StoreResponseDto, Store = 1, PurchaseCounts = 2, ListingState = 3);

}
