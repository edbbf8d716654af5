// Trees of nodes from files. A screen, or a template for things that are made many times over:
//
//   {
//     "name": "Header", "rect": {"top": 0, "height": 96},
//     "Image": {"sprite": "panel", "color": "header"},
//     "children": [
//       {"name": "Title", "rect": {"left": 16, "right": 16}, "Label": {"text": "Games"}},
//       {"template": "ui/common/CloseButton", "rect": {"right": 16, "width": 64, "height": 64},
//        "Button": {"clicked": "/:Popup.Close"}, "set": {"Icon": {"Image": {"color": "gold"}}}}
//     ]
//   }
//
// A node has name, tag, layer, active, rect, position, rotation, scale, children; every other key is a component with
// its fields, or a list of several of one type. "template" takes another file's tree, whose root is changed by the rest
// and whose inner nodes by "set". The root may have "templates" of its own, {"Row": {…}}, which the file names without an
// archive.
//
// rect, each axis for itself: nothing given fills the parent; left and right, or top and bottom, are distances to its
// edges, width and height sizes; x and y move a centred one. Also pivot, and the exact anchorMin, anchorMax, offsetMin,
// offsetMax, anchoredPosition, sizeDelta. "rect": false makes a node without one, for the world.
//
// A path leads from the node that names it: "Icon", "../Title", "." is itself. "/" is the root of the file, "/Body/List"
// leads on from there, "#Title" is the only node of that name in the file.
//
// A scene may be a list of such trees, its roots; "//Camera" is one of them.
#pragma once
#include "base/value.h"
#include "engine/asset.h"
#include "engine/node.h"

namespace Engine {

class Template final : public Asset {
public:
    // From a file's text. Throws FormatError for what is no JSON; what it says is checked when the tree is made.
    static Ref<Template> Parse(std::string_view json, Text name = "Template", Text archive = {});
    static Ref<Asset> Load(Archive& archive, std::string_view name);  // of a file without "$type"
    static Ref<Template> Of(Node& live);  // copies it as it then is
    Node* Live() const { return _live.Get(); }

    // Makes the tree in a parent, or as a root of the active scene. Throws FormatError with file, path and reason; nothing
    // is left of the tree then.
    Node& Instantiate(Node* parent = nullptr) const;
    void Fill(Scene& scene) const;  // with all roots of the file
    void Check() const;  // makes it and throws it away, before any hook is called

    // one of the file's own "templates"; null when it has none so called
    Ref<Template> Inner(std::string_view name) const;

private:
    friend class TreeBuilder;

    std::shared_ptr<const Value> _file;
    const Value* _tree = nullptr;  // in the file
    Weak<Node> _live;  // instead
};

// A copy with all that is below: the fields of its components, references within it leading to the copies. It keeps its
// place relative to the parent, or else (keepLocal false) the one in the world.
Node& Instantiate(Node& live, Node* parent = nullptr, bool keepLocal = true);

}
