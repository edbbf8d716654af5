// Trees of nodes that are made from files: whole screens, and templates for what is made many times.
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
// A node can have name, tag, layer, active, rect, position, rotation, scale and children. Every other key
// names a component and gives its fields. If the value is a list, it describes several components of this
// type. With "template", the node comes from another file: the other keys then change the root of that
// file's tree, and "set" changes nodes inside it. The root of a file can define "templates" of its own, as
// in {"Row": {…}}, which are named without an archive.
//
// "rect" places the node in its parent, separately for each axis. If it says nothing about an axis, the node
// fills the parent. left and right, or top and bottom, are distances from the parent's edges. width and
// height are sizes. x and y move a node that has a size and is centred. There are also pivot and, for exact
// values, anchorMin, anchorMax, offsetMin, offsetMax, anchoredPosition and sizeDelta. "rect": false makes a
// node without a rectangle, for the world.
//
// A path leads from the node that uses it to another: "Icon", "../Title", or "." for the node itself. "/" is
// the root of the file, and "/Body/List" starts there. "#Title" is the only node of this name in the file.
//
// A scene's file can be a list of several such trees. "//Camera" is one of its roots.
#pragma once
#include "base/value.h"
#include "engine/asset.h"
#include "engine/node.h"

namespace Engine {

class Template final : public Asset {
public:
    // Parses a file's text. Throws FormatError if it isn't JSON. Making the tree finds other mistakes.
    static Ref<Template> Parse(std::string_view json, Text name = "Template", Text archive = {});
    // Returns null if the archive has no such file, or if it holds data, which has a "$type".
    static Ref<Asset> Load(Archive& archive, std::string_view name);
    static Ref<Template> Of(Node& live);  // its trees will be copies of `live` as it is then
    Node* LiveNode() const { return _liveNode.Get(); }

    // Makes the tree in a parent, or as a root of the active scene. If the file has a mistake, throws
    // FormatError with file, path and reason, and leaves no part of the tree.
    Node& Instantiate(Node* parent = nullptr) const;
    void Fill(Scene& scene) const;  // makes all roots of the file in the scene
    void Check() const;  // finds mistakes: makes the tree and destroys it before any hook is called

    // Returns one of the file's own "templates", or null if there is none of this name.
    Ref<Template> InnerTemplate(std::string_view name) const;

private:
    friend class TreeBuilder;

    std::string _path;  // of the file, for messages
    std::shared_ptr<const Value> _file;
    const Value* _tree = nullptr;  // the part of _file that describes the tree
    Weak<Node> _liveNode;              // set by Of, instead of _file and _tree
};

// Copies a node with its components and everything below it. Where one of the copied objects refers to
// another, its copy refers to the other's copy. The copy keeps its place relative to the parent, or, if
// `keepLocal` is false, its place in the world.
Node& Instantiate(Node& live, Node* parent = nullptr, bool keepLocal = true);

}
