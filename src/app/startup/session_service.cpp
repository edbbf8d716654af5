/*
 * Keeps a session with the game server open for the player who is signed in. A login, a return
 * after a long pause and a new server address all lead to Open, which stops the attempt under way
 * and starts another, so two never run side by side. An attempt waits for the sign-in, then asks
 * the server up to ten times. The session counts as open only from a success until the next
 * attempt begins.
 */
#include "app/startup/session_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/mvvm/measured_step.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/domain_events.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_service.h"
#include "platform/services/api/user_events.h"
#include "platform/services/feature_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/shared_fact.h"

namespace Lexaro {

void SessionService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>([this](auto&) {
        // Another login means that this device has to be announced again. Reopening the session
        // for the same login doesn't need that.
        _isDeviceAnnounced = false;
        Open();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        _wasPaused |= event.IsPaused;
        if (!event.IsPaused && event.IsPausedForLongTime) {
            _returnHandling = _routines.Start(HandleReturnWithoutLink());
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<DeepLinkProcessedEvent>([this](auto&) {
        // Without an open session, an attempt is either still running or has been given up, and a
        // link alone starts no other.
        if (_isSessionOpen && _wasPaused) {
            _returnHandling.Stop();
            OnPlayerReturned();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& event) {
        // The server has come back at another address. Its events only arrive with a session there.
        if (event.IsOnline && !_address.empty() && _address != Service<NetworkService>()->BaseUrl) Open();
    });
    // Usually nobody has signed in yet. OpenSession waits for that itself.
    Open();
}

// Reports that the player has come back after a long pause. If a link has brought the player back, the
// handler of DeepLinkProcessedEvent reports it at once and stops this routine.
Routine SessionService::HandleReturnWithoutLink() {
    co_await RealSeconds(2);
    OnPlayerReturned();
}
void SessionService::OnPlayerReturned() {
    Service<IAnalyticsEventApi>()->TrackAppOpen(nullptr);
    Open();
}

void SessionService::Open() {
    // Stored before the outcome is known, so going online again at the same address doesn't
    // restart an attempt.
    _address = Service<NetworkService>()->BaseUrl;
    _opening.Stop();
    _opening = _routines.Start(OpenSession());
}

Routine SessionService::OpenSession() {
    constexpr int RetryLimit = 10;
    _isSessionOpen = false;
    {
        const MeasuredStep step("SessionService.WaitingForLogin");
        co_await Until([this] { return _user->IsLoggedIn() && _auth->Status() != AuthStatus::RESOLVING; });
    }
    // Published once for each attempt to open, before the first request, so retries don't count as
    // further openings.
    if (auto events = CommonServiceFactory::GetServiceIfExists<IDataEventService>()) {
        AppOpenSourceEvent source;
        source.Params = Service<IDeepLinkService>()->ConsumeReferrer();
        events->Publish(source);
    }
    for (int attempt = 0; attempt < RetryLimit; ++attempt) {
        // Empty until the server has answered. Then it holds the error, or null for a success.
        auto failure = std::make_shared<std::optional<Ref<Error>>>();
        // The callback shares ownership of `failure`. If Open stops this routine during the
        // request, a late answer still has somewhere to write.
        _user->Open(Corvane::SdkService<Corvane::PushTokenProvider>()->Get(), /*facebookAccessToken=*/"",
            [failure](const auto&, const Ref<Error>& error) { *failure = error; });
        co_await Until([failure] { return failure->has_value(); });
        if (!**failure) {
            _isSessionOpen = true;
            // True only for the first success after a login.
            if (!std::exchange(_isDeviceAnnounced, true)) {
                _requests->SendNetworkRequest(Api::SetDevice().At(NetworkRequestPriority::Alone), nullptr);
            }
            Service<FeatureService>()->RefreshFeatures();
            co_return;
        }
        Log().WithDimension("error", (**failure)->ToString()).Warn("The session was not opened");
        // The pause doubles from 1 second to 512, which makes 1023 seconds for ten refusals. The
        // last pause also passes before the error is logged.
        co_await RealSeconds(1 << attempt);
    }
    // From here the session stays closed until a login, a return after a long pause or a new
    // address calls Open.
    Log().Error("Gave up trying to get session");
}

}
