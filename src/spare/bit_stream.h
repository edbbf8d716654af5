// Packs numbers of a few bits each into bytes. The lowest bits come first, both of a number and of a byte.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

class BitWriter {
public:
    void Write(uint32_t value, int bits) {
        for (int i = 0; i < bits; ++i) {
            if (_position % 8 == 0) _data.push_back(0);
            _data.back() |= (value >> i & 1) << _position % 8;
            ++_position;
        }
    }
    const Bytes& Data() const { return _data; }

private:
    Bytes _data;
    size_t _position = 0;
};

class BitReader {
public:
    explicit BitReader(ByteView data) : _data(data) {}
    uint32_t Read(int bits) {
        if (_position + size_t(bits) > _data.size() * 8) throw OutOfRange("The packed data ends too early");
        uint32_t value = 0;
        for (int i = 0; i < bits; ++i) {
            value |= uint32_t(_data[_position / 8] >> _position % 8 & 1) << i;
            ++_position;
        }
        return value;
    }

private:
    ByteView _data;
    size_t _position = 0;
};

// These clear the lowest or the highest `count` bits. If the number is signed, the highest bit that is left
// then decides its sign. The count is taken modulo 32, or modulo 64 for longer numbers.
template <std::integral T>
T ZeroStartBits(T target, int count) {
    const int shift = count & (sizeof(T) > 4 ? 63 : 31);
    return T(uint64_t(target) >> shift << shift);
}
template <std::integral T>
T ZeroEndBits(T target, int count) {
    const int shift = count & (sizeof(T) > 4 ? 63 : 31);
    return shift >= int(sizeof(T)) * 8 ? T(0) : T(T(uint64_t(target) << shift) >> shift);
}

}
