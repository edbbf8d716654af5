#include <gtest/gtest.h>

#include "app/lobby/api/lobby_badge_service.h"
#include "base/json.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/testing.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/collections_popups.h"
#include "metagame/collections/collections_service.h"
#include "metagame/collections/requests.h"
#include "modes/api/arena_models.h"
#include "platform/foundation/testing.h"
#include "sdk/ads/api/testing.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/inbox/card_pack_batch.h"

using namespace Lexaro;

namespace {

struct Collector : testing::Test, RunningMatch {
    Service<IPopupsService> popups;
    Service<ILexaroProfileService> profile;

    Collector() {
        settings["collections-enabled"] = "true";
        settings["inventory-adjust-may-credit"] = "true";
    }

    static Ref<AlbumModel> Album() {
        return Collections().Albums->Model->GetAlbums(AlbumsFilter::FEATURED).at(0);
    }
    // Reaches the level that unlocks the albums, and closes everything that opens then.
    void Unlock() {
        Give("Stars", 300);
        Until([] { return Service<ILevelUpService>()->CheckLevelup(); });
        Service<ILevelUpService>()->ShowLevelup(nullptr);
        Tap("Collect");
        Until([&] { return Collections().Packs->IsInitialized(); });
        Until([&] {
            Wait(0.5);
            TryTap("Floating/Buttons/NextStep");
            TryTap("Card/Close");  // other popups may have opened, too
            return !popups->IsPopupOpen();
        });
    }
    // Starts the client and unlocks the albums. The player doesn't get the free first pack, which would be
    // opened together with the next one.
    void StartWithoutFirstPack() {
        settings["collections-free-pack-store-listing-id"] = "";
        Start();
        Unlock();
    }
    void BuyGoldPack() {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, "CardPacksStore");
        Tap("GoldPack/Buy");
    }
    // Opens the day's free pack. While its cards are shown, a video offers more cards.
    Ref<FakeVideos> OpenPackWithVideo() {
        settings["collections-free-pack-store-listing-id"] = "";
        Start();
        const auto ads = FakeVideos::Install();
        Unlock();
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, "CardPacksStore");
        Tap("DailyPack/Buy");
        Await("Open/Done");
        return ads;
    }
    // Expects that this device and the server count the same.
    void ExpectInventoryInStep() {
        auto counts = [&] {
            std::vector<int> all{Album()->ScrapProgress->Progress, Album()->ThemedCoinsProgress->Progress,
                Album()->GetNumTilesCollected(), profile->GetInventory("CollectionsMasterCoin"),
                profile->GetInventory("Gems")};
            for (auto& card : Album()->AllCards()) all.push_back(card->Count);
            return all;
        };
        const auto before = counts();
        profile->RefreshInventory();
        Wait(0.3);
        EXPECT_EQ(counts(), before);
    }
};

}

TEST_F(Collector, PacksCanBeBoughtKeptAndOpenedTogether) {
    settings["claim-inbox-cardpacks-button-enabled"] = "true";
    Start();
    Testing::HeardLog log;

    // The albums are still locked.
    Tap("CollectionsButton");
    AwaitPopup("LockedMetaPopupContent");
    Tap("Card/Close");

    Unlock();
    Look("collections-01-home");
    EXPECT_EQ(Reads("CollectionsButton/Pip"), "1");

    // The first pack is a gift.
    Tap("CollectionsButton");
    Await("Gift/Pack");
    Look("collections-02-gift");
    Tap("Card/Accept");
    Await("Open/Done");
    Shot("collections-03-cards");
    EXPECT_EQ(Reads("Dock/Album/Meter"), Concat(Album()->CardsProgress->Progress, "/24"))
        << "The album's progress is shown as long as the cards are";
    Tap("Open/Done");
    AwaitPopup("CollectionsPopupContent");
    Look("collections-04-lobby");
    EXPECT_GE(Album()->CardsProgress->Progress, 3);
    EXPECT_FALSE(Collections().ShouldRunFtue());
    ExpectInventoryInStep();
    Tap("PageHeader/Back");

    // The store tells the odds of each pack.
    Give("Gems", 140);
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, "CardPacksStore");
    Look("collections-05-store");
    Tap("GoldPack/Art/Odds");
    Await("Content/Odds");
    Wait(0.2);
    EXPECT_EQ(Reads("Content/Odds"), "Common | 70% | Rare | 24% | Epic | 5% | Legendary | 1%");
    Look("collections-06-odds");
    Tap("Card/Accept");

    // The player buys four packs, and opens only one of them.
    Tap("CollectorBundle/Buy");
    AwaitPopup("BundlePurchaseConfirmation");
    Tap("Collect");
    Await("OpenOne");
    Look("collections-07-packs");
    Tap("OpenOne");
    Await("Open/Done");
    TapChild("Table", 0);
    AwaitPopup("CardDetailsPopup");
    Look("collections-08-drawn-card");
    Tap("Card/Accept");
    Tap("Open/Done");
    Look("collections-09-flight");
    Tap("Choice/Later");
    AwaitNoPopup();

    // The inbox opens the other three together.
    Tap("InboxButton");
    EXPECT_EQ(Reads(Await("OpenPacks").Path()), "Open packs (3)");
    Look("collections-10-inbox");
    Tap("OpenPacks");
    Await("Open/Done");
    EXPECT_EQ(Await("Table").ChildCount(), 16);
    Look("collections-11-many");
    Tap("Open/Done");
    Until([&] {
        TryTap("Onward/Continue");
        return popups->CurrentPopupName() == "InboxPopupContent";
    });
    Until([&] { return !Sees("OpenPacks"); });
    EXPECT_LT(Album()->ScrapProgress->Progress, 100);
    ExpectInventoryInStep();
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{});
}

TEST_F(Collector, TheFirstPackIsOfferedOnceAndNotAfterAMatch) {
    Start();
    Unlock();
    settings["tutorials-enabled"] = "true";

    int offers = 0;
    // Goes to the home lobby, and closes what opens there until nothing more comes.
    auto comeHome = [&](bool movesMouse = false) {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        for (double quiet = 0; quiet < 2.5; quiet += 0.5) {
            if (movesMouse) Input::Post({Input::Event::Move, Input::Mouse, {float(quiet), 300}});
            Wait(0.5);
            for (const char* button : {"Floating/Buttons/NextStep", "Card/Close"}) {
                if (TryTap(button)) quiet = 0;
            }
        }
    };

    for (int evening : {1, 2}) {
        Quit();
        Skip(TimeSpan::FromDays(1));
        Start();
        const auto counting =
            DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
                if (e.Opening && popups->CurrentPopupName() == "CollectionsMutlipanelPopup") ++offers;
            });

        Enter(Create()->GameId);
        comeHome();
        EXPECT_EQ(offers, evening - 1);

        for (int visit : {1, 2, 3}) {
            SCOPED_TRACE(visit);
            const bool movesMouse = visit < 3;
            Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE);
            Wait(1);
            comeHome(movesMouse);
            if (movesMouse) {
                EXPECT_EQ(offers, evening - 1) << "The offer would take the click that is meant for a match";
            }
        }
        EXPECT_EQ(offers, 1) << evening;
    }
    EXPECT_TRUE(Collections().ShouldRunFtue());
}

TEST_F(Collector, TheFirstOpeningOpensAllPacksTogether) {
    Start();
    Give("CardPack.Bronze", 1);
    Unlock();
    EXPECT_TRUE(Collections().ShouldRunFtue());

    Give("Gems", 140);
    BuyGoldPack();
    Await("Open/Done");
    EXPECT_EQ(Await("Table").ChildCount(), 16)
        << "The gold pack, the free pack and the older bronze pack are opened together";

    // The cards are larger in a wide window, and all of them fit into a narrow one.
    auto& table = Await("Table");
    auto sizeAt = [&](int width, int height) {
        Display::OpenHidden(width, height);
        Wait(0.5);
        const float size = table.Child(0).Place().scale->x;
        const float edge = table.Rect()->Size().x / 2 + 1;
        for (auto* card : table.Children()) {
            EXPECT_LE(std::abs(card->Rect()->anchoredPosition->x) + size * card->Rect()->Size().x / 2, edge);
        }
        return size;
    };
    const float wide = sizeAt(1600, 900);
    EXPECT_GT(wide, 1.3f * sizeAt(549, 975));

    Tap("Open/Done");
    AwaitNoPopup();
    EXPECT_FALSE(Collections().ShouldRunFtue());
    EXPECT_TRUE(std::ranges::none_of(
        Service<IInboxService>()->GetInbox(), [](auto& item) { return item->Rewards[0]->IsCardPack(); }));
    ExpectInventoryInStep();
}

TEST_F(Collector, EqualPacksFromTwoChestsOpenTogether) {
    StartWithoutFirstPack();
    Give("PrizeBox.Silver", 2);
    const auto listed = Ask(Api::ListPrizeBoxes());
    Until([&] { return listed.Ready(); });
    std::vector<Text> ids;
    for (auto& box : listed.Result()->Data->PrizeBoxes) ids.push_back(box->Id);

    // The adventures' lobby shows the header, too.
    Service<IRewardService>()->EnableHeader("Popups");
    Service<IPrizeBoxService>()->Show("Test", HarbixRewardModel::Parse("PrizeBox.Silver", 2, ids), nullptr);
    Tap("Skip");
    Await("Summary/Done");
    EXPECT_NE(Reads("Prizes").find("+2 | Silver packs"), std::string::npos) << Reads("Prizes");
    Tap("Summary/Done");
    Await("Open/Done");
    EXPECT_EQ(Await("Table").ChildCount(), 10);
    EXPECT_FALSE(Sees("HeaderToolbar/Bar")) << "The currency bar covers the album's counters.";
}

TEST_F(Collector, LateCardsAreStillShown) {
    StartWithoutFirstPack();
    Give("Gems", 70);
    for (const bool isTakenAway : {false, true}) {
        BuyGoldPack();
        AwaitPopup("CardPackFlow");
        const Connection hold = HoldRequests();
        if (isTakenAway) {
            Wait(1);
            popups->DestroyAllPopups();
        } else {
            Wait(11);
            Tap("Card/Accept");  // closes the notice about the delay
        }
        AwaitNoPopup();

        TellServer("hold=off");
        Await("Open/Done");
        EXPECT_EQ(Await("Table").ChildCount(), 6);
        Tap("Open/Done");
        AwaitNoPopup();
        ExpectInventoryInStep();
    }

    // The server is just as late when a wildcard becomes another card.
    for (auto& wildcard : Album()->Wildcards) Give(wildcard->CommodityKey());
    const auto card =
        *std::ranges::find_if(Album()->Books[0]->Cards, [](auto& card) { return !card->Owned(); });
    CollectionsPopups::OpenDetails(Album(), card);
    Tap("UseWildcard");
    Await("Card/Accept");
    const Connection hold = HoldRequests();
    Tap("Card/Accept");
    Wait(11);
    EXPECT_NE(Reads("Card").find("takes its time"), std::string::npos) << Reads("Card");
    Tap("Card/Accept");
    TellServer("hold=off");
    Until([&] { return card->Owned() && popups->CurrentPopupName() == "CollectionsVanityDetailsPopup"; });
}

TEST_F(Collector, ALateTileIsShownExactlyOnce) {
    StartWithoutFirstPack();
    Give(Album()->ThemedCoinCommodityKey, 6);

    auto draw = [this] {
        CollectionsPopups::OpenGacha(Album());
        Tap("Offer/Draw");
    };
    for (const bool isCalledAway : {false, true}) {
        const Connection hold = HoldRequests();
        draw();
        if (isCalledAway) {
            Wait(1);
            popups->DestroyAllPopups();
        } else {
            // The player leaves, and comes back for the same tile.
            for (int tries = 0; tries < 2; ++tries) {
                if (tries > 0) {
                    popups->DestroyAllPopups();
                    draw();
                }
                Wait(12);
                Look("collections-late-tile");
                Tap("Card/Accept");  // closes the notice about the delay
            }
        }

        TellServer("hold=off");
        Await(isCalledAway ? "BaseVanityAcquiredPopupContentPopup" : "Won/New");
        popups->DestroyAllPopups();
        Wait(2);
        EXPECT_FALSE(popups->IsPopupOpen() || popups->IsLoadingAnyPopup())
            << "The player has already seen the tile";
        ExpectInventoryInStep();
    }
}

TEST_F(Collector, ALateTileIsShownEvenAfterTheNextDraw) {
    StartWithoutFirstPack();
    Give(Album()->ThemedCoinCommodityKey, 6);

    CollectionsPopups::OpenAlbum(Album());
    CollectionsPopups::OpenGacha(Album());
    Await("Offer/Draw");
    {
        const Connection hold = HoldRequests();
        Tap("Offer/Draw");
        Wait(12);
        Tap("Card/Accept");
        Wait(0.5);
        Hand::Press(Key::Back);
        Until([&] { return popups->CurrentPopupName() != "ThemedCoinGachaPopupContent"; });
    }
    Until([] { return Album()->GetNumTilesCollected() == 1; });

    CollectionsPopups::OpenGacha(Album());
    Tap("Offer/Draw");
    Await("Won/New");
    popups->DestroyAllPopups();

    Await("BaseVanityAcquiredPopupContentPopup");  // shows the late tile
}

TEST_F(Collector, ALateAlbumPrizeWaitsForOpenPopupsToClose) {
    StartWithoutFirstPack();
    for (auto& card : Album()->AllCards()) {
        if (!card->IsWildCard) Give(card->CommodityKey(), 1);
    }

    const Connection hold = HoldRequests();
    Collections().Albums->ClaimAlbum(Album());
    Wait(12);
    CollectionsPopups::OpenHowToPlay();
    Await("Card/Accept");
    TellServer("hold=off");
    Wait(2);

    EXPECT_EQ(popups->PopupCount(), 1);
    Tap("Card/Accept");
    Until([&] { return popups->CurrentPopupName() == "PrizeBox_Popup"; });
    popups->DestroyAllPopups();
}

TEST_F(Collector, PrizesClaimedOnAnotherDeviceAreNotOffered) {
    StartWithoutFirstPack();
    for (auto& card : Album()->AllCards()) {
        if (!card->IsWildCard) Give(card->CommodityKey(), 1);
    }

    const Text id = Album()->Dto->Id;
    bool isClaimed = false;
    // The albums' controller doesn't know of these requests, as if another device had sent them.
    for (auto& book : Album()->Books) {
        Service<INetworkRequestService>()->SendNetworkRequest(Api::ClaimAlbumSet(id, book->Dto->Id), nullptr);
    }
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ClaimAlbum(id), [&](auto answer) { isClaimed = answer->IsSuccess; });
    Until([&] { return isClaimed; });

    EXPECT_FALSE(Collections().Albums->ClaimBooks(Album()).empty());
    Collections().Albums->ClaimAlbum(Album());
    Wait(2.5);  // until the client has fetched the inventory again
    EXPECT_FALSE(popups->IsPopupOpen());
    EXPECT_FALSE(Album()->HasGrandReward());
    EXPECT_TRUE(Collections().Albums->ClaimBooks(Album()).empty());
}

TEST_F(Collector, ThePackThatCompletesTheAlbumLeadsToItsPrize) {
    settings["collections-free-pack-store-listing-id"] = "";
    troubled = true;  // the second server doesn't know the player, which causes errors

    // The first server shows which cards the pack contains. The second one draws the same cards, and there
    // the player already has all others.
    std::vector<Text> drawn;
    for (const bool completes : {false, true}) {
        Start();
        Unlock();
        Give("Gems", 35);
        for (auto& card : Album()->AllCards()) {
            if (completes && !card->IsWildCard && !std::ranges::count(drawn, card->CommodityKey())) {
                Give(card->CommodityKey(), 1);
            }
        }
        TellServer("seed=77");
        BuyGoldPack();
        Await("Open/Done");
        if (completes) break;
        for (auto& card : Album()->AllCards()) {
            if (!card->IsWildCard && card->Owned()) drawn.push_back(card->CommodityKey());
        }
        Quit();
        ReplaceServer();
    }

    Look("collections-70-marks");
    Tap("Open/Done");
    Await("Onward/ClaimAlbum");
    Look("collections-71-album-complete");
    const int gems = profile->GetInventory("Gems");
    Tap("Onward/ClaimAlbum");
    Until([&] { return profile->GetInventory("Gems") == gems + 200; });
    Until([&] {
        TryTap("Onward/Continue");
        return popups->CurrentPopupName() == "PrizeBox_Popup";
    });
}

TEST_F(Collector, WildcardsCompleteBooksAndAlbumCoinsDrawTiles) {
    settings["collections-free-pack-store-listing-id"] = "";
    Start();
    Testing::HeardLog log;
    Unlock();
    const auto album = Album();
    const auto last = album->Books[0]->Cards[0];
    for (auto& card : album->Books[0]->Cards) {
        if (card != last) Give(card->CommodityKey(), 1);
    }
    Give(album->Wildcards[2]->CommodityKey(), 1);

    // Before the first book, the player looks at past albums and at the explanation.
    Tap("CollectionsButton");
    Tap("Past");
    Look("collections-20-past");
    const std::string alphabetical = Reads(Await("Content/Albums").Child(0).Path());
    Tap("Direction");
    Wait(0.1);
    EXPECT_NE(Reads(Await("Content/Albums").Child(0).Path()), alphabetical);
    Tap("PageHeader/Back");
    Tap("HowTo");
    Look("collections-21-how-to");
    Tap("Card/Accept");

    // A wildcard becomes the card that the book lacks.
    TapChild("Running/Albums", 0);
    Look("collections-22-album");
    TapChild("Columns/Books", 0);
    Look("collections-23-book");
    Tap("Spares/Wildcards");
    Look("collections-24-wildcards");
    Tap("Card/Accept");
    TapChild("Row1", 0);
    Look("collections-25-missing");
    EXPECT_TRUE(Sees("Sources/Source")) << "A player with a wildcard also sees where to get card packs";
    Tap("UseWildcard");
    Look("collections-26-create");
    Tap("Card/Accept");
    Await("BookComplete");
    Look("collections-27-created");
    Until([&] { return album->ThemedCoinsProgress->Progress == 3; });
    EXPECT_EQ(album->Wildcards[2]->Count, 0);
    Tap("Card/Close");
    Tap("Sheet/Next");
    Look("collections-28-empty-book");
    Tap("PageHeader/Back");

    // The book has brought three album coins, which draw a tile.
    Tap("GetTile");
    Look("collections-29-gacha");
    Tap("Offer/Draw");
    Await("Won/New");
    Look("collections-30-new-tile");
    Tap("New/Equip");
    auto won = *std::ranges::find_if(album->ThemeCoinRewards, [](auto& tile) { return tile->Collected; });
    Until([&] { return Service<IVanityService>()->GetTileModel(won->CommodityKey)->IsEquipped; });
    Frame();  // sends the choice to the server before the profile is loaded
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
    const Text worn = Concat("Tile · ", Service<IVanityService>()->GetTileModel(won->CommodityKey)->Name);
    Until([&] { return Sees("Cards") && Reads("Cards").find(worn.View()) != std::string::npos; });
    Hand::Press(Key::Back);
    Tap("Won/Continue");
    Await("Waiting/Tiles/Shelf/ShelfTile/New");
    Tap("PageHeader/Back");
    Await("Columns/Tiles/Shelf/ShelfTile/New");
    Look("collections-38-new-tile-in-album");

    // When the player has all tiles of the album, a draw leads on to the master coins. For them, the player
    // chooses one of several tiles, and can pay gems for another choice.
    for (auto& tile : album->ThemeCoinRewards) {
        if (!tile->Collected) Give(tile->CommodityKey, 1);
    }
    Give(album->ThemedCoinCommodityKey, 3);
    Give("CollectionsMasterCoin", 5);
    Tap("GetTile");
    Tap("Offer/Draw");
    Await("ToMaster");
    Look("collections-31-duplicate");
    Tap("ToMaster");
    Look("collections-32-master");
    Tap("Offer/Draw");
    AwaitPopup("LexaroCoinGachaSelectATile");
    Look("collections-33-choice");
    const auto draw = Collections().MasterGacha->DrawModel;
    const auto offered = draw->LootResultOptions;
    Give("Gems", 1);
    const int gems = profile->GetInventory("Gems");
    EXPECT_EQ(Reads("Gems/Amount"), Concat(gems));
    Tap("Card/Close");  // costs nothing
    Tap("Offer/Draw");
    Tap("Reroll");
    EXPECT_EQ(draw->LootResultOptions, offered);
    Look("collections-34-reroll");
    Tap("Card/Accept");
    Until([&] { return draw->ReRollNumber == 1; });
    EXPECT_EQ(profile->GetInventory("Gems"), gems - 10);
    const Text wanted = draw->LootResultOptions.at(1);
    EXPECT_EQ(std::ranges::count(offered, wanted), 0);
    TapChild("Choices", 1);
    Look("collections-35-keep");
    Tap("Card/Accept");
    Tap("Won/Continue");
    EXPECT_EQ(profile->GetInventory(wanted), 1);
    Tap("PageHeader/Back");
    TapChild("Tiles/Shelf", 0);
    Look("collections-36-tile");
    Tap("ViewAlbum");
    EXPECT_EQ(popups->PopupCount(), 2);

    // After a claim has failed, the player can try again.
    for (auto& card : album->AllCards()) {
        if (!card->IsWildCard && !card->Owned()) Give(card->CommodityKey(), 1);
    }
    TellServer("route=card-collections/me/albums&faults=400");
    Tap("ClaimAlbum");
    AwaitPopup("CollectionsServerErrorPopup");
    Look("collections-37-error");
    Tap("Card/Accept");

    int flights = 0;
    const Connection flying = DomainEvents::RegisterDomainEventHandler<RewardFlyUpEvent>([&](auto& e) {
        if (e.Option == RewardFlyUpEvent::START) ++flights;
    });
    Tap("ClaimAlbum");
    Wait(0.6);
    Shot("collections-39-gems");
    EXPECT_EQ(flights, 1) << "The gems fly to their counter";
    Tap("Skip");
    Await("Summary/Done");
    // The chest may contain gems, too. The summary lists them like this: "+20 | Gems".
    const std::string summary = Reads("Prizes");
    const size_t at = summary.find(" | Gems");
    const int inChest = at == std::string::npos ? 0 : std::stoi(summary.substr(summary.rfind('+', at) + 1));
    Tap("Summary/Done");
    Await("Open/Done");  // the card pack from the chest
    EXPECT_TRUE(album->Claimed);
    EXPECT_EQ(profile->GetInventory("Gems"), gems - 10 + 200 + inChest) << summary;
    ExpectInventoryInStep();
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 1) << "Only the failed claim logs an error";
}

TEST_F(Collector, AnUncollectedTileShowsBadgesOnTheWayToIt) {
    StartWithoutFirstPack();
    Tap("CollectionsButton");
    AwaitPopup("CollectionsPopupContent");
    EXPECT_FALSE(Sees("Links/Inventory/Pip"));
    Tap("PageHeader/Back");
    EXPECT_FALSE(Sees("CollectionsButton/News"));

    for (int shard : {1, 2, 3}) Give(Concat("Card.Jewels.Emerald.", shard));
    Await("CollectionsButton/News");
    Look("collections-60-tile-at-home");
    Tap("CollectionsButton");
    Await("Links/Inventory/Pip");
    Look("collections-61-tile-in-lobby");
    EXPECT_EQ(Reads("Links/Inventory"), "My tiles | 1");

    TellServer("setting=collections-enabled:false");
    Service<IConfigSettingsService>()->RefreshSettings(
        /*callback=*/nullptr, NetworkRequestPriority::High, /*forceRefresh=*/true);
    Until([] { return Service<LobbyBadgeService>()->GetBadges(NavigationViews::LOBBY_TILES) == 0; });
}

TEST_F(Collector, AVideoAddsCardsAndPackManiaAddsPacks) {
    const auto ads = OpenPackWithVideo();
    const size_t dealt = Await("Table").ChildCount();
    Look("collections-40-video");
    EXPECT_TRUE(Reads("Open/Video").starts_with("More cards for a video\n1–2 × Common / 1 × Rare"))
        << Reads("Open/Video");

    ads->IsWatched = false;
    Tap("Open/Video");
    Wait(0.5);
    EXPECT_EQ(Await("Table").ChildCount(), dealt);

    ads->IsWatched = true;
    Tap("Open/Video");
    Until([&] { return Await("Table").ChildCount() > dealt; });
    // The cards stay until the player closes them.
    Wait(5);
    Tap("Open/Done");
    AwaitNoPopup();
    ExpectInventoryInStep();

    const auto manifest = FromJson<VureDuvidManifestResponse>(std::string_view(R"({
        "TimedEvents": [{"Id": "over", "StartTime": "2027-03-01T00:00:00Z", "EndTime": "2027-03-02T00:00:00Z",
                         "Targets": [{"Feature": "ADVENTURE", "CardPackId": "CardPack.Gold", "Quantity": 1}]},
                        {"Id": "now", "StartTime": "2027-03-10T00:00:00Z", "EndTime": "2027-03-11T00:00:00Z",
                         "Targets": [{"Feature": "GAUNTLET", "CardPackId": "CardPack.Bronze", "Quantity": 2}]}],
        "FixedEvents": [{"Id": "room", "Targets": [{"Feature": "SIT_N_GO", "Multiplier": 2}]}]})"));
    VureDuvidController mania;
    mania.Take(*manifest);
    EXPECT_EQ(mania.GetGameModes(), std::set{Lexaro::GameMode::GAUNTLET});
    EXPECT_TRUE(mania.GenerateRewardModels(Lexaro::GameMode::ADVENTURE).empty());
    const auto extra = mania.GenerateRewardModels(Lexaro::GameMode::GAUNTLET);
    ASSERT_EQ(extra.size(), 1);
    EXPECT_TRUE(extra[0]->IsCardPack() && extra[0]->Quantity == 2);

    // A fixed event lasts as long as its arena.
    LexaroArenaUpdateEvent rooms;
    auto& room = *rooms.Cards.emplace_back(Make<LexaroArenaModel>());
    room.VureDuvidFixedEventId = "room";
    room.StartsOn = manifest->TimedEvents[1]->StartTime;
    room.ExpiresOn = manifest->TimedEvents[1]->EndTime;
    DomainEvents::Raise(rooms);
    EXPECT_EQ(mania.GetGameModes(), (std::set{Lexaro::GameMode::GAUNTLET, Lexaro::GameMode::SIT_N_GO}));

    // The inbox opens as many packs together as the limit allows. It skips items with too many packs.
    IInboxService::Items inbox;
    for (int packs : {4, 8, 3, 5}) {
        inbox.emplace_back(Make<InboxModel>())->Rewards = {Make<HarbixRewardModel>("CardPack.Bronze", packs)};
    }
    EXPECT_EQ(CardPackBatch::Choose(inbox, 10).Packs, 7);
}

TEST_F(Collector, LateCardsFromAVideoAreStillShown) {
    const auto ads = OpenPackWithVideo();
    auto owned = [] {
        int cards = 0;
        for (auto& card : Album()->AllCards()) cards += card->Count;
        return cards;
    };
    const int dealt = owned();
    EXPECT_GT(dealt, 0);

    const Connection hold = HoldRequests();
    Tap("Open/Video");
    Wait(11);
    Tap("Card/Accept");  // closes the notice about the delay
    Tap("Open/Done");
    AwaitNoPopup();

    TellServer("hold=off");
    Until([&] { return owned() > dealt; });
    Await("Open/Done");
    EXPECT_EQ(Await("Table").ChildCount(), owned() - dealt);
    Tap("Open/Done");
    AwaitNoPopup();
    ExpectInventoryInStep();
}

TEST_F(Collector, AnErrorIsShownIfAVideosCardsAreRefused) {
    const auto ads = OpenPackWithVideo();
    const Connection hold = HoldRequests();
    Tap("Open/Video");
    Wait(11);
    Tap("Card/Accept");  // closes the notice about the delay
    Tap("Open/Done");
    AwaitNoPopup();

    TellServer("route=ad-rewards&faults=400,400,400&hold=off");
    Await("CollectionsServerErrorPopupPopup");
}

TEST_F(Collector, AVideosCardsAreShownEvenIfTheirPopupClosed) {
    const auto ads = OpenPackWithVideo();
    const int dealt = Await("Table").ChildCount();
    ads->Meanwhile = [&] { popups->DestroyAllPopups(); };

    Tap("Open/Video");
    AwaitNoPopup();
    Await("Open/Done");
    EXPECT_LT(Await("Table").ChildCount(), dealt) << "Only the video's cards are shown";
    Tap("Open/Done");
    AwaitNoPopup();
    ExpectInventoryInStep();
}

TEST_F(Collector, TheTutorialLeadsThroughTheFirstPackToTheAlbums) {
    settings.erase("tutorials-enabled");
    Start();
    Give("CardPack.Bronze", 4);
    Unlock();

    Service<ITriggerService> triggers;
    Wait(3);
    if (!popups->IsPopupOpen()) Tap("CollectionsButton");
    Await("Gift/Pack");
    Tap("Card/Accept");
    Until([&] { return triggers->FtueCheckSequenceRunning(FtueSequences::COLLECTIONS_CARD); });
    Look("collections-50-tutorial");

    std::set<Text> seen;
    for (auto* view : Await("Table").GetInChildren<ViewModel<CardModel>>()) {
        auto& card = *view->Model();
        if (!card.IsWildCard) {
            const bool isFirst = seen.insert(card.CommodityKey()).second;
            EXPECT_EQ(card.IsDuplicate, !isFirst) << card.CommodityKey();
        }
    }
    EXPECT_LT(seen.size(), Await("Table").ChildCount()) << "At least one card is a duplicate";

    Tap("Floating/Buttons/NextStep");
    Until([&] { return triggers->FtueCheckSequenceRunning(FtueSequences::COLLECTIONS_DUPLICATED_CARD); });
    Look("collections-50-duplicates");
    Tap("Floating/Buttons/NextStep");
    Until([&] { return !triggers->FtueRunning(); });

    // The cards stay until the player closes them.
    Wait(10);
    Tap("Open/Done");
    Until([&] { return popups->CurrentPopupName() != "CardPackFlow"; });
    Wait(1);
    if (!popups->IsPopupOpen()) Tap("CollectionsButton");
    Until([&] { return triggers->FtueCheckSequenceRunning(FtueSequences::COLLECTIONS_LOBBY_FTUE); });
    Look("collections-51-tutorial");
    TapChild("Running/Albums", 0);
    Await("Columns/Books");
    EXPECT_FALSE(triggers->FtueRunning());
}

TEST_F(Collector, WhenAnAlbumEndsTheNextOneIsThereAtOnce) {
    Start();
    Unlock();
    const Text ended = Album()->Dto->Id;

    Skip(*Album()->TimerModel->ExpireTime() - Clock::Instance()->ServerTime());
    Until([&] {
        const auto running = Collections().Albums->Model->GetAlbums(AlbumsFilter::FEATURED);
        return !running.empty() && running[0]->Dto->Id != ended &&
            Collections().Packs->GetCardPackByCommodity("CardPack.Gold")->Album == running[0];
    });
}

TEST_F(Collector, WeekendPackManiaIsShownInTheModesLobby) {
    StartWithoutFirstPack();
    auto isPackManiaOn = [] {
        auto& mania = Collections().PackMania();
        return mania.GetActiveTimedEvent(Lexaro::GameMode::ADVENTURE) ||
            mania.GetActiveTimedEvent(Lexaro::GameMode::GAUNTLET);
    };
    EXPECT_FALSE(isPackManiaOn());

    Quit();
    Skip(TimeSpan::FromDays(3));  // to the weekend, when adventures bring packs
    Start();
    Until(isPackManiaOn);
    Collections().PackMania().CurrentModel()->CallCTA();
    Until([&] {
        Wait(0.5);
        TryTap("Card/Close");  // the explanation of adventures may have opened
        return Hand::Obstacle("Mania/PackMania").empty();
    });
    Look("collections-60-mania");
    Tap("Mania/PackMania");
    Await("Content/Go");
    Look("collections-61-mania");

    Quit();
    Skip(TimeSpan::FromDays(7));  // to the next weekend, when the gauntlet brings packs
    Start();
    Until(isPackManiaOn);
    EXPECT_EQ(Collections().PackMania().GetGameModes().count(Lexaro::GameMode::GAUNTLET), 1);
    Until([&] {
        Wait(0.5);
        TryTap("Card/Close");  // a reminder of a quest may have opened
        // The link works only when the server has sent the gauntlet.
        if (!popups->IsPopupOpen()) Collections().PackMania().CurrentModel()->CallCTA();
        for (int i = 0; i < popups->PopupCount(); ++i) {
            if (popups->GetOpenPopupNameByIndex(i).View().find("Gauntlet") != std::string_view::npos) {
                return true;
            }
        }
        return false;
    });
}
