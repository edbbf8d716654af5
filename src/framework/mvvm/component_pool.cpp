/*
 * Lends out nodes and takes them back for reuse. RentNode takes the node that has been idle
 * longest or creates one; ReturnNode hides a node and queues it, or destroys it if the pool is
 * full or the node is marked for removal.
 */
#include "framework/mvvm/component_pool.h"

namespace Harbix {

NodePool::NodePool(Node* root, Ref<Template> viewObject, int maxSize)
    : _root(root), _viewObject(std::move(viewObject)), _maxSize(size_t(maxSize)) {
    Node* liveTemplate = _viewObject ? _viewObject->LiveNode() : nullptr;
    // The template can be a live node of the screen, which isn't shown itself.
    if (liveTemplate && liveTemplate->Parent()) liveTemplate->SetActive(false);
}

Node* NodePool::CreateNode() {
    if (!_root) return nullptr;
    return _viewObject ? &_viewObject->Instantiate(_root.Get()) : &Node::New("ViewHolder", _root.Get());
}

Node* NodePool::RentNode(bool* isNew) {
    if (isNew) *isNew = false;
    while (!_idle.empty()) {
        Weak<Node> node = _idle.front();
        _idle.pop_front();
        // An idle node may have been destroyed along with its parent. Such entries are skipped
        // until a living one turns up.
        if (node && !node->IsDestroying()) return node.Get();
    }
    if (isNew) *isNew = true;
    return CreateNode();
}

void NodePool::ReturnNode(Node* node) {
    if (!node || node->IsDestroying()) return;
    // Drops the entries of nodes that are already gone.
    std::erase(PendingRemoval, nullptr);
    if (_idle.size() >= _maxSize || std::ranges::find(PendingRemoval, node) != PendingRemoval.end()) {
        return node->Destroy();
    }
    node->SetActive(false);
    _idle.push_back(node);
}

void NodePool::Clean() {
    for (auto& node : std::exchange(_idle, {})) {
        if (node) node->Destroy();
    }
}

}
