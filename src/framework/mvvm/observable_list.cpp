#include "framework/mvvm/observable_list.h"

#include "framework/mvvm/model_base.h"

namespace Harbix {

namespace {

void DisposeModel(const Ref<Object>& object) {
    if (auto* model = dynamic_cast<ModelBase*>(object.Get())) model->Dispose();
}

}

IObservableList::IObservableList(
    const ListElement& element, bool disableSorting, bool disableEquals, Models models)
    : _element(element), _disableSorting(disableSorting), _disableEquals(disableEquals) {
    if (!disableSorting && element.compare) {
        std::ranges::stable_sort(models, [&](auto& a, auto& b) { return element.compare(*a, *b) < 0; });
    }
    for (auto& model : models) PutIn(Count(), model);
}

// ---- Finding ----

const Ref<Object>& IObservableList::At(int index) const {
    if (index < 0 || index >= Count()) {
        throw OutOfRange(Concat("No element ", index, " in a list of ", Count()));
    }
    return _objects[size_t(index)];
}

bool IObservableList::ModelEquals(const Ref<Object>& a, const Ref<Object>& b) const {
    if (!a || !b) return a == b;
    return _element.fits(*a) && _element.fits(*b) && Equal(a, b);
}

int IObservableList::GetIndex(const Ref<Object>& model) const {
    if (!model || !_element.fits(*model)) return -1;
    int first = 0;
    if (IsHashed()) {
        auto like = _hashes.find(HashOf(model));
        if (like == _hashes.end()) return -1;
        // At most one element can be equal, so the search may start anywhere.
        if (like->second == 1) first = _lastFound;
    }
    for (int i = first; i < first + Count(); ++i) {
        if (!Equal(_objects[size_t(i % Count())], model)) continue;
        _lastFound = i % Count();
        return _lastFound;
    }
    return -1;
}

int IObservableList::PlaceFor(const Ref<Object>& model) const {
    if (_disableSorting || !_element.compare) return Count();
    auto place =
        std::ranges::find_if(_objects, [&](auto& held) { return _element.compare(*model, *held) <= 0; });
    return int(place - _objects.begin());
}

// ---- Changing ----

void IObservableList::PutIn(int index, Ref<Object> model) {
    if (IsHashed()) ++_hashes[HashOf(model)];
    _objects.insert(_objects.begin() + index, std::move(model));
}

Ref<Object> IObservableList::TakeOut(int index) {
    auto model = std::move(_objects[size_t(index)]);
    _objects.erase(_objects.begin() + index);
    if (!IsHashed()) return model;
    auto like = _hashes.find(HashOf(model));
    if (like == _hashes.end()) return model;
    --like->second;
    if (like->second == 0) _hashes.erase(like);
    return model;
}

IObservableList::Models IObservableList::TakeAll() {
    _hashes.clear();
    return std::exchange(_objects, {});
}

void IObservableList::Put(int index, Ref<Object> model) {
    At(index);  // throws if there is no such element
    TakeOut(index);
    PutIn(index, std::move(model));
}

void IObservableList::Insert(int index, Ref<Object> model) {
    if (index != Count()) At(index);
    PutIn(index, model);
    Tell(ObservableActionType::INSERT, model, index);
}

void IObservableList::Add(Ref<Object> model, bool enableInsertRaise) {
    int held = _disableEquals ? -1 : GetIndex(model);
    if (held >= 0) TakeOut(held);
    int place = held >= 0 && _disableSorting ? held : PlaceFor(model);
    PutIn(place, model);
    if (held >= 0) {
        Tell(place == held ? ObservableActionType::UPDATE : ObservableActionType::MOVE, model, place);
    } else if (enableInsertRaise) {
        Tell(ObservableActionType::INSERT, model, place);
    }
}

void IObservableList::AddInBatch(const Models& models, ObservableActionType action) {
    if (models.empty()) return;
    for (auto& model : models) Add(model, false);
    Tell(action);
}

void IObservableList::CleanAndAddRange(const Models& models) {
    if (models.empty()) return;
    std::unordered_set<Ref<Object>> staying(models.begin(), models.end());
    for (auto& old : TakeAll()) {
        if (!staying.contains(old)) DisposeModel(old);
    }
    AddInBatch(models, ObservableActionType::CLEAR_AND_ADD_RANGE);
}

void IObservableList::Update(const Ref<Object>& model) {
    if (int held = GetIndex(model); held >= 0) return Tell(ObservableActionType::UPDATE, model, held);
    Insert(PlaceFor(model), model);
}

void IObservableList::Update(const Models& models, bool disposeObjects) {
    for (auto& model : models) Update(model);
    if (_objects.size() > models.size()) RemoveMissing(models, disposeObjects);
}

void IObservableList::Sort() {
    for (auto& model : Models(_objects)) Add(model);
}

// ---- Removing ----

void IObservableList::Remove(int index, const Ref<Object>& told, bool disposeObject) {
    Ref<Object> model = told;  // a copy, because the reference may point into the list
    TakeOut(index);
    Tell(ObservableActionType::REMOVE, model, index);
    if (disposeObject) DisposeModel(model);
}

bool IObservableList::Remove(const Ref<Object>& model, bool disposeObject) {
    int held = GetIndex(model);
    if (held >= 0) Remove(held, model, disposeObject);
    return held >= 0;
}

void IObservableList::RemoveAt(int index) {
    Remove(index, At(index), true);
}

// A listener may remove more elements meanwhile.
void IObservableList::RemoveAll() {
    for (int i = Count() - 1; i >= 0; --i) {
        if (i < Count()) RemoveAt(i);
    }
}

void IObservableList::RemoveMissing(const Models& models, bool disposeObjects) {
    for (int i = Count() - 1; i >= 0; --i) {
        if (i >= Count()) continue;
        auto& held = _objects[size_t(i)];
        if (std::ranges::none_of(models, [&](auto& model) { return Equal(held, model); })) {
            Remove(i, held, disposeObjects);
        }
    }
}

void IObservableList::Clear(bool disposeChildren) {
    auto old = TakeAll();
    if (disposeChildren) std::ranges::for_each(old, DisposeModel);
    Tell(ObservableActionType::CLEAR);
}

void IObservableList::Dispose() {
    Clear();
    ObservableBase::Dispose();
}

// ---- Notifying listeners ----

void IObservableList::Tell(ObservableActionType action, const Ref<Object>& item, int index) {
    ObservableListArgs<> args{action, item, index, this};
    Weak<IObservableList> alive(this);
    _views.Raise(args);
    if (alive) _listeners.Raise(args);
}

namespace {

// Calls only the new handler for the elements in the list, and also for those that the handler adds
// meanwhile.
Connection AddAndReplay(Signal<const ObservableListArgs<>&>& listeners, IObservableList& list,
    Function<void(const ObservableListArgs<>&)> handler) {
    auto shared = Make<Function<void(const ObservableListArgs<>&)>>(std::move(handler));
    auto connection = listeners.Connect([shared](const ObservableListArgs<>& args) { (*shared)(args); });
    for (int i = 0; i < list.Count(); ++i) {
        (*shared)({ObservableActionType::INSERT, list.Objects()[size_t(i)], i, &list});
    }
    return connection;
}

}

Connection IObservableList::Bind(Function<void(const ObservableListArgs<>&)> handler, bool autoAdd) {
    return autoAdd ? AddAndReplay(_views, *this, std::move(handler)) : _views.Connect(std::move(handler));
}
Connection IObservableList::AddListener(Function<void(const ObservableListArgs<>&)> handler, bool autoAdd) {
    return autoAdd ? AddAndReplay(_listeners, *this, std::move(handler))
                   : _listeners.Connect(std::move(handler));
}

// ---- Following another list ----

void IObservableList::BindAdapter(ObservableBase& source) {
    auto* list = dynamic_cast<IObservableList*>(&source);
    if (!list || &list->_element != &_element) FailToFollow(source);
    UnBindAdapter();
    ObservableBase::BindAdapter(
        list->AddListener([this](const ObservableListArgs<>& change) { Follow(change); }, true));
}

void IObservableList::Follow(const ObservableListArgs<>& change) {
    switch (change.action) {
        case ObservableActionType::INSERT:
        case ObservableActionType::UPDATE:
        case ObservableActionType::MOVE: return Add(change.item);
        case ObservableActionType::REMOVE: Remove(change.item, false); return;
        case ObservableActionType::CLEAR: return Clear(false);
        default: return;
    }
}

void IObservableList::UnBindAdapter() {
    if (!HasAdapter()) return;
    ObservableBase::UnBindAdapter();
    Clear(false);
}

void ObservableCountAdapter::Bind(Observable<bool>& listener, IObservableList& source, int minCount) {
    auto count = [&listener, &source, minCount] { listener.Set(source.Count() >= minCount); };
    listener.BindAdapter(source.Bind([count](const ObservableListArgs<>&) { count(); }, false));
    count();
}

}
