/*
 * Plays the albums through a running client: the tests tap nodes by their paths, wait for popups
 * and compare what is shown with the models. Give, Skip and ControlServer change the player's
 * goods, the time and the server's behaviour from outside. The Collector fixture switches the
 * feature on, and its helpers take the player past the level that unlocks the albums, which has to
 * happen before Album() can be used. Tests of late answers hold the requests, let the client show
 * its notice, and then release them. Many tests end by comparing the local counts with a freshly
 * fetched inventory.
 */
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

    // Start() isn't called here, so that a test can still change settings before the client runs.
    Collector() {
        settings["collections-enabled"] = "true";
        settings["inventory-adjust-may-credit"] = "true";
    }

    // Throws if no album is running, so the albums must have loaded. The result isn't kept
    // anywhere: after the end of an album, the same call returns the next one.
    static Ref<AlbumModel> Album() {
        return Collections().Albums->Model->GetAlbums(AlbumsFilter::FEATURED).at(0);
    }
    // Reaches the level that unlocks the albums, and closes everything that opens then.
    void UnlockAlbums() {
        Give("Stars", 300);
        // The stars arrive with a delay, so the check is repeated until the client has noticed the
        // new level.
        WaitUntil([] { return Service<ILevelUpService>()->CheckLevelup(); });
        Service<ILevelUpService>()->ShowLevelup(nullptr);
        Tap("Collect");
        // InitData loads the packs after the albums, so Album() can be used from here on.
        WaitUntil([&] { return Collections().Packs->IsInitialized(); });
        // Popups may follow one another. Each round waits for half a second, so that the next one
        // has time to open before the loop decides that none is left.
        WaitUntil([&] {
            Wait(0.5);
            TryTap("Floating/Buttons/NextStep");
            TryTap("Card/Close");  // other popups may have opened, too
            return !popups->IsPopupOpen();
        });
    }
    // Starts the client and unlocks the albums. The player doesn't get the free first pack, which would be
    // opened together with the next one.
    void StartWithoutFirstPack() {
        // Without the free pack, ShouldRunFtue() is false. The lobby then opens without the gift,
        // and a gold pack shows just its own 6 cards.
        settings["collections-free-pack-store-listing-id"] = "";
        Start();
        UnlockAlbums();
    }
    // Starts from the home lobby with no popup open, because the button must be reachable.
    void OpenAlbum() {
        Tap("CollectionsButton");
        TapChild("Running/Albums", 0);
    }
    // The caller must give the gems first. The tests count on 35 for one pack.
    void BuyGoldPack() {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, "CardPacksStore");
        Tap("GoldPack/Buy");
    }
    // Opens the day's free pack. While its cards are shown, a video offers more cards.
    Ref<FakeVideos> OpenPackWithVideo() {
        settings["collections-free-pack-store-listing-id"] = "";
        Start();
        // Installed before the pack is opened, because the offer of a video appears together with
        // its cards. The caller uses the returned object to decide whether the video is watched
        // and what happens meanwhile.
        const auto ads = FakeVideos::Install();
        UnlockAlbums();
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, "CardPacksStore");
        Tap("DailyPack/Buy");
        AwaitNode("Open/Done");
        return ads;
    }
    // Expects that this device and the server count the same.
    void ExpectInventoryInStep() {
        auto countAll = [&] {
            // The order is fixed, so a failed comparison can be read by position: scrap, themed
            // coins, tiles, master coins, gems, and then the cards one by one.
            std::vector<int> all{Album()->ScrapProgress->Progress, Album()->ThemedCoinsProgress->Progress,
                Album()->GetNumTilesCollected(), profile->GetInventory("CollectionsMasterCoin"),
                profile->GetInventory("Gems")};
            for (auto& card : Album()->AllCards()) all.push_back(card->Count);
            return all;
        };
        // The lambda reads the live models, so it has to run once before the refresh and once
        // after it. A difference means that the client had counted something wrongly or missed it.
        // Requests mustn't be held at this point, or the refresh changes nothing and the
        // comparison proves nothing.
        const auto before = countAll();
        profile->RefreshInventory();
        Wait(0.3);
        EXPECT_EQ(countAll(), before);
    }
};

}

// Follows one player from the locked albums through the gift, the store's odds and a bundle to the
// inbox. The steps build on each other: the bundle's unopened packs are the ones that the inbox
// opens later.
TEST_F(Collector, PacksCanBeBoughtKeptAndOpenedTogether) {
    settings["claim-inbox-cardpacks-button-enabled"] = "true";
    Start();
    // Created after Start(), so the check at the end covers the errors logged from here on.
    Testing::HeardLog log;

    // The albums are still locked.
    Tap("CollectionsButton");
    AwaitPopup("LockedMetaPopupContent");
    Tap("Card/Close");

    UnlockAlbums();
    EXPECT_EQ(TextOf("CollectionsButton/Pip"), "1");

    // The first pack is a gift.
    Tap("CollectionsButton");
    AwaitNode("Gift/Pack");
    Tap("Card/Accept");
    AwaitNode("Open/Done");
    EXPECT_EQ(TextOf("Dock/Album/Meter"), Concat(Album()->CardsProgress->Progress, "/24"))
        << "The album's progress is shown as long as the cards are";
    Tap("Open/Done");
    AwaitPopup("CollectionsPopupContent");
    EXPECT_GE(Album()->CardsProgress->Progress, 3);
    EXPECT_FALSE(Collections().ShouldRunFtue());
    ExpectInventoryInStep();
    Tap("PageHeader/Back");

    // The store tells the odds of each pack.
    Give("Gems", 140);
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, "CardPacksStore");
    Tap("GoldPack/Art/Odds");
    AwaitNode("Content/Odds");
    Wait(0.2);
    EXPECT_EQ(TextOf("Content/Odds"), "Common | 70% | Rare | 24% | Epic | 5% | Legendary | 1%");
    Tap("Card/Accept");

    // The player buys four packs, and opens only one of them.
    Tap("CollectorBundle/Buy");
    AwaitPopup("BundlePurchaseConfirmation");
    Tap("Collect");
    AwaitNode("OpenOne");
    Tap("OpenOne");
    AwaitNode("Open/Done");
    TapChild("Table", 0);
    AwaitPopup("CardDetailsPopup");
    Tap("Card/Accept");
    // The card whose details were open must return to the size of its neighbour.
    EXPECT_EQ(*AwaitNode("Table").Child(0).Place().scale, *AwaitNode("Table").Child(1).Place().scale);
    Tap("Open/Done");
    // Leaves the other three of the four packs unopened, which is why the inbox counts 3 below.
    Tap("Choice/Later");
    AwaitNoPopup();

    // The inbox opens the other three together.
    Tap("InboxButton");
    EXPECT_EQ(TextOf(AwaitNode("OpenPacks").Path()), "Open packs (3)");
    Tap("OpenPacks");
    AwaitNode("Open/Done");
    EXPECT_EQ(AwaitNode("Table").ChildCount(), 16);
    Tap("Open/Done");
    // Depending on the cards, more steps may come before the inbox is back, so Continue is tapped
    // whenever it is there.
    WaitUntil([&] {
        TryTap("Onward/Continue");
        return popups->CurrentPopupName() == "InboxPopupContent";
    });
    WaitUntil([&] { return !IsShown("OpenPacks"); });
    EXPECT_LT(Album()->ScrapProgress->Progress, 100);
    ExpectInventoryInStep();
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{});
}

// Plays two evenings with the same steps. On the first, the offer comes at the third visit from
// the store. On the second it doesn't come at all, because the flag stored by OfferFirstPack
// outlasts the restart. So the count goes from 0 to 1 and stays there.
TEST_F(Collector, TheFirstPackIsOfferedOnceAndNotAfterAMatch) {
    Start();
    UnlockAlbums();
    // OfferFirstPack needs this setting. It is switched on after the unlocking, so that the offer
    // can't come before the counting starts.
    settings["tutorials-enabled"] = "true";

    int offerCount = 0;
    // Goes to the home lobby, and closes what opens there until nothing more comes.
    auto returnHome = [&](bool movesMouse = false) {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        // Five rounds of half a second without a tap end the loop. A tap sets the count to 0, but
        // the loop's step still adds 0.5, so four more quiet rounds are enough after it.
        for (double quiet = 0; quiet < 2.5; quiet += 0.5) {
            // The position differs from round to round, so the mouse really moves and the home
            // lobby doesn't count as quiet.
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
                // The event is also raised for changes other than an opening, so these are
                // filtered out.
                if (e.Opening && popups->CurrentPopupName() == "CollectionsMutlipanelPopup") ++offerCount;
            });

        // The first return home comes from a match. Both conditions in OfferFirstPack hold the
        // offer back here, the first visit and the match.
        EnterGame(CreateGame()->GameId);
        returnHome();
        EXPECT_EQ(offerCount, evening - 1);

        for (int visit : {1, 2, 3}) {
            SCOPED_TRACE(visit);
            // At visits 1 and 2 the mouse keeps moving, and the offer has to wait. At visit 3 it
            // rests, and the offer may open.
            const bool movesMouse = visit < 3;
            Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE);
            Wait(1);
            returnHome(movesMouse);
            if (movesMouse) {
                EXPECT_EQ(offerCount, evening - 1)
                    << "The offer would take the click that is meant for a match";
            }
        }
        EXPECT_EQ(offerCount, 1) << evening;
    }
    // The offer was closed without taking the pack, which must still be available in the lobby.
    EXPECT_TRUE(Collections().ShouldRunFtue());
}

TEST_F(Collector, TheFirstOpeningOpensAllPacksTogether) {
    Start();
    // Given while the albums are locked, so it can't be opened yet. InitData doesn't send it to
    // the inbox either, because the free pack is still available.
    Give("CardPack.Bronze", 1);
    UnlockAlbums();
    EXPECT_TRUE(Collections().ShouldRunFtue());

    Give("Gems", 140);
    BuyGoldPack();
    AwaitNode("Open/Done");
    // The gold pack has 6 cards, which leaves 10 for the other two packs.
    EXPECT_EQ(AwaitNode("Table").ChildCount(), 16)
        << "The gold pack, the free pack and the older bronze pack are opened together";

    // The cards are larger in a wide window, and all of them fit into a narrow one.
    auto& table = AwaitNode("Table");
    // Resizes the window, checks that the cards fit and returns their scale. A card's outer edge
    // is its distance from the middle plus half its scaled width. For a table 1000 wide the limit
    // is 501: a card 200 wide at scale 0.5 and position 440 ends at 490 and fits.
    auto cardSizeAt = [&](int width, int height) {
        Display::OpenHidden(width, height);
        Wait(0.5);
        const float size = table.Child(0).Place().scale->x;
        const float edge = table.Rect()->Size().x / 2 + 1;
        for (auto* card : table.Children()) {
            EXPECT_LE(std::abs(card->Rect()->anchoredPosition->x) + size * card->Rect()->Size().x / 2, edge);
        }
        return size;
    };
    const float wide = cardSizeAt(1600, 900);
    // The wide size is measured first, so the window stays narrow for the rest of the test.
    EXPECT_GT(wide, 1.3f * cardSizeAt(549, 975));

    Tap("Open/Done");
    AwaitNoPopup();
    EXPECT_FALSE(Collections().ShouldRunFtue());
    // Looks at the first reward of each item. A pack left in the inbox would mean that it was
    // opened but is still offered.
    EXPECT_TRUE(std::ranges::none_of(
        Service<IInboxService>()->GetInbox(), [](auto& item) { return item->Rewards[0]->IsCardPack(); }));
    ExpectInventoryInStep();
}

TEST_F(Collector, EqualPacksFromTwoChestsOpenTogether) {
    StartWithoutFirstPack();
    Give("PrizeBox.Silver", 2);
    // The ids are fetched from the server directly, because Show needs to know which boxes it
    // opens.
    const auto boxList = SendRequest(Api::ListPrizeBoxes());
    WaitUntil([&] { return boxList.Ready(); });
    std::vector<Text> ids;
    for (auto& box : boxList.Result()->Data->PrizeBoxes) ids.push_back(box->Id);

    // The adventures' lobby shows the header, too.
    Service<IRewardService>()->EnableHeader("Popups");
    Service<IPrizeBoxService>()->Show("Test", HarbixRewardModel::Parse("PrizeBox.Silver", 2, ids), nullptr);
    Tap("Skip");
    AwaitNode("Summary/Done");
    // The two chests' packs are added up in one line, and not listed as "+1" twice.
    EXPECT_NE(TextOf("Prizes").find("+2 | Silver packs"), std::string::npos) << TextOf("Prizes");
    Tap("Summary/Done");
    AwaitNode("Open/Done");
    // Two silver packs with 5 cards each.
    EXPECT_EQ(AwaitNode("Table").ChildCount(), 10);
    EXPECT_FALSE(IsShown("HeaderToolbar/Bar")) << "The currency bar covers the album's counters.";
}

TEST_F(Collector, LateCardsAreStillShown) {
    StartWithoutFirstPack();
    Give("Gems", 70);
    // In the first round the player waits for the notice and closes it. In the second, the popups
    // disappear before the notice comes. In both, the cards must open by themselves when the
    // answer arrives.
    for (const bool isTakenAway : {false, true}) {
        BuyGoldPack();
        AwaitPopup("CardPackFlow");
        // The hold begins only when the pack's popup is there, so that the purchase itself goes
        // through.
        const Connection hold = HoldRequests();
        if (isTakenAway) {
            Wait(1);
            popups->DestroyAllPopups();
        } else {
            // Long enough for the client to give up waiting and show its notice.
            Wait(11);
            Tap("Card/Accept");  // closes the notice about the delay
        }
        AwaitNoPopup();

        ControlServer("hold=off");
        AwaitNode("Open/Done");
        EXPECT_EQ(AwaitNode("Table").ChildCount(), 6);
        Tap("Open/Done");
        AwaitNoPopup();
        ExpectInventoryInStep();
    }

    // The server is just as late when a wildcard becomes another card.
    for (auto& wildcard : Album()->Wildcards) Give(wildcard->CommodityKey());
    // The packs opened above may have brought some cards of this book, so the first one still
    // lacking is looked up. The test relies on there being one.
    const auto card =
        *std::ranges::find_if(Album()->Books[0]->Cards, [](auto& card) { return !card->Owned(); });
    CollectionsPopups::OpenDetails(Album(), card);
    Tap("UseWildcard");
    AwaitNode("Card/Accept");
    // Held only now, because the wildcards had to arrive first.
    const Connection hold = HoldRequests();
    Tap("Card/Accept");
    Wait(11);
    EXPECT_NE(TextOf("Card").find("is taking its time"), std::string::npos) << TextOf("Card");
    Tap("Card/Accept");
    ControlServer("hold=off");
    // The late answer must do both: give the card and lead back to its details.
    WaitUntil([&] { return card->Owned() && popups->CurrentPopupName() == "CollectionsVanityDetailsPopup"; });
}

// The same tile must not be shown a second time, whether the player waits in the draw's popup or
// has been called away from it.
TEST_F(Collector, ALateTileIsShownExactlyOnce) {
    StartWithoutFirstPack();
    // Enough for two draws at 3 coins, one for each round. Coming back for the same tile in the
    // first round must not cost another 3.
    Give(Album()->ThemedCoinCommodityKey, 6);

    auto drawTile = [this] {
        CollectionsPopups::OpenGacha(Album());
        Tap("Offer/Draw");
    };
    for (const bool isCalledAway : {false, true}) {
        const Connection hold = HoldRequests();
        drawTile();
        if (isCalledAway) {
            Wait(1);
            popups->DestroyAllPopups();
        } else {
            // The player leaves, and comes back for the same tile.
            for (int tries = 0; tries < 2; ++tries) {
                if (tries > 0) {
                    // The earlier draw is still unanswered here. The second tap has to lead to
                    // that tile and not start a new draw.
                    popups->DestroyAllPopups();
                    drawTile();
                }
                Wait(12);
                Tap("Card/Accept");  // closes the notice about the delay
            }
        }

        ControlServer("hold=off");
        // Where the tile appears depends on what is open: the draw's own popup shows it if it is
        // still there, otherwise a separate popup does.
        AwaitNode(isCalledAway ? "BaseVanityAcquiredPopupContentPopup" : "Won/New");
        popups->DestroyAllPopups();
        // Gives a second showing the time to open, if one were still waiting.
        Wait(2);
        EXPECT_FALSE(popups->IsPopupOpen() || popups->IsLoadingAnyPopup())
            << "The player has already seen the tile";
        ExpectInventoryInStep();
    }
}

TEST_F(Collector, ALateTileIsShownEvenAfterTheNextDraw) {
    StartWithoutFirstPack();
    // 3 coins for the late draw and 3 for the next one.
    Give(Album()->ThemedCoinCommodityKey, 6);

    CollectionsPopups::OpenAlbum(Album());
    CollectionsPopups::OpenGacha(Album());
    AwaitNode("Offer/Draw");
    {
        // The block ends the hold: the connection is destroyed at its end, and the request goes
        // through without a command to the server.
        const Connection hold = HoldRequests();
        Tap("Offer/Draw");
        Wait(12);
        Tap("Card/Accept");
        Wait(0.5);
        // The player goes back to the album before the answer, so nobody has seen the tile when it
        // arrives.
        Hand::Press(Key::Back);
        WaitUntil([&] { return popups->CurrentPopupName() != "ThemedCoinGachaPopupContent"; });
    }
    // The first tile must be in the album before the next draw, so that the two draws can't be
    // mixed up.
    WaitUntil([] { return Album()->GetNumTilesCollected() == 1; });

    CollectionsPopups::OpenGacha(Album());
    Tap("Offer/Draw");
    AwaitNode("Won/New");
    popups->DestroyAllPopups();

    AwaitNode("BaseVanityAcquiredPopupContentPopup");  // shows the late tile
}

// The claim's answer arrives while the player reads something else. The prize mustn't cover that
// popup, but has to open as soon as it closes.
TEST_F(Collector, ALateAlbumPrizeWaitsForOpenPopupsToClose) {
    StartWithoutFirstPack();
    // Wildcards are left out, because the album is complete without them.
    for (auto& card : Album()->AllCards()) {
        if (!card->IsWildCard) Give(card->CommodityKey(), 1);
    }

    const Connection hold = HoldRequests();
    Collections().Albums->ClaimAlbum(Album());
    Wait(12);
    CollectionsPopups::OpenHowToPlay();
    AwaitNode("Card/Accept");
    ControlServer("hold=off");
    Wait(2);

    // Still just the explanation, two seconds after the answer was released.
    EXPECT_EQ(popups->PopupCount(), 1);
    Tap("Card/Accept");
    WaitUntil([&] { return popups->CurrentPopupName() == "PrizeBox_Popup"; });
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
    WaitUntil([&] { return isClaimed; });

    // The client still believes that the books' prizes are due, so this returns some of them and
    // asks for them. After the inventory has been fetched again, the same call must return none.
    EXPECT_FALSE(Collections().Albums->ClaimBooks(Album()).empty());
    Collections().Albums->ClaimAlbum(Album());
    Wait(2.5);  // until the client has fetched the inventory again
    EXPECT_FALSE(popups->IsPopupOpen());
    EXPECT_FALSE(Album()->HasGrandReward());
    EXPECT_TRUE(Collections().Albums->ClaimBooks(Album()).empty());
}

TEST_F(Collector, ThePackThatCompletesTheAlbumLeadsToItsPrize) {
    settings["collections-free-pack-store-listing-id"] = "";
    allowsClientErrors = true;  // the second server doesn't know the player, which causes errors

    // The first server shows which cards the pack contains. The second one draws the same cards, and there
    // the player already has all others.
    std::vector<Text> drawn;
    // The first round only finds out the pack's cards. The second gives the player every other
    // card and stops with the new cards still on the screen, for the steps after the loop.
    for (const bool completesAlbum : {false, true}) {
        Start();
        UnlockAlbums();
        Give("Gems", 35);
        for (auto& card : Album()->AllCards()) {
            // Cards drawn in the first round are left out, so that the pack has something to
            // complete. In the first round nothing is given, and the player owns just what the
            // pack brings.
            if (completesAlbum && !card->IsWildCard && !std::ranges::count(drawn, card->CommodityKey())) {
                Give(card->CommodityKey(), 1);
            }
        }
        // The seed is set at the same point in both rounds, right before the purchase, so that
        // both servers draw alike.
        ControlServer("seed=77");
        BuyGoldPack();
        AwaitNode("Open/Done");
        if (completesAlbum) break;
        // Without a free pack, the cards owned at this point are those from the gold pack.
        for (auto& card : Album()->AllCards()) {
            if (!card->IsWildCard && card->Owned()) drawn.push_back(card->CommodityKey());
        }
        Quit();
        ReplaceServer();
    }

    Tap("Open/Done");
    AwaitNode("Onward/ClaimAlbum");
    const int gems = profile->GetInventory("Gems");
    Tap("Onward/ClaimAlbum");
    // The album's prize contains 200 gems, which are credited before the chest is shown.
    WaitUntil([&] { return profile->GetInventory("Gems") == gems + 200; });
    WaitUntil([&] {
        TryTap("Onward/Continue");
        return popups->CurrentPopupName() == "PrizeBox_Popup";
    });
}

TEST_F(Collector, PastAlbumsCanBeSortedInBothDirections) {
    StartWithoutFirstPack();
    Tap("CollectionsButton");
    Tap("Past");
    const std::string alphabetical = TextOf(AwaitNode("Content/Albums").Child(0).Path());
    Tap("Direction");
    Wait(0.1);
    // Needs at least two past albums, because with one the first entry would be the same in both
    // directions.
    EXPECT_NE(TextOf(AwaitNode("Content/Albums").Child(0).Path()), alphabetical);
}

TEST_F(Collector, AWildcardBecomesTheCardThatABookLacks) {
    StartWithoutFirstPack();
    const auto album = Album();
    // This card alone is held back, so the book is complete once the wildcard has become it.
    const auto missingCard = album->Books[0]->Cards[0];
    for (auto& card : album->Books[0]->Cards) {
        if (card != missingCard) Give(card->CommodityKey(), 1);
    }
    Give(album->Wildcards[2]->CommodityKey(), 1);

    // The player reads how albums work, and then opens one.
    Tap("CollectionsButton");
    Tap("HowTo");
    Tap("Card/Accept");
    TapChild("Running/Albums", 0);
    TapChild("Columns/Books", 0);
    Tap("Spares/Wildcards");
    Tap("Card/Accept");
    TapChild("Row1", 0);
    Tap("Caption/Info");
    Tap("Card/Accept");
    EXPECT_TRUE(IsShown("Sources/Source")) << "A player with a wildcard also sees where to get card packs";
    Tap("UseWildcard");
    Tap("Card/Accept");
    AwaitNode("BookComplete");
    // A completed book brings 3 themed coins, and the player had none before.
    WaitUntil([&] { return album->ThemedCoinsProgress->Progress == 3; });
    EXPECT_EQ(album->Wildcards[2]->Count, 0);
    Tap("Card/Close");
    Tap("Sheet/Next");
    Tap("PageHeader/Back");
    ExpectInventoryInStep();
}

TEST_F(Collector, AlbumCoinsDrawATileThatCanBeEquipped) {
    StartWithoutFirstPack();
    const auto album = Album();
    Give(album->ThemedCoinCommodityKey, 3);
    OpenAlbum();
    Tap("GetTile");
    Tap("Offer/Draw");
    AwaitNode("Won/New");
    Tap("New/Equip");
    // The draw is random, so the tile is found by its state. The player had no tiles of this album
    // before, which leaves one match.
    auto wonTile = *std::ranges::find_if(album->ThemeCoinRewards, [](auto& tile) { return tile->Collected; });
    WaitUntil([&] { return Service<IVanityService>()->GetTileModel(wonTile->CommodityKey)->IsEquipped; });
    Frame();  // sends the choice to the server before the profile is loaded
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
    const Text equippedText =
        Concat("Tile · ", Service<IVanityService>()->GetTileModel(wonTile->CommodityKey)->Name);
    // The profile's popup loads its contents after it has opened, so the text is awaited and not
    // read at once.
    WaitUntil(
        [&] { return IsShown("Cards") && TextOf("Cards").find(equippedText.View()) != std::string::npos; });
    Hand::Press(Key::Back);

    Tap("Won/Continue");
    AwaitNode("Waiting/Tiles/Shelf/ShelfTile/New");
    Tap("PageHeader/Back");
    AwaitNode("Columns/Tiles/Shelf/ShelfTile/New");
    ExpectInventoryInStep();
}

TEST_F(Collector, MasterCoinsOfferAChoiceOfTilesThatGemsCanReplace) {
    StartWithoutFirstPack();
    const auto album = Album();
    // When the player has all tiles of the album, a draw leads on to the master coins.
    for (auto& tile : album->ThemeCoinRewards) Give(tile->CommodityKey, 1);
    Give(album->ThemedCoinCommodityKey, 3);
    Give("CollectionsMasterCoin", 5);
    OpenAlbum();
    Tap("GetTile");
    Tap("Offer/Draw");
    AwaitNode("ToMaster");
    Tap("ToMaster");

    Tap("Offer/Draw");
    AwaitPopup("LexaroCoinGachaSelectATile");
    // The draw is a shared model that changes in place, while its options are copied for the
    // comparisons below.
    const auto draw = Collections().MasterGacha->DrawModel;
    const auto offered = draw->LootResultOptions;
    Give("Gems", 1);
    const int gems = profile->GetInventory("Gems");
    EXPECT_EQ(TextOf("Gems/Amount"), Concat(gems));
    Tap("Gems");
    AwaitPopup("GemsUpsellPopupContent");
    EXPECT_EQ(TextOf("Card/Title"), "Get Gems!");  // the player doesn't need more
    Tap("Card/Close");
    Tap("Card/Close");  // costs nothing
    AwaitNode("Offer/Draw");
    // Closing the choice doesn't lose the draw. The button now leads back to the same options and
    // takes no further coins.
    EXPECT_EQ(TextOf("Offer/Draw"), "Choose a tile");
    Tap("Offer/Draw");
    Tap("Reroll");
    // The first tap only asks for confirmation, so the options must not have changed yet.
    EXPECT_EQ(draw->LootResultOptions, offered);
    Tap("Card/Accept");
    WaitUntil([&] { return draw->ReRollNumber == 1; });
    EXPECT_EQ(profile->GetInventory("Gems"), gems - 10);
    // Index 1 here is the tile that TapChild chooses below, so the inventory can be checked for
    // it.
    const Text keptTile = draw->LootResultOptions.at(1);
    // The new options must not repeat this tile from the old ones.
    EXPECT_EQ(std::ranges::count(offered, keptTile), 0);

    TapChild("Choices", 1);
    Tap("Card/Accept");
    Tap("Won/Continue");
    EXPECT_EQ(profile->GetInventory(keptTile), 1);
    Tap("PageHeader/Back");
    TapChild("Tiles/Shelf", 0);
    Tap("ViewAlbum");
    EXPECT_EQ(popups->PopupCount(), 2);
    ExpectInventoryInStep();
}

TEST_F(Collector, AfterAFailedClaimTheAlbumsPrizeCanBeClaimedAgain) {
    StartWithoutFirstPack();
    const Testing::HeardLog log;
    const auto album = Album();
    for (auto& card : album->AllCards()) {
        if (!card->IsWildCard) Give(card->CommodityKey(), 1);
    }
    const int gems = profile->GetInventory("Gems");
    OpenAlbum();
    // One claim is refused with status 400. The second tap below reaches a server that answers
    // normally again.
    ControlServer("route=card-collections/me/albums&faults=400");
    Tap("ClaimAlbum");
    AwaitPopup("CollectionsServerErrorPopup");
    Tap("Card/Accept");

    int flightCount = 0;
    const Connection flightConnection =
        DomainEvents::RegisterDomainEventHandler<RewardFlyUpEvent>([&](auto& e) {
            // A flight can raise more than one event, so only its start is counted.
            if (e.Option == RewardFlyUpEvent::START) ++flightCount;
        });
    Tap("ClaimAlbum");
    Wait(0.6);
    EXPECT_EQ(flightCount, 1) << "The gems fly to their counter";
    Tap("Skip");
    AwaitNode("Summary/Done");
    // The chest may contain gems, too. The summary lists them like this: "+20 | Gems".
    const std::string summary = TextOf("Prizes");
    const size_t gemsPosition = summary.find(" | Gems");
    // Reads the number between the last plus sign before " | Gems" and the bar. In "+2 | Silver
    // packs +20 | Gems" rfind skips the first plus sign, and stoi stops after 20.
    const int inChest = gemsPosition == std::string::npos
        ? 0
        : std::stoi(summary.substr(summary.rfind('+', gemsPosition) + 1));
    Tap("Summary/Done");
    AwaitNode("Open/Done");  // the card pack from the chest
    EXPECT_TRUE(album->Claimed);
    // With 20 gems in the chest, the player must have 220 more than before.
    EXPECT_EQ(profile->GetInventory("Gems"), gems + 200 + inChest) << summary;
    ExpectInventoryInStep();
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 1) << "Only the failed claim logs an error";
}

TEST_F(Collector, AnUncollectedTileShowsBadgesOnTheWayToIt) {
    StartWithoutFirstPack();
    Tap("CollectionsButton");
    AwaitPopup("CollectionsPopupContent");
    EXPECT_FALSE(IsShown("Links/Inventory/Pip"));
    Tap("PageHeader/Back");
    EXPECT_FALSE(IsShown("CollectionsButton/News"));

    // The three shards together make one tile ready to be collected, which is the 1 shown in the
    // inventory's link.
    for (int shard : {1, 2, 3}) Give(Concat("Card.Jewels.Emerald.", shard));
    AwaitNode("CollectionsButton/News");
    Tap("CollectionsButton");
    AwaitNode("Links/Inventory/Pip");
    EXPECT_EQ(TextOf("Links/Inventory"), "My tiles | 1");

    // The server changes the setting while the client runs. The forced refresh fetches it, and the
    // badge must vanish without a restart.
    ControlServer("setting=collections-enabled:false");
    Service<IConfigSettingsService>()->RefreshSettings(
        /*callback=*/nullptr, NetworkRequestPriority::High, /*forceRefresh=*/true);
    WaitUntil([] { return Service<LobbyBadgeService>()->GetBadges(NavigationViews::LOBBY_TILES) == 0; });
}

TEST_F(Collector, AVideoAddsCardsAndPackManiaAddsPacks) {
    const auto ads = OpenPackWithVideo();
    const size_t cardCount = AwaitNode("Table").ChildCount();
    EXPECT_TRUE(TextOf("Open/Video").starts_with("More cards for a video\n1–2 × Common / 1 × Rare"))
        << TextOf("Open/Video");

    // A video that isn't watched to the end must bring no cards.
    ads->IsWatched = false;
    Tap("Open/Video");
    Wait(0.5);
    EXPECT_EQ(AwaitNode("Table").ChildCount(), cardCount);

    ads->IsWatched = true;
    Tap("Open/Video");
    WaitUntil([&] { return AwaitNode("Table").ChildCount() > cardCount; });
    // The cards stay until the player closes them.
    Wait(5);
    Tap("Open/Done");
    AwaitNoPopup();
    ExpectInventoryInStep();

    // One timed event is over, one is running, and a fixed event has no times of its own. So just
    // the gauntlet counts at first.
    const auto manifest = FromJson<VureDuvidManifestResponse>(std::string_view(R"({
        "TimedEvents": [{"Id": "over", "StartTime": "2027-03-01T00:00:00Z", "EndTime": "2027-03-02T00:00:00Z",
                         "Targets": [{"Feature": "ADVENTURE", "CardPackId": "CardPack.Gold", "Quantity": 1}]},
                        {"Id": "now", "StartTime": "2027-03-10T00:00:00Z", "EndTime": "2027-03-11T00:00:00Z",
                         "Targets": [{"Feature": "GAUNTLET", "CardPackId": "CardPack.Bronze", "Quantity": 2}]}],
        "FixedEvents": [{"Id": "room", "Targets": [{"Feature": "SIT_N_GO", "Multiplier": 2}]}]})"));
    VureDuvidController mania;
    mania.SetEvents(*manifest);
    EXPECT_EQ(mania.GetGameModes(), std::set{Lexaro::GameMode::GAUNTLET});
    EXPECT_TRUE(mania.GenerateRewardModels(Lexaro::GameMode::ADVENTURE).empty());
    const auto extra = mania.GenerateRewardModels(Lexaro::GameMode::GAUNTLET);
    ASSERT_EQ(extra.size(), 1);
    EXPECT_TRUE(extra[0]->IsCardPack() && extra[0]->Quantity == 2);

    // A fixed event lasts as long as its arena.
    LexaroArenaUpdateEvent rooms;
    // The arena refers to the fixed event by its id and takes its times from the running timed
    // event. When the controller hears of the arena, the event's mode joins the gauntlet.
    auto& room = *rooms.Cards.emplace_back(Make<LexaroArenaModel>());
    room.VureDuvidFixedEventId = "room";
    room.StartsOn = manifest->TimedEvents[1]->StartTime;
    room.ExpiresOn = manifest->TimedEvents[1]->EndTime;
    DomainEvents::Raise(rooms);
    EXPECT_EQ(mania.GetGameModes(), (std::set{Lexaro::GameMode::GAUNTLET, Lexaro::GameMode::SIT_N_GO}));

    // The inbox opens as many packs together as the limit allows. It skips items with too many packs.
    IInboxService::Items inbox;
    // With a limit of 10, the 4 are taken, the 8 would make 12 and are skipped, the 3 make 7, and
    // the 5 would make 12 again.
    for (int packs : {4, 8, 3, 5}) {
        inbox.emplace_back(Make<InboxModel>())->Rewards = {Make<HarbixRewardModel>("CardPack.Bronze", packs)};
    }
    EXPECT_EQ(CardPackBatch::ChooseFrom(inbox, 10).Packs, 7);
}

TEST_F(Collector, LateCardsFromAVideoAreStillShown) {
    const auto ads = OpenPackWithVideo();
    auto countOwnedCards = [] {
        int cards = 0;
        for (auto& card : Album()->AllCards()) cards += card->Count;
        return cards;
    };
    // Taken before the video, so that the difference gives the number of cards it brought.
    const int ownedBefore = countOwnedCards();
    EXPECT_GT(ownedBefore, 0);

    const Connection hold = HoldRequests();
    Tap("Open/Video");
    Wait(11);
    Tap("Card/Accept");  // closes the notice about the delay
    // The pack's popup is closed while the answer is still missing, so the late cards need a new
    // one.
    Tap("Open/Done");
    AwaitNoPopup();

    ControlServer("hold=off");
    WaitUntil([&] { return countOwnedCards() > ownedBefore; });
    AwaitNode("Open/Done");
    // The new popup shows only the video's cards: with 6 owned before and 8 after, it shows 2.
    EXPECT_EQ(AwaitNode("Table").ChildCount(), countOwnedCards() - ownedBefore);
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

    // The faults are set in the same command that releases the request, so the held request
    // already meets them. Three refusals also cover repeated attempts.
    ControlServer("route=ad-rewards&faults=400,400,400&hold=off");
    AwaitNode("CollectionsServerErrorPopupPopup");
}

TEST_F(Collector, AVideosCardsAreShownEvenIfTheirPopupClosed) {
    const auto ads = OpenPackWithVideo();
    const int dealt = AwaitNode("Table").ChildCount();
    // Closes the popups while the video plays, so the reward finds no popup to add its cards to.
    ads->Meanwhile = [&] { popups->DestroyAllPopups(); };

    Tap("Open/Video");
    AwaitNoPopup();
    AwaitNode("Open/Done");
    EXPECT_LT(AwaitNode("Table").ChildCount(), dealt) << "Only the video's cards are shown";
    Tap("Open/Done");
    AwaitNoPopup();
    ExpectInventoryInStep();
}

TEST_F(Collector, TheTutorialLeadsThroughTheFirstPackToTheAlbums) {
    // The default is needed here, and it has to apply before the client starts.
    settings.erase("tutorials-enabled");
    Start();
    // These wait until the gift is opened and are dealt with it. The many cards make a duplicate
    // likely, which the second tutorial needs.
    Give("CardPack.Bronze", 4);
    UnlockAlbums();

    Service<ITriggerService> triggers;
    Wait(3);
    // The gift may have opened by itself, as OfferFirstPack does, or it opens in the lobby.
    if (!popups->IsPopupOpen()) Tap("CollectionsButton");
    AwaitNode("Gift/Pack");
    Tap("Card/Accept");
    WaitUntil([&] { return triggers->FtueCheckSequenceRunning(FtueSequences::COLLECTIONS_CARD); });

    // Goes through the cards in the table's order. The player owned none before, so a card is a
    // duplicate from its second appearance on: A, B, A gives false, false, true.
    std::set<Text> seen;
    for (auto* view : AwaitNode("Table").GetInChildren<ViewModel<CardModel>>()) {
        auto& card = *view->Model();
        if (!card.IsWildCard) {
            const bool isFirst = seen.insert(card.CommodityKey()).second;
            EXPECT_EQ(card.IsDuplicate, !isFirst) << card.CommodityKey();
        }
    }
    EXPECT_LT(seen.size(), AwaitNode("Table").ChildCount()) << "At least one card is a duplicate";

    Tap("Floating/Buttons/NextStep");
    WaitUntil([&] { return triggers->FtueCheckSequenceRunning(FtueSequences::COLLECTIONS_DUPLICATED_CARD); });
    Tap("Floating/Buttons/NextStep");
    WaitUntil([&] { return !triggers->FtueRunning(); });

    // The cards stay until the player closes them.
    Wait(10);
    Tap("Open/Done");
    // Another popup may follow the cards, so the test waits for this one to go and not for an
    // empty screen.
    WaitUntil([&] { return popups->CurrentPopupName() != "CardPackFlow"; });
    Wait(1);
    if (!popups->IsPopupOpen()) Tap("CollectionsButton");
    WaitUntil([&] { return triggers->FtueCheckSequenceRunning(FtueSequences::COLLECTIONS_LOBBY_FTUE); });
    TapChild("Running/Albums", 0);
    AwaitNode("Columns/Books");
    // Opening an album must end the lobby's tutorial, or it would go on over the wrong screen.
    EXPECT_FALSE(triggers->FtueRunning());
}

TEST_F(Collector, WhenAnAlbumEndsTheNextOneIsThereAtOnce) {
    Start();
    UnlockAlbums();
    const Text ended = Album()->Dto->Id;

    // Jumps to the exact end of the album. The timer set in InitData fires two seconds later and
    // loads the next one.
    Skip(*Album()->TimerModel->ExpireTime() - Clock::Instance()->ServerTime());
    // Packs load after the albums, so a new album alone isn't enough. The gold pack must also
    // refer to the new album's object.
    WaitUntil([&] {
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
    // InitData doesn't wait for pack mania, so its events may arrive some time after the start.
    WaitUntil(isPackManiaOn);
    Collections().PackMania().CurrentModel()->CallCTA();
    WaitUntil([&] {
        Wait(0.5);
        TryTap("Card/Close");  // the explanation of adventures may have opened
        // Empty when nothing covers the button any more, so that the tap below reaches it.
        return Hand::Obstacle("Mania/PackMania").empty();
    });
    Tap("Mania/PackMania");
    AwaitNode("Content/Go");
    AwaitNode("Logo/Plus");
    EXPECT_EQ(TextOf("VureDuvid_Info_PopupPopup/Card/Title"), "Pack mania");

    Quit();
    Skip(TimeSpan::FromDays(7));  // to the next weekend, when the gauntlet brings packs
    Start();
    WaitUntil(isPackManiaOn);
    EXPECT_EQ(Collections().PackMania().GetGameModes().count(Lexaro::GameMode::GAUNTLET), 1);
    WaitUntil([&] {
        Wait(0.5);
        TryTap("Card/Close");  // a reminder of a quest may have opened
        // The link works only when the server has sent the gauntlet.
        if (!popups->IsPopupOpen()) Collections().PackMania().CurrentModel()->CallCTA();
        // Searches all open popups and not just the top one, because another may have opened over
        // the gauntlet's.
        for (int i = 0; i < popups->PopupCount(); ++i) {
            if (popups->GetOpenPopupNameByIndex(i).View().find("Gauntlet") != std::string_view::npos) {
                return true;
            }
        }
        return false;
    });
}
