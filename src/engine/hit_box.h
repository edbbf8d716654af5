// Lets pointers and rays meet a node that draws no interface graphic: a tile on the board, a square.
#pragma once
#include "engine/camera.h"

namespace Engine {

class HitBox : public Component {
public:
    Property<Vec2> center{this};  // in the node's coordinates
    Property<Vec2> size{this};    // 0: the node's rectangle

    // What the camera sees under a point of the screen, the nearest first, also where other things lie above it.
    struct RayHit {
        HitBox* box;
        Vec3 point;  // in the world
        float distance;
    };
    static std::vector<RayHit> Under(Vec2 screen, const Camera& camera);

    static void Describe(PartFields& f);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDraw(Painter& painter) override;

private:
    bool Contains(Vec2 local) const;
};

}
