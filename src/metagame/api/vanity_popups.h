// Makes the configs of the popups for cosmetics:
//
//   _popups->OpenPopup(VanityPopups::Details(model));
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

// Raised when the popup of VanityPopups::AcquiredItem starts to celebrate.
struct VanityPopupOpenedEvent : SingletonEvent<VanityPopupOpenedEvent> {};

namespace VanityPopups {

// ---- While albums are switched on ----
Ref<PopupConfig> CollectionsInventory(std::map<Text, Text> albumNamesByTile, CollectionTabs defaultTab);
Ref<PopupConfig> CoinTiles(std::vector<Ref<VanityTileModel>> tiles);  // for tiles of past albums

// ---- While albums are switched off ----
Ref<PopupConfig> Inventory(CollectionTabs defaultTab);
Ref<PopupConfig> Lobby();
Ref<PopupConfig> Details(const Ref<BaseVanityModel>& model);  // the popup for the model's type

// ---- In both cases ----
Ref<PopupConfig> RewardDetails(const Text& commodityKey);
// Celebrates a cosmetic that the player has just got. `closed` gets false if the popup was removed, or never
// opened.
Ref<PopupConfig> AcquiredItem(Ref<BaseVanityModel> model, Text contextPlace, Answer<bool> closed = nullptr);

}

}
