/*
 * The helpers are checked through their results, without a network. Random values are judged over
 * 1000 draws from a seeded generator, and expiry is tested with times on both sides of the
 * present.
 */
#include "spare/small_helpers.h"

#include <gtest/gtest.h>

#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "spare/records/users.h"

using namespace Harbix;

TEST(SmallHelpers, RandomValuesStayWithinTheirRanges) {
    // A fixed seed makes the draws the same in each run, so the statistical checks below can't
    // fail by chance now and then.
    ThreadSafeRandom::Random() = GeneralRandom(1);
    std::set<char> picked;
    double squares = 0;
    for (int i = 0; i < 1000; ++i) {
        picked.insert(RandomUtil::PickOne(std::string_view("abc")));
        squares += std::pow(RandomUtil::NormalDouble(), 2);
    }
    EXPECT_EQ(picked, (std::set{'a', 'b', 'c'}));
    // The mean is 0, so the root of the mean square estimates the standard deviation, which should
    // be near 0.167.
    EXPECT_NEAR(std::sqrt(squares / 1000), 1 / 6.0, 0.02);
    EXPECT_EQ(RandomUtil::Int(5, 5), 5);
    EXPECT_THROW(RandomUtil::PickOne(std::vector<int>()), InvalidArgument);
}

TEST(SmallHelpers, FindTheArchiveOfALiveEvent) {
    EXPECT_EQ(
        FixDynamicContent("spring", DynamicComponentType::LIVE_OPS_POPUP_CONFIG_R13), "dlc/events/spring.ab");
    EXPECT_EQ(FixDynamicContent("spring", DynamicComponentType::GAME_POPUP), "spring");
}

TEST(SmallHelpers, ReadCountryCodesAndSocialNetworkAnswers) {
    EXPECT_EQ(LocaleToCountryCode("pt_BR"), "br");
    EXPECT_EQ(LocaleToCountryCode("en"), nullptr);

    CommonServiceFactory::Register<IClock, Clock>();
    ProfilePictureUrlModel picture;
    // No expiry date has been set yet, and such a picture doesn't count as expired.
    EXPECT_FALSE(IsExpired(picture));
    // Five minutes ahead is still valid, and a negative span puts the expiry five minutes into the
    // past.
    for (int minutes : {5, -5}) {
        SetExpiry(picture, TimeSpan::FromMinutes(minutes));
        EXPECT_EQ(IsExpired(picture), minutes < 0);
    }

    EXPECT_FALSE(FacebookExtensions::IsCanceled({{"cancelled", false}}));
    // The flag says false here, so only the message can lead to the result.
    EXPECT_TRUE(FacebookExtensions::IsCanceled(
        {{"cancelled", false}, {"error_message", "User+canceled+the+Dialog+flow"}}));
}
