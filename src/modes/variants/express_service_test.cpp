/*
 * Runs the express service against a pretend server and a profile held in memory. One test follows
 * an event from the server's list to the turn count and the burst tag, and checks that several
 * calls share one request. The other switches the setting off and on and watches the default mode.
 * The fixture registers the services, but each test calls Initialize itself, because answers and
 * settings must be in place before that.
 */
#include "modes/variants/express_service.h"

#include <gtest/gtest.h>

#include "framework/mvvm/player_prefs_proxy.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/testing.h"
#include "modes/api/records/tree_climb.h"
#include "modes/streamline/register.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/testing.h"
#include "platform/network/testing.h"
#include "rules/triggers/rule_engine.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/records/profile.h"

namespace Lexaro {

namespace {

// Applies the new mode at once and never calls the answer, so a test can read the result on its
// next line.
struct Profile : QuietProfile {
    void ChangeDefaultGameMode(GameMode mode, bool, Answer<HarbixResponse<>>) override {
        Self()->DefaultGameMode = mode;
    }
};

struct Express : testing::Test {
    Kindrel::Testing::PretendServer server;
    Ref<Kindrel::Testing::GivenSettings> settings =
        Kindrel::Testing::GiveSettings({{"lexaro-express-enabled", "true"}});
    Ref<Profile> profile = Make<Profile>();
    LexaroExpressService express;

    Express() {
        CommonServiceFactory::Register<IRuleEngineService, LexaroRuleEngineService>();
        // Removes a stored last seen event, which could otherwise hide the burst tag.
        PlayerPrefsProxy::DeleteAll();
        CommonServiceFactory::Register<IClock, Clock>();
        RegisterStreamlineService();
        CommonServiceFactory::Register<ILexaroProfileService>(profile);
        // Without a Dto the service would choose no event and would report modern for everybody.
        profile->Self()->Dto = Make<ProfileDTO>();
    }
};

}

TEST_F(Express, TheActiveEventWithTheLowestWeightIsCurrent) {
    auto list = Make<LexaroExpressResponse>();
    auto add = [&](int id, bool active, int daysLeft, int weight) {
        auto event = list->Events.emplace_back(Make<LexaroExpressEventDto>());
        event->Id = id;
        event->Active = active;
        event->EndDate = DateTime::UtcNow() + TimeSpan::FromDays(daysLeft);
        event->Weight = weight;
        event->Turns = 17;
        event->BurstTagVisible = true;
    };
    // Event 4 is the current one: of the active events that haven't ended, it has the lowest weight.
    add(1, /*active=*/true, /*daysLeft=*/-1, /*weight=*/0);
    add(2, /*active=*/false, /*daysLeft=*/1, /*weight=*/1);
    // Events 3 and 4 have the same default start date, so their weights decide.
    add(3, /*active=*/true, /*daysLeft=*/1, /*weight=*/3);
    add(4, /*active=*/true, /*daysLeft=*/1, /*weight=*/2);
    server.Answer("express", Response::Success<LexaroExpressResponse>(list));

    express.Initialize();
    // The answer hasn't been handled yet, so this is half the turn limit from the settings.
    EXPECT_EQ(express.CurrentTurns(), 12);  // the default
    std::vector<int> eventIds;
    auto requestEvent = [&] {
        express.GetCurrentEvent(
            [&](const Ref<LexaroExpressEventDto>& event) { eventIds.push_back(event->Id); });
    };
    // Initialize has already sent the request, so these two calls wait for it. The third, after
    // the answer, gets the event already held: three ids from one route.
    requestEvent();
    requestEvent();
    server.RunUntil([&] { return !eventIds.empty(); });
    requestEvent();
    EXPECT_EQ(eventIds, (std::vector{4, 4, 4}));
    EXPECT_EQ(server.Routes().size(), 1u);
    EXPECT_EQ(express.CurrentTurns(), 8);
    EXPECT_TRUE(express.GetShouldShowBurst());

    express.SetLastEventSeen(4);
    EXPECT_FALSE(express.GetShouldShowBurst());
}

TEST_F(Express, EverybodyPlaysModernGamesWhileTheSettingIsOff) {
    settings->values.Set("lexaro-express-enabled", "false");
    express.Initialize();
    // Set after Initialize, whose reading of the settings would have changed it to modern.
    // DefaultGameMode hides the express default, and the profile event below then replaces it.
    profile->Self()->DefaultGameMode = GameMode::EXPRESS;
    EXPECT_EQ(express.DefaultGameMode(), GameMode::MODERN);
    LexaroProfileInitEvent::Raise(profile->Self());
    EXPECT_EQ(profile->Self()->DefaultGameMode, GameMode::MODERN);

    settings->values.Set("lexaro-express-enabled", "true");
    ConfigSettingsUpdatedEvent::Raise();
    profile->Self()->DefaultGameMode = GameMode::EXPRESS;
    EXPECT_EQ(express.ModifyTraits(FriendTraits::NONE), FriendTraits::EXPRESS_ONLY);
}

}
