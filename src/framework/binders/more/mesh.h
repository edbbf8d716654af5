// A flat shape in a data file:
//
//   {"$type": "Mesh", "Points": [[0, 40], [35, -20], [-35, -20]], "Triangles": [0, 1, 2]}
#pragma once
#include "engine/asset.h"
#include "engine/vertex_buffer.h"
#include "platform/foundation/api/layers.h"

namespace Engine {
class PartFields;
}

namespace Harbix {

struct Mesh final : Asset {
    std::vector<Vec2> Points;
    std::vector<int> Triangles;  // indices of Points, three for each triangle
    Color Tint;

    static void Describe(PartFields& f);
    VertexBuffer ToVertexBuffer() const;

private:
    void CheckTriangles() const;
};

}
