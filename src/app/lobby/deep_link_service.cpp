#include "app/lobby/deep_link_service.h"

#include "app/lobby/deep_links.h"
#include "app/popups/api/toasts.h"
#include "base/awaited.h"
#include "base/strings.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

DeepLinkService::DeepLinkService() {
    _linkActivated =
        DomainEvents::RegisterDomainEventHandler<DeepLinkActivatedDomainEvent>([this](auto& event) {
            if (auto ref = event.Route->GetNamedParam("ref"); _ref.Empty() && !ref.Empty()) {
                _ref = ref;
                _subref = event.Route->GetNamedParam("subref");
            }
            if (_trackingId.Empty()) _trackingId = event.Route->GetNamedParam("tps_id");
            _queue.push_back(event.Route);
            StartProcessing();
        });
}

void DeepLinkService::Init() {
    _isPaused = true;
    _queue.clear();
    Corvane::SdkService<Corvane::CoreApi> core;
    _connections += core->OnDeepLinkRequested.Connect([this](const Text& link) { Activate(link, true); });
    core->SetReadyForDeepLinks();
}

Ref<DeepLinkRoute> DeepLinkService::Activate(const Text& route, bool isNative) {
    auto link = Make<DeepLinkRoute>(route, isNative);
    DomainEvents::Raise(DeepLinkActivatedDomainEvent{link});
    return link;
}

Value::Map DeepLinkService::ConsumeReferrer() {
    if (_ref.Empty() && _trackingId.Empty()) return {{AppOpenSourceEvent::REF_TYPE_KEY, "organic"}};
    auto take = [](Text& held) { return std::exchange(held, nullptr); };
    return {{AppOpenSourceEvent::REF_TYPE_KEY, take(_ref)},
        {AppOpenSourceEvent::REF_SUBTYPE_KEY, take(_subref)},
        {AppOpenSourceEvent::TPS_ID_KEY, take(_trackingId)}};
}

void DeepLinkService::SetPaused(bool paused) {
    _isPaused = paused;
    StartProcessing();
}

void DeepLinkService::StartProcessing() {
    if (!_processing.IsRunning()) _processing = _routines.Start(ProcessQueue());
}

// Tells the player that a link can't be followed now. Links to games and invitations need no message: the
// games wait in the lobby, and an invitation takes effect as soon as its link arrives.
static void ShowMustWaitToast(const DeepLinkRoute& link) {
    if (link.TopLevelRoute == TopLevelRoute::GAME || link.PeekArgument(1) == "invite") return;
    auto toast = Make<LexaroToastModel>();
    toast->ToastType = ToastType::Notification;
    toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
    toast->Message = "LINK_MUST_WAIT"_text;
    Service<IToastService>()->ShowToast(toast);  // not queued: the queue is paused during such games
}

void DeepLinkService::Remove(const DeepLinkRoute& link) {
    std::erase_if(_queue, [&](auto& next) { return next.Get() == &link; });
}

Routine DeepLinkService::ProcessQueue() {
    while (!_isPaused && !_queue.empty()) {
        _currentLink = _queue.front();
        _queue.pop_front();
        if (_currentLink->IsNativeDeeplink && IsLeavingCostly()) {
            ShowMustWaitToast(*_currentLink);
            _currentLink->ClearArgumentQueue();
            continue;
        }
        // The link may bring rules of the server, which must be loaded first.
        if (Text contentId = _currentLink->GetNamedParam("dlid"); !contentId.Empty()) {
            Awaited<bool> rulesUpdated;
            Service<IDynamicContentRuleService>()->Update(contentId, rulesUpdated.Callback());
            co_await rulesUpdated;
        }
        if (!_navigation->NavigateDeepLink(*_currentLink)) {
            // The parameter "s" is a secret, which recovers an account.
            LogInfo()
                .WithDimension(
                    "deeplink", Replace(_currentLink->FullRoute, _currentLink->GetNamedParam("s"), "***"))
                .Message("Could not process deeplink");
        }
        DomainEvents::Raise(DeepLinkProcessedEvent{_currentLink});
        // The screen that opens takes the link's arguments. Once the navigation is over, the rest is dropped.
        co_await NextFrame();
        co_await Until([this] { return !_currentLink->IsProcessing() || !_navigation->IsBusy(); });
        _currentLink->ClearArgumentQueue();
    }
}

}
