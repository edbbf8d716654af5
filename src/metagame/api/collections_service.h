// Albums, which the player fills with cards from packs, and the coins with which the player wins tile styles.
#pragma once
#include "app/lobby/api/enums/lobby.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "framework/shell/api/navigation_views.h"

namespace Harbix {
class PopupConfig;
}

namespace Lexaro {

class BaseVanityModel;
class VureDuvidController;
struct CompressedImageDto;
struct HarbixRewardModel;
enum class CollectionTabs : int32_t;

struct CardPackControllerInitializedEvent {};  // the kinds of packs have been loaded

// The player opens the packs one by one, or all of them in a row. The very first pack comes with a tutorial.
enum class CardPackOpening { BY_CHOICE, ALL_AT_ONCE, FIRST_PACK };

class ICollectionsService : public virtual IBaseService {
public:
    virtual bool FeatureEnabled() const = 0;
    virtual bool GetIsConfigEnabled() const = 0;  // only checks the server's setting
    virtual bool ShouldRunFtue() const = 0;  // the player hasn't opened the free first pack yet
    // Offers the free first pack once. Waits until the player comes to the lobby from anywhere but a match,
    // and no other popup is open.
    virtual void OfferFirstPack() = 0;
    virtual FeatureAccessPointLocation GetFeatureAccessPointLocation() const = 0;
    virtual NavigationViews GetLobbyNavigationView() const = 0;
    // The lobby's panel with the albums or, while albums are switched off, with the tile styles.
    virtual AssetConfig GetLobbyAssetConfig() const = 0;
    // The same as a popup. If it shows albums, this also reports that the player opens them from the header.
    virtual Ref<PopupConfig> GetVanityPopupConfig() = 0;
    virtual Ref<PopupConfig> GetInventoryPopupConfig(CollectionTabs defaultTab) const = 0;

    // ---- Packs ----
    virtual bool CanOpenCardPack(const Text& commodityKey) const = 0;
    // Each pack needs its PrizeBoxId. Answers when the player has finished. Packs that are still closed
    // then go to the inbox.
    virtual void OpenCardPack(const std::vector<Ref<HarbixRewardModel>>& packs, CardPackOpening how,
        Answer<HarbixResponse<>> callback) = 0;
    virtual void ShowCardpackContent(const Text& commodityKey) = 0;  // opens a popup with the pack's odds
    virtual const VureDuvidController& PackMania() const = 0;

    // ---- Coins and tiles ----
    virtual bool HasEnoughThemedCoins() const = 0;
    virtual bool HasEnoughMasterCoins() const = 0;
    virtual Ref<CompressedImageDto> GetThemedCoinAsset(const Text& commodityKey) const = 0;
    virtual void OpenCollectionsVanityDetailsPopup(const Ref<BaseVanityModel>& model) = 0;
};

}
