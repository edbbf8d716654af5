/*
 * Fits the user interface to the screen and sets the painter's state while the tree is drawn.
 * FitAll runs in each frame and resizes the root canvases outside the world; a canvas below
 * another takes its camera from the outermost one. The OnDraw methods change the painter's state
 * or clip what it draws, while CanvasGroup's static methods find their answer by walking up the
 * tree instead.
 */
#include "engine/canvas.h"

#include "engine/app.h"
#include "engine/canvas_size.h"
#include "engine/graphic.h"
#include "engine/node.h"
#include "engine/painter.h"

namespace Engine {

static std::vector<Canvas*>& Canvases() {
    static auto& canvases = *new std::vector<Canvas*>;
    return canvases;
}

static Canvas* ParentCanvas(const Canvas& canvas) {
    // The search starts one node higher, or a canvas would find itself.
    Node* parent = canvas.node->Parent();
    return parent ? parent->GetInParents<Canvas>() : nullptr;
}

bool Canvas::IsRoot() const {
    return !ParentCanvas(*this);
}
Canvas& Canvas::Root() {
    Canvas* outer = ParentCanvas(*this);
    return outer ? outer->Root() : *this;
}
Camera& Canvas::DrawingCamera() const {
    if (Canvas* outer = ParentCanvas(*this)) return outer->DrawingCamera();
    if (Engine::Camera* chosen = camera->Get()) return *chosen;
    return *inWorld ? Camera::Main() : Camera::Interface();
}

float Canvas::PixelsPerUnit() const {
    auto& drawingCamera = DrawingCamera();
    return drawingCamera.PixelRect().height / 2 / drawingCamera.size * Place()->World().Scale().y;
}

Vec2 CanvasSize(Vec2 screen) {
    constexpr float veryWide = 1.7833333f;  // width divided by height
    const float aspectRatio = screen.x / screen.y;
    // 1080 × 1920 pixels give min(1.4754, 1.4769), so the canvas is 732 wide and about 1301 high.
    // 2000 × 1000 is very wide: 1000 / (732 × 2) = 0.683 pixels per unit make it 2928 × 1464.
    const float pixelsPerUnit = aspectRatio > veryWide
        ? screen.y / (Canvas::MinSize.x * aspectRatio)
        : std::min(screen.x / Canvas::MinSize.x, screen.y / Canvas::MinSize.y);
    return screen / pixelsPerUnit;
}

void Canvas::Fit() {
    if (*inWorld || !IsRoot()) return;
    auto& drawingCamera = DrawingCamera();
    Vec2 pixels = drawingCamera.PixelRect().Size();
    // A viewport or target without area would lead to a division by zero in CanvasSize.
    if (!(pixels.x > 0 && pixels.y > 0)) return;
    Vec2 size = CanvasSize(pixels);
    // The interface's camera follows the canvas, so that both count in the same units.
    if (&drawingCamera == &Camera::Interface()) drawingCamera.size = size.y / 2;
    // This is 1 for the interface's camera, whose size was just adapted. Another camera keeps its
    // size, and the canvas shrinks or grows instead: a size of 5 and a canvas height of 1300 give
    // 10 / 1300.
    const float scale = drawingCamera.size * 2 / size.y;
    Place()->scale = Vec3(scale, scale, 1);
    if (Rect()->Size() != size) Rect()->SetRootSize(size);
    Vec3 middle = drawingCamera.Place()->WorldPosition();
    Place()->SetWorldPosition({middle.x, middle.y, Place()->WorldPosition().z});
}

void Canvas::FitAll() {
    // Goes by index, because an iterator would become invalid if fitting a canvas enabled another
    // one and the list grew.
    for (size_t i = 0; i < Canvases().size(); ++i) Canvases()[i]->Fit();
}

void Canvas::OnEnabled() {
    App::CallInEachFrame(App::Point::Layout, &FitAll);
    Canvases().push_back(this);
    Fit();
}
void Canvas::OnDisabled() {
    std::erase(Canvases(), this);
}

void Canvas::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (IsActiveAndEnabled()) Fit();
}

void Canvas::OnDraw(Painter& painter) {
    // No group is open yet, so no canvas above has decided whether this camera sees the tree.
    // Canvases further below leave that decision as it is.
    const bool isOutermost = painter.state.group < 0;
    if (isOutermost) {
        painter.state.isSeen = *inWorld ? painter.camera.Sees(*node) : &DrawingCamera() == &painter.camera;
    }
    if (isOutermost || *overrideSorting) painter.OpenGroup(sortingLayer, sortingOrder, *Place());
}

// ---- Acting on everything below ----

void CanvasGroup::OnDraw(Painter& painter) {
    // Opacities multiply on the way down: 0.5 within 0.5 gives 0.25, or 0.5 if this group ignores
    // its parents.
    painter.state.tint.a = (*ignoreParentGroups ? 1 : painter.state.tint.a) * std::clamp<float>(alpha, 0, 1);
    painter.state.isTouchable = (*ignoreParentGroups || painter.state.isTouchable) && *blocksRaycasts;
}

// Whether all groups on the node and above it have the property.
static bool AllGroupsHave(Property<bool> CanvasGroup::* property, const Node& from) {
    for (const Node* node = &from; node; node = node->Parent()) {
        auto* group = node->Get<CanvasGroup>();
        if (!group || !*group->enabled) continue;
        if (!*(group->*property)) return false;
        // Tested after the group's own property, because such a group still counts itself and only
        // shuts out those above it.
        if (*group->ignoreParentGroups) return true;
    }
    return true;
}
bool CanvasGroup::IsInteractable(const Node& node) {
    return AllGroupsHave(&CanvasGroup::interactable, node);
}
bool CanvasGroup::IsTouchable(const Node& node) {
    return AllGroupsHave(&CanvasGroup::blocksRaycasts, node);
}

void RectMask::OnDraw(Painter& painter) {
    auto& rect = Rect()->LocalRect();
    const Vec2 lowerLeft = rect.Min() + Vec2{padding->left, padding->bottom};
    const Vec2 upperRight = rect.Max() - Vec2{padding->right, padding->top};
    painter.Clip(*Place(), Rect::Between(lowerLeft, upperRight));
}

void Mask::OnEnabled() {
    if (auto* graphic = node->Get<Graphic>()) graphic->_isMaskOnly = !*showMaskGraphic;
}
void Mask::OnDisabled() {
    if (auto* graphic = node->Get<Graphic>()) graphic->_isMaskOnly = false;
    _lastMask = nullptr;
}

void Mask::OnDraw(Painter& painter) {
    auto* graphic = node->Get<Graphic>();
    if (!graphic) return;
    // Set again at each draw, so that a change of showMaskGraphic, or a graphic added after
    // OnEnabled, takes effect.
    graphic->_isMaskOnly = !*showMaskGraphic;
    painter.ClipToPicture(graphic->Mesh(), *Place(), graphic->MainTexture().Get(), _lastMask);
}

}
