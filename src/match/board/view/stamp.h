// Groups of squares drawn as one shape: played words, the outline around a move. Each square draws its own piece, which
// follows from its neighbours in the group.
#pragma once
#include "engine/image.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class BoardSquares;

// One of 47 pieces, told by how it goes on at each of its corners.
struct StampCalculateData {
    enum class Corner : uint8_t {
        Outer,  // neither to the side nor up or down
        Row,  // to the side
        Column,  // up or down
        Inner,  // both ways, around a square that is not of the group
        Filled,
    };
    std::array<Corner, 4> Corners{};  // top left, top right, bottom left, bottom right

    static StampCalculateData Calculate(
        int index, std::span<const int> validTiles, const BoardSquares& squares);
    friend bool operator==(const StampCalculateData&, const StampCalculateData&) = default;
};

// Cuts its piece from a sprite of 340 × 200 units: to the left a block of 2 × 2 squares, and about the point 280, 100 a
// hole where four squares meet.
class StampImage final : public Image {
public:
    Property<StampCalculateData> shape{this};

protected:
    void BuildMesh(VertexBuffer& mesh) override;
};

}
