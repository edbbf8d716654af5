/*
 * Runs a session service against a pretend server, and checks how requests are addressed. The
 * first test tells one story: nobody is signed in, a user appears while the server fails, a
 * sign-in is announced, and the client pauses. Its counts of device/open add up over these steps,
 * so they can't be reordered. The second test sends nothing and compares each request as one line
 * of text.
 */
#include "platform/games/session_service.h"

#include <gtest/gtest.h>

#include "framework/mvvm/client_events.h"
#include "platform/foundation/testing.h"
#include "platform/network/pretend_server.h"

using namespace Lexaro;
using Kindrel::Testing::PretendServer;

TEST(Session, IsOpenedForWhoeverSignsIn) {
    PretendServer server;
    auto asked = [&](const char* route) { return std::ranges::count(server.Routes(), route); };
    server.Answer("device/open", Response::Failure(Make<Error>(-1, "", 500)));
    SessionService session;
    session.Initialize();
    // Without a user, passing frames must not lead to a request.
    for (int i = 0; i < 3; ++i) Frame::Step(1);
    EXPECT_EQ(asked("device/open"), 0);

    auto user = CommonServiceFactory::GetService<UserService>();
    user->User = Make<DeviceUserDto>();
    Testing::HeardLog log;
    // Runs until an error is logged, which happens when the service gives up after ten failed
    // requests.
    server.Run([&] { return !log.Messages(LogLevel::Error).empty(); }, 1);
    EXPECT_EQ(log.Messages(LogLevel::Error).back(), "Gave up trying to get session");
    EXPECT_EQ(asked("device/open"), 10);
    EXPECT_FALSE(session.IsSessionOpen());

    server.Answer("device/open", Response::Success<OpenResponse>(Make<OpenResponse>()));
    UserLoggedInEvent signedIn;
    signedIn.User = user->User;
    DomainEvents::Raise(signedIn);
    server.Run([&] { return session.IsSessionOpen() && asked("users/setDevice") == 1; });
    ApplicationPauseEvent::Raise(false, true);
    EXPECT_FALSE(session.IsSessionOpen());
    server.Run([&] { return session.IsSessionOpen(); });
    // 10 failed requests, 1 after the sign-in and 1 after the pause make 12.
    EXPECT_EQ(asked("device/open"), 12);
}

// What is odd about some routes.
TEST(GameRequests, GoWhereTheServerExpectsThem) {
    LexaroNetworkRequestFactory requests;
    using Factory = LexaroNetworkRequestFactory;
    auto said = [](const NetworkRequestConfig& config) {
        std::string all = Concat(EnumName(config.HttpMethod), ' ', config.Endpoint);
        for (auto& [key, value] : config.Params) all += Concat(' ', key, '=', value);
        return all;
    };
    EXPECT_EQ(said(*requests.Chat_Report(7, false, nullptr)), "Post chat/report/7");
    EXPECT_EQ(said(*requests.Chat_Report(7, true, nullptr)), "Post chat/report/7/profile");
    EXPECT_EQ(said(*requests.Gauntlet_LossAversion("t", true, nullptr, nullptr)), "Post gauntlet/t/lossaversion/True");
    EXPECT_EQ(said(*requests.Challenges_Dismiss_Ads("c", nullptr)), "Put challenges/c/claim-videoad");
    // The ñ becomes the two bytes of its UTF-8 form, and the comma between the words is escaped as
    // well.
    EXPECT_EQ(said(*requests.DefineGameWords("es", {"niño", "a"}, nullptr)), "Get definitions/es/ni%C3%B1o%2Ca");
    EXPECT_EQ(said(Factory::CommodityManifestConfig("")), "Get config/commodity/manifest");
    EXPECT_EQ(said(Factory::CommodityManifestConfig("3")), "Get config/commodity/manifest version=3");
    EXPECT_EQ(Factory::GetConfigSettingsRequestConfig(NetworkRequestPriority::Alone, 0).Params.Count(), 3);
    EXPECT_EQ(Factory::GetConfigSettingsRequestConfig(NetworkRequestPriority::Alone, 7).Params.Get("sessionTokenUserId"), "7");
}
