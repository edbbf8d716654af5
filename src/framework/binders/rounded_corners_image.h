// Pictures with rounded corners. Each corner can also be square.
#pragma once
#include "engine/image.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

template <class Picture>  // Image or RawImage
class RoundedCorners : public Picture {
public:
    Property<float> AngleSize{this, 20};  // radius
    Property<bool> topLeft{this, true}, topRight{this, true}, bottomRight{this, true}, bottomLeft{this, true};
    static void Describe(PartFields& f);

protected:
    void BuildMesh(VertexBuffer& mesh) override;
};

using RoundedCornersImage = RoundedCorners<Image>;
using RoundedCornersRawImage = RoundedCorners<RawImage>;

}
