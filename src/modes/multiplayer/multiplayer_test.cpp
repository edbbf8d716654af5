// Plays games for three and four players on the real server, from the lobby to the end.
#include "education/api/ftue_step.h"
#include "engine/hand.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/match_testing.h"
#include "match/core/api/game_service.h"
#include "match/core/game_boosts.h"
#include "modes/api/streamline_service.h"
#include "modes/multiplayer/custom_match.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/testing.h"
#include "social/api/social_player_service.h"

using namespace Lexaro;

namespace {

// Brings a test from the start of the app to the lobby and on to the board, and collects the
// multiplayer reports on the way.
struct Multiplayer : Match {
    // Notes what is reported to analytics about multiplayer games.
    struct Reports : QuietAnalytics {
        std::string events;
        void TrackUI(const UIAnalyticsModel& event) override {
            if (event.FlowName.View().find("multiplayer") != std::string::npos) {
                events += Concat(event.ScreenName, ':', event.InteractionObject, ' ');
            }
        }
    };
    Ref<Reports> reports = Make<Reports>();
    Service<IPopupsService> popups;

    void OpenLobby() {
        Start();
        WaitUntil([] { return !IsShown("Loading"); });
        // The collector is registered after loading but before the first tap, so that the tap on
        // the card is already noted.
        CommonServiceFactory::Register<IAnalyticsEventApi>(reports);
        Wait(1);
        ControlServer("seed=7");
        Tap("NewGame");
        Tap("Cards/Multiplayer");
        AwaitNode("Table");
        Wait(0.6);
    }
    // Returns the user ids of the opponents when it is the player's turn.
    std::vector<int> AwaitOpponents() {
        // The board may already be there while a popup still covers it, so both conditions have to
        // hold.
        WaitUntil([&] { return IsOnBoard() && !popups->IsPopupOpen(); });
        AwaitTurn();
        std::vector<int> opponents;
        // The player comes first in the list, so dropping one entry leaves the opponents in the
        // order of their turns.
        for (auto& player : Game()->Players | std::views::drop(1)) opponents.push_back(player->UserId);
        return opponents;
    }
    // Asks the service each time, because a rematch replaces the game. The result can be null in
    // between, which the wait for the rematch allows for.
    static Ref<GameDetailDto> Game() { return Service<ILexaroTurnService>()->GameDetailDto(); }
};

}

// Checks the controller alone, without a server or a screen. The 1.40 passed to it is the minimum
// version that the cases at the end are measured against.
TEST(CustomMatch, OpponentsKeepTheirSlotsAndExtraOnesAreRefused) {
    auto controller = Make<MultiplayerCustomMatchController>(ClientVersion(1, 40));
    std::string errors;
    auto heard = controller->OnCustomMatchError.Connect(
        [&](CustomMatchError error) { errors += EnumName(error) + " "; });
    // Lists the ids of the chosen opponents. Those of random players are negative, and _ is a free slot.
    auto slots = [&] {
        std::string ids;
        for (auto& player : controller->Model->SelectedOpponents) {
            ids += player ? Concat(player->UserId, ' ') : "_ ";
        }
        return ids;
    };

    controller->TryStartMatch();  // without any opponent
    // Three slots take the first three random players, and the fourth finds none free.
    for (int i = 0; i < 4; ++i) controller->TrySelectRandomPlayer();
    EXPECT_EQ(slots(), "-1 -5 -6 ");

    // Ann doesn't fit either, as all slots are taken. The two surplus attempts leave a single
    // SELECTION_FULL in the errors.
    controller->TrySelectPlayer(Make<LexaroPlayerModel>(11, "Ann"));
    // Removing a player frees the slot without moving the others, so index 2 still means the last
    // one afterwards. The slots are now "-1 _ _". Ann then takes the first free one, and her
    // second attempt is refused as ALREADY_SELECTED.
    controller->RemoveSelectedPlayer(controller->Model->SelectedOpponents[1]);
    controller->RemoveSelectedPlayer(controller->Model->SelectedOpponents[2]);
    for (int i = 0; i < 2; ++i) controller->TrySelectPlayer(Make<LexaroPlayerModel>(11, "Ann"));
    EXPECT_EQ(slots(), "-1 11 _ ");
    EXPECT_EQ(errors, "EMPTY_SELECTION SELECTION_FULL ALREADY_SELECTED ");

    using enum Lexaro::GameMode;
    using enum SearchPlayerAvailability;
    // The word "last" and the minimum itself are new enough. An older number, a missing version
    // and an unknown word all count as old. The final case has a good version, so it is the
    // classic mode that rules the player out.
    const std::tuple<Text, Lexaro::GameMode, SearchPlayerAvailability> cases[] = {
        {"last", MODERN, AVAILABLE},
        {"1.40", EXPRESS, AVAILABLE},
        {"1.39.9", MODERN, OLD_VERSION},
        {nullptr, MODERN, OLD_VERSION},
        {"newest", MODERN, OLD_VERSION},
        {"last", CLASSIC, CLASSIC_MODE},
    };
    for (auto& [version, mode, availability] : cases) {
        LexaroPlayerModel player;
        player.HighestClientVersion = version;
        player.DefaultGameMode = mode;
        EXPECT_EQ(controller->Model->AvailabilityOf(player), availability) << version;
    }
}

// Follows one game from an emptied table to the second round. It covers the refusals in the lobby,
// the order of the seats, the reports and a change of mode during the game.
TEST_F(Multiplayer, ThePlayerChoosesOpponentsWhoMoveInTurn) {
    constexpr int ingrid = 21;  // see content/server/opponents.json
    OpenLobby();
    const auto classicPlayer = Service<ISocialPlayerService>()->GetSuggestedOnlinePlayers().at(0)->User;
    // The mode is changed before the proposal is requested, so that a player who would otherwise
    // be suggested has to be left out.
    classicPlayer->DefaultGameMode = Lexaro::GameMode::CLASSIC;
    Service<IMultiplayerService>()->PreselectPlayers(2, [&](const auto& proposed) {
        EXPECT_EQ(
            std::ranges::count(proposed, classicPlayer->UserId, [](auto& player) { return player->UserId; }),
            0)
            << "A player of the classic game must not be proposed";
    });
    // The lobby has filled two seats by itself and left the third free.
    EXPECT_TRUE(
        IsShown("Seat1/Seat/Avatar") && IsShown("Seat2/Seat/Avatar") && !IsShown("Seat3/Seat/Avatar"));
    Tap("Seat3");
    AwaitNode("Others/PlayerRow");
    // Tapping the two filled slots empties them, so Begin has no opponent to start with and the
    // popup stays open with an error.
    Tap("Slot1");
    Tap("Slot2");
    Tap("Done");
    Tap("Begin");
    Wait(0.3);
    EXPECT_EQ(TextOf("Page/Error"), "Choose at least one opponent.");

    Tap("Edit");
    // The random player takes the first seat, which is why Ingrid is expected in Seat2 below.
    Tap("Anybody");
    Tap("Choose/Field");
    Hand::Type("mira");  // a practice opponent, who only plays against one player
    AwaitNode("Content/Nothing");
    // Removes the four letters of "mira" before the next name is typed.
    for (int i = 0; i < 4; ++i) Hand::Press(Key::Backspace);
    Hand::Type("ing");
    WaitUntil([] { return IsShown("Known/PlayerRow"); }, 1.5);
    // The first tap gives Ingrid a seat. The second must be refused rather than seat her twice or
    // remove her.
    Tap("Known/PlayerRow");
    Tap("Known/PlayerRow");
    EXPECT_EQ(TextOf("Page/Error"), "That player has a seat already.");
    Hand::Press(Key::Back);  // back to the table
    Wait(0.3);
    EXPECT_EQ(TextOf("Table/Seats/Seat2/Name"), "Ingrid");
    Tap("Begin");

    auto opponents = AwaitOpponents();
    ASSERT_EQ(opponents.size(), 2u);
    // The server picks the first opponent, so the test can just say who it isn't. Ingrid must keep
    // the second place that she had at the table.
    EXPECT_NE(opponents[0], ingrid);
    EXPECT_EQ(opponents[1], ingrid);
    EXPECT_EQ(Game()->StartContext, StartContext::Random);
    // The start button appears twice, because the refused attempt without opponents is reported as
    // well.
    EXPECT_EQ(reports->events,
        "LOBBY_HOME:start_multiplayer_card lobby_multiplayer:screen lobby_multiplayer:start_game_button "
        "lobby_multiplayer:start_game_button ");

    PlayWord();
    AwaitTurn();
    // One move by the player and one by each of the two opponents. The stars leave open what the
    // opponents did.
    EXPECT_EQ(Turns(), "PLAY * *");
    auto radar = Service<ILexaroGameService>()->Boosts().GetBoostByType(BoostType::WordRadarBoost);
    EXPECT_EQ(radar->BoostState, BoostStates::FREE);  // group games have their own storefront
    Tap("Header/Back");
    AwaitNode("MultiplayerCard");

    // Changing the mode must not lose the running game. The turns at the end have to continue the
    // first three instead of starting again.
    Service<IStreamlineGameModeService>()->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true);
    AwaitPopup("WelcomeModePopup");
    Tap("Button0");
    Tap("MultiplayerCard");  // the other players are still waiting
    AwaitTurn();
    PlayWord();
    AwaitTurn();
    EXPECT_EQ(Turns(), "PLAY * * PLAY * *");
}

TEST_F(Multiplayer, FourStrangersCanFinishAGameAndPlayARematch) {
    settings["board-pace"] = "0.1";
    OpenLobby();
    Tap("Strangers");
    auto opponents = AwaitOpponents();
    // A set drops duplicates, so a size of 3 proves that the opponents are three different
    // players.
    EXPECT_EQ(std::set(opponents.begin(), opponents.end()).size(), 3u);
    for (int round = 0; !Game()->IsGameOver(); ++round) {
        // Makes the test fail instead of running on forever if the game doesn't end.
        ASSERT_LT(round, 20);
        if (LayWord()) {
            Tap("Play");
        } else {
            // Without a word to lay, the player passes, so that the game still moves towards its
            // end.
            ChooseInMenu({"Pass", "ConfirmPass"});
        }
        AwaitTurn();
    }
    // The id is kept before the tap, because Game() returns the new game once the rematch has
    // begun.
    const Text first = Game()->GameId;
    AwaitNode("Rematch");
    Tap("Rematch");
    WaitUntil([&] { return Game() && Game()->GameId != first; });
    EXPECT_EQ(Game()->Players.size(), 4u);
}

TEST_F(Multiplayer, ServerSettingsHideTheModeAndDelayItsTutorial) {
    settings["multiplayer-feature-visible-segmented"] = "false";
    // The button is switched on here, yet it must stay hidden, because the hidden mode overrules
    // it.
    settings["multiplayer-friends-page-big-button-visible-segmented"] = "true";
    settings["multiplayer-ftue-skippable"] = "false";
    Start();
    Tap("NewGame");
    AwaitNode("Choices");
    Service<IMultiplayerService> multiplayer;
    EXPECT_TRUE(multiplayer->IsMultiplayerEnabled());
    EXPECT_FALSE(multiplayer->IsFriendsPageBigButtonVisible() || IsShown("Cards/Multiplayer"));

    // The service's handler changes the step in place while the event is raised, so the delay can
    // be read right after.
    auto delayOf = [](FtueSequences sequence, const char* name) {
        auto step = Make<FtueStep>(FtueStepType::POINTER);
        step->StepName = name;
        FtueStepEvent::Raise(step, sequence);
        return step->Delay;
    };
    EXPECT_EQ(delayOf(FtueSequences::MULTIPLAYER_LOBBY_FTUE_V2, "first"), 1.5f);
    // A delay of 0 is what the new step starts with, so it shows that the handler has left the
    // step alone. The next line checks the same for a sequence outside the group games.
    EXPECT_EQ(delayOf(FtueSequences::MULTIPLAYER_LOBBY_FTUE_V2, "IGNORE_OVERRIDE"), 0);
    EXPECT_EQ(delayOf(FtueSequences::LOBBY_FIRST, "first"), 0);
}

TEST_F(Multiplayer, TheResignQuestionShowsTheOtherPlayers) {
    OpenLobby();
    Tap("Strangers");
    AwaitOpponents();
    // Opens the menu without choosing anything, so that the name of its entry can be read.
    ChooseInMenu({});
    // Although no word has been played yet, the player can't cancel the game, because others take part in it.
    EXPECT_EQ(TextOf("Resign/Name"), "Resign");
    Hand::Press(Key::Back);
    Wait(0.5);

    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitTurn();
    // Ctrl+R is the key for resigning.
    Input::Post({Input::Event::Type, Input::Mouse, {}, {.control = true, .code = 'r'}});
    // The question shows the seats of the players, and the game is left when the player confirms.
    AwaitNode("Seats/Self");
    Tap("Leave");
    WaitUntil([] { return !IsOnBoard(); });
}
