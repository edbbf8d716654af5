#include "engine/pixels.h"

#include <sys/mman.h>
#include <unistd.h>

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

// Files can only be mapped from the beginning of a page. Returns how far behind it a position lies.
static size_t PositionInPage(size_t position) {
    static const size_t pageSize = size_t(sysconf(_SC_PAGESIZE));
    return position % pageSize;
}

Pixels::~Pixels() {
    if (_mapped) {
        const size_t before = PositionInPage(reinterpret_cast<uintptr_t>(_data));
        munmap(reinterpret_cast<char*>(_data) - before, before + _count * sizeof(Color32));
    } else {
        std::free(_data);
    }
}

Pixels Pixels::Map(int file, size_t offset, size_t count) {
    const size_t before = PositionInPage(offset);
    void* start = mmap(nullptr, before + count * sizeof(Color32), PROT_READ | PROT_WRITE, MAP_PRIVATE, file,
        off_t(offset - before));
    if (start == MAP_FAILED) throw IoError("A picture's file can't be mapped");
    Pixels pixels;
    pixels._data = reinterpret_cast<Color32*>(static_cast<char*>(start) + before);
    pixels._count = count;
    pixels._mapped = true;
    return pixels;
}

}
