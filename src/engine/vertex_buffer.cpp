/*
 * Appends a rectangle to the buffer as four vertices, going around from its lowest x and y, and
 * two triangles that share a diagonal.
 */
#include "engine/vertex_buffer.h"

namespace Engine {

void VertexBuffer::AddQuad(const Rect& place, const Rect& uv, Color32 color) {
    auto first = uint32_t(vertices.size());
    Vec2 min = place.Min();
    Vec2 max = place.Max();
    Vec2 from = uv.Min();
    Vec2 to = uv.Max();
    vertices.push_back({.position = min, .color = color, .uv0 = from, .uv1 = {0, 0}});
    vertices.push_back({.position = {min.x, max.y}, .color = color, .uv0 = {from.x, to.y}, .uv1 = {0, 1}});
    vertices.push_back({.position = max, .color = color, .uv0 = to, .uv1 = {1, 1}});
    vertices.push_back({.position = {max.x, min.y}, .color = color, .uv0 = {to.x, from.y}, .uv1 = {1, 0}});
    // Indices count from the vertices already there: after four others, these are 4, 5, 6 and 6,
    // 7, 4.
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

}
