/*
 * Plays the running game against a test server and checks that switching between the whole game
 * and the plain experience leaves the right mode, popups, cards and tiles. A test starts the
 * client, asks for a change through the popups or `SetUserGameMode`, and then waits for what the
 * player would see. Unless the reload type is "0", a successful change restarts the client, so the
 * welcome popup also tells the test that the restart is over.
 */
#include <gmock/gmock.h>

#include "app/startup/testing.h"
#include "engine/hand.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/event_card.h"
#include "modes/api/streamline_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/harbix_network_request_factory.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/player_routes.h"

using namespace Lexaro;

namespace {

struct Streamline : testing::Test, RunningGame {
    Service<IPopupsService> popups;
    Service<IStreamlineGameModeService> streamline;
};

}

TEST_F(Streamline, TheServerCanEndAModeChosenInTheSettings) {
    auto offersGauntlet = [] {
        auto& cards = Service<IEventCardService>()->Cache();
        return std::ranges::count(cards, EventCardBase::ViewTemplate::GAUNTLET, &EventCardBase::Template) > 0;
    };
    Start();
    ReachLevel(6);
    // The card must have been there before the switch. Otherwise its absence afterwards could just
    // mean that the cards hadn't loaded.
    WaitUntil(offersGauntlet);

    Tap("SettingsButton");
    Tap("Rows/Experience");
    Tap("Streamline");
    AwaitPopup("SelectModePopupContent");
    Tap("Accept");
    AwaitPopup("SwitchModeConfirmationPopup");
    Tap("Button0");
    AwaitPopup("WelcomeModePopup");
    EXPECT_TRUE(streamline->IsGameStreamlineMode());
    Tap("Button0");
    AwaitNoPopup();
    Wait(1);
    EXPECT_FALSE(offersGauntlet());

    GamePostedEvent lost;
    lost.GameId = "1";
    lost.Fate = MovesFate::LOST;
    DomainEvents::Raise(lost);
    AwaitText("Toast", "A move was lost");

    Tap("EventsTab");
    AwaitNode("EventCardDuels");
    // A card that is still loading would also count as hidden, so the list must settle first.
    WaitUntilStill();
    for (const char* hidden : {"EventCardShowdown", "EventCardMasters", "EventCardEducation"}) {
        EXPECT_FALSE(IsShown(hidden)) << hidden;
    }
    Tap("HomeTab");

    auto charms = [] { return Service<ICharmsService>()->GetInactiveCharms().size(); };
    // Two charms are given but one is expected to appear: from 3, the count must go to 4, not 5.
    const size_t before = charms();
    for (const char* charm : {"Charm.UnlimitedDuels.2h", "Charm.UnlimitedAdventureHearts.2h"}) Give(charm);
    Wait(1);
    EXPECT_EQ(charms(), before + 1)
        << "The streamlined game has no adventures, so it doesn't show their charm";

    // The streamlined game collects prizes from the inbox by itself, but messages wait until the player reads
    // them. The code for a phone number is such a message.
    auto number = Make<AuthenticateRequest>();
    number->CountryCode = "49";
    number->PhoneNumber = "30 1234567";
    Service<INetworkRequestService>()->SendNetworkRequest(Api::SendPhoneNumber(number), nullptr);
    Wait(2);
    Tap("InboxButton");
    WaitUntil([] { return IsShown("Messages") && TextOf("Messages").find("Lexaro: ") != std::string::npos; });
    Hand::Press(Key::Back);

    UseNarrowWindow();
    Wait(1);
    EXPECT_EQ(Hand::Obstacle("Invite"), "");
    // The pointer has to be over the list, and a frame has to pass, before the wheel event can
    // scroll that list.
    Input::Post({Input::Event::Move, Input::Mouse, Hand::Middle(Hand::Find("Home/Games"))});
    Frame();
    Input::Post({Input::Event::Wheel, Input::Mouse, {0, -2}});
    Wait(1);
    EXPECT_NE(Hand::Obstacle("Invite"), "") << "The cards must cover the button now";

    // The server switches the streamlined game off.
    Quit();
    Skip(TimeSpan::FromDays(15));  // makes the cached settings too old to be used
    settings["streamline-mode-enabled"] = "false";
    // With type 0 the change back needs no restart, so the profile can be checked right after the
    // tap.
    settings["gamemode-change-reload-type"] = "0";
    Start();
    AwaitPopup("WelcomeModePopup");
    // The mode counts as off once the setting is off, although the profile keeps the classic mode
    // until the popup's button is tapped.
    EXPECT_FALSE(streamline->IsGameStreamlineMode());
    Tap("Button0");
    EXPECT_EQ(Service<ILexaroProfileService>()->Self()->DefaultGameMode, Lexaro::GameMode::MODERN);
}

TEST_F(Streamline, NewPlayersSeeNoEventMarkedBackSoon) {
    Start();
    streamline->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true);
    AwaitPopup("WelcomeModePopup");
    Tap("Button0");

    Tap("EventsTab");
    AwaitNode("EventCardDuels");
    WaitUntilStill();
    EXPECT_EQ(TextOf("EventsLobbyV2").find("Back soon"), std::string::npos) << TextOf("EventsLobbyV2");
}

TEST_F(Streamline, ACancelledChangeIsUndone) {
    Start();

    // Keeps the change unanswered, so that there is still something to cancel.
    ControlServer("hold=on");
    bool answered = false;
    streamline->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true, [&] { answered = true; });
    Service<ILoadingScreenService>()->CancelLoading();
    // Cancelling calls the callback itself, without waiting for the server.
    EXPECT_TRUE(answered);

    ControlServer("hold=off");
    // Now the late answers arrive. The one to the cancelled change must be ignored, and the former
    // mode, which was sent after it, must win.
    Wait(3);
    EXPECT_FALSE(streamline->IsGameStreamlineMode());

    // A new start loads the profile again, which shows that the server has the former mode too and
    // not just this client.
    Quit();
    Start();
    EXPECT_FALSE(streamline->IsGameStreamlineMode());
    EXPECT_FALSE(popups->IsPopupOpen());  // no welcome, because the mode hasn't changed
}

TEST_F(Streamline, ACancelledChangeCanBeRequestedAgain) {
    Start();
    ControlServer("hold=on");
    streamline->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true);
    Service<ILoadingScreenService>()->CancelLoading();
    EXPECT_FALSE(streamline->IsGameStreamlineMode());

    // Each request has its own cancel flag, so the first cancellation must not silence this one.
    // The server gets classic, the former mode and classic again, in this order.
    streamline->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true);
    ControlServer("hold=off");

    AwaitPopup("WelcomeModePopup");  // opens after the client has restarted
    EXPECT_TRUE(streamline->IsGameStreamlineMode());
}

TEST_F(Streamline, TheModeFollowsOtherDevicesAndTilesAreKept) {
    Start();
    Service<ILexaroProfileService> profile;
    auto wornTiles = [&] { return profile->Self()->Dto->VanityItems->Items.Get("Tiles"); };
    auto changeMode = [&](StreamlineGameMode mode) {
        const bool isStreamlined = mode == StreamlineGameMode::Streamline;
        streamline->SetUserGameMode(mode, /*isSwap=*/true);
        AwaitPopup("WelcomeModePopup");
        Tap("Button0");
        EXPECT_EQ(streamline->IsGameStreamlineMode(), isStreamlined);
    };
    for (auto* tile : {"Tile.Garden.Rose", "Tile.Garden.Moss"}) Give(tile);
    profile->EquipVanity("Tile.Garden.Rose");
    changeMode(StreamlineGameMode::Streamline);

    // The player changes back to the full game on another device. This client then restarts.
    auto request = Make<SetDefaultGameModeRequest>();
    // Sent past the service, so this client still believes that it is in the plain experience.
    request->GameMode = Lexaro::GameMode::MODERN;
    bool isChanged = false;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::SetGameMode(request), [&](auto) { isChanged = true; });
    WaitUntil([&] { return isChanged; });
    profile->SetDirty(profile->Self()->UserId);
    profile->LoadSelf(nullptr);
    // Waits for the startup state to become false and then true. Waiting only for true would
    // succeed at once, because the restart begins a frame later.
    for (const bool isStarted : {false, true}) {
        WaitUntil([&] { return Service<IStartupService>()->IsComplete() == isStarted; });
    }
    EXPECT_FALSE(streamline->IsGameStreamlineMode());

    // The full game remembers the player's tiles and default game mode.
    profile->EquipVanity("Tile.Garden.Moss");
    profile->ChangeDefaultGameMode(Lexaro::GameMode::EXPRESS, false);
    // Moss replaces the stored Rose, because a tile other than the plain one is always stored
    // anew. Express is stored as the former mode.
    changeMode(StreamlineGameMode::Streamline);
    EXPECT_EQ(wornTiles(), "Tile.Global");
    changeMode(StreamlineGameMode::Modern);
    EXPECT_EQ(wornTiles(), "Tile.Garden.Moss");
    // `Modern` was requested, but the stored former mode takes precedence over `GameMode::MODERN`.
    EXPECT_EQ(profile->Self()->DefaultGameMode, Lexaro::GameMode::EXPRESS);
}

TEST_F(Streamline, ANewPlayerCanReconsiderTheStartingChoice) {
    settings["streamline-show-start-choice"] = "true";
    settings["gamemode-change-reload-type"] = "0";
    Start();
    std::vector<StreamlineModeSetEvent::Source> changes;
    // Registered after the start, so the event with the source `ProfileLoaded` isn't recorded.
    auto heard = DomainEvents::RegisterDomainEventHandler<StreamlineModeSetEvent>(
        [&](auto& e) { changes.push_back(e.ChangeSource); });

    Tap("Streamline");
    Tap("Accept");
    Tap("Button0");  // back
    WaitUntil([] { return !IsShown("Button0"); });
    EXPECT_FALSE(streamline->IsGameStreamlineMode());

    // "Streamline" isn't tapped again, so the popup must have kept the selection when the player
    // went back.
    Tap("Accept");
    Tap("Button1");
    AwaitNoPopup();
    EXPECT_TRUE(streamline->IsGameStreamlineMode());
    // Exactly one event: going back raises none, and accepting raises one at once because type 0
    // doesn't restart.
    EXPECT_THAT(changes, testing::ElementsAre(StreamlineModeSetEvent::Source::StartingChoice));
}
