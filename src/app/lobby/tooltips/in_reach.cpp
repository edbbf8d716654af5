/*
 * Collects the rectangles of things on screen that matter to the player, in the coordinates of a
 * viewer node, and measures how much of them a given rectangle would cover. InReach and ToRead
 * both walk the scenes through ForEachOnScreen and differ in what they keep; both ask OnTopAt what
 * lies in front. Their lists can be passed to Covered, as long as its rectangle is in the same
 * coordinates.
 */
#include "app/lobby/tooltips/in_reach.h"

#include "engine/camera.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "framework/shell/api/popup.h"

namespace Lexaro {

Rect SeenFrom(Node& target, Node& viewer) {
    auto seen = [&](Vec3 world) {
        return Camera::Of(viewer).ScreenToLocal(
            Camera::Of(target).WorldToScreen(world).Flat(), viewer.Place());
    };
    // A node without a rectangle is reduced to its position, giving a rectangle of zero size.
    if (!target.Rect()) {
        const Vec2 point = seen(target.Place().WorldPosition());
        return Rect::Between(point, point);
    }
    auto corners = target.Rect()->Corners();
    return Rect::Between(seen(corners[0]), seen(corners[2]));
}

// The width and height of the area that two rectangles have in common.
static Vec2 Common(const Rect& a, const Rect& b) {
    // Clamped at 0, because two rectangles that are apart on both axes would otherwise give two
    // negative sides and a positive area.
    return {std::max(0.f, std::min(a.Max().x, b.Max().x) - std::max(a.x, b.x)),
        std::max(0.f, std::min(a.Max().y, b.Max().y) - std::max(a.y, b.y))};
}

// The topmost node that a tap on the middle of `node` would hit, apart from the viewer's own nodes.
static Node* OnTopAt(Node& node, Node& viewer) {
    const Vec2 middle =
        Camera::Of(node).WorldToScreen(node.Rect()->ToWorld(node.Rect()->LocalRect().Center())).Flat();
    for (auto& hit : EventSystem::RaycastAll(middle)) {
        if (!hit.component->node->IsBelow(viewer)) return hit.component->node;
    }
    return nullptr;
}

// The viewer needs a Rect, since its local rectangle serves as the screen. Nodes passed to `take`
// have a Rect too, which OnTopAt relies on.
static void ForEachOnScreen(Node& viewer, Callee<void(Node&, const Rect& place)> take) {
    const Rect screen = viewer.Rect()->LocalRect();
    auto visit = [&](Node& node) {
        if (!node.ActiveSelf() || &node == &viewer) return false;
        if (!node.Rect()) return true;
        const Rect place = SeenFrom(node, viewer);
        const Vec2 seen = Common(place, screen);
        // Both sides must exceed 90%: on a 400 x 800 screen, a 400 x 700 panel is still reported,
        // as 700 is less than 720.
        const bool fillsScreen = seen.x > screen.width * 0.9f && seen.y > screen.height * 0.9f;
        if (seen.x > 0 && seen.y > 0 && !fillsScreen) take(node, place);
        return true;
    };
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) root->Walk(visit);
    }
}

std::vector<Rect> InReach(Node& viewer) {
    std::vector<Rect> things;
    ForEachOnScreen(viewer, [&](Node& node, const Rect& place) {
        const Node* top = node.Get<IPointerDown>() ? OnTopAt(node, viewer) : nullptr;
        // The hit may be a child, such as the icon on a button, so it needn't be the node itself.
        if (top && top->IsBelow(node)) things.push_back(place);
    });
    return things;
}

// Most texts and cards let touches through to what lies behind them. So OnTopAt only tells here whether a
// popup covers them.
std::vector<Rect> ToRead(Node& viewer) {
    std::vector<Rect> things;
    ForEachOnScreen(viewer, [&](Node& node, const Rect& place) {
        auto* text = node.Get<Label>();
        auto* card = node.Get<Image>();
        const bool isReadable = (text && !text->text->Empty()) || (card && card->type == Image::Type::Sliced);
        auto containsPlace = [&](const Rect& other) {
            return other.Contains(place.Min()) && other.Contains(place.Max());
        };
        // A text on a card that is already listed is skipped, so Covered doesn't count its area
        // twice.
        if (!isReadable || std::ranges::any_of(things, containsPlace)) return;
        const Node* top = OnTopAt(node, viewer);
        // No hit means that nothing covers the middle.
        if (!top || top->GetInParents<Popup>() == node.GetInParents<Popup>()) things.push_back(place);
    });
    return things;
}

float Covered(const std::vector<Rect>& things, const Rect& by) {
    float area = 0;
    for (auto& thing : things) {
        const Vec2 common = Common(thing, by);
        area += common.x * common.y;
    }
    return area;
}

}
