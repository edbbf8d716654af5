// Draws a group of squares as one shape, such as played words or the outline of a move. Each square draws its
// own piece, which depends on its neighbours in the group.
#pragma once
#include "engine/image.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class BoardSquares;

// The piece that a square draws. It depends on how the group goes on at each of the square's corners. There
// are 47 different pieces.
struct StampCalculateData {
    enum class Corner : uint8_t {
        Outer,  // the group doesn't go on here
        Row,  // it goes on to the side
        Column,  // it goes on up or down
        Inner,  // it goes on both ways, but not to the square between them
        Filled,  // it goes on both ways, and to the square between them
    };
    std::array<Corner, 4> Corners{};  // top left, top right, bottom left, bottom right

    static StampCalculateData Calculate(int index, std::span<const int> group, const BoardSquares& squares);
    friend bool operator==(const StampCalculateData&, const StampCalculateData&) = default;
};

// Cuts the piece out of a sprite of 340 × 200 units. The sprite shows a block of 2 × 2 squares on the left,
// and a hole where four squares meet, around the point (280, 100).
class StampImage final : public Image {
public:
    Property<StampCalculateData> shape{this};

protected:
    void BuildMesh(VertexBuffer& mesh) override;
};

}
