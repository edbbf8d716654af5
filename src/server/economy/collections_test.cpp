/*
 * Checks the routes for cards, packs, wildcards, master draws and pack mania through clients of a
 * test server. Each test starts with a fresh fixture: a fixed clock and seed, two registered
 * players, and the albums from the server's manifest. Tests hand out possessions, send requests,
 * and compare error codes and owned counts with expected values. Within a test the requests build
 * on each other, so their order matters: a refused one must leave things as the next line expects
 * them.
 */
#include <gtest/gtest.h>

#include "metagame/api/records/cards.h"
#include "metagame/api/records/gacha.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/pack_mania.h"
#include "metagame/api/records/purchases.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "server/core/database.h"
#include "server/core/testing.h"

using namespace Lexaro;
using namespace Lexaro::Server;
using namespace Lexaro::Server::Testing;

namespace {

struct ServerCollections : testing::Test {
    // Members are built in this order and destroyed in reverse, so the server exists before the
    // clients made from it and outlives them.
    TestServer server;
    Client anna{server};
    Client ben{server};
    std::vector<Ref<CardAlbumDto>> albums;
    const std::string packsRoute = "card-collections/me/owned-item-packs/";

    ServerCollections() {
        // Comes before anyone registers, so that the accounts start at the fixed time. The seed
        // matters to tests that rely on what is drawn, such as the one that needs at least 100
        // scrap from duplicates.
        server.Set("clock=2027-03-10T15:00:00Z&seed=7");
        anna.Register();
        ben.Register();
        albums = anna.Get<CardAlbumsManifestResponse>("card-collections/all-albums-manifest")->Albums;
    }
    // Returns the code of the server's error, or 0 if the request succeeds.
    static int PostAndGetErrorCode(const Client& client, const std::string& route, const Bytes& body = {}) {
        // Failure gives null if the request succeeds. As 0 then means success, a check for a code
        // other than 0 accepts any refusal.
        auto error = client.Failure(HttpMethod::Post, route, body);
        return error ? error->ErrorCode : 0;
    }
    // Returns the id of the pack.
    Text BuyPack() {
        HarbixPurchaseRequest request;
        request.StoreListingName = "SilverPack";
        auto bought =
            anna.Post<PurchaseResponse>("store/internal/purchase/" + Guid::New().ToString(), request);
        return bought->TransactionResponse->Adjustments->CommodityInstanceIds.Get("CardPack.Silver").at(0);
    }
};

}

TEST_F(ServerCollections, PacksHoldWhatTheyPromiseAndDuplicatesBecomeScrap) {
    anna.Give("CardPack.Diamond", 12);
    const auto answer =
        anna.Post<InventoryTransactionResponse>(packsRoute + "claim-all", SendToInboxOwnedItemPackRequest());
    const auto opened = Serializer().Deserialize<std::vector<Ref<CollectionsOpenedItemPackDto>>>(
        answer->ExtraData->Data.Get("CollectionsOpenedItemPacks"));
    // Cards and wildcards share one map, because the ItemIds of a pack can name either. An id from
    // another album would make the lookups with at() throw.
    std::map<Text, Ref<CardItemDto>> cards;
    for (auto& book : albums[0]->Sets) {
        for (auto& card : book->Items) cards[card->Id] = card;
    }
    for (auto& wildcard : albums[0]->Wildcards) cards[wildcard->Id] = wildcard;

    ASSERT_EQ(opened.size(), 13) << "The free pack is opened, too";
    // Looks only at the last card of each pack, where the promised one is expected. The free pack
    // may end with such a card by luck, hence at least 12 and not exactly 12.
    EXPECT_GE(std::ranges::count_if(
                  opened, [&](auto& pack) { return cards.at(pack->ItemIds.back())->Rarity == 4; }),
        12)
        << "Each diamond pack has a card of the highest rarity";
    std::map<Text, int> drawn;
    for (auto& pack : opened) {
        ASSERT_EQ(pack->ItemIds.size(), 6);
        for (auto& id : pack->ItemIds) ++drawn[id];
    }

    // What a duplicate is worth, by its rarity.
    constexpr std::array scrapByRarity{10, 25, 50, 100};
    int scrap = 0;
    // Wildcards pile up, while other cards are kept once and each further copy becomes scrap. A
    // card of rarity 3 drawn three times leaves one card and 2 * 50 = 100 scrap.
    for (auto& [id, times] : drawn) {
        const bool isWild = cards.at(id)->CardItemTypeDto == CardItemTypeDto::Wildcard;
        EXPECT_EQ(anna.OwnedCount(cards[id]->CommodityKey), isWild ? times : 1);
        if (!isWild) scrap += (times - 1) * scrapByRarity.at(size_t(cards[id]->Rarity - 1));
    }

    const std::string redeemRoute =
        Concat("card-collections/scrap/", albums[0]->ScrapCommodityKey, "/redeem");
    // One request redeems every full hundred, so the second finds too little. Of 230 scrap, the
    // first would make 2 coins and leave 30.
    EXPECT_EQ(PostAndGetErrorCode(anna, redeemRoute), 0);
    EXPECT_EQ(
        PostAndGetErrorCode(anna, redeemRoute), LexaroErrors::Collections::NotEnoughScrapToRedeem.ErrorCode);
    EXPECT_EQ(std::pair(anna.OwnedCount("ThemedCoin." + albums[0]->Id),
                  anna.OwnedCount(albums[0]->ScrapCommodityKey)),
        std::pair(scrap / 100, scrap % 100));
    EXPECT_EQ(anna.OwnedCount("CardPack.Diamond"), 0);
}

TEST_F(ServerCollections, PacksHoldTheRarestCardsIfTheAlbumHasNoneOfTheDrawnRarity) {
    // No album has a card of the rarity 5.
    server.Set(R"(setting=card-item-pack-config:{"Types":[{"Type":"SILVER","NumberOfCards":3,)"
               R"("GrantedRarity":5,"RarityWeights":[{"Rarity":5,"Weight":1}]}]})");
    anna.Give("CardPack.Silver", 1);

    const auto answer =
        anna.Post<InventoryTransactionResponse>(packsRoute + "claim-all", SendToInboxOwnedItemPackRequest());

    const auto videos = Serializer().Deserialize<std::vector<Ref<AdRewardsResponseDto>>>(
        answer->ExtraData->Data.Get("AdRewardsResponse"));
    EXPECT_TRUE(videos.empty()) << "These packs have no bonus for a video";
    int rareCards = 0;
    for (auto& book : albums[0]->Sets) {
        for (auto& card : book->Items) {
            rareCards += card->Rarity == 4 ? anna.OwnedCount(card->CommodityKey) : 0;
        }
    }
    // Duplicates become scrap and don't show in this count, so only a lower bound is certain.
    EXPECT_GT(rareCards, 0);
}

TEST_F(ServerCollections, AFullAlbumGetsNoMoreWildcards) {
    for (auto& book : albums[0]->Sets) {
        for (auto& card : book->Items) anna.Give(card->CommodityKey, 1);
    }
    // With six cards in each pack, wildcards get 300 chances to turn up. A count of 0 would mean
    // little after a single pack.
    anna.Give("CardPack.Diamond", 50);

    anna.Post<InventoryTransactionResponse>(packsRoute + "claim-all", SendToInboxOwnedItemPackRequest());

    // Proves that cards were drawn. Without it, the next check would pass even if no pack had been
    // opened.
    EXPECT_GT(anna.OwnedCount(albums[0]->ScrapCommodityKey), 0);
    for (auto& wildcard : albums[0]->Wildcards) EXPECT_EQ(anna.OwnedCount(wildcard->CommodityKey), 0);
}

TEST_F(ServerCollections, APackCanBeOpenedOnceAndOnlyByItsOwner) {
    const int alreadyClaimed = LexaroErrors::CardCollections::OwnedCardPackAlreadyClaimed.ErrorCode;
    const std::string first = BuyPack().Str();
    const std::string second = BuyPack().Str();
    const std::string openRoute = packsRoute + first + "/claim";
    const std::string videoRoute = "ad-rewards/request/" + first + "/claim";  // brings a bonus
    // Another player's pack is refused with the same code as one that has been opened.
    EXPECT_EQ(PostAndGetErrorCode(ben, openRoute), alreadyClaimed);
    EXPECT_NE(PostAndGetErrorCode(anna, videoRoute), 0) << "The pack hasn't been opened yet";
    // Takes both packs out of the possessions and into the inbox, so the count drops to 0.
    EXPECT_EQ(PostAndGetErrorCode(anna, packsRoute + "send-pending-to-inbox"), 0);
    EXPECT_EQ(anna.OwnedCount("CardPack.Silver"), 0);

    // A pack in the inbox can still be opened by its id. It can't be claimed from there
    // afterwards, and its video bonus is now available, but just once.
    EXPECT_EQ(PostAndGetErrorCode(anna, openRoute), 0);
    EXPECT_EQ(PostAndGetErrorCode(anna, openRoute), alreadyClaimed);
    EXPECT_NE(PostAndGetErrorCode(anna, "inbox/claim/" + first), 0);
    EXPECT_EQ(PostAndGetErrorCode(anna, videoRoute), 0);
    EXPECT_NE(PostAndGetErrorCode(anna, videoRoute), 0);

    // Two months later the second pack can still be fetched from the inbox. It returns to the
    // possessions, so the count rises to 1, but its old id no longer opens anything.
    server.Set("clock=2027-05-10T15:00:00Z");
    EXPECT_EQ(PostAndGetErrorCode(anna, "inbox/claim/" + second), 0);  // gives the pack a new id
    EXPECT_EQ(PostAndGetErrorCode(anna, packsRoute + second + "/claim"), alreadyClaimed);
    EXPECT_EQ(anna.OwnedCount("CardPack.Silver"), 1);
}

TEST_F(ServerCollections, AWildcardReplacesAMissingCardAndABookPaysOnce) {
    namespace Refused = LexaroErrors::Collections;
    auto& album = *albums[0];
    auto& book = album.Sets[0]->Items;
    auto exchange = [&](const Ref<CardItemDto>& wildcard, const Ref<CardItemDto>& card) {
        WildcardExchangeRequest request;
        request.WildcardCommodityKey = wildcard->CommodityKey;
        request.PickedCardCommodityKey = card->CommodityKey;
        return PostAndGetErrorCode(anna, "card-collections/wildcard/exchange", Pack(request));
    };
    const std::string claimRoute = Concat(
        "card-collections/me/albums/", album.Id, "/sets/", album.Sets[0]->Id, "/claim-completion-rewards");
    // Leaves out book[0], the one card that the wildcard has to replace.
    for (auto& card : std::span(book).subspan(1)) anna.Give(card->CommodityKey, 1);
    anna.Give(album.Wildcards[0]->CommodityKey, 2);

    EXPECT_EQ(PostAndGetErrorCode(anna, claimRoute),
        Errors::Collections::NotEnoughItemCommodityClaimReward.ErrorCode);
    // Refused in turn: a card rarer than the wildcard, a card of another album, a card that Anna
    // has already, and a wildcard that she doesn't have. These attempts must cost nothing: only
    // the exchange that succeeds takes a wildcard, 2 - 1 = 1.
    EXPECT_EQ(exchange(album.Wildcards[0], album.Sets[2]->Items.back()),
        Refused::PickedCardRarityHigherThanWildcard.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[0], albums[1]->Sets[0]->Items[0]),
        Refused::CardsDoNotBelongToSameCollectionAlbum.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[0], book[1]), Refused::WildCardExchangeNotAllowed.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[3], book[0]), Refused::WildCardExchangeNotAllowed.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[0], book[0]), 0);
    EXPECT_EQ(anna.OwnedCount(album.Wildcards[0]->CommodityKey), 1);

    EXPECT_EQ(PostAndGetErrorCode(anna, claimRoute), 0);
    EXPECT_EQ(PostAndGetErrorCode(anna, claimRoute), Errors::Collections::SetRewardsAlreadyClaimed.ErrorCode);
    EXPECT_NE(PostAndGetErrorCode(
                  anna, Concat("card-collections/me/albums/", album.Id, "/claim-completion-rewards")),
        0);
    // The coins of a single payment. If the repeated claim had paid as well, there would be 6.
    EXPECT_EQ(anna.OwnedCount("ThemedCoin." + album.Id), 3);
}

TEST_F(ServerCollections, AMasterDrawNeedsAPickAndReRollsGetDearer) {
    namespace Refused = LexaroErrors::MasterGacha;
    const auto gacha = anna.Get<MasterGachaDto>("cards-gacha/master/manifest");
    // Number 0 starts a draw, and higher numbers re-roll the pending one. The cost is what the
    // client expects to pay.
    auto draw = [&](int number, const Ref<LineItemAdjustmentDto>& cost) {
        MasterGachaDrawRequest request;
        request.ReRollNumber = number;
        request.ExpectedCost = cost;
        return PostAndGetErrorCode(anna, "cards-gacha/master/master/draw", Pack(request));
    };
    auto pick = [&](const Text& tile) {
        MasterGachaPickRequest request;
        request.PickedCommodityKey = tile;
        return PostAndGetErrorCode(anna, "cards-gacha/master/master/pick", Pack(request));
    };

    EXPECT_EQ(draw(0, gacha->Cost), Errors::Economy::InsufficientFunds.ErrorCode);
    EXPECT_EQ(draw(1, gacha->ReRollCost), Refused::NoDrawRegistered.ErrorCode);

    anna.Give("CollectionsMasterCoin", 20);
    EXPECT_EQ(draw(0, gacha->Cost), 0);
    EXPECT_EQ(draw(0, gacha->Cost), Refused::PendingDrawRegistered.ErrorCode);
    EXPECT_EQ(draw(2, gacha->ReRollCost), Refused::InvalidReRollNumber.ErrorCode);
    EXPECT_EQ(draw(1, gacha->ReRollCost), 0);
    // The number is right, but the price is that of the first re-roll. The server must refuse it
    // instead of charging more than the client expects.
    EXPECT_NE(draw(2, gacha->ReRollCost), 0);
    EXPECT_EQ(draw(2, gacha->ReRollCostAfter(1)), 0);
    EXPECT_EQ(draw(3, gacha->ReRollCostAfter(2)), Refused::ReRollNotAvailable.ErrorCode);
    // The re-rolls cost 10 and then 15 of the 50 gems. Only the draw with number 0 takes master
    // coins, 20 - 10 = 10, so the refused requests were free.
    EXPECT_EQ(std::pair(anna.OwnedCount("Gems"), anna.OwnedCount("CollectionsMasterCoin")),
        std::pair(50 - 10 - 15, 10));

    const Text offered =
        anna.Get<MasterGachaPendingResponse>("cards-gacha/master/pending")->LootResultOptions.at(0);
    // A wrong pick leaves the draw pending. A valid one ends it, so repeating that pick finds no
    // draw and gives no second tile.
    EXPECT_EQ(pick(albums[0]->AssociatedTileSet[0]), Refused::PickIsNotAnOption.ErrorCode);
    EXPECT_EQ(pick(offered), 0);
    EXPECT_EQ(pick(offered), Refused::NoDrawRegistered.ErrorCode);
    EXPECT_EQ(anna.OwnedCount(offered), 1);
}

// Clients ask for the events only at their start, and when an album has ended.
TEST_F(ServerCollections, AllWeekendsWithPackManiaAreKnownUntilTheAlbumEnds) {
    const auto events = anna.Get<VureDuvidManifestResponse>("pack-mania/manifest")->TimedEvents;
    // Stops the test here if there are no events, because calling back() on an empty list is
    // undefined.
    ASSERT_FALSE(events.empty());
    for (size_t i = 1; i < events.size(); ++i) {
        EXPECT_EQ(events[i]->StartTime, events[i - 1]->StartTime.AddDays(7));
    }
    // The next weekend would start when the album has ended, so none is missing. An album that
    // ends 5 days after the last start passes; with 8 days, one more event would have fitted in.
    EXPECT_GE(events.back()->StartTime.AddDays(7), albums[0]->EndTime);
}

// Three album coins buy a random tile. If the player already had it, it used to be worth 5 master coins, and
// now it is worth 1. The update pays the difference in advance.
TEST_F(ServerCollections, AnUpdateKeepsTheValueOfAlbumCoins) {
    anna.Give("CollectionsMasterCoin", 2);
    anna.Give("ThemedCoin." + albums[0]->Id, 10);
    anna.Give("ThemedCoin." + albums[1]->Id, 2);
    // Turns the database into one from before the update.
    server.Restart([&] {
        SqliteFile database(server.Folder() / "server.db");
        for (auto* version : {"user_version", "application_id"}) {
            database.Run(Concat("PRAGMA ", version, " = 10").c_str());
        }
    });
    // Each album counts by itself: 10 coins buy 3 tiles, 2 coins buy none, and each tile pays 5 -
    // 1 = 4. With the 2 coins from before, that makes 14. Pooling the 12 album coins would count 4
    // tiles and give 18.
    EXPECT_EQ(anna.OwnedCount("CollectionsMasterCoin"), 2 + 3 * 4);
}
