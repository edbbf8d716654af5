// Reports what the player sees and taps in the albums. Each event is a numbered step of a flow.
#pragma once
#include "metagame/api/enums/card_configuration.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

class BaseVanityModel;
struct AlbumModel;
struct BookModel;

class CollectionsAnalyticsController {
public:
    // ---- Lobby, albums and books ----
    void TrackOpenCollectionsLobby(Text object, Text section) const {
        Tap(std::move(object), "collection_lobby", 1, std::move(section));
    }
    void TrackCollectionsLobbyShown() const { Load("collection_lobby", 2); }
    void TrackOpenAlbumDetail(const AlbumModel& album, bool isFromCosmetic) const;
    void TrackCollectionDetailsShown() const { Load("collection_detail", 2); }
    void TrackClickAlbum(const BookModel& book) const;
    void TrackAlbumDetailsShown() const { Load("album_detail", 2); }
    void TrackClickShareCollectionFromLobby() const { Tap("share", "share_collection", 1); }
    void TrackClickShareCollectionFromPopup() const { Tap("share", "share_collection", 2); }

    // ---- Packs ----
    void TrackCardPackInfo() const;
    void TrackCardPackInfo(const BaseVanityModel& vanity) const;
    void TrackOpenCardPacks(const std::vector<CardItemPackType>& tiers, Text object) const;

    // ---- Tiles for themed coins ----
    void TrackShowEarnNowFromAlbumsCompleted() const { Load(GetTile, 1, "collect_tile"); }
    void TrackShowGetTileFromCollectionsView() const { TrackShowEarnNowFromAlbumsCompleted(); }
    void TrackClickPickNowFromCollectionsView() const { Tap("get_a_tile", GetTile, 2); }
    void TrackClickEarnNowFromCardpackView() const { Tap("earn_now", GetTile, 2); }
    void TrackLoadGetTile() const { Load(GetTile, 3); }
    void TrackTapButtonToTakeTile(bool isMasterCoinTile) const {
        Tap("get_a_tile", isMasterCoinTile ? GetMasterTile : GetTile, 4);
    }

    // ---- Tiles for master coins ----
    void TrackShowGetTileFromLobby() const { Load(GetMasterTile, 1, "get_a_tile"); }
    void TrackShowGetTileFromMasterCoinFlow() const { TrackShowGetTileFromLobby(); }
    void TrackClickGetTile() const { Tap("get_a_tile", GetMasterTile, 2); }
    void TrackLoadMasterCoinGetTile() const { Load(GetMasterTile, 3); }
    void TrackClickNewTiles() const { Tap("new_tiles", "collection_master_coins_reroll", 1); }
    void TrackVanityDetail(const BaseVanityModel& vanity) const;

private:
    static constexpr const char *GetTile = "collection_get_tile",
                                *GetMasterTile = "collection_get_master_tile";

    void Tap(Text object, Text flow, int order, Text section = nullptr) const;
    void Load(Text flow, int order, Text content = "") const;

    AnalyticsModule _module;
};

}
