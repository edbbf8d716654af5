#include "base/message_pack.h"

namespace Base {

namespace {

constexpr int deepestValue = 100;  // levels; deeper values could overflow the stack

class Packer {
public:
    Bytes bytes;

    void Write(const Value& value) {
        std::visit([this](const auto& held) { Put(held); }, value.Inside());
    }

private:
    template <std::unsigned_integral N>
    void Raw(uint8_t type, N number) {
        bytes.push_back(type);
        for (int shift = sizeof(N) * 8 - 8; shift >= 0; shift -= 8) bytes.push_back(uint8_t(number >> shift));
    }

    void Whole(uint64_t n) {
        if (n < 0x80) {
            bytes.push_back(uint8_t(n));
        } else if (n <= 0xff) {
            Raw(0xcc, uint8_t(n));
        } else if (n <= 0xffff) {
            Raw(0xcd, uint16_t(n));
        } else if (n <= 0xffffffff) {
            Raw(0xce, uint32_t(n));
        } else {
            Raw(0xcf, n);
        }
    }
    void Negative(int64_t n) {
        if (n >= -32) {
            bytes.push_back(uint8_t(n));
        } else if (n >= INT8_MIN) {
            Raw(0xd0, uint8_t(n));
        } else if (n >= INT16_MIN) {
            Raw(0xd1, uint16_t(n));
        } else if (n >= INT32_MIN) {
            Raw(0xd2, uint32_t(n));
        } else {
            Raw(0xd3, uint64_t(n));
        }
    }

    // Writes a type and its length. A length up to `mostInside` is a part of the byte `inside`. Otherwise the
    // type is `wide`, followed by 16 bits, or the one after it, followed by 32 bits.
    void Length(size_t length, uint8_t inside, size_t mostInside, uint8_t wide) {
        if (length <= mostInside) {
            bytes.push_back(uint8_t(inside | length));
        } else if (length <= 0xffff) {
            Raw(wide, uint16_t(length));
        } else {
            Raw(uint8_t(wide + 1), uint32_t(length));
        }
    }
    void Append(ByteView more) { bytes.insert(bytes.end(), more.begin(), more.end()); }

    void Put(std::monostate) { bytes.push_back(0xc0); }
    void Put(bool value) { bytes.push_back(value ? 0xc3 : 0xc2); }
    template <std::integral N>
    void Put(const N& n) {
        if (std::cmp_less(n, 0)) {
            Negative(int64_t(n));
        } else {
            Whole(uint64_t(n));
        }
    }
    void Put(char16_t c) { Whole(c); }
    void Put(float n) { Raw(0xca, std::bit_cast<uint32_t>(n)); }
    void Put(double n) { Raw(0xcb, std::bit_cast<uint64_t>(n)); }
    void Put(const Text& text) {
        if (text.Size() > 31 && text.Size() <= 0xff) {
            Raw(0xd9, uint8_t(text.Size()));
        } else {
            Length(text.Size(), /*inside=*/0xa0, /*mostInside=*/31, /*wide=*/0xda);
        }
        Append(text);
    }
    void Put(const Bytes& data) {
        if (data.size() <= 0xff) {
            Raw(0xc4, uint8_t(data.size()));
        } else {
            Length(data.size(), /*inside=*/0, /*mostInside=*/0, /*wide=*/0xc5);
        }
        Append(data);
    }
    void Put(const Value::List& list) {
        Length(list.size(), /*inside=*/0x90, /*mostInside=*/15, /*wide=*/0xdc);
        for (auto& element : list) Write(element);
    }
    void Put(const Value::Map& map) {
        Length(map.Count(), /*inside=*/0x80, /*mostInside=*/15, /*wide=*/0xde);
        for (auto& [key, value] : map) {
            Put(key);
            Write(value);
        }
    }
    template <class T>
    void Put(const T& other) {
        throw NotSupported(
            Concat("A value of type ", Value(other).TypeName(), " has no form in MessagePack"));
    }
};

class Unpacker {
public:
    explicit Unpacker(ByteView bytes) : _rest(bytes) {}

    bool AtEnd() const { return _rest.empty(); }

    Value Read(int depth = 0) {
        if (depth > deepestValue) throw FormatError("MessagePack: too many levels");
        uint8_t type = Take(1)[0];
        if (type < 0x80) return int8_t(type);
        if (type < 0x90) return Map(type & 15, depth);
        if (type < 0xa0) return List(type & 15, depth);
        if (type < 0xc0) return String(type & 31);
        if (type >= 0xe0) return int8_t(type);
        switch (type) {
            case 0xc0: return {};
            case 0xc2: return false;
            case 0xc3: return true;
            case 0xc4: return Data(Number<uint8_t>());
            case 0xc5: return Data(Number<uint16_t>());
            case 0xc6: return Data(Number<uint32_t>());
            case 0xca: return std::bit_cast<float>(Number<uint32_t>());
            case 0xcb: return std::bit_cast<double>(Number<uint64_t>());
            case 0xcc: return Number<uint8_t>();
            case 0xcd: return Number<uint16_t>();
            case 0xce: return Number<uint32_t>();
            case 0xcf: return Number<uint64_t>();
            case 0xd0: return int8_t(Number<uint8_t>());
            case 0xd1: return int16_t(Number<uint16_t>());
            case 0xd2: return int32_t(Number<uint32_t>());
            case 0xd3: return int64_t(Number<uint64_t>());
            case 0xd9: return String(Number<uint8_t>());
            case 0xda: return String(Number<uint16_t>());
            case 0xdb: return String(Number<uint32_t>());
            case 0xdc: return List(Number<uint16_t>(), depth);
            case 0xdd: return List(Number<uint32_t>(), depth);
            case 0xde: return Map(Number<uint16_t>(), depth);
            case 0xdf: return Map(Number<uint32_t>(), depth);
            default: throw FormatError(Concat("MessagePack: unknown type ", int(type)));
        }
    }

private:
    std::span<const uint8_t> Take(size_t count) {
        if (count > _rest.size()) throw FormatError("MessagePack: cut short");
        auto taken = _rest.first(count);
        _rest = _rest.subspan(count);
        return taken;
    }
    template <std::unsigned_integral N>
    N Number() {
        uint64_t number = 0;
        for (uint8_t byte : Take(sizeof(N))) number = number << 8 | byte;
        return N(number);
    }
    Value String(size_t length) { return AsChars(Take(length)); }
    Value Data(size_t length) {
        auto data = Take(length);
        return Bytes(data.begin(), data.end());
    }
    Value List(size_t count, int depth) {
        Value::List list;
        for (; count > 0; --count) list.push_back(Read(depth + 1));
        return list;
    }
    Value Map(size_t count, int depth) {
        Value::Map map;
        for (; count > 0; --count) {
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
    return std::move(packer.bytes);
}

Value FromMessagePack(ByteView bytes) {
    Unpacker unpacker(bytes);
    Value value = unpacker.Read();
    if (!unpacker.AtEnd()) throw FormatError("MessagePack: more bytes than one value");
    return value;
}

}
