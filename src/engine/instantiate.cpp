// Makes copies of nodes, with everything below them.
#include "engine/lifecycle.h"
#include "engine/parts.h"
#include "engine/scene.h"
#include "engine/template.h"

namespace Engine {

namespace {

// Works in two passes: CopyTree makes the nodes and parts and notes which copy belongs to which
// original, then CopyFields fills in the parts. The order is needed because a part may refer to
// one further down the tree, whose copy must exist before the reference can be redirected. The
// maps keep their entries, so use a new Copier for each copy.
class Copier {
public:
    Node& Copy(Node& original, Node* parent, bool keepLocal) {
        Node& root = Node::New(original.name, parent, original.Rect());
        // This is a member and not a local variable, so it lasts until the Copier is destroyed,
        // after the fields have been filled in.
        _building.emplace(root);
        CopyTree(original, root);
        if (!keepLocal) {
            // CopyTree took over the local values, which mean another place under another parent.
            // Only rotation and position are corrected; the scale stays the local one.
            root.Place().SetWorldRotation(original.Place().WorldRotation());
            root.Place().SetWorldPosition(original.Place().WorldPosition());
        }
        for (auto& [from, to] : _copiedParts) {
            CopyFields(*Parts::TypeOf(*from), to, from);
        }
        return root;
    }

private:
    void CopyTree(Node& original, Node& copy) {
        _copyOfNode[&original] = &copy;
        copy.tag = original.tag;
        copy.layer = original.layer;
        copy.SetActive(original.ActiveSelf());
        CopyPlace(original, copy);
        for (auto& part : original.Components()) {
            auto* type = Parts::TypeOf(*part);
            if (!type) {
                throw InvalidOperation(
                    Concat(original.Path(), ": ", TypeName(*part), " is not registered: it can't be copied"));
            }
            auto made = type->make();
            // The pointers are noted before the part is moved into the node. They stay good,
            // because the move passes on the ownership but not the object.
            _copiedParts.push_back({part.get(), made.get()});
            _copyOfPart[part.get()] = made.get();
            copy.AddComponent(std::move(made), type->ticks);
        }
        for (size_t i = 0; i < original.ChildCount(); ++i) {
            Node& child = original.Child(i);
            CopyTree(child, Node::New(child.name, &copy, child.Rect()));
        }
    }

    static void CopyPlace(Node& original, Node& copy) {
        copy.Place().rotation = original.Place().rotation;
        copy.Place().scale = original.Place().scale;
        if (auto* from = original.Rect()) {
            auto& to = *copy.Rect();
            to.pivot.SetSilently(from->pivot);
            // For a rectangle, the anchors and offsets decide where it is, so `position` is copied
            // only for nodes without one.
            to.SetEdges(from->anchorMin, from->anchorMax, from->offsetMin, from->offsetMax);
        } else {
            copy.Place().position = original.Place().position;
        }
    }

    void CopyFields(const PartType& type, void* to, const void* from) {
        for (auto& field : type.Fields()) {
            // Assigning and redirecting happen within one change, so the field isn't left pointing
            // into the original between two changes.
            field.ChangeValue(to, [&](void* value) {
                field.type->assign(value, field.ValueOf(from));
                RedirectReferences(*field.type, value);
            });
        }
    }

    // If a field refers to something that was copied, too, makes it refer to the copy.
    void RedirectReferences(const PartValueType& type, void* value) {
        switch (type.kind) {
            case PartKind::Node:
            case PartKind::Part: {
                auto [node, part] = type.getReference(value);
                // What lies outside the copied tree isn't in the map, and neither is null, so such
                // references stay as they are. For example, a button's reference to its own label
                // leads to the copied label, but one to a node elsewhere in the scene is shared.
                if (auto copy = _copyOfNode.find(node); copy != _copyOfNode.end()) {
                    type.setReference(value, copy->second, part ? _copyOfPart[part] : nullptr);
                }
                return;
            }
            case PartKind::Asset:
                // Other assets are shared between original and copy. Only a template that stands
                // for a live node inside the copied tree has to change.
                if (&type == &partValueType<Ref<Template>>) {
                    auto& templateRef = *static_cast<Ref<Template>*>(value);
                    if (auto copy = _copyOfNode.find(templateRef ? templateRef->LiveNode() : nullptr);
                        copy != _copyOfNode.end()) {
                        templateRef = Template::Of(*copy->second);
                    }
                }
                return;
            case PartKind::Struct:
                for (auto& field : type.type().Fields()) {
                    field.ChangeValue(value, [&](void* inner) { RedirectReferences(*field.type, inner); });
                }
                return;
            case PartKind::List:
                // Without `at` the elements can't be reached, and the list stays as it was
                // assigned.
                for (size_t i = 0; type.at && i < type.count(value); ++i) {
                    RedirectReferences(*type.element, type.at(value, i));
                }
                return;
            case PartKind::Event:
                for (auto& call : static_cast<ScreenCalls*>(value)->calls) {
                    // Calls to parts outside the tree keep their target.
                    if (auto copy = _copyOfPart.find(call.target.Get()); copy != _copyOfPart.end()) {
                        call.target = copy->second;
                    }
                }
                return;
            default: return;
        }
    }

    std::optional<Lifecycle::Building> _building;
    std::unordered_map<const Node*, Node*> _copyOfNode;
    std::unordered_map<const Component*, Component*> _copyOfPart;
    std::vector<std::pair<Component*, Component*>> _copiedParts;
};

}

Node& Instantiate(Node& original, Node* parent, bool keepLocal) {
    return Copier().Copy(original, parent, keepLocal);
}

}
