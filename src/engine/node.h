// A screen is a tree of nodes; what a node can do is added by components.
#pragma once
#include "engine/component.h"

namespace Engine {

class Scene;

class Node final : public Tracked {
public:
    // Made in a parent, or as a root of the active scene. `rect`: with a RectTransform.
    static Node& New(Text name, Node* parent = nullptr, bool rect = true);
    static Node& New(Text name, Scene& scene, bool rect = true);
    Node(const Node&) = delete;
    ~Node();

    Text name;
    Text tag;
    int layer = 0;  // which cameras see it
    Scene* scene = nullptr;

    Transform& Place() { return *_place; }
    RectTransform* Rect() { return _place->AsRect(); }

    // ---- Tree ----
    Node* Parent() const { return _parent; }
    size_t ChildCount() const { return _children.size(); }
    Node& Child(size_t i) const { return *_children.at(i); }
    std::vector<Node*> Children() const;  // a copy: the tree may change while it is walked
    Node* Find(std::string_view path) const;  // "Header/Title", among the children; null when missing
    Node* FindDeep(std::string_view name) const;  // anywhere below
    std::string Path() const;
    void SetParent(Node* parent, bool keepWorld = true);  // null: a root of its scene
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // the first is drawn first; beyond the end: last
    bool IsBelow(const Node& other) const;

    // ---- Life ----
    bool ActiveSelf() const { return _activeSelf; }
    bool ActiveInHierarchy() const { return _active; }
    void SetActive(bool active);
    void Destroy();     // with all below, at the end of the frame
    void DestroyNow();
    bool Destroying() const { return _destroying; }
    void SurviveSceneChanges();  // a root moves to the scene that is never unloaded

    // ---- Components, in the order in which they were added ----
    template <class T>
    T& Add() {
        auto made = std::make_unique<T>();
        T& component = *made;
        Adopt(std::move(made), TicksOf<T>());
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
    T* GetInParents() const {  // this node first
        for (const Node* node = this; node; node = node->_parent) {
            if (T* found = node->Get<T>()) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetInChildren(bool inactiveToo = false) const {  // this node first, depth first
        std::vector<T*> all;
        Walk([&](Node& node) {
            if (!inactiveToo && !node._active) return false;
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

    // Layout components on it say here that they are at work (+1, −1): then it hears of its children's changes.
    void SetArranges(int change);
    bool Arranges() const { return _arranges > 0; }

    void Walk(const std::function<bool(Node&)>& visit) const;  // depth first; false skips what is below

    // Adds a component that a table of types made; `ticks` as TicksOf says.
    void Adopt(std::unique_ptr<Component> component, uint8_t ticks);
    template <class T>
    static constexpr uint8_t TicksOf() {
        return Overrides<T>([](auto* c) -> decltype(&std::remove_pointer_t<decltype(c)>::OnTick) {
            return nullptr;
        }) | Overrides<T>([](auto* c) -> decltype(&std::remove_pointer_t<decltype(c)>::OnLateTick) {
            return nullptr;
        }) << 1;
    }

private:
    friend class Scene;
    friend class Lifecycle;
    friend Component;
    friend Transform;
    friend RectTransform;

    Node(Text name, bool rect);
    void ActiveChanged();  // after a change of its own or its parents' switch
    void Insert(std::unique_ptr<Node> child, int index);
    std::unique_ptr<Node> Take(Node& child);
    void ChildrenChanged();
    void RectChanged();
    void Settle(Scene* to);  // after it got another parent
    void SetScene(Scene* to);

    // A hook that the class (or one between it and Component) overrides has another type than Component's own; one that
    // can't be named from here is overridden and protected.
    template <class T, class Hook>
    static constexpr uint8_t Overrides(Hook) {
        if constexpr (std::is_invocable_v<Hook, T*>) {
            return !std::is_same_v<std::invoke_result_t<Hook, T*>, void (Component::*)()>;
        } else {
            return 1;
        }
    }

    std::unique_ptr<Transform> _place;
    Node* _parent = nullptr;
    std::vector<std::unique_ptr<Node>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    int _arranges = 0;
    bool _activeSelf = true;
    bool _active = false;
    bool _built = true;  // false while a file is being loaded: hooks wait
    bool _destroying = false;
};

}
