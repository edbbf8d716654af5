#include "framework/shell/screen_check.h"

#include "engine/node_references.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observer.h"
#include "framework/binders/touch_binder.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/popup.h"

namespace Harbix {

namespace {

template <class T>
const T* FieldOf(const Component& part, std::string_view name) {
    const auto* type = Parts::TypeOf(part);
    const auto* field = type ? type->Field(name) : nullptr;
    return field ? static_cast<const T*>(field->ValueOf(&part)) : nullptr;
}

bool IsNamed(const Component& part, std::string_view type) {
    const auto* known = Parts::TypeOf(part);
    return known && known->name == type;
}

bool HasPlaceholder(const Text& key) {
    return EnglishText(key).Or("").View().find("{0") != std::string_view::npos;
}

// Finds texts with {0} that get no value.
void CheckTextValues(const Node& node, const Component& part) {
    if (!IsNamed(part, "TextBinder")) return;
    const Text key = *FieldOf<Text>(part, "LocalizationKey");
    if (!HasPlaceholder(key) || FieldOf<Observer>(part, "_params")->HasObservable()) return;
    throw FormatError(Concat(node.Path(), ": players would see {0}, because the text ", key,
        " needs a value, and _params doesn't name one"));
}

// Finds titles of popups with {0}, which only a popup's own class can fill.
void CheckTitle(const Component& part) {
    const auto* popup = dynamic_cast<const PopupContent*>(&part);
    if (!popup) return;
    const Text key = *FieldOf<Text>(part, "titleLocalizationKey");
    if (HasPlaceholder(key)) {
        throw FormatError(Concat("titleLocalizationKey: the text ", key,
            " has a place for a value, {0}, but titles have no values. Choose a text without one"));
    }
}

// Finds binders of which somebody has removed a state, but not what belongs to it. All later states would get
// what belongs to their neighbours.
void CheckStates(const Node& node, const Component& part) {
    const auto* type = Parts::TypeOf(part);
    const auto* options = type ? type->Field("_properties") : nullptr;
    const auto* states = FieldOf<std::vector<Value>>(part, "_states");
    if (!options || !options->type->count || !states || states->empty()) return;
    const size_t count = options->type->count(options->ValueOf(&part));
    if (count == states->size()) return;
    throw FormatError(Concat(node.Path(), ": ", type->name, ": _properties has ", count, " entries for the ",
        states->size(), " _states. Each state needs its own, in the same order"));
}

// Finds popups that nobody can close.
void CheckWayOut(const Node& node, const Component& part) {
    if (!dynamic_cast<const PopupContent*>(&part)) return;
    auto isOn = [&](const char* field) { return *FieldOf<bool>(part, field); };
    const bool closesWithClick =
        isOn("isAcceptButtonVisible") || isOn("isCancelButtonVisible") || !isOn("disableCloseFromBlackout");
    const bool hasOwnButton = !node.GetInChildren<TouchManager>(/*inactiveToo=*/true).empty();
    if (closesWithClick || hasOwnButton) return;
    throw FormatError(
        "nobody can close this popup: isAcceptButtonVisible and isCancelButtonVisible are false, "
        "disableCloseFromBlackout is true, and it has no button of its own");
}

// Finds buttons that can't be clicked, or do nothing.
void CheckButton(const Node& node, const Component& part) {
    if (dynamic_cast<const TouchBinder*>(&part) && !node.Get<TouchManager>()) {
        throw FormatError(
            Concat(node.Path(), ": nobody can click this, because \"TouchManager\": {} is missing"));
    }
    const auto* action = FieldOf<Observer>(part, "_onClickObserver");
    if (IsNamed(part, "TouchManagerClickBinder") && !action->HasObservable()) {
        throw FormatError(Concat(node.Path(), ": a click does nothing, because _onClickObserver is missing"));
    }
}

// Returns the nodes that components elsewhere refer to, and that clips switch on.
std::set<const Node*> ShownNodesOf(const Node& root) {
    std::set<const Node*> shown;
    root.Walk([&](Node& node) {
        for (auto& part : node.Components()) {
            ForEachReference(*part, [&](const Node* target, bool) {
                // A node that is switched off can't switch itself on.
                if (target && !node.IsBelow(*target)) shown.insert(target);
            });
            for (auto& clip : ClipsOf(*part)) {
                for (auto& track : clip->tracks) {
                    if (!track.field) shown.insert(node.Find(track.path));
                }
            }
        }
        return true;
    });
    return shown;
}

}

// Finds copied nodes that never appear. Their name leads to the first node of this name, so only that one is
// switched on.
static void CheckCopy(const Node& node, const Node& root) {
    if (node.ActiveSelf() || &node == &root) return;
    for (Node* sibling : node.Parent()->Children()) {
        if (sibling == &node) return;
        if (sibling->name != node.name) continue;
        const auto shown = ShownNodesOf(root);
        if (shown.contains(sibling) && !shown.contains(&node)) {
            throw FormatError(Concat(node.Path(),
                ": there are two of this name, and only the first one ever "
                "appears. Give this one its own name, or remove its \"active\": false"));
        }
    }
}

// Finds two switches for the same node, of which one was probably copied.
static void CheckSwitches(const Node& node) {
    std::set<const Node*> targets;
    for (auto& part : node.Components()) {
        if (!IsNamed(*part, "ActiveStateBinder")) continue;
        const Node* target = FieldOf<Weak<Node>>(*part, "_target")->Get();
        if (!target || targets.insert(target).second) continue;
        throw FormatError(Concat(node.Path(), ": two ActiveStateBinders have the _target ", target->name,
            ", so each undoes what the other one does"));
    }
}

// Finds pages that were copied with their state, so that two appear at once in the same place. A layer that
// somebody has added to a page has another name.
static void CheckPages(const Node& node) {
    std::set<std::string> pages;
    for (Node* child : node.Children()) {
        for (auto& part : child->Components()) {
            if (!IsNamed(*part, "RevealBinder") || !child->Rect()) continue;
            const auto& source = *FieldOf<Observer>(*part, "_dataSource");
            if (!source.IsValue<int>()) continue;  // only the numbers of pages exclude each other
            std::string place = Concat(child->name, ' ', source.PropertyName());
            for (auto& state : *FieldOf<std::vector<Value>>(*part, "_states"))
                place += Concat(' ', state.ToText());
            const Vec2 offset = child->Rect()->anchoredPosition, size = child->Rect()->sizeDelta;
            place += Concat(' ', offset.x, ' ', offset.y, ' ', size.x, ' ', size.y);
            const bool isNew = pages.insert(place).second;
            if (isNew) continue;
            throw FormatError(Concat(node.Path(), ": two pages called ", child->name,
                " appear at once in the same place, because their RevealBinders have the same _states. Give each "
                "page its own number"));
        }
    }
}

void CheckScreen(const Node& root) {
    root.Walk([](const Node& node) {
        for (auto& part : node.Components()) CheckStates(node, *part);
        return true;
    });
    // Without a view model, the file is only a part of others, which give it its values.
    if (!root.Get<ObservableBehaviour>()) return;
    root.Walk([&](const Node& node) {
        for (auto& part : node.Components()) {
            CheckTextValues(node, *part);
            CheckTitle(*part);
            CheckWayOut(node, *part);
            CheckButton(node, *part);
        }
        CheckCopy(node, root);
        CheckSwitches(node);
        CheckPages(node);
        return true;
    });
}

}
