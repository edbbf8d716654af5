// What opens the small popups around rewards: _popups->OpenPopup(RewardPopups::Refund(refund)).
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

struct UpsellPopupCloseEvent {};  // the offer of a boost has gone

namespace RewardPopups {

// ---- What he may get ----
Ref<PopupConfig> Disclosure(
    Ref<HarbixRewardModel> reward, Text customMessage = nullptr, bool useBlueSkin = false);
// with a listing it can be bought there
Ref<PopupConfig> LootChestDisclosure(Text chestCommodityKey, Ref<PurchaseItemModel> listing);

// ---- What he has got ----
Ref<PopupConfig> Refund(Ref<RefundDTO> refund);  // it is credited on this device when the popup closes
Ref<PopupConfig> ClaimConfirmation(Ref<HarbixRewardModel> reward, Action<> closed = nullptr);

// The first listing of that storefront; closes by itself when there is none.
Ref<PopupConfig> FastPlayBoostUpsell(
    Text storeFrontContext, LocalizableString title, LocalizableString description, Text trigger);

}

void RegisterRewardPopups();

}
