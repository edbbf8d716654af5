#include "engine/image.h"
#include "engine/parts.h"
#include "engine/sprite_mesh.h"
#include "framework/binders/register.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

namespace {

// Shows a wide picture, such as a landscape, as high as its node. The middle of the picture lies in the
// middle of the node. Where the node is wider than the picture, mirrored copies continue it on both sides.
class Panorama final : public Image {
public:
    static void Describe(PartFields& f) { Image::Describe(f); }

protected:
    void BuildMesh(VertexBuffer& mesh) override {
        auto* picture = sprite->Get();
        const auto area = Rect()->LocalRect();
        const float width = picture ? picture->Size().x * area.height / picture->Size().y : 0;
        if (width < 1) return Image::BuildMesh(mesh);
        const int copiesPerSide = int(std::ceil((area.width / width - 1) / 2));
        for (int i = -copiesPerSide; i <= copiesPerSide; ++i) {
            const float left = area.Center().x + (float(i) - 0.5f) * width;
            const bool isMirrored = i % 2 != 0;
            // A negative width mirrors the picture.
            const Engine::Rect place = isMirrored ? Engine::Rect{left + width, area.y, -width, area.height}
                                                  : Engine::Rect{left, area.y, width, area.height};
            SpriteMesh::AddSimple(mesh, *picture, place, *color);
        }
    }
};

}

void RegisterPanorama() {
    REGISTER_PARTS(Panorama);
}

}
