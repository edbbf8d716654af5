/*
 * Finds the objects that tutorial steps name, and fades, places and draws what the steps show.
 * Hydrate opens or closes a view by the step's AnimationType; Open does the part that differs
 * between kinds of views, and OnTick then moves the opacity. Placed views keep their target from
 * Open, and FollowTarget has to be called each frame to hold them beside it. The overlay receives
 * its windows through SetWindows, and the same rectangles leave holes in its mesh and let taps
 * through in HitTest.
 */
#include "education/tutorial/step_views.h"

#include "app/lobby/tooltips/visible_rects.h"
#include "base/strings.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/layout.h"
#include "engine/scene.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/popup.h"
#include "platform/foundation/log.h"

namespace Lexaro {

// ---- Objects of other screens ----

static Node* SearchPathsOfChildren(std::span<const Text> path, Node& parent) {
    // If several children share a name, each is tried until the rest of the path fits. The nodes
    // found here needn't be active.
    if (path.empty()) return &parent;
    for (Node* child : parent.Children()) {
        if (child->name != path[0]) continue;
        if (Node* found = SearchPathsOfChildren(path.subspan(1), *child)) return found;
    }
    return nullptr;
}

// For "Shop|List|Item", Shop may be at any depth but must be active, while List and Item must be
// direct children, one below the other. If one Shop lacks them, the search goes on to the next.
// Returns null for an empty path or if nothing fits.
Node* SearchPaths(const Text& lookUpObject) {
    if (lookUpObject.Empty()) return nullptr;
    const auto path = Split(lookUpObject, "|");
    Node* found = nullptr;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([&](Node& node) {
                if (!found && node.ActiveInHierarchy() && node.name == path[0]) {
                    found = SearchPathsOfChildren(std::span(path).subspan(1), node);
                }
                // Below an inactive node nothing is active in the hierarchy, so nothing there
                // could match.
                return !found && node.ActiveInHierarchy();
            });
        }
    }
    return found;
}

static Node* FindLookupObjectOrWarn(const FtueScriptStep& step) {
    Node* found = SearchPaths(step.LookupObject);
    if (!found) {
        Log::Warn(Concat("Unable to find object for ", EnumName(step.StepType), " Step"),
            {{"lookup_object", step.LookupObject}});
    }
    return found;
}

void DrawOverTutorial(Node& node, int order) {
    auto& tutorial = *Main::Instance()->ftueCanvas->Get<Canvas>();
    auto& canvas = node.GetOrAdd<Canvas>();
    canvas.overrideSorting = true;
    // Uses the layer and order of the tutorial's canvas: if its order is 100, an `order` of 0
    // gives 101, just above it.
    canvas.sortingLayer = *tutorial.sortingLayer;
    canvas.sortingOrder = *tutorial.sortingOrder + 1 + order;
}

// The caller has to keep the returned connection for as long as the node should stand out, because
// its end restores the node. A canvas or group that was added here stays on the node.
Connection LiftOverTutorial(Node& node, int order, bool allowInteraction) {
    auto& canvas = node.GetOrAdd<Canvas>();
    auto& group = node.GetOrAdd<CanvasGroup>();
    // The old values are captured before DrawOverTutorial changes them. Inside the function,
    // `order` is the canvas's former order and not the parameter. The node may be gone by then,
    // hence the weak references.
    Connection restore([canvas = Weak(&canvas), group = Weak(&group),
                           overrodeSorting = *canvas.overrideSorting, layer = *canvas.sortingLayer,
                           order = *canvas.sortingOrder, blockedRaycasts = *group.blocksRaycasts] {
        if (canvas) {
            canvas->overrideSorting = overrodeSorting;
            canvas->sortingLayer = layer;
            canvas->sortingOrder = order;
        }
        if (group) group->blocksRaycasts = blockedRaycasts;
    });
    DrawOverTutorial(node, order);
    // Taps then pass through the lifted node to what lies beneath it.
    if (!allowInteraction) group.blocksRaycasts = false;
    return restore;
}

// ---- Fading in and out ----

void FtueTemplateVM::OnCreated() {
    // A view starts out invisible and lets taps through until a step opens it.
    auto& group = node->GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    group.blocksRaycasts = false;
}

void FtueTemplateVM::Hydrate(const FtueScriptStep& step) {
    if (step.AnimationType == FtueAnimType::OUTRO) Close();
    if (step.AnimationType == FtueAnimType::INTRO) {
        // If there is nothing to show, a view left open by an earlier step closes, too, instead of
        // staying with old content.
        if (!Open(step)) return Close();
        if (step.OverrideSorting) DrawOverTutorial(*node, step.SortingOrder);
        _state.Set(State::OPEN);
        node->Get<CanvasGroup>()->blocksRaycasts = true;
    }
    // The clip plays with any AnimationType, but not after a failed Open, which has returned
    // above.
    if (step.Clip) node->GetOrAdd<ClipPlayer>().Play(step.Clip);
}

void FtueTemplateVM::Close() {
    // Without this check, closing a hidden view would make OnTick call OnHidden again.
    if (_state != State::OPEN) return;
    _state.Set(State::CLOSED);
    // Taps pass through from now on, although the view is still fading out.
    node->Get<CanvasGroup>()->blocksRaycasts = false;
}

void FtueTemplateVM::OnTick() {
    constexpr float fadeSeconds = 0.2f;
    const int direction = _state == State::OPEN ? 1 : -1;
    // With frames of 0.05 seconds the opacity changes by 0.25 each time, so a fade takes about
    // four frames. A view that is reopened halfway goes on from its current opacity.
    _opacity = std::clamp(_opacity + direction * Time::Delta() / fadeSeconds, 0.f, 1.f);
    node->Get<CanvasGroup>()->alpha = _opacity;
    if (_state != State::CLOSED || _opacity > 0) return;
    // Leaving CLOSED makes OnHidden run once for each completed fade. A view reopened before that
    // doesn't get the call.
    _state.Set(State::HIDDEN);
    OnHidden();
}

// ---- Places ----

bool FtuePlacedVM::Open(const FtueScriptStep& step) {
    // A step without an object is placed relative to the parent. For a named object that is
    // missing, only views that can stand alone fall back to the parent; others return false and
    // are closed by Hydrate.
    _target = step.LookupObject.Empty() ? node->Parent() : FindLookupObjectOrWarn(step);
    if (!_target && CanStandAlone()) _target = node->Parent();
    _anchor = step.Anchor;
    _offset = step.Position;
    _beside = step.Beside;
    // Forgetting the last object makes FindFreePlace search anew, because other obstacles may have
    // changed since the last step.
    _lastObject = {};
    return bool(_target);
}

// Returns the part of the target that is on the screen. If there is none, returns the whole target.
Rect FtuePlacedVM::Target() {
    // Both rectangles are in the parent's coordinates. A target from x 900 to 1100 on a screen
    // that ends at 1000 becomes 900 to 1000, so the guide points at the visible part.
    const Engine::Rect whole = RectSeenFrom(*_target, *node->Parent());
    const Engine::Rect& screen = node->Parent()->Rect()->LocalRect();
    if (!whole.Overlaps(screen)) return whole;
    return Engine::Rect::Between({std::max(whole.x, screen.x), std::max(whole.y, screen.y)},
        {std::min(whole.Max().x, screen.Max().x), std::min(whole.Max().y, screen.Max().y)});
}

static constexpr float Gap = 28;
static constexpr float GuideHeadHeight =
    108;  // the height of the guide's head, which is above the speech bubble

// Returns a place near `thing` that covers as little as possible of what the player can press or read.
Vec2 FtuePlacedVM::FindFreePlace(const Engine::Rect& thing) {
    const auto screen = node->Parent()->Rect()->LocalRect();
    // The head belongs to the space that is needed, although it isn't part of the view's own
    // rectangle.
    const Vec2 size = Rect()->Size() + Vec2{0, GuideHeadHeight};
    // The search below tries many places, so it is repeated only when the object, the screen or
    // the guide's size changes. Obstacles that move on their own don't start it again.
    const bool isSettled = std::tuple(thing, screen, size) == std::tuple(_lastObject, _lastScreen, _lastSize);
    if (isSettled) return _lastFreePlace;
    _lastObject = thing;
    _lastScreen = screen;
    _lastSize = size;
    auto obstacles = PressableRects(*node->Parent());
    std::ranges::copy(ReadableRects(*node->Parent()), std::back_inserter(obstacles));
    // The object itself is an obstacle, widened by the gap, so that the guide keeps its distance.
    obstacles.push_back({thing.x - Gap, thing.y - Gap, thing.width + 2 * Gap, thing.height + 2 * Gap});
    // The distance from the thing, plus a penalty for what the place covers.
    auto cost = [&](const Engine::Rect& place) {
        constexpr float penaltyForCoveringAll = 4000;
        const Vec2 between = place.Center() - thing.Center();
        // On an axis where the two overlap, the gap is 0.
        const Vec2 gap{std::max(0.f, std::abs(between.x) - (place.width + thing.width) / 2),
            std::max(0.f, std::abs(between.y) - (place.height + thing.height) / 2)};
        // A place 100 away whose center is 300 from the object's costs 100 + 30 = 130, while
        // covering obstacles with half its area adds 2000. Free places thus win unless they are
        // very far away.
        return gap.Length() + between.Length() * 0.1f +
            penaltyForCoveringAll * CoveredArea(obstacles, place) / (size.x * size.y);
    };
    constexpr float step = 20;
    float lowestCost = std::numeric_limits<float>::max();
    for (float x = screen.x + Gap; x + size.x + Gap <= screen.Max().x; x += step) {
        for (float y = screen.y + Gap; y + size.y <= screen.Max().y; y += step) {
            const float placeCost = cost({x, y, size.x, size.y});
            // Among equal costs the first place wins, which is the leftmost and then the lowest.
            if (placeCost < lowestCost) {
                lowestCost = placeCost;
                // The search uses the lower left corner, but callers need the center of the
                // bubble. The head is above it and so isn't included.
                _lastFreePlace = Vec2{x, y} + Rect()->Size() * 0.5f;
            }
        }
    }
    return _lastFreePlace;
}

Vec2 FtuePlacedVM::ChoosePlace() {
    const auto target = Target();
    const auto& screen = node->Parent()->Rect()->LocalRect();
    // The anchor is a fraction of the target's size: {0.5, 1} is the middle of its upper edge.
    // Views that aren't placed beside their target stop here and may lie on it.
    if (!_beside) return target.Min() + Vec2{target.width * _anchor.x, target.height * _anchor.y} + _offset;
    const auto* popup = _target->GetInParents<Popup>();
    const bool isOnCard = popup && popup->Content && !popup->Content->overrideDefaultSkeleton;
    // If the target is on a popup's card, the whole card should stay visible.
    const auto card = isOnCard ? RectSeenFrom(*popup->container->Parent(), *node->Parent()) : target;
    if (IsWide(*_display.Get())) return FindFreePlace(card);
    // Unlike std::clamp, this is defined even if `from` exceeds `to` on a small screen; `from`
    // then wins.
    auto within = [](float place, float from, float to) { return std::max(from, std::min(place, to)); };
    const Vec2 half = Rect()->Size() * 0.5f;
    const float lowest = screen.y + Gap + half.y;
    // On a screen from 0 to 1000 with a bubble 200 high, centers may range from 28 + 100 = 128 to
    // 1000 - 28 - 108 - 100 = 764.
    const float highest = screen.Max().y - Gap - GuideHeadHeight - half.y;
    const float leftmost = screen.x + Gap + half.x;
    const float rightmost = screen.Max().x - Gap - half.x;

    // Beside the card, if there is room.
    const float level = within(target.Center().y, lowest, highest);
    const float right = card.Max().x + Gap + half.x;
    const float left = card.x - Gap - half.x;
    // The right side is preferred if both sides have room.
    if (right <= rightmost) return {right, level};
    if (left >= leftmost) return {left, level};

    // Otherwise below the card, or else above or below the target.
    const float x = within(target.Center().x, leftmost, rightmost);
    const float above = target.Max().y + Gap + half.y;
    // For a target that starts at 500 and a bubble 200 high, this is 264. The head then ends at
    // 264 + 100 + 108 = 472, one gap below the target.
    const float below = target.y - Gap - GuideHeadHeight - half.y;
    if (isOnCard) {
        // Near the lower edge of the screen the guide may be pushed up over the card, which is
        // accepted as long as it stays below the target.
        const float place = std::max(lowest, card.y - Gap - GuideHeadHeight - half.y);
        if (place + half.y + GuideHeadHeight <= target.y) return {x, place};
    }
    const bool hasRoomAbove = above <= highest;
    const bool hasRoomBelow = below >= lowest;
    const bool isLow = target.Center().y < screen.Center().y;
    // The target leaves no room above or below, so the guide goes to the upper or lower edge of the screen.
    if (!hasRoomAbove && !hasRoomBelow) return {x, isLow ? highest : lowest};
    // If both sides have room, the guide goes above a target in the lower half of the screen and
    // below one in the upper half.
    const bool goesAbove = hasRoomAbove && (isLow || !hasRoomBelow);
    return {x, goesAbove ? above : below};
}

// Called in each frame. A view that is fully visible glides to its new place.
void FtuePlacedVM::FollowTarget() {
    // The target can be destroyed at any time, and the view then fades out where it is.
    if (!_target) return Close();
    const Vec2 place = ChoosePlace();
    const Vec2 current = *Rect()->anchoredPosition;
    // While it fades in, the view jumps straight to its place. Distances up to 0.5 are also taken
    // in one step, so that the glide comes to an end.
    bool glides = Opacity() == 1 && (place - current).Length() > 0.5f;
    Rect()->anchoredPosition =
        glides ? current + (place - current) * std::min(1.f, Time::Delta() * 16) : place;
}

void FtueSpeechVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _text, _fontSize, _tailPosition, _characterPosition, _characterTemplate, _showButtons);
    FtueTemplateVM::Fields(binder);
}

bool FtueSpeechVM::Open(const FtueScriptStep& step) {
    // Text and font size are set before the layout is rebuilt, because they determine its size.
    _text.Set(step.Text);
    _fontSize.Set(step.BubbleFontSize);
    _tailPosition.Set(step.BubbleTailPosition);
    _characterPosition.Set(step.FloatingCharacterPosition);
    // Without a template in the step, the character of the previous step stays.
    if (step.CharacterTemplate) _characterTemplate.Set(step.CharacterTemplate);
    _showButtons.Set(step.ShowButtons);
    Layout::Rebuild(*node);  // its place depends on its size
    return FtuePlacedVM::Open(step);
}

bool FtuePointerVM::Open(const FtueScriptStep& step) {
    using enum PointerType;
    const bool isRight = step.PointerType == TopRight || step.PointerType == BottomRight;
    const bool isBottom = step.PointerType == BottomLeft || step.PointerType == BottomRight;
    // The pointer is mirrored to fit its corner: TopLeft keeps {1, 1} and BottomRight gets {-1,
    // -1}.
    const float horizontal = isRight ? -1 : 1;
    const float vertical = isBottom ? -1 : 1;
    Rect()->scale = Vec3{horizontal, vertical, 1};
    return FtuePlacedVM::Open(step);
}

void FtueOverlayHighlightVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _shape);
    FtueTemplateVM::Fields(binder);
}

bool FtueOverlayHighlightVM::Open(const FtueScriptStep& step) {
    // This has to come first, because Target() below needs the target that it finds.
    if (!FtuePlacedVM::Open(step)) return false;
    _shape.Set(step.HighlightShape);
    Vec2 size =
        _shape == FtueHighlightShape::CIRCLE ? Vec2{step.Diameter, step.Diameter} : step.HighlightSize;
    constexpr float margin = 12;
    const Vec2 screen = node->Parent()->Rect()->Size();
    // The margin is the total for both sides: a target of 100 by 40 gets a window of 112 by 52, or
    // of 112 by 112 for a circle.
    const Vec2 around = Target().Size() + Vec2{margin, margin};
    // If the step sets no size, the window shows the target and a little around it.
    if (size == Vec2{}) size = {std::min(around.x, screen.x - margin), std::min(around.y, screen.y - margin)};
    if (_shape == FtueHighlightShape::CIRCLE) size.x = size.y = std::max(size.x, size.y);
    Rect()->SetSize(size);
    return true;
}

float FtueOverlayHighlightVM::CornerRadius() const {
    return _shape == FtueHighlightShape::CIRCLE ? Rect()->Size().x / 2 : 24;
}

bool FtueSortOrderVM::Open(const FtueScriptStep& step) {
    Node* target = step.LookupObject.Empty() ? nullptr : FindLookupObjectOrWarn(step);
    // Lifting an object twice would record its raised order as the original one.
    if (target && !_highlightedObjects.contains(target)) {
        _highlightedObjects[target] = LiftOverTutorial(*target, /*order=*/0, /*allowInteraction=*/true);
    }
    // The view opens even without an object, so a missing one is just logged.
    return true;
}

// ---- The overlay ----

void FtueOverlay::SetWindows(std::vector<Window> windows) {
    const auto before = std::exchange(_windows, std::move(windows));
    // The windows are set each frame, but the mesh is built again only if they differ.
    if (before != _windows) MarkDirty();
}

bool FtueOverlay::HitTest(Vec2 screen, const Camera& camera) const {
    Vec2 local = camera.ScreenToLocal(screen, node->Place());
    // The whole rectangle of a window lets taps through, including its rounded corners.
    return Graphic::HitTest(screen, camera) &&
        std::ranges::none_of(_windows, [&](auto& window) { return window.place.Contains(local); });
}

bool FtueAnywhere::HitTest(Vec2 screen, const Camera& camera) const {
    // Follows the overlay's decision, so taps in a window aren't caught here either. The parent
    // must have an overlay below it, active or not.
    return node->Parent()->GetFirstInChildren<FtueOverlay>(true)->HitTest(screen, camera);
}

// Divides the overlay into cells at the edges of all windows, and fills the cells that lie outside every
// window. Then triangle fans round the corners of the windows.
void FtueOverlay::BuildMesh(VertexBuffer& mesh) {
    const Color32 dark = *color;
    auto& whole = Rect()->LocalRect();
    // Sets sort the edges and drop duplicates, so windows with a common edge don't create empty
    // cells. One window inside the overlay gives 3 by 3 cells, of which 8 are filled.
    std::set<float> xs{whole.x, whole.Max().x};
    std::set<float> ys{whole.y, whole.Max().y};
    for (auto& [place, radius] : _windows) {
        xs.insert({place.x, place.Max().x});
        ys.insert({place.y, place.Max().y});
    }
    for (auto x = xs.begin(); std::next(x) != xs.end(); ++x) {
        for (auto y = ys.begin(); std::next(y) != ys.end(); ++y) {
            auto cell = Engine::Rect::Between({*x, *y}, {*std::next(x), *std::next(y)});
            // No window's edge runs through a cell, so its center speaks for all of it.
            const bool isInWindow = std::ranges::any_of(
                _windows, [&](auto& window) { return window.place.Contains(cell.Center()); });
            if (!isInWindow) mesh.AddQuad(cell, {}, dark);
        }
    }

    constexpr uint32_t segments = 8;
    for (auto& [place, radius] : _windows) {
        for (Vec2 side : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}}) {
            Vec2 corner = place.Center() + Vec2{side.x * place.width, side.y * place.height} * 0.5f;
            // The index of the corner itself, which all triangles of this fan share.
            auto first = uint32_t(mesh.VertexCount());
            auto add = [&](Vec2 at) {
                mesh.AddVertex({.position = {at.x, at.y, 0}, .color = dark, .uv0 = {}, .uv1 = {}});
            };
            add(corner);
            for (uint32_t i = 0; i <= segments; ++i) {
                float angle = std::numbers::pi_v<float> / 2 * float(i) / segments;
                // The points follow a quarter circle that touches both edges. With a radius of 24
                // they start 24 from the corner on the vertical edge, pass about {7, 7} at 45
                // degrees, and end 24 from it on the horizontal edge.
                add(corner - Vec2{side.x * (1 - std::cos(angle)), side.y * (1 - std::sin(angle))} * radius);
                // The first point has no predecessor, so 9 points give 8 triangles.
                if (i > 0) mesh.AddTriangle(first, first + i, first + i + 1);
            }
        }
    }
}

}
