/*
 * Moves a lobby panel in or out and manages the content inside it. ChangeState on the panel's data
 * raises a change, OnModelUpdate answers it by starting a tween, and the end of the tween raises a
 * completion event and informs the content. Content is loaded asynchronously at the first showing,
 * so it can arrive before or after the panel has stopped, and both paths have to inform it. The
 * start of a match usually destroys the content and resets the state, so that the next showing
 * begins afresh.
 */
#include "app/lobby/lobby_panel.h"

#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/parts.h"
#include "framework/binders/tweener.h"
#include "framework/shell/api/display_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

using enum LobbyPanelState;
using enum LobbyPanelNavigationEvent::NavigationState;

void LobbyPanelData::ChangeState(
    LobbyPanelState state, Ref<NavigationModel> current, NavigationViews previous, bool firstLoad) {
    // A repeated state would restart its movement, so it is ignored. Only IS_SAME_TAB may repeat,
    // because the content is informed each time the open view is chosen again.
    if (state == PanelState && state != IS_SAME_TAB) return;
    auto indexOf = [this](NavigationViews view) {
        auto found = std::ranges::find(_footerPanelsOrder, view);
        // A view that is missing from the order counts as -1, which places it left of all the
        // others.
        return found == _footerPanelsOrder.end() ? -1 : found - _footerPanelsOrder.begin();
    };
    const bool goesRight = indexOf(current->View) > indexOf(previous);
    // The panel in this state comes from the right side, or leaves to it.
    const LobbyPanelState stateOnRight = goesRight ? SLIDE_IN : SLIDE_OUT;
    // With home at index 2 and the arena at 3, going to the arena gives the arena -1, so it enters
    // from the right, and home 1, so it leaves to the left. On the way back the arena has -1 again
    // and leaves to the right, while home has 1 and enters from the left.
    DirectionToAnimate = state == stateOnRight ? -1 : 1;
    Current = std::move(current);
    FirstLoad = firstLoad;
    PanelState = state;
    // Comes last, because OnModelUpdate reads all the fields set above.
    RaiseChange();
}

void LobbyPanelVM::Describe(PartFields& f) {
    PART_FIELDS(f, LobbyPanelVM, _root);
}

void LobbyPanelVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _networkVisualState);
    ViewModel::Fields(binder);
}

Text LobbyPanelVM::GetAssetContext() const {
    // Each panel type has a context of its own, so that Unload can release its assets without
    // touching those of other panels.
    return Model() ? "LobbyPanel_" + EnumName(Model()->PanelType) : Text(AssetContext::OTHER);
}

void LobbyPanelVM::OnModelBind() {
    ViewModel::OnModelBind();
    _tweener = &node->GetOrAdd<Tweener>();
    _connections +=
        DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& e) { OnNavigation(e); });
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [this](auto& e) { OnInternetUpdated(e.IsReachable()); });
}

void LobbyPanelVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _connections.Clear();
}

// ---- Coming and going ----

void LobbyPanelVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    // A movement left over from the previous state would pull the panel away from the position set
    // below.
    _tweener->StopTween(true);
    auto& panel = *Model();
    // On a display 1000 wide, direction -1 gives 1000, just beyond the right edge, and 1 gives
    // -1000.
    float offscreenX = -Service<IDisplayService>()->Width() * panel.DirectionToAnimate;
    switch (panel.PanelState) {
        case INIT: return SetActive(false);
        case IS_SAME_TAB:
            // The panel may still have been sliding in.
            Rect()->anchoredPosition = Vec2(0, Rect()->anchoredPosition->y);
            Load();  // after a match the content must be loaded again
            // Nothing moves in this state, so no tween would report the arrival.
            return NavigationShowComplete();
        case APPEAR:
            SetActive(true);
            Rect()->anchoredPosition = Vec2(0, Rect()->anchoredPosition->y);
            // The tween has no length and no target. It only calls the completion, after 0.3
            // seconds on the first load.
            return MovePanel(panel.FirstLoad ? PANEL_TRANSITION_TIME : 0, /*seconds=*/0, /*toX=*/{},
                &LobbyPanelVM::NavigationShowComplete);
        case SLIDE_IN:
        case SLIDE_UP_FROM_OFFSCREEN:
            SetActive(true);
            RaisePanelEvent(NAVIGATION_STARTED);
            Rect()->anchoredPosition = Vec2(offscreenX, Rect()->anchoredPosition->y);
            return MovePanel(panel.FirstLoad ? 1 : 0, PANEL_TRANSITION_TIME, /*toX=*/0,
                &LobbyPanelVM::NavigationShowComplete);
        case DISAPPEAR:
        case SLIDE_OUT:
        case SLIDE_UP_FROM_SCREEN:
            RaisePanelEvent(NAVIGATION_STARTED);
            // A panel that disappears stays in place for the length of the tween and is hidden
            // when it ends.
            return MovePanel(/*delay=*/0, PANEL_TRANSITION_TIME,
                panel.PanelState == DISAPPEAR ? std::nullopt : std::optional(offscreenX),
                &LobbyPanelVM::NavigationExitComplete);
    }
}

void LobbyPanelVM::MovePanel(
    float delay, float seconds, std::optional<float> toX, void (LobbyPanelVM::*complete)()) {
    _tweener->Tween(seconds, delay)
        .SetEquation(EquationEnum::CubicEaseOut)
        .SetCompleteDelegate({this, complete});
    if (toX) _tweener->MoveAnchoredX(*toX);
}

void LobbyPanelVM::RaisePanelEvent(LobbyPanelNavigationEvent::NavigationState state) {
    DomainEvents::Raise(LobbyPanelNavigationEvent{state, Model()->PanelType});
}

void LobbyPanelVM::NavigationShowComplete() {
    RaisePanelEvent(NAVIGATION_COMPLETED);
    // Content may still be loading, in which case the callback in Load makes these calls later.
    // The home panel has no Config, so it never has content here.
    if (auto* content = Content()) {
        content->OnNavigationUpdated(Model()->Current);
        content->OnNavigationShowComplete();
    }
}

void LobbyPanelVM::NavigationExitComplete() {
    RaisePanelEvent(NAVIGATION_COMPLETED);
    SetActive(false);
}

void LobbyPanelVM::SetActive(bool isActive) {
    auto* content = Content();
    if (!isActive) {
        if (content) content->OnNavigationHide();
        return node->SetActive(false);
    }
    node->SetActive(true);
    // Informs only content that is already there. Content still to come hears of it from the
    // callback in Load.
    if (content && !Model()->FirstLoad) content->OnNavigationShow();
    Load();
    // A panel opened without a connection gets OFFLINE_COMPLETE, while OnInternetUpdated sets
    // OFFLINE for a loss reported later.
    _networkVisualState.Set(NetworkHealthHelper::IsInternetReachable()
            ? InternetVisualState::ONLINE
            : InternetVisualState::OFFLINE_COMPLETE);
}

void LobbyPanelVM::OnInternetUpdated(bool isOnline) {
    if (IsActiveAndEnabled()) Load();
    _networkVisualState.Set(isOnline ? InternetVisualState::ONLINE : InternetVisualState::OFFLINE);
}

// ---- The content ----

void LobbyPanelVM::Load() {
    // Set when loading begins, not when it ends, so that a second call in the meantime doesn't
    // create the content twice.
    const bool wasLoaded = std::exchange(_isLoaded, true);
    if (wasLoaded || !Model()->Config.IsValid()) return;
    _contentLoad = _assets->CreateGameObjectAsync(
        Model()->Config,
        [this, view = _navigation->Current()->View](Node* newContent) {
            if (!newContent) return;
            _content = newContent;
            newContent->SetActive(true);
            auto* content = Content();
            // The player may have gone elsewhere during loading. The content then isn't informed
            // until SetActive shows it on a later visit.
            if (!content || _navigation->Current()->View != view) return;
            content->OnNavigationShow();
            content->OnNavigationUpdated(Model()->Current);
            content->OnNavigationShowComplete();
        },
        _root ? _root.Get() : node, GetAssetContext());
}

void LobbyPanelVM::Unload() {
    if (!std::exchange(_isLoaded, false)) return;
    _contentLoad = {};
    if (auto content = std::exchange(_content, nullptr)) content->Destroy();
    // Without this, ChangeState could take the next showing for a repetition and ignore it.
    Model()->Reset();
    if (Model()->PanelType != NavigationViews::LOBBY_HOME) {
        _assets->UnloadAssetBundleCacheContext(GetAssetContext());
    }
}

void LobbyPanelVM::OnNavigation(const NavigationEvent& evt) {
    using enum NavigationViews;
    if (evt.Route != NavigationRoute::GAME) return;
    const bool isArenaGame =
        evt.View == GAME_ARENA_LEXARO || evt.View == GAME_ARENA_RARADID || evt.View == GAME_ARENA_DAROREDI;
    // An arena match leaves only the arena panel's content in place. Any other match clears the
    // content of each panel, unless a native deep link led to it, in which case all keep theirs.
    const bool keepsContent = isArenaGame ? Model()->PanelType == LOBBY_ARENA : evt.IsNativeDeepLink;
    if (!keepsContent) Unload();
}

// ---- The background ----

void LobbyBGFade::Describe(PartFields& f) {
    PART_FIELDS(f, LobbyBGFade, _next);
}

void LobbyBGFade::OnTweenEnd() {
    // Both pictures are the same after this line, so the jump back to full opacity isn't seen.
    node->Get<Image>()->sprite = *_next->sprite;
    node->GetOrAdd<CanvasGroup>().alpha = 1;
}

}
