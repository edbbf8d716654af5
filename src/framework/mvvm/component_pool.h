// Views that are used again instead of being made anew. Idle ones are inactive children of the root; whoever rents one
// activates, places and binds it.
#pragma once
#include "engine/template.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class NodePool {
public:
    int Id = 0;  // the owner's; lists keep their template's viewOption here

    // Nodes that no pool takes back: they are destroyed instead.
    static inline std::vector<Weak<Node>> PendingRemoval;

    int Count() const { return int(_idle.size()); }
    void Clean();  // destroys the idle ones

protected:
    NodePool(Node* root, Ref<Template> viewObject, int maxSize);
    Node* RentNode(bool* isNew);
    Node* NewNode() const;  // null when the root is gone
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
    // of new nodes with nothing but a T
    ComponentPool(Node* root, int maxSize) : NodePool(root, nullptr, maxSize) {}

    T* Rent(bool* isNew = nullptr) { return Of(RentNode(isNew)); }  // null when the root is gone
    void Return(T* view) { ReturnNode(view ? view->node : nullptr); }
    void Create() { Return(Of(NewNode())); }  // one in advance

private:
    static T* Of(Node* node) {
        if constexpr (std::is_abstract_v<T>) {
            return node ? node->Get<T>() : nullptr;
        } else {
            return node ? &node->GetOrAdd<T>() : nullptr;
        }
    }
};

}
