// Examples for the gallery: a short list that keeps changing, a list with a thousand elements, and fields
// that the user changes.
#include "engine/parts.h"
#include "engine/theme.h"
#include "framework/binders/enhanced_scroller_binder.h"
#include "framework/mvvm/view_model.h"
#include "devtools/gallery/gallery.h"

namespace Lexaro {

namespace {

// Equality and hash both go by the id alone, so two samples with the same id count as equal and
// have equal hashes.
struct Sample : ModelBase {
    const int id;
    explicit Sample(int id) : id(id) {}
    bool Equals(const Sample& other) const { return id == other.id; }
    size_t Hash() const { return size_t(id); }
};

class SampleItemVM final : public ViewModel<Sample> {
public:
    static void Describe(PartFields&) {}

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _number, _color);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        constexpr const char* names[] = {"Ada", "Grace", "Emmy", "Sofja", "Maryam", "Hedy", "Marie"};
        constexpr const char* colors[] = {"sky", "leaf", "sun", "plum", "coral", "pineLight", "gold"};
        // The index is taken from the length of `names` and used for both arrays, so they must be
        // equally long. Id 9 gives 9 % 7 = 2, which shows "Emmy", "10" and the colour "sun".
        auto i = size_t(Model()->id) % std::size(names);
        _name.Set(names[i]);
        _number.Set(Text(Concat(Model()->id + 1)));
        _color.Set(*ParseColor(colors[i]));
    }
    Observable<Text> _name, _number;
    Observable<Color> _color;
};

// Gives its scroller a long list.
class SampleFeed final : public Component {
public:
    static void Describe(PartFields&) {}

private:
    void OnStarted() override {
        std::vector<Ref<Sample>> samples;
        for (int i = 0; i < 100; ++i) samples.push_back(Make<Sample>(i));
        node->Get<EnhancedScrollerBinder>()->OnData(samples, ObservableActionType::ADD_RANGE);
    }
};

class SampleListVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields&) {}

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _few, _many, _index); }
    void OnCreated() override {
        for (int i = 0; i < 1000; ++i) _many.Add(Make<Sample>(i));
        // Both lists share the same Sample objects, which is why KeepChanging removes from _few
        // without disposing.
        for (int i = 0; i < 4; ++i) _few.Add(_many[i]);
    }
    void OnStarted() override { Start(KeepChanging()); }
    Routine KeepChanging() {
        // The list swings between four and five elements, so the indices 1 and next % 4 exist
        // whenever they are used. At first sample 4 goes in, giving 0, 4, 1, 2, 3, and then index
        // 0 leaves. The same sample may be there twice: at next = 10, sample 3 joins while it is
        // still in the list.
        for (int next = 4;; ++next) {
            co_await Seconds(1.2);
            _few.Insert(1, _many[next % 7]);
            _index.Set(next % 5);
            co_await Seconds(1.2);
            _few.Remove(_few[next % 4], /*disposeObject=*/false);
        }
    }
    ObservableList<Ref<Sample>> _few, _many;
    Observable<int> _index;
};

class SampleCounterVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields&) {}

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _count, _add, _choice, _first, _second, _third, _text);
    }
    void OnCreated() override {
        // The actions read and set the fields at the time of the tap, through `this`, so they must
        // not outlive the part.
        _add.Set([this] { _count.Set(_count + 1); });
        _first.Set([this] { _choice.Set(0); });
        _second.Set([this] { _choice.Set(1); });
        _third.Set([this] { _choice.Set(2); });
    }
    Observable<int> _count, _choice;
    Observable<Action<>> _add, _first, _second, _third;
    Observable<Text> _text{"Write here"};
};

}

void RegisterSampleLists() {
    REGISTER_PARTS(SampleItemVM, SampleFeed, SampleListVM, SampleCounterVM);
}

}
