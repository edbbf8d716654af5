// What has to be drawn again when a picture changes. It consists of pieces that lie over one another; those that were
// there before, in the same order, need no work.
#pragma once
#include "engine/raster.h"

namespace Engine {

struct Piece {
    uint64_t mark;  // equal ones look alike
    Raster::Area area;  // nothing of it is seen outside
};

// Parts of a picture of this size that together hold every difference; none overlaps another.
std::vector<Raster::Area> Changed(
    std::span<const Piece> before, std::span<const Piece> now, int width, int height);

}
