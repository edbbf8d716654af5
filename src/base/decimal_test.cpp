/*
 * Pins down exact results of Decimal's arithmetic, rounding, conversion and parsing. Where
 * trailing zeros matter, results are compared as text, because == between two Decimals ignores the
 * scale.
 */
#include "base/decimal.h"

#include <gtest/gtest.h>

using namespace Base;

// The text must be one that Parse accepts, since the optional is dereferenced unchecked.
static Decimal D(std::string_view text) {
    return *Decimal::Parse(text);
}

TEST(Decimal, CalculatesExactly) {
    EXPECT_EQ((D("0.1") + D("0.2")).ToString(), "0.3");
    // The difference takes the larger scale of the two, 2, so even zero keeps two decimals.
    EXPECT_EQ((D("1.5") - D("1.50")).ToString(), "0.00");
    EXPECT_EQ((D("79228162514264337593543950335") - 1).ToString(), "79228162514264337593543950334");
    // The whole number already fills all 96 bits, so there is no room for a decimal and the 0.4 is
    // rounded away.
    EXPECT_EQ((D("79228162514264337593543950335") + D("0.4")).ToString(), "79228162514264337593543950335");
    EXPECT_EQ((D("2.3") * 100).ToInt(), 230);
    // The full product has 56 decimals. Its 28th is 0 followed by 8, so rounding gives 1 where
    // cutting off would leave 0.
    EXPECT_EQ((D("0.3333333333333333333333333333") * D("0.3333333333333333333333333333")).ToString(),
        "0.1111111111111111111111111111");
    EXPECT_EQ(
        (D("1234567890123456789.01234567") * D("-9.87654321")).ToString(), "-12193263112482853211.248285233");
    EXPECT_EQ((D("0.00000000000005") * D("0.00000000000005")).ToString(), "0.0000000000000000000000000025");
    EXPECT_EQ((D("0.00000000000005") * D("0.00000000000001")).ToString(), "0.0000000000000000000000000005");
    EXPECT_EQ((Decimal(250) / 100).ToString(), "2.5");
    EXPECT_EQ((Decimal(1) / 3).ToString(), "0.3333333333333333333333333333");
    EXPECT_EQ((Decimal(-2) / 3).ToString(), "-0.6666666666666666666666666667");
    EXPECT_THROW(D("79228162514264337593543950335") * 2, Overflow);
    EXPECT_THROW(Decimal(1) / 0, InvalidOperation);
}

TEST(Decimal, ComparesRoundsAndConverts) {
    EXPECT_LT(D("-1.5"), D("-1.49"));
    EXPECT_EQ(D("1.50"), D("1.5"));
    EXPECT_EQ(D("-0"), Decimal());
    EXPECT_LT(D("79228162514264337593543950334"), D("79228162514264337593543950335"));
    // -0.125 and 0.135 are ties and go to the even neighbours, -0.12 and 0.14; 0.1250001 is just
    // above a tie and goes up.
    const std::pair<std::string_view, std::string_view> rounded[] = {
        {"-0.125", "-0.12"}, {"0.135", "0.14"}, {"0.1250001", "0.13"}, {"7", "7"}};
    for (auto [from, to] : rounded) EXPECT_EQ(D(from).Round(2).ToString(), to);
    EXPECT_EQ(D("-9223372036854775808.9").ToInt64(), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(Decimal(std::numeric_limits<int64_t>::min()).ToString(), "-9223372036854775808");
    EXPECT_THROW(Decimal(int64_t(1) << 40).ToInt(), Overflow);
    EXPECT_EQ(Decimal::FromDouble(0.1 + 0.2).ToString(), "0.3");
    EXPECT_THROW(Decimal::FromDouble(1e29), Overflow);
    EXPECT_THROW(Decimal::FromDouble(NAN), Overflow);
}

TEST(Decimal, ReadsTexts) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"+1.50", "1.50"},
        {"1.5e3", "1500"},
        {"15E-1", "1.5"},
        {"1e+2", "100"},
        {"0e999999999", "0"},
        {"1e-40", "0.0000000000000000000000000000"},
        {"0.12345678901234567890123456789", "0.1234567890123456789012345679"},
        {"79228162514264337593543950335", "79228162514264337593543950335"},
    };
    for (auto [text, read] : cases) EXPECT_EQ(D(text).ToString(), read);
    // The last two exceed the 96-bit limit, the first of them by just one.
    for (auto wrong : {"", ".", "-", "1e", "1.2.3", "1,5", " 1", "79228162514264337593543950336", "1e29"}) {
        EXPECT_EQ(Decimal::Parse(wrong), std::nullopt) << wrong;
    }
}
