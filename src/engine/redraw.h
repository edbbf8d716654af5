// Finds the parts of a picture that must be drawn again. The picture consists of pieces that lie above each
// other. Pieces that were there before, in the same order, need no work.
#pragma once
#include "engine/raster.h"

namespace Engine {

struct Piece {
    uint64_t mark;      // pieces with the same mark look the same
    Raster::Area area;  // everything that can be seen of the piece lies in it
};

// Returns the parts in which two versions of a picture differ. The parts don't overlap. `width` and `height`
// are the size of the picture.
std::vector<Raster::Area> ChangedAreas(
    std::span<const Piece> before, std::span<const Piece> now, int width, int height);

}
