// Plays showdowns like a player: in the whole client, with the pointer, against a real game server.
#include <gmock/gmock.h>

#include "app/startup/quick_typist.h"
#include "app/startup/testing.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "engine/http.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/showdown_routes.h"
#include "modes/showdown/popups.h"
#include "modes/showdown/showdown_service.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/testing.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_service.h"
#include "sdk/ads/api/testing.h"
#include "social/api/inbox_model.h"
#include "social/api/inbox_service.h"

using namespace Lexaro;
using enum GameplayStates;
using testing::HasSubstr;

namespace {

// The fixture runs the whole client for each test and plays a tournament through it. SetUp raises
// a new player to the level that unlocks showdowns. The helpers then advance frames until a popup
// or a gameplay state appears, and read the models through TheShowdown(). States are seen only
// between frames, so a test has to ask for them in the order of play. Accessors such as Lobby()
// and Round() need a tournament that has already been entered.
struct ShowdownVisit : testing::Test, RunningGame {
    // Prices and prizes, as in server/test_prices.json.
    static constexpr int BuybackGems = 5;
    // The amounts are compared with the growth of the server's count. A player who leaves after
    // surviving round one and takes the bonus gains 100 + 50 = 150 coins.
    static constexpr int FirstRoundCoins = 100, BonusCoins = 50;  // for a player who survives the first round
    static constexpr int ConsolationCoins = 25;  // for one who doesn't

    Service<IPopupsService> popups;
    Service<ILexaroProfileService> profile;

    // Starts the client with a player who has unlocked showdowns, and waits until one can be entered.
    void SetUp() override {
        // Both settings have to be in place before Start(), because the tests open the showdown
        // from its card in the home lobby and from its card among the events.
        settings["home-lobby-active-games-cards-config"] =
            R"({"Sections": [{"HeaderText": "", "Cards": ["SHOWDOWN"]}]})";
        settings["events-lobby-promoted-event-configuration"] = R"(["Showdown"])";
        Start();
        // The event must still be locked here. Otherwise AwaitEvent() would return at once and
        // wouldn't show that reaching the level makes the event available.
        EXPECT_FALSE(TheShowdown()->IsEventActive());
        ReachLevel(Service<ILevelUpService>()->GetLevelToUnlock(FeatureLocks::SHOWDOWN));
        AwaitEvent();
    }
    // The console is switched through static functions, so a test that enables it would leave it
    // enabled for the next one if it weren't disabled here.
    void TearDown() override {
        Quit();
        GameConsole::Disable();
    }
    // Goes on with the same player in a newly started client. The level was reached in SetUp, so
    // only the event has to be awaited again.
    void Restart() {
        Quit();
        Start();
        AwaitEvent();
    }
    void AwaitEvent() {
        WaitUntil([] { return TheShowdown()->IsEventActive(); });
        // Popups may still open shortly after the event becomes active. The extra second lets them
        // appear, so that they are destroyed too and don't cover what the test taps next.
        Wait(1);
        popups->DestroyAllPopups();
    }

    // Hides the function of the base, which is called at the end. The name may be just a part of
    // the popup's name: "HowToPlay" also finds "ShowdownHowToPlay". The default location is taken
    // at the call, so a failure points at the test and not at this helper.
    void AwaitPopup(std::string_view name, Where where = Where::current()) {
        FastForwardUntil(
            [&] { return popups->CurrentPopupName().View().find(name) != std::string_view::npos; }, where);
        RunningGame::AwaitPopup(name, where);  // saves the picture of the popup, which is already open
    }
    // Like Until, but with long frames.
    void FastForwardUntil(const std::function<bool()>& condition, Where where = Where::current()) {
        // At most 400 frames of 0.25 seconds pass, which is 100 seconds of play. If the condition
        // already holds, no frame passes. If it still doesn't hold at the end, WaitUntil reports
        // the failure at the caller's location.
        for (int frames = 0; frames < 400 && !condition(); ++frames) Frame(0.25);
        WaitUntil(condition, 1, where);
    }
    void AwaitState(GameplayStates state, Where where = Where::current()) {
        // The service keeps the last tournament after its end. Without the check of IsOver(), a
        // second entry could be satisfied by a state left over from the first tournament. The
        // check for null has to come first, because Tournament() and Lobby() dereference the
        // pointer.
        auto isReached = [&] {
            return TheShowdown()->Tournament() && !Tournament().IsOver() && Lobby().CurrentState == state;
        };
        FastForwardUntil(isReached, where);
    }
    // Leaves one second on the clock, so that the round ends during ordinary frames and not inside
    // the jump. With 40 seconds left, 39 are skipped.
    void SkipToRoundsEnd() { Skip(TimeSpan::FromSeconds(Round().SecondsLeft() - 1)); }

    // These accessors look everything up again at each call, so they follow the player into the
    // next tournament. A reference that a test keeps would still belong to the old one.
    static ShowdownTournamentLobbyController& Tournament() { return *TheShowdown()->Tournament(); }
    static ShowdownTournamentLobbyModel& Lobby() { return *Tournament().Model; }
    static ShowdownGameplayModel& Round() { return *Lobby().GameplayModel; }
    static ShowdownRackBoardController& RackBoard() { return *Tournament().GameplayController->RackBoard(); }

    // The button decides how the entry is paid, for example "PlayFree" or "WatchVideo". Navigation
    // is skipped when the lobby is already open, so a test can first reach it in its own way or
    // change something in it.
    void EnterTournament(std::string_view button) {
        if (popups->CurrentPopupName() != "Showdown_Lobby") {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_SHOWDOWN_EVENT_LOBBY);
        }
        Tap(button);
        AwaitState(PREPARATION);
    }
    // The word with the highest score that the rack can form.
    static ShowdownTiles BestWord() {
        // Each candidate is laid on the real board, because the board's own score decides. The
        // board should be empty at the start, since tiles already there would change the scores.
        const ShowdownVadiRiveer finder(*DictionaryManager::ForLocale(Lobby().SelectedLanguage));
        ShowdownTiles best;
        int bestScore = 0;
        for (auto& move :
            finder.GetPossibleMovesWithBoardScores(RackBoard().RackTiles(), RackBoard().Slots())) {
            const auto word = finder.ConvertDawgMoveToShowdownWord(move, RackBoard().RackTiles());
            for (auto& tile : word) RackBoard().AddTileToBoard(tile);
            // Of equal scores the first stays. If no candidate scores more than 0, the result is
            // an empty word.
            if (RackBoard().GeneratedWordScore() > bestScore) {
                bestScore = RackBoard().GeneratedWordScore();
                best = word;
            }
            // Without the recall, the tiles of one candidate would be counted with the next. It
            // also leaves the board empty for the caller, who has to lay the returned word.
            RackBoard().RecallTiles();
        }
        return best;
    }
    // The name of the node that shows the tile.
    static std::string RackNodeOf(const Ref<ShowdownTileModel>& tile) {
        // The nodes are numbered by position in the rack, so the fourth tile is "RackTile3". The
        // tile has to be in the rack; otherwise the number is one past the last position.
        return Concat("RackTile", std::ranges::find(RackBoard().Rack(), tile) - RackBoard().Rack().begin());
    }
    // Lays the word with the lowest score in the slots, and returns that score.
    static int LayPoorestWord() {
        const ShowdownVadiRiveer finder(*DictionaryManager::ForLocale(Lobby().SelectedLanguage));
        // The finder's own score picks the word, without trying candidates on the board.
        // std::ranges::min needs at least one element, so the rack must be able to form a word.
        const auto poorest = std::ranges::min(
            finder.GetPossibleMovesWithBoardScores(RackBoard().RackTiles(), RackBoard().Slots()), {},
            &Move::score);
        for (auto& tile : finder.ConvertDawgMoveToShowdownWord(poorest, RackBoard().RackTiles())) {
            RackBoard().AddTileToBoard(tile);
        }
        // The board's score is returned and not the finder's, because the tests compare it with
        // the score of the round. Unlike BestWord(), this leaves the tiles in the slots.
        return RackBoard().GeneratedWordScore();
    }
    void PlayBestWord() {
        for (auto& tile : BestWord()) RackBoard().AddTileToBoard(tile);
        // A failed ASSERT leaves only this function. That is why the loops that call it also check
        // HasFailure(); they would otherwise go on for ever in a round that makes no progress.
        ASSERT_TRUE(Tournament().GameplayController->TrySubmitWord());
        // The word may end the round, and then there is no need for the board to accept tiles
        // again. So a change of state also ends the wait.
        FastForwardUntil([] {
            return Lobby().CurrentState != PLAYING || Tournament().GameplayController->IsBoardInteractable();
        });
    }
    void WinRound() {
        AwaitState(PLAYING);
        while (Lobby().CurrentState == PLAYING && !HasFailure()) PlayBestWord();
        // A round that is lost by time leaves PLAYING too. Only SPECTATOR shows that the player
        // reached the target and is waiting for the others.
        ASSERT_EQ(Lobby().CurrentState, SPECTATOR);
    }
    // The refresh is answered later, so the count is read after a short wait. The client's own
    // inventory is up to date afterwards, which some tests rely on.
    int CountOnServer(const Text& commodity) {
        profile->RefreshInventory();
        Wait(0.3);
        return profile->GetInventory(commodity);
    }
};

}

TEST_F(ShowdownVisit, APlayerWinsTheJackpotAfterFiveRounds) {
    // It has to exist before the first tap, because the last line of the test expects that no
    // error was logged during the whole tournament.
    Testing::HeardLog log;
    const int gems = CountOnServer("Gems");
    Tap("ShowdownCard");
    EXPECT_THAT(TextOf(AwaitNode("PlayFree").Path()), HasSubstr("2 free"));
    Tap("HowToPlay");
    Tap("Accept");
    Tap("Jackpot");
    EXPECT_THAT(TextOf(AwaitNode("Rounds/RewardsRow").Path()), HasSubstr("Jackpot"));
    Tap("Close");

    Service<IShowdownService> service;
    EXPECT_FALSE(service->IsPlaying());
    EnterTournament("PlayFree");
    // In PREPARATION the player has entered, but no round has begun. The two questions to the
    // service therefore have different answers here.
    EXPECT_TRUE(service->IsPlaying() && !service->IsRoundRunning());
    AwaitState(GOAL_PRESENTATION);
    EXPECT_TRUE(service->IsRoundRunning());
    FastForwardUntil([] { return Tournament().AvatarMatrix.NumPlayers() == 100; });

    // The player uses each boost, which is free the first time, and then lays a word by hand.
    AwaitState(PLAYING);
    Tap("ShowdownVortex/Face");
    Tap("ShowdownGilder/Face");
    Tap("ShowdownQuickWord/Face");
    EXPECT_TRUE(RackBoard().IsGeneratedWordValid());
    // The quick word boost has filled slots. They are emptied because BestWord() and the laying by
    // hand start from an empty board.
    Tap("Recall");
    const auto word = BestWord();
    // The first tile is left out and dragged to the front afterwards. For a word of four tiles,
    // the last three are tapped, and the drag then has to push them aside. The comparison with the
    // whole word checks the resulting order.
    for (auto& tile : word | std::views::drop(1)) Tap(RackNodeOf(tile));
    Wait(0.5);
    // The drag takes a distance, not a target, so it is the difference between the two middles.
    // The wait before it lets the tapped tiles settle before the positions are measured.
    Hand::Drag(RackNodeOf(word[0]),
        Hand::Middle(Hand::Find("WordTile0")) - Hand::Middle(Hand::Find(RackNodeOf(word[0]))));
    ASSERT_EQ(RackBoard().Word(), word);
    const int score = RackBoard().GeneratedWordScore();
    Tap("Submit");
    Wait(1);
    EXPECT_EQ(Round().Score, score);
    while (Lobby().CurrentState == PLAYING && !HasFailure()) PlayBestWord();

    Tap("Emote");
    FastForwardUntil([] { return Lobby().TopPlayersModel->IsLoaded; });
    EXPECT_EQ(Lobby().TopPlayersModel->Rows.size(), 5u);

    AwaitState(PLAYER_ELIMINATION);
    AwaitState(WAITING_NEXT_ROUND);

    int players = 100;
    // Rounds count from 0. Round 0 is already won, so the loop plays rounds 1, 2 and 3, and the
    // final is round 4, the fifth. Each round has to start with fewer players than the one before.
    while (Round().CurrentRound < 3 && !HasFailure()) {
        AwaitState(PLAYING);
        EXPECT_LT(Round().CurrentPlayers, players);
        players = Round().CurrentPlayers;
        EXPECT_EQ(Tournament().AvatarMatrix.NumPlayers(), players);
        // Together with the free use in round 0 this is the second vortex, and the only boost that
        // is paid for. It explains the expected count of gems - 2 after the final.
        if (Round().CurrentRound == 1) Tap("ShowdownVortex/Face");  // for 2 gems
        WinRound();
    }
    AwaitState(WAITING_NEXT_ROUND);
    AwaitState(GOAL_PRESENTATION);

    AwaitState(PLAYING);
    // In earlier rounds, enough points end the round at once. Twelve words that leave the state at
    // PLAYING show that the final goes on until its time is up.
    for (int i = 0; i < 12; ++i) PlayBestWord();
    EXPECT_EQ(Lobby().CurrentState, PLAYING);
    SkipToRoundsEnd();
    AwaitPopup("FinalRoundSequence");
    AwaitNode("Result");
    EXPECT_EQ(TextOf("Result/Name"), "You win!");
    EXPECT_EQ(Lobby().TopPlayersModel->Rows[0]->Score, Round().Score);

    Wait(5);
    Tap("GoOn");
    AwaitPopup("RewardsPlayerEliminated");
    const int gemsBefore = profile->GetInventory("Gems");
    EXPECT_EQ(gemsBefore, gems - 2);
    Tap("Accept");
    WaitUntil([&] { return profile->GetInventory("ShowdownTickets") == 2; });
    // The prize also contains a chest, which is opened now.
    FastForwardUntil([&] {
        // Opening the chest leads through several views with different buttons, so every pass
        // tries all three until the tournament is over.
        for (const char* button : {"Collect", "Skip", "Done"}) TryTap(button);
        return Tournament().IsOver();
    });
    AwaitNode("PlayFree");
    EXPECT_EQ(CountOnServer("PrizeBox.Silver"), 0);
    EXPECT_GT(CountOnServer("Gems"), gemsBefore);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(ShowdownVisit, TypedLettersCountUnlessAPopupIsOpen) {
    EnterTournament("PlayFree");
    AwaitState(PLAYING);
    Wait(1);
    const auto word = BestWord();
    // The next letters are typed while the tiles are still flying over the buttons.
    for (auto& tile : word) {
        Hand::Type(tile->Letter.Str());
        Frame();
    }
    EXPECT_EQ(RackBoard().Word().size(), word.size());
    Hand::Press(Key::Backspace);
    Frame();
    EXPECT_EQ(RackBoard().Word().size(), word.size() - 1);

    // While this popup is open, a typed letter must not reach the board, so the word keeps its
    // size. After the popup is closed, the same letter completes the word and Enter submits it.
    popups->OpenPopup(Make<PopupConfig>("ShowdownHowToPlay", SHOWDOWN_POPUPS_BUNDLE));
    AwaitPopup("HowToPlay");
    Wait(0.5);
    Hand::Type(word.back()->Letter.Str());
    Frame();
    EXPECT_EQ(RackBoard().Word().size(), word.size() - 1);

    Tap("Accept");
    Wait(0.5);
    Hand::Type(word.back()->Letter.Str());
    Hand::Press(Key::Enter);
    Wait(1.2);
    EXPECT_GT(Round().Score, 0);
}

TEST_F(ShowdownVisit, LeavingWhileTheServerIsDownCostsNothing) {
    const int entries = CountOnServer("FreeEntry.Showdown");
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_SHOWDOWN_EVENT_LOBBY);
    AwaitNode("PlayFree");

    // Requests are refused only after the lobby has loaded its offer, so that the entry can still
    // be tapped.
    RefuseRequests();
    // This request waits to be sent together with the next one.
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetFeatures().At(NetworkRequestPriority::Low), nullptr);
    Tap("PlayFree");
    WaitUntil([] { return TheShowdown()->Tournament() && !Service<NetworkService>()->IsOnline(); }, 60);

    Tournament().QuitMatch(DisconnectionType::QUITTING);
    ControlServer("faults=");
    WaitUntil([] { return Service<NetworkService>()->IsOnline(); }, 60);
    Wait(1);
    // Requests that waited during the failure could be sent once the connection is back. The count
    // is therefore taken after that, when a late payment for the entry would show.
    EXPECT_EQ(CountOnServer("FreeEntry.Showdown"), entries);
}

TEST_F(ShowdownVisit, ALostRoundCanBeBoughtBackOnlyOnce) {
    const int gems = CountOnServer("Gems");
    const int coins = CountOnServer("Coins");
    Tap("EventsTab");
    Tap("EventCardShowdown");
    EnterTournament("PlayFree");
    AwaitState(PLAYING);
    // No word has been submitted, so the target is missed and the offer to buy back follows.
    SkipToRoundsEnd();
    AwaitPopup("Buyback");
    Tap("BuyBack");
    AwaitState(GOAL_PRESENTATION);
    EXPECT_EQ(Round().CurrentRound, 1);
    EXPECT_EQ(CountOnServer("Gems"), gems - BuybackGems);

    // A word that is flying to the meter when the time is up counts, but only once. The player can't buy a
    // way back a second time.
    AwaitState(PLAYING);
    // The poorest word is used so that it is unlikely to reach the target; the player has to lose
    // this round.
    const int score = LayPoorestWord();
    SkipToRoundsEnd();
    // With less than 0.2 seconds left, the round ends while the submitted word is still on its
    // way. An equal score afterwards shows that it was counted, and not twice.
    WaitUntil([] { return Round().SecondsLeft() < 0.2; });
    ASSERT_TRUE(Tournament().GameplayController->TrySubmitWord());
    AwaitState(OWN_ELIMINATION);
    EXPECT_EQ(Round().Score, score);
    AwaitPopup("ShowdownPlayerEliminated");
    // The message counts rounds from 1, so CurrentRound 1 is shown as "round 2".
    EXPECT_THAT(TextOf("Message"), HasSubstr("round 2"));
    Tap("Accept");
    AwaitPopup("RewardsPlayerEliminated");
    EXPECT_FALSE(IsShown("GetBonus"));
    Tap("Accept");
    AwaitPopup("Showdown_Lobby");
    EXPECT_EQ(CountOnServer("Coins"), coins + FirstRoundCoins);

    // If the player doesn't answer the offer, it ends.
    EnterTournament("PlayFree");
    AwaitState(PLAYING);
    SkipToRoundsEnd();
    AwaitPopup("Buyback");
    AwaitPopup("ShowdownPlayerEliminated");
    Tap("Accept");
    AwaitPopup("RewardsPlayerEliminated");
    Tap("Accept");
    EXPECT_THAT(TextOf(AwaitNode("PlayForGems").Path()), HasSubstr("15"));
    // The first tournament paid 100 coins, because buying back counts as surviving round one. The
    // second paid 25, so the sum is 125. The gems have fallen by only 5, because an unanswered
    // offer costs nothing.
    EXPECT_EQ(CountOnServer("Coins"), coins + FirstRoundCoins + ConsolationCoins);
    EXPECT_EQ(CountOnServer("Gems"), gems - BuybackGems);
    Tap("Header/Gems");
    EXPECT_THAT(TextOf(AwaitNode("GemsUpsellPopupContentPopup").Path()), HasSubstr("Get Gems!"))
        << "The player still has gems";
}

TEST_F(ShowdownVisit, TheLastWordCountsEvenIfTheComputerWasAsleep) {
    const int gems = CountOnServer("Gems");
    EnterTournament("PlayFree");
    AwaitState(PLAYING);
    const int score = LayPoorestWord();
    // If the word reached the target, the round would be won and the offer awaited below would
    // never come.
    ASSERT_LT(score, Round().TargetScore);

    // This jumps 5 seconds past the end, unlike SkipToRoundsEnd(), so no frame runs in the last
    // moments of the round. The word has been laid but not submitted, and has to count all the
    // same.
    Skip(TimeSpan::FromSeconds(Round().SecondsLeft() + 5));
    AwaitPopup("Buyback");
    EXPECT_EQ(Round().Score, score);
    // The server sells the way back only if it has accepted the result.
    Tap("BuyBack");
    AwaitState(GOAL_PRESENTATION);
    EXPECT_EQ(CountOnServer("Gems"), gems - BuybackGems);
}

TEST_F(ShowdownVisit, APlayerWhoHasBoughtBackGoesOnAfterTheNextVictory) {
    EnterTournament("PlayFree");
    AwaitState(PLAYING);
    SkipToRoundsEnd();
    AwaitPopup("Buyback");
    Tap("BuyBack");
    AwaitState(GOAL_PRESENTATION);

    WinRound();
    AwaitState(GOAL_PRESENTATION);
    EXPECT_EQ(Round().CurrentRound, 2);
}

TEST_F(ShowdownVisit, ARoundIsSoonOverWhenThePlayerHasFinishedIt) {
    EnterTournament("PlayFree");
    WinRound();
    // More than 15 seconds must be left. Otherwise the elimination expected within 15 seconds
    // could simply come from the clock running out.
    ASSERT_GT(Round().SecondsLeft(), 15);
    const DateTime finish = ShowdownNow();
    auto secondsSinceFinish = [&] { return (ShowdownNow() - finish).TotalSeconds(); };
    const int qualifiedPlayers = Tournament().AvatarMatrix.CountAvatars(ShowdownAvatarModel::Status::WINNER);

    // The player sees how others reach the target, and who the best are.
    WaitUntil([&] { return secondsSinceFinish() > 6; });
    EXPECT_EQ(Lobby().CurrentState, SPECTATOR);
    EXPECT_GT(
        Tournament().AvatarMatrix.CountAvatars(ShowdownAvatarModel::Status::WINNER), qualifiedPlayers + 10);
    WaitUntil([] { return Lobby().TopPlayersModel->IsLoaded; });
    EXPECT_LT(secondsSinceFinish(), 10);
    EXPECT_EQ(Lobby().TopPlayersModel->Rows.size(), 5u);

    // Then the others are knocked out, and the next round has its full length.
    WaitUntil([] { return Lobby().CurrentState == PLAYER_ELIMINATION; });
    EXPECT_LT(secondsSinceFinish(), 15);
    AwaitState(PLAYING);
    EXPECT_EQ(Round().CurrentRound, 1);
    EXPECT_NEAR(Round().SecondsLeft(), Lobby().Level->TimeLimit, 1);
}

TEST_F(ShowdownVisit, APrizeThatArrivesLateIsPaidOnce) {
    const int coins = CountOnServer("Coins");
    EnterTournament("PlayFree");
    AwaitState(PLAYING);
    SkipToRoundsEnd();
    AwaitPopup("ShowdownPlayerEliminated");
    Tap("Accept");
    AwaitPopup("RewardsPlayerEliminated");

    ControlServer("hold=on");
    Tap("Accept");
    Wait(0.5);
    // The player leaves the popup while the answer to the claim is held back. The prize must still
    // arrive, and the three seconds after it would reveal a second payment.
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE);
    ControlServer("hold=off");

    WaitUntil([&] { return profile->GetInventory("Coins") > coins; });
    Wait(3);
    EXPECT_EQ(profile->GetInventory("Coins"), coins + ConsolationCoins);
}

TEST_F(ShowdownVisit, InterruptionsCostNeitherEntriesNorPrizes) {
    // How many coins wait in the inbox.
    auto coinsInInbox = [this] {
        // Stays empty until the answer arrives, which tells "not answered yet" from "no prize",
        // which is 0.
        std::optional<int> prizes;
        Service<IInboxService>()->Refresh(true, [&](auto items) {
            const auto entry =
                std::ranges::find(items, Text("SHOWDOWN_INBOX"), [](auto& item) { return item->Message; });
            // Only the first matching message and its first reward are read. The later expectation
            // of 2 * prize therefore means that both prizes are added up in one message.
            prizes = entry == items.end() ? 0 : (*entry)->Rewards.at(0)->Quantity;
        });
        WaitUntil([&] { return prizes.has_value(); });
        return *prizes;
    };
    EnterTournament("PlayFree");
    AwaitState(PLAYING);

    // If the connection comes back in time, the player loses nothing, and can go on or give up.
    Device::SetNetwork(Reachability::None);
    WinRound();
    AwaitPopup("Disconnection");
    Device::SetNetwork(Reachability::LocalNetwork);
    Tap("Quit");
    Tap("GiveUp");
    AwaitPopup("Showdown_Lobby");
    const int prize = coinsInInbox();
    EXPECT_GT(prize, 0);

    // The server refuses the entry, so it isn't paid.
    ControlServer("route=showdown/events/join&faults=400");
    Tap("PlayFree");
    AwaitPopup("ZizError");
    Tap("Accept");
    // The first tournament used one of the two free entries. The refused attempt must not have
    // used the other.
    EXPECT_THAT(TextOf(AwaitNode("PlayFree").Path()), HasSubstr("1 free"));

    // The program ends during a tournament. The player gets the prize by the inbox.
    EnterTournament("PlayFree");
    WinRound();
    Wait(0.5);
    Restart();
    EXPECT_EQ(coinsInInbox(), 2 * prize);
    Tap("ShowdownCard");
    AwaitPopup("Disconnection");
    Tap("Accept");

    // The event ends while its lobby is open.
    AwaitNode("PlayForGems");
    // A jump of a whole day passes the end of the event. The next event then offers two free
    // entries again, although both were used in this one.
    Skip(TimeSpan::FromHours(24));
    AwaitPopup("Expired");
    Tap("Accept");
    Tap("ShowdownCard");
    EXPECT_THAT(TextOf(AwaitNode("PlayFree").Path()), HasSubstr("2 free"));
}

TEST_F(ShowdownVisit, AnEventExpiringMidGameIsNotUpdatedEndlessly) {
    Tap("EventsTab");
    Tap("EventCardShowdown");
    // The timer is kept by reference, so the wait below still concerns this event even if the
    // service changes to another.
    const auto eventTimer = TheShowdown()->GetHomeCardModel()->Timer;
    Skip(*eventTimer->ExpireTime() - ShowdownNow() - TimeSpan::FromSeconds(30));
    EnterTournament("PlayFree");
    FastForwardUntil([&] { return eventTimer->HasExpired(ShowdownNow()); });
    ASSERT_TRUE(TheShowdown()->IsPlaying());

    int changes = 0;
    auto updates = DomainEvents::RegisterDomainEventHandler<LobbyEventChangedEvent>(
        [&](auto& e) { changes += e.LobbyEventId == LobbyEventId::Showdown; });
    Wait(2);
    // The event is kept past its end while the tournament runs. If the expiry were announced again
    // in every frame, two seconds would give far more than three changes.
    EXPECT_LE(changes, 3);
}

TEST_F(ShowdownVisit, ATournamentOnAnotherDeviceOutlivesItsDay) {
    std::optional<int> eventId;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListShowdowns(), [&](const auto& answer) { eventId = answer->Data->Events.at(0)->EventId; });
    WaitUntil([&] { return eventId.has_value(); });

    // The player enters a tournament on another device, 30 seconds before the event ends.
    const TimeSpan left = *TheShowdown()->GetHomeCardModel()->Timer->ExpireTime() - ShowdownNow();
    Skip(left - TimeSpan::FromSeconds(30));
    // This talks to the server directly for the same player, so the client's own service doesn't
    // learn of the tournament.
    const ShowdownNetworkModule otherDevice(*eventId);
    Ref<ShowdownPlayerEventResponse> player;
    auto storePlayer = [&](auto& answer) { player = answer->Data; };
    otherDevice.JoinEvent(GameLocale::English_US, MakeLineItem("FreeEntry.Showdown", 1), storePlayer);
    WaitUntil([&] { return player != nullptr; });

    Skip(TimeSpan::FromSeconds(32));
    Wait(2);
    // Without the reset, the wait below would end at once with the answer to JoinEvent.
    player = nullptr;
    otherDevice.GetPlayerEventInfo(storePlayer);
    WaitUntil([&] { return player != nullptr; });
    EXPECT_EQ(player->Status, ShowdownPlayerStatus::In);

    // This device learns that the free entry has been used. Entering here ends the tournament there.
    CountOnServer("FreeEntry.Showdown");
    // The helper itself is the check here: it fails if PREPARATION isn't reached.
    EnterTournament("PlayFree");
}

TEST_F(ShowdownVisit, AChestThatArrivesMidGameOpensAfterwards) {
    Give("PrizeBox.Wood");
    Service<IInboxService> inbox;
    inbox->Refresh(true);
    Ref<InboxModel> chest;
    WaitUntil([&] {
        for (auto& item : inbox->GetInbox()) {
            if (item->Message == "INBOX_CHEST") chest = item;
        }
        return chest != nullptr;
    });
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_SHOWDOWN_EVENT_LOBBY);
    AwaitNode("PlayFree");

    const Connection hold = HoldRequests();
    inbox->Claim(chest, nullptr);
    // The claim is still unanswered, and a loading screen would keep the player from tapping the
    // entry.
    Service<ILoadingScreenService>()->CancelLoading();
    Tap("PlayFree");
    WaitUntil([&] { return TheShowdown()->IsPlaying(); });
    // The held answers now arrive during the tournament. The frames that follow have length 0, so
    // no time of the game is used up while the requests finish.
    ControlServer("hold=off");
    while (!Http::IsIdle()) Frame(0);
    AwaitState(PLAYING);
    Wait(1);
    // The one popup is the showdown itself. The chest has to wait until the tournament has been
    // quit.
    EXPECT_EQ(popups->PopupCount(), 1);

    Tournament().QuitMatch(DisconnectionType::QUITTING);
    AwaitPopup("PrizeBox_Popup");
    Wait(3);
    Tap("Skip");
    Tap("Summary/Done");
    AwaitPopup("Showdown_Lobby");
}

TEST_F(ShowdownVisit, VideosPayForTheEntryAndTheBonus) {
    // Offers videos for the placements of the showdown only, and reports each one as watched at
    // once.
    struct Videos : QuietAds {
        bool IsRewardedVideoEligible(const Placement& placement) override {
            return placement.Primary.View().starts_with("game.raradidShowdown");
        }
        void ShowRewardedVideo(const Placement&, Answer<bool> watched) override { watched(true); }
    };
    CommonServiceFactory::Register<IAdsService, Videos>();
    // Showdowns can be switched off and on again.
    for (bool enabled : {false, true}) {
        // ShowdownService overrides this function as private, so it can be called only through the
        // interface.
        static_cast<IFeatureService&>(*TheShowdown()).EnabledStatusChange(enabled);
    }
    WaitUntil([] { return TheShowdown()->IsEventActive(); });
    // The video is offered in place of a free entry, so the two that the player has are taken
    // away. The two reported videos then pay for one entry and one bonus.
    Give("FreeEntry.Showdown", -2);  // the player has no free entry left
    Give("VideoAd", 2);  // as if an advert network had reported two videos
    profile->SetLanguages(GameLocale::Spanish, {GameLocale::Spanish});
    const int gems = CountOnServer("Gems");
    const int coins = CountOnServer("Coins");
    TheShowdown()->OpenEventLobby(ShowdownEntrance::None);
    Tap("Language");
    Tap("Accept");
    AwaitNode("WatchVideo");
    EnterTournament("WatchVideo");

    WinRound();
    EXPECT_EQ(Tournament().GameplayController->Locale(), GameLocale::Spanish);
    AwaitState(TOP_PLAYERS);
    AwaitState(PLAYING);
    SkipToRoundsEnd();
    Tap("Decline");

    AwaitPopup("ShowdownPlayerEliminated");
    Tap("Accept");
    AwaitNode("GetBonus");
    Tap("GetBonus");
    WaitUntil([] { return !IsShown("GetBonus"); });
    Tap("Accept");
    AwaitPopup("Showdown_Lobby");
    // Round one was survived and the second was lost, which gives 100 coins, and the bonus adds
    // 50. The gems are unchanged, because videos paid and the way back was declined.
    EXPECT_EQ(CountOnServer("Coins"), coins + FirstRoundCoins + BonusCoins);
    EXPECT_EQ(CountOnServer("Gems"), gems);
}

TEST_F(ShowdownVisit, ConsoleCommandsWinRoundsAndLoseTheJackpot) {
    GameConsole::Enable();
    // The commands need the server's setting as well as the console in the client.
    ControlServer("setting=showdown-debug-enabled:true");
    EnterTournament("PlayFree");
    WaitUntil([] { return Lobby().Shard.has_value(); });
    ASSERT_TRUE(GameConsole::Parse("showdown-start-event"));
    WaitUntil([] { return Lobby().CurrentState == GOAL_PRESENTATION; }, 3);
    GameConsole::Parse("showdown-autowin");

    // The command wins rounds 0 to 3, so the next PLAYING is the final, where another command
    // decides the result.
    for (int round = 0; round < 4; ++round) {
        AwaitState(SPECTATOR);
        AwaitState(TOP_PLAYERS);
    }

    AwaitState(PLAYING);
    GameConsole::Parse("showdown-lose-jackpot");
    Wait(0.3);
    SkipToRoundsEnd();
    FastForwardUntil([] { return Lobby().TopPlayersModel->IsLoaded; });
    // The best row has to be one point above the cheat score, which leaves the player as a
    // finalist without the jackpot.
    EXPECT_EQ(
        Lobby().TopPlayersModel->Rows.at(0)->Score, ShowdownGameplayController::JACKPOT_CHEAT_SCORE + 1);
    Tap("GoOn");
    AwaitPopup("RewardsPlayerEliminated");
    EXPECT_EQ(TextOf("Message"), "You made it to the final!");
}

namespace {

struct TypedShowdown : ShowdownVisit {
    // Types words until the round is over. Each word is typed while the last one is still being counted.
    void TypeARound(GameLocale locale) {
        AwaitState(PLAYING);
        Frame();  // shows the tiles
        std::vector<Text> typedWords, submittedWords;
        // The word is read at the moment of submission, while it is still on the board. The
        // connection has to be kept until the round is over, or the words would no longer be
        // heard.
        const auto heard = Tournament().GameplayController->WordSubmitted.Connect(
            [&](int) { submittedWords.push_back(RackBoard().GeneratedWord()); });
        const ShowdownVadiRiveer finder(*DictionaryManager::ForLocale(locale));
        while (Lobby().CurrentState == PLAYING && !HasFailure()) {
            auto moves = finder.GetPossibleMovesWithBoardScores(RackBoard().RackTiles(), RackBoard().Slots());
            // A word is typed only once in a round, so the comparison by position below is
            // unambiguous.
            std::erase_if(moves, [&](auto& move) { return std::ranges::count(typedWords, move.word) > 0; });
            // The word with the lowest score is typed, so that the round has many words.
            const auto poorest = std::ranges::min_element(moves, {}, &Move::score);
            if (poorest == moves.end()) {  // the next tiles are still to come
                Wait(0.2);
                continue;
            }
            // The last argument runs through 0, 1, 2, 3 and starts again, so successive words are
            // typed in different ways.
            TypeQuickly(locale, poorest->word, typedWords.size() % 4);
            typedWords.push_back(poorest->word);
            // Waits for the submission only, not for the board to be ready. The next word
            // therefore begins while this one is being counted.
            FastForwardUntil([&] {
                return submittedWords.size() == typedWords.size() || Lobby().CurrentState != PLAYING;
            });
        }
        // After six typed words and five submissions, the sixth is dropped and five pairs are
        // compared.
        typedWords.resize(submittedWords.size());  // the last word may have come too late
        for (size_t i = 0; i < typedWords.size(); ++i) {
            // Both sides are converted, so that a letter made of several characters compares equal
            // in whichever form it was recorded.
            EXPECT_EQ(CharacterMappings::ConvertAllMultiCharacters(locale, submittedWords[i]),
                CharacterMappings::ConvertAllMultiCharacters(locale, typedWords[i]));
        }
        // With a single word, nothing would have been typed during the counting of another.
        EXPECT_GT(submittedWords.size(), 1u);
    }
    void TypeThreeRounds(GameLocale locale) {
        // The languages are set before the entry, because the lobby's choice is fixed from the
        // profile; the check after entering confirms it.
        profile->SetLanguages(locale, {locale});
        EnterTournament("PlayFree");
        ASSERT_EQ(Lobby().SelectedLanguage, locale);
        for (int round = 0; round < 3 && !HasFailure(); ++round) {
            // Adds the number of the round to any failure inside TypeARound(), which is otherwise
            // the same for all three.
            SCOPED_TRACE(round);
            TypeARound(locale);
        }
    }
};

}

TEST_F(TypedShowdown, LosesNoKeyInEnglish) {
    TypeThreeRounds(GameLocale::English_US);
}
TEST_F(TypedShowdown, LosesNoKeyInFrench) {
    TypeThreeRounds(GameLocale::French);
}
TEST_F(TypedShowdown, LosesNoKeyInSpanish) {
    TypeThreeRounds(GameLocale::Spanish);
}
