/*
 * Checks two ways into a game mode: a timed banner on a lobby entry, and the popup used while the
 * home lobby is off. Both tests start the app at home through the shared fixture. The first feeds
 * content in as a domain event and reads the result from the view's observable; the second taps
 * through to an opened practice game.
 */
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/testing.h"
#include "base/json.h"
#include "engine/hand.h"
#include "engine/node.h"
#include "engine/template.h"
#include "framework/mvvm/observer.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/api/game_type_entry_service.h"
#include "platform/foundation/clock.h"

using namespace Lexaro;

using Variants = LobbyTest;

TEST_F(Variants, ABannerShowsWithinItsTimeUntilItIsTapped) {
    StartAtHome();
    Node& entry = Template::Parse(R"({"GameTypeEntryVM": {"_entryType": "DAILY_TOURNAMENT"}})")
                      ->Instantiate(&Hand::Find("Lobby"));
    auto isShown = [&] {
        return Observer(entry.Get<ObservableBehaviour>(), "_bannerEnabled").GetValue<bool>();
    };
    // The banner ends one hour after its start. A start in ten minutes is therefore not due yet,
    // while a start ten minutes ago leaves fifty minutes to run.
    auto push = [](DateTime from) {
        PushDynamicContentDomainEvent pushed;
        // The literal must contain one server component, because the banner is written into
        // element 0 below.
        pushed.DynamicDTO = FromJson<LocalTriggerDTO>(
            "{'FeatureId': 9001, 'ContentType': 'DATA', 'ServerComponents': [{'Type': 'GAME_TYPE_ENTRY'}]}");
        GameTypeEntryConfig banner;
        banner.ID = int(GameTypeEntryTypes::DAILY_TOURNAMENT);
        banner.StartTime = from;
        banner.EndTime = from.AddHours(1);
        pushed.DynamicDTO->ServerComponents[0]->Data = ToJson(banner);
        DomainEvents::Raise(pushed);
    };

    push(Clock::Instance()->ServerTime().AddMinutes(10));
    Wait(0.1);
    EXPECT_FALSE(isShown());
    push(Clock::Instance()->ServerTime().AddMinutes(-10));
    Wait(0.1);
    EXPECT_TRUE(isShown());

    int conversions = 0;
    auto conversionListener = DomainEvents::RegisterDomainEventHandler<DynamicConversionEvent>(
        [&](auto& event) { conversions += event.FeatureId == 9001; });
    Service<IGameTypeEntryConfigService> banners;
    EXPECT_FALSE(banners->GetConfig(GameTypeEntryTypes::RARADID));
    // Acting on the banner has to raise one conversion for feature 9001 and also drop the config,
    // so the next lookup finds nothing.
    banners->HandleAction(banners->GetConfig(GameTypeEntryTypes::DAILY_TOURNAMENT));
    EXPECT_EQ(conversions, 1);
    EXPECT_FALSE(banners->GetConfig(GameTypeEntryTypes::DAILY_TOURNAMENT));
}

TEST_F(Variants, WithoutTheHomeLobbyAPopupAsksWhatToPlay) {
    // Set before the start; the assertion below ends the test early if the lobby is enabled all
    // the same.
    clientSettings["home-lobby-enabled"] = "false";
    StartAtHome();
    ASSERT_FALSE(Service<IHomeLobbyService>()->IsEnabled());
    navigation->Navigate(NavigationViews::POPUP_START_GAME_MODE_SELECTION);
    AwaitNode("Mode");
    Tap("Practice");
    Tap("EASY");
    WaitUntil([&] { return bool(board->reportOpened); });
    EXPECT_TRUE(games->GetGameById(board->gameId)->Player(PracticeBot));
}
