// Lists that report each of their changes. All lists on the screen show such a list.
//
//   ObservableList<Ref<TileModel>> _tiles;
//   _tiles.Add(tile);
//
// If an added element equals one in the list, it replaces that one (see sameness.h). Elements with a
// CompareTo are kept in order, and a new element comes before those that compare equal. The list disposes the
// models that it removes, unless it follows another list.
#pragma once
#include "base/enum_names.h"
#include "framework/mvvm/observable.h"

namespace Harbix {

template <class M = void, class C = void>
class ViewModel;
template <class M, class C>
class ModelControllerPair;
class IObservableList;

enum class ObservableActionType : int32_t {
    INSERT = 0,
    REMOVE = 1,  // `index` is where the element was
    UPDATE = 2,
    MOVE = 3,  // updated, and moved to `index`
    CLEAR = 4,
    // After the following changes, the whole list must be read again.
    ADD_RANGE = 5,
    INSERT_RANGE = 6,
    CLEAR_AND_ADD_RANGE = 7,
};
ENUM_NAMES(
    ObservableActionType, INSERT, REMOVE, UPDATE, MOVE, CLEAR, ADD_RANGE, INSERT_RANGE, CLEAR_AND_ADD_RANGE)

template <class T = Ref<Object>>
struct ObservableListArgs {
    ObservableActionType action;
    T item{};  // null if the change concerns the whole list
    int index = 0;
    IObservableList* list = nullptr;
};

// How a list compares elements of one type. Without `equal`, an element is equal only to itself. Without
// `compare`, the elements aren't sorted.
struct ListElement {
    bool (*isElement)(const Object& any);
    bool (*equal)(const Object& a, const Object& b) = nullptr;
    size_t (*hash)(const Object& a) = nullptr;  // makes searches with `equal` faster
    int (*compare)(const Object& a, const Object& b) = nullptr;
};

// A list as views see it, whatever the type of its elements. Plain values are boxed.
class IObservableList : public ObservableBase {
public:
    const std::vector<Ref<Object>>& Objects() const { return _objects; }
    int Count() const { return int(_objects.size()); }
    bool Any() const { return !_objects.empty(); }
    bool DisableSorting() const { return _disableSorting; }
    bool ModelEquals(const Ref<Object>& a, const Ref<Object>& b) const;
    int GetIndex(const Ref<Object>& model) const;  // −1 if it isn't in the list

    // For views, whose handlers are called before those of AddListener. With autoAdd, the handler is called
    // at once with an INSERT for each element.
    Connection Bind(Function<void(const ObservableListArgs<>&)> handler, bool autoAdd);

    // Finds the view of an element. The view that shows this list sets it.
    Function<ViewModel<>*(const Ref<Object>& model)> ViewFinder;

    void RemoveAt(int index);
    void RemoveAll();
    void Clear() { Clear(!HasAdapter()); }
    void Clear(bool disposeChildren);
    void Sort();

    using ObservableBase::BindAdapter;
    void BindAdapter(ObservableBase& source) override;
    void UnBindAdapter() override;  // also empties the list, because the elements belong to the source
    void RemoveObservers() override { _listeners.Clear(); }
    void Dispose() override;

protected:
    using Models = std::vector<Ref<Object>>;

    IObservableList(const ListElement& element, bool disableSorting, bool disableEquals, Models models);
    Connection AddListener(Function<void(const ObservableListArgs<>&)> handler, bool autoAdd);
    void ReplaceSilently(int index, Ref<Object> model);  // doesn't call listeners
    void Insert(int index, Ref<Object> model);
    void Add(Ref<Object> model, bool enableInsertRaise = true);
    void AddInBatch(const Models& models, ObservableActionType action);
    void CleanAndAddRange(const Models& models);
    void Update(const Ref<Object>& model);
    void Update(const Models& models, bool disposeObjects);
    bool Remove(const Ref<Object>& model, bool disposeObject);
    void RemoveMissing(const Models& models, bool disposeObjects);
    const Ref<Object>& At(int index) const;

private:
    bool AreEqual(const Ref<Object>& a, const Ref<Object>& b) const {
        return a == b || (_element.equal && _element.equal(*a, *b));
    }
    bool IsHashed() const { return _element.hash || !_element.equal; }
    size_t HashOf(const Ref<Object>& model) const {
        return _element.hash ? _element.hash(*model) : std::hash<Object*>()(model.Get());
    }
    int SortedIndexFor(const Ref<Object>& model) const;
    void InsertObject(int index, Ref<Object> model);
    Ref<Object> TakeOut(int index);
    Models ExtractAll();
    void Remove(int index, const Ref<Object>& reportedModel, bool disposeObject);
    void NotifyListeners(ObservableActionType action, const Ref<Object>& item = nullptr, int index = 0);
    void ApplyChange(const ObservableListArgs<>& change);

    const ListElement& _element;
    bool _disableSorting;
    bool _disableEquals;
    Models _objects;
    std::unordered_map<size_t, int> _hashCounts;  // the number of elements with each hash
    mutable int _lastFoundIndex = 0;  // where GetIndex starts: the next element is often a neighbour
    Signal<const ObservableListArgs<>&> _viewListeners;
    Signal<const ObservableListArgs<>&> _listeners;
};

template <class T>
inline constexpr ListElement ListElementOf = [] {
    using M = typename Boxing<T>::Object;
    ListElement element{[](const Object& any) { return dynamic_cast<const M*>(&any) != nullptr; }};
    if constexpr (EqualsItself<M>) {
        element.equal = [](const Object& a, const Object& b) -> bool {
            return static_cast<const M&>(a).Equals(static_cast<const M&>(b));
        };
    }
    if constexpr (HashesItself<M>) {
        element.hash = [](const Object& a) -> size_t { return static_cast<const M&>(a).Hash(); };
    }
    if constexpr (ComparesItself<M>) {
        element.compare = [](const Object& a, const Object& b) -> int {
            return static_cast<const M&>(a).CompareTo(static_cast<const M&>(b));
        };
    }
    return element;
}();

// With a controller, the elements are pairs of a model and its controller (see model_controller_pair.h).
template <class T, class C = void>
class ObservableList;

template <class T>
class ObservableList<T, void> : public IObservableList {
public:
    // With disableSorting, new elements go to the end, and updated ones keep their places. With
    // disableEquals, Add doesn't look for an equal element.
    ObservableList(bool disableSorting = false, bool disableEquals = false, const std::vector<T>& models = {})
        : IObservableList(ListElementOf<T>, disableSorting, disableEquals, Box(models)) {}

    T operator[](int index) const { return Unbox(At(index)); }
    bool Contains(const T& model) const { return IndexOf(model) >= 0; }
    int IndexOf(const T& model) const { return GetIndex(Box(model)); }
    // Replaces the element at this index, without calling listeners.
    void ReplaceSilently(int index, const T& model) { IObservableList::ReplaceSilently(index, Box(model)); }

    // Doesn't look for an equal element, and doesn't keep the order.
    void Insert(int index, const T& model) { IObservableList::Insert(index, Box(model)); }
    // Without enableInsertRaise, a new element isn't reported.
    void Add(const T& model, bool enableInsertRaise = true) {
        IObservableList::Add(Box(model), enableInsertRaise);
    }
    void AddRange(const std::vector<T>& models) {
        for (auto& model : models) Add(model);
    }
    // These report all new elements with one call of the listeners.
    void AddRangeInBatch(const std::vector<T>& models) {
        AddInBatch(Box(models), ObservableActionType::ADD_RANGE);
    }
    void InsertRangeInBatch(const std::vector<T>& models) {
        AddInBatch(Box(models), ObservableActionType::INSERT_RANGE);
    }
    // Replaces all elements. Does nothing if `models` is empty.
    void CleanAndAddRange(const std::vector<T>& models) { IObservableList::CleanAndAddRange(Box(models)); }

    // Reports that the element equal to this model has changed, but keeps the old element. If there is none,
    // the model is added.
    void Update(const T& model) { IObservableList::Update(Box(model)); }
    void UpdateRange(const std::vector<T>& models) {
        for (auto& model : models) Update(model);
    }
    // Also removes all elements that aren't among the models.
    void Update(const std::vector<T>& models, bool disposeObjects) {
        IObservableList::Update(Box(models), disposeObjects);
    }

    bool Remove(const T& model, bool disposeObject = true) {
        return IObservableList::Remove(Box(model), disposeObject);
    }
    void RemoveMissing(const std::vector<T>& models, bool disposeObjects = true) {
        IObservableList::RemoveMissing(Box(models), disposeObjects);
    }
    using IObservableList::RemoveAll;
    template <std::predicate<const T&> F>
    int RemoveAll(F match) {
        int removed = 0;
        for (int i = Count() - 1; i >= 0; --i) {
            if (i >= Count()) continue;  // a listener has removed more elements
            const T model = (*this)[i];
            if (!match(model)) continue;
            ++removed;
            RemoveAt(i);
        }
        return removed;
    }

    // With autoAdd, the handler is called at once with an INSERT for each element.
    template <std::invocable<const ObservableListArgs<T>&> F>
    Connection AddListener(F handler, bool autoAdd) {
        return IObservableList::AddListener(
            [handler = std::move(handler)](const ObservableListArgs<>& args) mutable {
                const ObservableListArgs<T> typed{
                    args.action, args.item ? Unbox(args.item) : T{}, args.index, args.list};
                handler(typed);
            },
            autoAdd);
    }

    template <class V>
    V* GetView(const T& model) const {
        return ViewFinder ? dynamic_cast<V*>(ViewFinder(Box(model))) : nullptr;
    }

    struct Iterator {
        using difference_type = ptrdiff_t;
        using value_type = T;
        const ObservableList* list;
        int index;
        T operator*() const { return (*list)[index]; }
        Iterator& operator++() {
            ++index;
            return *this;
        }
        void operator++(int) { ++index; }
        bool operator==(const Iterator& other) const { return index == other.index; }
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, Count()}; }

private:
    static Ref<Object> Box(const T& model) { return Boxing<T>::Box(model); }
    static Models Box(const std::vector<T>& models) {
        Models boxed;
        boxed.reserve(models.size());
        for (auto& model : models) boxed.push_back(Box(model));
        return boxed;
    }
    static T Unbox(const Ref<Object>& object) { return Boxing<T>::Unbox(object); }
};

template <class M, class C>
class ObservableList : public ObservableList<Ref<ModelControllerPair<M, C>>> {
public:
    using ObservableList<Ref<ModelControllerPair<M, C>>>::ObservableList;
};

namespace ObservableListAdapter {

// Copies the source's elements at once, and later each change of a single element. Elements that the source
// adds in a batch aren't copied.
template <class T>
void Bind(ObservableList<T>& listener, ObservableList<T>& source) {
    listener.BindAdapter(source);
}

}

namespace ObservableCountAdapter {

// The listener is true while the source has at least minCount elements.
void Bind(Observable<bool>& listener, IObservableList& source, int minCount);

}

}
