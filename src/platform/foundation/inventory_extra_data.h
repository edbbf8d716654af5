// Lists of records that the server sends along with a change of the inventory, each under its own key.
//
//   auto packs = Read(response->ExtraData, InventoryExtraDataKeys::CollectionsOwnedItemPacks);
#pragma once
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/serializer.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

template <class T>
struct InventoryExtraDataKey {
    const char* Value;
};

namespace InventoryExtraDataKeys {
inline constexpr InventoryExtraDataKey<std::vector<Ref<PrizeBoxDto>>> PrizeBoxes{"PrizeBoxes"};
inline constexpr InventoryExtraDataKey<std::vector<Ref<CollectionsOpenedItemPackDto>>>
    CollectionsOpenedItemPacks{"CollectionsOpenedItemPacks"};
inline constexpr InventoryExtraDataKey<std::vector<Ref<CollectionsOwnedItemPackDto>>>
    CollectionsOwnedItemPacks{"CollectionsOwnedItemPacks"};
}

// Returns an empty list if the server has sent nothing under this key.
template <class T>
T Read(const Ref<InventoryExtraData>& extra, InventoryExtraDataKey<T> key) {
    const Bytes* bytes = extra ? extra->Data.Find(key.Value) : nullptr;
    return bytes ? Service<ISerializer>()->Deserialize<T>(*bytes) : T{};
}

}
