/*
 * Resolves a view's link, a view model and a field name, to an observable, and attaches the view's
 * handler to it. Loading checks the link and refuses a bad one with a message that names the
 * choices. Later calls go through FindObservable and a cast to the type they need, and do nothing
 * if either fails. The handler lives in a single connection, so replacing that connection is what
 * ends the listening.
 */
#include "framework/mvvm/observer.h"

namespace Harbix {

void Observer::Describe(PartFields& f) {
    f.Field("vm", &Observer::_target);
    f.Field("field", &Observer::_propertyName);
    f.Check(&Observer::CheckLoaded);
}

void Observer::CheckLoaded() const {
    // The cached observable may be the template's: a screen
    // file can override the fields of its template.
    _observable = nullptr;
    if (!_target && _propertyName.Empty()) return;  // the screen doesn't use this observer
    if (!_target) {
        throw FormatError(
            Concat("whose \"", _propertyName, "\"? Say it: {\"vm\": \"path:Type\", \"field\": …}"));
    }
    if (FindObservable()) return;
    // The message lists what the view model does offer, such as: has no field "_scor" but _score
    // _name.
    std::string fieldNames;
    for (auto& field : _target->Binder().GetObservables()) fieldNames += Concat(' ', field.name);
    throw FormatError(Concat(TypeName(*_target), " has no field \"", _propertyName, "\" but", fieldNames));
}

// Call this only when FindObservable has a result, because both the target and the observable are
// dereferenced for the message.
void Observer::ThrowWrongType(std::initializer_list<const std::type_info*> expectedTypes) const {
    std::string types;
    for (auto* type : expectedTypes) types += Concat(types.empty() ? "" : ", ", TypeName(*type));
    throw FormatError(Concat(TypeName(*_target), "'s ", _propertyName, " is ", TypeName(*FindObservable()),
        "; what fits here: ", types));
}

// Only names are checked against the enumeration; numbers and bools pass as they are. If PROUD is
// 5 in the observed enumeration, "PROUD" gives 5, true gives 1 and 7 stays 7.
int Observer::StateOf(const Value& state) const {
    if (state.Is<bool>()) return state.As<bool>();
    if (!state.Is<Text>()) return state.To<int>();
    auto* value = As<ObservableValue>();
    auto* names = value ? value->EnumNames() : nullptr;
    // This also covers an observer that is linked to no value at all, such as one for an event or
    // a list.
    if (!names) {
        throw FormatError(Concat(
            "\"", state.As<Text>(), "\" needs an enumeration with names; ", _propertyName, " is none"));
    }
    if (auto number = names->ValueOf(state.As<Text>())) return int(*number);
    std::string memberNames;
    for (auto& member : names->Members()) memberNames += Concat(' ', member.name);
    throw FormatError(Concat(names->Type(), " has no \"", state.As<Text>(), "\" but", memberNames));
}

std::vector<int> Observer::StatesOf(const std::vector<Value>& states) const {
    std::vector<int> numbers;
    for (auto& state : states) numbers.push_back(StateOf(state));
    return numbers;
}

Observer& Observer::operator=(const Observer& other) {
    // The old handler belongs to the old observable, so it ends here. Even assigning an observer
    // to itself drops its handler.
    _binding = {};
    _target = other._target;
    _propertyName = other._propertyName;
    // Without this, FindObservable would go on returning the observable of the previous target.
    _observable = nullptr;
    return *this;
}

ObservableBase* Observer::FindObservable() const {
    // A failed lookup isn't remembered, so an unknown name is searched for again on each call.
    if (!_observable && _target) _observable = _target->Binder().GetObservable(_propertyName);
    return _observable.Get();
}

// ---- Listening ----

void Observer::Bind(Function<void()> handler) {
    if (auto* event = UnboundAs<ObservableEvent>()) _binding = event->AddListener(std::move(handler));
}

void Observer::BindEnum(Function<void(int)> handler) {
    auto* value = UnboundAs<ObservableValue>();
    // Values of every type pass the cast, so enumerations have to be told apart by IsEnum.
    if (value && value->IsEnum()) _binding = value->AddEnumListener(std::move(handler));
}

void Observer::BindState(Function<void(int)> handler) {
    if (IsValue<bool>()) {
        Bind<bool>(std::move(handler));
    } else if (IsValue<int>()) {
        Bind<int>(std::move(handler));
    } else {
        // Whatever is neither a bool nor an int ends up here, and BindEnum ignores it unless it is
        // an enumeration.
        BindEnum(std::move(handler));
    }
}

void Observer::BindModel(Function<void(const Ref<Object>&)> handler) {
    if (auto* value = UnboundAs<ObservableValue>()) _binding = value->AddModelListener(std::move(handler));
}

void Observer::BindList(Function<void(const ObservableListArgs<>&)> update) {
    if (auto* list = UnboundAs<IObservableList>()) _binding = list->Bind(std::move(update), true);
}

void Observer::BindList(Function<void(IObservableList&)> bind,
    Function<void(const ObservableListArgs<>&)> update, Function<ViewModel<>*(const Ref<Object>&)> getView,
    bool autoAdd) {
    auto* list = UnboundAs<IObservableList>();
    if (!list) return;
    if (bind) bind(*list);
    // The finder has to be in place before list->Bind below, which with autoAdd already calls
    // `update` for the present elements.
    list->ViewFinder = std::move(getView);
    // One connection stands for both parts of the binding: when it ends, it removes the finder and
    // then stops the updates. The list is held weakly because it may be destroyed before the
    // observer lets go.
    _binding = Connection(
        [list = Weak<IObservableList>(list), updates = list->Bind(std::move(update), autoAdd)]() mutable {
            if (list) list->ViewFinder = nullptr;
            updates = {};
        });
}

// ---- Reading and writing ----

Ref<Object> Observer::GetValue() const {
    auto* observable = FindObservable();
    return observable ? observable->GetValue() : nullptr;
}

void Observer::InvokeAction() {
    // An observable is either an action or an event, so at most one of these two lines has an
    // effect.
    if (auto action = GetValue<Action<>>()) action();
    if (auto* event = As<ObservableEvent>()) event->Raise();
}

void Observer::Post(int value) {
    if (auto* observable = FindObservable()) observable->Post(value);
}

}
