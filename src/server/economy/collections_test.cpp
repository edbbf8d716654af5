#include <gtest/gtest.h>

#include "metagame/api/records/cards.h"
#include "metagame/api/records/gacha.h"
#include "metagame/api/records/inventory.h"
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
    TestServer server;
    Client anna{server};
    Client ben{server};
    std::vector<Ref<CardAlbumDto>> albums;
    const std::string packs = "card-collections/me/owned-item-packs/";

    ServerCollections() {
        server.Set("clock=2027-03-10T15:00:00Z&seed=7&setting=inventory-adjust-may-credit:true");
        anna.Register();
        ben.Register();
        albums = anna.Get<CardAlbumsManifestResponse>("card-collections/all-albums-manifest")->Albums;
    }
    void Give(const Text& key, int quantity) {
        CommodityCreditRequest request;
        request.CommodityKey = key;
        request.Quantity = quantity;
        anna.Post<InventoryTransactionResponse>("inventory/adjust", request);
    }
    int Owns(const Text& key) const {
        auto line = anna.Get<InventoryResponse>("inventory/me/inventory")->OwnedItems.Get(key);
        return line ? line->Count : 0;
    }
    // The code of the error, or 0 if the request succeeds.
    static int Refusal(const Client& who, const std::string& route, const Bytes& body = {}) {
        auto error = who.Failure(HttpMethod::Post, route, body);
        return error ? error->ErrorCode : 0;
    }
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
    Give("CardPack.Diamond", 12);
    const auto answer =
        anna.Post<InventoryTransactionResponse>(packs + "claim-all", SendToInboxOwnedItemPackRequest());
    const auto opened = Serializer().Deserialize<std::vector<Ref<CollectionsOpenedItemPackDto>>>(
        answer->ExtraData->Data.Get("CollectionsOpenedItemPacks"));
    std::map<Text, Ref<CardItemDto>> cards;
    for (auto& book : albums[0]->Sets) {
        for (auto& card : book->Items) cards[card->Id] = card;
    }
    for (auto& wildcard : albums[0]->Wildcards) cards[wildcard->Id] = wildcard;

    ASSERT_EQ(opened.size(), 13) << "The free pack is opened, too";
    EXPECT_GE(std::ranges::count_if(
                  opened, [&](auto& pack) { return cards.at(pack->ItemIds.back())->Rarity == 4; }),
        12);
    std::map<Text, int> drawn;
    for (auto& pack : opened) {
        ASSERT_EQ(pack->ItemIds.size(), 6);
        for (auto& id : pack->ItemIds) ++drawn[id];
    }

    int scrap = 0;
    for (auto& [id, times] : drawn) {
        const bool isWild = cards.at(id)->CardItemTypeDto == CardItemTypeDto::Wildcard;
        EXPECT_EQ(Owns(cards[id]->CommodityKey), isWild ? times : 1);
        if (!isWild) scrap += (times - 1) * std::array{10, 25, 50, 100}[size_t(cards[id]->Rarity - 1)];
    }

    const std::string redeem = Concat("card-collections/scrap/", albums[0]->ScrapCommodityKey, "/redeem");
    EXPECT_EQ(Refusal(anna, redeem), 0);
    EXPECT_EQ(Refusal(anna, redeem), LexaroErrors::Collections::NotEnoughScrapToRedeem.ErrorCode);
    EXPECT_EQ(std::pair(Owns("ThemedCoin." + albums[0]->Id), Owns(albums[0]->ScrapCommodityKey)),
        std::pair(scrap / 100, scrap % 100));
    EXPECT_EQ(Owns("CardPack.Diamond"), 0);
}

TEST_F(ServerCollections, AFullAlbumGetsNoMoreWildcards) {
    for (auto& book : albums[0]->Sets) {
        for (auto& card : book->Items) Give(card->CommodityKey, 1);
    }
    Give("CardPack.Diamond", 50);

    anna.Post<InventoryTransactionResponse>(packs + "claim-all", SendToInboxOwnedItemPackRequest());

    EXPECT_GT(Owns(albums[0]->ScrapCommodityKey), 0);
    for (auto& wildcard : albums[0]->Wildcards) EXPECT_EQ(Owns(wildcard->CommodityKey), 0);
}

TEST_F(ServerCollections, APackCanBeOpenedOnceAndOnlyByItsOwner) {
    const int gone = LexaroErrors::CardCollections::OwnedCardPackAlreadyClaimed.ErrorCode;
    const std::string first = BuyPack().Str();
    const std::string second = BuyPack().Str();
    EXPECT_EQ(Refusal(ben, packs + first + "/claim"), gone);
    EXPECT_NE(Refusal(anna, "ad-rewards/request/" + first + "/claim"), 0);
    EXPECT_EQ(Refusal(anna, packs + "send-pending-to-inbox"), 0);
    EXPECT_EQ(Owns("CardPack.Silver"), 0);

    EXPECT_EQ(Refusal(anna, packs + first + "/claim"), 0);
    EXPECT_EQ(Refusal(anna, packs + first + "/claim"), gone);
    EXPECT_NE(Refusal(anna, "inbox/claim/" + first), 0);
    EXPECT_EQ(Refusal(anna, "ad-rewards/request/" + first + "/claim"), 0);
    EXPECT_NE(Refusal(anna, "ad-rewards/request/" + first + "/claim"), 0);

    server.Set("clock=2027-05-10T15:00:00Z");
    EXPECT_EQ(Refusal(anna, "inbox/claim/" + second), 0);  // gives the pack a new id
    EXPECT_EQ(Refusal(anna, packs + second + "/claim"), gone);
    EXPECT_EQ(Owns("CardPack.Silver"), 1);
}

TEST_F(ServerCollections, AWildcardReplacesAMissingCardAndABookPaysOnce) {
    namespace Refused = LexaroErrors::Collections;
    auto& album = *albums[0];
    auto& book = album.Sets[0]->Items;
    auto exchange = [&](const Ref<CardItemDto>& wildcard, const Ref<CardItemDto>& card) {
        WildcardExchangeRequest request;
        request.WildcardCommodityKey = wildcard->CommodityKey;
        request.PickedCardCommodityKey = card->CommodityKey;
        return Refusal(anna, "card-collections/wildcard/exchange", Pack(request));
    };
    const std::string claim = Concat(
        "card-collections/me/albums/", album.Id, "/sets/", album.Sets[0]->Id, "/claim-completion-rewards");
    for (auto& card : std::span(book).subspan(1)) Give(card->CommodityKey, 1);
    Give(album.Wildcards[0]->CommodityKey, 2);

    EXPECT_EQ(Refusal(anna, claim), Errors::Collections::NotEnoughItemCommodityClaimReward.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[0], album.Sets[2]->Items.back()),
        Refused::PickedCardRarityHigherThanWildcard.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[0], albums[1]->Sets[0]->Items[0]),
        Refused::CardsDoNotBelongToSameCollectionAlbum.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[0], book[1]), Refused::WildCardExchangeNotAllowed.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[3], book[0]), Refused::WildCardExchangeNotAllowed.ErrorCode);
    EXPECT_EQ(exchange(album.Wildcards[0], book[0]), 0);
    EXPECT_EQ(Owns(album.Wildcards[0]->CommodityKey), 1);

    EXPECT_EQ(Refusal(anna, claim), 0);
    EXPECT_EQ(Refusal(anna, claim), Errors::Collections::SetRewardsAlreadyClaimed.ErrorCode);
    EXPECT_NE(Refusal(anna, Concat("card-collections/me/albums/", album.Id, "/claim-completion-rewards")), 0);
    EXPECT_EQ(Owns("ThemedCoin." + album.Id), 3);
}

TEST_F(ServerCollections, AMasterDrawNeedsAPickAndReRollsGetDearer) {
    namespace Refused = LexaroErrors::MasterGacha;
    const auto gacha = anna.Get<MasterGachaDto>("cards-gacha/master/manifest");
    auto draw = [&](int number, const Ref<LineItemAdjustmentDto>& cost) {
        MasterGachaDrawRequest request;
        request.ReRollNumber = number;
        request.ExpectedCost = cost;
        return Refusal(anna, "cards-gacha/master/master/draw", Pack(request));
    };
    auto pick = [&](const Text& tile) {
        MasterGachaPickRequest request;
        request.PickedCommodityKey = tile;
        return Refusal(anna, "cards-gacha/master/master/pick", Pack(request));
    };

    EXPECT_EQ(draw(0, gacha->Cost), Errors::Economy::InsufficientFunds.ErrorCode);
    EXPECT_EQ(draw(1, gacha->ReRollCost), Refused::NoDrawRegistered.ErrorCode);

    Give("CollectionsMasterCoin", 20);
    EXPECT_EQ(draw(0, gacha->Cost), 0);
    EXPECT_EQ(draw(0, gacha->Cost), Refused::PendingDrawRegistered.ErrorCode);
    EXPECT_EQ(draw(2, gacha->ReRollCost), Refused::InvalidReRollNumber.ErrorCode);
    EXPECT_EQ(draw(1, gacha->ReRollCost), 0);
    EXPECT_NE(draw(2, gacha->ReRollCost), 0);
    EXPECT_EQ(draw(2, gacha->ReRollCostAfter(1)), 0);
    EXPECT_EQ(draw(3, gacha->ReRollCostAfter(2)), Refused::ReRollNotAvailable.ErrorCode);
    EXPECT_EQ(std::pair(Owns("Gems"), Owns("CollectionsMasterCoin")), std::pair(50 - 10 - 15, 10));

    const Text offered =
        anna.Get<MasterGachaPendingResponse>("cards-gacha/master/pending")->LootResultOptions.at(0);
    EXPECT_EQ(pick(albums[0]->AssociatedTileSet[0]), Refused::PickIsNotAnOption.ErrorCode);
    EXPECT_EQ(pick(offered), 0);
    EXPECT_EQ(pick(offered), Refused::NoDrawRegistered.ErrorCode);
    EXPECT_EQ(Owns(offered), 1);
}

// Three album coins buy a random tile. If the player already had it, it used to be worth 5 master coins, and
// now it is worth 1. The update pays the difference in advance.
TEST_F(ServerCollections, AnUpdateKeepsTheValueOfAlbumCoins) {
    Give("CollectionsMasterCoin", 2);
    Give("ThemedCoin." + albums[0]->Id, 10);
    Give("ThemedCoin." + albums[1]->Id, 2);
    // Turns the database into one from before the update.
    server.Restart([&] {
        SqliteFile database(server.Folder() / "server.db");
        for (auto* version : {"user_version", "application_id"}) {
            database.Run(Concat("PRAGMA ", version, " = 10").c_str());
        }
    });
    EXPECT_EQ(Owns("CollectionsMasterCoin"), 2 + 3 * 4);
}
