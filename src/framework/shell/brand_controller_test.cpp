/*
 * Checks which brand follows from the store's currency, its dollar flag and the locale, and that
 * the decision outlives the controller that made it. The fixture registers a fake store and clears
 * the saved preferences; the tests then set the store's fields and LC_ALL before they ask a
 * controller.
 */
#include "framework/shell/brand_controller.h"

#include <gtest/gtest.h>

#include "base/routine.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/services/api/iap_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/testing.h"

using namespace Harbix;
using enum Lexaro::GameBrand;

namespace {

struct Store : IIAPService {
    // Left unset, it makes the store one whose currency is not known yet, which the waiting test
    // relies on.
    Text currency;
    bool dollars = true;
    bool ErrorAtInitialize() const override { return false; }
    Text GetIsoCode() const override { return currency; }
    bool IsDollarCurrency() const override { return dollars; }
    bool CanRestore() const override { return false; }
    void RestoreTransaction(Answer<bool>) override {}
};

struct Brands : testing::Test {
    Ref<Store> store = Make<Store>();
    Brands() {
        PlayerPrefsProxy::DeleteAll();
        CommonServiceFactory::Register<IIAPService>(store);
        CommonServiceFactory::Register<IDataEventService, DataEventService>();
        CommonServiceFactory::Register<IAnalyticsEventApi, QuietAnalytics>();
    }
    // The environment belongs to the whole process, so a locale left behind would reach later
    // tests.
    ~Brands() override { unsetenv("LC_ALL"); }
};

}

TEST_F(Brands, DependOnTheStoreCurrencyAndTheRegion) {
    struct Case {
        const char *currency, *locale;
        bool dollars;
        Lexaro::GameBrand brand;
    };
    // USD needs both the flag and the region: es_AR or a false flag turns it into VELMORA. CAD
    // gives KESTROW even in fr_FR.
    const Case cases[] = {
        {"usd", "en_US", true, KESTROW},
        {"USD", "es_AR", true, VELMORA},
        {"USD", "en_US", false, VELMORA},
        {"CAD", "fr_FR", false, KESTROW},
        {"EUR", "en_US", false, VELMORA},
    };
    for (auto [currency, locale, dollars, brand] : cases) {
        PlayerPrefsProxy::DeleteAll();
        setenv("LC_ALL", locale, 1);
        store->currency = currency;
        store->dollars = dollars;

        EXPECT_EQ(BrandController().GetBrand(), brand) << currency << " in " << locale;
    }
}

TEST_F(Brands, WaitFiveSecondsForTheStoreAndAreSaved) {
    setenv("LC_ALL", "fr_CA", 1);
    BrandController brands;
    EXPECT_EQ(brands.GetBrand(true), UNDEFINED);

    Frame::Step(4.9);
    EXPECT_EQ(brands.GetBrand(true), UNDEFINED);
    EXPECT_EQ(brands.GetBrandName(), "");

    // 4.9 + 0.2 = 5.1 seconds have now passed, so the region CA decides.
    Frame::Step(0.2);
    EXPECT_EQ(brands.GetBrand(true), KESTROW);

    brands.RecheckBrand();
    EXPECT_EQ(BrandController().GetBrandName(), "kestrow");
    // A currency that arrives late overrules the brand saved from the region.
    store->currency = "EUR";
    brands.RecheckBrand();
    EXPECT_EQ(BrandController().GetBrand(), VELMORA);
}
