/*
 * Measures what bindings cost: first a single observable with one listener, then whole lists whose
 * rows are bound to models. In the second case a list reports each insertion, the callback binds
 * the row with that index, and a change of the model then reaches the row's own observable.
 */
#include <benchmark/benchmark.h>

#include "engine/scene.h"
#include "framework/mvvm/view_model.h"

using namespace Harbix;

static void SetAnObservableWithOneListener(benchmark::State& state) {
    Observable<int> value;
    int sum = 0;
    auto c = value.AddListener([&](int v) { sum += v; });
    // Each value differs from the last, because an int observable stays silent when the same value
    // is set.
    for (int i = 0; auto _ : state) value.Set(++i);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(SetAnObservableWithOneListener);

namespace {

struct Entry : ModelBase {
    int id, score = 0;
    explicit Entry(int id) : id(id) {}
    // Only the ID counts, so an entry remains equal to itself when its score changes.
    bool Equals(const Entry& other) const { return id == other.id; }
    size_t Hash() const { return size_t(id); }
};
struct RowVM : ViewModel<Entry> {
    Observable<int> _score;
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _score);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _score.Set(Model()->score);
    }
};

}

// Adds models to a list, binds a view to each of them, and changes each model once.
static void BindAndChangeAList(benchmark::State& state) {
    int count = int(state.range(0));
    std::vector<RowVM*> views;
    // The rows are made outside the timed loop, and each pass binds them to new entries.
    for (int i = 0; i < count; ++i) views.push_back(&Node::New("row").Add<RowVM>());
    for (auto _ : state) {
        ObservableList<Ref<Entry>> list;
        auto c = list.Bind(
            [&](auto& args) {
                // The list starts empty in each pass, so the index stays below `count`.
                if (args.action == ObservableActionType::INSERT) views[size_t(args.index)]->Bind(args.item);
            },
            true);
        for (int i = 0; i < count; ++i) list.Add(Make<Entry>(i));
        for (int i = 0; i < count; ++i) {
            auto entry = list[i];
            ++entry->score;
            entry->RaiseChange();
            list.Update(entry);
        }
    }
    state.SetComplexityN(count);
    // The nodes belong to the scene and not to `views`, so they are removed here before the next
    // run.
    Scene::UnloadAll();
}
BENCHMARK(BindAndChangeAList)->Arg(100)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond)->Complexity();
