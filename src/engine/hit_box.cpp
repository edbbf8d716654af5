/*
 * Makes nodes touchable in two ways that share one test of whether a box contains a point. While
 * the painter is picking, a box offers itself as a hit. HitsAt instead searches a common list,
 * which holds the boxes between OnEnabled and OnDisabled.
 */
#include "engine/hit_box.h"

#include "engine/painter.h"
#include "engine/parts.h"

namespace Engine {

static std::vector<HitBox*>& Boxes() {
    // Never destroyed, so boxes that are disabled while the program ends can still remove
    // themselves.
    static auto& boxes = *new std::vector<HitBox*>;
    return boxes;
}

void HitBox::OnEnabled() {
    Boxes().push_back(this);
}
void HitBox::OnDisabled() {
    std::erase(Boxes(), this);
}

bool HitBox::Contains(Vec2 local) const {
    auto* rect = node->Rect();
    if (size == Vec2() && rect) return rect->LocalRect().Contains(local);
    // A center of 1 and a size of 2 reach from 0 to 2.
    Vec2 min = *center - *size / 2;
    return Engine::Rect{min.x, min.y, size->x, size->y}.Contains(local);
}

void HitBox::OnDraw(Painter& painter) {
    if (painter.IsPicking() && Contains(painter.camera.ScreenToLocal(painter.TouchedPoint(), *Place()))) {
        painter.OfferHit(*this, *Place());
    }
}

std::vector<HitBox::RayHit> HitBox::HitsAt(Vec2 screen, const Camera& camera) {
    std::vector<RayHit> hits;
    float eye = camera.Place()->WorldPosition().z;
    for (auto* box : Boxes()) {
        if (!camera.Sees(*box->node)) continue;
        Vec2 local = camera.ScreenToLocal(screen, *box->Place());
        if (!box->Contains(local)) continue;
        Vec3 point = box->Place()->ToWorld(local);
        // Only depth along z counts as distance. Boxes at equal depth stay in the order in which
        // they were enabled, because the sort is stable.
        hits.push_back({box, point, std::abs(point.z - eye)});
    }
    std::ranges::stable_sort(hits, {}, &RayHit::distance);
    return hits;
}

void HitBox::Describe(PartFields& f) {
    PART_FIELDS(f, HitBox, center, size);
}

}
