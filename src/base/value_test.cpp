/*
 * Pins down how Value stores, shows and converts what it holds. As gives back only the stored
 * type, ToText writes it as text, and To converts, reporting what can't be done by one of three
 * exceptions: Overflow for a number out of range, FormatError for unreadable text and InvalidCast
 * for types that don't fit. Nested lists and maps are converted through to their innermost
 * elements.
 */
#include "base/value.h"

#include <gtest/gtest.h>

using namespace Base;

namespace ValueTest {
// CALM has the same number as Size::SMALL, so comparing the two shows that the type counts and not
// just the number.
enum class Mood : int16_t { CALM = 1, WILD = -2 };
ENUM_NAMES(Mood, CALM, WILD)
enum class Size { SMALL = 1 };
ENUM_NAMES(Size, SMALL)
struct Thing : Object {};
struct OtherThing : Object {};
}
using namespace ValueTest;

TEST(Value, KeepsItsExactType) {
    EXPECT_EQ(Value(7).As<int>(), 7);
    EXPECT_THROW(Value(7).As<int64_t>(), InvalidCast);
    EXPECT_NE(Value(7), Value(int64_t(7)));
    EXPECT_NE(Value('a'), Value(97));
    EXPECT_EQ(Value((long long)1), Value(int64_t(1)));
    EXPECT_NE(Value(Mood::CALM), Value(Size::SMALL));
    EXPECT_THROW(Value(Mood::CALM).As<Size>(), InvalidCast);

    // Empty text, a null Ref and an empty optional all become the same None, so None can be read
    // back as Text or Ref but not as int.
    EXPECT_TRUE(Value(Text()).None() && Value(Ref<Thing>()).None() && Value(std::optional<int>()).None());
    EXPECT_EQ(Value().As<Text>(), Text());
    EXPECT_EQ(Value().As<Ref<Thing>>(), nullptr);
    EXPECT_THROW(Value().As<int>(), InvalidCast);

    auto thing = Make<Thing>();
    EXPECT_EQ(Value(thing).As<Ref<Thing>>(), thing);
    // The static type of the Ref doesn't matter, only the object it points to.
    EXPECT_EQ(Value(thing), Value(Ref<Object>(thing)));
    EXPECT_THROW(Value(thing).As<Ref<OtherThing>>(), InvalidCast);
}

TEST(Value, ConvertsToText) {
    // Mood(9) has no name, so its number is expected. Bytes appear as Base64 and objects as the
    // name of their type.
    const std::pair<Value, const char*> cases[] = {
        {true, "True"},
        {uint8_t(200), "200"},
        {-1.5, "-1.5"},
        {100000.0f, "100000"},
        {u'é', "é"},
        {"x", "x"},
        {Mood::WILD, "WILD"},
        {Mood(9), "9"},
        {*Decimal::Parse("1.50"), "1.50"},
        {TimeSpan(1, 2, 3), "01:02:03"},
        {AsBytes("foo"), "Zm9v"},
        {Make<Thing>(), "ValueTest::Thing"},
    };
    for (auto& [value, text] : cases) EXPECT_EQ(value.ToText(), text);
    EXPECT_EQ(Value().ToText(), nullptr);
}

TEST(Value, ConvertsBetweenTypes) {
    EXPECT_EQ(Value(2.5).To<int>(), 2);
    // Spaces around the number are skipped. Halves go to the even neighbour: 2.5 gives 2, and -3.5
    // gives -4.
    EXPECT_EQ(Value(" -3.5 ").To<int8_t>(), -4);
    EXPECT_EQ(Value("18446744073709551615").To<uint64_t>(), std::numeric_limits<uint64_t>::max());
    EXPECT_EQ(Value(0.1f).To<Decimal>().ToString(), "0.1");
    EXPECT_EQ(Value("wild").To<Mood>(), Mood::WILD);
    EXPECT_EQ(Value(int64_t(1)).To<Mood>(), Mood::CALM);
    EXPECT_TRUE(Value("TRUE").To<bool>() && !Value(0).To<bool>());
    EXPECT_EQ(Value("2024-01-31").To<DateTime>(), DateTime(2024, 1, 31));
    EXPECT_EQ(Value().To<std::optional<int>>(), std::nullopt);

    Value nested(Value::Map{{"1", Value::List{"1", 2.0}}, {"2", Value::List{}}});
    // Keys are converted as well as elements: key "1" becomes 1, and the list of "1" and 2.0
    // becomes 1 and 2.
    EXPECT_EQ((nested.To<OrderedMap<int, std::vector<int>>>()),
        (OrderedMap<int, std::vector<int>>{{1, {1, 2}}, {2, {}}}));
    EXPECT_EQ(nested["1"], Value(std::vector<Value>{"1", 2.0}));
    // A missing key gives None, which can be indexed again, so a deep lookup needs no check at
    // each step.
    EXPECT_TRUE(nested["3"]["4"].None());

    EXPECT_THROW(Value(256).To<uint8_t>(), Overflow);
    EXPECT_THROW(Value(1e30).To<int64_t>(), Overflow);
    EXPECT_THROW(Value("x").To<int>(), FormatError);
    EXPECT_THROW(Value("HUGE").To<Mood>(), FormatError);
    // The number 1 would fit CALM, but one enum is never turned into another.
    EXPECT_THROW(Value(Size::SMALL).To<Mood>(), InvalidCast);
    EXPECT_THROW(Value().To<int>(), InvalidCast);
    EXPECT_THROW(nested.To<int>(), InvalidCast);
}
