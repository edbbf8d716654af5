// Records that come along with a change of the inventory, each list under its own key.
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

// Empty when nothing came under the key.
template <class T>
T Read(const Ref<InventoryExtraData>& extra, InventoryExtraDataKey<T> key) {
    const Bytes* bytes = extra ? extra->Data.Find(key.Value) : nullptr;
    return bytes ? Service<ISerializer>()->Deserialize<T>(*bytes) : T{};
}

}
