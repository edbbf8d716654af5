/*
 * Looks up the listings of a store front by context and reads the debits or credits of one of them
 * by name. A missing store, store front or listing gives an empty result, not an error.
 */
#include "rules/play/storefronts.h"

#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

std::vector<Ref<StoreFrontStoreListingDto>> Storefronts::ListingsOf(const Text& context) {
    auto store = Store();
    auto mapping = store ? store->StoreFronts.Get(context) : nullptr;
    if (!mapping || !mapping->StoreFront) return {};
    auto listings = mapping->StoreFront->Listings;
    // Drops entries without a StoreListing, which lets LineItemsOf dereference them unchecked.
    std::erase_if(listings, [](auto& listing) { return !listing || !listing->StoreListing; });
    return listings;
}

Storefronts::LineItems Storefronts::LineItemsOf(
    const Text& context, const Text& listing, Ref<InventoryAdjustmentDto> StoreListingSkuDto::* side) {
    for (auto& listed : ListingsOf(context)) {
        auto& lines = (*listed->StoreListing).*side;
        // A listing with the right name but no lines on this side is passed over, so a later one
        // with the same name can still answer.
        if (listed->StoreListing->Name == listing && lines) return lines->Adjustments;
    }
    return {};
}

}
