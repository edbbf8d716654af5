#include "sdk/core/consent.h"

#include "engine/preferences.h"
#include "platform/network/testing.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "sdk/core/shared_fact.h"

using namespace Corvane;

TEST(PlayerConsents, AreSavedAndChangesAreReportedOnce) {
    Engine::Preferences::Shared().DeleteAll();
    PlayerConsents consents;
    EXPECT_TRUE(consents.IsGranted(ConsentKind::DataSharing));
    EXPECT_EQ(consents.Status(ConsentKind::Gdpr), ConsentStatus::Unknown);

    std::string changes;
    auto connection = consents.OnStatusChanged.Connect([&](ConsentKind kind, bool granted) {
        changes += Concat(PlayerConsents::NameOf(kind), granted ? "+" : "-", " ");
    });
    for (bool granted : {true, true, false, false}) consents.Set(ConsentKind::Gdpr, granted);
    consents.Set(ConsentKind::DataSharing, true);
    consents.Set(ConsentKind::DataSharing, false);
    EXPECT_EQ(changes, "GDPR+ GDPR- share_data+ share_data- ");
    EXPECT_FALSE(PlayerConsents().IsGranted(ConsentKind::DataSharing));

    // This number stands for no status.
    Engine::Preferences::Shared().Set("Zintera.PlayerProfile.CoppaConsent", 5);
    EXPECT_EQ(consents.Status(ConsentKind::Coppa), ConsentStatus::Unknown);
}

TEST(PlayerConsents, CanBeRequestedFromAnotherAddress) {
    Engine::Preferences::Shared().DeleteAll();
    Kindrel::Testing::PretendServer server;
    SdkService<ServiceHost>()->SetAddress("http://nowhere");
    SdkService<UserIdProvider>()->Set("7");
    server.SetFaults({[](auto&, auto& response) { response.set_content("false", "text/plain"); }});

    PlayerConsents consents;
    EXPECT_THROW(consents.OverrideDataSharingConsentUrl(""), InvalidArgument);
    consents.OverrideDataSharingConsentUrl(server.Address() + "/consents/{1}");
    consents.TryTriggerRefresh();
    server.RunUntil([&] { return !consents.IsGranted(ConsentKind::DataSharing); });
    EXPECT_EQ(server.Calls()[0].route, "consents/7");
    Engine::Preferences::Shared().DeleteAll();
}

TEST(PlayerConsents, EachPlayersChoiceAboutSharedDataIsSaved) {
    // An earlier version has saved one choice for all players.
    Engine::Preferences::Shared().DeleteAll();
    Engine::Preferences::Shared().Set("Zintera.PlayerProfile.DataSharingConsent", 0);
    SdkService<UserIdProvider>()->Set("7");

    // Starts anew, and returns whether data is shared after this player has signed in.
    auto isGrantedTo = [](const Text& player) {
        PlayerConsents consents;
        SdkService<UserIdProvider>()->Set(player);
        return consents.IsGranted(ConsentKind::DataSharing);
    };
    EXPECT_FALSE(isGrantedTo("7"));
    EXPECT_TRUE(isGrantedTo("8"));
    EXPECT_TRUE(isGrantedTo(nullptr));
    EXPECT_FALSE(isGrantedTo("7"));
    EXPECT_FALSE(isGrantedTo(nullptr));
    EXPECT_TRUE(isGrantedTo("8"));
    Engine::Preferences::Shared().DeleteAll();
}

TEST(PlayerConsents, AnAnswerOnlyCountsForItsPlayer) {
    Engine::Preferences::Shared().DeleteAll();
    Kindrel::Testing::PretendServer server;
    SdkService<ServiceHost>()->SetAddress("http://nowhere");
    SdkService<UserIdProvider> player;
    player->Set("7");
    auto refusal = [](auto&, auto& response) { response.set_content("false", "text/plain"); };
    server.SetFaults({server.Held(refusal), server.Status(404)});

    PlayerConsents consents;
    consents.OverrideDataSharingConsentUrl(server.Address() + "/consents/{1}");
    consents.Start();
    server.RunUntil([&] { return server.Calls().size() == 1; });
    player->Set("8");
    server.Release();
    server.RunUntil([&] { return server.Calls().size() == 2; });
    server.Pass(3);

    EXPECT_EQ(server.Calls()[1].route, "consents/8");
    EXPECT_TRUE(consents.IsGranted(ConsentKind::DataSharing));
    Engine::Preferences::Shared().DeleteAll();
}

TEST(PlayerConsents, TheServerIsNotAskedSoonAfterThePlayersChoice) {
    Engine::Preferences::Shared().DeleteAll();
    Kindrel::Testing::PretendServer server;
    SdkService<ServiceHost>()->SetAddress("http://nowhere");
    PlayerConsents consents;
    consents.OverrideDataSharingConsentUrl(server.Address() + "/{1}");
    consents.Start();
    auto signIn = [&](const char* player) {
        SdkService<UserIdProvider>()->Set(player);
        server.Pass(3);
    };
    auto refuse = [&] {
        consents.Set(ConsentKind::DataSharing, false);
        server.Pass(3);
    };

    signIn("7");
    refuse();
    signIn("8");
    refuse();
    signIn("7");
    Frame::Step(301);
    signIn("7");

    std::string calls;
    for (auto& call : server.Calls()) calls += call.method + call.route + " ";
    EXPECT_EQ(calls, "GET7 POST7 GET8 POST8 GET7 ");
    Engine::Preferences::Shared().DeleteAll();
}
