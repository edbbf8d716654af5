// The albums as the client shows them. An album contains books, and a book contains cards. Cards, wildcards,
// scrap and coins are commodities: the models take their amounts from the player's inventory, whenever it has
// changed (AlbumsController::RefreshProgresses).
#pragma once
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/shell/progress_model.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/records/cards.h"

namespace Lexaro {

enum class CardRarity : int32_t { COMMON = 1, RARE = 2, EPIC = 3, LEGENDARY = 4 };
ENUM_NAMES(CardRarity, COMMON, RARE, EPIC, LEGENDARY)

Text GetRarityName(CardRarity rarity);
// For names from the server, which are either a localization key or the text itself.
Text LocalizedName(const Text& keyOrText);

struct CardModel : ModelBase {
    const Ref<CardItemDto> Dto;
    const bool IsWildCard;
    // How many the player has. At most 1 for a card, because the server turns duplicates into scrap.
    int Count = 0;
    bool IsNew = false;
    // Set only in the copies that show which cards a pack contained.
    bool IsDuplicate = false, IsAdReward = false;

    CardModel(Ref<CardItemDto> dto, bool isWildCard) : Dto(std::move(dto)), IsWildCard(isWildCard) {}
    Ref<CardModel> MakeOwnedCopy() const;  // a copy with a Count of 1

    const Text& CommodityKey() const { return Dto->CommodityKey; }
    CardRarity Rarity() const { return CardRarity(Dto->Rarity); }
    bool Owned() const { return Count > 0; }
};
using Cards = std::vector<Ref<CardModel>>;

struct BookModel : ModelBase {
    const Ref<CardSetDto> Dto;
    const Ref<CompressedImageDto> ThemeCoinImage;
    Lexaro::Cards Cards;  // common cards first
    const Ref<ProgressModel> CardsProgress = Make<ProgressModel>();
    bool Claimed = false;

    BookModel(Ref<CardSetDto> dto, Ref<CompressedImageDto> themeCoinImage);
    int RewardQuantity() const;  // how many of the album's coins a complete book brings
    bool ReadyToClaim() const { return CardsProgress->IsComplete() && !Claimed; }
};

// A tile that the player can win with an album's coins.
struct ThemeCoinRewardModel : ModelBase {
    Text CommodityKey;
    bool Collected = false;
    bool IsNew = false;  // the player has won it, but not looked at it yet

    explicit ThemeCoinRewardModel(Text commodityKey, bool collected = false)
        : CommodityKey(std::move(commodityKey)), Collected(collected) {}
    bool UpdateCollected(bool collected);  // returns whether the value has changed
};

struct AlbumModel : ModelBase {
    const Ref<CardAlbumDto> Dto;
    const Ref<::Harbix::TimerModel> TimerModel;
    std::vector<Ref<HarbixRewardModel>> AlbumRewards;
    std::vector<Ref<ThemeCoinRewardModel>> ThemeCoinRewards;
    std::vector<Ref<BookModel>> Books;
    Cards Wildcards;  // common wildcards first
    Text ThemedCoinCommodityKey;
    const Ref<ProgressModel> CardsProgress = Make<ProgressModel>();
    const Ref<ProgressModel> ThemedCoinsProgress = Make<ProgressModel>();  // towards the price of one draw
    const Ref<ProgressModel> ScrapProgress = Make<ProgressModel>();  // towards the price of one coin
    bool Claimed = false;

    AlbumModel(Ref<CardAlbumDto> dto, int scrapNeeded);
    // Asks `amountOf` how many of each commodity the player has, and notifies the views of each model that
    // has changed. Returns whether anything has changed.
    bool UpdateAmounts(Callee<int(const Text& commodityKey)> amountOf);

    Text Name() const { return LocalizedName(Dto->Name); }
    bool IsPastAlbum() const { return TimerModel->HasExpired(); }
    bool HasCompletedThemedCoins() const {
        return ThemedCoinsProgress->ProgressGoal > 0 && ThemedCoinsProgress->IsComplete();
    }
    bool HasGrandReward() const { return !Books.empty() && CardsProgress->IsComplete() && !Claimed; }
    bool ReadyToClaim() const { return HasGrandReward() || HasCompletedThemedCoins(); }
    void SetTileNew(const Text& commodityKey, bool isNew);
    int GetNumTilesCollected() const;
    bool GetAllCollected() const { return GetNumTilesCollected() == std::ssize(ThemeCoinRewards); }
    int CoinsForScrap() const;  // how many coins the player can get for the scrap

    Cards AllCards() const;  // including the wildcards
    Ref<BookModel> GetBookByCard(const CardModel& card) const;
    // The most common wildcard that can become this card, preferably one that the player has. May be null.
    Ref<CardModel> FindAvailableWildcard(const CardModel& card) const;
};
using Albums = std::vector<Ref<AlbumModel>>;

enum class AlbumsFilter : int32_t { FEATURED = 0, PAST = 1, PAST_UNCLAIMED_REWARD = 2, ALL = 3 };
ENUM_NAMES(AlbumsFilter, FEATURED, PAST, PAST_UNCLAIMED_REWARD, ALL)

struct CollectionsModel : ModelBase {
    Lexaro::Albums Albums;
    // Towards the price of one draw. The goal is 0 until the server has sent the price.
    const Ref<ProgressModel> MasterCoins = Make<ProgressModel>();

    Lexaro::Albums GetAlbums(AlbumsFilter filter) const;
    Ref<AlbumModel> FindAlbum(Callee<bool(const AlbumModel&)> matches) const;  // the first one, or null
    Ref<AlbumModel> GetAlbum(const Text& id) const;
    Ref<AlbumModel> FindAlbumByReward(const Text& tileKey) const;
    // Finds the card or wildcard whose `member` has this value, and its album. Both may be null.
    std::pair<Ref<AlbumModel>, Ref<CardModel>> FindCard(
        Text CollectionsItemDto::* member, const Text& value) const;

    bool HasEnoughThemedCoins() const;  // for a draw from any album
    bool HasEnoughMasterCoins() const { return MasterCoins->ProgressGoal > 0 && MasterCoins->IsComplete(); }
};

}
