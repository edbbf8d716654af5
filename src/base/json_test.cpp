/*
 * Checks how records, plain values and containers turn into JSON and back. Picture gathers many
 * kinds of members, and its Shapes can also hold the derived Square. Tests of good input compare
 * the exact text or the members that were read; tests of bad input mostly go through FailureOf and
 * compare the message. Strict reading refuses some input that normal reading lets pass, such as
 * unknown names, so the flag in a call is part of what is tested.
 */
#include "base/json.h"

#include <gtest/gtest.h>

using namespace Base;

namespace JsonTest {

// The values have a gap, so a mix-up of value and position would show: BLUE is written as 5, not
// as 1.
enum class Colour : uint8_t { RED = 1, BLUE = 5 };
ENUM_NAMES(Colour, RED, BLUE)

struct Shape : Record {
    Text Name;
    std::optional<float> Scale;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
struct Square : Shape {
    Decimal Side = 1;
    std::vector<Ref<Shape>> Inner;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
// Shape's table doesn't list this type, so it can't be sent as a Shape.
struct Sketch : Shape {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
struct Picture : Record {
    // These defaults differ from zero, so a test can tell a member that kept its default from one
    // that was cleared.
    bool Framed = true;
    int64_t Id = 7;
    Colour Ground = Colour::RED;
    DateTime Made;
    Guid Key;
    TimeSpan Time;
    Bytes Data;
    std::vector<Ref<Shape>> Shapes;
    OrderedMap<Colour, std::vector<int>> Counts;
    OrderedSet<Text> Tags;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
// The table at the end lists the derived types that may stand in for a Shape, each with its
// number. Square must be in it for Shapes and Inner to carry squares.
const RecordType Shape::record =
    RecordType::Of<Shape>("Shape", {RECORD_FIELDS(Shape, Name = 1, Scale = 2)}, {{100, &Square::record}});
RECORD(Square, Side = 101, Inner = 102);
RECORD(Sketch);
RECORD(Picture, Framed = 1, Id = 2, Ground = 3, Made = 4, Key = 5, Time = 6, Data = 7, Shapes = 8, Counts = 9,
    Tags = 10);

}
using namespace JsonTest;

// Returns the message of the FormatError, or "read" if there was none, so a text that is accepted
// by mistake fails the comparison too.
static std::string FailureOf(std::string_view text, bool strict = false) {
    try {
        FromJson<Picture>(text, strict);
    } catch (const FormatError& e) {
        return e.Message();
    }
    return "read";
}

TEST(Json, RecordsSurviveWritingAndReading) {
    auto square = Make<Square>();
    // Covers a quote, a line break, a control character and a letter beyond ASCII. The first three
    // must be escaped; the letter is written as it is.
    square->Name = "a \"quoted\"\n\x01 ñ";
    square->Scale = 0.1f;
    // The zero at the end must survive: the text has 2.50, not 2.5.
    square->Side = *Decimal::Parse("2.50");
    square->Inner = {Make<Shape>(), nullptr};
    Picture picture;
    // This is -(2^53 + 1), which a double can't hold. A detour through double would give
    // -9007199254740992.
    picture.Id = -9007199254740993;
    picture.Ground = Colour::BLUE;
    picture.Made = DateTime(2024, 1, 31, 23, 59, 59, 5, DateTimeKind::Utc);
    picture.Key = *Guid::Parse("00112233-4455-6677-8899-aabbccddeeff");
    picture.Time = TimeSpan(1, 2, 3);
    picture.Data = AsBytes("foo");
    picture.Shapes = {square};
    picture.Counts = {{Colour::RED, {1, 2}}, {Colour::BLUE, {}}};
    picture.Tags = {"x", "y"};

    auto text = ToJson(picture);
    // Only the Square has a $type, since it differs from the declared Shape; the plain Shape in
    // Inner needs none. Keys of an object must be texts, so the colours in Counts become "1" and
    // "5".
    EXPECT_EQ(text,
        R"({"Framed":true,"Id":-9007199254740993,"Ground":5,"Made":"2024-01-31T23:59:59.0050000Z",)"
        R"("Key":"00112233-4455-6677-8899-aabbccddeeff","Time":"01:02:03","Data":"Zm9v",)"
        R"("Shapes":[{"$type":"Square","Name":"a \"quoted\"\n\u0001 ñ","Scale":0.1,"Side":2.50,"Inner":[{"Name":null,"Scale":null},null]}],)"
        R"("Counts":{"1":[1,2],"5":[]},"Tags":["x","y"]})");
    // Reads the compact text strictly and the indented text normally. Both must give back the same
    // contents.
    EXPECT_TRUE(Equal(FromJson<Picture>(text, true).Get(), &picture));
    EXPECT_TRUE(Equal(FromJson<Picture>(ToJson(picture, true)).Get(), &picture));
}

TEST(Json, ReadsFormatsThatOtherProgramsWrite) {
    // Collects single quotes, comments, a name in other case, a number in quotes, a member of an
    // enumeration by name, an unknown member and 3.0 for a whole number. The quote marks within
    // the comments must not begin a text.
    auto picture = FromJson<Picture>(R"({
        'id': "12", "Ground": "blue", "Made": "/Date(1706745599005+0100)/", "Framed": null,   // don't
        "Unknown": [1, {}], /* it's */ "Shapes": [{'Name': 'it\'s "so"'}], "Counts": {"RED": [3.0]}
    })");
    EXPECT_EQ(picture->Id, 12);
    EXPECT_EQ(picture->Ground, Colour::BLUE);
    // The milliseconds alone give this time in UTC. The +0100 doesn't move it to another hour.
    EXPECT_EQ(picture->Made, DateTime(2024, 1, 31, 23, 59, 59, 5));
    // In normal reading, null leaves the default in place.
    EXPECT_TRUE(picture->Framed);
    EXPECT_EQ(picture->Shapes[0]->Name, "it's \"so\"");
    EXPECT_EQ(picture->Counts.At(Colour::RED), std::vector<int>{3});

    EXPECT_EQ(FromJson<Picture>("null"), nullptr);
    EXPECT_EQ((FromJson<OrderedMap<Text, std::vector<Text>>>(R"({"b":["x"],"a":[]})")),
        (OrderedMap<Text, std::vector<Text>>{{"b", {"x"}}, {"a", {}}}));
    // The type is given as an argument here, and the name in $type may carry its namespace.
    auto shape = FromJson(R"({"$type":"JsonTest::Square","Side":4})", Shape::record);
    EXPECT_EQ(shape.As<Square>()->Side, Decimal(4));
}

TEST(Json, ErrorsNameTheFaultyMember) {
    EXPECT_EQ(FailureOf(R"({"Shapes":[{},{"$type":"Square","Side":"much"}]})"),
        "Shapes[1].Side: \"much\" is no number");
    EXPECT_EQ(FailureOf(R"({"Shapes":[{"$type":"Picture"}]})"), "Shapes[0]: Picture is no known Shape");
    // Sketch derives from Shape in C++, but what counts is the table of Shape, which doesn't list
    // it.
    EXPECT_EQ(
        FailureOf(R"({"Shapes":[{"$type":"Sketch"}]})", true), "Shapes[0]: Sketch can't be sent as a Shape");
    // One more than the largest int. It must be refused, not wrapped to a negative number.
    EXPECT_EQ(FailureOf(R"({"Counts":{"1":[2147483648]}})"),
        "Counts[\"1\"][0]: 2147483648 is not within -2147483648 and 2147483647");
    EXPECT_EQ(FailureOf(R"({"Id":1.5})"), "Id: 1.5 is no whole number");
    EXPECT_EQ(FailureOf(R"({"Ground":"green"})", true), "Ground: \"green\" is none of: RED, BLUE");
    EXPECT_EQ(FailureOf(R"({"Tags":{}})"), "Tags: an object in { } stands where a list in [ ] belongs");
    EXPECT_EQ(FailureOf(R"([])"), "a list in [ ] stands where an object in { } belongs");
    EXPECT_EQ(FailureOf(R"({"Colour":1})", true),
        "Colour: nobody reads this name. Possible here: Framed, Id, Ground, Made, Key, Time, Data, Shapes, Counts, Tags");
    EXPECT_EQ(FailureOf(R"({"Id":null})", true), "Id: null is no value for this");
    EXPECT_EQ(FailureOf(R"({"Framed":"yes"})", true), "Framed: \"yes\" is neither true nor false");
    // A point may be meant to separate thousands, so strict reading refuses 1.000 instead of
    // taking it for 1, with or without quotes.
    for (auto thousand : {R"({"Id":1.000})", R"({"Id":"1.000"})"}) {
        EXPECT_EQ(
            FailureOf(thousand, true), "Id: a whole number has no point here: a thousand is 1000, not 1.000");
    }
    // Nothing at all, an object cut short, a missing value, two values, and a byte that UTF-8
    // never contains.
    for (auto broken : {"", "{", "{\"Id\":}", "{} {}", "\"\xFF\""}) {
        EXPECT_TRUE(FailureOf(broken).starts_with("JSON: ")) << broken;
    }
    // The depth must be limited, or so many nested lists could overflow the stack.
    EXPECT_EQ(FailureOf(std::string(100000, '[')), "JSON: too many levels");
    EXPECT_TRUE(FailureOf("{ /* It's\n a longer\n comment */\n 'Id': }")
            .starts_with("JSON: parse error at line 4, "));
}

TEST(Json, ValuesKeepOrderAndKind) {
    auto text = R"({"z":[1,-1,18446744073709551615,0.5,true,null,"é"],"a":{}})";
    auto tree = ParseJson(text);
    EXPECT_EQ(tree["z"].As<Value::List>()[0], Value(int64_t(1)));
    // The largest uint64_t fits neither int64_t nor, exactly, a double, so the kind of the number
    // must be kept.
    EXPECT_EQ(tree["z"].As<Value::List>()[2], Value(std::numeric_limits<uint64_t>::max()));
    EXPECT_EQ(ToJson(tree), text);
    EXPECT_EQ(ToJson(Value(Value::Map{{"a", Value::List{1, Colour::BLUE}}, {"b", Value::List{}}}), true),
        "{\n  \"a\": [\n    1,\n    5\n  ],\n  \"b\": []\n}");
    EXPECT_EQ(ToJson(std::vector<Text>{"a", nullptr}), R"(["a",null])");
    EXPECT_THROW(ToJson(Value(Make<Object>())), NotSupported);
}
