/*
 * Components that create instances of templates under their node, or bind view models to data. The
 * loaders do their work at the start: the base class uses the template it holds, while the asset
 * loader requests one if it has none, stores it and then continues with the base Init. The binders
 * instead follow their sources and react to each change.
 */
#include "framework/binders/prefab_loader.h"

#include "framework/binders/register.h"
#include "framework/mvvm/view_model.h"
#include "platform/foundation/log.h"

namespace Harbix {

void PrefabLoader::Init() {
    // Without a template, isPrefabLoaded stays false, so ForceInit can try again later.
    if (!_prefab) return;
    _loadedPrefab = &_prefab->Instantiate(node);
    if (_center) _loadedPrefab->Place().position = Vec3();
    // Set last, so that whoever reacts to it finds the instance created and centered.
    isPrefabLoaded.Set(true);
}

// Keeps _prefab, so a later Init can create a new instance from the same template.
void PrefabLoader::Reset() {
    if (_loadedPrefab) _loadedPrefab->Destroy();
    _loadedPrefab = nullptr;
    isPrefabLoaded.Set(false);
}

void AssetPrefabLoader::Init() {
    // Once a template is loaded, another Init creates its instance without a new request.
    if (_prefab) return PrefabLoader::Init();
    if (!Config.IsValid()) return;
    _load = _assets->LoadAsset<Template>(
        Config, [this](const Ref<Template>& prefab) { OnLoad(prefab); },
        AssetContext::GetParentContext(*this));
}

void AssetPrefabLoader::OnLoad(const Ref<Template>& prefab) {
    _prefab = prefab;
    // The qualified call bypasses the virtual Init. If no template came, the base version just
    // returns, whereas AssetPrefabLoader::Init would request it again.
    PrefabLoader::Init();
}

void PrefabLoader::Describe(PartFields& f) {
    PART_FIELDS(f, PrefabLoader, _prefab, _center);
}
void AssetPrefabLoader::Describe(PartFields& f) {
    PrefabLoader::Describe(f);
    f.Field("_config", &AssetPrefabLoader::Config);
}

namespace {

// ---- Instances that change ----

// Shows an instance of the template that a view model names.
class PrefabBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, PrefabBinder, _prefab, _center, _defaultPrefab); }

private:
    void OnStarted() override {
        _prefab.Bind<Ref<Template>>([this](const Ref<Template>& named) {
            // The old instance goes even if the same template is named again, so state within it
            // is lost.
            if (_instance) _instance->Destroy();
            auto& prefab = named ? named : _defaultPrefab;
            // With neither a named nor a default template, nothing is shown.
            _instance = prefab ? &prefab->Instantiate(node) : nullptr;
            if (_instance && _center) _instance->Place().position = Vec3();
        });
    }
    ObserverOf<Ref<Template>> _prefab;
    bool _center = false;
    Ref<Template> _defaultPrefab;  // shown while the view model names no template
    Weak<Node> _instance;
};

// Binds the view model on its own node to a model.
class ViewModelBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ViewModelBinder, _modelSource); }

private:
    void OnStarted() override {
        _modelSource.BindModel([this](const Ref<Object>& model) {
            // Looked up at each change, so the node may lack a view model when this component
            // starts.
            if (auto* view = node->Get<ViewModel<>>()) view->Bind(model);
        });
    }
    ObserverOf<ObservableValue> _modelSource;
};

// ---- Lists without templates ----

// Binds each of its views to the element at the same index.
class ListStaticBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ListStaticBinder, _dataSource, _elements); }

private:
    void OnStarted() override {
        _dataSource.BindList([this](const ObservableListArgs<>& change) {
            auto& models = change.list->Objects();
            // Surplus models are only logged and not shown. Fewer models than elements are fine.
            if (models.size() > _elements.size()) {
                Log::Warn("Data list size doesn't match elements size",
                    {{"game_object", node->Path()}, {"data_count", models.size()},
                        {"elements_count", _elements.size()}});
            }
            for (size_t i = 0; i < _elements.size(); ++i) {
                // With three elements and two models, the third element is bound to null, so it
                // doesn't keep a model from a longer list. An empty entry is skipped, but still
                // uses up its index.
                if (_elements[i]) _elements[i]->Bind(i < models.size() ? models[i] : nullptr);
            }
        });
    }
    ObserverOf<IObservableList> _dataSource;
    std::vector<Weak<ViewModel<>>> _elements;
};

}

void RegisterPrefabLoaders() {
    REGISTER_PARTS(PrefabLoader, AssetPrefabLoader, PrefabBinder, ViewModelBinder, ListStaticBinder);
}

}
