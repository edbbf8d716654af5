/*
 * Keeps an ordered list of shared objects and tells two groups of listeners about its changes, the
 * views first. Changes go through InsertObject, TakeOut and ExtractAll, which keep _hashCounts in
 * step with _objects; code that altered _objects directly would make GetIndex miss elements.
 * Listeners are called after the elements have changed and may change the list themselves, so the
 * removing loops check Count() again. A list can also follow another: it replays the source's
 * single changes through its own Add and Remove, without disposing the elements.
 */
#include "framework/mvvm/observable_list.h"

#include "framework/mvvm/model_base.h"

namespace Harbix {

namespace {

// Elements that aren't models, such as boxed values, are left alone, and so is null.
void DisposeModel(const Ref<Object>& object) {
    if (auto* model = dynamic_cast<ModelBase*>(object.Get())) model->Dispose();
}

}

// Takes the models as they are: equal ones all stay, and nothing is reported. The sort is stable,
// so models that compare equal keep their given order, while Add would put the later one first.
IObservableList::IObservableList(
    const ListElement& element, bool disableSorting, bool disableEquals, Models models)
    : _element(element), _disableSorting(disableSorting), _disableEquals(disableEquals) {
    if (!disableSorting && element.compare) {
        std::ranges::stable_sort(models, [&](auto& a, auto& b) { return element.compare(*a, *b) < 0; });
    }
    for (auto& model : models) InsertObject(Count(), model);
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
    // The type checks must come first, because `equal` casts both objects to the element type
    // without checking.
    return _element.isElement(*a) && _element.isElement(*b) && AreEqual(a, b);
}

// A hash without a count proves that no element is equal, which saves the search. If one element
// has the hash, the search starts at the last hit and wraps around: from 3 in a list of 5 it
// visits 3, 4, 0, 1, 2. Otherwise it starts at 0 and finds the first equal element. The remainder
// also brings _lastFoundIndex back into range after the list has shrunk.
int IObservableList::GetIndex(const Ref<Object>& model) const {
    if (!model || !_element.isElement(*model)) return -1;
    int first = 0;
    if (IsHashed()) {
        auto sameHash = _hashCounts.find(HashOf(model));
        if (sameHash == _hashCounts.end()) return -1;
        // At most one element can be equal, so the search may start anywhere.
        if (sameHash->second == 1) first = _lastFoundIndex;
    }
    for (int i = first; i < first + Count(); ++i) {
        if (!AreEqual(_objects[size_t(i % Count())], model)) continue;
        _lastFoundIndex = i % Count();
        return _lastFoundIndex;
    }
    return -1;
}

int IObservableList::SortedIndexFor(const Ref<Object>& model) const {
    if (_disableSorting || !_element.compare) return Count();
    // Stops at the first element that isn't smaller. With the orders 1, 3, 5, a new 3 gets index
    // 1, before the old 3.
    auto place =
        std::ranges::find_if(_objects, [&](auto& listed) { return _element.compare(*model, *listed) <= 0; });
    return int(place - _objects.begin());
}

// ---- Changing ----

void IObservableList::InsertObject(int index, Ref<Object> model) {
    // Counted before the move below empties `model`. A type with `equal` but no `hash` isn't
    // counted, because equal objects at different addresses would get different hashes.
    if (IsHashed()) ++_hashCounts[HashOf(model)];
    _objects.insert(_objects.begin() + index, std::move(model));
}

Ref<Object> IObservableList::TakeOut(int index) {
    auto model = std::move(_objects[size_t(index)]);
    _objects.erase(_objects.begin() + index);
    if (!IsHashed()) return model;
    auto sameHash = _hashCounts.find(HashOf(model));
    if (sameHash == _hashCounts.end()) return model;
    --sameHash->second;
    // A count of zero must not stay, because GetIndex takes a missing entry to mean that there is
    // no such element.
    if (sameHash->second == 0) _hashCounts.erase(sameHash);
    return model;
}

IObservableList::Models IObservableList::ExtractAll() {
    _hashCounts.clear();
    return std::exchange(_objects, {});
}

void IObservableList::ReplaceSilently(int index, Ref<Object> model) {
    At(index);  // throws if there is no such element
    TakeOut(index);
    InsertObject(index, std::move(model));
}

void IObservableList::Insert(int index, Ref<Object> model) {
    // An index equal to Count() appends. At throws for others outside the list, before anything
    // has changed.
    if (index != Count()) At(index);
    InsertObject(index, model);
    NotifyListeners(ObservableActionType::INSERT, model, index);
}

// Takes the equal element out before looking for the new place, so the index refers to the list
// without it. In A, B, C without `compare`, a new A leaves B, C and goes to index 2, which is a
// MOVE. With sorting disabled it returns to index 0, which is an UPDATE. A replacement is reported
// even without enableInsertRaise.
void IObservableList::Add(Ref<Object> model, bool enableInsertRaise) {
    int oldIndex = _disableEquals ? -1 : GetIndex(model);
    if (oldIndex >= 0) TakeOut(oldIndex);
    int newIndex = oldIndex >= 0 && _disableSorting ? oldIndex : SortedIndexFor(model);
    InsertObject(newIndex, model);
    if (oldIndex >= 0) {
        NotifyListeners(newIndex == oldIndex ? ObservableActionType::UPDATE : ObservableActionType::MOVE,
            model, newIndex);
    } else if (enableInsertRaise) {
        NotifyListeners(ObservableActionType::INSERT, model, newIndex);
    }
}

void IObservableList::AddInBatch(const Models& models, ObservableActionType action) {
    if (models.empty()) return;
    // Only the INSERTs are held back. A model that replaces an equal one still causes its own
    // UPDATE or MOVE before the report of the batch.
    for (auto& model : models) Add(model, false);
    NotifyListeners(action);
}

void IObservableList::CleanAndAddRange(const Models& models) {
    if (models.empty()) return;
    // Compares the objects themselves, not with `equal`: an old element escapes disposal only if
    // the very same object comes back.
    std::unordered_set<Ref<Object>> newModels(models.begin(), models.end());
    for (auto& old : ExtractAll()) {
        if (!newModels.contains(old)) DisposeModel(old);
    }
    AddInBatch(models, ObservableActionType::CLEAR_AND_ADD_RANGE);
}

void IObservableList::Update(const Ref<Object>& model) {
    if (int index = GetIndex(model); index >= 0) {
        // Listeners receive the given model, while the list still holds its old, equal element.
        return NotifyListeners(ObservableActionType::UPDATE, model, index);
    }
    Insert(SortedIndexFor(model), model);
}

void IObservableList::Update(const Models& models, bool disposeObjects) {
    for (auto& model : models) Update(model);
    if (_objects.size() > models.size()) RemoveMissing(models, disposeObjects);
}

void IObservableList::Sort() {
    // Walks over a copy, because Add changes _objects during the loop.
    for (auto& model : Models(_objects)) Add(model);
}

// ---- Removing ----

void IObservableList::Remove(int index, const Ref<Object>& reportedModel, bool disposeObject) {
    Ref<Object> model = reportedModel;  // a copy, because the reference may point into the list
    TakeOut(index);
    // Listeners hear of the removal before the model is disposed, so they can still read its
    // contents.
    NotifyListeners(ObservableActionType::REMOVE, model, index);
    if (disposeObject) DisposeModel(model);
}

bool IObservableList::Remove(const Ref<Object>& model, bool disposeObject) {
    int index = GetIndex(model);
    if (index >= 0) Remove(index, model, disposeObject);
    return index >= 0;
}

void IObservableList::RemoveAt(int index) {
    Remove(index, At(index), true);
}

// A listener may remove more elements meanwhile.
void IObservableList::RemoveAll() {
    // Going backwards keeps the indexes of the remaining elements valid after each removal.
    for (int i = Count() - 1; i >= 0; --i) {
        if (i < Count()) RemoveAt(i);
    }
}

void IObservableList::RemoveMissing(const Models& models, bool disposeObjects) {
    for (int i = Count() - 1; i >= 0; --i) {
        if (i >= Count()) continue;
        auto& listed = _objects[size_t(i)];
        // With no models given, this is true for each element, so the list is emptied.
        if (std::ranges::none_of(models, [&](auto& model) { return AreEqual(listed, model); })) {
            Remove(i, listed, disposeObjects);
        }
    }
}

// The list is already empty and its models are disposed when listeners hear of it, unlike in
// Remove. An empty list reports CLEAR, too.
void IObservableList::Clear(bool disposeChildren) {
    auto oldModels = ExtractAll();
    if (disposeChildren) std::ranges::for_each(oldModels, DisposeModel);
    NotifyListeners(ObservableActionType::CLEAR);
}

void IObservableList::Dispose() {
    // Disposes the elements only if the list doesn't follow another one.
    Clear();
    ObservableBase::Dispose();
}

// ---- Notifying listeners ----

void IObservableList::NotifyListeners(ObservableActionType action, const Ref<Object>& item, int index) {
    ObservableListArgs<> args{action, item, index, this};
    // A view's handler may destroy this list. Then _listeners is gone as well and must not be
    // touched.
    Weak<IObservableList> alive(this);
    _viewListeners.Raise(args);
    if (alive) _listeners.Raise(args);
}

namespace {

// Calls only the new handler for the elements in the list, and also for those that the handler adds
// meanwhile.
Connection AddAndReplay(Signal<const ObservableListArgs<>&>& listeners, IObservableList& list,
    Function<void(const ObservableListArgs<>&)> handler) {
    // The connection and the replay share one handler object, so state that the handler keeps is
    // the same for both.
    auto shared = Make<Function<void(const ObservableListArgs<>&)>>(std::move(handler));
    auto connection = listeners.Connect([shared](const ObservableListArgs<>& args) { (*shared)(args); });
    for (int i = 0; i < list.Count(); ++i) {
        (*shared)({ObservableActionType::INSERT, list.Objects()[size_t(i)], i, &list});
    }
    return connection;
}

}

Connection IObservableList::Bind(Function<void(const ObservableListArgs<>&)> handler, bool autoAdd) {
    return autoAdd ? AddAndReplay(_viewListeners, *this, std::move(handler))
                   : _viewListeners.Connect(std::move(handler));
}
Connection IObservableList::AddListener(Function<void(const ObservableListArgs<>&)> handler, bool autoAdd) {
    return autoAdd ? AddAndReplay(_listeners, *this, std::move(handler))
                   : _listeners.Connect(std::move(handler));
}

// ---- Following another list ----

void IObservableList::BindAdapter(ObservableBase& source) {
    auto* list = dynamic_cast<IObservableList*>(&source);
    // There is one ListElementOf object for each element type, so equal addresses mean equal
    // types. The check comes before UnBindAdapter, so a wrong source leaves the present elements
    // and binding as they were.
    if (!list || &list->_element != &_element) ThrowCannotFollow(source);
    UnBindAdapter();
    // The source's elements are replayed while the argument is evaluated, so they are all copied
    // before the base receives the connection.
    ObservableBase::BindAdapter(
        list->AddListener([this](const ObservableListArgs<>& change) { ApplyChange(change); }, true));
}

// Ignores the source's index, because the two lists may be ordered differently. Add finds the
// place by this list's own rules, and Remove looks for an equal element.
void IObservableList::ApplyChange(const ObservableListArgs<>& change) {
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
    // BindAdapter comes here each time. Without this return, a list that followed nothing would
    // lose its own elements.
    if (!HasAdapter()) return;
    ObservableBase::UnBindAdapter();
    Clear(false);
}

void ObservableCountAdapter::Bind(Observable<bool>& listener, IObservableList& source, int minCount) {
    // Reads the count anew for each report, whatever the action, so batches work as well. With a
    // minCount of 2, one element gives false and two give true. The lambda holds references, so
    // both objects must exist as long as the connection.
    auto update = [&listener, &source, minCount] { listener.Set(source.Count() >= minCount); };
    listener.BindAdapter(source.Bind([update](const ObservableListArgs<>&) { update(); }, false));
    // Bind doesn't replay here, so the first value must be set by hand.
    update();
}

}
