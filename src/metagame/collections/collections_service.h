// "Collections" are the albums: an album holds books, called sets on the screen, and each book cards.
// Switches the albums on when the player is ready for them, and keeps their controllers.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/feature_enabled_helper.h"
#include "metagame/collections/albums_controller.h"
#include "metagame/collections/card_packs.h"
#include "metagame/collections/collections_analytics.h"
#include "metagame/collections/collections_ftue.h"
#include "metagame/collections/gachas.h"
#include "metagame/collections/pack_mania.h"

namespace Lexaro {

struct CollectionsOfPlayer {
    // They are empty until the feature is on and the server has answered.
    Ref<AlbumsController> Albums = Make<AlbumsController>();
    Ref<CardPackController> Packs = Make<CardPackController>();
    Ref<CardCollectionsGachaController> Gacha = Make<CardCollectionsGachaController>();
    Ref<MasterCoinsCollectionGachaController> MasterGacha = Make<MasterCoinsCollectionGachaController>();
    Ref<CollectionsFtueController> Ftue = Make<CollectionsFtueController>();
    Ref<VureDuvidController> _packMania = Make<VureDuvidController>();
    std::unique_ptr<FeatureEnabledHelper> _gate;
    bool _hasBeenHome = false;
    Connections _connections, _downloads;
    RoutineHandle _loading;
    TickerTimeout _turn;
    Routines _routines;
};

class CollectionsService final : public BaseService,
                                 OfPlayer<CollectionsOfPlayer>,
                                 public ICollectionsService,
                                 public IHomeLobbyPipCounter,
                                 public Tracked {
public:
    using CollectionsOfPlayer::Albums, CollectionsOfPlayer::Packs, CollectionsOfPlayer::Gacha,
        CollectionsOfPlayer::MasterGacha, CollectionsOfPlayer::Ftue;
    const CollectionsAnalyticsController Analytics;

    bool FeatureEnabled() const override { return _gate && _gate->FeatureEnabled(); }
    bool GetIsConfigEnabled() const override;
    bool ShouldRunFtue() const override {
        return CanOpenCardPack(Ftue->GetFtueCardPackKey()) && Ftue->CanPurchaseFTUEPack();
    }
    void OfferFirstPack() override;
    FeatureAccessPointLocation GetFeatureAccessPointLocation() const override;
    NavigationViews GetLobbyNavigationView() const override;
    AssetConfig GetLobbyAssetConfig() const override;
    Ref<PopupConfig> GetVanityPopupConfig() const override;
    Ref<PopupConfig> GetInventoryPopupConfig(CollectionTabs defaultTab) const override;
    int GetLobbyPipCount() const override;
    void LobbyOpened();

    bool CanOpenCardPack(const Text& commodityKey) const override {
        return FeatureEnabled() && Packs->GetCardPackByCommodity(commodityKey);
    }
    void OpenCardPack(const std::vector<Ref<HarbixRewardModel>>& packs, CardPackOpening how,
        Answer<HarbixResponse<>> callback) override;
    void ShowCardpackContent(const Text& commodityKey) override;
    const VureDuvidController& PackMania() const override { return *_packMania; }
    // also when the popup that began it has gone
    void GoOnWith(Routine errand) { _routines.Start(std::move(errand)); }

    bool HasEnoughThemedCoins() const override { return Albums->Model->HasEnoughThemedCoins(); }
    bool HasEnoughMasterCoins() const override { return Albums->Model->HasEnoughMasterCoins(); }
    Ref<CompressedImageDto> GetThemedCoinAsset(const Text& commodityKey) const override;
    void OpenCollectionsVanityDetailsPopup(const Ref<BaseVanityModel>& model) override;

private:
    void Init() override;
    void LoadIfNeeded();
    Routine InitData();
};

CollectionsService& Collections();

}
