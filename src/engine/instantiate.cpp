// Makes copies of nodes, with everything below them.
#include "engine/lifecycle.h"
#include "engine/parts.h"
#include "engine/scene.h"
#include "engine/template.h"

namespace Engine {

namespace {

class Copier {
public:
    Node& Copy(Node& live, Node* parent, bool keepLocal) {
        Node& root = Node::New(live.name, parent, live.Rect());
        _building.emplace(root);
        CopyTree(live, root);
        if (!keepLocal) {
            root.Place().SetWorldRotation(live.Place().WorldRotation());
            root.Place().SetWorldPosition(live.Place().WorldPosition());
        }
        for (auto& [from, to] : _parts) {
            CopyFields(*Parts::Of(*from), to, from);
        }
        return root;
    }

private:
    void CopyTree(Node& live, Node& copy) {
        _nodes[&live] = &copy;
        copy.tag = live.tag;
        copy.layer = live.layer;
        copy.SetActive(live.ActiveSelf());
        CopyPlace(live, copy);
        for (auto& part : live.Components()) {
            auto* type = Parts::Of(*part);
            if (!type) {
                throw InvalidOperation(
                    Concat(live.Path(), ": ", TypeName(*part), " is not registered: it can't be copied"));
            }
            auto made = type->make();
            _parts.push_back({part.get(), made.get()});
            _partOf[part.get()] = made.get();
            copy.Adopt(std::move(made), type->ticks);
        }
        for (size_t i = 0; i < live.ChildCount(); ++i) {
            Node& child = live.Child(i);
            CopyTree(child, Node::New(child.name, &copy, child.Rect()));
        }
    }

    static void CopyPlace(Node& live, Node& copy) {
        copy.Place().rotation = live.Place().rotation;
        copy.Place().scale = live.Place().scale;
        if (auto* from = live.Rect()) {
            auto& to = *copy.Rect();
            to.pivot.Store(from->pivot);
            to.SetEdges(from->anchorMin, from->anchorMax, from->offsetMin, from->offsetMax);
        } else {
            copy.Place().position = live.Place().position;
        }
    }

    void CopyFields(const PartType& type, void* to, const void* from) {
        for (auto& field : type.Fields()) {
            field.Change(to, [&](void* value) {
                field.type->assign(value, field.Look(from));
                Redirect(*field.type, value);
            });
        }
    }

    // If a field refers to something that was copied, too, makes it refer to the copy.
    void Redirect(const PartValue& type, void* value) {
        switch (type.kind) {
            case PartKind::Node:
            case PartKind::Part: {
                auto [node, part] = type.referred(value);
                if (auto copy = _nodes.find(node); copy != _nodes.end()) {
                    type.refer(value, copy->second, part ? _partOf[part] : nullptr);
                }
                return;
            }
            case PartKind::Asset:
                if (&type == &partValue<Ref<Template>>) {
                    auto& row = *static_cast<Ref<Template>*>(value);
                    if (auto copy = _nodes.find(row ? row->Live() : nullptr); copy != _nodes.end()) {
                        row = Template::Of(*copy->second);
                    }
                }
                return;
            case PartKind::Struct:
                for (auto& field : type.type().Fields()) {
                    field.Change(value, [&](void* inner) { Redirect(*field.type, inner); });
                }
                return;
            case PartKind::List:
                for (size_t i = 0; type.at && i < type.count(value); ++i) {
                    Redirect(*type.element, type.at(value, i));
                }
                return;
            case PartKind::Event:
                for (auto& call : static_cast<ScreenCalls*>(value)->calls) {
                    if (auto copy = _partOf.find(call.target.Get()); copy != _partOf.end()) {
                        call.target = copy->second;
                    }
                }
                return;
            default: return;
        }
    }

    std::optional<Lifecycle::Building> _building;
    std::unordered_map<const Node*, Node*> _nodes;
    std::unordered_map<const Component*, Component*> _partOf;
    std::vector<std::pair<Component*, Component*>> _parts;
};

}

Node& Instantiate(Node& live, Node* parent, bool keepLocal) {
    return Copier().Copy(live, parent, keepLocal);
}

}
