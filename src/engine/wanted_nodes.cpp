/*
 * Notes which parts of the paths occur in trees, and joins the parts to see whether a whole path
 * can be walked. LookIn finds the places where a part can begin, Follow notes how far it leads,
 * and IsFound reads the notes. Notes are only ever added, so the order of the trees doesn't
 * matter.
 */
#include "engine/wanted_nodes.h"

#include <sys/mman.h>

#include "base/exception.h"

namespace Engine {

WantedNodes::WantedNodes(const std::vector<Path>& paths, const Function<bool(const Text& name)>& isGiven) {
    for (auto& path : paths) {
        _pathsByFirstName.emplace(path.at(0), _paths.size());
        _offsets.push_back(_count);
        // One flag for each pair of a first and a last step. After a path of 2 steps, one of 3
        // steps begins at 4, and its part from 1 to 2 is at 4 + 1 · 3 + 2 = 9.
        _count += path.size() * path.size();
        auto& steps = _paths.emplace_back();
        for (auto& name : path) steps.push_back({name, isGiven(name)});
    }
    // mmap refuses a length of 0.
    if (_count == 0) return;
    // Such memory begins as zeros, so no part counts as found yet.
    void* memory = mmap(nullptr, _count, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw IoError("There is no memory that processes can share");
    _found = static_cast<bool*>(memory);
}

WantedNodes::~WantedNodes() {
    if (_found) munmap(_found, _count);
}

bool& WantedNodes::HasPart(size_t path, size_t first, size_t last) const {
    return _found[_offsets[path] + first * _paths[path].size() + last];
}

void WantedNodes::LookIn(const Node& root, const Text& file) {
    root.Walk([&](Node& node) {
        auto [begin, end] = _pathsByFirstName.equal_range(node.name);
        for (auto entry = begin; entry != end; ++entry) Follow(node, entry->second, 0, 0);
        return true;
    });
    for (size_t path = 0; path < _paths.size(); ++path) {
        for (size_t first = 0; first < _paths[path].size(); ++first) {
            const Step& step = _paths[path][first];
            if (step.isGiven || step.name == root.name || step.name == file) {
                Follow(root, path, first, first);
            }
        }
    }
}

// The steps of the path from `first` to `last` lead to `node`. Goes on with the next step.
void WantedNodes::Follow(const Node& node, size_t path, size_t first, size_t last) {
    const bool isEnd = last + 1 == _paths[path].size();
    if (isEnd || node.ChildCount() == 0) HasPart(path, first, last) = true;
    if (isEnd) return;
    for (size_t i = 0; i < node.ChildCount(); ++i) {
        if (node.Child(i).name == _paths[path][last + 1].name) Follow(node.Child(i), path, first, last + 1);
    }
}

bool WantedNodes::IsFound(size_t path) const {
    const size_t length = _paths[path].size();
    // For List, Card, Price, the parts 0 to 0 and 1 to 2 reach 1 and then 3, the end. Since
    // `first` rises, all parts that end before it have been seen.
    std::vector<bool> isReached(length + 1);  // whether trees have all steps before this one
    isReached[0] = true;
    for (size_t first = 0; first < length; ++first) {
        for (size_t last = first; isReached[first] && last < length; ++last) {
            if (HasPart(path, first, last)) isReached[last + 1] = true;
        }
    }
    return isReached[length];
}

}
