/*
 * Open turns a popup's config into a Request, whose content and skeleton are loaded one after the
 * other before InitializePopup puts the popup on top of _popups. A request ends either in
 * OnSkeletonLoaded or in AbandonRequest, and its callback then gets the content or null. Restack
 * follows changes to the stack: it decides which popups are active and what the blackout has to
 * do. Loads may finish within the call that starts them, and callbacks may open or destroy popups,
 * so the code around such calls relies on weak references and on the order of its steps.
 */
#include "framework/shell/popups_service.h"

#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/image.h"
#include "engine/player_attention.h"
#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/keystroke_event.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/place_gone_event.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/popup_blackout.h"

namespace Harbix {

namespace {

constexpr int BackKeyPriority = 100;

LogBuilder LogFor(const PopupConfig& config) {
    return Log::WithDimension("popup_name", config.assetName)
        .WithDimension("asset_bundle", config.assetBundleName);
}

// Makes a node transparent while this object exists, so that it isn't in the picture for the background. The
// node stays active, so its components don't notice.
class HiddenNode {
public:
    // Remembers the alpha from before, so that the destructor can put it back. An instance must
    // not be copied, since the end of the copy would show the node too early. The callers
    // therefore use a std::deque, whose emplace_back leaves the existing elements in place.
    explicit HiddenNode(Node& node) : _group(node.GetOrAdd<CanvasGroup>()), _alpha(_group.alpha) {
        _group.alpha = 0;
    }
    ~HiddenNode() { _group.alpha = _alpha; }

private:
    CanvasGroup& _group;
    const float _alpha;
};

}

PopupsService::PopupsService() {
    _lasting +=
        PriorityEvents<BackButtonEvent>::Register([this](auto& e) { OnBackButtonEvent(e); }, BackKeyPriority);
    // Popups keep keystrokes from the screen below. But letters get through when all popups are closing.
    _lasting += PriorityEvents<KeystrokeEvent>::Register(
        [this](auto& e) {
            // An open popup that isn't closing stops every keystroke. If all popups are closing,
            // those without text are still stopped. With an empty stack any_of gives false, so the
            // screen below gets the keystroke.
            e.stopPropagation = std::ranges::any_of(
                PopupStack(), [&](Popup* popup) { return !popup->IsClosing() || e.Keystroke.text.Empty(); });
        },
        BackKeyPriority);
    _lasting += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { OnTearDown(); });
    _lasting += DomainEvents::RegisterDomainEventHandler<LobbyPanelNavigationEvent>([this](auto& e) {
        if (e.State == LobbyPanelNavigationEvent::NavigationState::NAVIGATION_COMPLETED) RenewBackground();
    });
    _lasting +=
        DomainEvents::RegisterDomainEventHandler<PlaceGoneEvent>([this](auto&) { RenewBackground(); });
}

Canvas& PopupsService::PopupsCanvas() const {
    if (!Main::Instance()) throw InvalidOperation("Popups need the client's main component");
    return Main::Instance()->popupsCanvas->GetOrAdd<Canvas>();
}

// A snapshot without the popups whose weak reference has become null. Callers may change _popups
// while they go through it, but its pointers don't keep the popups alive.
std::vector<Popup*> PopupsService::PopupStack() const {
    std::vector<Popup*> stack;
    for (auto& popup : _popups) {
        if (popup) stack.push_back(popup.Get());
    }
    return stack;
}

// Index 0 is the lowest popup. With two popups open, 1 is the topmost one, while -1 and 2 give an
// empty text.
Text PopupsService::GetOpenPopupNameByIndex(int index) const {
    return index >= 0 && index < PopupCount() ? _popups[size_t(index)]->Content->popupConfig->assetName : "";
}

// ---- Opening ----

void PopupsService::Open(
    Ref<PopupConfig> config, bool forceNew, Answer<PopupContent*> onOpened, bool ignorePause) {
    if (_paused && !ignorePause) return onOpened(nullptr);
    if (!config) {
        Log().Error("The Popup config is null");
        return onOpened(nullptr);
    }
    _triggers->HintClose(/*force=*/true, /*raiseEvent=*/true);

    if (!forceNew) {
        Text id = config->GetId();
        // The earlier request will answer its own caller, so this one is refused with null rather
        // than queued. Requests with forceNew don't count, as they may exist beside others with
        // the same id.
        const bool isBeingLoaded = std::ranges::any_of(
            _requests, [&](auto& other) { return !other->forceNew && other->config->GetId() == id; });
        if (isBeingLoaded) return onOpened(nullptr);
        auto position = std::ranges::find_if(
            _popups, [&](auto& popup) { return !popup->IsClosing() && popup->uniqueID == id; });
        // If the popup is already open, it comes to the front.
        if (position != _popups.end()) {
            // Taken before the rotation, which may put another popup at `position`. If A is
            // wanted, the rotation turns A, B, C into B, C, A.
            Popup& popup = **position;
            std::rotate(position, position + 1, _popups.end());
            popup.node->SetSiblingIndex(std::numeric_limits<int>::max());
            Restack();
            popup.Content->OnFocus();
            return ReportOpened(popup, onOpened);
        }
    }
    auto request = Make<Request>();
    request->config = std::move(config);
    request->forceNew = forceNew;
    request->ignorePause = ignorePause;
    request->onOpened = std::move(onOpened);
    LoadPopup(request);
}

void PopupsService::LoadPopup(const Ref<Request>& request) {
    Node* canvas = PopupsCanvas().node;
    // Must come before the load, because OnContentLoaded may run within that call, and
    // RemoveRequest expects to find the request here.
    _requests.push_back(request);
    // Becomes null when RemoveRequest marks the request as destroyed, even though `request` still
    // keeps the object in memory. So it tells whether the popup is still being loaded.
    Weak<Request> pendingRequest = request;
    try {
        request->contentLoad = _assets->CreateGameObjectAsync(
            *request->config,
            [this, pendingRequest](Node* loadedNode) {
                if (pendingRequest) OnContentLoaded(*pendingRequest, loadedNode);
            },
            canvas, request->config->GetId());
    } catch (const Exception& e) {
        LogFor(*request->config).Error(e);
        if (pendingRequest) AbandonRequest(*request);
    }
    if (!pendingRequest) return;  // the popup has opened, or failed, within the call
    // The content may have arrived while the skeleton is still loading. It stays hidden until
    // InitializePopup has moved it into the skeleton.
    if (request->content) request->content->SetActive(false);
    _loadingScreen->StartLoading(request.Get(), [this, pendingRequest] {
        if (pendingRequest) AbandonRequest(*pendingRequest);
    });
}

void PopupsService::OnContentLoaded(Request& request, Node* loadedNode) {
    // Stored before the checks, so that AbandonRequest can destroy a node that turns out to be
    // unusable.
    request.content = loadedNode;
    auto* content = loadedNode ? loadedNode->Get<PopupContent>() : nullptr;
    if (!content) {
        LogFor(*request.config)
            .Error("The popup with the popup_config doesn't exist. Check the config again.");
    }
    // The pause may have begun after Open checked for it.
    if (!content || (_paused && !request.ignorePause)) return AbandonRequest(request);

    loadedNode->name = "Content";
    content->popupConfig = request.config;
    Node* canvas = PopupsCanvas().node;
    if (content->overrideDefaultSkeleton) {
        return OnSkeletonLoaded(request, &content->overrideDefaultSkeleton->Instantiate(canvas));
    }
    Weak pendingRequest(&request);
    auto load = _assets->CreateGameObjectAsync(
        {"Popup_Skeleton", "globals/immediate/all.ab"},
        [this, pendingRequest](Node* skeleton) {
            if (pendingRequest) OnSkeletonLoaded(*pendingRequest, skeleton);
        },
        canvas, request.config->GetId());
    // If the skeleton arrived within the call, the request has already ended and needs no
    // connection.
    if (pendingRequest) pendingRequest->skeletonLoad = std::move(load);
}

void PopupsService::OnSkeletonLoaded(Request& request, Node* skeletonNode) {
    auto* popup = skeletonNode ? skeletonNode->Get<Popup>() : nullptr;
    if (!popup || !request.content) {
        if (skeletonNode) skeletonNode->Destroy();
        return AbandonRequest(request);
    }
    // _requests may hold the last reference, but `request` is used until the end of this method.
    // Hooks that run during the initialisation also no longer see this popup as being loaded.
    auto keepAlive = RemoveRequest(request);
    try {
        InitializePopup(*popup, *request.content->Get<PopupContent>());
    } catch (const Exception& e) {
        // The player might have no way to close a popup that is only half initialised.
        LogFor(*request.config).Error(e);
        DestroyPopup(popup);
    }
    // This is so after an exception, or if the content has closed its popup while it was being
    // initialised. The caller then gets null instead of a popup that is about to vanish.
    if (popup->node->IsDestroying()) return request.onOpened(nullptr);
    _triggers->CheckTrigger(
        request.config->gameTrigger, /*callback=*/nullptr, /*allowDynamic=*/false, /*ignoreRules=*/false);
    ReportOpened(*popup, request.onOpened);
}

// The request must still be in _requests, because the search result is used unchecked. Marking it
// as destroyed clears the weak references in the callbacks of its loads and of the loading screen,
// so late calls do nothing. Callers must hold the returned reference for as long as they use
// `request`.
Ref<PopupsService::Request> PopupsService::RemoveRequest(Request& request) {
    auto place = std::ranges::find(_requests, &request, &Ref<Request>::Get);
    auto removedRequest = *place;
    _requests.erase(place);
    request.MarkAsDestroyed();
    if (_loadingScreen->IsLoading(&request)) _loadingScreen->StopLoading(&request);
    return removedRequest;
}

void PopupsService::AbandonRequest(Request& request) {
    auto keepAlive = RemoveRequest(request);
    if (request.content) {
        request.content->Destroy();
        request.content->SetActive(false);
    }
    // The request has left _requests by now, so it doesn't count as a user of its own assets.
    ReleaseAssets(request.config->GetId());
    Restack();  // the blackout may still be there only for this popup
    request.onOpened(nullptr);
}

void PopupsService::InitializePopup(Popup& popup, PopupContent& content) {
    popup.uniqueID = content.popupConfig->GetId();
    popup.node->name = content.popupConfig->assetName + "Popup";
    popup.Content = &content;
    content.PopupSkeleton = &popup;

    auto& rect = *content.Rect();
    // Anchors that differ on both axes stretch the content with its parent. From (0, 0) to (1, 1)
    // it fills the screen, but from (0, 0.5) to (1, 0.5) it has a height of its own, so the
    // skeleton takes the content's size.
    bool fillsScreen = rect.anchorMin->x != rect.anchorMax->x && rect.anchorMin->y != rect.anchorMax->y;
    if (fillsScreen) {
        popup.Rect()->FillParent();
    } else {
        popup.Rect()->SetSize(content.GetSize());
    }
    content.node->SetParent(popup.container.Get(), false);
    content.node->SetActive(true);

    IgnoreHastyClicks();
    // Has to come before Restack, which deactivates the popups below: a page among them may belong
    // in the new picture.
    ApplyBlackOut(popup);
    _popups.push_back(&popup);
    Restack();
    // This may throw or destroy the popup. As the popup is already in the stack, DestroyPopup can
    // remove it again in either case.
    content.ProcessConfig();
    if (!popup.node->IsDestroying()) popup.Initialize();
}

void PopupsService::ReportOpened(Popup& popup, const Answer<PopupContent*>& onOpened) {
    PopupContent& content = *popup.Content;
    // Copied because it is needed after onOpened, which may destroy the popup.
    auto config = content.popupConfig;
    PopupServiceChangedEvent::Raise(
        PopupStack(), /*Opening=*/true, std::type_index(typeid(content)), config->assetBundleName);
    onOpened(&content);
    LogFor(*config).WithDimension("success", true).Info("OpenPopup - Open Popup with AssetBundle");
}

// ---- The topmost popup and the blackout ----

void PopupsService::ApplyBlackOut(Popup& popup) {
    if (!_blackout) {
        _blackout = Assets::Load<Template>("globals/immediate/all/PopupBlackOut")
                        ->Instantiate(PopupsCanvas().node)
                        .Get<PopupBlackoutComponent>();
        _resizeConnection = Service<IDisplayService>()->Resized.Connect([this] {
            // While the window is being resized, each event restarts the wait, so that one picture
            // is taken after the last event rather than many in between.
            _backgroundRenewal.Stop();
            _backgroundRenewal = _routines.Start(RenewBackgroundAfterResizing());
        });
    }
    // The new popup, toasts and closing popups must not be in the picture for the background.
    std::deque<HiddenNode> hiddenNodes;
    hiddenNodes.emplace_back(*popup.node);
    if (auto& toasts = Main::Instance()->toastCanvas) hiddenNodes.emplace_back(*toasts);
    if (_removedPopups) hiddenNodes.emplace_back(*_removedPopups);
    bool isOverPage = false;
    for (Popup* other : PopupStack()) {
        if (other->IsClosing()) {
            hiddenNodes.emplace_back(*other->node);
        } else if (other != &popup) {
            // Goes from the lowest popup to the topmost and ends up true if a page can be seen
            // directly below the new popup. For a page under a popup with showsBelow it is true
            // and stays true; without showsBelow the upper popup hides the page, and it becomes
            // false.
            isOverPage = other->isPage || (isOverPage && other->showsBelow);
        }
    }
    if (!popup.enableBlackout) {
        _blackout->HiddenBlackout();
    } else if (_blackout->IsVisible()) {
        _blackout->CoverPopup(popup.BlackoutEndColor, isOverPage && !popup.showsBelow);
    } else {
        _blackout->FadeIn(popup.BlackoutStartColor, popup.BlackoutEndColor, popup.isClear);
    }
}

void PopupsService::RenewBackground() {
    if (!_blackout || !_blackout->IsVisible()) return;
    std::deque<HiddenNode> hiddenNodes;
    if (auto& toasts = Main::Instance()->toastCanvas) hiddenNodes.emplace_back(*toasts);
    if (_removedPopups) hiddenNodes.emplace_back(*_removedPopups);
    for (Popup* popup : PopupStack()) hiddenNodes.emplace_back(*popup->node);
    _blackout->RenewPicture();
}

// Waits until the player has finished resizing the window.
Routine PopupsService::RenewBackgroundAfterResizing() {
    co_await Seconds(0.1);
    RenewBackground();
}

// Activates the topmost popup, and puts the blackout behind it. If it has showsBelow, the popup below it is
// active, too. All others are deactivated, except those that are closing: they still play their outros.
void PopupsService::Restack(const Popup* leavingPopup) {
    auto stayingPopups = PopupStack();
    std::erase_if(stayingPopups, [&](Popup* popup) { return popup == leavingPopup || popup->IsClosing(); });
    if (stayingPopups.empty()) {
        // The blackout stays for the popup that is being loaded, so the screen doesn't light up in
        // between. If that load fails, AbandonRequest calls this method again.
        if (!_blackout || IsLoadingAnyPopup()) return;
        // Nobody has seen the blackout behind a page. If it faded out, the screen would be dark for a moment.
        const auto duration = leavingPopup && leavingPopup->isPage ? std::optional(0.f) : std::nullopt;
        return _blackout->FadeOut(_blackoutStartColor, _blackoutEndColor, duration);
    }
    Popup& top = *stayingPopups.back();
    bool isVisible = true;
    // Once a popup without showsBelow has been reached, those below it are inactive. If C has
    // showsBelow and B doesn't, the stack A, B, C shows B and C.
    for (Popup* popup : stayingPopups | std::views::reverse) {
        popup->node->SetActive(isVisible);
        isVisible &= popup->showsBelow;
    }
    // Kept for the time when no popup is left to ask: the final fade-out starts from these
    // colours.
    _blackoutStartColor = top.BlackoutStartColor;
    _blackoutEndColor = top.BlackoutEndColor;
    if (!_blackout) return;
    _blackout->node->SetSiblingIndex(0);
    if (_blackout->IsVisible()) _blackout->ShowBehind(stayingPopups.size(), _blackoutEndColor);
}

void PopupsService::ForceBlackOutFadeOutImmediately() {
    if (_blackout) _blackout->ForceFadeOutImmediately();
}

void PopupsService::OverrideLayerSettings(SortingLayer layer, int orderInLayer) {
    Canvas& canvas = PopupsCanvas();
    // Repeated overrides keep the first value. If order 0 is overridden with 5 and then with 7,
    // restoring still gives 0.
    if (!_originalSorting) _originalSorting = {*canvas.sortingLayer, *canvas.sortingOrder};
    canvas.sortingLayer = layer;
    canvas.sortingOrder = orderInLayer;
}

void PopupsService::RestoreLayerSettings() {
    if (!_originalSorting) return;
    // The saved value is reset after this call. If it were empty already, the override would save
    // the current settings as the original ones.
    OverrideLayerSettings(_originalSorting->first, _originalSorting->second);
    _originalSorting.reset();
}

// ---- Closing ----

void PopupsService::FadeOutTopmostPopup() {
    if (IsPopupOpen() && !_popups.back()->DisableCloseFromBlackout) CloseTopmostPopupNoBlackout();
}

void PopupsService::CloseTopmostPopupNoBlackout() {
    // Taps on the background don't interrupt an intro or outro, whereas the back key is held up by
    // an outro alone.
    if (IsPopupOpen() && !_popups.back()->IsAnimating()) _popups.back()->Content->Cancel();
}

void PopupsService::OnBackButtonEvent(BackButtonEvent& event) {
    if (!IsPopupOpen()) return;
    // Set even if the topmost popup can't be closed this way, so that the key doesn't reach the
    // screen below.
    event.stopPropagation = true;
    Popup& top = *_popups.back();
    if (!top.IsClosing() && !top.Content->disableCloseFromBlackout) top.Content->Cancel();
    Lexaro::LexaroAudioConfig::PlayButtonSound(Lexaro::LexaroButtonAudioType::ButtonClick);
}

void PopupsService::DestroyPopup(Popup* popup) {
    // Lets the blackout fade or move to the next popup while the leaving one still counts as open.
    if (popup) Restack(popup);
    DestroyPopupImmediately(popup);
}

void PopupsService::DestroyPopupImmediately(Popup* popup) {
    if (!popup) return Log().Error("Trying to destroy a null Popup");
    // SettleOnce below may lead back here for the same popup. The node is marked by Destroy before
    // that, so the second call ends at this check.
    if (popup->node->IsDestroying()) return;
    std::erase(_popups, popup);
    popup->node->Destroy();
    std::type_index contentType = typeid(PopupContent);
    if (PopupContent* content = popup->Content.Get()) {
        contentType = typeid(*content);
        content->SettleOnce();
        ReleaseAssets(content->GetAssetContext());
    } else {
        Log()
            .WithDimension("popup_name", popup->node->name)
            .Error("Trying to destroy a Popup with no content");
    }
    popup->node->SetActive(false);
    if (IsPopupOpen()) Restack();
    PopupServiceChangedEvent::Raise(PopupStack(), /*Opening=*/false, contentType, /*AssetBundleName=*/"");
}

void PopupsService::ReleaseAssets(const Text& context) {
    auto usesContext = [&](Popup* popup) {
        return popup->Content && popup->Content->GetAssetContext() == context;
    };
    auto loadsContext = [&](auto& request) { return request->config->GetId() == context; };
    // The context is the id of the config, which several popups can share. If two copies of A are
    // open, closing one must not unload the images of the other.
    const bool isUsed =
        std::ranges::any_of(PopupStack(), usesContext) || std::ranges::any_of(_requests, loadsContext);
    if (!context.Empty() && !isUsed) _assets->UnloadAssetBundleCacheContext(context);
}

// Popups that are removed have no outro. Instead, a picture of them fades out, so that what lies below
// doesn't flash up before the next popup or place has appeared.
Routine PopupsService::FadeOutRemovedPopups() {
    // Must be the first step, while the popups and an earlier picture that is still fading can be
    // seen.
    auto picture = Make<Texture>(Bitmap(Display::Picture()));
    if (_removedPopups) _removedPopups->Destroy();
    Weak image = &Node::New("RemovedPopups", PopupsCanvas().node).Add<RawImage>();
    image->Rect()->FillParent();
    image->raycastTarget = false;
    image->texture = picture;
    _removedPopups = image->node;
    constexpr float seconds = 0.3f;
    // The limit keeps the fade from skipping its beginning while the next place is being loaded.
    for (float t = 0; t < 1 && image; t += std::min(Time::Delta(), 0.05f) / seconds) {
        // The cube keeps the picture nearly opaque at first: halfway through, its alpha is still
        // 0.875. A step is at most 0.05 / 0.3, a sixth of the way, so the fade takes about six
        // frames or more.
        image->color = Color{1, 1, 1, 1 - t * t * t};
        co_await NextFrame();
    }
    // A later removal may have replaced this picture, which also ends the loop.
    if (image) image->node->Destroy();
}

void PopupsService::DestroyPopupsWhere(Callee<bool(Popup&)> hasToGo) {
    // Popups that are covered vanish without a picture, since the player wouldn't see any change.
    // During a teardown _paused is set, so no picture is left behind on the canvas.
    const bool isNoticed = !_paused && std::ranges::any_of(PopupStack(), [&](Popup* popup) {
        return popup->node->ActiveSelf() && hasToGo(*popup);
    });
    if (isNoticed) _routines.Start(FadeOutRemovedPopups());
    // Works on a reversed copy, because DestroyPopup erases from _popups. Hooks may destroy
    // further popups on the way, hence the check for null.
    for (auto& popup : std::vector(_popups.rbegin(), _popups.rend())) {
        if (popup && hasToGo(*popup)) DestroyPopup(popup.Get());
    }
}

void PopupsService::DestroyAllPopups(Popup* except) {
    DestroyPopupsWhere([&](Popup& popup) { return &popup != except; });
}

// Matches parts of node names, which end in "Popup": "Sho" spares "ShopPopup", but "Popup" would
// spare every popup named by InitializePopup.
void PopupsService::DestroyAllPopups(const std::vector<Text>& popupNamesToAvoid) {
    DestroyPopupsWhere([&](Popup& popup) {
        return std::ranges::none_of(popupNamesToAvoid, [&](const Text& namePart) {
            return popup.node->name.View().find(namePart) != std::string::npos;
        });
    });
}

void PopupsService::DestroyAllPopupsButLast() {
    if (IsPopupOpen()) DestroyAllPopups(_popups.back().Get());
}

void PopupsService::DestroyPagesOfPlace() {
    DestroyPopupsWhere(
        [](Popup& popup) { return popup.Content && popup.Content->belongsToPlace && !popup.IsClosing(); });
}

// A link removes the open popups a moment before it opens its own. The delay covers this moment.
Routine PopupsGone() {
    co_await Seconds(0.1);
    co_await Until([popups = Service<IPopupsService>()] {
        return !popups->IsPopupOpen() && !popups->IsLoadingAnyPopup();
    });
}

void PopupsService::OnTearDown() {
    _paused = true;  // popups that are destroyed must not open others
    while (IsLoadingAnyPopup()) AbandonRequest(*_requests.back());
    DestroyAllPopups(nullptr);
    if (_blackout) std::exchange(_blackout, nullptr)->node->Destroy();
    RestoreLayerSettings();
    _paused = false;
}

}
