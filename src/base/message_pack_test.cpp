/*
 * Pins the exact bytes that ToMessagePack writes and feeds them to FromMessagePack, so a change to
 * either side shows up. Longer contents are only compared after a round trip, and malformed bytes
 * must end in a FormatError.
 */
#include "base/message_pack.h"

#include "base/encoding.h"

using namespace Base;

TEST(MessagePack, EveryValueTakesItsSmallestForm) {
    struct Case {
        Value value;
        const char* hex;
    };
    const Case cases[] = {
        {nullptr, "c0"},
        {true, "c3"},
        {0, "00"},
        {int64_t(127), "7f"},
        {128, "cc80"},
        {256, "cd0100"},
        {65536u, "ce00010000"},
        {int64_t(1) << 32, "cf0000000100000000"},
        {-1, "ff"},
        {-32, "e0"},
        {-33, "d0df"},
        {-129, "d1ff7f"},
        {-32769, "d2ffff7fff"},
        {INT64_MIN, "d38000000000000000"},
        {0.5, "cb3fe0000000000000"},
        {0.5f, "ca3f000000"},
        {u'A', "41"},
        {"sys.ui", "a67379732e7569"},
        {Bytes{1, 2}, "c4020102"},
        {Value::List{1, "a"}, "9201a161"},
        {Value::Map{{"b", nullptr}, {"a", 1}}, "82a162c0a16101"},
    };
    for (auto& [value, hex] : cases) {
        auto bytes = ToMessagePack(value);
        EXPECT_EQ(HexLower(bytes), hex);
        // Compares bytes because the type may change on the way: 128 goes in as an int, is stored
        // as cc80 and comes back as a uint8_t.
        EXPECT_EQ(ToMessagePack(FromMessagePack(bytes)), bytes) << hex;
    }
    // The lengths lie on both sides of the format's limits: texts have a one-byte head up to 31
    // bytes, then a length of one, two or four bytes.
    for (size_t length : {31, 32, 255, 256, 65536}) {
        const Value text = std::string(length, 'x');
        const Value data = Bytes(length, 7);
        const Value list = Value::List(length, true);
        for (auto& value : {text, data, list}) {
            EXPECT_EQ(FromMessagePack(ToMessagePack(value)), value) << length;
        }
    }
    EXPECT_THROW(ToMessagePack(TimeSpan(1, 2, 3)), NotSupported);
}

TEST(MessagePack, InvalidDataIsRefused) {
    // In order: nothing, an unassigned type byte, a list without its two elements, a list claiming
    // 2147483647 elements, a cut-off text, two values, and a map whose key is a number.
    for (auto hex : {"", "c1", "92", "dd7fffffff", "a561", "0000", "8101c0"}) {
        EXPECT_THROW(FromMessagePack(*FromHex(hex)), FormatError) << hex;
    }
    // Lists nested 100000 deep, the innermost without its element. Reading them must end in the
    // exception, not in a stack overflow.
    EXPECT_THROW(FromMessagePack(Bytes(100000, 0x91)), FormatError);
}
