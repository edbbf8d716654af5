/*
 * Stores that the player has consented and reports it to analytics. An event needs the id of a
 * real user, so SendEvent keeps it in _waitingEvents if there is none yet, and the handler sends
 * it when startup leaves authentication. The stored consent doesn't wait for that.
 */
#include "education/welcome/gdpr_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/services/api/account_service.h"
#include "rules/board/api/constants/user_ids.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

using Constants::UserConstants::IsRealUser;

static constexpr const char* KEY_SEEN_GDPR = "gdpr.seen";

namespace {

struct GdprEvent : AnalyticsEvent {
    const char* Name;
    int PlayerId;

    GdprEvent(const char* name, int playerId) : Name(name), PlayerId(playerId) {}
    Text GetAnalyticsEventName() const override { return Name; }
    int GetPriority() const override { return PRIORITY_HIGH; }
    Value::Map ToEventSpec() const override { return {{"player_id", PlayerId}}; }
};

}

GdprService::GdprService() {
    _startupChanges = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
        if (e.State != StartupState::AUTH_EXIT || !IsRealUser(Service<IAccountService>()->UserId())) return;
        // The list is emptied before the loop, so SendEvent can add to it without disturbing the
        // iteration.
        for (auto* event : std::exchange(_waitingEvents, {})) SendEvent(event);
    });
}

bool GdprService::HasConsented() const {
    return PlayerPrefsProxy::GetBool(KEY_SEEN_GDPR);
}

void GdprService::SendGdprConsent() {
    SendEvent("gdpr_consent_given");
    PlayerPrefsProxy::PutBool(KEY_SEEN_GDPR, true);
}

void GdprService::SendEvent(const char* event) {
    const int player = Service<IAccountService>()->UserId();
    if (IsRealUser(player)) {
        Service<IDataEventService>()->Publish(GdprEvent(event, player));
    } else {
        // Only the pointer is kept, so the name must outlive the wait, as a string literal does.
        _waitingEvents.push_back(event);
    }
}

}
