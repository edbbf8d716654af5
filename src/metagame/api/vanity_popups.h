// What opens the popups of cosmetics: _popups->OpenPopup(VanityPopups::Details(model)).
#pragma once
#include "base/answer.h"
#include "base/enum_names.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {
class PopupConfig;
}

namespace Lexaro {

class BaseVanityModel;
class VanityTileModel;

enum class CollectionTabs : int32_t { TILES = 0, FRAMES = 1 };
ENUM_NAMES(CollectionTabs, TILES, FRAMES)

struct VanityPopupOpenedEvent : SingletonEvent<VanityPopupOpenedEvent> {};  // a celebration has begun

namespace VanityPopups {

// ---- For players who have albums ----
Ref<PopupConfig> CollectionsInventory(std::map<Text, Text> albumNamesByTile, CollectionTabs defaultTab);
Ref<PopupConfig> CoinTiles(std::vector<Ref<VanityTileModel>> tiles);  // of albums that have ended

// ---- For those who have not ----
Ref<PopupConfig> Inventory(CollectionTabs defaultTab);
Ref<PopupConfig> Lobby();
Ref<PopupConfig> Details(const Ref<BaseVanityModel>& model);  // the one for its type

// ---- For both ----
Ref<PopupConfig> RewardDetails(const Text& commodityKey);
// false: it was taken away, or never came
Ref<PopupConfig> Acquired(Ref<BaseVanityModel> model, Text contextPlace, Answer<bool> closed = nullptr);

}

}
