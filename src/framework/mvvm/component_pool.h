// Pools of views that can be used again. Idle views are inactive children of the root. The caller of Rent
// must activate, place and bind the view.
#pragma once
#include "engine/template.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class NodePool {
public:
    int Id = 0;  // chosen by the pool's owner; lists use their template's viewOption

    // Nodes that are destroyed when they are returned to a pool.
    static inline std::vector<Weak<Node>> PendingRemoval;

    int Count() const { return int(_idle.size()); }
    void Clean();  // destroys the idle nodes

protected:
    NodePool(Node* root, Ref<Template> viewObject, int maxSize);
    Node* RentNode(bool* isNew);
    Node* CreateNode();  // null if the root has been destroyed
    void ReturnNode(Node* node);

private:
    Weak<Node> _root;
    Ref<Template> _viewObject;
    size_t _maxSize;
    std::deque<Weak<Node>> _idle;
};

template <class T>
class ComponentPool : public NodePool {
public:
    ComponentPool(Node* root, Ref<Template> viewObject, int maxSize)
        : NodePool(root, std::move(viewObject), maxSize) {}
    // Without a template: new nodes have only a T.
    ComponentPool(Node* root, int maxSize) : NodePool(root, nullptr, maxSize) {}

    T* Rent(bool* isNew = nullptr) {
        return ComponentOf(RentNode(isNew));
    }  // null if the root has been destroyed
    void Return(T* view) { ReturnNode(view ? view->node : nullptr); }
    void Create() { Return(ComponentOf(CreateNode())); }  // creates an idle view in advance

private:
    static T* ComponentOf(Node* node) {
        if constexpr (std::is_abstract_v<T>) {
            return node ? node->Get<T>() : nullptr;
        } else {
            return node ? &node->GetOrAdd<T>() : nullptr;
        }
    }
};

}
