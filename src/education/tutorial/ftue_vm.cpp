/*
 * Runs one tutorial step by step. Run enters step 0; EnterStep raises the step's event, performs
 * the step and moves on at once unless PerformStep says that it has to wait. A wait ends in
 * OnTick, by a key, or from outside through NextStep or TryUnblockSequence. After the last step,
 * or when an end is forced, the callback given to Run is called. FadeAway clears _model, which
 * stops all stepping, and the node is destroyed once its views have closed. Event handlers can
 * move or end the tutorial in the midst of a step, so state is checked again after them.
 */
#include "education/tutorial/ftue_vm.h"

#include "app/lobby/tooltips/visible_rects.h"
#include "engine/app.h"
#include "engine/input.h"
#include "framework/binders/pooling_list_binder.h"
#include "framework/binders/snapping_scrollers.h"
#include "framework/mvvm/keystroke_event.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

using enum FtueStepType;

void FtueVM::Describe(PartFields& f) {
    // The order of _highlightVM matters: a step picks its entry by HighlightNumber, and
    // HasLostItsObject watches entry 0.
    PART_FIELDS(f, FtueVM, _overlayVM, _floatingCharacterVM, _fullscreenCharacterVM, _ledgerBubbleVM,
        _smallBubbleVM, _smallBubbleVerticalVM, _pointerVM, _sortOrderVM, _highlightVM);
}

void FtueVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _canSkipStep, _catchesTaps, _hasMoreToSay, _skipStep, _nextFtueStep, _skipFtue,
        _exitFtueStep);
}

// ---- From step to step ----

void FtueVM::Run(Ref<FtueModel> model, Action<> onFinished) {
    _model = std::move(model);
    _onFinished = std::move(onFinished);
    // Typing ends a tip that explains an object, but leads any other tip to its next step.
    _keystrokes = PriorityEvents<KeystrokeEvent>::RegisterHighestPriority([this](auto& e) {
        // A player who goes on typing doesn't need the tip.
        if (IsTip() && _canSkipStep && !e.Keystroke.text.Empty()) NextStep(/*forceEnd=*/_explainsObject);
    });
    // This comes last because steps that don't wait run inside this call. With an empty script,
    // even _onFinished is called before Run returns.
    EnterStep(/*step=*/0, /*forceEnd=*/false);
}

void FtueVM::NextStep(bool forceEnd) {
    // Without a model the tutorial is over, so a late button press or trigger does nothing.
    if (_model) EnterStep(_step + 1, forceEnd);
}

void FtueVM::ExitToLobby() {
    if (!NetworkHealthHelper::IsInternetReachable()) return;
    // The tutorial ends before the navigation, because BlocksNavigation can be true while it runs.
    NextStep(/*forceEnd=*/true);
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
}

// Steps that don't wait enter the next one recursively. In a script of 3 steps, step 3 is past the
// end and completes the tutorial.
void FtueVM::EnterStep(int step, bool forceEnd) {
    _step = step;
    const bool isComplete = forceEnd || step >= std::ssize(_model->Script->Steps);
    auto event = _model->EventAt(step, isComplete);
    // A handler of the event may lead the tutorial to another step, or end it.
    auto isOvertaken = [&] { return !_model || _step != step; };
    _currentStep = event.FtueStep.As<FtueScriptStep>();
    // This copy holds on to the step, because a nested EnterStep replaces _currentStep while
    // PerformStep still uses its reference.
    auto current = _currentStep;
    // The wait of the previous step is cleared before handlers run, so that its timer or
    // permission to skip can't carry over.
    _secondsLeft.reset();
    SetCanSkip(false);
    DomainEvents::Raise(event);
    if (isOvertaken()) return;
    if (event.IsComplete) return _onFinished();
    // PerformStep may have moved on by itself, as RETURN_IF_OBJECT_NOT_FOUND does. Without the
    // second check, NextStep would then be called once too often.
    if (!PerformStep(*current) && !isOvertaken()) NextStep();
}

bool FtueVM::PerformStep(const FtueScriptStep& step) {
    switch (step.StepType) {
        case DELAY:
            // With a delay of 0 no timer is set, so the step lasts until a tap or a call from
            // outside ends it.
            if (step.Delay > 0) _secondsLeft = step.Delay;
            SetCanSkip(step.ClickToContinue);
            return true;
        case BLOCKING:
        case BLOCKING_TILE_MOVE:
        case LEXARO_MOVE:
            // Once set by a step, Killed stays set, whatever later steps say.
            _model->Killed |= step.KillFtue;
            SetCanSkip(step.ClickToContinue);
            return true;
        // OnTick ends ANIMATION_WAIT when no view is closing any more. LEXARO_GAME has no such end
        // here and waits for a call from outside.
        case ANIMATION_WAIT:
        case LEXARO_GAME: return true;
        case SCROLL_TO_ITEM:
        case CAROUSEL_SCROLL_TO_ITEM:
        case LOAD_POOLING_LIST_ELEMENTS:
            ScrollToObject(step);
            // The wait doesn't depend on whether the object was found: ScrollToObject merely logs
            // a missing one.
            if (step.ScrollTime > 0) _secondsLeft = step.ScrollTime;
            return step.ScrollTime > 0;
        case RETURN_IF_OBJECT_NOT_FOUND:
            if (!SearchPaths(step.LookupObject)) NextStep(/*forceEnd=*/true);
            return false;
        case DYNAMIC_CONTENT:
            if (!step.DynamicTrigger.Empty()) Service<ITriggerService>()->CheckTrigger(step.DynamicTrigger);
            return false;
        case POPUP:
            // Nothing sets this back, so navigation stays unblocked for the rest of the tutorial.
            _blocksNavigation = false;
            _model->Killed |= step.KillFtue;
            if (!step.Popup.Empty()) {
                Service<IPopupsService>()->OpenPopup(
                    Service<IDynamicContentRuleService>()->GetRegisteredPopup(step.Popup));
            }
            return false;
        default: ShowStep(step); return false;
    }
}

void FtueVM::TryUnblockSequence(const Text& trigger) {
    if (_currentStep && _currentStep->IsReleasedBy(trigger)) NextStep();
}

void FtueVM::SetCanSkip(bool can) {
    _canSkipStep.Set(can);
    // Taps during a tip still reach the screen below; OnTick notices them by itself.
    _catchesTaps.Set(can && !IsTip());
}

static bool CoversPoint(Node& node, Vec2 screen) {
    return node.Rect() &&
        node.Rect()->LocalRect().Contains(Camera::Of(node).ScreenToLocal(screen, node.Place()));
}

// Whether any step of the tutorial highlights what is at this point.
bool FtueVM::IsExplained(Vec2 screen) const {
    // All steps count, not just the current one, so a tap on an object that a later step
    // highlights doesn't end the tip.
    return std::ranges::any_of(_model->Script->Steps, [&](auto& step) {
        Node* thing = step.StepType == HIGHLIGHT ? SearchPaths(step.LookupObject) : nullptr;
        return thing && CoversPoint(*thing, screen);
    });
}

void FtueVM::OnTick() {
    if (!_model) {
        // After FadeAway the node stays until its views have faded out.
        if (!IsAnyViewClosing()) node->Destroy();
        return;
    }
    const bool wasReadable = _hasFoundObject && (_canSkipStep || !IsTip());
    if (HasLostItsObject()) {
        // A tutorial that couldn't be read doesn't count as complete, and comes again another time.
        if (wasReadable) return NextStep(/*forceEnd=*/true);
        // This skips EnterStep, so no event reports the tutorial as complete.
        return _onFinished();
    }
    const bool isGuideShown = _floatingCharacterVM->Opacity() > 0;
    const bool isTapBesideGuide = Input::WasPrimaryPressed() && Input::WasAnythingPressed() &&
        !(isGuideShown && CoversPoint(*_floatingCharacterVM->node, Input::MousePosition()));
    if (IsTip() && _canSkipStep && isTapBesideGuide) {
        // A tap on an explained object leads to the next step, and a tap elsewhere ends a tip
        // about an object. A tap on the guide itself does neither.
        const bool leavesTip = _explainsObject && !IsExplained(Input::MousePosition());
        return NextStep(/*forceEnd=*/leavesTip);
    }
    // A tap on what the tutorial shows through a window in the overlay works as usual, and also leads to the
    // next step.
    if (Input::WasPrimaryPressed()) {
        _isWindowPressed = !IsTip() &&
            !_overlayVM->node->Get<FtueOverlay>()->HitTest(Input::MousePosition(), Camera::Of(*node));
    }
    if (!Input::IsPrimaryHeld()) {
        // The press is forgotten on release even if the step can't be skipped, so it can't count
        // for a later step.
        const bool wasWindowPressed = std::exchange(_isWindowPressed, false);
        if (wasWindowPressed && _canSkipStep) return NextStep();
    }
    bool isOver = false;
    if (_secondsLeft) {
        *_secondsLeft -= Time::Delta();
        // A delay of 0.5 with frames of 0.2 seconds leaves 0.3, 0.1 and then -0.1, so the step
        // ends in the third frame.
        isOver = *_secondsLeft < 0;
    } else {
        isOver = _currentStep->StepType == ANIMATION_WAIT && !IsAnyViewClosing();
    }
    if (isOver) NextStep();
}

bool FtueVM::IsAtStep(FtueSequences sequence, const std::vector<int>& steps) const {
    return _model && _model->Entry.SequenceType == sequence && std::ranges::count(steps, _step);
}

bool FtueVM::WaitsForMove() const {
    return _currentStep &&
        (_currentStep->StepType == BLOCKING_TILE_MOVE || _currentStep->StepType == LEXARO_MOVE);
}

bool FtueVM::IgnoresBackKey() const {
    if (!IsTip()) return false;
    if (!_canSkipStep) return true;
    return std::ranges::all_of(_model->Script->Steps, [](auto& step) { return step.Text.Empty(); });
}

void FtueVM::FadeAway() {
    // Cleared first, so that nothing below can enter another step.
    _model = nullptr;
    ScrollBack();
    SetCanSkip(false);
    for (auto* view : node->GetInChildren<FtueTemplateVM>(/*inactiveToo=*/true)) view->Close();
    // An inactive node gets no ticks, so OnTick couldn't destroy it later.
    if (!node->ActiveInHierarchy()) node->Destroy();
}

// ---- What steps show ----

void FtueVM::ShowStep(const FtueScriptStep& step) {
    if (!step.Text.Empty()) {
        // Steps without text leave the value as it is. At step 1 of 4, steps 2 and 3 are searched.
        _hasMoreToSay.Set(std::ranges::any_of(_model->Script->Steps | std::views::drop(_step + 1),
            [](auto& later) { return !later.Text.Empty(); }));
    }
    switch (step.StepType) {
        case CHARACTER: {
            const bool isFullscreen = step.TemplateView == CharacterType::FULLSCREEN;
            auto& character = isFullscreen ? _fullscreenCharacterVM : _floatingCharacterVM;
            return character->Hydrate(step);
        }
        case BUBBLE: {
            // The order has to match the numeric values of step.Type, which is the index here. A
            // value beyond the array makes at() throw.
            const std::array bubbles{_smallBubbleVM, _smallBubbleVerticalVM, _ledgerBubbleVM};
            return bubbles.at(size_t(step.Type))->Hydrate(step);
        }
        case POINTER: return _pointerVM->Hydrate(step);
        case HIGHLIGHT:
            // A negative number becomes a huge size_t and so ends in the error below.
            if (size_t(step.HighlightNumber) < _highlightVM.size()) {
                auto& highlight = *_highlightVM[size_t(step.HighlightNumber)];
                highlight.Hydrate(step);
                // This remembers any object found so far, whereas _explainsObject follows the
                // latest highlight step.
                _hasFoundObject |= highlight.HasTarget();
                // Without their objects, simple tutorials (see Explains) end, but others go on.
                _explainsObject =
                    !step.LookupObject.Empty() && (!_model->Entry.Explains.empty() || highlight.HasTarget());
                return;
            }
            return Log::Error("Unable to find ftue highlight vm");
        case SORT_ORDER: return _sortOrderVM->Hydrate(step);
        case OVERLAY: return _overlayVM->Hydrate(step);
        case CLEAR: return ClearViews(step);
        default: return;  // other screens react to the FtueStepEvent of these steps
    }
}

// Highlights and lifted objects stay; their own steps or FadeAway close them.
void FtueVM::ClearViews(const FtueScriptStep& step) {
    if (step.ClearCharacters) {
        _floatingCharacterVM->Close();
        _fullscreenCharacterVM->Close();
    }
    if (step.ClearBubbles) {
        _ledgerBubbleVM->Close();
        _smallBubbleVM->Close();
        _smallBubbleVerticalVM->Close();
    }
    if (step.ClearPointers) _pointerVM->Close();
    if (step.OverlayVisible) {
        // The overlay opens here if the step's AnimationType is INTRO, as with any other view.
        _overlayVM->Hydrate(step);
    } else {
        _overlayVM->Close();
    }
}

void FtueVM::ScrollToObject(const FtueScriptStep& step) {
    Node* item = SearchPaths(step.LookupObject);
    if (!item) {
        return Log::Warn(
            "Unable to find object for FtueScrollToItem Step", {{"lookup_object", step.LookupObject}});
    }
    if (auto* list = item->Get<PoolingListBinder>(); list && step.StepType == LOAD_POOLING_LIST_ELEMENTS) {
        return list->LoadAllElements();
    }
    if (auto* carousel = item->GetInParents<CenteringScroller>();
        carousel && step.StepType == CAROUSEL_SCROLL_TO_ITEM) {
        return carousel->GoToItem(*item);
    }
    auto* scroll = item->GetInParents<ScrollRect>();
    if (!scroll || !item->Rect() || step.StepType != SCROLL_TO_ITEM) {
        return Log::Warn("missing key components", {{"lookup_object", step.LookupObject}});
    }
    // Only the first scroll is recorded, so that ScrollBack returns to the position before the
    // tutorial and not to one between two steps.
    if (!_scrolled.list) _scrolled = {scroll, item->Rect(), scroll->content->anchoredPosition};
    Start(AutoScrollHelper{scroll, item->Rect(), step.AnchorPoint, step.EasingType, step.ScrollOffset}
            .AutoScroll(step.ScrollTime));
}

static Routine MoveContent(Weak<ScrollRect> list, Vec2 to) {
    constexpr float duration = 0.3f;
    const Vec2 from = list->content->anchoredPosition;
    for (float t = 0; t < 1;) {
        co_await NextFrame();
        // The list can vanish between frames, and a player who drags it takes over.
        if (!list || !list->content || list->IsDragging()) co_return;
        t = std::min(t + Time::Delta() / duration, 1.f);
        list->content->anchoredPosition =
            Lerp(from, to, TweenEquation::Evaluate(EquationEnum::SineEaseInOut, t));
    }
}

// Scrolls the list back to where it was before the tutorial. If the explained item couldn't be seen from
// there, the list stays, because the player may want to tap the item.
void FtueVM::ScrollBack() {
    // Taking the record out means that a second call finds nothing to scroll.
    const auto [list, item, from] = std::exchange(_scrolled, {});
    if (!list || !list->content || !item || !list->IsActiveAndEnabled()) return;
    auto& view = list->View();
    const auto visibleArea = view.LocalRect();
    // The content will move by this much. If it went from y 0 to 300, the item will end up 300
    // lower than it is now, and that place has to be visible.
    const Vec2 back = from - Vec2(list->content->anchoredPosition);
    const Vec2 middle = view.ToLocal(item->ToWorld(item->LocalRect().Center())).Flat() + back;
    // The list runs the routine, because the tutorial's node may be destroyed before it ends.
    if (visibleArea.Contains(middle)) list->Start(MoveContent(list, from));
}

bool FtueVM::IsAnyViewClosing() const {
    return std::ranges::any_of(node->GetInChildren<FtueTemplateVM>(), &FtueTemplateVM::IsClosing);
}

void FtueVM::OnLateTick() {
    // Checked this late because everything else that uses the back key goes first.
    if (Input::WasBackKeyPressed() && _canSkipStep) return NextStep(/*forceEnd=*/true);
    // Views move before their rectangles are read below, so that the windows fit the highlights in
    // the same frame.
    for (auto* placed : node->GetInChildren<FtuePlacedVM>()) placed->FollowTarget();
    Node& overlay = *_overlayVM->node;
    std::vector<FtueOverlay::Window> windows;
    for (auto& highlight : _highlightVM) {
        // A window stays open while its highlight fades out.
        if (highlight->Opacity() > 0) {
            windows.push_back({RectSeenFrom(*highlight->node, overlay), highlight->CornerRadius()});
        }
    }
    for (auto& mask : InvertedMasks) {
        if (mask) windows.push_back({RectSeenFrom(*mask, overlay)});
    }
    overlay.Get<FtueOverlay>()->SetWindows(std::move(windows));
}

}
