// A model with its controller. Lists and popups bind such a pair to views that need both.
#pragma once
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/sameness.h"

namespace Harbix {

// Acts on a model for the views that show it. A controller must not keep its own pair, which would keep the
// controller alive for ever. Use PairOf to make a new pair whenever one is needed.
class IController : public Object, public Referable {};

class IModelControllerPair : public Object {
public:
    virtual Ref<Object> GetModel() const = 0;
    virtual Ref<Object> GetController() const = 0;
};

// Pairs are equal if their models are equal and their controllers have the same class. Lists sort them by
// their models.
template <class M, class C>
class ModelControllerPair final : public IModelControllerPair {
public:
    const Ref<M> Model;
    const Ref<C> Controller;

    ModelControllerPair(Ref<M> model, Ref<C> controller)
        : Model(std::move(model)), Controller(std::move(controller)) {}

    bool Equals(const ModelControllerPair& other) const {
        auto type = [](const C* controller) -> const std::type_info& {
            return controller ? typeid(*controller) : typeid(void);
        };
        return Same(other.Model, Model) && type(Controller.Get()) == type(other.Controller.Get());
    }
    int CompareTo(const ModelControllerPair& other) const
        requires ComparesItself<M>
    {
        return Model->CompareTo(*other.Model);
    }

    Ref<Object> GetModel() const override { return Model; }
    Ref<Object> GetController() const override { return Controller.template As<Object>(); }
};

template <class M, std::derived_from<IController> C>
Ref<ModelControllerPair<M, C>> PairOf(Ref<M> model, C* controller) {
    return Make<ModelControllerPair<M, C>>(std::move(model), RefTo(controller));
}

}
