// "Collections" are the albums. An album contains books, which are called sets on the screen, and a book
// contains cards. This service owns the controllers, and switches the albums on when the player is ready.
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
    // The controllers have no data until the albums are switched on and the server has answered.
    Ref<AlbumsController> Albums = Make<AlbumsController>();
    Ref<CardPackController> Packs = Make<CardPackController>();
    Ref<CardCollectionsGachaController> Gacha = Make<CardCollectionsGachaController>();
    Ref<MasterCoinsCollectionGachaController> MasterGacha = Make<MasterCoinsCollectionGachaController>();
    Ref<CollectionsFtueController> Ftue = Make<CollectionsFtueController>();
    Ref<VureDuvidController> _packMania = Make<VureDuvidController>();
    std::unique_ptr<FeatureEnabledHelper> _featureGate;
    bool _hasBeenHome = false;  // the player has been to the home lobby since the start
    RoutineHandle _loadRoutine;
    TickerTimeout _albumEndTimer;  // loads everything again when the running album has ended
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
    CollectionsAnalyticsController Analytics;

    bool FeatureEnabled() const override { return _featureGate && _featureGate->FeatureEnabled(); }
    bool GetIsConfigEnabled() const override;
    bool ShouldRunFtue() const override {
        return CanOpenCardPack(Ftue->GetFtueCardPackKey()) && Ftue->CanPurchaseFTUEPack();
    }
    void OfferFirstPack() override;
    FeatureAccessPointLocation GetFeatureAccessPointLocation() const override;
    NavigationViews GetLobbyNavigationView() const override;
    AssetConfig GetLobbyAssetConfig() const override;
    Ref<PopupConfig> GetVanityPopupConfig() override;
    Ref<PopupConfig> GetInventoryPopupConfig(CollectionTabs defaultTab) const override;
    int GetLobbyPipCount() const override;
    // Called when the lobby of the albums has opened. Offers the free first pack or, if there is none, marks
    // the albums as seen and starts the lobby's tutorial if it is due.
    void LobbyOpened();
    // For a lobby that is visible again after popups have covered it. If the free pack is still available,
    // the player has already closed its popup, which mustn't open again.
    void OnLobbyUncovered() {
        if (!ShouldRunFtue()) LobbyOpened();
    }

    bool CanOpenCardPack(const Text& commodityKey) const override {
        return FeatureEnabled() && Packs->GetCardPackByCommodity(commodityKey);
    }
    void OpenCardPack(const std::vector<Ref<HarbixRewardModel>>& packs, CardPackOpening how,
        Answer<HarbixResponse<>> callback) override;
    void ShowCardpackContent(const Text& commodityKey) override;
    const VureDuvidController& PackMania() const override { return *_packMania; }
    // Runs a routine that must continue when the popup that started it closes.
    void RunInBackground(Routine routine) { _routines.Start(std::move(routine)); }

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
