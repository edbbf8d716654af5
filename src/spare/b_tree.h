// Ordered keys, each once, in nodes of a fixed capacity. Nodes split as it grows; they are not merged when it shrinks.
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

    // The stored key that is neither less nor greater, or null.
    const T* TryGet(const T& key) const {
        for (const Node* node = &_root;;) {
            const size_t at = node->GetKeyIndex(key);
            if (node->Holds(at, key)) return &node->keys[at];
            if (node->IsLeaf()) return nullptr;
            node = &node->children[at];
        }
    }

    bool TryRemove(const T& key) {
        for (Node* node = &_root;;) {
            const size_t at = node->GetKeyIndex(key);
            if (node->Holds(at, key)) return Take(*node, at), true;
            if (node->IsLeaf()) return false;
            node = &node->children[at];
        }
    }

private:
    struct Node {
        std::vector<T> keys;  // ascending
        std::vector<Node> children;  // one more than keys, or none

        bool IsLeaf() const { return children.empty(); }
        size_t GetKeyIndex(const T& key) const {
            return size_t(std::lower_bound(keys.begin(), keys.end(), key) - keys.begin());
        }
        bool Holds(size_t at, const T& key) const { return at < keys.size() && !(key < keys[at]); }
    };

    void Add(Node& node, T key) {
        const size_t at = node.GetKeyIndex(key);
        if (node.IsLeaf()) return void(node.keys.insert(node.keys.begin() + at, std::move(key)));
        Add(node.children[at], std::move(key));
        if (node.children[at].keys.size() > _size) Split(node, at);
    }

    static void Split(Node& parent, size_t at) {
        auto cut = [](auto& list, size_t from) {
            std::decay_t<decltype(list)> tail(
                std::make_move_iterator(list.begin() + from), std::make_move_iterator(list.end()));
            list.erase(list.begin() + from, list.end());
            return tail;
        };
        Node& left = parent.children[at];
        const size_t kept = left.keys.size() / 2 + 1;
        Node right{cut(left.keys, kept), cut(left.children, left.IsLeaf() ? 0 : kept)};
        parent.keys.insert(parent.keys.begin() + at, std::move(left.keys.back()));
        left.keys.pop_back();
        parent.children.insert(parent.children.begin() + at + 1, std::move(right));
    }

    // The key before it takes its place. Where no key is left on that side, the side goes too.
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

    static std::optional<T> TakeLast(Node& node) {
        if (auto last = node.IsLeaf() ? std::nullopt : TakeLast(node.children.back())) return last;
        return node.keys.empty() ? std::nullopt : std::optional(Take(node, node.keys.size() - 1));
    }

    size_t _size;
    Node _root;
};

}
