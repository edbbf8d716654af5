// Loads the albums, keeps them in step with the inventory, and claims what they have earned.
#pragma once
#include "metagame/api/rewards_controller.h"
#include "metagame/collections/album_models.h"
#include "metagame/collections/requests.h"

namespace Lexaro {

class VanityTileModel;

class AlbumsController {
public:
    const Ref<CollectionsModel> Model = Make<CollectionsModel>();
    std::vector<Text> GachaExtraTiles;  // that master coins win, besides those of albums that are over

    Routine Load();  // may come again; when it fails, the albums stay as they are
    bool IsInitialized() const { return !Model->Albums.empty(); }
    void RefreshProgresses();
    void Announce() const;  // to the lobbies

    // ---- Rewards ----
    void ClaimAlbum(const Ref<AlbumModel>& album);
    // all that are complete; which these are
    std::vector<Ref<BookModel>> ClaimBooks(const Ref<AlbumModel>& album);
    void RedeemThemeCoinFromScrap(const Ref<AlbumModel>& album);
    Awaited<bool> CreateCardFromWildcard(const CardModel& wildcard, const CardModel& card);
    std::vector<Ref<VanityTileModel>> GetUnownedAndNotActivetiles() const;
    bool CanDrawByMasterCoins() const;  // he has enough, and not all tiles that they win

    // ---- What the player has not looked at ----
    int GetHomeLobbyPipNumber() const;
    void AddSeenAlbums();
    void MarkNew(CardModel& card, bool isNew);
    std::vector<Ref<CompressedImageDto>> GetPlayerCurrentlyActiveAssets();  // of each album only once

private:
    Routine SendAlbumClaim(Ref<AlbumModel> album);
    Routine SendBookClaim(Ref<AlbumModel> album, Ref<BookModel> book);
    Routine SendRedemption(Ref<AlbumModel> album);
    Routine SendExchange(Ref<WildcardExchangeRequest> request, Answer<bool> done);

    RewardsController _rewardsController;
    std::set<Text> _redeeming;  // albums whose scrap is on its way
    Errands<bool> _exchanges;   // by the card that is made
    Connection _inventoryChanges;
    Routines _routines;
};

}
