// Lets pointers hit a node that has no Graphic, such as a tile or a square of the board.
#pragma once
#include "engine/camera.h"

namespace Engine {

class HitBox : public Component {
public:
    Property<Vec2> center{this};  // in the node's coordinates
    Property<Vec2> size{this};    // 0: the node's rectangle counts instead

    // The boxes under a point of the screen that the camera sees, the nearest first. What lies in front of
    // them doesn't matter.
    struct RayHit {
        HitBox* box;
        Vec3 point;  // in the world
        float distance;
    };
    static std::vector<RayHit> HitsAt(Vec2 screen, const Camera& camera);

    static void Describe(PartFields& f);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDraw(Painter& painter) override;

private:
    bool Contains(Vec2 local) const;
};

}
