// Albums that the player fills with cards out of packs, and whose coins win him tiles.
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

struct CardPackControllerInitializedEvent {};  // the kinds of pack are known

// one by one, or all of them; the first pack has a tutorial
enum class CardPackOpening { BY_CHOICE, ALL_AT_ONCE, FIRST_PACK };

class ICollectionsService : public virtual IBaseService {
public:
    virtual bool FeatureEnabled() const = 0;
    virtual bool GetIsConfigEnabled() const = 0;  // by the server's switch alone
    virtual bool ShouldRunFtue() const = 0;       // the free first pack is still to be had
    // once, to whom has come home from elsewhere than a match, and is told nothing else
    virtual void OfferFirstPack() = 0;
    virtual FeatureAccessPointLocation GetFeatureAccessPointLocation() const = 0;
    virtual NavigationViews GetLobbyNavigationView() const = 0;
    // of its panel: albums, or without them tiles
    virtual AssetConfig GetLobbyAssetConfig() const = 0;
    // the lobby of albums, or without them that of tiles
    virtual Ref<PopupConfig> GetVanityPopupConfig() const = 0;
    virtual Ref<PopupConfig> GetInventoryPopupConfig(CollectionTabs defaultTab) const = 0;

    // ---- Packs ----
    virtual bool CanOpenCardPack(const Text& commodityKey) const = 0;
    // Each with its PrizeBoxId. Answers when the player is through with them; those that he leaves shut go to the inbox.
    virtual void OpenCardPack(const std::vector<Ref<HarbixRewardModel>>& packs, CardPackOpening how,
        Answer<HarbixResponse<>> callback) = 0;
    virtual void ShowCardpackContent(const Text& commodityKey) = 0;  // its odds
    virtual const VureDuvidController& PackMania() const = 0;

    // ---- Coins and tiles ----
    virtual bool HasEnoughThemedCoins() const = 0;
    virtual bool HasEnoughMasterCoins() const = 0;
    virtual Ref<CompressedImageDto> GetThemedCoinAsset(const Text& commodityKey) const = 0;
    virtual void OpenCollectionsVanityDetailsPopup(const Ref<BaseVanityModel>& model) = 0;
};

}
