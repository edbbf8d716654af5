/*
 * Walks the reflected fields of a component down to the nodes they refer to, and gathers a
 * component's clips. ForEachReference hands each field to ForEachReferenceIn, which calls itself
 * for the members of structs and lists.
 */
#include "engine/node_references.h"

#include "engine/animator.h"
#include "engine/template.h"

namespace Engine {

static void ForEachReferenceIn(
    const PartValueType& type, const void* value, const Function<void(Node* node, bool isWhole)>& use) {
    if (type.kind == PartKind::Node || type.kind == PartKind::Part) {
        use(type.getReference(value).first, /*isWhole=*/type.kind == PartKind::Node);
    } else if (type.kind == PartKind::Struct) {
        for (auto& field : type.type().Fields()) ForEachReferenceIn(*field.type, field.ValueOf(value), use);
    } else if (type.kind == PartKind::List && type.at) {
        for (size_t i = 0; i < type.count(value); ++i) {
            ForEachReferenceIn(*type.element, type.at(const_cast<void*>(value), i), use);
        }
    } else if (&type == &partValueType<Ref<Template>>) {
        // The address of the type's descriptor tells that this is a Ref<Template>. A template
        // without a live node isn't reported, unlike an empty Node field, which gives null.
        const auto& copied = *static_cast<const Ref<Template>*>(value);
        if (copied && copied->LiveNode()) use(copied->LiveNode(), /*isWhole=*/true);
    }
}

void ForEachReference(const Component& part, const Function<void(Node* node, bool isWhole)>& use) {
    const auto* type = Parts::TypeOf(part);
    if (!type) return;
    for (auto& field : type->Fields()) ForEachReferenceIn(*field.type, field.ValueOf(&part), use);
}

std::vector<Ref<Clip>> ClipsOf(const Component& part) {
    std::vector<Ref<Clip>> clips;
    if (auto* player = dynamic_cast<const ClipPlayer*>(&part)) clips = player->clips;
    auto* animator = dynamic_cast<const Animator*>(&part);
    if (animator && *animator->graph) {
        for (auto& layer : (*animator->graph)->layers) {
            for (auto& state : layer.states) clips.push_back(state.clip);
        }
    }
    // States without a clip are dropped, but a clip used by two states stays twice.
    std::erase(clips, nullptr);
    return clips;
}

}
