// Components whose observables views can find by name.
//
//   class ScoreVM : public ObservableBehaviour {
//       Observable<int> _score;
//       ObservableEvent _flash;
//       void Fields(ObservableBinder& binder) override {   // own fields first, then the base's
//           FIELDS(binder, _score, _flash);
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

    // The name is a literal. One that is taken keeps its observable: a derived class hides its base's field.
    void Field(std::string_view name, ObservableBase& observable);
    // The names stand in the order of the observables, with commas between them.
    void Fields(
        std::string_view names, std::initializer_list<std::reference_wrapper<ObservableBase>> observables);
    ObservableBase* GetObservable(std::string_view name) const;  // null when there is none
    const std::vector<Entry>& GetObservables() const { return _fields; }

private:
    std::vector<Entry> _fields;
};

#define FIELDS(binder, ...) binder.Fields(#__VA_ARGS__, {__VA_ARGS__})

class ObservableBehaviour : public Component {
public:
    const ObservableBinder& Binder();

protected:
    // asked once, when a view first looks for one
    virtual void Fields(ObservableBinder& binder) { (void)binder; }

private:
    std::unique_ptr<ObservableBinder> _binder;
};

namespace ObservableBehaviourAdapter {

// Each observable of the listener follows the source's of the same name. At the connection's end none of the listener's
// observables follows any other.
Connection Bind(ObservableBehaviour& listener, ObservableBehaviour& source);

}

}
