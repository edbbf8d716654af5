/*
 * Answers requests for the store with the listings from store.json. The file is nested: a context
 * holds named listings, and each of these has a Credit and a Debit side with quantities by
 * commodity. Store() turns each context into a store front and uses ReadLines() for both sides.
 * The file is read through ReadContent() for each request, as nothing is kept here between
 * requests.
 */
#include "server/store.h"

#include "platform/foundation/api/records/inventory.h"
#include "server/call.h"
#include "server/content.h"

namespace Lexaro::Server {

// Makes one line per key: an entry "coins" with 5 becomes a line with that CommodityKey and
// Quantity 5.
static Ref<InventoryAdjustmentDto> ReadLines(const Value& quantities) {
    auto lines = Make<InventoryAdjustmentDto>();
    for (auto& [key, quantity] : quantities.As<Value::Map>()) {
        auto& line = *lines->Adjustments.emplace_back(Make<LineItemAdjustmentDto>());
        line.CommodityKey = key;
        line.Quantity = quantity.To<int>();
    }
    return lines;
}

Ref<StoreDto> Listings::Store() {
    auto store = Make<StoreDto>();
    const Value file = ReadContent<Value>("store.json");
    for (auto& [context, listings] : file.As<Value::Map>()) {
        auto front = Make<StoreFrontDto>();
        front->Name = context;
        for (auto& [name, sides] : listings.As<Value::Map>()) {
            auto& listing = *front->Listings.emplace_back(Make<StoreFrontStoreListingDto>());
            listing.StoreListing = Make<StoreListingSkuDto>();
            // The listing and the SKU inside it carry the same name, which is the key in the file.
            listing.Name = listing.StoreListing->Name = name;
            listing.StoreListing->Credit = ReadLines(sides.As<Value::Map>().At("Credit"));
            listing.StoreListing->Debit = ReadLines(sides.As<Value::Map>().At("Debit"));
        }
        store->StoreFronts.Add(context, Make<StoreFrontMappingDto>());
        // The context is both the key of the mapping and the name of the front inside it.
        store->StoreFronts.At(context)->StoreFront = front;
    }
    return store;
}

static Ref<Response> GetStore(Call&) {
    auto answer = Make<StoreResponseDto>();
    answer->Store = Listings().Store();
    return Response::Success<StoreResponseDto>(answer);
}

Routes StoreRoutes() { return {{HttpMethod::Get, "store", GetStore}}; }

}
