// Enumerations for purchases in the store.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Harbix {

// Failures are spread over the values 3 to 7, and CANCELED is separate from them. Code that
// handles failed purchases has to cover more than FAILED_ERROR.
enum class PurchaseState : int32_t {
    UNDEFINED = 0,
    CHARGED = 1,
    CANCELED = 2,
    FAILED_ERROR = 3,
    FAILED_CANNOT_AFFORD = 4,
    PURCHASE_FAILED_PLATFORM_UNAVAILABLE = 5,
    PURCHASE_FAILED_PRODUCT_UNAVAILABLE = 6,
    PURCHASE_FAILED_DECLINED = 7,
};
ENUM_NAMES(PurchaseState, UNDEFINED, CHARGED, CANCELED, FAILED_ERROR, FAILED_CANNOT_AFFORD,
    PURCHASE_FAILED_PLATFORM_UNAVAILABLE, PURCHASE_FAILED_PRODUCT_UNAVAILABLE, PURCHASE_FAILED_DECLINED)

enum class RedemptionState : int32_t { UNDEFINED = 0, PENDING = 1, REDEEMED = 2, ACKNOWLEDGED = 3 };
ENUM_NAMES(RedemptionState, UNDEFINED, PENDING, REDEEMED, ACKNOWLEDGED)

enum class TransactionState : int32_t {
    UNDEFINED = 0,
    INITIALIZED = 1,
    // There are two pending states, 2 and 3, so a check for one of them misses the other.
    PENDING_RECOVERY = 2,
    PENDING_REDEMPTION = 3,
    UNRECOVERABLE = 4,
    RESOLVED = 5,
};
ENUM_NAMES(
    TransactionState, UNDEFINED, INITIALIZED, PENDING_RECOVERY, PENDING_REDEMPTION, UNRECOVERABLE, RESOLVED)

}

namespace Lexaro {

// What a listing of the store sells.
enum class ProductType : int32_t {
    // Zero is a real type, so a zeroed value reads as an ordinary commodity.
    COMMODITY_DEFAULT = 0,
    COMMODITY_CHEST = 1,
    BUNDLE = 2,
    SPECIAL_OFFER = 3,
    ADS = 4,
    // The value 5 is unused here, so these numbers can't serve as gapless indices.
    CARD_PACK = 6,
};
ENUM_NAMES(ProductType, COMMODITY_DEFAULT, COMMODITY_CHEST, BUNDLE, SPECIAL_OFFER, ADS, CARD_PACK)

}
