#include "engine/image.h"
#include "engine/parts.h"
#include "engine/sprite_mesh.h"
#include "framework/binders/register.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

namespace {

// A landscape: as high as its node, which shows the middle of it. Where the node is wider, it goes on to both sides, mirrored
// again and again.
class Panorama final : public Image {
public:
    static void Describe(PartFields& f) { Image::Describe(f); }

protected:
    void BuildMesh(VertexBuffer& mesh) override {
        auto* picture = sprite->Get();
        const auto area = Rect()->LocalRect();
        const float width = picture ? picture->Size().x * area.height / picture->Size().y : 0;
        if (width < 1) return Image::BuildMesh(mesh);
        const int beside = int(std::ceil((area.width / width - 1) / 2));
        for (int i = -beside; i <= beside; ++i) {
            const float left = area.Center().x + (float(i) - 0.5f) * width;
            const bool isMirrored = i % 2 != 0;
            SpriteMesh::Simple(mesh, *picture,
                {isMirrored ? left + width : left, area.y, isMirrored ? -width : width, area.height}, *color);
        }
    }
};

}

void RegisterPanorama() {
    REGISTER_PARTS(Panorama);
}

}
