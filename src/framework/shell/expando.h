// An Expando is a card in a list that can grow to fill the
// screen, where it shows more of its model, and shrink back.
//
// Each row of the list has an ExpandoLoader. It names two templates, one for the collapsed
// card and one for the expanded card, and the root node of each has an ExpandoContent. The
// collapsed content is kept while the card is expanded: it stays where it is, or moves to
// the top of the expanded content's _contentRectTransformLayout.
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

// Raised when an Expando begins to expand, has expanded, or begins to collapse.
struct ExpandoChangedEvent : SingletonEvent<ExpandoChangedEvent> {
    ::Harbix::Expando* Expando = nullptr;
};

class Expando : public ObservableBehaviour {
public:
    enum class State : int32_t { COLLAPSED = 0, COLLAPSING = 1, EXPANDED = 2, EXPANDING = 3 };

    static void Describe(PartFields& f);
    static bool IsExpanded() { return !ExpandedExpandos().empty(); }  // whether any Expando is expanded
    static void CollapseAllExpandos();

    void SetContents(Ref<Template> collapsed, Ref<Template> expanded);  // call it only once
    void Expand();
    void Collapse(bool instant = false);
    // Moves the collapsed content into `layout` when the card
    // has expanded, and back when it begins to collapse.
    void PlaceCollapsedContent(RectTransformLayout& layout);

    Observable<State> CurrentState;
    Observable<bool> IsTransitioning;
    Observable<float> ExpansionPercent;  // 0 to 1
    Observable<Ref<Object>> ModelObservable;

private:
    static std::vector<Expando*>& ExpandedExpandos();
    void Fields(ObservableBinder& binder) override;
    void OnDisabled() override;
    void OnDraw(Painter& painter) override;

    bool IsOpen() const { return CurrentState == State::EXPANDED || CurrentState == State::EXPANDING; }
    Node& CreateContent(Node& container, const Template& content);
    void BeginTransition(State state, float seconds);
    Routine AnimateExpansion(float target, float seconds);
    void SetExpansion(float percent);
    void OnEndTransition();

    Weak<Node> _collapsedContainer, _expandedContainer, _collapsedContent;
    Ref<Template> _expandedContent;  // null once the expanded content has been created
    Observable<bool> _overrideSorting;
    Observable<Action<>> _expand{{this, &Expando::Expand}}, _collapse{[this] { Collapse(); }};
    Weak<ScrollRect> _disabledScroll;  // the list's scroll view, disabled while the card is expanded
    Connection _backKeyHandler;
};

struct IExpandoContent {
    // Called once, when the content has been created.
    virtual void AttachTo(Expando& expando) = 0;
};

// The view model of an Expando's collapsed or expanded content. It shows the Expando's model.
template <class M = Object>
class ExpandoContent : public ViewModel<M>, public IExpandoContent {
public:
    using State = Expando::State;

    static void Describe(PartFields& f) { PART_FIELDS(f, ExpandoContent, _contentRectTransformLayout); }

    void AttachTo(Expando& expando) override {
        _expando = &expando;
        _connections +=
            expando.IsTransitioning.AddListener([this](bool on) { _expansionTransitioning.Set(on); });
        _connections += expando.CurrentState.AddListener([this](State state) { OnStateChange(state); });
        _connections +=
            expando.ExpansionPercent.AddListener([this](float percent) { HandlePercent(percent); });
        _connections +=
            expando.ModelObservable.AddListener([this](const Ref<Object>& model) { this->Bind(model); });
    }

    // Shows the content without an Expando, as a screen of its own.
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
        SCREEN_FIELDS(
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

// Part of each row: creates the row's Expando and passes the row's model on to it.
template <class M = Object>
class ExpandoLoader : public ViewModel<M> {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ExpandoLoader, _expandoSkeleton, _collapsedContent, _expandedContent, _expandOnStart);
    }

    void Expand() {
        if (_expando) {
            _expando->Expand();
        } else {
            _expandOnStart = true;
        }
    }
    void Collapse() {
        if (_expando) {
            _expando->Collapse();
        } else {
            _expandOnStart = false;
        }
    }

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
