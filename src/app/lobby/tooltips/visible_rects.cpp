/*
 * Walks the nodes of all scenes and collects the rectangles, in the viewer's coordinates, of those
 * that can be pressed or read. ForEachOnScreen does the walk and drops what is outside the screen
 * or nearly fills it. PressableRects and ReadableRects then choose among the rest, with a raycast
 * at the middle of a node to find out what covers it. CoveredArea adds up how much of such
 * rectangles another one would hide.
 */
#include "app/lobby/tooltips/visible_rects.h"

#include "engine/camera.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "framework/shell/api/popup.h"

namespace Lexaro {

Rect RectSeenFrom(Node& target, Node& viewer) {
    auto toViewer = [&](Vec3 world) {
        return Camera::Of(viewer).ScreenToLocal(
            Camera::Of(target).WorldToScreen(world).Flat(), viewer.Place());
    };
    // A target without a rectangle gives one of zero size at its position.
    if (!target.Rect()) {
        const Vec2 point = toViewer(target.Place().WorldPosition());
        return Rect::Between(point, point);
    }
    auto corners = target.Rect()->Corners();
    return Rect::Between(toViewer(corners[0]), toViewer(corners[2]));
}

// The width and height of the area that two rectangles have in common.
static Vec2 OverlapSize(const Rect& a, const Rect& b) {
    // A gap gives a negative difference, which becomes 0. For x from 0 to 10 and from 15 to 20,
    // the width is max(0, 10 - 15) = 0. Otherwise two negative sides would multiply to a positive
    // area in CoveredArea.
    return {std::max(0.f, std::min(a.Max().x, b.Max().x) - std::max(a.x, b.x)),
        std::max(0.f, std::min(a.Max().y, b.Max().y) - std::max(a.y, b.y))};
}

// The topmost node that a tap on the middle of `node` would hit, apart from the viewer's own nodes.
static Node* TopmostNodeAt(Node& node, Node& viewer) {
    const Vec2 middle =
        Camera::Of(node).WorldToScreen(node.Rect()->ToWorld(node.Rect()->LocalRect().Center())).Flat();
    for (auto& hit : EventSystem::RaycastAll(middle)) {
        if (!hit.component->node->IsBelow(viewer)) return hit.component->node;
    }
    return nullptr;
}

static void ForEachOnScreen(Node& viewer, Callee<void(Node&, const Rect& place)> callback) {
    const Rect screen = viewer.Rect()->LocalRect();
    auto visit = [&](Node& node) {
        // False refuses a node together with what is below it. Nodes that are merely without a
        // rectangle or off the screen return true, because their children may still count.
        if (!node.ActiveSelf() || &node == &viewer) return false;
        if (!node.Rect()) return true;
        const Rect place = RectSeenFrom(node, viewer);
        const Vec2 visibleSize = OverlapSize(place, screen);
        // On a screen of 1000 by 500, more than 900 by 450 must be visible. Both sides have to
        // pass, so a bar across the full width is still reported.
        const bool fillsScreen = visibleSize.x > screen.width * 0.9f && visibleSize.y > screen.height * 0.9f;
        if (visibleSize.x > 0 && visibleSize.y > 0 && !fillsScreen) callback(node, place);
        return true;
    };
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) root->Walk(visit);
    }
}

std::vector<Rect> PressableRects(Node& viewer) {
    std::vector<Rect> rects;
    ForEachOnScreen(viewer, [&](Node& node, const Rect& place) {
        // A hit outside this node means that something covers its middle. No hit at all drops the
        // node, too.
        const Node* top = node.Get<IPointerDown>() ? TopmostNodeAt(node, viewer) : nullptr;
        if (top && top->IsBelow(node)) rects.push_back(place);
    });
    return rects;
}

// Most texts and cards let touches through to what lies behind them. So TopmostNodeAt only tells here
// whether a popup covers them.
std::vector<Rect> ReadableRects(Node& viewer) {
    std::vector<Rect> rects;
    ForEachOnScreen(viewer, [&](Node& node, const Rect& place) {
        auto* text = node.Get<Label>();
        auto* card = node.Get<Image>();
        const bool isReadable = (text && !text->text->Empty()) || (card && card->type == Image::Type::Sliced);
        auto containsPlace = [&](const Rect& other) {
            return other.Contains(place.Min()) && other.Contains(place.Max());
        };
        // A text inside a card that was already found adds nothing, so CoveredArea doesn't count
        // that place twice. This looks only at earlier finds: a card that comes after its text is
        // added beside it.
        if (!isReadable || std::ranges::any_of(rects, containsPlace)) return;
        const Node* top = TopmostNodeAt(node, viewer);
        if (!top || top->GetInParents<Popup>() == node.GetInParents<Popup>()) rects.push_back(place);
    });
    return rects;
}

float CoveredArea(const std::vector<Rect>& rects, const Rect& cover) {
    float area = 0;
    for (auto& rect : rects) {
        const Vec2 overlap = OverlapSize(rect, cover);
        area += overlap.x * overlap.y;
    }
    return area;
}

}
