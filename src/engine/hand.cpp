/*
 * Plays a user's input by posting pointer and key events and running frames in which the program
 * can handle them. Names are resolved to active nodes, whose middle on the screen becomes the
 * pointer's position. Tap and Drag first check that nothing covers that point. They share one
 * remembered position with Release, so a release happens where the last press or drag ended.
 */
#include "engine/hand.h"

#include "engine/app.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "engine/scene.h"

namespace Engine {

static Vec2 pointerPosition;  // on the screen

// Asks each scene's own Find first. Only if that gives no active node are the hierarchies walked
// for a path that ends with the name.
Node* Hand::TryFind(std::string_view name) {
    for (auto& scene : Scene::All()) {
        if (Node* node = scene->Find(name); node && node->ActiveInHierarchy()) return node;
    }
    // The slash makes whole names match: "Close" fits "Lobby/Close" but not "Lobby/EnClose". The
    // slash put before the node's path below lets a full path match too.
    const std::string pathEnd = Concat('/', name);
    Node* found = nullptr;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([&](Node& node) {
                // Comparing the node's own name first avoids building a path for most nodes.
                // Testing !found keeps the first match.
                const bool isWanted = !found && node.ActiveInHierarchy() &&
                    name.ends_with(node.name.View()) && ("/" + node.Path()).ends_with(pathEnd);
                if (isWanted) found = &node;
                return !found && node.ActiveInHierarchy();
            });
        }
    }
    return found;
}

Node& Hand::Find(std::string_view name) {
    if (Node* found = TryFind(name)) return *found;
    throw InvalidOperation(Concat("No active node is called ", name));
}

Vec2 Hand::Middle(Node& node) {
    Vec3 middle =
        node.Rect() ? node.Rect()->ToWorld(node.Rect()->LocalRect().Center()) : node.Place().WorldPosition();
    return Camera::Of(node).WorldToScreen(middle).Flat();
}

std::string Hand::Obstacle(std::string_view name) {
    Node* node = TryFind(name);
    if (!node) return Concat("No active node is called ", name);
    auto hits = EventSystem::RaycastAll(Middle(*node));
    if (hits.empty()) {
        return Concat("Node ", node->Path(), " can't be touched: it has nothing there that takes pointers");
    }
    Node& top = *hits[0].component->node;
    // A hit on a relative in the hierarchy is no obstacle, such as a label on the button that is
    // wanted.
    if (top.IsBelow(*node) || node->IsBelow(top)) return "";
    return Concat("Node ", node->Path(), " is covered by ", top.Path());
}

static void PostPointerEvent(Input::Event::Kind kind) {
    Input::Post({kind, Input::Mouse, pointerPosition});
}

// Puts the pointer on the node's middle.
static void MovePointerTo(std::string_view name) {
    // Throws before the position changes or an event is posted, so a failed tap leaves no trace.
    if (auto obstacle = Hand::Obstacle(name); !obstacle.empty()) throw InvalidOperation(obstacle);
    pointerPosition = Hand::Middle(Hand::Find(name));
    PostPointerEvent(Input::Event::Move);
}

static void RunFrame() {
    if (Hand::makeFrame) {
        Hand::makeFrame(Hand::FrameSeconds);
    } else {
        App::Step(Hand::FrameSeconds);
    }
}

void Hand::Tap(std::string_view node) {
    MovePointerTo(node);
    PostPointerEvent(Input::Event::Down);
    // Press and release get a frame each, so the program can react to the press before the pointer
    // goes up.
    RunFrame();
    Release();
}

bool Hand::TryTap(std::string_view node) {
    if (!Obstacle(node).empty()) return false;
    Tap(node);
    return true;
}

void Hand::HoverOver(std::string_view node) {
    // Runs no frame and doesn't check for obstacles. The remembered position stays as it was.
    Input::Post({Input::Event::Move, Input::Mouse, Middle(Find(node))});
}

void Hand::Drag(std::string_view node, Vec2 pixels, int frames, bool release) {
    MovePointerTo(node);
    PostPointerEvent(Input::Event::Down);
    RunFrame();
    for (int i = 0; i < frames; ++i) {
        // The way is split evenly: 100 pixels in 4 frames are 25 per frame. Without `release` the
        // pointer stays down until Release is called.
        pointerPosition = pointerPosition + pixels / float(frames);
        PostPointerEvent(Input::Event::Move);
        RunFrame();
    }
    if (release) Release();
}

void Hand::Release() {
    PostPointerEvent(Input::Event::Up);
    RunFrame();
}

void Hand::Type(std::string_view text) {
    Input::Post({.kind = Input::Event::Type, .pointer = 0, .keystroke = {.text = text}});
    RunFrame();
}

void Hand::Press(Key key, bool shift) {
    Input::Post({.kind = Input::Event::Type, .pointer = 0, .keystroke = {.key = key, .shift = shift}});
    RunFrame();
}

}
