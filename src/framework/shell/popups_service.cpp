#include "framework/shell/popups_service.h"

#include "engine/canvas.h"
#include "engine/first_look.h"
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

LogBuilder About(const PopupConfig& config) {
    return Log::WithDimension("popup_name", config.assetName)
        .WithDimension("asset_bundle", config.assetBundleName);
}

// Makes a node transparent while this object exists, so that it isn't in the picture for the background. The
// node stays active, so its components don't notice.
class Unseen {
public:
    explicit Unseen(Node& node) : _group(node.GetOrAdd<CanvasGroup>()), _alpha(_group.alpha) {
        _group.alpha = 0;
    }
    ~Unseen() { _group.alpha = _alpha; }

private:
    CanvasGroup& _group;
    const float _alpha;
};

}

PopupsService::PopupsService() {
    _connections +=
        PriorityEvents<BackButtonEvent>::Register([this](auto& e) { OnBackButtonEvent(e); }, BackKeyPriority);
    // Popups keep keystrokes from the screen below. But letters get through when all popups are closing.
    _connections += PriorityEvents<KeystrokeEvent>::Register(
        [this](auto& e) {
            e.stopPropagation = std::ranges::any_of(
                Stack(), [&](Popup* popup) { return !popup->IsClosing() || e.Keystroke.text.Empty(); });
        },
        BackKeyPriority);
    _connections +=
        DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { OnTearDown(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyPanelNavigationEvent>([this](auto& e) {
        if (e.State == LobbyPanelNavigationEvent::NavigationState::NAVIGATION_COMPLETED) RenewBackground();
    });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<PlaceGoneEvent>([this](auto&) { RenewBackground(); });
}

Canvas& PopupsService::PopupsCanvas() const {
    if (!Main::Instance()) throw InvalidOperation("Popups need the client's main component");
    return Main::Instance()->popupsCanvas->GetOrAdd<Canvas>();
}

std::vector<Popup*> PopupsService::Stack() const {
    std::vector<Popup*> stack;
    for (auto& popup : _popups) {
        if (popup) stack.push_back(popup.Get());
    }
    return stack;
}

Text PopupsService::GetOpenPopupNameByIndex(int index) const {
    return index >= 0 && index < PopupCount() ? _popups[size_t(index)]->Content->popupConfig->assetName : "";
}

// ---- Opening ----

void PopupsService::Open(
    Ref<PopupConfig> config, bool forceNew, Answer<PopupContent*> opened, bool ignorePause) {
    if (_paused && !ignorePause) return opened(nullptr);
    if (!config) {
        Log().Error("The Popup config is null");
        return opened(nullptr);
    }
    _triggers->HintClose(/*force=*/true, /*raiseEvent=*/true);

    if (!forceNew) {
        Text id = config->GetId();
        const bool isBeingLoaded = std::ranges::any_of(
            _requests, [&](auto& other) { return !other->forceNew && other->config->GetId() == id; });
        if (isBeingLoaded) return opened(nullptr);
        auto open = std::ranges::find_if(
            _popups, [&](auto& popup) { return !popup->IsClosing() && popup->uniqueID == id; });
        // If the popup is already open, it comes to the front.
        if (open != _popups.end()) {
            Popup& popup = **open;
            std::rotate(open, open + 1, _popups.end());
            popup.node->SetSiblingIndex(std::numeric_limits<int>::max());
            Restack();
            popup.Content->OnFocus();
            return Announce(popup, opened);
        }
    }
    auto request = Make<Request>();
    request->config = std::move(config);
    request->forceNew = forceNew;
    request->ignorePause = ignorePause;
    request->opened = std::move(opened);
    Load(request);
}

void PopupsService::Load(const Ref<Request>& request) {
    Node* canvas = PopupsCanvas().node;
    _requests.push_back(request);
    Weak<Request> waiting = request;
    try {
        request->contentLoad = _assets->CreateGameObjectAsync(
            *request->config,
            [this, waiting](Node* made) {
                if (waiting) OnContentLoaded(*waiting, made);
            },
            canvas, request->config->GetId());
    } catch (const Exception& e) {
        About(*request->config).Error(e);
        if (waiting) Abandon(*request);
    }
    if (!waiting) return;  // the popup has opened, or failed, within the call
    if (request->content) request->content->SetActive(false);
    _loadingScreen->StartLoading(request.Get(), [this, waiting] {
        if (waiting) Abandon(*waiting);
    });
}

void PopupsService::OnContentLoaded(Request& request, Node* made) {
    request.content = made;
    auto* content = made ? made->Get<PopupContent>() : nullptr;
    if (!content) {
        About(*request.config)
            .Error("The popup with the popup_config doesn't exist. Check the config again.");
    }
    if (!content || (_paused && !request.ignorePause)) return Abandon(request);

    made->name = "Content";
    content->popupConfig = request.config;
    Node* canvas = PopupsCanvas().node;
    if (content->overrideDefaultSkeleton) {
        return OnSkeletonLoaded(request, &content->overrideDefaultSkeleton->Instantiate(canvas));
    }
    Weak waiting(&request);
    auto load = _assets->CreateGameObjectAsync(
        {"Popup_Skeleton", "globals/immediate/all.ab"},
        [this, waiting](Node* skeleton) {
            if (waiting) OnSkeletonLoaded(*waiting, skeleton);
        },
        canvas, request.config->GetId());
    if (waiting) waiting->skeletonLoad = std::move(load);
}

void PopupsService::OnSkeletonLoaded(Request& request, Node* made) {
    auto* popup = made ? made->Get<Popup>() : nullptr;
    if (!popup || !request.content) {
        if (made) made->Destroy();
        return Abandon(request);
    }
    auto taken = Take(request);
    try {
        InitializePopup(*popup, *request.content->Get<PopupContent>());
    } catch (const Exception& e) {
        // The player might have no way to close a popup that is only half initialised.
        About(*request.config).Error(e);
        DestroyPopup(popup);
    }
    if (popup->node->Destroying()) return request.opened(nullptr);
    _triggers->CheckTrigger(
        request.config->gameTrigger, /*callback=*/nullptr, /*allowDynamic=*/false, /*ignoreRules=*/false);
    Announce(*popup, request.opened);
}

Ref<PopupsService::Request> PopupsService::Take(Request& request) {
    auto place = std::ranges::find(_requests, &request, &Ref<Request>::Get);
    auto taken = *place;
    _requests.erase(place);
    request.Lose();
    if (_loadingScreen->IsLoading(&request)) _loadingScreen->StopLoading(&request);
    return taken;
}

void PopupsService::Abandon(Request& request) {
    auto taken = Take(request);
    if (request.content) {
        request.content->Destroy();
        request.content->SetActive(false);
    }
    Release(request.config->GetId());
    Restack();  // the blackout may still be there only for this popup
    request.opened(nullptr);
}

void PopupsService::InitializePopup(Popup& popup, PopupContent& content) {
    popup.uniqueID = content.popupConfig->GetId();
    popup.node->name = content.popupConfig->assetName + "Popup";
    popup.Content = &content;
    content.PopupSkeleton = &popup;

    auto& rect = *content.Rect();
    bool fillsScreen = rect.anchorMin->x != rect.anchorMax->x && rect.anchorMin->y != rect.anchorMax->y;
    if (fillsScreen) {
        popup.Rect()->Fill();
    } else {
        popup.Rect()->SetSize(content.GetSize());
    }
    content.node->SetParent(popup.container.Get(), false);
    content.node->SetActive(true);

    AwaitFirstLook();
    ApplyBlackOut(popup);
    _popups.push_back(&popup);
    Restack();
    content.ProcessConfig();
    if (!popup.node->Destroying()) popup.Initialize();
}

void PopupsService::Announce(Popup& popup, const Answer<PopupContent*>& opened) {
    PopupContent& content = *popup.Content;
    auto config = content.popupConfig;
    PopupServiceChangedEvent::Raise(
        Stack(), /*Opening=*/true, std::type_index(typeid(content)), config->assetBundleName);
    opened(&content);
    About(*config).WithDimension("success", true).Info("OpenPopup - Open Popup with AssetBundle");
}

// ---- The topmost popup and the blackout ----

void PopupsService::ApplyBlackOut(Popup& popup) {
    if (!_blackout) {
        _blackout = Assets::Load<Template>("globals/immediate/all/PopupBlackOut")
                        ->Instantiate(PopupsCanvas().node)
                        .Get<PopupBlackoutComponent>();
        _resized = Service<IDisplayService>()->Resized.Connect([this] {
            _renewal.Stop();
            _renewal = _routines.Start(RenewBackgroundWhenItRests());
        });
    }
    // The new popup, toasts and closing popups must not be in the picture for the background.
    std::deque<Unseen> unseen;
    unseen.emplace_back(*popup.node);
    if (auto& toasts = Main::Instance()->toastCanvas) unseen.emplace_back(*toasts);
    bool isOverPage = false;
    for (Popup* other : Stack()) {
        if (other->IsClosing()) {
            unseen.emplace_back(*other->node);
        } else if (other != &popup) {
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

// Takes a new picture of what lies behind the popups, for instance when the board behind them has gone.
void PopupsService::RenewBackground() {
    if (!_blackout || !_blackout->IsVisible()) return;
    std::deque<Unseen> unseen;
    if (auto& toasts = Main::Instance()->toastCanvas) unseen.emplace_back(*toasts);
    for (Popup* popup : Stack()) unseen.emplace_back(*popup->node);
    _blackout->Renew();
}

// Waits until the player has finished resizing the window.
Routine PopupsService::RenewBackgroundWhenItRests() {
    co_await Seconds(0.1);
    RenewBackground();
}

// Activates the topmost popup, and puts the blackout behind it. If it has showsBelow, the popup below it is
// active, too. All others are deactivated, except those that are closing: they still play their outros.
void PopupsService::Restack(const Popup* leaving) {
    auto staying = Stack();
    std::erase_if(staying, [&](Popup* popup) { return popup == leaving || popup->IsClosing(); });
    if (staying.empty()) {
        if (_blackout && !IsLoadingAnyPopup()) _blackout->FadeOut(_blackoutStartColor, _blackoutEndColor);
        return;
    }
    Popup& top = *staying.back();
    bool isSeen = true;
    for (Popup* popup : staying | std::views::reverse) {
        popup->node->SetActive(isSeen);
        isSeen &= popup->showsBelow;
    }
    _blackoutStartColor = top.BlackoutStartColor;
    _blackoutEndColor = top.BlackoutEndColor;
    if (!_blackout) return;
    _blackout->node->SetSiblingIndex(0);
    if (_blackout->IsVisible()) _blackout->ShowBehind(staying.size(), _blackoutEndColor);
}

void PopupsService::ForceBlackOutFadeOutImmediately() {
    if (_blackout) _blackout->ForceFadeOutImmediately();
}

void PopupsService::OverrideLayerSettings(SortingLayer layer, int orderInLayer) {
    Canvas& canvas = PopupsCanvas();
    if (!_usualSorting) _usualSorting = {*canvas.sortingLayer, *canvas.sortingOrder};
    canvas.sortingLayer = layer;
    canvas.sortingOrder = orderInLayer;
}

void PopupsService::RestoreLayerSettings() {
    if (!_usualSorting) return;
    OverrideLayerSettings(_usualSorting->first, _usualSorting->second);
    _usualSorting.reset();
}

// ---- Closing ----

void PopupsService::FadeOutTopmostPopup() {
    if (IsPopupOpen() && !_popups.back()->DisableCloseFromBlackout) CloseTopmostPopupNoBlackout();
}

void PopupsService::CloseTopmostPopupNoBlackout() {
    if (IsPopupOpen() && !_popups.back()->IsAnimating()) _popups.back()->Content->Cancel();
}

void PopupsService::OnBackButtonEvent(BackButtonEvent& event) {
    if (!IsPopupOpen()) return;
    event.stopPropagation = true;
    Popup& top = *_popups.back();
    if (!top.IsClosing() && !top.Content->disableCloseFromBlackout) top.Content->Cancel();
    Lexaro::LexaroAudioConfig::PlayButtonSound(Lexaro::LexaroButtonAudioType::ButtonClick);
}

void PopupsService::DestroyPopup(Popup* popup) {
    if (popup) Restack(popup);
    DestroyPopupImmediately(popup);
}

void PopupsService::DestroyPopupImmediately(Popup* popup) {
    if (!popup) return Log().Error("Trying to destroy a null Popup");
    if (popup->node->Destroying()) return;
    std::erase(_popups, popup);
    popup->node->Destroy();
    std::type_index type = typeid(PopupContent);
    if (PopupContent* content = popup->Content.Get()) {
        type = typeid(*content);
        content->SettleOnce();
        Release(content->GetAssetContext());
    } else {
        Log()
            .WithDimension("popup_name", popup->node->name)
            .Error("Trying to destroy a Popup with no content");
    }
    popup->node->SetActive(false);
    if (IsPopupOpen()) Restack();
    PopupServiceChangedEvent::Raise(Stack(), /*Opening=*/false, type, /*AssetBundleName=*/"");
}

void PopupsService::Release(const Text& context) {
    auto uses = [&](Popup* popup) { return popup->Content && popup->Content->GetAssetContext() == context; };
    auto loads = [&](auto& request) { return request->config->GetId() == context; };
    const bool isUsed = std::ranges::any_of(Stack(), uses) || std::ranges::any_of(_requests, loads);
    if (!context.Empty() && !isUsed) _assets->UnloadAssetBundleCacheContext(context);
}

void PopupsService::DestroyWhere(Callee<bool(Popup&)> goes) {
    for (auto& popup : std::vector(_popups.rbegin(), _popups.rend())) {
        if (popup && goes(*popup)) DestroyPopup(popup.Get());
    }
}

void PopupsService::DestroyAllPopups(Popup* except) {
    DestroyWhere([&](Popup& popup) { return &popup != except; });
}

void PopupsService::DestroyAllPopups(const std::vector<Text>& popupNamesToAvoid) {
    DestroyWhere([&](Popup& popup) {
        return std::ranges::none_of(popupNamesToAvoid,
            [&](const Text& part) { return popup.node->name.View().find(part) != std::string::npos; });
    });
}

void PopupsService::DestroyAllPopupsButLast() {
    if (IsPopupOpen()) DestroyAllPopups(_popups.back().Get());
}

void PopupsService::LeavePlace() {
    DestroyWhere(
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
    while (IsLoadingAnyPopup()) Abandon(*_requests.back());
    DestroyAllPopups(nullptr);
    if (_blackout) std::exchange(_blackout, nullptr)->node->Destroy();
    RestoreLayerSettings();
    _paused = false;
}

}
