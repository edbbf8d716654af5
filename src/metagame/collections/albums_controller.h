// Loads the albums, keeps them up to date with the player's inventory, and claims their rewards.
#pragma once
#include "metagame/api/rewards_controller.h"
#include "metagame/collections/album_models.h"
#include "metagame/collections/requests.h"

namespace Lexaro {

class VanityTileModel;

class AlbumsController {
public:
    const Ref<CollectionsModel> Model = Make<CollectionsModel>();
    // Tiles that the player can win with master coins, in addition to the tiles of past albums.
    std::vector<Text> GachaExtraTiles;

    Routine Load();  // can be called again; if it fails, the albums stay as they are
    bool IsInitialized() const { return !Model->Albums.empty(); }
    void RefreshProgresses();
    void NotifyLobby();  // updates the lobby and the counter on its tab

    // ---- Rewards ----
    void ClaimAlbum(const Ref<AlbumModel>& album);
    // Claims the rewards of all complete books, and returns these books.
    std::vector<Ref<BookModel>> ClaimBooks(const Ref<AlbumModel>& album);
    void RedeemThemeCoinFromScrap(const Ref<AlbumModel>& album);
    Awaited<bool> CreateCardFromWildcard(const CardModel& wildcard, const CardModel& card);
    // The tiles that the player can win with master coins.
    std::vector<Ref<VanityTileModel>> GetUnownedAndNotActivetiles() const;
    bool CanDrawWithMasterCoins() const;  // there are enough coins, and a tile to win

    // ---- What the player hasn't seen yet ----
    int GetHomeLobbyPipNumber() const;
    void AddSeenAlbums();
    void SetCardNew(CardModel& card, bool isNew);
    // Returns the images of the running albums, for downloading them in advance. Each album is included only
    // once, even after a restart of the program.
    std::vector<Ref<CompressedImageDto>> GetPlayerCurrentlyActiveAssets();

private:
    Routine SendAlbumClaim(Ref<AlbumModel> album);
    Routine SendBookClaim(Ref<AlbumModel> album, Ref<BookModel> book);
    Routine SendScrapExchange(Ref<AlbumModel> album);
    Routine SendWildcardExchange(Ref<WildcardExchangeRequest> request, Answer<bool> done);

    RewardsController _rewardsController;
    std::set<Text> _albumsExchangingScrap;  // ids of the albums whose scrap is being exchanged for coins
    SharedRequests<bool> _wildcardExchanges;  // by the commodity key of the new card
    Connection _inventoryChanges;
    Routines _routines;
};

}
