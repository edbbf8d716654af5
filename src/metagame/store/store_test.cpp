// Tests the store as players use it, with the whole client and the real game server.
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "engine/hand.h"
#include "engine/template.h"
#include "framework/assets/api/localization_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/entry_purchase_module.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/store/platform_store.h"
#include "metagame/store/purchase_views.h"
#include "metagame/store/store_listing_service.h"
#include "metagame/store/store_models.h"
#include "metagame/store/upsell.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/testing.h"
#include "platform/services/disk_based_cache.h"
#include "sdk/ads/api/testing.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/service_factory.h"

using namespace Lexaro;

namespace {

// The player begins with 50 gems and 1000 coins. server/test_prices.json has the prices.
struct StoreVisit : testing::Test, RunningGame {
    Service<ILexaroProfileService> profile;
    Service<ILexaroPurchaseService> store;
    Service<IPopupsService> popups;

    // Most tests take more than one gift.
    StoreVisit() { settings["one-gift-a-week"] = "false"; }
    int OwnedCount(const Text& key) { return profile->GetInventory(key); }
    int CountOnServer(const Text& key) {
        profile->RefreshInventory();
        Wait(0.5);
        return OwnedCount(key);
    }
    static Ref<RewardHeaderModel> Header() { return Service<IRewardService>()->RewardHeaderModel(); }
    void GoTo(const Text& section) {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, section);
        AwaitNode(section);
        Wait(1);
    }
    void AwaitNoPopup(Where where = Where::current()) {
        WaitUntil([&] { return !popups->IsPopupOpen(); }, 10, where);
        Wait(0.2);
    }
    void Collect(Where where = Where::current()) {
        Tap("Collect", where);
        AwaitNoPopup(where);
    }
    // Collects a bundle. It includes a chest, which is opened without its animation.
    void CollectBundle(Where where = Where::current()) {
        for (const char* button : {"Collect", "Skip", "Done"}) Tap(button, where);
        AwaitNoPopup(where);
    }
    // Whenever the home page appears, the client completes purchases that were interrupted.
    void ReturnHome() {
        GoTo("GemStore");
        Tap("HomeTab");
        Wait(1);
    }
    void Buy(const Text& storefront, const Text& listing) {
        store->GetSingleProduct(storefront, listing,
            [this](const Ref<PurchaseItemModel>& item) { store->Buy(Make<LexaroPurchaseModel>(item)); });
    }
};

}

TEST_F(StoreVisit, GemsAreBoughtForMoneyAndSpentOnCoins) {
    Start();
    Testing::HeardLog log;
    Tap("StoreTab");
    AwaitNode("StarterPack");

    GoTo("GemStore");
    const std::string offer = "Gems | Free | Pick 1 a week | 280";
    EXPECT_EQ(TextOf("WeeklyGems"), offer);
    Service<ILocalizationService>()->ChangeLocale(GameLocale::German, nullptr);
    WaitUntil([] { return TextOf("WeeklyGems").find("Gratis") != std::string::npos; });
    Service<ILocalizationService>()->ChangeLocale(GameLocale::English_US, nullptr);
    WaitUntil([&] { return TextOf("WeeklyGems") == offer; });

    Tap("WeeklyGems/Buy");
    AwaitNode("Dialog");
    EXPECT_TRUE(TextOf("Dialog").starts_with("Gems | It’s free.")) << TextOf("Dialog");
    Hand::Press(Key::Back);
    Wait(1);
    EXPECT_FALSE(popups->IsPopupOpen() || IsShown("Dialog"));
    EXPECT_EQ(Service<INavigationService>()->Current()->View, NavigationViews::LOBBY_STORE)
        << "The key closes the question, not the page behind it";

    Tap("WeeklyGems/Buy");
    Tap("Dialog/Box/Accept");
    AwaitNode("Collect");
    EXPECT_EQ(OwnedCount("Gems"), 330);
    EXPECT_EQ(Header()->Gems, 50) << "The counter waits until the gems have arrived";
    Collect();
    EXPECT_EQ(Header()->Gems, 330);

    GoTo("CoinStore");
    Tap("Coins2500/Buy");
    AwaitNode("PrePurchasePopupContentPopup");
    Hand::Press(Key::Back);
    AwaitNoPopup();
    EXPECT_EQ(OwnedCount("Gems"), 330);

    Tap("Coins2500/Buy");
    Tap("Card/Accept");
    Collect();
    EXPECT_EQ(Header()->Gems, 230);
    EXPECT_EQ(Header()->Coins, 3500);

    // The player has too few gems, and is offered what brings some.
    Tap("Coins8000/Buy");
    AwaitNode("Bundles/StarterPack");
    Tap("Bundles/StarterPack/Buy");
    Tap("Dialog/Box/Accept");
    AwaitNode("Collect");
    CollectBundle();

    GoTo("SpecialOfferStore");
    EXPECT_FALSE(IsShown("StarterPack")) << "The starter pack is sold only once";
    Tap("DailyDeal/Buy");
    Collect();
    EXPECT_TRUE(IsShown("DailyDeal/SoldOut") && !IsShown("DailyDeal/Buy"));

    const int gems = Header()->Gems;
    const int coins = Header()->Coins;
    EXPECT_EQ(CountOnServer("Gems"), gems);
    EXPECT_EQ(OwnedCount("Coins"), coins);
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>());
}

TEST_F(StoreVisit, OnlyOneGiftCanBeTakenAWeek) {
    settings["one-gift-a-week"] = "true";
    Start();
    GoTo("BundleStore");
    Tap("WordsmithBundle/Buy");
    Tap("Dialog/Box/Accept");
    CollectBundle();

    GoTo("GemStore");
    AwaitNode("WeeklyGems/SoldOut");
    EXPECT_FALSE(IsShown("WeeklyGems/Buy"));
}

TEST_F(StoreVisit, TappingTheCoinsCounterLeavesPopupsOpen) {
    Start();
    popups->OpenPopup(Make<PopupConfig>("RestoreTransactionPopupContent", "popups/profile.ab"));
    Service<IRewardService>()->EnableHeader("Popups");
    Tap("Bar/Purse/MoreCoins");
    Wait(1);
    EXPECT_EQ(popups->CurrentPopupName(), "RestoreTransactionPopupContent");
    EXPECT_EQ(Service<INavigationService>()->Current()->View, NavigationViews::LOBBY_HOME);
    EXPECT_TRUE(IsShown("Bar/Purse/MoreGems/More/Round") && !IsShown("Bar/Purse/MoreCoins/More/Round"));
}

TEST_F(StoreVisit, AnInterruptedPaymentIsCreditedOnce) {
    const struct {
        const char *description, *fault;
        bool losesRecord;
    } interruptions[] = {
        {"paid, but the server has not heard of it", "500", false},
        {"credited, but the answer is lost", "garbage", false},
        {"paid, and the client has lost its record of the purchase", "500", true},
    };
    // A request in a batch gets no fault. The setting takes effect at the next start.
    settings["network-request-batching-allowed"] = "false";
    Start();
    Quit();
    Start();

    int gems = OwnedCount("Gems");
    auto buy = [&] {
        Skip(TimeSpan::FromDays(8));  // WeeklyGems are sold once a week
        Buy("GemStore", "WeeklyGems");
    };

    for (auto& interruption : interruptions) {
        SCOPED_TRACE(interruption.description);
        buy();
        AwaitNode("Dialog");
        ControlServer(Concat("route=store/purchase$&faults=", interruption.fault));
        Tap("Dialog/Box/Accept");
        AwaitNode("StoreErrorPopupContentPopup");
        EXPECT_EQ(OwnedCount("Gems"), gems);

        if (interruption.losesRecord) {
            Service<DiskBasedCache>()->Remove({CacheKey::AppNamespace, "transactions", 1});
        }
        allowsOtherBalance = true;  // the server may have credited gems that the client doesn't know of yet
        Quit();
        allowsOtherBalance = false;

        Start();
        Collect();
        gems += 280;
        EXPECT_EQ(Header()->Gems, gems);
        EXPECT_EQ(CountOnServer("Gems"), gems);
        EXPECT_TRUE(Service<IPlatformStore>()->UnconfirmedPayments().empty());
    }

    // A player who tries again after a failure isn't asked to pay again.
    buy();
    AwaitNode("Dialog");
    ControlServer("route=store/purchase$&faults=garbage");
    Tap("Dialog/Box/Accept");
    Tap("Card/Accept");
    AwaitNoPopup();
    EXPECT_EQ(CountOnServer("Gems"), gems + 280);
    Buy("GemStore", "WeeklyGems");
    Collect();
    EXPECT_EQ(Header()->Gems, gems + 280);

    // If the client ends before the player has paid, no gems come, and those from before don't come again.
    buy();
    AwaitNode("Dialog");
    Quit();
    Start();
    EXPECT_EQ(CountOnServer("Gems"), gems + 280);
    EXPECT_FALSE(popups->IsPopupOpen());
}

TEST_F(StoreVisit, UnansweredPurchasesArriveLaterButRefusedOnesNever) {
    Start();
    Wait(1);

    // The server sells 12 gems for 400 coins, but its answer is lost.
    ControlServer("route=store/internal&faults=garbage");
    Buy("SpecialOfferStore", "DailyDeal");
    Tap("Card/Accept");
    AwaitNoPopup();
    ReturnHome();
    Collect();
    EXPECT_EQ(Header()->Coins, 600);
    EXPECT_EQ(Header()->Gems, 62);

    profile->CreditInventory("Gems", 100);  // the server doesn't know of these gems
    Buy("CoinStore", "Coins2500");
    Tap("Card/Accept");
    AwaitNode("StoreErrorPopupContentPopup");
    Tap("Card/Accept");
    AwaitNoPopup();
    EXPECT_EQ(OwnedCount("Gems"), 62);

    Buy("GemStore", "WeeklyGems");
    Tap("Dialog/Box/Accept");
    Collect();
    ReturnHome();
    EXPECT_EQ(CountOnServer("Gems"), 342);
    EXPECT_FALSE(popups->IsPopupOpen());
}

TEST_F(StoreVisit, AChangedPriceIsConfirmedBeforePaying) {
    Start();
    Ref<PurchaseItemModel> offer;
    store->GetSingleProduct("SpecialOfferStore", "DailyDeal", [&](const auto& item) { offer = item; });
    WaitUntil([&] { return bool(offer); });

    const int coins = OwnedCount("Coins");
    offer->Debits[0].Quantity -= 1;  // the price has risen since the store was opened
    store->Buy(Make<LexaroPurchaseModel>(offer));
    AwaitNode("StoreErrorPopupContentPopup");
    Hand::Press(Key::Back);
    AwaitNoPopup();
    EXPECT_EQ(CountOnServer("Coins"), coins);

    store->Buy(Make<LexaroPurchaseModel>(offer));
    AwaitNode("PrePurchasePopupContentPopup");
    WaitUntil([] { return TextOf("PrePurchasePopupContentPopup").find("400") != std::string::npos; });
    Tap("Card/Accept");
    Collect();
    EXPECT_EQ(CountOnServer("Coins"), coins - 400);
}

TEST_F(StoreVisit, SoldOutGemsReappearInTheOpenPopup) {
    Start();
    bool isUsedUp = false;
    Service<StoreListingService>()->GetProducts("UpsellGemStore", [&](const auto& offers) {
        for (auto& offer : offers) {
            offer->ItemLimit->PurchasesCount = offer->ItemLimit->PurchaseLimitPerCustomer;
            offer->ItemLimit->NextReset = Clock::Instance()->ServerTime().AddSeconds(5);
        }
        isUsedUp = true;
    });
    WaitUntil([&] { return isUsedUp; });

    popups->OpenPopup(Make<CurrencyUpsellBasePopupConfig>("Gems", "UpsellGemStore", "", "UpsellGemStore"));
    AwaitNode("UsedUp");
    EXPECT_EQ(TextOf("Packs"), "");
    WaitUntil([] { return !IsShown("UsedUp") && !TextOf("Packs").empty(); });
}

TEST_F(StoreVisit, RetryingAFailedPurchasePaysOnce) {
    settings["prepurchase-threshold-gems"] = "0";
    Start();
    int gems = OwnedCount("Gems");
    // With the first fault, the server doesn't sell anything. With the second, only its answer is lost.
    for (auto* fault : {"500", "garbage"}) {
        SCOPED_TRACE(fault);
        ControlServer(Concat("route=store/internal&faults=", fault));
        Buy("CoinStore", "Coins600");
        AwaitNode("StoreErrorPopupContentPopup");
        Tap("Card/Accept");
        AwaitNoPopup();

        Buy("CoinStore", "Coins600");
        Collect();

        ReturnHome();
        EXPECT_FALSE(popups->IsPopupOpen());
        gems -= 25;
        EXPECT_EQ(CountOnServer("Gems"), gems);
    }
}

TEST_F(StoreVisit, ACancelledPurchaseIsDroppedUnlessAlreadySold) {
    settings["prepurchase-threshold-gems"] = "0";
    Start();
    GoTo("CoinStore");

    // The server is too busy to sell anything before the player cancels the purchase.
    RefuseRequests("store/internal");
    Tap("Coins600/Buy");
    Tap("CancelLoading");
    ControlServer("faults=");
    Wait(1);
    EXPECT_FALSE(popups->IsPopupOpen());
    EXPECT_EQ(CountOnServer("Gems"), 50);

    Tap("Coins600/Buy");
    Collect();
    EXPECT_EQ(CountOnServer("Gems"), 25);

    // This time, the server sells the coins, but doesn't say so, even when it is asked again.
    ControlServer("route=store/internal&faults=silence,silence");
    Tap("Coins600/Buy");
    Tap("CancelLoading");
    Collect();
    EXPECT_EQ(CountOnServer("Gems"), 0);
    EXPECT_EQ(OwnedCount("Coins"), 2200);

    // What was paid with money can't be cancelled any more. The payment is reported, although the gems arrive
    // later.
    int payments = 0;
    const Connection counting = Corvane::SdkService<Corvane::Analytics>()->OnEvent.Connect(
        [&](const Text& name, const Value::Map&) { payments += name == "sys.payment"; });
    ControlServer("route=store/purchase$&faults=silence,silence");
    allowsOtherBalance = true;
    Buy("GemStore", "WeeklyGems");
    Tap("Dialog/Box/Accept");
    Tap("CancelLoading");
    AwaitNode("StoreErrorPopupContentPopup");
    EXPECT_EQ(payments, 1);
}

TEST_F(StoreVisit, ABoughtCharmArrivesAtOnce) {
    Start();
    Give("Gems", 100);
    Buy("WeeklyStore", "WeeklyPack");
    AwaitNode("PrePurchasePopupContentPopup");
    EXPECT_EQ(TextOf("Contents"), "1,500 | Coins | 1 | Unlimited duels (30m)");
    Tap("Card/Accept");
    Collect();
    WaitUntil([] { return Service<ICharmsService>()->GetInactiveCharms().size() == 1; });

    Service<ICharmsService>()->TryActivateCharm(Service<ICharmsService>()->GetInactiveCharms()[0]);
    // The charm doesn't start while duels are locked, because its time would run out unused.
    AwaitNode("LockedDuelsPopupContentPopup");
}

TEST_F(StoreVisit, AChestShowsItsOddsAndWaitsIfOpeningFails) {
    Start();
    GoTo("ChestStore");
    Tap("WoodChest/Art/Odds");
    AwaitNode("Content/Odds/Row");
    EXPECT_EQ(TextOf("Content/Odds"),
        "80–200 | Coins | Always | 15–30 | Level stars | 50% | "
        "2–6 | Gems | 85% | 12 | Gems | 12% | 40 | Gems | 3%");
    Tap("Card/Accept");
    AwaitNoPopup();

    // The server sells the chest, but the client's request to open it fails. So the chest waits in the inbox.
    Tap("WoodChest/Buy");
    ControlServer("seed=3&route=$batch&faults=500");
    Tap("Card/Accept");
    AwaitNode("MessagePopupContentPopup");
    Tap("Card/Accept");
    AwaitNoPopup();

    Tap("InboxButton");
    AwaitNode("Entries").Children()[1]->name = "Chest";  // so that Tap finds this row
    Tap("Chest/Entry/Take");
    AwaitNode("Chest/Box");
    AwaitNode("Summary/Done");
    Tap("Done");
    Tap("PageHeader/Back");
    AwaitNoPopup();
    const int coins = Header()->Coins;
    const int gems = Header()->Gems;
    EXPECT_GE(coins, 480);
    EXPECT_EQ(CountOnServer("Coins"), coins);
    EXPECT_EQ(OwnedCount("Gems"), gems);

    // Rewards that don't come from a chest are added up, and no chest is shown.
    std::vector<bool> answers;
    for (int i = 0; i < 2; ++i) {
        Service<IPrizeBoxService>()->Show("Test",
            {Make<HarbixRewardModel>("Gems", 5), Make<HarbixRewardModel>("Gems", 7)},
            [&](const HarbixResponse<>& shown) { answers.push_back(shown.IsSuccess()); });
    }
    AwaitNode("Summary/Done");
    EXPECT_EQ(TextOf("Prizes"), "+12 | Gems");
    EXPECT_FALSE(IsShown("Chest/Box"));
    popups->DestroyAllPopups();
    Wait(0.5);
    EXPECT_EQ(answers, std::vector({false, false}));
    // The counters show the inventory again. The server hasn't given these gems, so they disappear.
    WaitUntil([&] { return OwnedCount("Gems") == gems && Header()->Gems == gems; });
}

TEST_F(StoreVisit, ListingsAndEntriesCanBeBoughtOnOtherScreens) {
    allowsOtherBalance =
        true;  // entries are paid here, but the server charges only for games that it creates
    Start();
    const auto shopTemplate = Template::Parse(R"({
        "StoreFrontVM": {"storeFrontMappingKey": "GameBoosts_LEXARO_MODERN"},
        "children": [
            {"PurchaseProductVM": {"productListingName": "WordRadar", "purchaseType": "LIMITED_QTY_PURCHASE",
                "purchaseLimit": 2, "_showConfirmation": false}},
            {"PurchaseProductVM": {"productListingName": "NoSuchThing"}}]})");
    Node& shop = shopTemplate->Instantiate();
    auto* product = shop.GetInChildren<PurchaseProductVM>().at(0);
    auto* unknownProduct = shop.GetInChildren<PurchaseProductVM>().at(1);
    Wait(0.5);

    // A double tap buys only once, and nothing is sold beyond the limit of two.
    for (int round = 0; round < 3; ++round) {
        for (int tap = 0; tap < 2; ++tap) Observer(product, "purchaseAction").InvokeAction();
        Wait(0.5);
    }
    EXPECT_EQ(Observer(product, "localizedPrice").GetValue<Text>(), "Purchased!");
    EXPECT_EQ(CountOnServer("Gems"), 46);
    EXPECT_EQ(Observer(unknownProduct, "localizedPrice").GetValue<Text>(), "Unavailable");
    EXPECT_EQ(Observer(unknownProduct, "amountGranted").GetValue<Text>(), "?");

    // Notes how the player has paid the entry, and whether the player is in.
    struct Event : IEntryPurchaseDelegate {
        std::optional<EntryPurchaseModel> GetEntryPurchaseModel() override { return model; }
        void ConsumeFreeEntry() override { calls += "free "; }
        void OnMainCostPaid() override { calls += "main "; }
        void OnFallbackCostPaid() override { calls += "fallback "; }
        void OnFallbackUpsellShown() override { calls += "offer"; }
        void DoPaidAction() override { calls += "in"; }
        void OnNoActionTaken() override { calls += "nothing"; }
        EntryPurchaseModel model;
        std::string calls;
    };
    // The player pays one entry after the other, and has 1000 coins and 46 gems at first.
    const std::pair<EntryPurchaseModel, const char*> entries[] = {
        {{.HasFreeEntry = true, .MainCost{"Coins", 1}}, "free in"},
        {{.MainCost{"Coins", 1000}, .FallbackCost{"Gems", 1}}, "main in"},
        {{.MainCost{"Coins", 1}, .FallbackCost{"Gems", 40}}, "fallback in"},
        {{.MainCost{"Coins", 1}, .FallbackCost{"Gems", 40}}, "nothing"},
        {{.MainCost{"Coins", 1}, .FallbackCost{"Gems", 55}, .ShouldShowFallbackUpsell = true}, "offer"},
    };
    for (auto& [model, calls] : entries) {
        Event event;
        event.model = model;
        EntryPurchaseModule(event).TryToPay();
        EXPECT_EQ(event.calls, calls);
    }
    AwaitNode("Packs/WeeklyGems");
    EXPECT_EQ(TextOf("Packs/WeeklyGems"), "280 | Free | Pick 1 a week");
}

TEST_F(StoreVisit, AFreeChestMarksTheStoreTabUntilAVisit) {
    settings["store-lobby-sections"] = R"(["CoinStore", "ChestStore", "BundleStore", "FreeOffers"])";
    Start();
    FakeVideos::Install();
    AdsReadyEvent::Raise();
    WaitUntil([] { return IsShown("StoreTab/Alert"); });
    Tap("StoreTab");
    WaitUntil([] { return !IsShown("StoreTab/Alert"); });
    EXPECT_EQ(TextOf("FreeChest/Buy"), "5 s") << "The price is the length of the video";
}

TEST_F(StoreVisit, ASectionCanBeOpenedWhileThePanelSlidesIn) {
    Start();
    for (double delay : {0.0, 0.02, 0.1}) {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE);
        Wait(delay);
        GoTo("GemStore");
        EXPECT_EQ(Hand::Obstacle("WeeklyGems/Buy"), "") << delay;
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        Wait(0.6);
    }
}
