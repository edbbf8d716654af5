// Finds out whether nodes exist that the code and the tutorials look for by name. The build's check shows it
// all screens:
//
//   WantedNodes wanted({{"Footer", "Bar", "Play"}}, [](auto& name) { return name == "Content"; });
//   onRootChecked = [&](Node& root, const Text& file) { wanted.LookIn(root, file); };
//   screen->Check();
//   if (!wanted.IsFound(0)) …  // no screen has a node "Footer" with a child "Bar" that has a child "Play"
//
// The running game adds nodes to others, and may give them new names. So a path can also lead from a node
// without children to the root of another file. This root is known by its own name, by the name of its file,
// and by each name that the program gives to nodes.
#pragma once
#include "base/function.h"
#include "engine/node.h"

namespace Engine {

class WantedNodes {
public:
    using Path = std::vector<Text>;

    // `isGiven` tells whether the program gives this name to nodes while it runs.
    WantedNodes(const std::vector<Path>& paths, const Function<bool(const Text& name)>& isGiven);
    WantedNodes(const WantedNodes&) = delete;
    ~WantedNodes();

    // Looks for the nodes in a tree. `file` is the name of the file that describes it. Processes that were
    // forked from this one can look in different trees: each finds what the others have found.
    void LookIn(const Node& root, const Text& file);
    bool IsFound(size_t path) const;

private:
    struct Step {
        Text name;
        bool isGiven;
    };

    // Whether a tree has the part of a path from the step `first` to the step `last`.
    bool& HasPart(size_t path, size_t first, size_t last) const;
    void Follow(const Node& node, size_t path, size_t first, size_t last);

    std::vector<std::vector<Step>> _paths;
    std::multimap<Text, size_t> _pathsByFirstName;
    std::vector<size_t> _offsets;  // where the parts of each path begin in _found
    size_t _count = 0;
    bool* _found = nullptr;  // shared with forked processes
};

// Called for each tree that Template::Check makes, with the name of its file. Only the build's check sets it.
inline Function<void(const Node& root, const Text& file)> onRootChecked;

}
