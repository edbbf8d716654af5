// Numbers of a few bits each, packed one after the other: the lowest bit comes first, in the lowest bit of the first byte.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

class BitWriter {
public:
    void Write(uint32_t value, int bits) {
        for (int i = 0; i < bits; ++i, ++_position) {
            if (_position % 8 == 0) _data.push_back(0);
            _data.back() |= (value >> i & 1) << _position % 8;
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
        for (int i = 0; i < bits; ++i, ++_position) {
            value |= uint32_t(_data[_position / 8] >> _position % 8 & 1) << i;
        }
        return value;
    }

private:
    ByteView _data;
    size_t _position = 0;
};

// The lowest or the highest bits cleared. A signed number keeps the sign of the bit that is then on top. Counts go round at the
// width of an int.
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
