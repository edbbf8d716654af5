#include "engine/pixels.h"

#include <sys/mman.h>

#include "platform/foundation/api/layers.h"

namespace Engine {

Pixels::Pixels(size_t count) : _count(count) {
    if (count == 0) return;
    // For large arrays, calloc gets memory from the system that is zero already and needn't be cleared.
    _data = static_cast<Color32*>(std::calloc(count, sizeof(Color32)));
    if (!_data) throw std::bad_alloc();
}

Pixels::Pixels(const Pixels& other) : Pixels(other._count) {
    std::ranges::copy(other, _data);
}

Pixels::~Pixels() {
    if (_mapped) {
        munmap(_data, _count * sizeof(Color32));
    } else {
        std::free(_data);
    }
}

Pixels Pixels::Map(int file, size_t offset, size_t count) {
    void* start =
        mmap(nullptr, count * sizeof(Color32), PROT_READ | PROT_WRITE, MAP_PRIVATE, file, off_t(offset));
    if (start == MAP_FAILED) throw IoError("A picture's file can't be mapped");
    Pixels pixels;
    pixels._data = static_cast<Color32*>(start);
    pixels._count = count;
    pixels._mapped = true;
    return pixels;
}

}
