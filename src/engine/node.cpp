/*
 * Builds and rearranges the tree of nodes. A parent owns its children through unique_ptr, and the
 * scene hands over or takes in roots, so a move detaches the owning pointer in one place and
 * inserts it in another. Insert then passes the scene down, marks the place as moved and updates
 * the activity, and so leads to the hooks of components. Changes that concern a layout are passed
 * on to Layout or to the parent's components.
 */
#include "engine/node.h"

#include "engine/app.h"
#include "engine/layout.h"
#include "engine/scene.h"

namespace Engine {

Node::Node(Text name, bool rect) : name(std::move(name)) {
    if (rect) {
        _place = std::make_unique<RectTransform>(*this);
    } else {
        _place = std::make_unique<Transform>(*this);
    }
}

Node::~Node() = default;

Node& Node::New(Text name, Node* parent, bool rect) {
    if (!parent) return New(std::move(name), Scene::Active(), rect);
    auto made = std::unique_ptr<Node>(new Node(std::move(name), rect));
    // Stays valid when the pointer is moved, as only the ownership changes and not the node's
    // address.
    Node& node = *made;
    // Set before Insert, which may already run hooks.
    node.layer = parent->layer;
    parent->Insert(std::move(made), -1);
    return node;
}

Node& Node::New(Text name, Scene& scene, bool rect) {
    auto made = std::unique_ptr<Node>(new Node(std::move(name), rect));
    Node& node = *made;
    scene.AddRoot(std::move(made));
    return node;
}

// ---- Tree ----

std::vector<Node*> Node::Children() const {
    std::vector<Node*> children;
    for (auto& child : _children) children.push_back(child.get());
    return children;
}

Node* Node::Find(std::string_view path) const {
    auto name = path.substr(0, path.find('/'));
    for (auto& child : _children) {
        if (child->name != name) continue;
        if (name.size() == path.size()) return child.get();
        // Siblings may share a name. If the rest of "Row/Text" isn't below the first "Row", the
        // search goes on with the next one.
        if (Node* found = child->Find(path.substr(name.size() + 1))) return found;
    }
    return nullptr;
}

Node* Node::FindDeep(std::string_view name) const {
    for (auto& child : _children) {
        if (child->name == name) return child.get();
        // Depth first: a match deep below an early child wins over a later direct child.
        if (Node* found = child->FindDeep(name)) return found;
    }
    return nullptr;
}

std::string Node::Path() const {
    return _parent ? _parent->Path() + "/" + name.Str() : name.Str();
}

bool Node::IsBelow(const Node& other) const {
    // Starts with the node itself, so a node counts as being below itself. SetParent needs this to
    // refuse a node as its own parent.
    for (const Node* node = this; node; node = node->_parent) {
        if (node == &other) return true;
    }
    return false;
}

void Node::Walk(const std::function<bool(Node&)>& visit) const {
    // A visitor that returns false skips the nodes below this one, but not its siblings.
    if (!visit(const_cast<Node&>(*this))) return;
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->Walk(visit);
}

int Node::SiblingIndex() const {
    // A node without a parent must be in a scene here.
    auto& siblings = _parent ? _parent->_children : scene->_roots;
    return int(std::ranges::find(siblings, this, [](auto& s) { return s.get(); }) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
    auto& siblings = _parent ? _parent->_children : scene->_roots;
    const int from = SiblingIndex();
    const int to = std::clamp(index, 0, int(siblings.size()) - 1);
    if (from == to) return;
    const auto self = siblings.begin() + from, place = siblings.begin() + to;
    if (from < to) {
        // Moving A from 0 to 2 in A B C D gives B C A D. The nodes between shift by one and keep
        // their order.
        std::rotate(self, self + 1, place + 1);
    } else {
        std::rotate(place, self, self + 1);
    }
    if (_parent) _parent->NotifyChildrenChanged();
    App::RequestRedraw();
}

void Node::Insert(std::unique_ptr<Node> child, int index) {
    Node& node = *child;
    node._parent = this;
    // A negative index appends, and so does one beyond the end.
    auto place = index < 0 ? _children.end() : _children.begin() + std::min<size_t>(index, _children.size());
    _children.insert(place, std::move(child));
    node.UpdateAfterMove(scene);
    NotifyChildrenChanged();
}

void Node::UpdateAfterMove(Scene* to) {
    // The order matters: UpdateActive comes last, so hooks that it calls find the new scene and an
    // updated rectangle.
    SetScene(to);
    _place->MarkMoved();
    if (auto* rect = Rect()) rect->UpdateRect();
    UpdateActive();
}

std::unique_ptr<Node> Node::DetachChild(Node& child) {
    // Searches from the end, because long lists are cleared from there.
    auto found =
        std::find_if(_children.rbegin(), _children.rend(), [&](auto& c) { return c.get() == &child; });
    auto taken = std::move(*found);
    // A reverse iterator's base lies one element behind the one it refers to, hence the step back.
    _children.erase(std::prev(found.base()));
    taken->_parent = nullptr;
    NotifyChildrenChanged();
    return taken;
}

void Node::SetScene(Scene* to) {
    // Ends the descent, too, so a subtree must share one scene with its topmost node.
    if (scene == to) return;
    scene = to;
    for (auto& child : _children) child->SetScene(to);
}

void Node::SetParent(Node* parent, bool keepWorld) {
    if (parent == _parent) return;
    if (parent && parent->IsBelow(*this)) {
        throw InvalidArgument(Concat("Node ", Path(), " can't be put below itself"));
    }
    // Read before detaching, because world values depend on the parent that is about to change.
    const Vec3 position = _place->WorldPosition();
    const Vec3 rotation = _place->WorldRotation();
    const Vec3 scale = _place->World().Scale();
    Scene* home = scene ? scene : &Scene::Active();
    auto self = _parent ? _parent->DetachChild(*this) : scene->DetachRoot(*this);
    if (parent) {
        parent->Insert(std::move(self), -1);
    } else {
        home->AddRoot(std::move(self));
    }
    if (!keepWorld) return;
    Vec3 outer = parent ? parent->Place().World().Scale() : Vec3(1, 1, 1);
    // An outer scale of 0 can't be divided out, so the world scale is then taken as it is.
    // Otherwise a world scale of 2 below an outer 4 becomes 0.5.
    auto quotient = [](float a, float b) { return b == 0 ? a : a / b; };
    _place->scale = Vec3(quotient(scale.x, outer.x), quotient(scale.y, outer.y), quotient(scale.z, outer.z));
    _place->SetWorldRotation(rotation);
    _place->SetWorldPosition(position);
}

void Node::SetActive(bool active) {
    const bool wasActive = std::exchange(_activeSelf, active);
    if (wasActive == active) return;
    UpdateActive();
    // Groups leave out inactive children, so the parent has to arrange the others anew.
    if (_parent && _parent->ArrangesChildren()) Layout::MarkChanged(*_parent);
}

void Node::ChangeArrangerCount(int change) {
    Layout::MarkChanged(*this);
    _arrangerCount += change;
    Layout::MarkChanged(*this);
}

void Node::SurviveSceneChanges() {
    if (_parent) throw InvalidOperation("Only a root survives scene changes: " + Path());
    // Does nothing for a root that is already in the lasting scene.
    if (scene != &Scene::Lasting()) Scene::Lasting().AddRoot(scene->DetachRoot(*this));
}

}
