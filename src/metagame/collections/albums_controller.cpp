/*
 * Builds the album models from two server lists, keeps their amounts equal to the player's
 * inventory, and sends the claims and exchanges that turn cards, scrap and wildcards into rewards.
 * Load fills the shared Model, and from then on each profile event leads to RefreshProgresses,
 * which copies the amounts again and tells the lobby about changes. Book claims, scrap exchanges
 * and wildcard exchanges hand their answers to the profile service instead of changing amounts in
 * the models. What the player has seen is stored as badges, which feed the lobby counter and
 * outlast the models.
 */
#include "metagame/collections/albums_controller.h"

#include "app/lobby/api/lobby_events.h"
#include "app/popups/api/interruptions.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/card_configuration.h"
#include "metagame/api/records/collection_routes.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/collections_popups.h"
#include "metagame/collections/requests.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro {

// The first two categories store album ids, the last one the commodity keys of cards.
static constexpr const char *SEEN_ALBUMS_BADGE_CATEGORY = "collections_seen_albums",
                            *SEEN_ALBUMS_DOWNLOADED_BADGE_CATEGORY = "collections_downloaded_albums",
                            *COLLECTIONS_IS_NEW_CARD_BADGE_CATEGORY = "collections-is-new-card-badge";

static Service<IIngameBadgesService> Badges() {
    return {};
}
static Service<ILexaroProfileService> Profile() {
    return {};
}

// Overwrites both kinds of flags, so a book that isn't in the list of claimed sets becomes
// unclaimed.
static void ApplyClaims(AlbumModel& album, const CollectionsPlayerAlbumDto& claims) {
    album.Claimed = claims.ClaimedAlbumRewards;
    for (auto& book : album.Books) {
        book->Claimed = std::ranges::count(claims.ClaimedSetRewardsSetIds, book->Dto->Id) > 0;
    }
}

Routine AlbumsController::Load() {
    // This request is already running while the next line waits for the other one, so the two
    // waits overlap.
    const auto albumsRequest = SendRequest(Api::ListAlbums());
    const auto progress = co_await SendRequest(Api::ListAlbumProgress());
    const auto manifest = co_await albumsRequest;
    if (LogIfFailed(manifest, "Collections Albums response error")) co_return;
    if (LogIfFailed(progress, "Collections Albums response error")) co_return;
    if (manifest->Data->Albums.empty()) co_return Log::Error("Collections Albums response is empty");

    const auto scrap = Settings::ScrapRules();
    // Nothing is awaited from here to the end, so this routine doesn't pause while the list is
    // half filled.
    Model->Albums.clear();
    for (auto& dto : manifest->Data->Albums) {
        Model->Albums.push_back(Make<AlbumModel>(dto, scrap->ScrapAmountToRedeem));
    }
    // Claims for an album that isn't in the manifest are skipped. An album without claims keeps
    // the flags it was created with.
    for (auto& claims : progress->Data->Albums) {
        if (auto album = Model->GetAlbum(claims->AlbumId)) ApplyClaims(*album, *claims);
    }
    _inventoryChanges =
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { RefreshProgresses(); });
    // The amounts must be filled in before the loop below, which uses the models to decide which
    // books to claim and whether there is scrap to exchange.
    RefreshProgresses();
    for (auto& album : Model->Albums) {
        for (auto& card : album->AllCards()) {
            // The models are new, so the flag is restored from the badge that SetCardNew stored.
            // It is set directly, because the badge already has the right state.
            card->IsNew = Badges()->IsPending(COLLECTIONS_IS_NEW_CARD_BADGE_CATEGORY, card->CommodityKey());
        }
        // The game may have been closed before this was done.
        ClaimBooks(album);
        RedeemThemeCoinFromScrap(album);
    }
    // RefreshProgresses tells the lobby only when an amount has changed, but here the albums
    // themselves have been replaced.
    NotifyLobby();
}

void AlbumsController::RefreshProgresses() {
    const auto profile = Profile();
    const int masterCoins = profile->GetInventory(CommodityKeys::CollectionsMasterCoin);
    bool changed = Model->MasterCoins->Progress != masterCoins;
    if (changed) Model->MasterCoins->ForceUpdateProgress(masterCoins);
    for (auto& album : Model->Albums) {
        // The operator |= calls UpdateAmounts for every album, even when a change has been found
        // already. With || the remaining albums would keep their old amounts. An empty key counts
        // as 0 without asking the profile.
        changed |= album->UpdateAmounts(
            [&](const Text& key) { return key.Empty() ? 0 : profile->GetInventory(key); });
    }
    if (changed) NotifyLobby();
}

void AlbumsController::NotifyLobby() {
    Model->RaiseChange();
    LobbyFooterCounterChangeEvent::Raise(FooterTab::BOARDS, GetHomeLobbyPipNumber());
}

// ---- Rewards ----
// The inventory changes only when the server has confirmed a claim.

void AlbumsController::ClaimAlbum(const Ref<AlbumModel>& album) {
    if (album->HasGrandReward()) _routines.Start(SendAlbumClaim(album));
}

// The album is passed as a Ref by value, so the model survives the wait even if Load replaces the
// list in the meantime.
Routine AlbumsController::SendAlbumClaim(Ref<AlbumModel> album) {
    album->Claimed = true;
    Service<ILoadingScreenService> loading;
    loading->StartLoading(this, nullptr, LoadingScreenType::BLOCKING_BACKGROUND);
    const auto answer = co_await SendRequest(Api::ClaimAlbum(album->Dto->Id));
    // The loading screen gives up after a while. The player may then be anywhere in the game.
    const bool isPlayerWaiting = loading->IsLoading(this);
    // Must come after IsLoading has been read, or a player who is still waiting would look like
    // one who has left.
    loading->StopLoading(this);
    // The player may have claimed the rewards on another device.
    const bool wasClaimedBefore = Errors::Collections::AlbumRewardsAlreadyClaimed.Is(answer->Error);
    // A claim made before counts as claimed and isn't logged as an error, because || stops there.
    // Any other failure is logged and sets the flag back to false.
    album->Claimed = wasClaimedBefore || !LogIfFailed(answer, "Error claiming album rewards");
    // After a normal claim, the rewards fly up from the album's page, which must still show them. So the page
    // is updated below, when the first reward has started.
    if (wasClaimedBefore || !album->Claimed || !isPlayerWaiting) album->RaiseChange();
    NotifyLobby();
    // The rewards were granted by the earlier claim, so there is nothing to show and no error to
    // report.
    if (wasClaimedBefore) co_return;
    if (!isPlayerWaiting) co_await Until(&MayInterruptPlayer);
    if (!album->Claimed) co_return CollectionsPopups::OpenServerError();

    std::vector<Ref<HarbixRewardModel>> rewards;
    auto& granted = *answer->Data->Adjustments;
    for (auto& line : granted.Adjustments) {
        // One line can become several rewards, because Parse gets the quantity and the instance
        // ids and returns a range.
        const auto ids = granted.CommodityInstanceIds.Get(line->CommodityKey);
        std::ranges::move(
            HarbixRewardModel::Parse(line->CommodityKey, line->Quantity, ids), std::back_inserter(rewards));
    }
    _rewardsController.ShowRewards(rewards, album->AlbumRewards, "collection_" + album->Dto->Name, nullptr);
    album->RaiseChange();
}

// Filters a copy of the list, so the album keeps all its books. The result is returned while the
// claims are still running, so the server may yet refuse one of them.
std::vector<Ref<BookModel>> AlbumsController::ClaimBooks(const Ref<AlbumModel>& album) {
    auto completeBooks = album->Books;
    std::erase_if(completeBooks, [](auto& book) { return book->Cards.empty() || !book->ReadyToClaim(); });
    for (auto& book : completeBooks) _routines.Start(SendBookClaim(album, book));
    return completeBooks;
}

Routine AlbumsController::SendBookClaim(Ref<AlbumModel> album, Ref<BookModel> book) {
    book->Claimed = true;
    const auto answer = co_await SendRequest(Api::ClaimAlbumSet(album->Dto->Id, book->Dto->Id));
    // As with albums, an earlier claim counts as claimed, and only other failures are logged.
    book->Claimed = Errors::Collections::SetRewardsAlreadyClaimed.Is(answer->Error) ||
        !LogIfFailed(answer, "Error claiming book rewards");
    book->RaiseChange();
    Profile()->ProcessInventoryTransactionResponse(answer->Data);
}

void AlbumsController::RedeemThemeCoinFromScrap(const Ref<AlbumModel>& album) {
    if (album->CoinsForScrap() <= 0) return;
    // The insertion fails if the id is already in the set, so an album has at most one exchange
    // running. The id is used instead of the model because Load creates new models.
    const bool isAlreadyRunning = !_albumsExchangingScrap.insert(album->Dto->Id).second;
    if (!isAlreadyRunning) _routines.Start(SendScrapExchange(album));
}

Routine AlbumsController::SendScrapExchange(Ref<AlbumModel> album) {
    const auto answer = co_await SendRequest(Api::RedeemScrap(album->Dto->ScrapCommodityKey));
    // Done for failures too, otherwise a failed exchange would block all later ones for this
    // album.
    _albumsExchangingScrap.erase(album->Dto->Id);
    if (!LogIfFailed(answer, "Error while redeeming scrap")) {
        Profile()->ProcessInventoryTransactionResponse(answer->Data);
    }
}

// Calls for the same new card share one exchange while it is running, whichever wildcard they
// name. The routine gets only the request, so it holds no reference to either card while it waits.
Awaited<bool> AlbumsController::CreateCardFromWildcard(const CardModel& wildcard, const CardModel& card) {
    auto request = Make<WildcardExchangeRequest>();
    request->WildcardCommodityKey = wildcard.CommodityKey();
    request->PickedCardCommodityKey = card.CommodityKey();
    return _wildcardExchanges.JoinOrStart(card.CommodityKey(),
        [&](Answer<bool> done) { _routines.Start(SendWildcardExchange(request, std::move(done))); });
}

Routine AlbumsController::SendWildcardExchange(Ref<WildcardExchangeRequest> request, Answer<bool> done) {
    const auto answer = co_await SendRequest(Api::ExchangeWildcard(request));
    if (LogIfFailed(answer, "Error exchanging wildcard")) co_return done(false);
    Profile()->ProcessInventoryTransactionResponse(answer->Data->Inventory);
    // The callers are told last, so the profile has already processed the exchange when they
    // continue. Both outcomes must call done, or the callers would wait forever.
    done(true);
}

std::vector<Ref<VanityTileModel>> AlbumsController::GetUnownedAndNotActivetiles() const {
    std::vector<Text> keys;
    for (auto& album : Model->GetAlbums(AlbumsFilter::PAST)) {
        std::ranges::copy(album->Dto->AssociatedTileSet, std::back_inserter(keys));
    }
    // An extra tile that is the reward of an album in the model is left out here. It can still be
    // in the list through the tile set of a past album.
    std::ranges::copy_if(
        GachaExtraTiles, std::back_inserter(keys), [&](auto& key) { return !Model->FindAlbumByReward(key); });
    std::vector<Ref<VanityTileModel>> tiles;
    for (auto& key : keys) {
        auto tile = Service<IVanityService>()->GetTileModel(key);
        // The same tile can be named by several albums or by the extra tiles, so it is added only
        // once.
        if (tile && Profile()->GetInventory(key) < 1 && !std::ranges::count(tiles, tile)) {
            tiles.push_back(tile);
        }
    }
    return tiles;
}

// ---- What the player hasn't seen yet ----

int AlbumsController::GetHomeLobbyPipNumber() const {
    auto isUnseen = [](auto& album) { return !Badges()->IsSeen(SEEN_ALBUMS_BADGE_CATEGORY, album->Dto->Id); };
    const auto claimableCount =
        std::ranges::count_if(Model->Albums, [](auto& album) { return album->ReadyToClaim(); });
    const auto unseenCount = std::ranges::count_if(Model->GetAlbums(AlbumsFilter::FEATURED), isUnseen);
    // Two claimable albums, one unseen album and a possible draw give 2 + 1 + 1 = 4. A featured
    // album that is both claimable and unseen counts twice.
    return int(claimableCount + unseenCount) + CanDrawWithMasterCoins();
}

bool AlbumsController::CanDrawWithMasterCoins() const {
    // The coins are checked first, so the list of tiles is built only when the player can pay.
    return Model->HasEnoughMasterCoins() && !GetUnownedAndNotActivetiles().empty();
}

void AlbumsController::AddSeenAlbums() {
    for (auto& album : Model->GetAlbums(AlbumsFilter::FEATURED)) {
        Badges()->AddSeen(SEEN_ALBUMS_BADGE_CATEGORY, album->Dto->Id, /*force=*/true);
    }
    LobbyFooterCounterChangeEvent::Raise(FooterTab::BOARDS, GetHomeLobbyPipNumber());
}

void AlbumsController::SetCardNew(CardModel& card, bool isNew) {
    const bool wasNew = std::exchange(card.IsNew, isNew);
    // Badges are written only when the flag really changes, so repeated calls cost nothing.
    if (wasNew == isNew) return;
    if (isNew) {
        Badges()->AddPending(COLLECTIONS_IS_NEW_CARD_BADGE_CATEGORY, card.CommodityKey());
    } else {
        Badges()->AddSeen(COLLECTIONS_IS_NEW_CARD_BADGE_CATEGORY, card.CommodityKey());
    }
}

std::vector<Ref<CompressedImageDto>> AlbumsController::GetPlayerCurrentlyActiveAssets() {
    std::vector<Ref<CompressedImageDto>> images;
    for (auto& album : Model->GetAlbums(AlbumsFilter::FEATURED)) {
        auto& dto = *album->Dto;
        if (Badges()->IsSeen(SEEN_ALBUMS_DOWNLOADED_BADGE_CATEGORY, dto.Id)) continue;
        // The album is used up as soon as its images are returned, so this method must not be
        // called just to look at the list.
        Badges()->AddSeen(SEEN_ALBUMS_DOWNLOADED_BADGE_CATEGORY, dto.Id, /*force=*/true);
        images.insert(images.end(), {dto.BackgroundImage, dto.LogoImage, dto.ThemedCoinIconImage});
        for (auto& book : dto.Sets) {
            images.push_back(book->IconImage);
            for (auto& card : book->Items) images.push_back(card->Image);
        }
    }
    // Images that an album, book or card doesn't have are null, and callers don't get to see them.
    std::erase(images, nullptr);
    return images;
}

}
