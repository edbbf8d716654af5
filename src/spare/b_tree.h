// A sorted set of keys in nodes of a fixed capacity. Nodes are split when they are full, but they aren't
// merged when keys are removed.
#pragma once
#include "base/exception.h"

namespace Lexaro {

template <class T>
class BTree {
public:
    explicit BTree(size_t size) : _size(size) {
        if (size < 2) throw Base::InvalidArgument("A node of a tree needs room for two keys");
    }

    bool TryAdd(T key) {
        if (Exists(key)) return false;
        Add(_root, std::move(key));
        if (_root.keys.size() <= _size) return true;
        Node above;
        above.children.push_back(std::move(_root));
        Split(above, 0);
        _root = std::move(above);
        return true;
    }

    bool Exists(const T& key) const { return TryGet(key); }

    // Returns the stored key that equals `key`, or null.
    const T* TryGet(const T& key) const {
        const Node* node = &_root;
        while (true) {
            const size_t at = node->GetKeyIndex(key);
            if (node->Holds(at, key)) return &node->keys[at];
            if (node->IsLeaf()) return nullptr;
            node = &node->children[at];
        }
    }

    bool TryRemove(const T& key) {
        Node* node = &_root;
        while (true) {
            const size_t at = node->GetKeyIndex(key);
            if (node->Holds(at, key)) {
                Take(*node, at);
                return true;
            }
            if (node->IsLeaf()) return false;
            node = &node->children[at];
        }
    }

private:
    struct Node {
        std::vector<T> keys;  // ascending
        std::vector<Node> children;  // one more than the keys; empty in a leaf

        bool IsLeaf() const { return children.empty(); }
        size_t GetKeyIndex(const T& key) const {
            return size_t(std::lower_bound(keys.begin(), keys.end(), key) - keys.begin());
        }
        bool Holds(size_t at, const T& key) const { return at < keys.size() && !(key < keys[at]); }
    };

    void Add(Node& node, T key) {
        const size_t at = node.GetKeyIndex(key);
        if (node.IsLeaf()) {
            node.keys.insert(node.keys.begin() + at, std::move(key));
            return;
        }
        Add(node.children[at], std::move(key));
        if (node.children[at].keys.size() > _size) Split(node, at);
    }

    // Moves the upper half of a child into a new child beside it, and the key between the halves into the
    // parent.
    static void Split(Node& parent, size_t at) {
        auto cut = [](auto& list, size_t from) {
            std::decay_t<decltype(list)> tail(
                std::make_move_iterator(list.begin() + from), std::make_move_iterator(list.end()));
            list.erase(list.begin() + from, list.end());
            return tail;
        };
        Node& left = parent.children[at];
        const size_t kept = left.keys.size() / 2 + 1;
        // A leaf has no children to cut.
        Node right{cut(left.keys, kept), cut(left.children, left.IsLeaf() ? 0 : kept)};
        parent.keys.insert(parent.keys.begin() + at, std::move(left.keys.back()));
        left.keys.pop_back();
        parent.children.insert(parent.children.begin() + at + 1, std::move(right));
    }

    // Removes and returns a key. The largest key of the child before it takes its place. If that child has no
    // keys left, the child is removed instead.
    static T Take(Node& node, size_t at) {
        if (!node.IsLeaf()) {
            if (auto before = TakeLast(node.children[at])) {
                return std::exchange(node.keys[at], std::move(*before));
            }
            node.children.erase(node.children.begin() + at);
        }
        T key = std::move(node.keys[at]);
        node.keys.erase(node.keys.begin() + at);
        return key;
    }

    // Removes and returns the largest key of the node and its children, if they have any.
    static std::optional<T> TakeLast(Node& node) {
        if (!node.IsLeaf()) {
            if (auto last = TakeLast(node.children.back())) return last;
        }
        return node.keys.empty() ? std::nullopt : std::optional(Take(node, node.keys.size() - 1));
    }

    size_t _size;
    Node _root;
};

}
