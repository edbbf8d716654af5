/*
 * Builds albums, card packs, tiles and pack events from collections.json and its calendars, and
 * handles what players do with them. A Catalogue is made anew where it is needed, and holds the
 * albums of the current and earlier rounds. Packs exist twice, as a commodity in the inventory and
 * as a row in card_packs whose state moves from Owned to Opened, perhaps by way of InInbox; the
 * functions for packs have to keep the two in step. Dealer turns a pack into cards or scrap,
 * ClaimCompletion rewards complete books and albums, and coins buy tiles.
 */
#include "server/economy/collections.h"

#include "base/guid.h"
#include "base/unicode.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/records/card_configuration.h"
#include "metagame/api/records/cards.h"
#include "metagame/api/records/collection_routes.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/gacha.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/pack_mania.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/tree_climb.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/inventory_extra_data.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/triggers/api/rules_hold.h"
#include "server/core/content.h"
#include "server/core/site.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"
#include "server/modes/calendar.h"
#include "server/social/inbox.h"

namespace Lexaro::Server {

namespace {

using Line = Ref<LineItemAdjustmentDto>;
using Cards = std::vector<Ref<CardItemDto>>;

constexpr const char* DrawKey = "single";
constexpr const char* MasterGachaId = "master";
// Indexed by the number of a pack's type, so the order has to match that enum. The names are part
// of commodity keys such as CardPack.Gold; after a change here, OwnedPacks would no longer find
// packs with the old name.
constexpr const char* TierNames[] = {"Bronze", "Silver", "Gold", "Diamond"};

Ref<CompressedImageDto> PictureNamed(const Text& name) {
    auto picture = Make<CompressedImageDto>();
    picture->OriginalUrl = Service<Site>()->PictureAddress(ToLower(name));
    return picture;
}

// Returns the element whose member has this value. If there is none, the request fails
// with this error.
template <class T, class Member>
Ref<T> FindOrThrow(
    const std::vector<Ref<T>>& elements, Member member, const Text& value, const Ref<Error>& error) {
    auto found = std::ranges::find(elements, value, [&](auto& it) { return (*it).*member; });
    if (found == elements.end()) throw CommonException(error);
    // Returns a Ref of its own, so the element stays alive even when callers pass a temporary
    // vector, such as Catalogue().albums or the result of CardsOf.
    return *found;
}

// Draws one of the options at random. Their weights are their odds.
template <class T, class Weight>
const T& DrawWeighted(const std::vector<T>& options, Weight weight) {
    // With weights of 70, 20 and 10 and a random number of 0.75, weightLeft starts at 75, falls to
    // 5 after the first option and to -15 at the second, which is drawn. An option of weight 0
    // can't be the one that makes it negative, so it is never drawn. An empty list, or weights
    // that are all 0, lead to the exception.
    double weightLeft = 0;
    for (auto& option : options) weightLeft += weight(*option);
    weightLeft *= ThreadSafeRandom::Random().NextDouble();
    for (auto& option : options) {
        weightLeft -= weight(*option);
        if (weightLeft < 0) return option;
    }
    throw InvalidOperation("There is nothing to draw from");
}

// ---- The contents of collections.json ----

Text CoinKeyOf(const CardAlbumDto& album) {
    return "ThemedCoin." + album.Id;
}

Cards CardsOf(const CardAlbumDto& album) {
    Cards cards;
    // Wildcards aren't in the books, so they are missing here, and completing an album doesn't
    // take them.
    for (auto& book : album.Sets) cards.insert(cards.end(), book->Items.begin(), book->Items.end());
    return cards;
}

struct AlbumRules : Record {
    Text Id;
    OrderedMap<Text, int> Rewards;
    // DrawTile picks from these. Once the album is no longer the current one, DrawMasterTiles can
    // offer them, too.
    std::vector<Text> Tiles;
    OrderedMap<Text, OrderedMap<Text, int>> Books;  // the rarity of each card in each book

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(AlbumRules, Id = 1, Rewards = 2, Tiles = 3, Books = 4);

struct MasterRules : Record {
    int Coins = 0, Choices = 0, ReRolls = 0, ReRollGems = 0, ReRollIncrement = 0;
    std::vector<Text> ExtraTiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(MasterRules, Coins = 1, Choices = 2, ReRolls = 3, ReRollGems = 4, ReRollIncrement = 5, ExtraTiles = 6);

struct ManiaRules : Record {
    Ref<Server::Calendar> Calendar;
    std::vector<Ref<VureDuvidTimedEventDto>> Events;
    std::vector<Ref<VureDuvidFixedEventDto>> Fixed;  // these always run in one place, such as an arena

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(ManiaRules, Calendar = 1, Events = 2, Fixed = 3);

struct CollectionsFile : Record {
    Ref<Server::Calendar> Calendar;
    // The first two are amounts of an album's own coins: a complete book earns one, and a tile
    // costs the other. WildcardPercent is the chance of a wildcard for each card dealt from a
    // pack, provided that a wildcard would be of use.
    int CoinsForABook = 0, CoinsForATile = 0, WildcardPercent = 0;
    std::vector<Ref<AlbumRules>> Albums;
    Ref<MasterRules> Master;
    Ref<ManiaRules> PackMania;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(CollectionsFile, Calendar = 1, CoinsForABook = 2, CoinsForATile = 3, WildcardPercent = 4, Albums = 5,
    Master = 6, PackMania = 7);

void CheckCollections(CollectionsFile& read) {
    // With 0 choices DrawMasterTiles would offer nothing, and PackMania() reads its rules without
    // a test.
    const bool hasChoices = read.Master && read.Master->Choices > 0;
    if (!hasChoices || !read.PackMania) throw FormatError("it needs PackMania, and Master with Choices");
    for (auto& album : read.Albums) {
        // Without books, an album has no cards: ClaimCompletion would find none missing and give
        // its prize to everybody, and Dealer would have nothing to draw.
        if (album->Books.Empty()) throw FormatError(Concat(album->Id, " needs Books"));
    }
    CheckCalendar(read);
    CheckEvents(read.Albums);
    auto& mania = *read.PackMania;
    if (!mania.Events.empty()) CheckCalendar(mania);
    TakeTurns("albums", *read.Calendar, read.Albums, &AlbumRules::Id);
    if (mania.Events.empty()) return;
    // These events have the same name, but different prizes.
    TakeTurns("pack mania", *mania.Calendar, mania.Events, [](auto& event) { return ToJson(event); });
}

const Content<CollectionsFile> collectionsFile{"collections.json", CheckCollections};

class Catalogue {
public:
    Catalogue();

    const CollectionsFile& file = *collectionsFile;
    std::vector<Ref<CardAlbumDto>> albums;  // the current one, then those before it
    std::vector<Ref<CardItemPackDto>> AllPacks() const;

    Ref<CardAlbumDto> FindAlbum(const Text& id) const {
        return FindOrThrow(albums, &CardAlbumDto::Id, id, Errors::Collections::AlbumNotFound(id));
    }

private:
    Ref<CardAlbumDto> ReadAlbum(const AlbumRules& rules, const Round& round) const;
};

Catalogue::Catalogue() {
    // Goes back from the current round until there are as many albums as the file lists. With
    // three albums and round 7 current, rounds 7, 6 and 5 are read. The current one must come
    // first: AllPacks takes the first for the wild packs, and WinnableTiles skips it.
    for (int number = file.Calendar->Current().Number; albums.size() < file.Albums.size(); --number) {
        const Round round = file.Calendar->RoundNumbered(number);
        albums.push_back(ReadAlbum(*round.PickFrom(file.Albums), round));
    }
}

Ref<CardItemDto> MakeCard(const Text& id, int rarity) {
    auto card = Make<CardItemDto>();
    card->Id = id;
    // CardRarity gets the id back by cutting the key at its first dot, so the prefix mustn't
    // contain another one.
    card->CommodityKey = "CollectionsItem." + id;
    card->Rarity = rarity;
    return card;
}

Ref<CardAlbumDto> Catalogue::ReadAlbum(const AlbumRules& rules, const Round& round) const {
    auto album = Make<CardAlbumDto>();
    const Text id = album->Id = album->GachaKey = rules.Id;
    album->Name = "ALBUM:" + id;
    album->StartTime = round.Start;
    album->EndTime = round.End;
    album->ScrapCommodityKey = "Scrap." + id;
    album->LogoImage = PictureNamed("logo_" + id);
    album->BackgroundImage = PictureNamed("cover_" + id);
    album->ThemedCoinIconImage = PictureNamed("coin_" + id);
    album->GachaDrawsCosts.Add(DrawKey, {LineOf(CoinKeyOf(*album), file.CoinsForATile)});
    album->AssociatedTileSet = rules.Tiles;
    for (auto& [key, quantity] : rules.Rewards) album->CompletionRewards.push_back(LineOf(key, quantity));
    // One wildcard for each rarity, such as "CollectionsItem.wild.Ocean.3". They are made even for
    // rarities that no card of the album has.
    for (int rarity = 1; rarity <= int(MetagameRarity::LEGENDARY); ++rarity) {
        album->Wildcards.emplace_back(MakeCard(Concat("wild.", id, ".", rarity), rarity))->CardItemTypeDto =
            CardItemTypeDto::Wildcard;
    }
    for (auto& [name, cards] : rules.Books) {
        auto& book = *album->Sets.emplace_back(Make<CardSetDto>());
        book.Id = name;
        book.Name = "BOOK:" + name;
        book.CompletionRewards = {LineOf(CoinKeyOf(*album), file.CoinsForABook)};
        for (auto& [cardId, rarity] : cards) {
            auto& card = *book.Items.emplace_back(MakeCard(cardId, rarity));
            card.Name = "CARD:" + cardId;
            // Each card overwrites the book's icon, so the book ends up with the picture of its
            // last card.
            book.IconImage = card.Image = PictureNamed("card_" + cardId);
        }
    }
    return album;
}

// "CardPack.Gold.Ocean" holds cards of the album "Ocean". "CardPack.Gold" is a wild pack, and holds cards of
// the current album.
std::vector<Ref<CardItemPackDto>> Catalogue::AllPacks() const {
    std::vector<Ref<CardItemPackDto>> packs;
    const auto config = Settings::CardPackRules();
    for (auto& tier : config->Types) {
        const Text wild = Concat("CardPack.", TierNames[int(tier->Type)]);
        auto add = [&](const Text& key, const CardAlbumDto& album) -> auto& {
            auto& pack = *packs.emplace_back(Make<CardItemPackDto>());
            pack.ItemPackId = pack.CommodityKey = key;
            pack.Name = "COMMODITY_NAME:" + wild;
            pack.CardAlbumId = album.Id;
            pack.Type = tier->Type;
            pack.ItemCount = tier->NumberOfCards;
            pack.GrantedRarity = tier->GrantedRarity;
            // In content/server/features/cosmetics.json, these features say where packs can be won.
            pack.RelatedFeaturesIds = {310, 312, 313};
            return pack;
        };
        for (auto& album : albums) add(Concat(wild, ".", album->Id), *album);
        // The wild key is resolved whenever a catalogue is made. A "CardPack.Gold" that stays
        // unopened until the next album begins therefore holds cards of that new album.
        auto& pack = add(wild, *albums.at(0));
        pack.IsWildPack = true;
        pack.OverwriteCardPackId = Concat(wild, ".", pack.CardAlbumId);
    }
    return packs;
}

// ---- Albums ----

Ref<Response> ListAlbums(Call&) {
    auto answer = Make<CardAlbumsManifestResponse>();
    answer->Albums = Catalogue().albums;
    return Response::Success<CardAlbumsManifestResponse>(answer);
}

Ref<Response> ListAlbumProgress(Call& call) {
    auto answer = Make<CardPlayerAlbumsResponse>();
    // The order by album keeps an album's rows together, so comparing with the last entry is
    // enough to know when a new one starts.
    for (auto& row : call.database.Run(
             "SELECT album, book FROM album_claims WHERE user = ? ORDER BY album", {call.userId})) {
        const Text album = row[0].As<Text>();
        const Text book = row[1].As<Text>();
        if (answer->Albums.empty() || answer->Albums.back()->AlbumId != album) {
            answer->Albums.emplace_back(Make<CollectionsPlayerAlbumDto>())->AlbumId = album;
        }
        // ClaimCompletion stores an empty book for the prize of the whole album.
        if (book.Empty()) {
            answer->Albums.back()->ClaimedAlbumRewards = true;
        } else {
            answer->Albums.back()->ClaimedSetRewardsSetIds.push_back(book);
        }
    }
    return Response::Success<CardPlayerAlbumsResponse>(answer);
}

// Gives the prize for a complete book if the route names one, otherwise the prize for the complete album.
Ref<Response> ClaimCompletion(Call& call) {
    namespace Refusal = Errors::Collections;
    // Earlier albums are found as well, so their prizes can still be claimed.
    const auto album = Catalogue().FindAlbum(call.pathArguments[0]);
    const auto book = call.pathArguments.size() > 1
        ? FindOrThrow(album->Sets, &CardSetDto::Id, call.pathArguments[1],
              Refusal::SetNotFound(call.pathArguments[1]))
        : nullptr;
    Trade trade(call);
    // The cards are just counted, not taken. This comes before the insert, so a claim made too
    // early leaves no row that would block a later one.
    const bool isAnyMissing = std::ranges::any_of(book ? book->Items : CardsOf(*album),
        [&](auto& card) { return trade.CountOf(card->CommodityKey) < 1; });
    if (isAnyMissing) return Response::Failure(Refusal::NotEnoughItemCommodityClaimReward(album->Id));
    // The insert is both test and record: RETURNING yields a row if the claim is new, and none if
    // it is there already. With a separate query first, two requests at once could both pass.
    const bool isClaimed = call.database
                               .Run("INSERT OR IGNORE INTO album_claims VALUES (?, ?, ?) RETURNING user",
                                   {call.userId, album->Id, book ? book->Id : ""})
                               .empty();
    if (isClaimed) {
        return Response::Failure(book ? Refusal::SetRewardsAlreadyClaimed(book->Id)
                                      : Refusal::AlbumRewardsAlreadyClaimed(album->Id));
    }
    for (auto& reward : book ? book->CompletionRewards : album->CompletionRewards) {
        trade.Give(reward->CommodityKey, reward->Quantity);
    }
    return trade.ToResponse();
}

Ref<Response> RedeemScrap(Call& call) {
    namespace Refusal = LexaroErrors::Collections;
    const auto album = FindOrThrow(Catalogue().albums, &CardAlbumDto::ScrapCommodityKey,
        call.pathArguments[0], Refusal::ScrapNotAssociatedToAlbum);
    const int scrapPerCoin = Settings::ScrapRules()->ScrapAmountToRedeem;
    Trade trade(call);
    // Only whole coins count: 250 scrap at 100 a coin gives 2 coins, takes 200 and leaves 50. A
    // rate of 0 in the settings gives 0 coins instead of a division by zero.
    const int coins = scrapPerCoin > 0 ? trade.CountOf(album->ScrapCommodityKey) / scrapPerCoin : 0;
    if (coins < 1) return Response::Failure(Refusal::NotEnoughScrapToRedeem);
    trade.Take(album->ScrapCommodityKey, coins * scrapPerCoin);
    trade.Give(CoinKeyOf(*album), coins);
    return trade.ToResponse();
}

Ref<Response> ExchangeWildcard(Call& call) {
    namespace Refusal = LexaroErrors::Collections;
    const auto request = call.Body<WildcardExchangeRequest>();
    const Catalogue catalogue;
    for (auto& album : catalogue.albums) {
        auto wildcard = std::ranges::find(
            album->Wildcards, request->WildcardCommodityKey, [](auto& it) { return it->CommodityKey; });
        if (wildcard == album->Wildcards.end()) continue;
        auto card = FindOrThrow(CardsOf(*album), &CardItemDto::CommodityKey, request->PickedCardCommodityKey,
            Refusal::CardsDoNotBelongToSameCollectionAlbum);
        // A wildcard of rarity 3 can become a card of rarity 1, 2 or 3, but not 4.
        // IsAnyCardMissing applies the same limit when wildcards are dealt.
        if (card->Rarity > (*wildcard)->Rarity) {
            return Response::Failure(Refusal::PickedCardRarityHigherThanWildcard);
        }
        Trade trade(call);
        if (trade.CountOf(card->CommodityKey) > 0) {
            return Response::Failure(Refusal::WildCardExchangeNotAllowed);
        }
        trade.Take(request->WildcardCommodityKey, 1, Refusal::WildCardExchangeNotAllowed);
        trade.Give(card->CommodityKey, 1);
        auto answer = Make<WildcardExchangeResponse>();
        answer->Inventory = trade.Receipt();
        return Response::Success<WildcardExchangeResponse>(answer);
    }
    return Response::Failure(Refusal::NonCollection);
}

// ---- Packs ----

// Kept in the column `state` of the table card_packs.
enum PackState { Owned, InInbox, Opened, VideoWatched };

Ref<Response> ListPacks(Call&) {
    auto answer = Make<CardItemPacksManifestResponse>();
    answer->ItemPacks = Catalogue().AllPacks();
    return Response::Success<CardItemPacksManifestResponse>(answer);
}

// The unopened packs of the player, except for those of albums that collections.json no longer has.
std::vector<Text> OwnedPacks(Call& call) {
    const auto packs = Catalogue().AllPacks();
    std::vector<Text> ids;
    for (auto& row :
        call.database.Run("SELECT id, key FROM card_packs WHERE user = ? AND state = ? ORDER BY rowid",
            {call.userId, int(Owned)})) {
        // Dealer throws for a key that the catalogue lacks, so one leftover pack would keep the
        // player from opening the others.
        if (std::ranges::count(packs, row[1].As<Text>(), [](auto& pack) { return pack->CommodityKey; })) {
            ids.push_back(row[0].As<Text>());
        }
    }
    return ids;
}

// Changes the state of a pack and returns its commodity's key. Returns nothing if the player has no such pack
// in the state `from`.
Text ChangePackState(Call& call, const Text& id, PackState from, PackState to) {
    // Test and change are one statement, so of two requests for the same pack just one gets the
    // key. The condition on the user keeps players from changing packs of others.
    const auto rows = call.database.Run(
        "UPDATE card_packs SET state = ? WHERE id = ? AND user = ? AND state = ? RETURNING key",
        {int(to), id, call.userId, int(from)});
    return rows.empty() ? Text() : rows[0][0].As<Text>();
}

// Draws the cards of one pack.
class Dealer {
public:
    Dealer(const Catalogue& catalogue, const Text& packKey, Trade& trade)
        : pack(FindOrThrow(catalogue.AllPacks(), &CardItemPackDto::CommodityKey, packKey,
              LexaroErrors::Collections::CollectionsItemPackNotFound(packKey))),
          _album(catalogue.FindAlbum(pack->CardAlbumId)),
          _wildcardPercent(catalogue.file.WildcardPercent),
          _trade(trade) {}

    // Has to be declared before _album and _tier: members are initialised in the order of their
    // declaration, and these two are looked up from the pack.
    const Ref<CardItemPackDto> pack;

    // Gives the player the cards of the pack, and returns their ids. The last card is at least of the rarity
    // that the pack promises.
    std::vector<Text> DealCards() {
        std::vector<Text> ids;
        for (int cardsLeft = pack->ItemCount; cardsLeft > 0; --cardsLeft) {
            const bool isLast = cardsLeft == 1;
            // If a pack of 5 promises rarity 3, the first four cards can be of any rarity from
            // COMMON up; for the last, rarities 1 and 2 weigh 0. The outer max covers a pack that
            // promises nothing: COMMON is the lowest in any case.
            const auto minRarity =
                std::max(MetagameRarity::COMMON, isLast ? pack->GrantedRarity : MetagameRarity::COMMON);
            auto weigh = [&](auto& it) { return it.Rarity >= minRarity ? it.Weight : 0; };
            // The weights belong to the pack's tier and not to the album, which may have no cards
            // of the rarity drawn.
            const auto rarity = ClosestInAlbum(DrawWeighted(_tier->RarityWeights, weigh)->Rarity);
            // Next(100) gives 0 to 99, so a WildcardPercent of 10 hits on 10 of 100 numbers. Even
            // then the card is an ordinary one if the player couldn't exchange the wildcard for
            // anything.
            const bool isWild =
                ThreadSafeRandom::Random().Next(100) < _wildcardPercent && IsAnyCardMissing(rarity);
            // The id is listed even if the player got scrap instead of the card.
            ids.push_back(DealCard(rarity, isWild)->Id);
        }
        return ids;
    }
    bool HasVideoBonus() const { return !_tier->AdRewardsOptionConfigs.empty(); }
    // Gives the player the cards for a video. Those that the player has already are listed,
    // too, with a quantity of 0.
    void DealVideoBonus() {
        // The option is drawn first, and fixes the rarity of the bonus; how many cards there are
        // is a second draw, from the option's own quantities.
        auto& option = *DrawWeighted(_tier->AdRewardsOptionConfigs, [](auto& it) { return it.OptionWeight; });
        const int quantity =
            DrawWeighted(option.QuantityOptions, [](auto& it) { return it.Weight; })->Quantity;
        for (int cardsLeft = quantity; cardsLeft > 0; --cardsLeft) {
            DealCard(ClosestInAlbum(option.Rarity), /*isWild=*/false, /*nameDuplicates=*/true);
        }
    }

private:
    // Whether the player could exchange a wildcard of this rarity: a card is missing that is no rarer.
    bool IsAnyCardMissing(MetagameRarity maxRarity) {
        return std::ranges::any_of(CardsOf(*_album), [&](auto& card) {
            return card->Rarity <= int(maxRarity) && _trade.CountOf(card->CommodityKey) < 1;
        });
    }
    // Returns this rarity if the album has such cards. Otherwise, rarer cards take their place, so that the
    // pack still keeps its promise. If there are none, the album's rarest cards do.
    MetagameRarity ClosestInAlbum(MetagameRarity rarity) const {
        auto closest = MetagameRarity::UNDEFINED;
        for (auto& card : CardsOf(*_album)) {
            const auto other = MetagameRarity(card->Rarity);
            // Below the wanted rarity, the higher is better; once it is reached, the lower. With
            // cards of rarity 1, 2 and 4, a wish for 3 goes through 1 and 2 and stays at 4, a wish
            // for 2 stops at 2, and a wish for 5 ends at 4. The order of the cards doesn't matter.
            const bool isCloser = closest < rarity ? other > closest : other >= rarity && other < closest;
            if (isCloser) closest = other;
        }
        return closest;
    }
    // Gives the player a random card of this rarity, or scrap if the player has that card already.
    Ref<CardItemDto> DealCard(MetagameRarity rarity, bool isWild, bool nameDuplicates = false) {
        Cards candidates = isWild ? _album->Wildcards : CardsOf(*_album);
        std::erase_if(candidates, [&](auto& card) { return card->Rarity != int(rarity); });
        const auto card = DrawWeighted(candidates, [](auto&) { return 1; });
        // Wildcards are given even if the player has some, as they can pile up and be exchanged
        // one at a time.
        if (isWild || _trade.CountOf(card->CommodityKey) < 1) {
            _trade.Give(card->CommodityKey, 1);
            return card;
        }
        // A quantity of 0 adds no card, but has it listed. DealCards doesn't ask for this, as it
        // returns the ids itself.
        if (nameDuplicates) _trade.Give(card->CommodityKey, 0);
        for (auto& rate : _scrap->ScrapRedeemRates) {
            if (rate->CardRarity == rarity) _trade.Give(_album->ScrapCommodityKey, rate->ScrapAmount);
        }
        return card;
    }

    const Ref<CardAlbumDto> _album;
    const Ref<CardItemPackTypeConfig> _tier = Settings::CardPackRules()->ConfigOf(pack->Type);
    const Ref<CollectionsScrapConfig> _scrap = Settings::ScrapRules();
    const int _wildcardPercent;
    Trade& _trade;
};

// Takes a pack from the player and returns its commodity's key. If the pack has gone to the inbox in the
// meantime, it is taken from there.
Text RemovePack(Call& call, const Text& id, Trade& trade) {
    if (const Text key = ChangePackState(call, id, Owned, Opened); !key.Empty()) {
        // While the pack is Owned, the inventory counts it as a commodity, so both have to go.
        trade.Take(key, 1);
        return key;
    }
    // SendToInbox has taken the commodity out of the inventory already, so nothing is taken here
    // but the inbox entry. If that stayed, its reward could be collected on top of the cards.
    const Text key = ChangePackState(call, id, InInbox, Opened);
    if (key.Empty() || !WithdrawFromInbox(call.database, call.userId, id)) {
        throw CommonException(LexaroErrors::CardCollections::OwnedCardPackAlreadyClaimed);
    }
    return key;
}

// When a player opens packs for the first time, the free pack is given and opened, too. So are all other
// packs that the player has collected so far.
void AddFirstPacks(Call& call, std::vector<Text>& ids, Trade& trade) {
    // Without any ids the gift isn't claimed, so a request to open nothing doesn't use it up.
    const auto gift = ids.empty() ? std::vector<Line>()
                                  : ClaimFreeListing(call, Settings::CollectionsFreePackStoreListingId());
    if (gift.empty()) return;
    for (auto& pack : gift) trade.Give(pack->CommodityKey, pack->Quantity);
    // Asked after the gift, so that its packs are among them. The ids are kept unique because
    // RemovePack throws when a pack is opened a second time.
    for (auto& id : OwnedPacks(call)) {
        if (!std::ranges::count(ids, id)) ids.push_back(id);
    }
}

Ref<Response> OpenPacks(Call& call, std::vector<Text> ids) {
    const Catalogue catalogue;
    Trade trade(call);
    AddFirstPacks(call, ids, trade);
    std::vector<Ref<CollectionsOpenedItemPackDto>> opened;
    std::vector<Ref<AdRewardsResponseDto>> videos;
    for (auto& id : ids) {
        // RemovePack comes first and yields the key that tells Dealer what to deal. An id that the
        // player doesn't own, or that is listed twice, ends the whole request with an exception.
        Dealer dealer(catalogue, RemovePack(call, id, trade), trade);
        auto& pack = *opened.emplace_back(Make<CollectionsOpenedItemPackDto>());
        pack.OwnedItemPackId = id;
        pack.ItemPackId = dealer.pack->ItemPackId;
        pack.CommodityKey = dealer.pack->CommodityKey;
        pack.ItemIds = dealer.DealCards();
        if (!dealer.HasVideoBonus()) continue;
        auto& video = *videos.emplace_back(Make<AdRewardsResponseDto>());
        // ClaimVideoBonus looks for the pack by its id, so the client has to learn it here.
        video.ReferenceId = video.RequestId = id;
    }
    const auto receipt = trade.Receipt();
    receipt->ExtraData->Data.Add(
        InventoryExtraDataKeys::CollectionsOpenedItemPacks.Value, Serializer().Serialize(opened));
    receipt->ExtraData->Data.Add("AdRewardsResponse", Serializer().Serialize(videos));
    return Response::Success<InventoryTransactionResponse>(receipt);
}

Ref<Response> ClaimVideoBonus(Call& call) {
    // The move to VideoWatched limits the bonus to one: a second request finds no Opened pack.
    // Packs that are still closed are refused in the same way.
    const Text key = ChangePackState(call, call.pathArguments[0], Opened, VideoWatched);
    if (key.Empty()) return Response::Failure(LexaroErrors::AdRewards::RequestNotFound);
    Trade trade(call);
    // The pack is looked up again by its key, so a wild pack gives its bonus from the album that
    // is current by now.
    Dealer(Catalogue(), key, trade).DealVideoBonus();
    return trade.ToResponse();
}

Ref<Response> SendToInbox(Call& call, const std::vector<Text>& ids) {
    for (auto& id : ids) {
        const Text key = ChangePackState(call, id, Owned, InInbox);
        // Ids that aren't Owned are skipped without an error, so sending the same list twice posts
        // nothing twice.
        if (key.Empty()) continue;
        // If damage to the disk has changed the number of packs, nothing can be taken. The player still gets
        // the pack.
        Trade(call).TryTake(key, 1);
        // The entry has the id of the pack, by which RemovePack can withdraw it.
        auto entry = InboxEntry(id, "COLLECTIONS_INBOX_PACK", "UnclaimedCardPacks");
        entry.Rewards.push_back(LineOf(key, 1));
        PostToInbox(call.database, call.userId, entry);
    }
    return Response::Success();
}

// ---- Tiles for an album's coins ----

Ref<Response> ListGachas(Call&) {
    using Manifest = GachaEventManifestResponse<CardCollectionsGachaEventDto, CardCollectionsGachaDrawDto>;
    auto answer = Make<Manifest>();
    const Catalogue catalogue;
    for (auto& album : catalogue.albums) {
        auto& event = *(answer->Events[album->GachaKey] = Make<CardCollectionsGachaEventDto>());
        event.Key = album->GachaKey;
        auto& draw = *event.DrawConfigs.emplace_back(Make<CardCollectionsGachaDrawDto>());
        draw.Key = DrawKey;
        draw.Cost = album->GachaDrawsCosts.Get(DrawKey);
    }
    return Response::Success<Manifest>(answer);
}

// If the player has the tile already, it is listed with a quantity of 0, and the player
// gets master coins for it.
Ref<Response> DrawTile(Call& call) {
    const auto album = FindOrThrow(
        Catalogue().albums, &CardAlbumDto::GachaKey, call.pathArguments[0], Errors::Gacha::GachaNotFound);
    if (call.pathArguments[1] != DrawKey) return Response::Failure(Errors::Gacha::DrawConfigNotFound);
    Trade trade(call);
    for (auto& cost : album->GachaDrawsCosts.Get(DrawKey)) trade.Take(cost->CommodityKey, cost->Quantity);
    const Text tile = PickRandom(album->AssociatedTileSet, ThreadSafeRandom::Random());
    const bool isNew = trade.CountOf(tile) < 1;
    auto answer = Make<GachaResultDto>();
    answer->Results = {LineOf(tile, isNew ? 1 : 0)};
    if (!isNew) {
        const int coins = Settings::ScrapRules()->MasterCoinAmountDuplicatedTile;
        answer->Results.push_back(LineOf(CommodityKeys::CollectionsMasterCoin, coins));
    }
    // Gives just the last line: for a new tile that is the tile itself, for a duplicate the master
    // coins. The line with a quantity of 0 is information for the client.
    trade.Give(answer->Results.back()->CommodityKey, answer->Results.back()->Quantity);
    answer->Inventory = trade.Receipt();
    return Response::Success<GachaResultDto>(answer);
}

// ---- Tiles for master coins ----

Ref<MasterGachaDto> MasterGacha(const Catalogue& catalogue) {
    const MasterRules& rules = *catalogue.file.Master;
    auto gacha = Make<MasterGachaDto>();
    gacha->Id = MasterGachaId;
    gacha->Cost = LineOf(CommodityKeys::CollectionsMasterCoin, rules.Coins);
    gacha->MaxReRollTimes = rules.ReRolls;
    gacha->ReRollCost = LineOf(CommodityKeys::Gems, rules.ReRollGems);
    gacha->ReRollIncrement = rules.ReRollIncrement;
    gacha->ExtraTiles = rules.ExtraTiles;
    return gacha;
}

// The tiles from which the player hasn't picked one yet. The EventId is empty if there are none.
Ref<MasterGachaPendingResponse> FindPendingDraw(Call& call) {
    // Without a row this is a new record, whose empty EventId marks that no draw is pending.
    return UnpackStoredOrNew<MasterGachaPendingResponse>(
        call.database.Run("SELECT draw FROM master_draws WHERE user = ?", {call.userId}));
}

// The tiles that the player can still get, in random order. Those of the last offer are at the end, so that
// they come again only if there are too few others.
std::vector<Text> WinnableTiles(
    const Catalogue& catalogue, Trade& trade, const std::vector<Text>& offeredLast) {
    std::vector<Text> tiles = MasterGacha(catalogue)->ExtraTiles;
    // The first album is the current one, whose tiles are to be had for its own coins.
    for (auto& album : std::span(catalogue.albums).subspan(1)) {
        std::ranges::copy(album->AssociatedTileSet, std::back_inserter(tiles));
    }
    std::erase_if(tiles, [&](auto& tile) { return trade.CountOf(tile) > 0; });
    ShuffleInPlace(tiles, ThreadSafeRandom::Random());
    // The sort is stable, so the shuffled order survives within both groups. If D, A, C, B come
    // out of the shuffle and A and B were offered last, the result is D, C, A, B.
    std::ranges::stable_sort(tiles, {}, [&](auto& tile) { return std::ranges::count(offeredLast, tile); });
    return tiles;
}

Ref<Response> DrawMasterTiles(Call& call) {
    namespace Refusal = LexaroErrors::MasterGacha;
    const Catalogue catalogue;
    const auto gacha = MasterGacha(catalogue);
    const auto request = call.Body<MasterGachaDrawRequest>();
    const auto draw = FindPendingDraw(call);
    const bool isReRoll = !draw->EventId.Empty();
    if (call.pathArguments[0] != gacha->Id) return Response::Failure(Refusal::GachaEventIdMismatch);
    // Number 0 asks for a first draw, a higher one for a reroll. While a draw is pending, the
    // player can't begin a new one, but has to reroll it or pick from it.
    if (isReRoll != (request->ReRollNumber > 0)) {
        return Response::Failure(isReRoll ? Refusal::PendingDrawRegistered : Refusal::NoDrawRegistered);
    }
    if (isReRoll && !draw->CanReRoll) return Response::Failure(Refusal::ReRollNotAvailable);
    // The bool counts as 1: after reroll 2 the client must ask for 3. If that request is repeated
    // after a lost answer, it still says 3 when 4 is expected, so the player doesn't pay twice.
    if (request->ReRollNumber != draw->ReRollNumber + isReRoll) {
        return Response::Failure(Refusal::InvalidReRollNumber);
    }

    const Line cost = isReRoll ? gacha->ReRollCostAfter(draw->ReRollNumber) : gacha->Cost;
    // The player pays what the client has shown. If the price has changed since, the draw is
    // refused rather than charged at another price.
    if (!Equal(request->ExpectedCost, cost)) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    Trade trade(call);
    trade.Take(cost->CommodityKey, cost->Quantity);
    auto tiles = WinnableTiles(catalogue, trade, draw->LootResultOptions);
    if (tiles.empty()) return Response::Failure(Errors::Gacha::PrizeBoxHasNoLoot);

    const size_t choices = std::min(tiles.size(), size_t(catalogue.file.Master->Choices));
    auto answer = Make<MasterGachaDrawResponse>();
    answer->GachaId = draw->EventId = gacha->Id;
    answer->CurrentReRollNumber = draw->ReRollNumber = request->ReRollNumber;
    // A reroll has to be able to bring something new: with 3 choices and 3 tiles left it can't,
    // even if rerolls remain. The size is compared before resize() cuts the list.
    answer->CanReRoll = draw->CanReRoll =
        draw->ReRollNumber < gacha->MaxReRollTimes && tiles.size() > choices;
    tiles.resize(choices);
    answer->LootResultOptions = draw->LootResultOptions = tiles;
    answer->Inventory = trade.Receipt();
    draw->DrawDate = Now();
    call.database.Run("REPLACE INTO master_draws VALUES (?, ?)", {call.userId, Pack(*draw)});
    return Response::Success<MasterGachaDrawResponse>(answer);
}

Ref<Response> PickMasterTile(Call& call) {
    const auto draw = FindPendingDraw(call);
    const Text tile = call.Body<MasterGachaPickRequest>()->PickedCommodityKey;
    // Also covers the case without a pending draw, whose EventId is empty.
    if (draw->EventId != call.pathArguments[0]) {
        return Response::Failure(LexaroErrors::MasterGacha::NoDrawRegistered);
    }
    if (!std::ranges::count(draw->LootResultOptions, tile)) {
        return Response::Failure(LexaroErrors::MasterGacha::PickIsNotAnOption);
    }
    // The draw is deleted along with the pick, so one payment yields one tile.
    call.database.Run("DELETE FROM master_draws WHERE user = ?", {call.userId});
    Trade trade(call);
    trade.Give(tile, 1);
    return trade.ToResponse();
}

// ---- Pack mania ----

// All fixed events, the current timed one, which may have just ended, and those that begin before the next
// album. Clients ask for them only at their start, and when an album has ended.
Ref<VureDuvidManifestResponse> PackMania() {
    const ManiaRules& rules = *collectionsFile->PackMania;
    auto manifest = Make<VureDuvidManifestResponse>();
    for (auto& event : rules.Fixed) {
        // A copy, as the picture is set on it and the rules belong to the shared content.
        manifest->FixedEvents.emplace_back(DeepCopy(*event).As<VureDuvidFixedEventDto>())->Logo =
            PictureNamed("logo_mania");
    }
    if (rules.Events.empty()) return manifest;
    const DateTime nextAlbum = collectionsFile->Calendar->Next().Start;
    // If the next album begins on day 30 and rounds begin on days 20, 27 and 34, those of days 20
    // and 27 are listed.
    for (Round round = rules.Calendar->Current(); round.Start < nextAlbum;
        round = rules.Calendar->RoundNumbered(round.Number + 1)) {
        auto& event = *manifest->TimedEvents.emplace_back(
            DeepCopy(*round.PickFrom(rules.Events)).As<VureDuvidTimedEventDto>());
        // The number of the round keeps the ids apart when the same event has its turn again.
        event.Id = Concat("mania-", round.Number);
        event.StartTime = round.Start;
        event.EndTime = round.End;
        event.Logo = PictureNamed("logo_mania");
    }
    return manifest;
}

}

bool AreCollectionsOn() {
    return Settings::CollectionsEnabled();
}
bool IsCardPack(const Text& commodityKey) {
    return commodityKey.View().starts_with("CardPack.");
}

std::vector<Text> MakeCardPacks(Database& database, int userId, const Text& commodityKey, int count) {
    if (count > Inventory::MaxPacksAtOnce) throw InvalidArgument("Nobody gets so many card packs at once");
    std::vector<Text> ids;
    while (std::ssize(ids) < count) {
        // The new id goes into the result and the row in one step. No state is given, so the
        // table's default applies.
        database.Run("INSERT INTO card_packs (id, user, key) VALUES (?, ?, ?)",
            {ids.emplace_back(Guid::New().ToString()), userId, commodityKey});
    }
    return ids;
}

void AddCollectionCommodities(OrderedMap<Text, Ref<CommodityDto>>& commodities) {
    auto add = [&](const Text& key, const Text& category, const Text& name) -> auto& {
        auto& commodity = *(commodities[key] = Make<CommodityDto>());
        commodity.Key = key;
        commodity.CategoryKey = category;
        commodity.Name = name;
        return commodity;
    };
    const Catalogue catalogue;
    add(CommodityKeys::CollectionsMasterCoin, "Coins", "Master coin");
    // Covers earlier albums, too, since players can still own their coins, scrap and cards.
    for (auto& album : catalogue.albums) {
        add(CoinKeyOf(*album), "ThemedCoins", album->Id + " coin");
        add(album->ScrapCommodityKey, "Scraps", "Scrap");
        for (auto& card : CardsOf(*album)) add(card->CommodityKey, "CardCollectionsItem", card->Id);
        for (auto& card : album->Wildcards) add(card->CommodityKey, "CardCollectionsItem", "Wildcard");
    }
    for (auto& pack : catalogue.AllPacks()) {
        auto& commodity =
            add(pack->CommodityKey, "CollectionsItemPacks", Concat(TierNames[int(pack->Type)], " pack"));
        commodity.MetaData = Make<LexaroCommodityMetadata>();
        commodity.MetaData->StyleId = "PACK_" + EnumName(pack->Type);
    }
}

int CardRarity(const Text& commodityKey) {
    // "CollectionsItem." is cut off. Without a dot, find() gives npos, and npos + 1 is 0, so the
    // whole key is taken as the id.
    const Text id = commodityKey.View().substr(commodityKey.View().find('.') + 1);
    for (auto& album : collectionsFile->Albums) {
        for (auto& [name, cards] : album->Books) {
            // 0 means that the book lacks the card. Wildcards aren't in the books, so they end up
            // with 0 as well.
            if (const int rarity = cards.Get(id)) return rarity;
        }
    }
    return 0;
}

int OpenedPackCount(Database& database, int userId) {
    return database
        .Run("SELECT count(*) FROM card_packs WHERE user = ? AND state IN (?, ?)",
            {userId, int(Opened), int(VideoWatched)})[0][0]
        .To<int>();
}

int CompletedSetCount(Database& database, int userId) {
    // Rows with an empty book are prizes for whole albums, and aren't counted.
    return database.Run("SELECT count(*) FROM album_claims WHERE user = ? AND book != ''", {userId})[0][0]
        .To<int>();
}

bool CanDrawTile(Database& database, int userId, bool byMasterCoins) {
    const Catalogue catalogue;
    auto canPay = [inventory = Inventory(database).CommoditiesOf(userId)](
                      auto& cost) { return inventory.Get(cost->CommodityKey) >= cost->Quantity; };
    if (byMasterCoins) return canPay(MasterGacha(catalogue)->Cost);
    // One album whose draw the player can afford is enough, be it the current or an earlier one.
    return std::ranges::any_of(catalogue.albums,
        [&](auto& album) { return std::ranges::all_of(album->GachaDrawsCosts.Get(DrawKey), canPay); });
}

std::vector<Ref<LineItemAdjustmentDto>> PackManiaBonus(int userId, GameMode mode) {
    std::vector<Ref<LineItemAdjustmentDto>> packs;
    const auto manifest = PackMania();
    for (auto& event : manifest->TimedEvents) {
        const DateTime now = Now();
        // The manifest lists rounds that haven't begun yet, and the current one may be over;
        // neither gives a bonus.
        if (now < event->StartTime || now >= event->EndTime || !AreCollectionsOn()) continue;
        if (!RulesHold(event->EligibilityRule, userId)) continue;
        for (auto& target : event->Targets) {
            if (target->Feature == mode) packs.push_back(LineOf(target->CardPackId, target->Quantity));
        }
    }
    return packs;
}

int PackManiaMultiplier(const Text& fixedEventId, GameMode mode) {
    const auto manifest = PackMania();
    for (auto& event : manifest->FixedEvents) {
        if (event->Id != fixedEventId) continue;
        for (auto& target : event->Targets) {
            // The result is at least 1. An unknown event, or one without a target for this mode,
            // gives 1 as well, so a caller that multiplies by it changes nothing.
            if (target->Feature == mode) return std::max(target->Multiplier, 1);
        }
    }
    return 1;
}

void AddPackManiaBonus(Call& call, GameMode mode, TreeClimbRewardResponse& prizes) {
    for (auto& pack : PackManiaBonus(call.userId, mode)) {
        // The packs are given here, and the prizes just list them, so the caller mustn't give them
        // again.
        prizes.Rewards.push_back(Trade(call).Give(pack->CommodityKey, pack->Quantity));
    }
}

// Albums and books share ClaimCompletion, which tells them apart by the number of path arguments.
// OpenCardPack takes its ids from the path, while OpenCardPacks opens what OwnedPacks finds.
Routes CollectionRoutes() {
    return {
        {Api::ListAlbums, ListAlbums},
        {Api::ListAlbumProgress, ListAlbumProgress},
        {Api::ClaimAlbum, ClaimCompletion},
        {Api::ClaimAlbumSet, ClaimCompletion},
        {Api::RedeemScrap, RedeemScrap},
        {Api::ExchangeWildcard, ExchangeWildcard},
        {Api::ListCardPacks, ListPacks},
        {Api::OpenCardPack, [](Call& call) { return OpenPacks(call, call.pathArguments); }},
        {Api::OpenCardPacks, [](Call& call) { return OpenPacks(call, OwnedPacks(call)); }},
        {Api::SendPendingPacksToInbox, [](Call& call) { return SendToInbox(call, OwnedPacks(call)); }},
        {Api::SendPacksToInbox,
            [](Call& call) {
                return SendToInbox(call, call.Body<SendToInboxOwnedItemPackRequest>()->OwnedItemPackIds);
            }},
        {Api::ClaimPackVideo, ClaimVideoBonus},
        {Api::ListDraws, ListGachas},
        {Api::GetMasterDraw,
            [](Call&) -> Ref<Response> {
                return Response::Success<MasterGachaDto>(MasterGacha(Catalogue()));
            }},
        {Api::GetPendingMasterDraw,
            [](Call& call) -> Ref<Response> {
                return Response::Success<MasterGachaPendingResponse>(FindPendingDraw(call));
            }},
        {Api::DrawMasterTiles, DrawMasterTiles},
        {Api::PickMasterTile, PickMasterTile},
        {Api::DrawTile, DrawTile},
        {Api::GetPackMania,
            [](Call&) -> Ref<Response> { return Response::Success<VureDuvidManifestResponse>(PackMania()); }},
    };
}

}
