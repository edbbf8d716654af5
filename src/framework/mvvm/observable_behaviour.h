// Components whose observables views can find by name.
//
//   class ScoreVM : public ObservableBehaviour {
//       Observable<int> _score;
//       ObservableEvent _flash;
//       void Fields(ObservableBinder& binder) override {   // own fields first, then the base's
//           SCREEN_FIELDS(binder, _score, _flash);
//           ObservableBehaviour::Fields(binder);
//       }
//   };
#pragma once
#include "engine/component.h"
#include "framework/mvvm/observable.h"

namespace Harbix {

class ObservableBinder {
public:
    struct Entry {
        std::string_view name;
        ObservableBase* observable;
    };

    // The name must be a string literal. If there is a field of this name already, that one stays. So a
    // derived class hides a field of its base.
    void Field(std::string_view name, ObservableBase& observable);
    // `names` contains the names of the observables in the same order, separated by commas.
    void Fields(
        std::string_view names, std::initializer_list<std::reference_wrapper<ObservableBase>> observables);
    ObservableBase* GetObservable(std::string_view name) const;  // null if there is none
    const std::vector<Entry>& GetObservables() const { return _fields; }

private:
    std::vector<Entry> _fields;
};

// Adds observables under the names of their variables. Screen files bind fields by these names, and the build
// checks that all names in them exist.
#define SCREEN_FIELDS(binder, ...) binder.Fields(#__VA_ARGS__, {__VA_ARGS__})

class ObservableBehaviour : public Component {
public:
    const ObservableBinder& Binder();

protected:
    // Called once, when a view first looks for an observable.
    virtual void Fields(ObservableBinder& binder) { (void)binder; }

private:
    std::unique_ptr<ObservableBinder> _binder;
};

namespace ObservableBehaviourAdapter {

// Each observable of the listener follows the one with the same name in the source. When the connection ends,
// all observables of the listener stop following others.
Connection Bind(ObservableBehaviour& listener, ObservableBehaviour& source);

}

}
