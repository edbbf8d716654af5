// An album holds books, and each book cards. Cards, wildcards, scrap and coins are commodities: the models mirror the inventory.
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
Text LocalizedName(const Text& keyOrText);  // a manifest may give either

struct CardModel : ModelBase {
    const Ref<CardItemDto> Dto;
    const bool IsWildCard;
    int Count = 0;  // that the player has: of a card one at most, since duplicates become scrap
    bool IsNew = false;
    bool IsDuplicate = false, IsAdReward = false;  // of a copy that has just come out of a pack

    CardModel(Ref<CardItemDto> dto, bool isWildCard) : Dto(std::move(dto)), IsWildCard(isWildCard) {}
    Ref<CardModel> OwnedCopy() const;

    const Text& CommodityKey() const { return Dto->CommodityKey; }
    CardRarity Rarity() const { return CardRarity(Dto->Rarity); }
    bool Owned() const { return Count > 0; }
};
using Cards = std::vector<Ref<CardModel>>;

struct BookModel : ModelBase {
    const Ref<CardSetDto> Dto;
    const Ref<CompressedImageDto> ThemeCoinImage;
    Lexaro::Cards Cards;  // the commonest first
    const Ref<ProgressModel> CardsProgress = Make<ProgressModel>();
    bool Claimed = false;

    BookModel(Ref<CardSetDto> dto, Ref<CompressedImageDto> themeCoinImage);
    int RewardQuantity() const;  // of the album's coins
    bool ReadyToClaim() const { return CardsProgress->IsComplete() && !Claimed; }
};

// A tile that an album's coins may win.
struct ThemeCoinRewardModel : ModelBase {
    Text CommodityKey;
    bool Collected = false;
    bool IsNew = false;  // just won, and not looked at

    explicit ThemeCoinRewardModel(Text commodityKey, bool collected = false)
        : CommodityKey(std::move(commodityKey)), Collected(collected) {}
    bool UpdateCollected(bool collected);  // whether that is news
};

struct AlbumModel : ModelBase {
    const Ref<CardAlbumDto> Dto;
    const Ref<::Harbix::TimerModel> TimerModel;
    std::vector<Ref<HarbixRewardModel>> AlbumRewards;
    std::vector<Ref<ThemeCoinRewardModel>> ThemeCoinRewards;
    std::vector<Ref<BookModel>> Books;
    Cards Wildcards;  // the commonest first
    Text ThemedCoinCommodityKey;
    const Ref<ProgressModel> CardsProgress = Make<ProgressModel>();
    const Ref<ProgressModel> ThemedCoinsProgress = Make<ProgressModel>();  // towards one draw
    const Ref<ProgressModel> ScrapProgress = Make<ProgressModel>();  // towards one coin
    bool Claimed = false;

    AlbumModel(Ref<CardAlbumDto> dto, int scrapNeeded);
    // whether anything has changed; what has, tells who follows it
    bool Refresh(Callee<int(const Text& commodityKey)> owned);

    Text Name() const { return LocalizedName(Dto->Name); }
    bool IsPastAlbum() const { return TimerModel->HasExpired(); }
    bool HasCompletedThemedCoins() const {
        return ThemedCoinsProgress->ProgressGoal > 0 && ThemedCoinsProgress->IsComplete();
    }
    bool HasGrandReward() const { return !Books.empty() && CardsProgress->IsComplete() && !Claimed; }
    bool ReadyToClaim() const { return HasGrandReward() || HasCompletedThemedCoins(); }
    void MarkTile(const Text& commodityKey, bool isNew);
    int GetNumTilesCollected() const;
    bool GetAllCollected() const { return GetNumTilesCollected() == std::ssize(ThemeCoinRewards); }
    int ScrapCoins() const;  // that its scrap is worth

    Cards AllCards() const;  // and the wildcards
    Ref<BookModel> GetBookByCard(const CardModel& card) const;
    // The commonest that can become this card and that the player has; else the commonest that could; else null.
    Ref<CardModel> FindAvailableWildcard(const CardModel& card) const;
};
using Albums = std::vector<Ref<AlbumModel>>;

enum class AlbumsFilter : int32_t { FEATURED = 0, PAST = 1, PAST_UNCLAIMED_REWARD = 2, ALL = 3 };
ENUM_NAMES(AlbumsFilter, FEATURED, PAST, PAST_UNCLAIMED_REWARD, ALL)

struct CollectionsModel : ModelBase {
    Lexaro::Albums Albums;
    // towards one draw; without a goal until its price is known
    const Ref<ProgressModel> MasterCoins = Make<ProgressModel>();

    Lexaro::Albums GetAlbums(AlbumsFilter filter) const;
    Ref<AlbumModel> FindAlbum(Callee<bool(const AlbumModel&)> fits) const;  // the first, or null
    Ref<AlbumModel> GetAlbum(const Text& id) const;
    Ref<AlbumModel> FindAlbumByReward(const Text& tileKey) const;
    // or a wildcard
    std::pair<Ref<AlbumModel>, Ref<CardModel>> FindCard(
        Text CollectionsItemDto::* by, const Text& value) const;

    bool HasEnoughThemedCoins() const;
    bool HasEnoughMasterCoins() const { return MasterCoins->ProgressGoal > 0 && MasterCoins->IsComplete(); }
};

}
