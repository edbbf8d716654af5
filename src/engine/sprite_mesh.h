// Adds the triangles that show a sprite in a rectangle to a mesh.
#pragma once
#include "engine/sprite.h"
#include "engine/vertex_buffer.h"

namespace Engine::SpriteMesh {

// Stretches the whole sprite.
void AddSimple(VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color);
// Stretches what lies between the corners of the border. The corners keep their size, which is the border's
// pixels divided by `pixelsPerUnit`.
void AddSliced(VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color, float pixelsPerUnit,
    bool drawsCenter = true);
// Repeats the sprite in its own size. If that would take very many tiles, stretches it instead.
void AddTiled(VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color, float pixelsPerUnit);

}
