// Makes the configs of small popups about rewards:
//
//   _popups->OpenPopup(RewardPopups::Refund(refund));
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/action.h"

namespace Harbix {
class PopupConfig;
}

namespace Lexaro {

struct HarbixRewardModel;
struct PurchaseItemModel;
struct RefundDTO;

// Raised when the popup of FastPlayBoostUpsell is gone.
struct UpsellPopupCloseEvent {};

namespace RewardPopups {

// ---- What the player may get ----
Ref<PopupConfig> Disclosure(
    Ref<HarbixRewardModel> reward, Text customMessage = nullptr, bool useBlueSkin = false);
// If there is a listing, the popup has a button that buys the chest.
Ref<PopupConfig> LootChestDisclosure(Text chestCommodityKey, Ref<PurchaseItemModel> listing);

// ---- What the player has got ----
Ref<PopupConfig> Refund(Ref<RefundDTO> refund);  // the server has already credited it
Ref<PopupConfig> ClaimConfirmation(Ref<HarbixRewardModel> reward, Action<> closed = nullptr);

// Offers the first listing of the storefront. The popup closes by itself if there is none.
Ref<PopupConfig> FastPlayBoostUpsell(
    Text storeFrontContext, LocalizableString title, LocalizableString description, Text trigger);

}

void RegisterRewardPopups();

}
