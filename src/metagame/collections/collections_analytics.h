// Reports what the player sees and taps in the albums. Each event is a numbered step of a flow.
#pragma once
#include "metagame/api/enums/card_configuration.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

class BaseVanityModel;
struct AlbumModel;
struct BookModel;

// The step numbers are literals spread over these functions. Whoever adds a step in the middle of
// a flow must also renumber the later steps of that flow, including those in the .cpp file.
class CollectionsAnalyticsController {
public:
    // ---- Lobby, albums and books ----
    void TrackOpenCollectionsLobby(Text object, Text section) {
        TrackTap(std::move(object), "collection_lobby", 1, std::move(section));
    }
    void TrackCollectionsLobbyShown() { TrackLoad("collection_lobby", 2); }
    void TrackOpenAlbumDetail(const AlbumModel& album, bool isFromCosmetic);
    void TrackCollectionDetailsShown() { TrackLoad("collection_detail", 2); }
    void TrackClickAlbum(const BookModel& book);
    void TrackAlbumDetailsShown() { TrackLoad("album_detail", 2); }
    void TrackClickShareCollectionFromLobby() { TrackTap("share", "share_collection", 1); }
    // Differs from the share tap in the lobby only by its step number, 2 instead of 1.
    void TrackClickShareCollectionFromPopup() { TrackTap("share", "share_collection", 2); }

    // ---- Packs ----
    void TrackCardPackInfo();
    void TrackCardPackInfo(const BaseVanityModel& vanity);
    void TrackOpenCardPacks(const std::vector<CardItemPackType>& tiers, Text object);

    // ---- Tiles for themed coins ----
    void TrackShowEarnNowFromAlbumsCompleted() { TrackLoad(GetTileFlow, 1, "collect_tile"); }
    // Sends exactly the same event as the function it calls, so the two places can't be told apart
    // in the reports.
    void TrackShowGetTileFromCollectionsView() { TrackShowEarnNowFromAlbumsCompleted(); }
    void TrackClickPickNowFromCollectionsView() { TrackTap("get_a_tile", GetTileFlow, 2); }
    // An alternative to the "get_a_tile" tap: both are step 2, and only the object differs.
    void TrackClickEarnNowFromCardpackView() { TrackTap("earn_now", GetTileFlow, 2); }
    void TrackLoadGetTile() { TrackLoad(GetTileFlow, 3); }
    // Step 4 of both tile flows. The flag picks the flow, so it must match the flow whose steps 1
    // to 3 were sent.
    void TrackTapButtonToTakeTile(bool isMasterCoinTile) {
        TrackTap("get_a_tile", isMasterCoinTile ? GetMasterTileFlow : GetTileFlow, 4);
    }

    // ---- Tiles for master coins ----
    void TrackShowGetTileFromLobby() { TrackLoad(GetMasterTileFlow, 1, "get_a_tile"); }
    void TrackShowGetTileFromMasterCoinFlow() { TrackShowGetTileFromLobby(); }
    void TrackClickGetTile() { TrackTap("get_a_tile", GetMasterTileFlow, 2); }
    void TrackLoadMasterCoinGetTile() { TrackLoad(GetMasterTileFlow, 3); }
    // OpenSelectTile and OpenRerollQuestion give their screens this same flow name as a literal,
    // so a change here must be made there, too.
    void TrackClickNewTiles() { TrackTap("new_tiles", "collection_master_coins_reroll", 1); }
    void TrackVanityDetail(const BaseVanityModel& vanity);

private:
    static constexpr const char *GetTileFlow = "collection_get_tile",
                                *GetMasterTileFlow = "collection_get_master_tile";

    // `order` is the number of the step in its flow.
    void TrackTap(Text object, Text flow, int order, Text section = nullptr);
    void TrackLoad(Text flow, int order, Text content = "");

    AnalyticsModule _module;
};

}
