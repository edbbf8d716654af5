// Binders that show a model with an instance of a template, and that keep a node's place in a list.
#include "framework/binders/prefab_loader.h"
#include "framework/binders/register.h"
#include "framework/mvvm/view_model.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// Shows a model with an instance of a template. Each new model or template gets a new instance.
class ViewFactoryBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ViewFactoryBinder, _modelSource, _prefabSource, _prefab, _fitParent, _rename);
    }

private:
    void OnStarted() override {
        _prefabSource.Bind<Ref<Template>>([this](const Ref<Template>& prefab) {
            _prefab = prefab;
            RentView();
        });
        _modelSource.BindModel([this](const Ref<Object>& model) {
            _model = model;
            RentView();
        });
    }
    void RentView() {
        if (_instance) {
            if (auto* view = _instance->Get<ViewModel<>>()) view->Unbind();
            _instance->SetActive(false);
            _instance->Destroy();
        }
        _instance = _prefab ? &_prefab->Instantiate(node) : nullptr;
        if (!_instance) return;
        if (!_rename.Empty()) _instance->name = _rename;
        _instance->Place().position = Vec3();
        if (_fitParent && _instance->Rect()) _instance->Rect()->FillParent();
        _instance->SetActive(true);
        auto* view = _instance->Get<ViewModel<>>();
        if (view && _model) view->Bind(_model);
    }
    ObserverOf<ObservableValue> _modelSource;
    ObserverOf<Ref<Template>> _prefabSource;  // if set, replaces _prefab
    Ref<Template> _prefab;
    bool _fitParent = true;
    Text _rename;
    Ref<Object> _model;
    Weak<Node> _instance;
};

enum class RelativePosition : int32_t { Last = 0, Custom = 1 };
ENUM_NAMES(RelativePosition, Last, Custom)

// Keeps its node at one place among the views of a list.
class FixedPositionInListBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, FixedPositionInListBinder, _list, _relativePosition, _customPosition);
    }

private:
    void OnStarted() override {
        _list.BindList([this](const ObservableListArgs<>&) { _hasListChanged = true; });
    }
    // Runs after the list has ordered its views.
    void OnLateTick() override {
        constexpr int last = std::numeric_limits<int>::max();
        if (std::exchange(_hasListChanged, false)) {
            node->SetSiblingIndex(_relativePosition == RelativePosition::Last ? last : _customPosition);
        }
    }
    ObserverOf<IObservableList> _list;
    RelativePosition _relativePosition = RelativePosition::Last;
    int _customPosition = 0;
    bool _hasListChanged = false;
};

}

void RegisterViewFactories() {
    REGISTER_PARTS(ViewFactoryBinder, FixedPositionInListBinder);
}

}
