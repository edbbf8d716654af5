#include "spare/small_helpers.h"

#include <gtest/gtest.h>

using namespace Harbix;

TEST(SmallHelpers, DrawsStayInTheirRanges) {
    ThreadSafeRandom::Random() = GeneralRandom(1);
    std::set<char> picked;
    double squares = 0;
    for (int i = 0; i < 1000; ++i) {
        picked.insert(RandomUtil::PickOne(std::string_view("abc")));
        squares += std::pow(RandomUtil::NormalDouble(), 2);
    }
    EXPECT_EQ(picked, (std::set{'a', 'b', 'c'}));
    EXPECT_NEAR(std::sqrt(squares / 1000), 1 / 6.0, 0.02);
    EXPECT_EQ(RandomUtil::Int(5, 5), 5);
    EXPECT_THROW(RandomUtil::PickOne(std::vector<int>()), InvalidArgument);
}

TEST(SmallHelpers, ReadLocalesAndTheSocialNetworksAnswers) {
    EXPECT_EQ(LocaleToCountryCode("pt_BR"), "br");
    EXPECT_EQ(LocaleToCountryCode("en"), nullptr);
    EXPECT_FALSE(FacebookExtensions::IsCanceled({{"cancelled", false}}));
    EXPECT_TRUE(FacebookExtensions::IsCanceled({{"cancelled", false}, {"error_message", "User+canceled+the+Dialog+flow"}}));
}
