// A view model shows a model: it copies the model's values into observables, which views find by name.
//
//   class ScoreVM : public ViewModel<ScoreModel> {
//       Observable<int> _score;
//   protected:
//       void Fields(ObservableBinder& binder) override {
//           SCREEN_FIELDS(binder, _score);
//           ViewModel::Fields(binder);
//       }
//       void OnModelUpdate() override {       // called by Bind, and by each RaiseChange of the model
//           ViewModel::OnModelUpdate();
//           _score.Set(Model()->Points);
//       }
//   };
//
// A ViewModel<ScoreModel, ScoreController> is bound to a ModelControllerPair. If the model is a plain value,
// it is boxed: ViewModel<Boxed<int>>.
#pragma once
#include "framework/mvvm/model_controller_pair.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/mvvm/observable_list.h"

namespace Harbix {

template <>
class ViewModel<void, void> : public ObservableBehaviour {
public:
    // What Bind calls depends on the model:
    //   a different one                  OnModelUnBind for the old one, OnModelBind, OnModelUpdate
    //   one that equals the current one  OnModelUpdate
    //   null                             OnModelUnBind for the old one
    void Bind(Ref<Object> model);
    void Unbind() { Bind(nullptr); }

    const Ref<Object>& ModelObject() const { return _modelObject; }  // as passed to Bind; may be a pair
    bool HasModel() const { return _modelObject != nullptr; }
    // The context in which this view model loads its assets:
    // that of the nearest IAssetContextHolder above.
    const Text& AssetContextName();

    void OnDestroyed() override { Unbind(); }

protected:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _hasData); }

    // Overrides must call these first. In OnModelUnBind, Model() still returns the old model.
    virtual void OnModelBind() { UpdateHasData(); }
    virtual void OnModelUnBind() { UpdateHasData(); }  // the observables stop following others afterwards
    virtual void OnModelUpdate() { UpdateHasData(); }
    virtual bool HasData() const { return HasModel(); }

    virtual void BindInternal(const Ref<Object>& model) = 0;
    void RaiseModelUnbind();
    // Makes OnModelUpdate follow the changes of this model instead of the last one's. Null: of none.
    void ListenTo(ModelBase* model);
    void ReportWrongModel(const Ref<Object>& model, const std::type_info& wanted);
    void RejectPair(const Ref<Object>& pair, const std::type_info& model, const std::type_info& controller);

private:
    void UpdateHasData() { _hasData.Set(HasData()); }

    Observable<bool> _hasData;
    Ref<Object> _modelObject;
    Connection _modelConnection;  // to the model's OnChange
    Text _assetContext;
};

template <class M>
class ViewModel<M, void> : public ViewModel<> {
public:
    const Ref<M>& Model() const { return _model; }

protected:
    bool HasData() const override { return ViewModel<>::HasData() && _model; }

    void BindInternal(const Ref<Object>& given) override {
        auto model = given.template As<M>();
        bool isSameModel = _model && model && Same(model, _model);
        ListenTo(nullptr);
        if (_model && !isSameModel) RaiseModelUnbind();
        _model = model;
        if (given && !model) return ReportWrongModel(given, typeid(M));
        if (!model) return;
        if (!isSameModel) OnModelBind();
        OnModelUpdate();
        ListenTo(dynamic_cast<ModelBase*>(_model.Get()));
    }

private:
    Ref<M> _model;
};

template <class M, class C>
class ViewModel : public ViewModel<M> {
public:
    const Ref<C>& Controller() const { return _controller; }  // still set after Unbind

protected:
    bool HasData() const override { return ViewModel<M>::HasData() && _controller; }

    void BindInternal(const Ref<Object>& given) override {
        if (!given) return ViewModel<M>::BindInternal(nullptr);
        auto pair = given.template As<IModelControllerPair>();
        auto controller = pair ? pair->GetController().template As<C>() : nullptr;
        if (!controller) return this->RejectPair(given, typeid(M), typeid(C));
        _controller = controller;
        ViewModel<M>::BindInternal(pair->GetModel());
    }

private:
    Ref<C> _controller;
};

}
