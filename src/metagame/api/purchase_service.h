// What the store has for sale, and whether the player can pay for it.
#pragma once
#include "base/enum_names.h"
#include "framework/mvvm/base_service.h"
#include "metagame/api/local_inventory_event.h"

namespace Lexaro {

enum class PurchaseType : int32_t {
    IAC = 0,  // with the game's own currencies
    IAP = 1,  // with money
    IAA = 2,  // by watching an advert
};
ENUM_NAMES(PurchaseType, IAC, IAP, IAA)

// One listing of a storefront.
struct PurchaseItemModel : Object {
    ::Lexaro::PurchaseType PurchaseType{};
    Text StorefrontContext;
    Text Name;       // by which it is bought
    Text ListingId;  // by which the storefront knows it
    std::vector<PurchaseCommodityModel> Credits, Debits;

    bool IsVideoAd() const { return PurchaseType == ::Lexaro::PurchaseType::IAA; }
    Text FirstCreditCommodityKey() const { return Credits.empty() ? Text() : Credits[0].CommodityKey; }
    int FirstDebitQuantity() const { return Debits.empty() ? 0 : Debits[0].Quantity; }
};

class ILexaroPurchaseService : public virtual IBaseService {
public:
    using Products = std::vector<Ref<PurchaseItemModel>>;

    virtual void GetProducts(const Text& storefront, Answer<Products> callback) = 0;  // none when they can't be had
    virtual bool CanAfford(const PurchaseItemModel& item) = 0;
    virtual void DisplayUpsell(const Text& /*commodityKey*/, int /*missing*/, const Text& /*from*/) {}
};

}
