/*
 * Keeps the enabled cameras in one list, picks the one in charge of a node, and converts points
 * between world, screen and viewport. The conversions rest on PixelRect, which depends on the
 * target and the viewport, so their results differ while Render swaps in its own target.
 */
#include "engine/camera.h"

#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/node.h"
#include "engine/painter.h"

namespace Engine {

static std::vector<Camera*>& Cameras() {
    // Never destroyed, so the list still exists for a camera that is disabled while the program
    // exits.
    static auto& cameras = *new std::vector<Camera*>;
    return cameras;
}
static Weak<Camera> interfaceCamera;

void Camera::OnEnabled() {
    Cameras().push_back(this);
}
void Camera::OnDisabled() {
    std::erase(Cameras(), this);
}

std::vector<Camera*> Camera::All() {
    auto cameras = Cameras();
    // Stable, so cameras of equal depth keep the order in which they were enabled.
    std::ranges::stable_sort(cameras, {}, [](Camera* c) { return *c->depth; });
    return cameras;
}

Camera& Camera::Main() {
    Camera* first = nullptr;
    for (Camera* camera : Cameras()) {
        if (interfaceCamera == camera) continue;
        if (camera->node->tag == "MainCamera") return *camera;
        if (!first) first = camera;
    }
    return first ? *first : Interface();
}

Camera& Camera::Interface() {
    if (!interfaceCamera) {
        Node& node = Node::New("InterfaceCamera", /*parent=*/nullptr, /*rect=*/false);
        node.SurviveSceneChanges();
        Camera& camera = node.Add<Camera>();
        camera.depth = 1000;
        camera.mask = 0;  // it only draws canvases
        interfaceCamera = &camera;
    }
    return *interfaceCamera;
}

Camera& Camera::Of(const Node& node) {
    // The mask can't answer for a canvas: the interface's camera has mask 0 and sees no layer.
    if (auto* canvas = node.GetInParents<Canvas>()) return canvas->DrawingCamera();
    for (Camera* camera : All()) {
        if (camera->Sees(node)) return *camera;
    }
    return Main();
}

bool Camera::Sees(const Node& node) const {
    return (*mask >> node.layer) & 1;
}

Vec2 Camera::ScreenSize() const {
    return *target ? (*target)->Size() : Screen::Size();
}

Rect Camera::PixelRect() const {
    Vec2 whole = ScreenSize();
    return Rect::Between(viewport->Min() * whole, viewport->Max() * whole);
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
    auto part = PixelRect();
    Vec3 local = Place()->ToLocal(world);
    // `size` is half the visible height, so 1300 pixels and a size of 650 give 1 pixel per unit.
    return {part.Center() + local.Flat() * (part.height / 2 / size), local.z};
}
Vec3 Camera::ScreenToWorld(Vec3 screen) const {
    auto part = PixelRect();
    return Place()->ToWorld({(screen.Flat() - part.Center()) * (size * 2 / part.height), screen.z});
}
Vec3 Camera::ViewportToWorld(Vec3 viewport) const {
    auto part = PixelRect();
    return ScreenToWorld({part.Min() + viewport.Flat() * part.Size(), viewport.z});
}

Vec2 Camera::ScreenToLocal(Vec2 screen, const Transform& place) const {
    // The ray runs along the camera's z axis. Find where it meets the plane z = 0 of `place`.
    const Vec3 from = place.ToLocal(ScreenToWorld(screen));
    const Vec3 to = place.ToLocal(ScreenToWorld({screen, 1}));
    const float along = to.z - from.z;
    // Counted in steps from `from` to `to`: z values of −10 and −9.5 give 10 / 0.5 = 20. A ray
    // parallel to the plane has no such point; then the starting point is used.
    const float distance = std::abs(along) < 1e-6f ? 0 : -from.z / along;
    return Lerp(from, to, distance).Flat();
}

Ref<Texture> Camera::Render(int width, int height) {
    auto texture = Make<Texture>(Bitmap(width, height));
    auto targetBefore = *target;
    target.SetSilently(texture);
    // Canvases take their size from the camera's target, so they are fitted to the new one before
    // drawing, and again once the old one is back.
    Canvas::FitAll();
    Bitmap picture(width, height);
    Shown nothingShown;
    Painter::Draw(std::array{this}, {0, 0, 0, 0}, picture, nothingShown);
    target.SetSilently(targetBefore);
    Canvas::FitAll();
    texture->Upload(std::move(picture));
    return texture;
}

}
