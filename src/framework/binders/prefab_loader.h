// Creates a part of a screen from a template of its own when the screen starts. Derived loaders bind the view
// model in it to a model:
//
//   class BannerLoader : public GenericPrefabLoader<BannerVM, Ref<Banner>> {
//       Harbix::Observer& Observer() override { return _banner; }
//       …
//   };
#pragma once
#include "engine/parts.h"
#include "engine/template.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/observer.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class PrefabLoader : public ObservableBehaviour {
public:
    virtual void Init();  // creates an instance, even if there is one already
    // Creates an instance if there is none.
    void ForceInit() {
        if (!isPrefabLoaded) Init();
    }
    virtual void Reset();
    Node* LoadedPrefab() const { return _loadedPrefab.Get(); }

    static void Describe(PartFields& f);

protected:
    virtual void OnStart() { Init(); }
    void OnStarted() override { OnStart(); }
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, isPrefabLoaded); }

    Ref<Template> _prefab;
    Observable<bool> isPrefabLoaded;

private:
    bool _center = false;  // puts the instance in the middle of this node
    Weak<Node> _loadedPrefab;
};

// Binds the view model T at the root of the instance to the value of an observable of type U, now and at each
// change.
template <class T, class U>
class GenericPrefabLoader : public PrefabLoader {
public:
    void Init() override {
        PrefabLoader::Init();
        T* view = LoadedPrefab() ? LoadedPrefab()->template Get<T>() : nullptr;
        if (!view) return;
        Observer().UnBind();
        Observer().template Bind<U>([view = Weak<T>(view)](const U& model) {
            if (view) view->Bind(model);
        });
        LoadedPrefab()->SetActive(true);
    }

protected:
    virtual Harbix::Observer& Observer() = 0;
};

// Creates the instance only if _instantiateOnStart is true when the screen starts.
template <class T, class U>
class ConditionalGenericPrefabLoader : public GenericPrefabLoader<T, U> {
public:
    static void Describe(PartFields& f) {
        PrefabLoader::Describe(f);
        PART_FIELDS(f, ConditionalGenericPrefabLoader, _instantiateOnStart);
    }

protected:
    void OnStart() override {
        if (_instantiateOnStart.GetValue<bool>()) this->Init();
    }

private:
    ObserverOf<bool> _instantiateOnStart;
};

// Loads the template from an asset archive before it creates the instance.
class AssetPrefabLoader : public PrefabLoader {
public:
    void Init() override;
    AssetConfig Config;

    static void Describe(PartFields& f);

protected:
    virtual void OnLoad(const Ref<Template>& prefab);

private:
    Service<IAssetService> _assets;
    Connection _load;
};

}
