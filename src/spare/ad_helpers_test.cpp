/*
 * Checks the advert helpers against literal results. Each test builds its own input and shares no
 * state with the others, so their order doesn't matter. The inputs sit where a result changes: at
 * each padding length, at a price equal to the limit, and before and after the frame window is
 * full.
 */
#include "spare/ad_helpers.h"

#include <gtest/gtest.h>

using namespace Harbix;

TEST(AdHelpers, Base32CanBeEncodedAndDecoded) {
    // Five bytes fill eight characters. One to four bytes need 6, 4, 3 or 1 padding signs, and a
    // sixth byte starts a second group.
    const std::pair<const char*, const char*> cases[] = {
        {"f", "MY======"},
        {"fo", "MZXQ===="},
        {"foo", "MZXW6==="},
        {"foob", "MZXW6YQ="},
        {"fooba", "MZXW6YTB"},
        {"foobar", "MZXW6YTBOI======"},
    };
    for (auto& [text, encoded] : cases) {
        EXPECT_EQ(ToBase32(AsBytes(text)), encoded);
        EXPECT_EQ(AsChars(FromBase32(encoded)), text);
    }
    EXPECT_EQ(AsChars(FromBase32("mzxw6ytb")), "fooba");
    // The digit 1 isn't in the Base32 alphabet, which has only 2 to 7.
    EXPECT_THROW(FromBase32("M1======"), InvalidArgument);
}

TEST(AdHelpers, EmailAddressesAreNormalisedAndValidated) {
    // At Gmail the dots and the part from the plus sign on don't count. Elsewhere they may name
    // another mailbox, so only the case changes.
    EXPECT_EQ(FormatEmailAddress(" Ann.B+games@Gmail.com"), "annb@gmail.com");
    EXPECT_EQ(FormatEmailAddress("Ann.B+games@example.org"), "ann.b+games@example.org");
    EXPECT_TRUE(IsValidEmailAddress("ann.b@example.org"));
    for (auto* address : {"", " ", "ann", "ann@", "ann@example"}) {
        EXPECT_FALSE(IsValidEmailAddress(address)) << address;
    }
}

TEST(AdHelpers, AWaterfallFindsTheNextCheaperLineItem) {
    AdUnitForecast unit;
    auto add = [&](const char* id, double cpm, bool isBid) {
        auto& item = *unit.lineItems.emplace_back(Make<AdLineItem>());
        item.networkLineItemId = id;
        item.networkName = "house";
        item.mediatorCpm = cpm;
        item.isAdvancedBidding = isBid;
    };
    add("bid", 9, /*isBid=*/true);
    add("a", 5, /*isBid=*/false);
    add("b", 3, /*isBid=*/false);
    // Has the id and network of the first "a", so it is dropped. Otherwise the search below 3
    // would find it.
    add("a", 1, /*isBid=*/false);
    const Waterfall waterfall(unit);
    EXPECT_EQ(waterfall.GetLineItems().size(), 3u);
    // The bid is in the list and has the highest price, but it is passed over here.
    EXPECT_EQ(waterfall.GetTopLineItem()->networkLineItemId, "a");
    EXPECT_EQ(waterfall.GetLineItemBelow(5)->networkLineItemId, "b");
    EXPECT_FALSE(waterfall.GetLineItemBelow(3));
}

TEST(AdHelpers, TheFrameRateIsAveragedOverTheLastFrames) {
    MovingAverageFpsRecorder recorder(4);
    recorder.OnFrame(0.02f);
    recorder.OnFrame(0.02f);
    // Two of the four slots are still 0, so this is 4 / 0.04 and not 50.
    EXPECT_NEAR(recorder.Fps(), 100, 0.1);
    // Six frames overwrite all four slots: 4 / 0.2 = 20.
    for (int i = 0; i < 6; ++i) recorder.OnFrame(0.05f);
    EXPECT_NEAR(recorder.Fps(), 20, 0.1);
}

TEST(AdHelpers, ABannerChangesTheLayout) {
    // Tall wins over large if both are true.
    EXPECT_EQ(
        LayoutFor(/*hasBanner=*/false, /*isPortraitTall=*/true, /*isLargeDevice=*/true), AdsLayout::TALL);
    EXPECT_EQ(LayoutFor(/*hasBanner=*/true, /*isPortraitTall=*/false, /*isLargeDevice=*/true),
        AdsLayout::TABLET_ADS);
    EXPECT_EQ(LayoutFor(/*hasBanner=*/true, /*isPortraitTall=*/false, /*isLargeDevice=*/false),
        AdsLayout::REGULAR_ADS);
    EXPECT_TRUE(AllSupplyConfigs(AdType::BANNER).empty());
}
