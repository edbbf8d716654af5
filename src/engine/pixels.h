// An array of pixels, in memory of its own or mapped from a file. Of a file, the system reads only the
// parts that are used.
#pragma once
#include "engine/math.h"

namespace Engine {

class Pixels {
public:
    Pixels() = default;
    explicit Pixels(size_t count);  // transparent
    Pixels(const Pixels& other);
    Pixels(Pixels&& other) noexcept { swap(other); }
    Pixels& operator=(Pixels other) noexcept {
        swap(other);
        return *this;
    }
    ~Pixels();

    // Maps `count` pixels of an open file, from the byte `offset` on. Changes to the pixels don't reach the
    // file. Throws IoError.
    static Pixels Map(int file, size_t offset, size_t count);

    Color32* data() { return _data; }
    const Color32* data() const { return _data; }
    size_t size() const { return _count; }
    bool empty() const { return _count == 0; }
    Color32* begin() { return _data; }
    Color32* end() { return _data + _count; }
    const Color32* begin() const { return _data; }
    const Color32* end() const { return _data + _count; }
    Color32& operator[](size_t i) { return _data[i]; }
    const Color32& operator[](size_t i) const { return _data[i]; }
    bool operator==(const Pixels& other) const { return std::ranges::equal(*this, other); }

private:
    void swap(Pixels& other) noexcept {
        std::swap(_data, other._data);
        std::swap(_count, other._count);
        std::swap(_mapped, other._mapped);
    }
    Color32* _data = nullptr;
    size_t _count = 0;
    bool _mapped = false;
};

}
