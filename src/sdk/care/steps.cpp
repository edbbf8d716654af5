/*
 * Turns events from across the program into breadcrumbs for the error reporter. The constructor
 * does the work: it subscribes to startup, pause, navigation, popup, network and analytics events,
 * and the handlers pass what they pick out to LeaveBreadcrumb().
 */
#include "sdk/care/steps.h"

#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/network_service.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

static void LeaveBreadcrumb(const char* type, const Text& message, Value::Map metadata = {}) {
    Service<Corvane::IErrorReporterApi>()->LeaveBreadcrumb({message, type, std::move(metadata)});
}

PlayerSteps::PlayerSteps() {
    _connections += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>(
        [](auto& e) { LeaveBreadcrumb("state", "Start: " + EnumName(e.State)); });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>(
        [](auto& e) { LeaveBreadcrumb("state", e.IsPaused ? "Paused" : "Resumed"); });
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([](auto& e) {
        // Without a game id the entry has no metadata at all, rather than a blank game.
        LeaveBreadcrumb(
            "navigation", EnumName(e.View), e.GameId.Empty() ? Value::Map() : Value::Map{{"game", e.GameId}});
    });
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([](auto& e) {
        // The event comes with Opening unset, too, and then leaves no entry.
        if (e.Opening) LeaveBreadcrumb("navigation", "Popup: " + e.AssetBundleName);
    });
    _connections += Service<NetworkService>()->NetworkRequestFinished.Connect(
        [](const NetworkService::FinishedRequest& request) {
            // Only 200 counts as success, so a 204 would leave an entry as well.
            if (request.HttpStatusCode != 200) {
                LeaveBreadcrumb("request", "A request failed",
                    {{"id", request.RequestId}, {"status", request.HttpStatusCode}});
            }
        });
    // Analytics is optional, and it is looked up just once. If it isn't registered before this
    // object is made, taps leave no breadcrumbs, but the other subscriptions still work.
    if (auto analytics = Corvane::CorvaneServiceFactory::GetServiceIfExists<Corvane::Analytics>()) {
        _connections += analytics->OnEvent.Connect([](const Text& name, const Value::Map& event) {
            if (name == "sys.ui" && event.Contains("interaction_object")) {
                LeaveBreadcrumb(
                    "user", event.Get("interaction_object").ToText(), {{"screen", event.Get("screen_name")}});
            }
        });
    }
}

}
