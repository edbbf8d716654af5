#include "metagame/store/purchase_service.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro {

void LexaroPurchaseService::GetProducts(const Text& storefront, Answer<Products> callback) {
    if (_store) return callback(ProductsOf(storefront));
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest<StoreResponseDto>(
        NetworkRequestConfig::Get("store"), [self = Weak(this), storefront, callback = std::move(callback)](const auto& answer) {
            if (!self) return;
            if (answer->Data) self->_store = answer->Data->Store;
            callback(self->ProductsOf(storefront));
        }));
}

static std::vector<PurchaseCommodityModel> ToModels(const Ref<InventoryAdjustmentDto>& lines) {
    std::vector<PurchaseCommodityModel> models;
    for (size_t i = 0; lines && i < lines->Adjustments.size(); ++i) {
        models.push_back({lines->Adjustments[i]->CommodityKey, lines->Adjustments[i]->Quantity});
    }
    return models;
}

ILexaroPurchaseService::Products LexaroPurchaseService::ProductsOf(const Text& storefront) {
    Products products;
    for (auto& listing : ListingsOf(storefront)) {
        auto& item = *products.emplace_back(Make<PurchaseItemModel>());
        item.StorefrontContext = storefront;
        item.ListingId = listing->Name;
        item.Name = listing->StoreListing->Name;
        item.Credits = ToModels(listing->StoreListing->Credit);
        item.Debits = ToModels(listing->StoreListing->Debit);
        if (!item.Debits.empty() && item.Debits[0].CommodityKey == CommodityKeys::VideoAd) item.PurchaseType = PurchaseType::IAA;
    }
    return products;
}

bool LexaroPurchaseService::CanAfford(const PurchaseItemModel& item) {
    if (item.PurchaseType != PurchaseType::IAC) return true;
    OrderedMap<Text, int> price;
    for (auto& line : item.Debits) price[line.CommodityKey] += line.Quantity;
    for (auto& [key, quantity] : price) {
        if (_profile->GetInventory(key) < quantity) return false;
    }
    return true;
}

}
