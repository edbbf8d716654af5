/*
 * Turns parsed JSON into the fields of live objects, guided by type descriptions instead of code
 * for each type. Read picks the way by the kind of value and, for structs and lists, comes back to
 * itself through ReadFields and ReadList. References and calls are looked up from `currentNode`
 * and `root`, assets through the current template or an archive. Whatever doesn't fit throws a
 * FormatError, to which the callers add the field or index, so a message tells the way to the bad
 * value. What was written before the throw stays written.
 */
#include "engine/part_reader.h"

#include "base/json.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/theme.h"

namespace Engine {

// Fields that the map doesn't name keep the value they have, so the object must hold its defaults
// beforehand.
void PartReader::ReadFields(const PartType& type, void* object, const Value& fields) {
    if (fields.Is<Value::List>()) return ReadInOrder(type, object, fields.As<Value::List>());
    if (!fields.Is<Value::Map>()) throw FormatError("its fields belong in {…}");
    for (auto& [name, value] : fields.As<Value::Map>()) {
        if (name == "$type") continue;  // tells what kind of data the file holds
        WithErrorContext(name, [&] {
            auto* field = type.Field(name);
            if (!field) throw FormatError(Concat(type.name, " has no such field"));
            field->ChangeValue(object, [&](void* to) { Read(*field->type, to, value); });
        });
    }
    // Checks come after the loop, so that they see all given values together, whatever their order
    // in the map. A list never gets here: ReadInOrder runs the checks for it.
    for (auto& check : type.checks) check(object);
}

// The position alone decides which field a value goes to. With three fields, [1, 2] sets the first
// two and leaves the third as it was, while four values throw before anything changes.
void PartReader::ReadInOrder(const PartType& type, void* object, const Value::List& values) {
    if (values.size() > type.Fields().size()) {
        throw FormatError(Concat("it has only ", type.Fields().size(), " fields"));
    }
    for (size_t i = 0; i < values.size(); ++i) {
        auto& field = type.Fields()[i];
        WithErrorContext(field.name,
            [&] { field.ChangeValue(object, [&](void* to) { Read(*field.type, to, values[i]); }); });
    }
    for (auto& check : type.checks) check(object);
}

// `to` must point to an object of just the type that `type` describes, as the casts below aren't
// checked.
void PartReader::Read(const PartValueType& type, void* to, const Value& from) {
    switch (type.kind) {
        case PartKind::Plain: return FromJson(from, *type.plain, to, true);
        case PartKind::Any: *static_cast<Value*>(to) = from; return;
        case PartKind::Color:
            if (from.Is<Text>()) {
                auto color = ParseColor(from.As<Text>());
                if (!color) {
                    throw FormatError(
                        Concat("\"", from.As<Text>(), "\" is no colour: neither #rrggbb nor in theme.json"));
                }
                *static_cast<Color*>(to) = *color;
                return;
            }
            // A colour that isn't text is read as its floats: as a list, a map or one number for
            // all.
            [[fallthrough]];
        case PartKind::Floats: return ReadFloats(type, static_cast<float*>(to), from);
        case PartKind::Node:
        case PartKind::Part: return ReadReference(type, to, from);
        case PartKind::Asset: return ReadAsset(type, to, from);
        case PartKind::Struct: return ReadFields(type.type(), to, from);
        case PartKind::List: return ReadList(type, to, from);
        case PartKind::Event: {
            auto& event = *static_cast<ScreenCalls*>(to);
            // The new calls replace the old ones instead of joining them.
            event.calls.clear();
            if (!from.Is<Value::List>()) {
                event.calls.push_back(ReadCall(from, event.hasValue));
            } else {
                for (auto& call : from.As<Value::List>()) {
                    event.calls.push_back(ReadCall(call, event.hasValue));
                }
            }
        }
    }
}

// For floats named x, y and z, [1, 2, 3] sets each, {"y": 2} gives 0, 2, 0, and 5 gives 5, 5, 5.
void PartReader::ReadFloats(const PartValueType& type, float* to, const Value& from) {
    size_t count = type.floats.size();
    if (from.Is<Value::List>()) {
        auto& list = from.As<Value::List>();
        if (list.size() != count) throw FormatError(Concat(count, " numbers belong here, not ", list.size()));
        for (size_t i = 0; i < count; ++i) to[i] = list[i].To<float>();
    } else if (from.Is<Value::Map>()) {
        // Unlike in ReadFields, what the map leaves out becomes 0 and doesn't keep its old value.
        std::fill_n(to, count, 0.f);
        for (auto& [name, value] : from.As<Value::Map>()) {
            auto at = std::ranges::find(type.floats, name.View());
            if (at == type.floats.end()) throw FormatError(Concat("there is no \"", name, "\" in it"));
            to[at - type.floats.begin()] = value.To<float>();
        }
    } else {
        std::fill_n(to, count, from.To<float>());
    }
}

void PartReader::ReadList(const PartValueType& type, void* to, const Value& from) {
    if (!from.Is<Value::List>()) throw FormatError("a list belongs here: […]");
    auto& list = from.As<Value::List>();
    // Emptied first, so that no old element survives: ReadFields would keep those of its fields
    // that the new value doesn't name.
    type.resize(to, 0);
    type.resize(to, list.size());
    for (size_t i = 0; i < list.size(); ++i) {
        // Bools are set by index, since a packed vector of bools has no address to give for a
        // single one.
        if (type.setBool) {
            type.setBool(to, i, list[i].To<bool>());
        } else {
            WithErrorContext(
                [&] { return Concat('[', i, ']'); }, [&] { Read(*type.element, type.at(to, i), list[i]); });
        }
    }
}

// ---- References ----

Node& PartReader::FindNode(std::string_view path) const {
    if (!root) throw FormatError("data can't refer to nodes");
    auto missing = [&]() -> FormatError {
        return FormatError(Concat("there is no node \"", path, "\" seen from ", currentNode->Path()));
    };
    // A name is looked for in the whole tree below `root`, wherever `currentNode` is. All matches
    // are gathered, because a name that occurs twice must be refused.
    if (path.starts_with('#')) {
        auto name = path.substr(1);
        std::vector<Node*> matches;
        root->Walk([&](Node& node) {
            if (node.name == name) matches.push_back(&node);
            return true;
        });
        if (matches.empty()) throw missing();
        if (matches.size() > 1) {
            throw FormatError(
                Concat("there are ", matches.size(), " nodes named \"", name, "\": say which with a path"));
        }
        return *matches[0];
    }
    // Must be asked before the single slash below, which such a path starts with too. It searches
    // the scene, so it can reach beyond `root`.
    if (path.starts_with("//")) {
        if (Node* found = currentNode->scene->Find(path.substr(2))) return *found;
        throw missing();
    }
    Node* node = path.starts_with('/') ? root : currentNode;
    // Skips one leading slash, if there is one. An empty path gives `currentNode`, and "/" gives
    // `root`.
    for (auto rest = path.substr(path.starts_with('/')); node && !rest.empty();) {
        auto step = rest.substr(0, rest.find('/'));
        // The last step has no slash behind it, hence the minimum: "a/b" loses 2 characters, then
        // 1.
        rest.remove_prefix(std::min(step.size() + 1, rest.size()));
        if (step == "..") {
            // A path can't climb out of `root`: the null ends the loop and counts as missing.
            node = node == root ? nullptr : node->Parent();
        } else if (step != ".") {
            node = node->Find(step);
        }
    }
    if (!node) throw missing();
    return *node;
}

// Without a colon only the node is meant, and the component is null. ":Type" has an empty path, so
// it means a component of `currentNode`. If the node has several of that type, the first one
// counts.
std::pair<Node*, Component*> PartReader::FindReference(std::string_view reference) const {
    auto colon = reference.find(':');
    Node& node = FindNode(reference.substr(0, colon));
    if (colon == reference.npos) return {&node, nullptr};
    auto name = reference.substr(colon + 1);
    auto* type = Parts::TypeNamed(name);
    if (!type) throw FormatError(Concat("no component is called ", name));
    for (auto& part : node.Components()) {
        if (Parts::TypeOf(*part) == type) return {&node, part.get()};
    }
    throw FormatError(Concat("node ", node.Path(), " has no ", name));
}

void PartReader::ReadReference(const PartValueType& type, void* to, const Value& from) {
    if (from.None()) {
        // An explicit null clears the field, whereas leaving the field out keeps it.
        type.setReference(to, nullptr, nullptr);
        return;
    }
    auto reference = from.As<Text>();
    auto [node, part] = FindReference(reference);
    if (!type.setReference(to, node, part)) {
        throw FormatError(Concat("\"", reference, "\" is not what this field refers to"));
    }
}

Ref<Asset> PartReader::FindAsset(const AssetType& type, std::string_view address) const {
    Ref<Asset> found;
    // Templates inside the current one come first, so they hide others with the same address.
    if (currentTemplate && &type == &Archive::TypeOf(typeid(Template))) {
        found = currentTemplate->InnerTemplate(address);
    }
    if (found) return found;
    // An address with a slash is looked up among all assets, one without only in the archive being
    // read.
    if (address.find('/') != address.npos) {
        found = Assets::Load(type, address);
    } else if (auto own = Archive::Named(archive)) {
        found = own->Load(type, address);
    }
    if (!found) {
        throw FormatError(Concat("there is no ", type.name, " \"", address, "\"",
            address.find('/') == address.npos ? " in " + archive.Str() : ""));
    }
    return found;
}

void PartReader::ReadAsset(const PartValueType& type, void* to, const Value& from) {
    Ref<Asset> asset;
    if (from.Is<Value::Map>()) {
        asset = Template::Of(FindNode(from["node"].As<Text>()));
    } else if (!from.None()) {
        asset = FindAsset(type.asset(), from.As<Text>());
    }
    // A refusal only matters if there is an asset: null is passed on without complaint.
    if (!type.setAsset(to, asset) && asset) {
        throw FormatError("a template made from a node is not what this field refers to");
    }
}

ScreenCalls::Call PartReader::ReadCall(const Value& from, bool eventHasValue) {
    auto& call = from.Is<Value::Map>() ? from["call"] : from;
    auto& arg = from["arg"];
    std::string_view text = call.As<Text>();
    // The last dot counts, since paths may hold dots too: "../a:Menu.Open" splits into "../a:Menu"
    // and "Open".
    auto dot = text.rfind('.');
    // Without a colon, find gives npos, which is greater than any dot's position, so "../a" is
    // refused here as well.
    if (dot == text.npos || text.find(':') > dot) {
        throw FormatError(Concat("\"", text, "\" is no call like \"path:Type.Method\""));
    }
    // Never null: the text before the dot holds a colon, and then FindReference returns a
    // component or throws.
    auto* target = FindReference(text.substr(0, dot)).second;
    auto* method = Parts::TypeOf(*target)->Method(text.substr(dot + 1));
    if (!method) throw FormatError(Concat("\"", text, "\": there is no such method"));
    // The value may come from the call itself or from the event, but one of them must have it.
    if (method->takesValue && arg.None() && !eventHasValue) {
        throw FormatError(Concat("\"", text, "\" needs a value: {\"call\": …, \"arg\": …}"));
    }
    return {target, method, arg};
}

// ---- Data ----

bool ReadData(Archive& archive, std::string_view asset, const PartType& type, Asset& to) {
    // Returns false, with `to` untouched, if there is no such file or its "$type" names another
    // type. Bad JSON or bad fields throw instead, with the file's path.
    auto file = Concat(asset, ".json");
    auto bytes = archive.Read(file);
    if (!bytes) return false;
    bool isOfType = false;
    WithErrorContext([&] { return archive.PathOf(file); },
        [&] {
            auto fields = ParseJson(AsChars(*bytes), true);
            isOfType = fields["$type"].ToText() == type.name;
            if (isOfType) PartReader(archive.name).ReadFields(type, &to, fields);
        });
    return isOfType;
}

}
