// Defines simple binders in one statement each. Such a binder passes a value of a view model to a component.
// The strings are the names that screen files use. The lambda sets the value; its parameters give the types
// of the component and the value, and it can't capture anything.
//
//   Follows("SortingOrderBinder", "_dataSource", "_control",
//           [](Renderer& renderer, int order) { renderer.sortingOrder = order; });
//   Switches("EnableRendererStateBinder", "_target",
//            [](Renderer& renderer, bool on) { renderer.enabled = on; });
//   Chooses("ImageSpriteStateBinder", {"_target", "_activeSprite", "_inactiveSprite", "_ignoreInactive"},
//           [](Image& image, const Ref<Sprite>& sprite) { image.sprite = sprite; });
//   Selects("MultipleSpriteStatesBinder", "_target",
//           Sets{"Sprite",
//                [](SpriteRenderer& renderer, const Ref<Sprite>& sprite) { renderer.sprite = sprite; }},
//           Sets{"Color", [](SpriteRenderer& renderer, Color color) { renderer.color = color; }});
//
// Unless the screen file names another component, the binder changes the one on its own node.
#pragma once
#include "framework/binders/state_binder_base.h"

namespace Harbix {

// ---- The types of a lambda's parameters ----

template <class F>
struct Setter : Setter<decltype(&F::operator())> {};
template <class F, class T, class V>
struct Setter<void (F::*)(T&, V) const> {
    using Target = T;
    using Value = std::decay_t<V>;
};
template <class F>
using TargetOf = typename Setter<F>::Target;
template <class F>
using ValueOf = typename Setter<F>::Value;

// The field names of a binder in screen files. Each lambda has a type of its own, so each binder has, too.
template <class F>
inline std::array<std::string_view, 4> namesOf;

// ---- A binder with a target ----

// A base for binders that change a component, the target. Screen files may name the target. Otherwise it is
// the component of type T on the binder's own node.
template <class Base, class T>
class WithTarget : public Base {
protected:
    Weak<T> _target;

    static void Describe(PartFields& f, std::string_view name) {
        Base::Describe(f);
        f.Field(name, &WithTarget::_target);
        f.Check(&WithTarget::CheckTarget);
    }
    void OnStarted() override {
        if (!_target) _target = FindOnNode();
        Base::OnStarted();
    }

private:
    T* FindOnNode() const {
        if constexpr (std::same_as<T, Node>) {
            return this->node;
        } else if constexpr (std::derived_from<T, Transform>) {
            return dynamic_cast<T*>(this->Place());
        } else if constexpr (std::same_as<T, Component>) {
            return nullptr;  // any component would fit, so the screen file must name one
        } else {
            return this->node->template Get<T>();
        }
    }
    void CheckTarget() const {
        if (!_target && !FindOnNode()) {
            throw FormatError(Concat("it needs a target; its own node has no ", TypeName(typeid(T))));
        }
    }
};

// ---- Follows: passes on each value ----

template <class... F>  // a lambda for each type that the value may have
class Follower final : public WithTarget<Component, TargetOf<std::tuple_element_t<0, std::tuple<F...>>>> {
    using Base = WithTarget<Component, TargetOf<std::tuple_element_t<0, std::tuple<F...>>>>;

public:
    static void Describe(PartFields& f) {
        f.Field(namesOf<Follower>[0], &Follower::_source);
        Base::Describe(f, namesOf<Follower>[1]);
    }

private:
    void OnStarted() override {
        Base::OnStarted();
        (BindSource<F>(), ...);
    }
    template <class Set>
    void BindSource() {
        _source.template Bind<ValueOf<Set>>([this](const ValueOf<Set>& value) {
            if (auto* target = this->_target.Get()) Set{}(*target, value);
        });
    }
    ObserverOf<ValueOf<F>...> _source;
};

template <class... F>
void Follows(std::string_view part, std::string_view source, std::string_view target, F...) {
    namesOf<Follower<F...>> = {source, target};
    Parts::Register<Follower<F...>>(part);
}

// ---- Switches: on or off ----

template <class F>
class Switcher final : public WithTarget<StateBinderBase, TargetOf<F>> {
    using Base = WithTarget<StateBinderBase, TargetOf<F>>;

public:
    static void Describe(PartFields& f) { Base::Describe(f, namesOf<F>[0]); }

private:
    void OnBind(bool state) override {
        if (auto* target = this->_target.Get()) F{}(*target, state);
    }
};

template <class F>
void Switches(std::string_view part, std::string_view target, F) {
    namesOf<F> = {target};
    Parts::Register<Switcher<F>>(part);
}

// ---- Chooses: one of two values ----

template <class F>
class Chooser final : public WithTarget<StateBinderBase, TargetOf<F>> {
    using Base = WithTarget<StateBinderBase, TargetOf<F>>;

public:
    static void Describe(PartFields& f) {
        auto& [target, active, inactive, ignoreInactive] = namesOf<F>;
        Base::Describe(f, target);
        f.Field(active, &Chooser::_active);
        f.Field(inactive, &Chooser::_inactive);
        f.Field(ignoreInactive, &Chooser::_ignoreInactive);
    }

private:
    void OnBind(bool state) override {
        auto* target = this->_target.Get();
        if (target && (state || !_ignoreInactive)) F{}(*target, state ? _active : _inactive);
    }
    ValueOf<F> _active{}, _inactive{};
    bool _ignoreInactive = false;  // true: the inactive value is never set
};

template <class F>
void Chooses(
    std::string_view part, std::array<std::string_view, 4> targetActiveInactiveAndIgnoreInactive, F) {
    namesOf<F> = targetActiveInactiveAndIgnoreInactive;
    Parts::Register<Chooser<F>>(part);
}

// ---- Selects: one of several options ----

// One property of the options. If the options have only this one, `exposedProperties` needn't list it.
template <class F>
struct Sets {
    std::string_view name;
    F set;
};
template <class F>
Sets(const char*, F) -> Sets<F>;

// The values of one option: one for each lambda.
template <class... F>
struct OptionOf {
    static void Describe(PartFields&) {}
};
template <class First, class... Rest>
struct OptionOf<First, Rest...> : OptionOf<Rest...> {
    ValueOf<First> value{};
    static void Describe(PartFields& f) {
        f.Field(namesOf<First>[0], &OptionOf::value);
        OptionOf<Rest...>::Describe(f);
    }
    void Apply(TargetOf<First>& target, Callee<bool(std::string_view)> exposes) const {
        if (exposes(namesOf<First>[0])) First{}(target, value);
        if constexpr (sizeof...(Rest) > 0) OptionOf<Rest...>::Apply(target, exposes);
    }
};

template <class First, class... Rest>
class Selector final
    : public WithTarget<MultipleStatesBinderBase<OptionOf<First, Rest...>>, TargetOf<First>> {
    using Base = WithTarget<MultipleStatesBinderBase<OptionOf<First, Rest...>>, TargetOf<First>>;

public:
    static void Describe(PartFields& f) { Base::Describe(f, namesOf<Selector>[0]); }

private:
    void Bind(int i) override {
        auto* target = this->_target.Get();
        if (target) {
            this->_properties[size_t(i)].Apply(
                *target, [&](std::string_view name) { return sizeof...(Rest) == 0 || this->Exposes(name); });
        }
    }
};

template <class... F>
void Selects(std::string_view part, std::string_view target, Sets<F>... properties) {
    ((namesOf<F> = {properties.name}), ...);
    namesOf<Selector<F...>> = {target};
    Parts::Register<Selector<F...>>(part);
}

}
