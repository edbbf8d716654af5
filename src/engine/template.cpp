#include "engine/template.h"

#include "base/json.h"
#include "engine/lifecycle.h"
#include "engine/part_reader.h"
#include "engine/scene.h"

namespace Engine {

namespace {

// "lobby/scenes2/Lobby2.json"
std::string FileOf(const Template& file) {
    std::string_view archive = file.archive;
    return archive.empty() ? file.name.Str()
                           : Concat(archive.substr(0, archive.rfind('.')), '/', file.name, ".json");
}

// ---- Rectangles ----

// One axis of "rect": distances to the two edges, a size, a shift of the centre.
struct Axis {
    std::optional<float> low, high, size, shift;

    // The anchors and the distances from them.
    void Place(float& anchorMin, float& anchorMax, float& offsetMin, float& offsetMax) const {
        if (!size) {
            if (shift) throw FormatError("x and y move a rectangle that has a width or height");
            anchorMin = 0, anchorMax = 1;
            offsetMin = low.value_or(0), offsetMax = -high.value_or(0);
            return;
        }
        if (low && high) throw FormatError("two edges and a size are one too many");
        if ((low || high) && shift) throw FormatError("x and y move a rectangle that is not tied to an edge");
        anchorMin = anchorMax = low ? 0 : high ? 1 : 0.5f;
        offsetMin = low ? *low : high ? -*high - *size : shift.value_or(0) - *size / 2;
        offsetMax = offsetMin + *size;
    }
};

void PlaceRect(RectTransform& rect, const Value& from, PartReader& reader) {
    struct Exact {
        std::string_view name;
        Property<Vec2> RectTransform::* property;
    };
    static constexpr Exact exact[] = {{"anchorMin", &RectTransform::anchorMin},
        {"anchorMax", &RectTransform::anchorMax}, {"sizeDelta", &RectTransform::sizeDelta},
        {"anchoredPosition", &RectTransform::anchoredPosition}, {"offsetMin", &RectTransform::offsetMin},
        {"offsetMax", &RectTransform::offsetMax}};
    Axis x, y;
    const std::pair<std::string_view, std::optional<float>*> edges[] = {{"left", &x.low}, {"right", &x.high},
        {"width", &x.size}, {"x", &x.shift}, {"bottom", &y.low}, {"top", &y.high}, {"height", &y.size},
        {"y", &y.shift}};

    static const Value::Map none;
    auto& fields = from.None() ? none : from.As<Value::Map>();
    for (auto& [name, value] : fields) {
        auto edge = std::ranges::find(edges, name.View(), [](auto& e) { return e.first; });
        if (edge != std::end(edges)) {
            *edge->second = value.To<float>();
        } else if (name == "pivot") {
            rect.pivot.Store(reader.ReadAs<Vec2>(value));
        } else if (std::ranges::find(exact, name.View(), &Exact::name) == std::end(exact)) {
            throw FormatError(Concat("rect has no \"", name, "\""));
        }
    }
    Vec2 anchorMin, anchorMax, offsetMin, offsetMax;
    x.Place(anchorMin.x, anchorMax.x, offsetMin.x, offsetMax.x);
    y.Place(anchorMin.y, anchorMax.y, offsetMin.y, offsetMax.y);
    rect.SetEdges(anchorMin, anchorMax, offsetMin, offsetMax);
    for (auto& [name, property] : exact) {
        if (auto& value = from[name]; !value.None()) rect.*property = reader.ReadAs<Vec2>(value);
    }
}

// ---- Trees ----

// Where trees are made. Each is one Building, with all templates within.
struct Site {
    explicit Site(Scene& scene) : scene(scene) {}

    Scene& scene;
    std::deque<Lifecycle::Building> buildings;
    int depth = 0;

    Node& New(const Text& name, Node* parent, bool rect) {
        Node& node = parent ? Node::New(name, parent, rect) : Node::New(name, scene, rect);
        if (!parent || buildings.empty()) buildings.emplace_back(node);
        return node;
    }
};

}

// First all nodes and components, then their fields, so that references find their targets.
class TreeBuilder {
public:
    TreeBuilder(const Template& file, Site& site)
        : _tree(*file._tree), _name(file.name), _file(FileOf(file)), _site(site), _reader(file.archive) {
        _reader.file = &file;
    }

    Node& Build(Node* parent) {
        if (_site.depth > 30) throw FormatError(_file + ": templates contain each other without end");
        ++_site.depth;
        Node& root = Make(_tree, parent);
        FillAll();
        --_site.depth;
        return root;
    }

    void BuildScene() {
        if (!_tree.Is<Value::List>()) {
            Build(nullptr);
            return;
        }
        for (auto& tree : _tree.As<Value::List>()) {
            _reader.root = nullptr;
            Make(tree, nullptr);
        }
        FillAll();
    }

private:
    void FillAll() {
        for (auto& [root, node, part, type, fields] : _fills) {
            Within([&] { return Concat(_file, ": ", node->Path(), ": ", type->name); },
                [&] {
                    _reader.root = root;
                    _reader.here = node;
                    _reader.ReadFields(*type, part, *fields);
                });
        }
    }

    struct Fill {
        Node* root;
        Node* node;
        Component* part;
        const PartType* type;
        const Value* fields;
    };

    Node& Make(const Value& tree, Node* parent) {
        if (!tree.Is<Value::Map>()) {
            throw FormatError(Concat(_file, ": ", parent ? parent->Path() : "", ": a node is written {…}"));
        }
        auto& base = tree["template"];
        Node* node;
        if (base.None()) {
            auto name = tree["name"].None() ? Text(&tree == &_tree ? _name : "Node") : tree["name"].ToText();
            auto& rect = tree["rect"];
            node = &_site.New(name, parent, !rect.Is<bool>());
            if (node->Rect() && rect.None()) node->Rect()->Fill();
        } else {
            Within([&] { return Concat(_file, ": ", parent ? parent->Path() : ""); },
                [&] {
                    auto inner =
                        _reader.FindAsset(Archive::TypeOf(typeid(Template)), base.As<Text>()).As<Template>();
                    node = &TreeBuilder(*inner, _site).Build(parent);
                });
        }
        if (!_reader.root) _reader.root = node;
        Apply(*node, tree);
        return *node;
    }

    // What a file says about a node, new or from a template.
    void Apply(Node& node, const Value& tree) {
        for (auto& [key, value] : tree.As<Value::Map>()) {
            if (key == "children") {
                for (auto& child : value.As<Value::List>()) Make(child, &node);
                continue;
            }
            Within([&] { return Concat(_file, ": ", node.Path(), ": ", key); },
                [&] {
                    if (!key.Empty() && std::isupper(uint8_t(key.View()[0]))) {
                        Equip(node, key, value);
                    } else {
                        SetOwn(node, key, value);
                    }
                });
        }
    }

    void SetOwn(Node& node, std::string_view key, const Value& value) {
        _reader.here = &node;
        if (key == "name") {
            node.name = value.As<Text>();
        } else if (key == "tag") {
            node.tag = value.As<Text>();
        } else if (key == "layer") {
            node.Walk([layer = value.To<int>()](Node& n) { return n.layer = layer, true; });
        } else if (key == "active") {
            node.SetActive(value.As<bool>());
        } else if (key == "position") {
            node.Place().position = ReadVector(value, 0);
        } else if (key == "rotation") {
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
                Node* inner = node.Find(path);
                if (!inner) throw FormatError(Concat("the template has no node \"", path, "\""));
                Apply(*inner, changes);
            }
        } else if (key != "template" && (key != "templates" || &node != _reader.root)) {
            throw FormatError("unknown key; names of components begin with a capital");
        }
    }

    Vec3 ReadVector(const Value& value, float z) {
        bool flat = value.Is<Value::List>() && value.As<Value::List>().size() == 2;
        return flat ? Vec3(_reader.ReadAs<Vec2>(value), z) : _reader.ReadAs<Vec3>(value);
    }

    // Adds a component, or finds the one that a template brought; a list speaks of the first, the second and so on.
    void Equip(Node& node, std::string_view name, const Value& value) {
        auto* type = Parts::Named(name);
        if (!type) throw FormatError("no component is called so");
        if (!value.Is<Value::List>()) return Equip(node, *type, 0, value);
        size_t i = 0;
        for (auto& fields : value.As<Value::List>()) Equip(node, *type, i++, fields);
    }
    void Equip(Node& node, const PartType& type, size_t index, const Value& fields) {
        Component* part = nullptr;
        for (auto& c : node.Components()) {
            if (Parts::Of(*c) == &type && index-- == 0) part = c.get();
        }
        if (!part) {
            if (!type.make) throw FormatError("this type is abstract");
            auto made = type.make();
            part = made.get();
            node.Adopt(std::move(made), type.ticks);
        }
        _fills.push_back({_reader.root, &node, part, &type, &fields});
    }

    const Value& _tree;
    const Text& _name;
    const std::string _file;
    Site& _site;
    PartReader _reader;
    std::vector<Fill> _fills;
};

// ---- Templates ----

Ref<Template> Template::Parse(std::string_view json, Text name, Text archive) {
    auto made = Make<Template>();
    made->name = std::move(name);
    made->archive = std::move(archive);
    Within(FileOf(*made), [&] { made->_file = std::make_shared<Value>(ParseJson(json, true)); });
    made->_tree = made->_file.get();
    return made;
}

Ref<Asset> Template::Load(Archive& archive, std::string_view name) {
    auto json = archive.Read(Concat(name, ".json"));
    if (!json) return {};
    auto made = Parse(AsChars(*json), name, archive.name);
    return (*made->_tree)["$type"].None() ? made : nullptr;
}

Ref<Template> Template::Of(Node& live) {
    auto made = Make<Template>();
    made->name = live.name;
    made->_live = &live;
    return made;
}

Ref<Template> Template::Inner(std::string_view inner) const {
    auto& tree = (*_file)["templates"][inner];
    if (tree.None()) return {};
    auto made = Make<Template>(*this);
    made->name = inner;
    made->_tree = &tree;
    return made;
}

void Template::Check() const {
    Site site(Scene::Active());
    TreeBuilder(*this, site).BuildScene();
    for (auto& building : site.buildings) building.Discard();
    auto& inner = (*_tree)["templates"];
    if (inner.None()) return;
    for (auto& [name, tree] : inner.As<Value::Map>()) Inner(name)->Check();
}

Node& Template::Instantiate(Node* parent) const {
    if (!_tree) return Engine::Instantiate(*_live, parent);
    Site site(Scene::Active());
    return TreeBuilder(*this, site).Build(parent);
}

void Template::Fill(Scene& scene) const {
    Site site(scene);
    TreeBuilder(*this, site).BuildScene();
}

}
