// Records for the store, its sales and purchases. This game doesn't use them.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// These types appear below solely inside Refs, so their headers can stay out of this one. Code
// that reads their fields must include them itself.
struct CommodityInfoDto;
struct InventoryInfo;
struct InventoryTransactionResponse;
struct StoreListingSkuDto;

struct TimeLimitedSaleModel : Record {
    DateTime StartTime;
    // No end time is stored. It is StartTime plus this many seconds: with 5400, the sale ends an
    // hour and a half after it starts. The default of 0 gives a sale with no length.
    int DurationSeconds = 0;
    Text SaleMessage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RedemptionTokenRequest : Record {
    Text RedemptionTokenCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// UserId is a number and StoreUserId a text, so the two ids can't be swapped by mistake. The
// receipt and its signature are separate fields and have to be passed on as a pair.
struct BasePurchaseCreateRequest : Record {
    bool IsDebug = false;
    int UserId = 0;
    // Empty braces give the enumeration's value 0, so set the store explicitly.
    PlatformStore Store{};
    Text StoreUserId;
    Text StoreReceiptData;
    Text StoreReceiptSignature;
    bool AutoRedeem = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct IAPGetResponse : Record {
    std::vector<Ref<CommodityInfoDto>> Prices;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProductIdsResponseDto : Record {
    std::vector<Text> ProductIds;
    // A text, so comparing with < would go by characters: "10" sorts before "9".
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProductInfo : Record {
    int Id = 0;
    Text Sku;
    Text Title;
    Text SubTitle;
    // A Decimal instead of a double, since binary fractions can't hold amounts such as 0.10
    // exactly.
    Decimal Price;
    int Quantity = 0;
    // Optional, so a product without a banner type differs from one whose type is 0. BannerText
    // has no such distinction.
    std::optional<int> BannerType;
    Text BannerText;
    bool IsOnSale = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Takes the receipt pair of BasePurchaseCreateRequest but no user or store, so those have to be
// known from elsewhere.
struct RestoreRequest : Record {
    Text StoreReceiptData;
    Text StoreReceiptSignature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The two lists have different element types and no field linking them; don't assume that entries
// at the same index belong together.
struct RestoreResponse : Record {
    std::vector<Ref<InventoryTransactionResponse>> TransactionResponses;
    std::vector<Ref<StoreListingSkuDto>> RestoredStoreListings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StorefrontVariablesRequest : Record {
    OrderedMap<Text, Text> StorefrontVariableValues;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the sale fields of TimeLimitedSaleModel and a VariantId, but doesn't derive from it, so
// converting between them means copying field by field.
struct UserSaleAssignment : Record {
    int VariantId = 0;
    DateTime StartTime;
    int DurationSeconds = 0;
    Text SaleMessage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Gifts and Inventory hold inventory records, while Purchases and PurchasedItems share the
// commodity type. The compiler won't notice if the lists of one pair are exchanged.
struct V3PurchaseCreateResponse : Record {
    std::vector<Ref<InventoryInfo>> Gifts;
    std::vector<Ref<InventoryInfo>> Inventory;
    std::vector<Ref<CommodityInfoDto>> Purchases;
    std::vector<Ref<CommodityInfoDto>> PurchasedItems;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
