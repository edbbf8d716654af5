// How a sprite covers a rectangle.
#pragma once
#include "engine/sprite.h"
#include "engine/vertex_buffer.h"

namespace Engine::SpriteMesh {

void Simple(VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color);
// Corners keep their size (the border's pixels over `pixelsPerUnit`), sides stretch along, the middle both ways.
void Sliced(VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color, float pixelsPerUnit,
    bool center = true);
void Tiled(VertexBuffer& mesh, const Sprite& sprite, const Rect& area, Color32 color, float pixelsPerUnit);

}
