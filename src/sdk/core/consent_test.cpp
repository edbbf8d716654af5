#include "sdk/core/consent.h"

#include "engine/preferences.h"

using namespace Corvane;

TEST(PlayerConsents, AreToldOnceAndKept) {
    Engine::Preferences::Shared().DeleteAll();
    PlayerConsents consents;
    EXPECT_TRUE(consents.IsGranted(ConsentKind::DataSharing));
    EXPECT_EQ(consents.Status(ConsentKind::Gdpr), ConsentStatus::Unknown);

    std::string heard;
    auto connection = consents.OnStatusChanged.Connect([&](ConsentKind kind, bool granted) {
        heard += Concat(PlayerConsents::NameOf(kind), granted ? "+" : "-", " ");
    });
    for (bool granted : {true, true, false, false}) consents.Set(ConsentKind::Gdpr, granted);
    consents.Set(ConsentKind::DataSharing, true);
    consents.Set(ConsentKind::DataSharing, false);
    EXPECT_EQ(heard, "GDPR+ GDPR- share_data+ share_data- ");
    EXPECT_FALSE(PlayerConsents().IsGranted(ConsentKind::DataSharing));

    Engine::Preferences::Shared().Set("Zintera.PlayerProfile.CoppaConsent", 5);
    EXPECT_EQ(consents.Status(ConsentKind::Coppa), ConsentStatus::Unknown);
}

TEST(PlayerConsents, KnowOneAddressAtLeast) {
    PlayerConsents consents;
    EXPECT_THROW(consents.OverrideDataSharingConsentUrl(""), InvalidArgument);
}
