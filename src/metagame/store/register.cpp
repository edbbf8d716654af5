/*
 * Connects the store with the rest of the program. StoreFeature holds two functions, one for the
 * asset data and screen components and one for the services, together with what has to start and
 * which routes lead to the store. Code elsewhere then reaches the services by their interfaces,
 * without creating them itself.
 */
#include "metagame/store/register.h"

#include "engine/parts.h"
#include "metagame/prize_boxes/disclosure.h"
#include "metagame/prize_boxes/loading_background.h"
#include "metagame/prize_boxes/prize_box_popup.h"
#include "metagame/prize_boxes/prize_box_service.h"
#include "metagame/prize_boxes/video_offer.h"
#include "metagame/store/development_store.h"
#include "metagame/store/free_chests.h"
#include "metagame/store/iap_service.h"
#include "metagame/store/offline_play.h"
#include "metagame/store/purchase_popups.h"
#include "metagame/store/purchase_service.h"
#include "metagame/store/purchase_views.h"
#include "metagame/store/store_configs.h"
#include "metagame/store/store_listing_service.h"
#include "metagame/store/store_views.h"
#include "metagame/store/upsell.h"

namespace Lexaro {

static void RegisterStore() {
    Assets::RegisterData<StoreSKUAssetRepository>("StoreSKUAssetRepository");
    Assets::RegisterData<StoreThemeAssetRepository>("StoreThemeAssetRepository");
    Assets::RegisterData<PrePurchaseThemeAssetRepository>("PrePurchaseThemeAssetRepository");
    // A base class and a class derived from it are both listed if each can be used as a component,
    // as with SimplePurchaseButtonVM and PurchaseProductVM.
    REGISTER_PARTS(DefaultPurchaseConfirmation, GemsUpsellPopupContent, LootBoxDisclosureBinder,
        LootBoxDisclosurePopupContent, LootBoxDisclosureRewardItem, LootChestDisclosurePopupContent,
        PrePurchasePopup, PrizeBoxAdvertVM, PrizeBoxBGBinder, PrizeBoxPopup, PurchaseProductVM,
        SimplePurchaseButtonVM, StoreErrorMessagePopupContent, StoreFrontVM, StoreItemVM, StoreListVM,
        StoreRowVM, StoreSectionVM, VanityStoreVM);
}

static void RegisterStoreServices() {
    using Services = CommonServiceFactory;
    Services::Register<IPlatformStore, DevelopmentStore>();
    // One object is registered under two types, so that users of the class and of the interface
    // share the same purchases. Registering the class by type for each could create two services
    // with separate states. The listings below follow the same pattern.
    const auto payments = Make<IAPService>();
    Services::Register<IAPService>(payments);
    Services::Register<IIAPService>(payments);
    const auto listings = Make<StoreListingService>();
    Services::Register<StoreListingService>(listings);
    Services::Register<ICommonStorefrontService>(listings);
    Services::Register<ILexaroPurchaseService, LexaroPurchaseService>();
    Services::Register<FreeChests, FreeChests>();
    Services::Register<IPrizeBoxService, PrizeBoxService>();
}

// The purchase service is listed for the session stage, and the free chests for the late one. All
// the links open the same lobby view and differ in the section they name, except that the boost
// route and the gem route both lead to the gems.
const Feature StoreFeature{
    .parts = RegisterStore,
    .services = RegisterStoreServices,
    .start = {{StartStage::SESSION, Initialize<ILexaroPurchaseService>},
        {StartStage::SESSION, InstallOfflinePlay}, {StartStage::LATE, Initialize<FreeChests>}},
    .links = {{TopLevelRoute::COIN_STORE, NavigationViews::LOBBY_STORE, NavigationConstantsIDS::STORE_COINS},
        {TopLevelRoute::BOOST_STORE, NavigationViews::LOBBY_STORE, NavigationConstantsIDS::STORE_GEMS},
        {TopLevelRoute::GEM_STORE, NavigationViews::LOBBY_STORE, NavigationConstantsIDS::STORE_GEMS},
        {TopLevelRoute::SHOP_BUNDLES, NavigationViews::LOBBY_STORE, "BundleStore"},
        {TopLevelRoute::SHOP_GEMS, NavigationViews::LOBBY_STORE, "GemStore"},
        {TopLevelRoute::SHOP_CHESTS, NavigationViews::LOBBY_STORE, "ChestStore"},
        {TopLevelRoute::SHOP_BONUS, NavigationViews::LOBBY_STORE, "SpecialOfferStore"},
        {TopLevelRoute::SHOP_MORE_OFFERS, NavigationViews::LOBBY_STORE, "FreeOffers"}},
};

}
