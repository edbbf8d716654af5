/*
 * Grows a card from the rectangle of its row to the whole canvas and back. Expand takes the list's
 * lock, stops its scrolling and listens for the back key; Collapse undoes this. Both go through
 * BeginTransition, whose routine moves the rectangle frame by frame until OnEndTransition settles
 * the state. The contents follow through the observables. SetContents must come before the first
 * Expand, which creates the expanded content.
 */
#include "framework/shell/expando.h"

#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/painter.h"
#include "engine/scroll_rect.h"
#include "framework/binders/tween_equation.h"
#include "framework/mvvm/priority_events.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/api/triggers.h"

namespace Harbix {

using enum Expando::State;
static constexpr float ExpandSeconds = 0.35f, CollapseSeconds = 0.25f, InstantCollapseSeconds = 0.01f;

// The list is never deleted, so it can still be used while static objects are destroyed at exit.
std::vector<Expando*>& Expando::ExpandedExpandos() {
    static auto& expandos = *new std::vector<Expando*>;
    return expandos;
}

void Expando::CollapseAllExpandos() {
    // Works on a copy because Collapse erases from the list. The weak pointers cover cards that
    // are destroyed along the way.
    for (auto& expando : std::vector<Weak<Expando>>(ExpandedExpandos().begin(), ExpandedExpandos().end())) {
        if (expando) expando->Collapse();
    }
}

void Expando::Describe(PartFields& f) {
    PART_FIELDS(f, Expando, _collapsedContainer, _expandedContainer);
}

void Expando::Fields(ObservableBinder& binder) {
    binder.Field("_state", CurrentState);
    binder.Field("_isTransitioning", IsTransitioning);
    binder.Field("_expansionPercent", ExpansionPercent);
    SCREEN_FIELDS(binder, _overrideSorting, _expand, _collapse, ModelObservable);
}

void Expando::SetContents(Ref<Template> collapsed, Ref<Template> expanded) {
    // The collapsed content is created at once, the expanded one only when the card first expands.
    _collapsedContent = &CreateContent(*_collapsedContainer, *collapsed);
    _expandedContent = std::move(expanded);
}

Node& Expando::CreateContent(Node& container, const Template& content) {
    Node& createdContent = content.Instantiate(&container);
    for (auto* view : createdContent.GetAll<IExpandoContent>()) view->AttachTo(*this);
    return createdContent;
}

void Expando::PlaceCollapsedContent(RectTransformLayout& layout) {
    if (!_collapsedContent) return;
    auto& rect = *_collapsedContent->Rect();
    if (CurrentState == EXPANDED) {
        layout.AddToIgnoreList(_collapsedContent.Get());
        _collapsedContent->SetParent(layout.node, false);
        rect.anchorMin = Vec2{0, 1};
        rect.anchorMax = Vec2{1, 1};
        // Together with the anchors, this makes a strip along the top edge as high as the row: for
        // a row of height 120 it reaches from -120 to 0.
        rect.offsetMin = Vec2{0, -node->Parent()->Rect()->Size().y};
        rect.offsetMax = Vec2{};
    } else if (CurrentState == COLLAPSING) {
        layout.Rect()->anchoredPosition = Vec2{layout.Rect()->anchoredPosition->x, 0};
        _collapsedContent->SetParent(_collapsedContainer.Get(), false);
        rect.anchorMin = Vec2{};
        rect.anchorMax = Vec2{1, 1};
        rect.offsetMin = Vec2{};
        rect.offsetMax = Vec2{};
    }
}

void Expando::Expand() {
    if (IsOpen() || !IsActiveAndEnabled()) return;
    auto* list = node->GetInParents<ILockable>();
    // Checked before anything is changed, so a refused card stays as it was. The lock lets one
    // card of the list be open at a time.
    if (list && list->IsLocked()) {
        return Log::Info("Trying to expand while another expando is already expanded.");
    }
    if (list) list->SetLock(true);
    if (auto content = std::exchange(_expandedContent, nullptr)) CreateContent(*_expandedContainer, *content);
    // Only a scroll view that was enabled is remembered, so Collapse doesn't enable one that was
    // already off.
    if (auto* scroll = node->GetInParents<ScrollRect>(); scroll && *scroll->enabled) {
        _disabledScroll = scroll;
        _disabledScroll->enabled = false;
    }

    _backKeyHandler = PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](auto& event) {
        // An open popup gets the back key first, unless the card itself is inside a popup.
        if (Service<IPopupsService>()->IsPopupOpen() && !node->GetInParents<Popup>()) return;
        event.stopPropagation = true;
        Collapse();
    });
    ExpandedExpandos().push_back(this);
    BeginTransition(EXPANDING, ExpandSeconds);
}

void Expando::Collapse(bool instant) {
    if (!IsOpen()) return;
    if (auto* list = node->GetInParents<ILockable>()) list->SetLock(false);
    if (auto scroll = std::exchange(_disabledScroll, nullptr)) scroll->enabled = true;
    _backKeyHandler = {};
    std::erase(ExpandedExpandos(), this);
    BeginTransition(COLLAPSING, instant ? InstantCollapseSeconds : CollapseSeconds);
}

// A disabled component can't run routines, so the card collapses at once.
void Expando::OnDisabled() {
    // If the card is already collapsing, this does nothing, and the next two calls finish the
    // transition in place of the routine. If it is fully collapsed, OnEndTransition returns early.
    Collapse();
    SetExpansion(0);
    OnEndTransition();
}

void Expando::BeginTransition(State state, float seconds) {
    CurrentState.Set(state);
    IsTransitioning.Set(true);
    // Ends the running animation, or the loop that follows the window, so that two routines don't
    // set the rectangle in turns.
    StopAll();
    if (IsActiveAndEnabled()) Start(AnimateExpansion(state == EXPANDING ? 1 : 0, seconds));
    ExpandoChangedEvent::Raise(this);
}

Routine Expando::AnimateExpansion(float target, float seconds) {
    // Starts from the current value, so a card that is collapsed at 0.4 shrinks from there without
    // a jump.
    float from = ExpansionPercent;
    for (float t = 0; t < seconds; t += Time::Delta()) {
        SetExpansion(Lerp(from, target, TweenEquation::Evaluate(EquationEnum::CubicEaseOut, t / seconds)));
        co_await NextFrame();
    }
    // The loop ends without reaching the target exactly, so it is set here.
    SetExpansion(target);
    OnEndTransition();
    // The window may be resized, and the row may move.
    while (CurrentState == EXPANDED) {
        co_await NextFrame();
        SetExpansion(1);
    }
}

// Sets the card's rectangle: 0 is the rectangle of its row, 1 is the whole canvas.
void Expando::SetExpansion(float percent) {
    Vec2 low, high;
    // The offsets are the distances from the row's corners to the canvas's, scaled by the
    // percentage. If the row begins at -50 and the canvas at -300 in the row's space, the low
    // offset is -250 at 1 and -125 at 0.5. At 0 neither the parent nor the canvas is needed.
    if (percent > 0) {
        auto& row = *node->Parent()->Rect();
        auto screen = node->GetInParents<Canvas>()->Root().Rect()->WorldRect();
        low = (row.ToLocal(screen.Min()).Flat() - row.LocalRect().Min()) * percent;
        high = (row.ToLocal(screen.Max()).Flat() - row.LocalRect().Max()) * percent;
    }
    Rect()->offsetMin = low;
    Rect()->offsetMax = high;
    ExpansionPercent.Set(percent);
    // A card that opens is on top from the first frame; one that collapses stays there until it is
    // below half.
    _overrideSorting.Set(IsOpen() || percent >= 0.5f);
}

void Expando::OnEndTransition() {
    if (!IsTransitioning) return;
    // Set before IsTransitioning, so that listeners to the end of the transition see the final
    // state.
    CurrentState.Set(IsOpen() ? EXPANDED : COLLAPSED);
    IsTransitioning.Set(false);
    if (auto* group = node->Get<CanvasGroup>()) group->ignoreParentGroups = IsOpen();
    // A finished collapse raises no event; its beginning already did.
    if (!IsOpen()) return;
    Service<ITriggerService> triggers;
    triggers->HintClose(/*force=*/true, /*raiseEvent=*/true);
    triggers->CheckTrigger(Triggers::EnterAnyExpando);
    ExpandoChangedEvent::Raise(this);
}

// The list clips its rows, but an expanded card must not be clipped.
void Expando::OnDraw(Painter& painter) {
    if (_overrideSorting) painter.Unclip();
}

}
