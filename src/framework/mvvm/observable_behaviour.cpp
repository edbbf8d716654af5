/*
 * Builds a component's table of named observables when it is first needed, and links two
 * components through equal names. Bind walks the listener's table and passes over each name that
 * the source lacks. The first entry under a name wins, so the order in which a Fields override
 * adds its observables decides which one is found.
 */
#include "framework/mvvm/observable_behaviour.h"

#include "base/each.h"

namespace Harbix {

void ObservableBinder::Field(std::string_view name, ObservableBase& observable) {
    if (!GetObservable(name)) _fields.push_back({name, &observable});
}

void ObservableBinder::Fields(
    std::string_view names, std::initializer_list<std::reference_wrapper<ObservableBase>> observables) {
    for (ObservableBase& observable : observables) Field(NextName(names), observable);
}

ObservableBase* ObservableBinder::GetObservable(std::string_view name) const {
    auto field = std::ranges::find(_fields, name, &Entry::name);
    return field == _fields.end() ? nullptr : field->observable;
}

const ObservableBinder& ObservableBehaviour::Binder() {
    if (!_binder) {
        _binder = std::make_unique<ObservableBinder>();
        Fields(*_binder);
    }
    return *_binder;
}

Connection ObservableBehaviourAdapter::Bind(ObservableBehaviour& listener, ObservableBehaviour& source) {
    for (auto& [name, observable] : listener.Binder().GetObservables()) {
        if (auto* counterpart = source.Binder().GetObservable(name)) observable->BindAdapter(*counterpart);
    }
    // Holds the listener weakly, because the connection may outlive it.
    return Connection([listener = Weak<ObservableBehaviour>(&listener)] {
        if (!listener) return;
        for (auto& field : listener->Binder().GetObservables()) field.observable->UnBindAdapter();
    });
}

}
