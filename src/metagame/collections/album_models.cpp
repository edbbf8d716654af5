/*
 * Builds the album models from the server's records and keeps their amounts in step with the
 * player's inventory. The constructors fix the structure and the goals, and
 * AlbumModel::UpdateAmounts then fills in counts and progress from the cards upwards, notifying
 * the models that have changed. The remaining methods are queries on that state, and several rely
 * on the cards and wildcards being sorted by rarity. CollectionsModel searches and filters across
 * albums, handing out the shared models themselves and not copies.
 */
#include "metagame/collections/album_models.h"

#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

// The rarity is cast from a plain number of the record, so default serves common cards as well as
// any value that the enum doesn't know.
Text GetRarityName(CardRarity rarity) {
    switch (rarity) {
        case CardRarity::RARE: return "RARITY_RARE"_text.Localize();
        case CardRarity::EPIC: return "RARITY_EPIC"_text.Localize();
        case CardRarity::LEGENDARY: return "RARITY_LEGENDARY"_text.Localize();
        default: return "LOOT_BOX_DISCLOSURE_COMMON"_text.Localize();
    }
}

Text LocalizedName(const Text& keyOrText) {
    // The name is passed both as the key and as the text, which covers both kinds of name. An
    // empty one is never looked up.
    return keyOrText.Empty() ? "" : LocalizableString{keyOrText, keyOrText}.Localize();
}

static Cards CardsOf(const std::vector<Ref<CardItemDto>>& items, bool areWildcards) {
    Cards cards;
    for (auto& item : items) cards.push_back(Make<CardModel>(item, areWildcards));
    // The sort is stable, so cards of the same rarity keep the server's order: rarities 3, 1, 2, 1
    // become 1, 1, 2, 3. FindAvailableWildcard depends on this order.
    std::ranges::stable_sort(cards, {}, [](auto& card) { return card->Rarity(); });
    return cards;
}

// UpdateProgress and UpdateCounts return whether anything has changed.
static bool UpdateProgress(ProgressModel& meter, int progress) {
    if (meter.Progress == progress) return false;
    meter.ForceUpdateProgress(progress);
    return true;
}

static bool UpdateCounts(const Cards& cards, Callee<int(const Text&)> amountOf) {
    bool changed = false;
    // The loop goes on after the first change, because each card needs its new count and its own
    // notification.
    for (auto& card : cards) {
        const int count = amountOf(card->CommodityKey());
        const int before = std::exchange(card->Count, count);
        if (before == count) continue;
        changed = true;
        card->RaiseChange();
    }
    return changed;
}

Ref<CardModel> CardModel::MakeOwnedCopy() const {
    // The copy shares the Dto with the original, so GetBookByCard finds the same book for both.
    // The flags for new, duplicate and ad reward start as false.
    auto copy = Make<CardModel>(Dto, IsWildCard);
    copy->Count = 1;
    return copy;
}

BookModel::BookModel(Ref<CardSetDto> dto, Ref<CompressedImageDto> themeCoinImage)
    : Dto(std::move(dto)), ThemeCoinImage(std::move(themeCoinImage)), Cards(CardsOf(Dto->Items, false)) {
    // The initializers above read the member Dto because the parameter has been moved from; this
    // works since Dto is declared before Cards.
    CardsProgress->ProgressGoal = int(Cards.size());
}

int BookModel::RewardQuantity() const {
    // Only the first reward counts, and a book without rewards gives 0.
    return Dto->CompletionRewards.empty() ? 0 : Dto->CompletionRewards[0]->Quantity;
}

bool ThemeCoinRewardModel::UpdateCollected(bool collected) {
    const bool before = std::exchange(Collected, collected);
    if (before == collected) return false;
    RaiseChange();
    return true;
}

// ---- An album ----

AlbumModel::AlbumModel(Ref<CardAlbumDto> dto, int scrapNeeded)
    : Dto(std::move(dto)),
      TimerModel(Make<::Harbix::TimerModel>(Dto->StartTime, Dto->EndTime)),
      AlbumRewards(HarbixRewardModel::CreateRewards(Dto->CompletionRewards)),
      Wildcards(CardsOf(Dto->Wildcards, true)) {
    ScrapProgress->ProgressGoal = scrapNeeded;
    for (auto& tile : Dto->AssociatedTileSet) ThemeCoinRewards.push_back(Make<ThemeCoinRewardModel>(tile));
    for (auto& set : Dto->Sets) {
        Books.push_back(Make<BookModel>(set, Dto->ThemedCoinIconImage));
        // The album's goal is the sum over its books, without wildcards: three books of nine cards
        // give 27.
        CardsProgress->ProgressGoal += int(set->Items.size());
    }
    // The first draw that has a cost supplies both the coin's key and the price. Without one the
    // goal stays 0, and HasCompletedThemedCoins is then false.
    for (auto& [draw, cost] : Dto->GachaDrawsCosts) {
        if (cost.empty()) continue;
        ThemedCoinCommodityKey = cost[0]->CommodityKey;
        ThemedCoinsProgress->ProgressGoal = cost[0]->Quantity;
        break;
    }
}

bool AlbumModel::UpdateAmounts(Callee<int(const Text&)> amountOf) {
    // Changes are collected with |= and not with ||, which would skip the remaining updates once
    // something had changed.
    bool changed = UpdateCounts(Wildcards, amountOf);
    int cardCount = 0;
    for (auto& book : Books) {
        changed |= UpdateCounts(book->Cards, amountOf);
        const auto ownedCount = std::ranges::count_if(book->Cards, [](auto& card) { return card->Owned(); });
        // The result needn't go into changed: the number of owned cards can differ only if a
        // card's count did, and UpdateCounts has already reported that.
        if (UpdateProgress(*book->CardsProgress, int(ownedCount))) book->RaiseChange();
        // Adds up different cards and not copies, so a Count of 3 still adds 1.
        cardCount += book->CardsProgress->Progress;
    }
    changed |= UpdateProgress(*CardsProgress, cardCount);
    changed |= UpdateProgress(*ThemedCoinsProgress, amountOf(ThemedCoinCommodityKey));
    changed |= UpdateProgress(*ScrapProgress, amountOf(Dto->ScrapCommodityKey));
    for (auto& tile : ThemeCoinRewards) changed |= tile->UpdateCollected(amountOf(tile->CommodityKey) > 0);
    // The album is notified last and once, when its books, tiles and totals all have their new
    // values.
    if (changed) RaiseChange();
    return changed;
}

void AlbumModel::SetTileNew(const Text& commodityKey, bool isNew) {
    for (auto& tile : ThemeCoinRewards) {
        if (tile->CommodityKey != commodityKey) continue;
        const bool wasNew = std::exchange(tile->IsNew, isNew);
        // Only the tile is notified, not the album.
        if (wasNew != isNew) tile->RaiseChange();
    }
}

int AlbumModel::GetNumTilesCollected() const {
    return int(std::ranges::count_if(ThemeCoinRewards, [](auto& tile) { return tile->Collected; }));
}

int AlbumModel::CoinsForScrap() const {
    // Whole coins only: 250 scrap at a price of 100 gives 2. The check avoids a division by zero
    // while there is no price.
    return ScrapProgress->ProgressGoal > 0 ? ScrapProgress->Progress / ScrapProgress->ProgressGoal : 0;
}

Cards AlbumModel::AllCards() const {
    Cards cards;
    for (auto& book : Books) cards.insert(cards.end(), book->Cards.begin(), book->Cards.end());
    // Wildcards come last, so FindCard prefers an album's ordinary card if both match.
    cards.insert(cards.end(), Wildcards.begin(), Wildcards.end());
    return cards;
}

Ref<BookModel> AlbumModel::GetBookByCard(const CardModel& card) const {
    // Looks for the card's Dto in the records of each book. A card that no book lists, such as a
    // wildcard, gives null.
    auto found = std::ranges::find_if(
        Books, [&](auto& book) { return std::ranges::count(book->Dto->Items, card.Dto) > 0; });
    return found == Books.end() ? nullptr : *found;
}

Ref<CardModel> AlbumModel::FindAvailableWildcard(const CardModel& card) const {
    // Needs the wildcards sorted by rarity. For an epic card, with no epic wildcard owned but two
    // legendary ones, this stops at the epic one and the next search at the legendary one, which
    // is returned. With none owned, the epic one is returned with its Count of 0.
    const auto firstMatching =
        std::ranges::find_if(Wildcards, [&](auto& wildcard) { return wildcard->Rarity() >= card.Rarity(); });
    const auto firstOwned =
        std::find_if(firstMatching, Wildcards.end(), [](auto& wildcard) { return wildcard->Owned(); });
    if (firstOwned != Wildcards.end()) return *firstOwned;
    return firstMatching != Wildcards.end() ? *firstMatching : nullptr;
}

// ---- All albums ----

Albums CollectionsModel::GetAlbums(AlbumsFilter filter) const {
    auto isIncluded = [filter](const AlbumModel& album) {
        switch (filter) {
            // An upcoming album is neither featured nor past, so only ALL includes it.
            case AlbumsFilter::FEATURED: return !album.TimerModel->IsUpcoming() && !album.IsPastAlbum();
            case AlbumsFilter::PAST: return album.IsPastAlbum();
            case AlbumsFilter::PAST_UNCLAIMED_REWARD: return album.IsPastAlbum() && album.ReadyToClaim();
            default: return true;
        }
    };
    // Filters a copy of the list, so callers may sort or shorten the result without disturbing the
    // model.
    auto albums = Albums;
    std::erase_if(albums, [&](auto& album) { return !isIncluded(*album); });
    return albums;
}

Ref<AlbumModel> CollectionsModel::FindAlbum(Callee<bool(const AlbumModel&)> matches) const {
    auto album = std::ranges::find_if(Albums, [&](auto& album) { return matches(*album); });
    return album == Albums.end() ? nullptr : *album;
}

Ref<AlbumModel> CollectionsModel::GetAlbum(const Text& id) const {
    return FindAlbum([&](auto& album) { return album.Dto->Id == id; });
}

Ref<AlbumModel> CollectionsModel::FindAlbumByReward(const Text& tileKey) const {
    return FindAlbum(
        [&](auto& album) { return std::ranges::count(album.Dto->AssociatedTileSet, tileKey) > 0; });
}

std::pair<Ref<AlbumModel>, Ref<CardModel>> CollectionsModel::FindCard(
    Text CollectionsItemDto::* member, const Text& value) const {
    for (auto& album : Albums) {
        for (auto& card : album->AllCards()) {
            // The caller picks the field to compare, so one search serves every Text member of the
            // record. The first match in album order wins.
            if ((*card->Dto).*member == value) return {album, card};
        }
    }
    return {};
}

bool CollectionsModel::HasEnoughThemedCoins() const {
    return bool(FindAlbum([](auto& album) { return album.HasCompletedThemedCoins(); }));
}

}
