/*
 * Checks the rules of buying: which packs an upsell offers, when limits and cooldowns end, how
 * prices, names and receipts are read, and which result a purchase gets. Nothing here waits for
 * real time or a real store. The fixture registers a test clock that moves only when a test moves
 * it, and IdleStore stays silent until a test raises its signals. Services find both through
 * CommonServiceFactory, so a test registers its store before it connects the IAPService that uses
 * it.
 */
#include <gtest/gtest.h>

#include "base/culture.h"
#include "base/json.h"
#include "base/strings.h"
#include "metagame/api/commodity_texts.h"
#include "metagame/api/records/purchases.h"
#include "metagame/store/iap_service.h"
#include "metagame/store/upsell.h"
#include "platform/foundation/testing.h"
#include "sdk/ads/api/testing.h"

using namespace Lexaro;
using Kindrel::Testing::TestClock;

namespace {

// A store that does nothing on its own. The test raises its signals.
struct IdleStore : IPlatformStore {
    void Connect(Answer<Access> done) override { done(Access::Open); }
    // Answers within the call and with the one product "gems", whichever IDs are asked for. The
    // price text is read at that moment, so a test has to set it before it connects the service.
    void FetchProducts(const std::vector<Text>&, Answer<std::vector<IAPItemModel>> done) override {
        done({{"gems", price, 2, "USD"}});
    }
    void StartPurchase(const IAPItemModel&, const Text&) override {}
    std::vector<StorePayment> UnconfirmedPayments() const override { return {}; }
    void ConfirmPayment(const Text&) override {}
    void RestorePurchases(Answer<bool>) override {}
    Text price = "US$1.99";
};

struct Purchases : testing::Test {
    Purchases() {
        CommonServiceFactory::Register<IClock>(clock);
        CommonServiceFactory::Register<IAdsService, QuietAds>();
        clock->Update();
    }
    // Moves the time and then calls Update. A negative value sets the clock back, which the
    // cooldown test needs.
    void AdvanceClock(double seconds) {
        clock->now = clock->now.AddSeconds(seconds);
        clock->Update();
    }
    const Ref<TestClock> clock = Make<TestClock>(DateTime(2030, 5, 1, 9));
};

// A sold-out offer is one whose customer limit of 1 is already used up by a count of 1. It has no
// reset time, so moving the clock plays no part in it.
Ref<PurchaseItemModel> Offer(int gems, ProductType type = {}, bool soldOut = false) {
    auto item = Make<PurchaseItemModel>();
    item->Credits = {{"Gems", gems}};
    item->DisplayDetails.ProductType = type;
    if (soldOut) {
        item->ItemLimit->PurchaseLimitPerCustomer = 1;
        item->ItemLimit->PurchasesCount = 1;
    }
    return item;
}

}

TEST_F(Purchases, AnUpsellOffersTheSmallestSufficientPacks) {
    const auto mainBundle = Offer(40, ProductType::BUNDLE);
    const UpsellOffers::Products main{
        Offer(120), Offer(10), Offer(35, {}, /*soldOut=*/true), mainBundle, Offer(500), Offer(50)};
    CurrencyUpsellBasePopupConfig config("Gems", "", "", "");
    // The sold-out 35 and the bundle of 40 never appear as packs, though either would cover 30
    // missing gems. That leaves 10, 50, 120 and 500. The choice is the smallest pack that suffices
    // and the next larger one: 30 missing gives 50 and 120, and exactly 50 still accepts the 50.
    // For 121 only 500 is large enough, and for 700 nothing is, so the largest pack is offered
    // alone.
    for (auto [missing, expected] :
        {std::pair{1, "10 50"}, {30, "50 120"}, {50, "50 120"}, {121, "500"}, {700, "500"}}) {
        config.AmountNeeded = missing;
        std::vector<int> packs;
        for (auto& pack : UpsellOffers::Choose(main, {}, config).Packs) {
            packs.push_back(pack->Credits[0].Quantity);
        }
        EXPECT_EQ(Join(packs, " "), expected) << missing;
    }

    // A bundle of the live operations is preferred, unless it is sold out.
    const auto bundle = Offer(99, ProductType::BUNDLE);
    // AmountNeeded is still 700 from the last case, so the bundle is chosen although its 99 gems
    // don't cover the shortfall.
    EXPECT_EQ(UpsellOffers::Choose(main, {bundle}, config).TypeName(), "sku_bundle_liveops");
    const auto soldOutBundle = Offer(99, ProductType::BUNDLE, /*soldOut=*/true);
    // Without a usable live bundle the choice falls back to the one among the main products. The
    // comparison is by reference, so it must be that very object.
    EXPECT_EQ(UpsellOffers::Choose(main, {soldOutBundle}, config).Bundle, mainBundle);
    EXPECT_EQ(UpsellOffers::Choose({}, {}, config).TypeName(), "none");
}

TEST_F(Purchases, ALimitEndsAfterItsSpanOrAtAFixedTime) {
    // It is 9:00. The limit is lifted ten hours after the first purchase, or at 10:00.
    for (auto [isAbsolute, hoursToReset] : {std::pair{false, 10}, {true, 1}}) {
        clock->now = {2030, 5, 1, 9};
        // Both cases use the same ten hours. As a span they run from the first purchase to 19:00;
        // with IsAbsolute they mean the time of day 10:00. NextReset starts empty, as nothing has
        // been bought yet.
        PurchaseItemLimitModel limit{.PurchaseLimitPerCustomer = 2,
            .PurchasesCount = 0,
            .ResetSpan = TimeSpan::FromHours(10),
            .IsAbsolute = isAbsolute,
            .NextReset = {}};
        limit.IncreasePurchaseCount();
        EXPECT_FALSE(limit.IsPurchaseLimitReached());
        // The second purchase comes a minute later. If it restarted the span, the limit would last
        // until 19:01 and the final check would fail.
        AdvanceClock(60);
        limit.IncreasePurchaseCount();
        // The minute already passed and one more second are taken off: 36000 - 61 leads to
        // 18:59:59, and 3600 - 61 to 9:59:59.
        AdvanceClock(hoursToReset * 3600 - 60 - 1);  // one second is left
        EXPECT_TRUE(limit.IsPurchaseLimitReached());
        AdvanceClock(1);
        EXPECT_FALSE(limit.IsPurchaseLimitReached());
    }
}

TEST_F(Purchases, ACooldownEndsOnTimeOrWhenTheClockIsSetBack) {
    const PurchaseDisplayDetails coins({{"HasCooldown", "true"}, {"CooldownMinutes", "10"}}, "FreeCoins");
    coins.StartCooldown();
    // The steps add up. The cooldown of 600 seconds is checked at 0, 599 and 600 seconds, and then
    // at 6600 seconds before its start. There it counts as over, since otherwise setting the clock
    // back would lengthen the wait by almost two hours.
    for (auto [seconds, isOnCooldown] : {std::pair{0, true}, {599, true}, {1, false}, {-2 * 3600, false}}) {
        AdvanceClock(seconds);
        EXPECT_EQ(coins.IsOnCooldown(), isOnCooldown) << seconds;
    }
}

TEST_F(Purchases, InvalidDisplayDetailsAreIgnored) {
    PurchaseItemModel item;
    item.Credits = {{"Gems", 100}, {"Coins", 5}};
    EXPECT_TRUE(item.IsABundle());
    item.SetDisplayDetails({{{"Gift", R"(["Coins"])"}, {"Sale", "True"}, {"CooldownMS", "1500"},
                                {"CooldownMinutes", "0.5"}, {"ExpirationTime", "0"}},
        "id"});
    EXPECT_FALSE(item.IsABundle()) << "A gift doesn't make a bundle";
    EXPECT_FALSE(item.DisplayDetails.IsSale) << "Only \"true\" is valid";
    // The two cooldown entries are added: 1500 ms and half a minute, which is 30000 ms.
    EXPECT_EQ(item.DisplayDetails.CooldownAmountMS, 31'500);
    EXPECT_TRUE(item.DisplayDetails.IsExpired());
    // Each entry is 30 days. The sum doesn't fit into 32 bits, so the amount has to be kept and
    // calculated in a wider type.
    const PurchaseDisplayDetails monthly({{"CooldownMS", "2592000000"}, {"CooldownMinutes", "43200"}}, "id");
    EXPECT_EQ(monthly.CooldownAmountMS, 5'184'000'000);

    // Values that can't be parsed act as if they were absent. An ExpirationTime of "0" above is a
    // valid time in the past, whereas "never" sets no expiration at all.
    const PurchaseDisplayDetails nonsense(
        {{"Gift", "["}, {"CooldownMS", "soon"}, {"ExpirationTime", "never"}, {"ProductType", "?"}}, "id");
    EXPECT_TRUE(nonsense.Gifts.empty());
    EXPECT_FALSE(nonsense.CooldownAmountMS || nonsense.IsExpired());
}

TEST_F(Purchases, DollarPricesAreRecognisedInEveryLanguage) {
    // The culture is set before the service connects, because the price is judged by how that
    // language writes amounts: French has a decimal comma, a no-break space and the sign at the
    // end. A dollar price in another notation, such as "$1,99" in English, isn't recognised.
    auto isDollarPrice = [](const char* language, const char* price) {
        Culture::SetCurrent(Culture::Of(language));
        auto store = Make<IdleStore>();
        store->price = price;
        CommonServiceFactory::Register<IPlatformStore>(store);
        IAPService service;
        service.Connect({"gems"});
        const bool isDollar = service.IsDollarCurrency();
        // The current culture is shared by the whole process, so it is put back before the next
        // case or test.
        Culture::SetCurrent(Culture::Invariant());
        return isDollar;
    };
    EXPECT_TRUE(isDollarPrice("en-US", "$1.99"));
    EXPECT_TRUE(isDollarPrice("fr", "1,99\u00A0$"));
    EXPECT_FALSE(isDollarPrice("en-US", "$1,99"));
    EXPECT_FALSE(isDollarPrice("en-US", "US$1.99"));
}

TEST_F(Purchases, GoodsAreCapitalisedAsTheLanguageRequires) {
    // At most the first letter changes, so "Showdown" keeps its capital. German and English keep
    // theirs altogether, and the Turkish dotted İ must become a plain i, which needs the casing
    // rules of that language.
    for (auto [language, goods, inSentence] : {std::array{"en-US", "Gems", "Gems"},
             {"de", "Münzen", "Münzen"}, {"fr", "Éclat : rubis", "éclat : rubis"},
             {"es", "Entradas de Showdown", "entradas de Showdown"}, {"tr", "İnci", "inci"}}) {
        Culture::SetCurrent(Culture::Of(language));
        EXPECT_EQ(InSentence(goods), inSentence);
    }
    Culture::SetCurrent(Culture::Invariant());
}

TEST_F(Purchases, EachPurchaseGetsExactlyOneResult) {
    using enum IAPResponseStatus;
    using Reason = PurchaseFailureReason;
    auto store = Make<IdleStore>();
    CommonServiceFactory::Register<IPlatformStore>(store);
    IAPService service;
    service.Connect({"gems"});
    EXPECT_FALSE(service.IsDollarCurrency());
    int unclaimedPayments = 0;
    Connection counting = service.OnUnclaimedPayment.Connect([&] { ++unclaimedPayments; });

    auto pay = [&](const char* product) { store->OnPaid.Raise({product, "t", "{}"}); };
    auto failThenPay = [&] {
        store->OnFailed.Raise(Reason::Unknown);
        AdvanceClock(9);  // after a failure without a reason, the payment may still come within ten seconds
        pay("gems");
    };
    // The deferral is already the result for the buyer. The payment that follows finds no open
    // purchase and is reported as unclaimed.
    auto deferThenPay = [&] {
        store->OnDeferred.Raise();
        pay("gems");
    };
    // A payment for another product must not end the purchase of gems, which stays open until the
    // cancellation.
    auto payForOtherThenCancel = [&] {
        pay("coins");
        store->OnFailed.Raise(Reason::UserCancelled);
    };
    // What the store reports about a purchase of gems, and the result for the buyer.
    const std::pair<std::function<void()>, IAPResponseStatus> cases[] = {
        {[&] { store->OnFailed.Raise(Reason::PaymentDeclined); }, PURCHASE_FAIL_PAYMENT_DECLINED},
        {failThenPay, PURCHASE_SUCCESS},
        {[&] { store->OnFailed.Raise(Reason::Unknown); }, PURCHASE_FAIL_ERROR},
        {deferThenPay, PURCHASE_DEFERRED},
        {payForOtherThenCancel, PURCHASE_CANCEL},
    };
    // All cases share one service, so a purchase that didn't end properly would disturb the next
    // one.
    for (auto& [report, status] : cases) {
        std::vector<IAPResponseStatus> results;
        service.Purchase(
            "gems", "Gems", [&](const IAPResponse& response) { results.push_back(response.Status); });
        report();
        // Eleven seconds outlast the ten for which a failure without a reason is held back, so the
        // third case gets its error here. A surplus result would also show up in the list.
        AdvanceClock(11);
        EXPECT_EQ(results, std::vector{status});
    }
    EXPECT_EQ(unclaimedPayments, 2);  // the payment after the deferral, and the one for coins
}

TEST_F(Purchases, ReceiptsOfEveryStoreAreParsed) {
    // Google Play wraps the data and the signature in JSON, and the order ID inside the data
    // becomes the payment ID. If that JSON is broken, nothing is taken from it. Apple's payload is
    // put into a JSON object, and Facebook's is reduced to its payment_id, while both keep the
    // transaction ID "t". Store names are case-sensitive: "googleplay" matches none, so its
    // payload is passed on unchanged and marked as debug.
    const struct {
        const char *store, *payload, *data, *signature, *paymentId;
        bool isDebug;
    } cases[] = {
        {"GooglePlay", R"({"json": "{\"orderId\": \"o1\"}", "signature": "s"})", R"({"orderId": "o1"})", "s",
            "o1", false},
        {"GooglePlay", "broken", nullptr, nullptr, "", false},
        {"AppleAppStore", "QUJD", R"({"Base64ReceiptData":"QUJD"})", nullptr, "t", false},
        {"FacebookStore", R"({"response": {"payment_id": 77}})", "77", nullptr, "t", false},
        {"googleplay", "as it is", "as it is", nullptr, "t", true},
    };
    for (auto& expected : cases) {
        const Value::Map receipt{{"Store", expected.store}, {"Payload", expected.payload}};
        const StorePayment payment{"gems", "t", ToJson(Value(receipt))};
        HarbixPurchaseRequest request;
        UnpackReceipt(payment, request);

        EXPECT_EQ(request.StoreReceiptData, Text(expected.data)) << expected.store;
        EXPECT_EQ(request.StoreReceiptSignature, Text(expected.signature));
        EXPECT_EQ(request.IsDebug, expected.isDebug);
        EXPECT_EQ(PaymentId(payment), expected.paymentId);
    }
}
