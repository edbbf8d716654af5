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
