// The triangles of a graphic, in the coordinates of its node.
#pragma once
#include "engine/math.h"

namespace Engine {

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
    friend constexpr bool operator==(const Vec4&, const Vec4&) = default;
};

struct Vertex {
    Vec3 position;
    Color32 color;
    Vec2 uv0;  // the place in the texture, from 0 to 1; v points upwards
    Vec2 uv1;
    Vec3 normal{0, 0, -1};
    Vec4 tangent{1, 0, 0, -1};
};

class VertexBuffer {
public:
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;  // three indices each

    void Clear() {
        vertices.clear();
        triangles.clear();
    }
    size_t VertexCount() const { return vertices.size(); }
    void AddVertex(const Vertex& vertex) { vertices.push_back(vertex); }
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { triangles.insert(triangles.end(), {a, b, c}); }
    void AddQuad(const Rect& place, const Rect& uv, Color32 color);
};

}
