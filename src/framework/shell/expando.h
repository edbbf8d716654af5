// A card in a list that grows to fill the screen, showing more of the same model, and shrinks back.
//
// The row has an ExpandoLoader, which names two templates; the root of each has an ExpandoContent. While it is expanded,
// the collapsed content goes on living in its own container, or at the head of the expanded one's layout if that names it.
#pragma once
#include "engine/parts.h"
#include "engine/template.h"
#include "framework/binders/rect_transform_layout.h"
#include "framework/mvvm/singleton_event.h"
#include "framework/mvvm/view_interfaces.h"

namespace Engine {
class ScrollRect;
}

namespace Harbix {

class Expando;

// It begins to expand, has expanded, or begins to collapse.
struct ExpandoChangedEvent : SingletonEvent<ExpandoChangedEvent> {
    ::Harbix::Expando* Expando = nullptr;
};

class Expando : public ObservableBehaviour {
public:
    enum class State : int32_t { COLLAPSED = 0, COLLAPSING = 1, EXPANDED = 2, EXPANDING = 3 };

    static void Describe(PartFields& f);
    static bool IsExpanded() { return !Expanded().empty(); }  // any of them
    static void CollapseAllExpandos();

    void SetContents(Ref<Template> collapsed, Ref<Template> expanded);  // once
    void Expand();
    void Collapse(bool instant = false);
    void PlaceCollapsedContent(RectTransformLayout& layout);  // in it or back at home, as the state asks

    Observable<State> CurrentState;
    Observable<bool> IsTransitioning;
    Observable<float> ExpansionPercent;  // 0 to 1
    Observable<Ref<Object>> ModelObservable;

private:
    static std::vector<Expando*>& Expanded();
    void Fields(ObservableBinder& binder) override;
    void OnDisabled() override;
    void OnDraw(Painter& painter) override;

    bool IsOpen() const { return CurrentState == State::EXPANDED || CurrentState == State::EXPANDING; }
    Node& Fill(Node& container, const Template& content);
    void Begin(State state, float seconds);
    Routine Move(float to, float seconds);
    void Spread(float percent);
    void OnEndTransition();

    Weak<Node> _collapsedContainer, _expandedContainer, _collapsedContent;
    Ref<Template> _expandedContent;  // until it is first needed
    Observable<bool> _overrideSorting;
    Observable<Action<>> _expand{{this, &Expando::Expand}}, _collapse{[this] { Collapse(); }};
    Weak<ScrollRect> _heldScroll;  // stands still meanwhile
    Connection _backKey;
};

struct IExpandoContent {
    virtual void Follow(Expando& expando) = 0;
};

template <class M = Object>
class ExpandoContent : public ViewModel<M>, public IExpandoContent {
public:
    using State = Expando::State;

    static void Describe(PartFields& f) { PART_FIELDS(f, ExpandoContent, _contentRectTransformLayout); }

    void Follow(Expando& expando) override {
        _expando = &expando;
        _connections +=
            expando.IsTransitioning.AddListener([this](bool on) { _expansionTransitioning.Set(on); });
        _connections += expando.CurrentState.AddListener([this](State state) { OnStateChange(state); });
        _connections +=
            expando.ExpansionPercent.AddListener([this](float percent) { HandlePercent(percent); });
        _connections +=
            expando.ModelObservable.AddListener([this](const Ref<Object>& model) { this->Bind(model); });
    }

    // Without an expando, as a screen of its own.
    void InitializeStandalone(Ref<M> model) {
        _isStandalone.Set(true);
        this->Bind(std::move(model));
        OnStateChange(State::EXPANDED);
        HandlePercent(1);
    }
    void CollapsingStandalone() { OnStateChange(State::COLLAPSING); }
    void HandlePercent(float percent) { _expansionPercent.Set(percent); }

protected:
    void Fields(ObservableBinder& binder) override {
        FIELDS(
            binder, _expansionTransitioning, _expansionState, _expansionPercent, _isExpanded, _isStandalone);
        ViewModel<M>::Fields(binder);
    }
    virtual void OnStateChange(State state) {
        _expansionState.Set(state);
        _isExpanded.Set(state == State::EXPANDED || state == State::EXPANDING);
        if (_expando && _contentRectTransformLayout) {
            _expando->PlaceCollapsedContent(*_contentRectTransformLayout);
        }
    }

    Weak<Expando> _expando;

private:
    Weak<RectTransformLayout> _contentRectTransformLayout;
    Observable<bool> _expansionTransitioning, _isExpanded, _isStandalone;
    Observable<State> _expansionState;
    Observable<float> _expansionPercent;
    Connections _connections;
};

template <class M = Object>
class ExpandoLoader : public ViewModel<M> {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ExpandoLoader, _expandoSkeleton, _collapsedContent, _expandedContent, _expandOnStart);
    }

    void Expand() { _expando ? _expando->Expand() : void(_expandOnStart = true); }
    void Collapse() { _expando ? _expando->Collapse() : void(_expandOnStart = false); }

protected:
    void OnStarted() override {
        _expando = _expandoSkeleton->Instantiate(this->node).template Get<Expando>();
        _expando->ModelObservable.Set(this->ModelObject());
        _expando->SetContents(_collapsedContent, _expandedContent);
        if (_expandOnStart) Expand();
    }
    void OnModelUpdate() override {
        ViewModel<M>::OnModelUpdate();
        if (_expando) _expando->ModelObservable.Set(this->ModelObject());
    }
    void OnModelUnBind() override {
        ViewModel<M>::OnModelUnBind();
        if (_expando) _expando->ModelObservable.Set(nullptr);
    }

private:
    Ref<Template> _expandoSkeleton, _collapsedContent, _expandedContent;
    bool _expandOnStart = false;
    Weak<Expando> _expando;
};

}
