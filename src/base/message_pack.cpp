/*
 * Turns a Value into MessagePack bytes and back. Packer visits the held value and picks a Put for
 * its type; lists and maps call Write again for their elements. Unpacker takes bytes from the
 * front of its view, where the first byte of a value decides how the rest is read, and lists and
 * maps call Read again, one level deeper. Both sides use the codes in TypeCode, so a change there
 * affects writing and reading alike. Bad input ends in a FormatError.
 */
#include "base/message_pack.h"

namespace Base {

namespace {

// The outermost value has depth 0, so a value inside 100 others is still read and one inside 101
// is refused.
constexpr int MaxMessagePackDepth = 100;  // levels; deeper values could overflow the stack

// The byte with which a value begins. Small numbers and short lengths are a part of this byte. Otherwise the
// name tells the width in bits: of the number, or of the length that follows.
struct TypeCode {
    // The low bits hold the length: four bits for maps and lists, up to 15, and five for texts, up
    // to 31. A list of 3 begins with 0x93.
    static constexpr uint8_t ShortMap = 0x80, ShortList = 0x90, ShortText = 0xa0;
    static constexpr uint8_t Nil = 0xc0, False = 0xc2, True = 0xc3;
    static constexpr uint8_t Bytes8 = 0xc4, Bytes16 = 0xc5, Bytes32 = 0xc6;
    static constexpr uint8_t Float = 0xca, Double = 0xcb;
    static constexpr uint8_t UInt8 = 0xcc, UInt16 = 0xcd, UInt32 = 0xce, UInt64 = 0xcf;
    static constexpr uint8_t Int8 = 0xd0, Int16 = 0xd1, Int32 = 0xd2, Int64 = 0xd3;
    // WriteLength relies on each code for 32 bits being one more than the code for 16 bits, here
    // and for bytes, lists and maps.
    static constexpr uint8_t Text8 = 0xd9, Text16 = 0xda, Text32 = 0xdb;
    static constexpr uint8_t List16 = 0xdc, List32 = 0xdd, Map16 = 0xde, Map32 = 0xdf;
    static constexpr uint8_t SmallNegative = 0xe0;  // from here on, the byte is a number from -32 to -1
};

class Packer {
public:
    Bytes bytes;

    void Write(const Value& value) {
        // Overload resolution chooses the Put for the type that the value holds.
        std::visit([this](const auto& held) { Put(held); }, value.AsVariant());
    }

private:
    template <std::unsigned_integral N>
    void WriteNumber(uint8_t code, N number) {
        bytes.push_back(code);
        // The highest byte goes first, whatever the order in memory: 300 is 0x012c and becomes cd
        // 01 2c with its code.
        for (int shift = sizeof(N) * 8 - 8; shift >= 0; shift -= 8) bytes.push_back(uint8_t(number >> shift));
    }

    // Chooses the shortest form that holds the number: 100 takes one byte, 200 becomes cc c8. The
    // original width isn't kept, so a small uint64_t may be read back as a narrower type.
    void WritePositive(uint64_t n) {
        if (n < 0x80) {
            bytes.push_back(uint8_t(n));
        } else if (n <= 0xff) {
            WriteNumber(TypeCode::UInt8, uint8_t(n));
        } else if (n <= 0xffff) {
            WriteNumber(TypeCode::UInt16, uint16_t(n));
        } else if (n <= 0xffffffff) {
            WriteNumber(TypeCode::UInt32, uint32_t(n));
        } else {
            WriteNumber(TypeCode::UInt64, n);
        }
    }
    void WriteNegative(int64_t n) {
        if (n >= -32) {
            // The lowest byte of -32 to -1 is 0xe0 to 0xff, which is just the range from
            // SmallNegative on.
            bytes.push_back(uint8_t(n));
        } else if (n >= INT8_MIN) {
            // The cast keeps the bits, and Unpacker casts them back: -100 is written as d0 9c.
            WriteNumber(TypeCode::Int8, uint8_t(n));
        } else if (n >= INT16_MIN) {
            WriteNumber(TypeCode::Int16, uint16_t(n));
        } else if (n >= INT32_MIN) {
            WriteNumber(TypeCode::Int32, uint32_t(n));
        } else {
            WriteNumber(TypeCode::Int64, uint64_t(n));
        }
    }

    // Writes a length of 16 or 32 bits. `code16` is the code for 16 bits; the next one is for 32 bits.
    void WriteLength(uint8_t code16, size_t length) {
        if (length <= 0xffff) {
            WriteNumber(code16, uint16_t(length));
        } else {
            WriteNumber(uint8_t(code16 + 1), uint32_t(length));
        }
    }
    void WriteCount(uint8_t shortCode, uint8_t code16, size_t count) {
        // More than 15 would spill out of the four low bits into the code.
        if (count <= 15) {
            bytes.push_back(uint8_t(shortCode | count));
        } else {
            WriteLength(code16, count);
        }
    }
    void Append(ByteView more) { bytes.insert(bytes.end(), more.begin(), more.end()); }

    void Put(std::monostate) { bytes.push_back(TypeCode::Nil); }
    void Put(bool value) { bytes.push_back(value ? TypeCode::True : TypeCode::False); }
    // Takes a reference like the Put for other types at the end: with the same parameters, the
    // constraint makes this one win for integers. Numbers that aren't negative use the unsigned
    // forms, even if their type is signed.
    template <std::integral N>
    void Put(const N& n) {
        if (std::cmp_less(n, 0)) {
            WriteNegative(int64_t(n));
        } else {
            WritePositive(uint64_t(n));
        }
    }
    // Needs its own overload, because std::cmp_less doesn't accept character types.
    void Put(char16_t c) { WritePositive(c); }
    void Put(float n) { WriteNumber(TypeCode::Float, std::bit_cast<uint32_t>(n)); }
    void Put(double n) { WriteNumber(TypeCode::Double, std::bit_cast<uint64_t>(n)); }
    void Put(const Text& text) {
        if (text.Size() <= 31) {
            bytes.push_back(uint8_t(TypeCode::ShortText | text.Size()));
        } else if (text.Size() <= 0xff) {
            WriteNumber(TypeCode::Text8, uint8_t(text.Size()));
        } else {
            WriteLength(TypeCode::Text16, text.Size());
        }
        Append(text);
    }
    void Put(const Bytes& data) {
        // Unlike texts, bytes have no short form, so even empty data gets a code and a length
        // byte.
        if (data.size() <= 0xff) {
            WriteNumber(TypeCode::Bytes8, uint8_t(data.size()));
        } else {
            WriteLength(TypeCode::Bytes16, data.size());
        }
        Append(data);
    }
    void Put(const Value::List& list) {
        WriteCount(TypeCode::ShortList, TypeCode::List16, list.size());
        for (auto& element : list) Write(element);
    }
    void Put(const Value::Map& map) {
        // The count is that of pairs, not of keys and values together.
        WriteCount(TypeCode::ShortMap, TypeCode::Map16, map.Count());
        for (auto& [key, value] : map) {
            Put(key);
            Write(value);
        }
    }
    // Catches the types that no other Put takes, so they fail with their name when they are
    // written.
    template <class T>
    void Put(const T& other) {
        throw NotSupported(
            Concat("A value of type ", Value(other).TypeName(), " has no form in MessagePack"));
    }
};

class Unpacker {
public:
    // Keeps a view without copying, so the bytes must outlive the reading.
    explicit Unpacker(ByteView bytes) : _rest(bytes) {}

    bool IsAtEnd() const { return _rest.empty(); }

    Value Read(int depth = 0) {
        if (depth > MaxMessagePackDepth) throw FormatError("MessagePack: too many levels");
        uint8_t code = ReadBytes(1)[0];
        // The ranges are tested in rising order, so each test needs only its upper end. For 0x93,
        // the first two fail and the third reads a list of 0x93 & 15 = 3 elements. What remains
        // after these tests is 0xc0 to 0xdf, for the switch.
        if (code < TypeCode::ShortMap) return int8_t(code);
        if (code < TypeCode::ShortList) return ReadMap(code & 15, depth);
        if (code < TypeCode::ShortText) return ReadList(code & 15, depth);
        if (code < TypeCode::Nil) return ReadText(code & 31);
        // As a signed byte, 0xff is -1 and 0xe0 is -32.
        if (code >= TypeCode::SmallNegative) return int8_t(code);
        switch (code) {
            case TypeCode::Nil: return {};
            case TypeCode::False: return false;
            case TypeCode::True: return true;
            case TypeCode::Bytes8: return ReadData(ReadNumber<uint8_t>());
            case TypeCode::Bytes16: return ReadData(ReadNumber<uint16_t>());
            case TypeCode::Bytes32: return ReadData(ReadNumber<uint32_t>());
            case TypeCode::Float: return std::bit_cast<float>(ReadNumber<uint32_t>());
            case TypeCode::Double: return std::bit_cast<double>(ReadNumber<uint64_t>());
            case TypeCode::UInt8: return ReadNumber<uint8_t>();
            case TypeCode::UInt16: return ReadNumber<uint16_t>();
            case TypeCode::UInt32: return ReadNumber<uint32_t>();
            case TypeCode::UInt64: return ReadNumber<uint64_t>();
            case TypeCode::Int8: return int8_t(ReadNumber<uint8_t>());
            case TypeCode::Int16: return int16_t(ReadNumber<uint16_t>());
            case TypeCode::Int32: return int32_t(ReadNumber<uint32_t>());
            case TypeCode::Int64: return int64_t(ReadNumber<uint64_t>());
            case TypeCode::Text8: return ReadText(ReadNumber<uint8_t>());
            case TypeCode::Text16: return ReadText(ReadNumber<uint16_t>());
            case TypeCode::Text32: return ReadText(ReadNumber<uint32_t>());
            case TypeCode::List16: return ReadList(ReadNumber<uint16_t>(), depth);
            case TypeCode::List32: return ReadList(ReadNumber<uint32_t>(), depth);
            case TypeCode::Map16: return ReadMap(ReadNumber<uint16_t>(), depth);
            case TypeCode::Map32: return ReadMap(ReadNumber<uint32_t>(), depth);
            // Reached by codes without a case, such as 0xc1 or 0xd4. The cast to int makes the
            // message show a number, not a character.
            default: throw FormatError(Concat("MessagePack: unknown type ", int(code)));
        }
    }

private:
    std::span<const uint8_t> ReadBytes(size_t count) {
        // Must come before the view is cut, since first and subspan don't allow a count beyond the
        // end. Lengths and numbers that run past the input are caught here.
        if (count > _rest.size()) throw FormatError("MessagePack: cut short");
        auto bytes = _rest.first(count);
        _rest = _rest.subspan(count);
        return bytes;
    }
    template <std::unsigned_integral N>
    N ReadNumber() {
        uint64_t number = 0;
        // Each byte moves the earlier ones up by eight bits: 01 2c gives 1 * 256 + 44 = 300.
        for (uint8_t byte : ReadBytes(sizeof(N))) number = number << 8 | byte;
        return N(number);
    }
    Value ReadText(size_t length) { return AsChars(ReadBytes(length)); }
    Value ReadData(size_t length) {
        auto data = ReadBytes(length);
        return Bytes(data.begin(), data.end());
    }
    Value ReadList(size_t count, int depth) {
        // Space isn't reserved for the count, which comes from the input: a huge count with few
        // bytes behind it fails at the first missing element instead of claiming memory.
        Value::List list;
        for (; count > 0; --count) list.push_back(Read(depth + 1));
        return list;
    }
    Value ReadMap(size_t count, int depth) {
        Value::Map map;
        for (; count > 0; --count) {
            // The key is read as a full value first, because its type is known only afterwards.
            Value key = Read(depth + 1);
            if (!key.Is<Text>()) throw FormatError("MessagePack: a key that is no text");
            map.Set(key.As<Text>(), Read(depth + 1));
        }
        return map;
    }

    std::span<const uint8_t> _rest;
};

}

Bytes ToMessagePack(const Value& value) {
    Packer packer;
    packer.Write(value);
    // A member of a local object isn't moved by a plain return, so without std::move all bytes
    // would be copied.
    return std::move(packer.bytes);
}

Value FromMessagePack(ByteView bytes) {
    Unpacker unpacker(bytes);
    Value value = unpacker.Read();
    // The input must be exactly one value. Empty input has failed already, at its first byte.
    if (!unpacker.IsAtEnd()) throw FormatError("MessagePack: more bytes than one value");
    return value;
}

}
