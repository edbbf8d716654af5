/*
 * Takes one SessionService through its life against a pretend server: no user, ten refusals, a
 * login, a return after a pause and a new address. Every part starts from the state that the one
 * before has left, and the request counts add up over the whole test, so the parts can't be
 * reordered.
 */
#include "app/startup/session_service.h"

#include <gtest/gtest.h>

#include "app/startup/api/auth_service.h"
#include "framework/mvvm/client_events.h"
#include "platform/foundation/testing.h"
#include "platform/network/api/network_events.h"
#include "platform/network/testing.h"
#include "sdk/analytics/api/testing.h"

using namespace Lexaro;
using Kindrel::Testing::PretendServer;

namespace {

// The sign-in is finished from the outset, so OpenSession has only the user left to wait for.
struct SignedIn : IAuthService {
    AuthStatus Status() const override { return AuthStatus::COMPLETE; }
    bool HasConnectedToFB() const override { return false; }
};

}

TEST(Session, OpensAtSignInAndReopensAfterALongPause) {
    CommonServiceFactory::Register<IAuthService, SignedIn>();
    CommonServiceFactory::Register<IAnalyticsEventApi, QuietAnalytics>();
    PretendServer server;
    auto requestCount = [&](const char* route) { return std::ranges::count(server.Routes(), route); };
    server.Answer("device/open", Response::Failure(Make<Error>(-1, "", 500)));
    SessionService session;
    session.Initialize();
    server.Pass(3, 1);
    EXPECT_EQ(requestCount("device/open"), 0) << "There is no user yet";

    // The server refuses, and the client gives up after ten tries.
    Service<UserService> user;
    // No login event is needed here: the routine that Initialize started is still waiting and goes
    // on once there is a user.
    user->User = Make<DeviceUserDto>();
    Testing::HeardLog log;
    server.RunUntil([&] { return !log.Messages(LogLevel::Error).empty(); }, 1);
    EXPECT_EQ(log.Messages(LogLevel::Error).back(), "Gave up trying to get session");
    EXPECT_EQ(requestCount("device/open"), 10);
    EXPECT_FALSE(session.IsSessionOpen());

    // The user signs in, and now the server opens the session.
    server.Answer("device/open", Response::Success<OpenResponse>(Make<OpenResponse>()));
    UserLoggedInEvent signedIn;
    signedIn.User = user->User;
    // The handler starts a new attempt at once. Its success is the first since this login, so the
    // device is announced too.
    DomainEvents::Raise(signedIn);
    server.RunUntil([&] { return session.IsSessionOpen() && requestCount("users/setDevice") == 1; });

    ApplicationPauseEvent::Raise(/*IsPaused=*/false, /*IsPausedForLongTime=*/true);
    EXPECT_TRUE(session.IsSessionOpen()) << "A link may have brought the player back, and is followed first";
    // Twelve are the ten refusals, one request after the login and one after the return. The last
    // comes when HandleReturnWithoutLink has waited its 2 seconds.
    server.RunUntil([&] { return requestCount("device/open") == 12 && session.IsSessionOpen(); }, 0.1);

    // A server at another address doesn't know the session.
    auto network = server.Network();
    const std::string address = network->BaseUrl;
    // Going online at an unchanged address must leave the session alone.
    DomainEvents::Raise(ConnectivityChangedEvent{/*IsOnline=*/true, /*OfflineReason=*/nullptr});
    EXPECT_TRUE(session.IsSessionOpen());
    network->BaseUrl = address + "/";  // as if the server had come back at another address
    DomainEvents::Raise(ConnectivityChangedEvent{/*IsOnline=*/true, /*OfflineReason=*/nullptr});
    // No time has to pass, because OpenSession marks the session as closed before it first waits.
    EXPECT_FALSE(session.IsSessionOpen());
}
