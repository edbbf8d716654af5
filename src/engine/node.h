// A screen is a tree of nodes. Components decide what a node shows and does.
#pragma once
#include "engine/component.h"

namespace Engine {

class Scene;

class Node final : public Tracked {
public:
    // Makes a node in a parent, or as a root of the active scene. If `rect`, it has a RectTransform.
    static Node& New(Text name, Node* parent = nullptr, bool rect = true);
    static Node& New(Text name, Scene& scene, bool rect = true);
    Node(const Node&) = delete;
    ~Node();

    Text name;
    Text tag;
    int layer = 0;  // decides which cameras see it
    Scene* scene = nullptr;

    Transform& Place() { return *_place; }
    RectTransform* Rect() { return _place->AsRect(); }

    // ---- Tree ----
    Node* Parent() const { return _parent; }
    size_t ChildCount() const { return _children.size(); }
    Node& Child(size_t i) const { return *_children.at(i); }
    std::vector<Node*> Children() const;  // a copy: the tree may change while it is walked
    Node* Find(std::string_view path) const;  // below this node, by a path such as "Header/Title"; or null
    Node* FindDeep(std::string_view name) const;  // anywhere below this node; or null
    std::string Path() const;
    // Moves the node to another parent, or makes it a root of its scene. If keepWorld, it stays in its
    // place in the world.
    void SetParent(Node* parent, bool keepWorld = true);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // siblings are drawn in this order; a large index means the last place
    bool IsBelow(const Node& other) const;  // also true for the node itself

    // ---- Life ----
    bool ActiveSelf() const { return _activeSelf; }
    bool ActiveInHierarchy() const { return _isActive; }
    void SetActive(bool active);
    void Destroy();  // destroys the node and all below, at the end of the frame
    void DestroyNow();
    bool IsDestroying() const { return _isDestroying; }
    void SurviveSceneChanges();  // moves a root to the scene that is never unloaded

    // ---- Components, in the order in which they were added ----
    template <class T>
    T& Add() {
        auto made = std::make_unique<T>();
        T& component = *made;
        AddComponent(std::move(made), TicksOf<T>());
        return component;
    }
    template <class T>
    T* Get() const {
        for (auto& component : _components) {
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    std::vector<T*> GetAll() const {
        std::vector<T*> all;
        for (auto& component : _components) {
            if (auto* found = dynamic_cast<T*>(component.get())) all.push_back(found);
        }
        return all;
    }
    template <class T>
    T* GetInParents() const {  // begins with this node
        for (const Node* node = this; node; node = node->_parent) {
            if (T* found = node->Get<T>()) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetInChildren(bool inactiveToo = false) const {  // begins with this node, depth first
        std::vector<T*> all;
        Walk([&](Node& node) {
            if (!inactiveToo && !node._isActive) return false;
            for (T* found : node.GetAll<T>()) all.push_back(found);
            return true;
        });
        return all;
    }
    template <class T>
    T* GetFirstInChildren(bool inactiveToo = false) const {
        auto all = GetInChildren<T>(inactiveToo);
        return all.empty() ? nullptr : all.front();
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    // Layout components call this with 1 when they are enabled and with −1 when they are disabled. As long
    // as one is enabled, the node is arranged again after changes of its children.
    void ChangeArrangerCount(int change);
    bool ArrangesChildren() const { return _arrangerCount > 0; }

    // Calls `visit` for this node and all below, depth first. If it returns false, what is below that node
    // is skipped.
    void Walk(const std::function<bool(Node&)>& visit) const;

    // Adds a component that was made without its C++ type. `ticks` is what TicksOf returns for that type.
    void AddComponent(std::unique_ptr<Component> component, uint8_t ticks);
    // Tells which of the hooks OnTick and OnLateTick the class overrides: a sum of Component::TickHook and
    // LateTickHook.
    template <class T>
    static constexpr uint8_t TicksOf() {
        const bool hasTick = Overrides<T>(
            [](auto* c) -> decltype(&std::remove_pointer_t<decltype(c)>::OnTick) { return nullptr; });
        const bool hasLateTick = Overrides<T>(
            [](auto* c) -> decltype(&std::remove_pointer_t<decltype(c)>::OnLateTick) { return nullptr; });
        return uint8_t((hasTick ? Component::TickHook : 0) + (hasLateTick ? Component::LateTickHook : 0));
    }

private:
    friend class Scene;
    friend class Lifecycle;
    friend Component;
    friend Transform;
    friend RectTransform;

    Node(Text name, bool rect);
    void UpdateActive();  // called after this node or one above was switched on or off
    void Insert(std::unique_ptr<Node> child, int index);
    std::unique_ptr<Node> DetachChild(Node& child);
    void NotifyChildrenChanged();
    void NotifyRectChanged();
    void UpdateAfterMove(Scene* to);  // called when the node has been moved to another parent
    void SetScene(Scene* to);

    // Whether T or a class between it and Component overrides a hook. Without an override, &T::OnTick has
    // the type of a member of Component. If it can't be named here, an override has made it protected.
    template <class T, class Hook>
    static constexpr bool Overrides(Hook) {
        if constexpr (std::is_invocable_v<Hook, T*>) {
            return !std::is_same_v<std::invoke_result_t<Hook, T*>, void (Component::*)()>;
        } else {
            return true;
        }
    }

    std::unique_ptr<Transform> _place;
    Node* _parent = nullptr;
    std::vector<std::unique_ptr<Node>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    int _arrangerCount = 0;
    bool _activeSelf = true;
    bool _isActive = false;
    bool _isBuilt = true;  // false while its file is being loaded, and hooks have to wait
    bool _isDestroying = false;
};

}
