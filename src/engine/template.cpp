/*
 * Turns JSON text into trees of live nodes. Parse only makes a Value; a TreeBuilder walks it when
 * Instantiate, Fill or Check asks for nodes. The builder first makes the nodes with their
 * components and queues the components' fields, then reads the queue, when references can find
 * their targets. A nested template gets its own builder, which finishes both steps before the
 * outer file applies its changes. The builders of one call share a BuildContext, which holds back
 * the hooks and counts the nesting.
 */
#include "engine/template.h"

#include "base/json.h"
#include "engine/lifecycle.h"
#include "engine/part_reader.h"
#include "engine/scene.h"

namespace Engine {

namespace {

// The file's path for messages, such as "lobby/scenes2/Lobby2.json".
std::string TemplatePath(const Template& file) {
    // "lobby/scenes2.ab" loses its ending. Without a dot, rfind gives npos and the whole name is
    // kept.
    std::string_view archive = file.archive;
    return archive.empty() ? file.name.Str()
                           : Concat(archive.substr(0, archive.rfind('.')), '/', file.name, ".json");
}

// ---- Rectangles ----

// What "rect" says about one axis: distances from the two edges, a size, and how far the centre is moved.
struct Axis {
    std::optional<float> low, high, size, shift;

    // Calculates the anchors and the distances of the rectangle's edges from them.
    void ComputeEdges(float& anchorMin, float& anchorMax, float& offsetMin, float& offsetMax) const {
        // Without a size the anchors span the parent, and a distance that isn't given is 0. The
        // upper offset points inwards, hence the minus: "right": 20 becomes an offsetMax of -20.
        if (!size) {
            if (shift) throw FormatError("x and y move a rectangle that has a width or height");
            anchorMin = 0;
            anchorMax = 1;
            offsetMin = low.value_or(0);
            offsetMax = -high.value_or(0);
            return;
        }
        if (low && high) throw FormatError("two edges and a size are one too many");
        if ((low || high) && shift) throw FormatError("x and y move a rectangle that is not tied to an edge");
        if (low) {
            anchorMin = 0;
            offsetMin = *low;
        } else if (high) {
            anchorMin = 1;
            // Both offsets count from the upper edge: a distance of 5 and a size of 20 give -25
            // here and -5 for offsetMax below.
            offsetMin = -*high - *size;
        } else {
            anchorMin = 0.5f;
            // The rectangle lies around the parent's centre: a width of 30 with an x of 7 reaches
            // from -8 to 22.
            offsetMin = shift.value_or(0) - *size / 2;
        }
        anchorMax = anchorMin;
        offsetMax = offsetMin + *size;
    }
};

void PlaceRect(RectTransform& rect, const Value& from, PartReader& reader) {
    struct ExactField {
        std::string_view name;
        Property<Vec2> RectTransform::* property;
    };
    static constexpr ExactField exactFields[] = {{"anchorMin", &RectTransform::anchorMin},
        {"anchorMax", &RectTransform::anchorMax}, {"sizeDelta", &RectTransform::sizeDelta},
        {"anchoredPosition", &RectTransform::anchoredPosition}, {"offsetMin", &RectTransform::offsetMin},
        {"offsetMax", &RectTransform::offsetMax}};
    Axis x, y;
    // Each name leads to the optional that it fills. What the file doesn't mention stays empty,
    // which ComputeEdges treats differently from 0.
    const std::pair<std::string_view, std::optional<float>*> edges[] = {{"left", &x.low}, {"right", &x.high},
        {"width", &x.size}, {"x", &x.shift}, {"bottom", &y.low}, {"top", &y.high}, {"height", &y.size},
        {"y", &y.shift}};

    static const Value::Map noFields;
    // A value that is None counts as an object without fields, so the rectangle fills its parent.
    auto& fields = from.None() ? noFields : from.As<Value::Map>();
    for (auto& [name, value] : fields) {
        auto edge = std::ranges::find(edges, name.View(), [](auto& e) { return e.first; });
        if (edge != std::end(edges)) {
            *edge->second = value.To<float>();
        } else if (name == "pivot") {
            // SetEdges runs after this loop, so the pivot is in place by then, wherever it stands
            // in the file.
            rect.pivot.SetSilently(reader.ReadAs<Vec2>(value));
        } else if (std::ranges::find(exactFields, name.View(), &ExactField::name) == std::end(exactFields)) {
            // Names of exact fields get past this check, but their values are read only after
            // SetEdges.
            throw FormatError(Concat("rect has no \"", name, "\""));
        }
    }
    Vec2 anchorMin, anchorMax, offsetMin, offsetMax;
    x.ComputeEdges(anchorMin.x, anchorMax.x, offsetMin.x, offsetMax.x);
    y.ComputeEdges(anchorMin.y, anchorMax.y, offsetMin.y, offsetMax.y);
    rect.SetEdges(anchorMin, anchorMax, offsetMin, offsetMax);
    // Exact values come last, so they override the others.
    for (auto& [name, property] : exactFields) {
        if (auto& value = from[name]; !value.None()) rect.*property = reader.ReadAs<Vec2>(value);
    }
}

// ---- Trees ----

// Shared by the builders of a file and of all templates in it. Each new tree has a Building, which delays
// the hooks until the tree is complete.
struct BuildContext {
    explicit BuildContext(Scene& scene) : scene(scene) {}

    Scene& scene;
    // A deque, because adding to it leaves the earlier elements where they are.
    std::deque<Lifecycle::Building> buildings;
    // How many calls of Build are running inside each other.
    int depth = 0;

    Node& NewNode(const Text& name, Node* parent, bool rect) {
        Node& node = parent ? Node::New(name, parent, rect) : Node::New(name, scene, rect);
        // A root gets a Building, and so does the first node made below an existing parent. Nodes
        // after that, including those of nested templates, find the list filled and belong to the
        // tree around them.
        if (!parent || buildings.empty()) buildings.emplace_back(node);
        return node;
    }
};

}

// Builds the tree of one file. All nodes and components are made before any field is read, so that
// references find what they refer to.
class TreeBuilder {
public:
    // The builder keeps references to the template's tree and name, so the template must outlive
    // it. It needs a template with a `_tree`, not one made by Of.
    TreeBuilder(const Template& file, BuildContext& context)
        : _tree(*file._tree), _name(file.name), _file(file._path), _context(context), _reader(file.archive) {
        _reader.currentTemplate = &file;
    }

    Node& Build(Node* parent) {
        constexpr int maxDepth = 30;
        // The outermost call sees a depth of 0, so 31 calls can nest and the next one throws.
        if (_context.depth > maxDepth) {
            throw FormatError(_file + ": templates contain each other without end");
        }
        ++_context.depth;
        Node& root = MakeNode(_tree, parent);
        // A nested template reads its fields here, before its caller reads its own. That is why
        // values in the outer file override those of the template.
        ReadAllFields();
        --_context.depth;
        return root;
    }

    void BuildScene() {
        if (!_tree.Is<Value::List>()) {
            Build(nullptr);
            return;
        }
        for (auto& tree : _tree.As<Value::List>()) {
            // Each tree of the list has its own root for paths with "/". The fields wait until all
            // trees exist, so that "//Eye" can name a root further down.
            _reader.root = nullptr;
            MakeNode(tree, nullptr);
        }
        ReadAllFields();
    }

private:
    void ReadAllFields() {
        for (auto& [root, node, part, type, fields] : _pendingParts) {
            WithErrorContext([&] { return Concat(_file, ": ", node->Path(), ": ", type->name); },
                [&] {
                    // The parts share one reader, so root and node must be set anew for each;
                    // otherwise relative paths would start at the previous part's node.
                    _reader.root = root;
                    _reader.currentNode = node;
                    _reader.ReadFields(*type, part, *fields);
                });
        }
    }

    // A component whose fields are still to be read. `root` is where paths with "/" begin.
    struct PendingPart {
        Node* root;
        Node* node;
        Component* part;
        const PartType* type;
        // Points into the template's Value and isn't a copy.
        const Value* fields;
    };

    // The name of a new node. If the root has none, it is called like its file.
    Text NameOf(const Value& tree) const {
        if (!tree["name"].None()) return tree["name"].ToText();
        // Compares addresses, not contents: only the tree given to this builder takes the file's
        // name. Trees in a scene's list and children without a name are called "Node".
        return &tree == &_tree ? _name : "Node";
    }

    // Makes a node and, through ApplyKeys, everything below it. Components are created, but their
    // fields are only queued.
    Node& MakeNode(const Value& tree, Node* parent) {
        if (!tree.Is<Value::Map>()) {
            throw FormatError(Concat(_file, ": ", parent ? parent->Path() : "", ": a node is written {…}"));
        }
        auto& base = tree["template"];
        Node* node;
        if (base.None()) {
            const Text name = NameOf(tree);
            auto& rect = tree["rect"];
            // Either boolean makes a node without a rectangle. ApplyNodeKey then accepts false and
            // throws for true.
            node = &_context.NewNode(name, parent, !rect.Is<bool>());
            // Without the key, PlaceRect isn't called for this node, so the default is set here.
            if (node->Rect() && rect.None()) node->Rect()->FillParent();
        } else {
            WithErrorContext([&] { return Concat(_file, ": ", parent ? parent->Path() : ""); },
                [&] {
                    // This Ref keeps the template alive while the nested builder points into its
                    // tree.
                    auto inner =
                        _reader.FindAsset(Archive::TypeOf(typeid(Template)), base.As<Text>()).As<Template>();
                    node = &TreeBuilder(*inner, _context).Build(parent);
                });
        }
        // Must come before ApplyKeys: the children made there would otherwise become the root, and
        // the queued parts store it.
        if (!_reader.root) _reader.root = node;
        ApplyKeys(*node, tree);
        return *node;
    }

    // Applies what a file says about a node, which is new or comes from a template.
    void ApplyKeys(Node& node, const Value& tree) {
        for (auto& [key, value] : tree.As<Value::Map>()) {
            if (key == "children") {
                // Children stay outside the error context below, because MakeNode adds their own
                // path. Otherwise a message would name the parent's place as well.
                for (auto& child : value.As<Value::List>()) MakeNode(child, &node);
                continue;
            }
            WithErrorContext([&] { return Concat(_file, ": ", node.Path(), ": ", key); },
                [&] {
                    // The cast is needed because isupper is undefined for negative values, which a
                    // char beyond ASCII can have.
                    if (!key.Empty() && std::isupper(uint8_t(key.View()[0]))) {
                        SetComponents(node, key, value);
                    } else {
                        ApplyNodeKey(node, key, value);
                    }
                });
        }
    }

    void ApplyNodeKey(Node& node, std::string_view key, const Value& value) {
        _reader.currentNode = &node;
        if (key == "name") {
            node.name = value.As<Text>();
        } else if (key == "tag") {
            node.tag = value.As<Text>();
        } else if (key == "layer") {
            // The layer also goes to nodes that already exist below, such as those of a template.
            node.Walk([layer = value.To<int>()](Node& n) {
                n.layer = layer;
                return true;
            });
        } else if (key == "active") {
            node.SetActive(value.As<bool>());
        } else if (key == "position") {
            node.Place().position = ReadVector(value, 0);
        } else if (key == "rotation") {
            // A single number turns the node around z: 90 becomes (0, 0, 90).
            node.Place().rotation =
                value.Is<Value::List>() ? ReadVector(value, 0) : Vec3(0, 0, value.To<float>());
        } else if (key == "scale") {
            node.Place().scale = ReadVector(value, 1);
        } else if (key == "rect") {
            if (value.Is<bool>() && !value.As<bool>()) return;
            if (!node.Rect()) throw FormatError("the node has no rectangle");
            PlaceRect(*node.Rect(), value, _reader);
        } else if (key == "set") {
            for (auto& [path, changes] : value.As<Value::Map>()) {
                // The path is followed at once, not in the second step. A template's nodes exist
                // by now, because its builder has finished.
                Node* inner = node.Find(path);
                if (!inner) throw FormatError(Concat("the template has no node \"", path, "\""));
                // The changes can hold whatever a node can, even another "set" or new children.
                ApplyKeys(*inner, changes);
            }
        } else if (key != "template" && (key != "templates" || &node != _reader.root)) {
            // Two keys need no work here: MakeNode has handled "template", and InnerTemplate looks
            // up "templates", which is allowed only at the root.
            throw FormatError("unknown key; names of components begin with a capital");
        }
    }

    // Reads two or three numbers. If there are only two, `z` is the third.
    Vec3 ReadVector(const Value& value, float z) {
        // A scale of [4, 5] becomes (4, 5, 1), while a position gets 0 as its third number.
        bool isFlat = value.Is<Value::List>() && value.As<Value::List>().size() == 2;
        return isFlat ? Vec3(_reader.ReadAs<Vec2>(value), z) : _reader.ReadAs<Vec3>(value);
    }

    // Adds a component, or finds it if it comes from a template. The values of a list belong to the
    // node's first component of this type, the second and so on.
    void SetComponents(Node& node, std::string_view name, const Value& value) {
        auto* type = Parts::TypeNamed(name);
        if (!type) throw FormatError("no component is called so");
        if (!value.Is<Value::List>()) return SetComponent(node, *type, 0, value);
        // On a node with one component of the type, a list of two changes that one and adds
        // another.
        size_t i = 0;
        for (auto& fields : value.As<Value::List>()) SetComponent(node, *type, i++, fields);
    }
    void SetComponent(Node& node, const PartType& type, size_t index, const Value& fields) {
        Component* part = nullptr;
        for (auto& c : node.Components()) {
            // Only the exact type counts, not one derived from it.
            if (Parts::TypeOf(*c) != &type) continue;
            if (index == 0) part = c.get();
            // After a match, the unsigned index wraps around to its largest value, so later
            // components of the type don't replace the one found.
            --index;
        }
        if (!part) {
            if (!type.make) throw FormatError("this type is abstract");
            auto newPart = type.make();
            // The pointer is taken before the node becomes the owner, since newPart is empty after
            // the move.
            part = newPart.get();
            node.AddComponent(std::move(newPart), type.ticks);
        }
        _pendingParts.push_back({_reader.root, &node, part, &type, &fields});
    }

    const Value& _tree;
    const Text& _name;
    const std::string _file;
    BuildContext& _context;
    PartReader _reader;
    std::vector<PendingPart> _pendingParts;
};

// ---- Templates ----

Ref<Template> Template::Parse(std::string_view json, Text name, Text archive) {
    auto newTemplate = Make<Template>();
    newTemplate->name = std::move(name);
    newTemplate->archive = std::move(archive);
    // The path must be known before the text is parsed, because errors of ParseJson are reported
    // with it.
    newTemplate->_path = TemplatePath(*newTemplate);
    WithErrorContext(
        newTemplate->_path, [&] { newTemplate->_file = std::make_shared<Value>(ParseJson(json, true)); });
    // Points into the shared `_file`, so copies of the template can keep using it.
    newTemplate->_tree = newTemplate->_file.get();
    return newTemplate;
}

Ref<Asset> Template::Load(Archive& archive, std::string_view name) {
    auto json = archive.Read(Concat(name, ".json"));
    if (!json) return {};
    auto newTemplate = Parse(AsChars(*json), name, archive.name);
    return (*newTemplate->_tree)["$type"].None() ? newTemplate : nullptr;
}

Ref<Template> Template::Of(Node& live) {
    auto newTemplate = Make<Template>();
    newTemplate->name = live.name;
    // The node is held weakly and must still exist when Instantiate copies it.
    newTemplate->_liveNode = &live;
    return newTemplate;
}

Ref<Template> Template::InnerTemplate(std::string_view inner) const {
    // Searches the whole file and not `_tree`, so one inner template can use another: "Row" finds
    // "Cell" beside it.
    auto& tree = (*_file)["templates"][inner];
    if (tree.None()) return {};
    // The copy keeps path, archive and the shared Value; only name and tree differ.
    auto newTemplate = Make<Template>(*this);
    newTemplate->name = inner;
    newTemplate->_tree = &tree;
    return newTemplate;
}

void Template::Check() const {
    BuildContext context(Scene::Active());
    TreeBuilder(*this, context).BuildScene();
    // The nodes were really made in the active scene. Discarding the buildings removes them
    // without their hooks.
    for (auto& building : context.buildings) building.Discard();
    // Looks in `_tree` and not in `_file`. An inner template therefore doesn't go through the
    // file's list again, which would never end.
    auto& inner = (*_tree)["templates"];
    if (inner.None()) return;
    for (auto& [name, tree] : inner.As<Value::Map>()) InnerTemplate(name)->Check();
}

Node& Template::Instantiate(Node* parent) const {
    if (!_tree) return Engine::Instantiate(*_liveNode, parent);
    BuildContext context(Scene::Active());
    // Build takes a single tree. A file that is a list fails in MakeNode; Fill and Check go
    // through BuildScene, which accepts both.
    return TreeBuilder(*this, context).Build(parent);
}

void Template::Fill(Scene& scene) const {
    BuildContext context(scene);
    TreeBuilder(*this, context).BuildScene();
}

}
