/*
 * Compares computed delays with expected tick counts, where one second has ten million ticks. Each
 * case holds a policy and the delays of its first retries, so the position in the list is the
 * retry number.
 */
#include "sdk/core/retry.h"

using namespace Corvane;
using enum RetryPolicy::BackOff;

TEST(RetryPolicy, DelaysFollowTheChosenBackOff) {
    constexpr int64_t second = TimeSpan::PerSecond;
    auto seconds = [](double count) { return TimeSpan::FromSeconds(count); };
    struct Case {
        RetryPolicy policy;
        std::vector<int64_t> ticks;
    };
    // Exponential delays are baseDelay × e^retry: 1 s, then 2.7182818 s, then 7.3890561 s. With a
    // base of 0.5 s, retry 3 would take about 10.04 s, so maxDelay cuts it to 5 s. `fastFirst`
    // zeroes only the first delay and doesn't shift the others.
    const Case cases[] = {
        {{}, {second, 27'182'818, 73'890'561}},
        {{.fastFirst = true}, {0, 27'182'818}},
        {{.baseDelay = seconds(0.5), .maxDelay = seconds(5)},
            {second / 2, 13'591'409, 36'945'280, 5 * second}},
        {{.backOff = Fixed, .scale = 2, .sequence = {seconds(1), seconds(2), seconds(5)}},
            {2 * second, 4 * second, 10 * second, 5 * second}},
        {{.backOff = Linear, .scale = 10}, {second, 2 * second, 3 * second}},
        {{.backOff = Polynomial, .baseDelay = seconds(90), .exponent = 1}, {0, 30 * second, 60 * second}},
        {{.backOff = Polynomial}, {second, second}},
    };
    for (auto& [policy, ticks] : cases) {
        for (int retry = 0; retry < int(ticks.size()); ++retry) {
            EXPECT_EQ(policy.DelayTime(retry).Ticks(), ticks[size_t(retry)])
                << int(policy.backOff) << ", retry " << retry;
        }
    }
    // e^1000 is beyond the range of a double, and must still end at the maximum.
    EXPECT_EQ(RetryPolicy().DelayTime(1000), TimeSpan::Max());

    TimeSpan lengthened = RetryPolicy{.jitter = 0.5}.DelayTime(0);
    EXPECT_GT(lengthened, seconds(1));
    EXPECT_LE(lengthened, seconds(1.5));

    RetryPolicy threeRetries{.maxRetries = 3};
    EXPECT_TRUE(threeRetries.ShouldRetry(0));
    EXPECT_TRUE(threeRetries.ShouldRetry(2));
    EXPECT_FALSE(threeRetries.ShouldRetry(3));
    EXPECT_FALSE(threeRetries.ShouldRetry(-1));
    EXPECT_TRUE(RetryPolicy().ShouldRetry(99));
}
