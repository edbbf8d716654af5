#include "platform/foundation/api/records/store.h"

#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prerequisites.h"

namespace Kindrel {

const RecordType PurchaseCountDto::record = RecordType::Of<PurchaseCountDto>("PurchaseCountDto", nullptr, {
    {1, "Count", &PurchaseCountDto::Count},
    {2, "ResetTime", &PurchaseCountDto::ResetTime},
});

const RecordType PurchaseCountsDto::record = RecordType::Of<PurchaseCountsDto>("PurchaseCountsDto", nullptr, {
    {1, "UserStoreListingPurchaseCounts", &PurchaseCountsDto::UserStoreListingPurchaseCounts},
    {2, "AllTimeExternalPurchaseCounts", &PurchaseCountsDto::AllTimeExternalPurchaseCounts},
    {3, "LimitedPurchaseCountsWithResetTime", &PurchaseCountsDto::LimitedPurchaseCountsWithResetTime},
});

const RecordType PurchaseRequest::record = RecordType::Of<PurchaseRequest>("PurchaseRequest", nullptr, {
    {1, "StoreListingName", &PurchaseRequest::StoreListingName},
    {2, "StoreReceiptData", &PurchaseRequest::StoreReceiptData},
    {3, "StoreReceiptSignature", &PurchaseRequest::StoreReceiptSignature},
    {4, "IsDebug", &PurchaseRequest::IsDebug},
    {5, "TransactionId", &PurchaseRequest::TransactionId},
    {6, "AnalyticsData", &PurchaseRequest::AnalyticsData},
    {7, "ExtraParameters", &PurchaseRequest::ExtraParameters},
});

const RecordType StoreListingSkuTriggerDto::record = RecordType::Of<StoreListingSkuTriggerDto>("StoreListingSkuTriggerDto", nullptr, {
    {1, "Prerequisites", &StoreListingSkuTriggerDto::Prerequisites},
    {2, "HasExpiration", &StoreListingSkuTriggerDto::HasExpiration},
});

const RecordType StoreListingSkuDto::record = RecordType::Of<StoreListingSkuDto>("StoreListingSkuDto", nullptr, {
    {1, "Name", &StoreListingSkuDto::Name},
    {2, "IapSku", &StoreListingSkuDto::IapSku},
    {3, "Debit", &StoreListingSkuDto::Debit},
    {4, "Credit", &StoreListingSkuDto::Credit},
    {5, "PurchaseLimitPerCustomer", &StoreListingSkuDto::PurchaseLimitPerCustomer},
    {6, "OriginalListing", &StoreListingSkuDto::OriginalListing},
    {7, "FallbackListing", &StoreListingSkuDto::FallbackListing},
    {8, "DisplayDetails", &StoreListingSkuDto::DisplayDetails},
    {9, "SecondaryListing", &StoreListingSkuDto::SecondaryListing},
    {10, "ExtraCredit", &StoreListingSkuDto::ExtraCredit},
    {11, "Signature", &StoreListingSkuDto::Signature},
    {12, "PurchaseLimitReset", &StoreListingSkuDto::PurchaseLimitReset},
    {13, "IsOriginalReplacement", &StoreListingSkuDto::IsOriginalReplacement},
    {14, "PurchaseLimitResetFixed", &StoreListingSkuDto::PurchaseLimitResetFixed},
    {15, "Trigger", &StoreListingSkuDto::Trigger},
});

const RecordType PurchaseResponse::record = RecordType::Of<PurchaseResponse>("PurchaseResponse", nullptr, {
    {1, "TransactionResponse", &PurchaseResponse::TransactionResponse},
    {2, "PurchasedStoreListing", &PurchaseResponse::PurchasedStoreListing},
});

const RecordType StoreFrontStoreListingDto::record = RecordType::Of<StoreFrontStoreListingDto>("StoreFrontStoreListingDto", nullptr, {
    {1, "Name", &StoreFrontStoreListingDto::Name},
    {2, "StoreListing", &StoreFrontStoreListingDto::StoreListing},
});

const RecordType StoreFrontDto::record = RecordType::Of<StoreFrontDto>("StoreFrontDto", nullptr, {
    {1, "Name", &StoreFrontDto::Name},
    {2, "Listings", &StoreFrontDto::Listings},
    {3, "DisplayDetails", &StoreFrontDto::DisplayDetails},
});

const RecordType StoreFrontMappingDto::record = RecordType::Of<StoreFrontMappingDto>("StoreFrontMappingDto", nullptr, {
    {1, "StoreFront", &StoreFrontMappingDto::StoreFront},
    {2, "StartDate", &StoreFrontMappingDto::StartDate},
    {3, "EndDate", &StoreFrontMappingDto::EndDate},
});

const RecordType StoreDto::record = RecordType::Of<StoreDto>("StoreDto", nullptr, {
    {1, "StoreFronts", &StoreDto::StoreFronts},
    {2, "Version", &StoreDto::Version},
});

const RecordType StoreListingStateDto::record = RecordType::Of<StoreListingStateDto>("StoreListingStateDto", nullptr, {
    {1, "Expiration", &StoreListingStateDto::Expiration},
    {2, "AllTimeExternalPurchaseCount", &StoreListingStateDto::AllTimeExternalPurchaseCount},
    {3, "LimitedPurchaseCount", &StoreListingStateDto::LimitedPurchaseCount},
});

const RecordType StoreResponseDto::record = RecordType::Of<StoreResponseDto>("StoreResponseDto", nullptr, {
    {1, "Store", &StoreResponseDto::Store},
    {2, "PurchaseCounts", &StoreResponseDto::PurchaseCounts},
    {3, "ListingState", &StoreResponseDto::ListingState},
});

}
